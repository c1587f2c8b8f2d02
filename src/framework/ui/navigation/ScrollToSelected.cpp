/*
 * Two components that look at the input state once per frame and move a scroll view: one follows
 * the selection, the other the arrow keys.
 */
#include "framework/ui/navigation/ScrollToSelected.h"

namespace game {

REGISTER_COMPONENT(ScrollToSelected)
REGISTER_COMPONENT(ScrollByKeys)

void ScrollToSelected::OnUpdate() {
    Selectable* const selected = Selectable::Current();
    if (!selected || lastSelected_ == selected) return;
    // Remembered even if the control turns out to lie outside the view, so that each new selection
    // is handled once and the view can be scrolled freely afterwards.
    lastSelected_ = selected;
    const Element* const element = Element::On(selected->Object());
    const SceneObject* above = &selected->Object();
    while (above && above != &scrollRect->Content->Object()) above = above->Parent();
    if (!element || !above) return;
    // What was made in this frame has no place yet.
    Layout::RebuildNow(*scrollRect->Content);
    scrollRect->ScrollTo(*element, true, static_cast<float>(padding));
}

void ScrollByKeys::OnUpdate() {
    const int way = Input::WentDown(Key::Up) - Input::WentDown(Key::Down);
    if (way == 0) return;
    auto& view = Object().Need<ScrollView>();
    constexpr float STEP = 200;
    // Dividing by the range makes the step equal for short and long content: with a range of 800,
    // one press changes the position by 0.25. The minimum of 1 prevents a division by zero.
    view.SetNormalizedPosition(view.NormalizedPosition() + Vec2{0, way * STEP / std::max(view.Range().Y, 1.0f)});
}

}  // namespace game
