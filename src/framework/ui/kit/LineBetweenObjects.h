#pragma once

#include "engine/ui/Image.h"
#include "framework/Game.h"

namespace game {

/** Stretches its element from one object to another, and follows them while both are active. */
class LineBetweenObjects : public Component {
  public:
    Ref<SceneObject> point1, point2;
    Ref<Image> lineImage;
    float lineThickness = 5;

    void SetupLine(Color color, Ref<Sprite> sprite, ImageMode imageType, float thickness);
    void OnLateUpdate() override;
};
BOOST_DESCRIBE_STRUCT(LineBetweenObjects, (Component), (point1, point2, lineImage, lineThickness))

}  // namespace game
