#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "framework/ScreenOrientation.h"

namespace game {

/** Where its object stands, and how large it is, on screens that lie. Upright it is as its template says. */
class SidewaysPlace : public Component {
  public:
    Vec2 Position;
    float Scale = 1;

    void OnCreate() override {
        element_ = Object().Get<Element>();
        position_ = element_ ? Vec3(*element_->Position) : Object().LocalPosition();
        scale_ = Object().LocalScale();
        connection_ = OnTurn([this] { Apply(); });
        Apply();
    }

  private:
    void Apply() {
        if (element_) {
            element_->Position = IsLying() ? Position : position_.XY();
        } else {
            Object().SetLocalPosition(IsLying() ? Vec3(Position, position_.Z) : position_);
        }
        Object().SetLocalScale(IsLying() ? Vec2{Scale, Scale} : scale_);
    }
    /** Of things on screens, whose place this is then. */
    Ref<Element> element_;
    Vec3 position_;
    Vec2 scale_;
    Connection connection_;
};
BOOST_DESCRIBE_STRUCT(SidewaysPlace, (Component), (Position, Scale))

REGISTER_COMPONENT(SidewaysPlace)

}  // namespace game
