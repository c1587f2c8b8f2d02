#pragma once

#include "framework/Game.h"

namespace game {

struct SpicyPicsModel {
    /** The picture that the screen "SpicyPicsPopup" shows when it opens. */
    std::string SpicyPicTrn;
};

}  // namespace game
