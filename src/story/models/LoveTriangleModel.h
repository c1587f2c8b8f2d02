#pragma once

#include "framework/Game.h"

namespace game {

/** Who stands between the player and the partner on the screen "LoveTriangle", and the picture behind them. */
struct LoveTriangleModel {
    std::string BackgroundTRN, OtherCharacterTRN;
};

}  // namespace game
