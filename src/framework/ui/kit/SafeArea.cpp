/*
 * Turns the screen's safe rectangle into fractions of the screen size and writes them into the
 * chosen anchors, once on creation and again whenever the screen changes.
 */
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
    const auto fit = [](float& min, float& max, bool movesMin, bool movesMax, float safeMin, float safeMax) {
        // Has to be decided before either anchor is changed. With both anchors at 1, only the
        // maximum to move and a safe maximum of 0.95, both end at 0.95.
        const bool hangs = min == max && movesMin != movesMax;
        if (movesMin) min = safeMin;
        if (movesMax) max = safeMax;
        // What hangs from an edge moves with it and keeps its size.
        if (hangs) (movesMin ? max : min) = movesMin ? safeMin : safeMax;
    };
    fit(anchors.Min.X, anchors.Max.X, anchorMinX, anchorMaxX, safe.Min.X / screen.X, safe.Max.X / screen.X);
    fit(anchors.Min.Y, anchors.Max.Y, anchorMinY, anchorMaxY, safe.Min.Y / screen.Y, safe.Max.Y / screen.Y);
    element.Anchor = anchors;
}

}  // namespace game
