/*
 * Paces repeated tries to get missing assets: a growing pause comes first, then a wait that a
 * finished download, an existing asset or the time limit ends.
 */
#include "content/assets/LaterTries.h"

#include <algorithm>

#include "content/assets/IAssetManager.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/services/Locator.h"

namespace game {

constexpr double LONGEST_PAUSE = 60;

Task<> LaterTries::Next(std::set<std::string> missing) {
    // Takes the present pause and stores the next one: 2, 4, 8, 16, 32, then 60 each time.
    const double pause = std::exchange(pause_, std::min(2 * pause_, LONGEST_PAUSE));
    const auto assets = Locator::Get<IAssetManager>();
    bool isDownloading = false;
    // Subscribed before the pause, so that a download which ends during it counts too.
    const Connection downloads = assets->OnAssetDownloaded.Subscribe([&](auto&) { isDownloading = true; });
    co_await WaitDelay(pause);
    // Where all content is on a server, all of it exists.
    co_await WaitUntil([&, began = Time::Now()] {
        return isDownloading || Time::Now() - began > LONGEST_PAUSE ||
               std::any_of(missing.begin(), missing.end(),
                           [&](const std::string& trn) { return assets->AssetExists(trn); });
    });
}

}  // namespace game
