#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

struct WelcomeInterstitialData {
    std::string TRN;
    /** A localization key. */
    std::string Content;
    std::string ImageTRN, Date;
};
BOOST_DESCRIBE_STRUCT(WelcomeInterstitialData, (), (TRN, Content, ImageTRN, Date))

}  // namespace game
