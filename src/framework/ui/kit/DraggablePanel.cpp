/*
 * Moves a panel with the pointer and keeps its X and Y in the preferences, written when a drag
 * ends and read at creation.
 */
#include "framework/ui/kit/DraggablePanel.h"

#include "engine/device/Preferences.h"

namespace game {

REGISTER_COMPONENT(DraggablePanel)

void DraggablePanel::OnCreate() {
    const Preferences& preferences = Preferences::Get();
    // Half a place is no place: unless both numbers are there, the panel stays where it is.
    if (!preferences.Has(KeyOf('X')) || !preferences.Has(KeyOf('Y'))) return;
    const double x = preferences.Number(KeyOf('X')), y = preferences.Number(KeyOf('Y'));
    Object().SetPosition({static_cast<float>(x), static_cast<float>(y), 0});
}

void DraggablePanel::OnDragBegin(const PointerEvent& event) {
    // Keeps the grip: a panel at 100 seized at 130 gives -30, so a pointer at 150 puts it at 120.
    dragPositionDiff_ = Object().Position() - event.Position;
}
void DraggablePanel::OnDrag(const PointerEvent& event) { Object().SetPosition(dragPositionDiff_ + event.Position); }

void DraggablePanel::OnDragEnd(const PointerEvent& event) {
    OnDrag(event);
    Preferences::Get().Set(KeyOf('X'), double(Object().Position().X));
    Preferences::Get().Set(KeyOf('Y'), double(Object().Position().Y));
}

}  // namespace game
