#pragma once

#include "framework/ui/navigation/ControllerInputService.h"
#include "framework/ui/navigation/NavigationService.h"

namespace game {

/** Whoever plays by keys always has something selected; else the controller's first button brings it back. */
class FocusRecovery : public Component {
  public:
    /** The first that can be seen gets it. */
    std::vector<std::string> selectableIds;

    void OnCreate() override;
    void OnUpdate() override;

  private:
    std::shared_ptr<NavigationService<>> navService_;
    std::shared_ptr<IControllerInputService> controllerInputService_;
};
BOOST_DESCRIBE_STRUCT(FocusRecovery, (Component), (selectableIds))

}  // namespace game
