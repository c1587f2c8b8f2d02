#pragma once

#include "framework/models/Subscribable.h"
#include "state/Character.h"

namespace game {

/** Whose bio is open, and who has one. Not saved. */
struct CharacterBioModel {
    SubscribableValue<std::string> CurrentCharacterTrn;
    /** Found by CharacterUtils::GetCharactersWithBio; empty when it is to look again. */
    std::vector<std::shared_ptr<Character>> Characters;

    void Reset() { *this = CharacterBioModel(); }
};

}  // namespace game
