#pragma once

#include "engine/core/Geometry.h"
#include "engine/ui/Pointer.h"
#include "framework/Game.h"

namespace game {

/** Can be dragged about, and is found where it was left, also at the next start. */
class DraggablePanel : public Component, public PointerHandler {
  public:
    /** Panels with the same id share their place. */
    std::string panelId;

    void OnCreate() override;
    bool TakesDrags() const override { return true; }
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

  private:
    std::string KeyOf(char axis) const { return panelId + "PanelPos" + axis; }
    Vec3 dragPositionDiff_;
};
BOOST_DESCRIBE_STRUCT(DraggablePanel, (Component), (panelId))

}  // namespace game
