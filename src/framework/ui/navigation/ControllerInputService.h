#pragma once

#include "engine/input/Input.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** What a controller's buttons mean. Each answer holds for the frame in which the button went down. */
class IControllerInputService {
  public:
    virtual ~IControllerInputService() = default;
    virtual int ControllersCount() const = 0;
    virtual bool GetAButtonDown() const = 0;
    virtual bool GetBButtonDown() const = 0;
    virtual bool GetXButtonDown() const = 0;
    virtual bool GetYButtonDown() const = 0;
    virtual bool GetStartButtonDown() const = 0;
};

/** A controller's buttons, and the keys Return, B, X, Y and Escape in their place. */
class GamepadInputService : public IControllerInputService {
  public:
    int ControllersCount() const override;
    bool GetAButtonDown() const override { return WentDown(0, Key::Return); }
    bool GetBButtonDown() const override { return WentDown(1, Key::B); }
    bool GetXButtonDown() const override { return WentDown(2, Key::X); }
    bool GetYButtonDown() const override { return WentDown(3, Key::Y); }
    bool GetStartButtonDown() const override { return WentDown(7, Key::Escape); }

  private:
    static bool WentDown(int button, Key key) { return Input::PadWentDown(button) || Input::WentDown(key); }
};

using ControllerInputManagerInitializer = ServiceModule<IControllerInputService, GamepadInputService>;

}  // namespace game
