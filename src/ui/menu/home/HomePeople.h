#pragma once

#include "ui/game/common/CharacterPicture.h"

namespace game {

/**
 * Who looks at the player from the first screen: the player's own face, the partner, and of those that the player knows
 * the one whose heart beats fastest. Before there is a player, the partner waits in the middle, in the dark.
 */
class HomePeople : public Component {
  public:
    Ref<CharacterPicture> middle, left, right;

    void OnCreate() override;

  private:
    static std::string Admirer();
};
BOOST_DESCRIBE_STRUCT(HomePeople, (Component), (middle, left, right))

}  // namespace game
