#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "framework/Game.h"

namespace game {

/** As long as its object is shown, `target` has this place and width instead of its own. */
class PlaceWhileShown : public Component {
  public:
    Ref<Element> target;
    Anchors anchor;
    Vec2 pivot{0.5f, 0.5f}, position;
    float width = 100;
    /** Shown together with this object; may be missing. */
    Ref<SceneObject> shownAlong;

    void OnEnable() override;
    void OnDisable() override;

  private:
    struct Place {
        Anchors Anchor;
        Vec2 Pivot, Position, Size;
    };
    void Put(const Place& place);
    std::optional<Place> before_;
};
BOOST_DESCRIBE_STRUCT(PlaceWhileShown, (Component), (target, anchor, pivot, position, width, shownAlong))

}  // namespace game
