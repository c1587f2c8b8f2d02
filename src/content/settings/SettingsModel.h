#pragma once

#include "framework/localization/Languages.h"
#include "framework/models/BaseModel.h"

namespace game {

/** What the player has set. */
struct SettingsModel : BaseModel<SettingsModel> {
    static constexpr int MODEL_VERSION = 1;
    static constexpr int64_t DEFAULT_LANGUAGE_VALUE = static_cast<int64_t>(Languages::None);

    SubscribableValue<double> MusicVolume{1}, SoundsVolume{1};
    SubscribableValue<bool> VibrationsOn{true}, TextAnimationOn{true}, NotificationsOn{false};
    /** One of Languages. */
    SubscribableValue<int64_t> Language{DEFAULT_LANGUAGE_VALUE};
    /** The player has not chosen a language: the platform's preference counts. */
    SubscribableValue<bool> IsDefaultLanguage{true};

    /** Reset and Overwrite take the platform's language as long as the player has chosen none. */
    void Reset();
    void Overwrite(SettingsModel model);
};
BOOST_DESCRIBE_STRUCT(SettingsModel, (BaseModel<SettingsModel>),
                      (MusicVolume, SoundsVolume, VibrationsOn, TextAnimationOn, NotificationsOn, Language,
                       IsDefaultLanguage))

}  // namespace game
