#pragma once

#include "engine/core/Event.h"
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
    void OnStart() override;

  private:
    /** With those motions of the person that do not play by themselves. */
    static Task<> Bring(Ref<CharacterPicture> person, std::string characterTRN);
    /** Larger where there is room above. */
    void Fit();
    static std::string Admirer();
    Connection resizing_;
};
BOOST_DESCRIBE_STRUCT(HomePeople, (Component), (middle, left, right))

}  // namespace game
