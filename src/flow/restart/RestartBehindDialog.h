#pragma once

#include <string>

#include "framework/Game.h"

namespace game {

/**
 * Takes the player back to the beginning, behind a dialog. Cannot be cancelled, since half a restart would be worse
 * than none. False when it failed, which another dialog tells, and when somebody else has signed in.
 */
Task<bool> RestartBehindDialog(std::string titleKey, std::string descriptionKey, bool fullReset = false);

}  // namespace game
