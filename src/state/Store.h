#pragma once

#include "framework/Subscribable.h"
#include "framework/localization/Languages.h"
#include "framework/ui/ModalModel.h"

namespace game {

/** What the player has set. Observable, and saved as bare values. */
struct SettingsModel {
    static constexpr int64_t DEFAULT_LANGUAGE_VALUE = static_cast<int64_t>(Languages::None);

    SubscribableValue<double> MusicVolume{1}, SoundsVolume{1};
    SubscribableValue<bool> VibrationsOn{true}, TextAnimationOn{true}, NotificationsOn{false};
    /** One of Languages. */
    SubscribableValue<int64_t> Language{DEFAULT_LANGUAGE_VALUE};
    /** The player has not chosen one: the platform's preference counts. */
    SubscribableValue<bool> IsDefaultLanguage{true};
};
BOOST_DESCRIBE_STRUCT(SettingsModel, (),
                      (MusicVolume, SoundsVolume, VibrationsOn, TextAnimationOn, NotificationsOn, Language,
                       IsDefaultLanguage))

/** All models of the game. They are made once and changed in place. Registered in the locator. */
class Store {
  public:
    Store();
    /** Takes back what the constructor registered. */
    void Shutdown();

    game::SettingsModel SettingsModel;
    /** These are in the locator as well, for the parts that know nothing of the store. */
    const std::shared_ptr<game::ModalModel> ModalModel = std::make_shared<game::ModalModel>();
};

}  // namespace game
