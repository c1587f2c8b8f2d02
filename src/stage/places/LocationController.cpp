#include "stage/places/LocationController.h"

#include "engine/motion/Tween.h"
#include "framework/ui/kit/EngineExtensions.h"

namespace game {

REGISTER_COMPONENT(LocationController)

void LocationController::Setup(std::shared_ptr<const game::Location> location, const Ref<Texture>& picture) {
    location_ = std::move(location);
    spriteRenderer->Sprite = ConvertToSprite(picture);
    hasFaded_ = false;
}

Task<> LocationController::Fade(float startValue, float endValue, float time, CancellationToken cancellationToken) {
    if (std::exchange(hasFaded_, true)) {
        startValue = startValue < endValue ? std::max(startValue, Alpha()) : std::min(startValue, Alpha());
    }
    spriteRenderer->Color.A = startValue;
    const auto fade = TweenValue<float>(startValue, endValue, time,
                                        [renderer = spriteRenderer.Get()](float alpha) { renderer->Color.A = alpha; },
                                        {.Target = spriteRenderer});
    co_await fade.End(cancellationToken);
}

void LocationController::SetAlpha(float alpha) {
    spriteRenderer->Color.A = alpha;
    hasFaded_ = true;
}

}  // namespace game
