#include "engine/core/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "framework/Game.h"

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
        connection_ = Screen::Changed().Subscribe([this] { Apply(); });
        Apply();
    }

  private:
    void Apply() {
        const bool isLying = Screen::Size().X > Screen::Size().Y;
        if (element_) {
            element_->Position = isLying ? Position : position_.XY();
        } else {
            Object().SetLocalPosition(isLying ? Vec3(Position, position_.Z) : position_);
        }
        Object().SetLocalScale(isLying ? Vec2{Scale, Scale} : scale_);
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
