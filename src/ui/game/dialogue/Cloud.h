#pragma once

#include "engine/ui/Image.h"
#include "framework/Game.h"

namespace game {

/** A cloud of any size: round bumps along the edge, light from above. */
class Cloud : public Graphic {
  public:
    /** Something round and white. */
    Field<Ref<Sprite>> Bump{this};
    Field<engine::Color> Bottom{this}, Lip{this};
    /** About the distance from one bump to the next. */
    Field<float> Spacing{this, 76};
    Field<float> LipHeight{this, 6};

    void Paint(Painter& painter, Element& element) override;
};
BOOST_DESCRIBE_STRUCT(Cloud, (Graphic), (Bump, Bottom, Lip, Spacing, LipHeight))

}  // namespace game
