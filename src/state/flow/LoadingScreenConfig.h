#pragma once
#include "content/localization/Localization.h"
#include "engine/core/Json.h"

namespace game {

/** What the loading screen says and shows, and how long one waits behind it. In the locator. */
struct LoadingScreenConfig {
    /** The game waits at most so many seconds for what is loaded ahead. */
    int MaxLoadingTime = 0;
    int TimeBetweenTips = 0;
    bool TipsEnabled = true;
    /** Localization keys. */
    std::vector<std::string> Tips;

    /** Whether what follows replaces the looks of the template. */
    bool OverrideTemplate = false;
    std::string CopyrightText, BackgroundImageTRN, LogoImageTRN;
    /** The logo's TRN is the text of LogoLocalizedKey. */
    bool LogoIsLocalized = false;
    std::string LogoLocalizedKey;

    /** Of the logo in the player's language; empty when there is none. */
    std::string LogoTRN() const {
        if (!LogoIsLocalized) return LogoImageTRN;
        return LogoLocalizedKey.empty() ? "" : LocalizationUtilities::ToLocalizedAssetTRN(LogoLocalizedKey);
    }
};
BOOST_DESCRIBE_STRUCT(LoadingScreenConfig, (),
                      (MaxLoadingTime, TimeBetweenTips, TipsEnabled, Tips, CopyrightText, OverrideTemplate,
                       BackgroundImageTRN, LogoImageTRN, LogoIsLocalized, LogoLocalizedKey))

}  // namespace game
