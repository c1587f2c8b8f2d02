#pragma once

#include "avatar/model/Avatar.h"
#include "stage/entities/Entity.h"
#include "state/Character.h"

namespace game {

/** What one can ask about characters, by TRN. What cannot be found is logged, and the answer is none, false or empty.
 */
struct CharacterUtils {
    static std::shared_ptr<Entity> GetEntityOfCharacter(const std::string& characterTRN);
    /** None for who is only heard: no stranger lends them a face. */
    static std::shared_ptr<Avatar> GetAvatarOfCharacter(const std::string& characterTRN);

    /** These ignore the TRN's case. The dynamic players are the player and their partner. */
    static bool IsDynamicPlayer(const std::string& characterTRN);
    static bool IsPlayer(const std::string& characterTRN);
    static bool IsNarrator(const std::string& characterTRN);
    static bool IsDefault(const std::string& characterTRN);

    static bool IsKnownByPlayer(const std::string& characterTRN);
    /** Characters that the story has put into the bios; it can also take them out again. */
    static std::vector<std::shared_ptr<Character>> GetCharactersWithBio();
    /** Never for the player. */
    static bool DoesCharacterHaveFullBio(const std::string& trn);
    static std::shared_ptr<Character> GetCharacterWithAvatarTRN(const std::string& avatarTRN);
    static std::string GetLocalizedName(const Character& character);
    /** The usual one for who never changed clothes. */
    static std::string GetCharacterCurrentOutfit(const std::string& characterTRN);
    /** On the roster, too. */
    static void SetCharacterCurrentOutfit(const std::string& characterTRN, const std::string& outfitName);
};

}  // namespace game
