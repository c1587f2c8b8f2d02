#pragma once

#include "engine/core/Event.h"
#include "framework/Game.h"

namespace game {

/** The platform's own button over the game, with which the player reaches the profile. Hidden while "Loading" is. */
class IProfileManager {
  public:
    virtual ~IProfileManager() = default;
    /** The platform's overlay covers the game, or has left it. */
    Event<> OnProfileUIShown, OnProfileUIHidden;

    /** Empty when there is none. */
    virtual std::string GetCurrentProfileDisplayName() const = 0;
    virtual std::string GetCurrentProfileVarnetID() const = 0;
    /** Ignored without a connection. */
    virtual void ShowProfileButton() = 0;
    virtual void HideProfileButton() = 0;
    /** True already while the button is about to appear. */
    virtual bool IsProfileButtonVisible() const = 0;
};

}  // namespace game
