#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "framework/ScreenOrientation.h"

namespace game {

/** Where its object stands, and how large it is, on screens that lie. Upright it is as its template says. */
class SidewaysPlace : public Component {
  public:
    Vec2 Position;
    float Scale = 1;
    /** On screens narrower than 16:9, comes closer to the middle and shrinks as SidewaysFit says. */
    bool HasToFit = false;
    /** Between people, who come closer on narrower screens but stay as large, it shrinks more than the screen. */
    bool IsBetweenPeople = false;

    void OnCreate() override {
        element_ = Object().Get<Element>();
        position_ = element_ ? Vec3(*element_->Position) : Object().LocalPosition();
        scale_ = Object().LocalScale();
        connection_ = Screen::Changed().Subscribe([this] { Apply(); });
        Apply();
    }

  private:
    void Apply() {
        const SidewaysFit fit = SidewaysFit::Now();
        const float aside = HasToFit || IsBetweenPeople ? fit.Aside : 1, up = HasToFit ? fit.Size : aside;
        const float size = IsBetweenPeople ? aside * aside : up;
        const Vec2 place{Position.X * aside, Position.Y * up};
        if (element_) {
            element_->Position = IsLying() ? place : position_.XY();
        } else {
            Object().SetLocalPosition(IsLying() ? Vec3(place, position_.Z) : position_);
        }
        Object().SetLocalScale(IsLying() ? Vec2{Scale, Scale} * size : scale_);
    }
    /** Set when the object stands on a canvas; then this is what moves. */
    Ref<Element> element_;
    Vec3 position_;
    Vec2 scale_;
    Connection connection_;
};
BOOST_DESCRIBE_STRUCT(SidewaysPlace, (Component), (Position, Scale, HasToFit, IsBetweenPeople))

REGISTER_COMPONENT(SidewaysPlace)

}  // namespace game
