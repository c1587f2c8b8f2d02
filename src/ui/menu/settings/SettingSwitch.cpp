#include "ui/menu/settings/SettingSwitch.h"

#include <boost/mp11.hpp>

#include "content/settings/SettingsModel.h"
#include "framework/models/Store.h"
#include "framework/ui/Bind.h"

namespace game {

REGISTER_COMPONENT(SettingSwitch)

void SettingSwitch::OnCreate() {
    SettingsModel& settings = Model<SettingsModel>();
    using Members = boost::describe::describe_members<SettingsModel, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Members>([&](auto member) {
        if constexpr (std::is_same_v<std::decay_t<decltype(settings.*member.pointer)>, SubscribableValue<bool>>) {
            if (member.name == setting) connection_ = Bind(Object().Get<Toggle>(), settings.*member.pointer);
        }
    });
    if (!connection_) throw std::runtime_error("There is no setting '" + setting + "' to switch");
}

}  // namespace game
