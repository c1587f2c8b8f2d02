#pragma once

#include "framework/Game.h"

namespace game {

/** The toggle beside it shows one of the player's settings, and changes it. */
class SettingSwitch : public Component {
  public:
    /** The name of a switch in SettingsModel. */
    std::string setting;

    void OnCreate() override;

  private:
    Connection connection_;
};
BOOST_DESCRIBE_STRUCT(SettingSwitch, (Component), (setting))

}  // namespace game
