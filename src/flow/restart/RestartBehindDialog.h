#pragma once

#include <string>

#include "framework/Game.h"

namespace game {

/**
 * Takes the player back to the beginning, whatever closes meanwhile: half a restart would be worse than none. A dialog
 * tells of it, and of a failure; then, and when somebody else has signed in, it gives false.
 */
Task<bool> RestartBehindDialog(std::string titleKey, std::string descriptionKey, bool fullReset = false);

}  // namespace game
