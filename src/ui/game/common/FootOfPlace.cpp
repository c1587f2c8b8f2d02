#include "ui/game/common/FootOfPlace.h"

#include "framework/services/Locator.h"

namespace game {

REGISTER_COMPONENT(FootOfPlace)

void FootOfPlace::OnCreate() {
    image_ = Object().Get<Image>();
    night_ = image_->Color;
    const auto places = Locator::Get<ILocationControllersManager>();
    connection_ = places->OnLocationControllerChanged.Subscribe([this](const auto& place) { Apply(*place); });
    if (const auto current = places->CurrentLocationController()) Apply(*current->Location());
}

void FootOfPlace::Apply(const Location& place) {
    const auto mix = [part = place.Night](float light, float dark) { return light + (dark - light) * part; };
    alpha_ = mix(day.A, night_.A);
    image_->Color = Color{mix(day.R, night_.R), mix(day.G, night_.G), mix(day.B, night_.B), alpha_ * shown_};
}

void FootOfPlace::Show(bool isShown) {
    if (std::exchange(isShown_, isShown) == isShown) return;
    constexpr double seconds = 0.6;
    fade_.Kill();
    fade_ = TweenValue<float>(shown_, isShown ? 1 : 0, seconds,
                              [this](float now) {
                                  shown_ = now;
                                  image_->Color = Color(*image_->Color).WithAlpha(alpha_ * shown_);
                              },
                              {.Target = image_});
}

}  // namespace game
