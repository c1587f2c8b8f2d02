#pragma once

#include "framework/ui/navigation/ControllerInputService.h"
#include "framework/ui/navigation/NavigationService.h"

namespace game {

/**
 * Selects something when nothing is selected: at once for players with keys, with a controller when its first button is
 * pressed.
 */
class FocusRecovery : public Component {
  public:
    /** The first of these controls that can be seen is selected. */
    std::vector<std::string> selectableIds;

    void OnCreate() override;
    void OnUpdate() override;

  private:
    std::shared_ptr<NavigationService<>> navService_;
    std::shared_ptr<IControllerInputService> controllerInputService_;
};
BOOST_DESCRIBE_STRUCT(FocusRecovery, (Component), (selectableIds))

}  // namespace game
