#pragma once

#include "content/records/WelcomeInterstitialData.h"
#include "framework/services/Modules.h"

namespace game {

/** The announcement that its screen shows. Not saved. */
struct WelcomeInterstitialModel {
    std::shared_ptr<const WelcomeInterstitialData> Data;
};

/** Shows the latest announcement of the content, once its day has come and until the player has seen it. */
class WelcomeInterstitialService : public std::enable_shared_from_this<WelcomeInterstitialService> {
  public:
    /** A failure is logged. */
    Task<> CheckToShowInterstitial(CancellationToken token);
    /** Marks this announcement and all older ones. */
    Task<> MarkAsSeen(WelcomeInterstitialData welcomeInterstitialData);
};

}  // namespace game
