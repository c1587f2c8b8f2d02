/*
 * Spans an element between two objects by setting its middle, angle and length at every late
 * update.
 */
#include "framework/ui/kit/LineBetweenObjects.h"

namespace game {

REGISTER_COMPONENT(LineBetweenObjects)

void LineBetweenObjects::SetupLine(Color color, Ref<Sprite> sprite, ImageMode imageType, float thickness) {
    lineImage->Color = color;
    lineImage->Sprite = sprite;
    lineImage->Mode = imageType;
    lineImage->PixelsPerUnit = imageType == ImageMode::Tiled ? 10 : 1;
    lineThickness = thickness;
}

void LineBetweenObjects::OnLateUpdate() {
    if (!point1 || !point2 || !point1->IsActive() || !point2->IsActive()) return;
    // From {0, 0} to {30, 40} the middle is {15, 20}, the length 50 and the angle about 53
    // degrees.
    const Vec2 from = point2->Position().XY(), way = point1->Position().XY() - from;
    Object().SetPosition(from + way / 2);
    Object().SetRotation(std::atan2(way.Y, way.X) * 180 / std::numbers::pi_v<float>);
    Element::On(Object())->SetSize({way.Length(), lineThickness});
}

}  // namespace game
