#pragma once

#include "engine/core/Event.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

/**
 * Who looks at the player from the first screen: the player's own face, the partner, and with whom the journey ended.
 * Where that is nobody else, of those that the player knows the one whose heart beats fastest. Whom the player has not
 * seen yet is a stranger; who is only heard is not there.
 */
class HomePeople : public Component {
  public:
    Ref<CharacterPicture> middle, left, right;
    /** A character without a face. */
    std::string strangerTRN;
    /** Where the story keeps the character with whom the journey ended. */
    std::string companionKey;
    /** On the stranger who waits alone, before there is a player. */
    Ref<SceneObject> question;

    void OnCreate() override;
    void OnStart() override;
    /** Who is on the right; empty when the player knows nobody. */
    std::string Admirer() const;

  private:
    /** Shows the person and the sign on them, and plays those of their motions that do not play by themselves. */
    static Task<> Bring(Ref<CharacterPicture> person, std::string characterTRN, Ref<SceneObject> sign = {});
    /** Makes everybody larger on high screens. */
    void Fit();
    Connection resizing_;
};
BOOST_DESCRIBE_STRUCT(HomePeople, (Component), (middle, left, right, strangerTRN, companionKey, question))

}  // namespace game
