#pragma once

#include "app/App.h"

namespace game {

/** Begins the game on a web page and returns: the browser calls for each frame from then on. Throws as App does. */
void PlayOnPage(const AppOptions& options);

}  // namespace game
