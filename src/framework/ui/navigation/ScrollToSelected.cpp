#include "framework/ui/navigation/ScrollToSelected.h"

namespace game {

REGISTER_COMPONENT(ScrollToSelected)

void ScrollToSelected::OnUpdate() {
    Selectable* const selected = Selectable::Current();
    if (!selected || lastSelected_ == selected) return;
    lastSelected_ = selected;
    const Element* const element = Element::On(selected->Object());
    const SceneObject* above = &selected->Object();
    while (above && above != &scrollRect->Content->Object()) above = above->Parent();
    if (!element || !above) return;
    // What was made in this frame has no place yet.
    Layout::RebuildNow(*scrollRect->Content);
    scrollRect->ScrollTo(*element, true, static_cast<float>(padding));
}

}  // namespace game
