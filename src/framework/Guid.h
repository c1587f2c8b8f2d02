#pragma once

#include <string>

#include "framework/Game.h"

namespace game {

/** A new id, "1b4e28ba-2fa1-41d2-883f-b9a761bde3fb", by the game's source of chance. */
std::string NewGuid();

}  // namespace game
