#include "ui/game/common/ShrinkToFit.h"

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(ShrinkToFit)

void ShrinkToFit::OnUpdate() {
    const Element& element = *Element::On(Object());
    const float room = Element::On(*Object().Parent())->Height() - element.Position->Y - above;
    const float scale = std::clamp(room / std::max(1.0f, element.Height()), 0.3f, 1.0f);
    if (scale != Object().LocalScale().X) Object().SetLocalScale({scale, scale});
}

}  // namespace game
