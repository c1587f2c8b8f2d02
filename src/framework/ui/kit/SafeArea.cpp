#include "framework/ui/kit/SafeArea.h"

#include "engine/core/Screen.h"
#include "engine/ui/Element.h"

namespace game {

REGISTER_COMPONENT(SafeAreaExtended)
REGISTER_COMPONENT(SafeArea)

void SafeAreaExtended::OnCreate() {
    Fit();
    resizing_ = Screen::Changed().Subscribe([this] { Fit(); });
}

void SafeAreaExtended::Fit() {
    const Rect safe = Screen::SafeArea();
    const Vec2 screen = Screen::Size();
    Element& element = *Element::On(Object());
    Anchors anchors = element.Anchor;
    if (anchorMinX) anchors.Min.X = safe.Min.X / screen.X;
    if (anchorMinY) anchors.Min.Y = safe.Min.Y / screen.Y;
    if (anchorMaxX) anchors.Max.X = safe.Max.X / screen.X;
    if (anchorMaxY) anchors.Max.Y = safe.Max.Y / screen.Y;
    element.Anchor = anchors;
}

}  // namespace game
