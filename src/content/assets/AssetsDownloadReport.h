#pragma once

#include <vector>

#include "engine/core/Format.h"
#include "framework/Game.h"

namespace game {

struct DownloadResult {
    std::string AssetTRN;
    bool Success = false;
    /** The reason when it failed. */
    std::string Exception;
};

/** Sums up a download of many assets. */
struct AssetsDownloadReport {
    std::vector<std::string> DownloadedAssets;
    std::vector<DownloadResult> FailedDownloads;
    int DownloadElapsedTime = 0;

    std::string ToText() const {
        return Format("Assets download took {0} seconds.\nDownloaded {1} assets.\nFailed to download {2} assets.",
                      DownloadElapsedTime, DownloadedAssets.size(), FailedDownloads.size());
    }
};

}  // namespace game
