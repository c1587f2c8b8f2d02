#pragma once

#include "app/App.h"

namespace game {

/** Returns at once: the browser calls for each frame from then on. Whatever ends the game, the page says it in words.
 */
void PlayOnPage(const AppOptions& options);

}  // namespace game
