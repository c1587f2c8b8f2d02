#pragma once

#include "engine/ui/Graphic.h"
#include "framework/Game.h"

namespace game {

/** Gives the picture beside it one of the colours, by the place of `item` among its siblings: neighbours differ. */
class ColorByPlace : public Component {
  public:
    Ref<SceneObject> item;
    std::vector<Color> colors;

    void OnEnable() override {
        if (item && !colors.empty()) Object().Get<Graphic>()->Color = colors[item->SiblingIndex() % colors.size()];
    }
};
BOOST_DESCRIBE_STRUCT(ColorByPlace, (Component), (item, colors))

}  // namespace game
