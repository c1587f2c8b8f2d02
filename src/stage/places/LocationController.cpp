/*
 * Shows one place as a soft picture with the sharp drawing over it and moving scenery. Setup hands
 * over the place and its picture; after that, OnUpdate sways the object and lets Focus load, blend
 * in, blend out and release the drawing, depending on whether anybody is on the stage. The soft
 * renderer's alpha leads: Fade, SetAlpha and Leave change it, and Focus derives the drawing's
 * alpha from it.
 */
#include "stage/places/LocationController.h"

#include "engine/core/Time.h"
#include "engine/motion/Tween.h"
#include "framework/services/Locator.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/places/SoftPicture.h"
#include "state/models/GameStateModel.h"

namespace game {

REGISTER_COMPONENT(LocationController)

namespace {

/** How opaque the drawing in focus becomes at most: a little softness stays, as around lamps. */
constexpr float SHARPEST = 0.85f;
constexpr float FOCUS_SECONDS = 0.5f;
/** How far the picture sways, as a part of its height, and how much larger it is so that no edge shows. */
constexpr float SWAY = 0.0016f, ROOM_TO_SWAY = 1.008f;

// A missing service counts as somebody being there, so the place stays soft until the service can
// tell that the stage is empty.
bool IsAnybodyThere() {
    // Before the first place there is no such service.
    const auto people = Locator::Find<ISceneCharactersManager>();
    return !people || people->IsAnybodySeen();
}

}  // namespace

void LocationController::Setup(std::shared_ptr<const game::Location> location, const Ref<Texture>& picture) {
    location_ = std::move(location);
    Show(picture);
    scenery->Setup(location_);
    // Lets the first fade of this place begin exactly at the start value it is given.
    hasFaded_ = false;
}

Rect LocationController::Bounds() const {
    const Rect now = spriteRenderer->Bounds();
    // OnUpdate uses the local position for the sway alone, so taking it off gives the place at
    // rest, and callers see no trembling.
    const Vec2 swayed = Object().LocalPosition().XY();
    return {now.Min - swayed, now.Max - swayed};
}
void LocationController::Show(const Ref<Texture>& picture) {
    spriteRenderer->Sprite = ConvertToSprite(picture);
    // The new picture may have another form.
    if (room_.X > 0) Stretch(room_);
    CoverWithDrawing();
    // If the picture could not be had before, the drawing in focus may be there now, too.
    isLoading_ = false;
}
void LocationController::CoverWithDrawing() {
    if (!sharpRenderer->Sprite) return;
    // Each axis has its own scale, as the soft picture's sides are made odd and are not exactly a
    // quarter: 513 / 2048 across, but 385 / 1536 down.
    const Vec2 scale = spriteRenderer->Sprite->Bounds().Size() / sharpRenderer->Sprite->Bounds().Size();
    sharpRenderer->Object().SetLocalScale(scale);
}
void LocationController::Stretch(Vec2 size) {
    // Keeps the size without the enlargement, so that Show can stretch another picture without
    // enlarging twice.
    room_ = size;
    spriteStretch->StretchSprite(size * ROOM_TO_SWAY);
}

void LocationController::OnUpdate() {
    if (!location_) return;
    const float sway = scenery->Sway() * SWAY * spriteRenderer->Bounds().Size().Y;
    // The picture sinks a little on either side. At a height of 1000 it moves at most 1.6 sideways
    // and 0.48 down.
    Object().SetLocalPosition({sway, -std::abs(sway) * 0.3f, Object().LocalPosition().Z});
    Focus();
}

void LocationController::Focus() {
    const bool isWanted = !isLeaving_ && !IsAnybodyThere();
    if (isWanted && !sharpRenderer->Sprite && !isLoading_) LoadSharp().Forget();
    const float step = static_cast<float>(Time::Delta()) / FOCUS_SECONDS;
    const bool isSharp = isWanted && sharpRenderer->Sprite;
    // While the place leaves, sharpness stands still, so the drawing vanishes together with the
    // soft picture instead of blurring first.
    if (!isLeaving_) sharpness_ = std::clamp(sharpness_ + (isSharp ? step : -step), 0.0f, 1.0f);
    sharpRenderer->Color.A = sharpness_ * SHARPEST * spriteRenderer->Color.A;
    // The drawing is released only once it is fully blended out and unwanted. Without isSharp, a
    // frame of zero length right after loading would drop it again.
    if (sharpness_ > 0 || isSharp || !sharpRenderer->Sprite) return;
    sharpRenderer->Sprite = {};
    LetGo(location_->BackgroundTRN).Forget();
}

Task<> LocationController::LoadSharp() {
    isLoading_ = true;
    const CancellationToken token = Lifetime();
    const Ref<Texture> picture = co_await SharpPicture(location_->BackgroundTRN, token);
    // The object may be gone after the wait, so the token comes before any member. If there is no
    // picture, isLoading_ stays true, which keeps Focus from asking again in every frame until
    // Show resets it.
    if (token.IsCancelled() || !picture) co_return;
    isLoading_ = false;
    sharpRenderer->Sprite = ConvertToSprite(picture);
    CoverWithDrawing();
}

void LocationController::OnDestroy() {
    if (location_) LetGo(location_->BackgroundTRN).Forget();
}

Task<> LocationController::Leave(float seconds) {
    isLeaving_ = true;
    // All three rise by the same amount, so they keep their order among themselves while the next
    // place appears behind them.
    spriteRenderer->Order += 10, sharpRenderer->Order += 10, scenery->Order += 10;
    const CancellationToken token = Lifetime();
    co_await Fade(Alpha(), 0, seconds, token);
    if (!token.IsCancelled()) Object().Destroy();
}

Task<> LocationController::Fade(float startValue, float endValue, float time, CancellationToken cancellationToken) {
    if (std::exchange(hasFaded_, true)) {
        // A later fade goes on from the present alpha if that is nearer to the end: from 0 to 1 at
        // alpha 0.6 it begins at 0.6, so nothing jumps back.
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
    // The next Fade must take this alpha into account.
    hasFaded_ = true;
}

}  // namespace game
