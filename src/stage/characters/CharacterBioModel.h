#pragma once

#include "framework/models/Subscribable.h"

namespace game {

/** Whose bio is open. Not saved. */
struct CharacterBioModel {
    SubscribableValue<std::string> CurrentCharacterTrn;
};

}  // namespace game
