#pragma once

#include "engine/ui/Image.h"
#include "framework/Game.h"

namespace game {

/** A place of the story far behind a screen, out of focus, on the image beside it. */
class DistantPlace : public Component {
  public:
    Task<> Show(std::string pictureTRN, CancellationToken token);
};
BOOST_DESCRIBE_STRUCT(DistantPlace, (Component), ())

}  // namespace game
