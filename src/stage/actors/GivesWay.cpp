#include <algorithm>
#include <cmath>

#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Tween.h"
#include "framework/ScreenOrientation.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "state/models/GameStateModel.h"

namespace game {

/**
 * Stands between a prop and its picture, and moves the picture out of the way. Beside answers on a lying screen
 * somebody stands there, and the prop is hidden; without any people the prop stands there itself, and on an upright
 * screen moves up. There it also moves down together with the people.
 */
class GivesWay : public Component {
  public:
    Ref<SpriteRenderer> picture;
    /** Where the picture goes beside answers, as a way in parts of the screen. */
    Vec2 place{-0.23f, -0.14f};
    /** How much of the screen may hang over the prop before it moves down. */
    float ceiling = 0.12f;

    void OnLateUpdate() override {
        const auto stage = Locator::Find<ISceneCharactersManager>();
        // There is no stage when the scene ends.
        if (!stage) return;
        Stand stand;
        if (stage->HasRoomForOne() && !stage->IsAnybodySeen()) {
            stand.Aside = IsLying() ? place : Vec2{0, 0.07f};
        } else if (!IsLying()) {
            stand.Aside.Y = std::min(0.0f, ceiling - stage->GetCeiling());
        } else if (stage->HasRoomForOne()) {
            stand.Alpha = 0;
        }
        if (std::exchange(stand_, stand) != stand) Move();
    }

  private:
    struct Stand {
        Vec2 Aside;
        float Alpha = 1;
        bool operator==(const Stand&) const = default;
    };

    void Move() {
        const auto camera = Locator::Get<ICameraService>();
        const Vec2 screen{camera->GetXPositionFromViewport(1) - camera->GetXPositionFromViewport(0),
                          camera->GetYPositionFromViewport(1) - camera->GetYPositionFromViewport(0)};
        const Vec2 goal = stand_.Aside * screen / Object().Parent()->ToWorld().Scale();
        const auto move = [way = Ref(&Object()), drawing = picture, goal, shown = stand_.Alpha,
                           alpha = picture->Color.A, from = Object().LocalPosition().XY()](float part) {
            // Not over the face of whoever crosses the stage meanwhile.
            drawing->Color.A = std::lerp(alpha, shown, std::clamp(shown < alpha ? 2 * part : 2 * part - 1, 0.0f, 1.0f));
            way->SetLocalPosition(from + (goal - from) * part);
        };
        moving_.Kill();
        moving_ = Tween(0.3, move, {.Ease = Ease::OutCubic, .Target = &Object()});
    }

    Stand stand_;
    Tween moving_;
};
BOOST_DESCRIBE_STRUCT(GivesWay, (Component), (picture, place, ceiling))

REGISTER_COMPONENT(GivesWay)

}  // namespace game
