#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/** Who plays: whoever the platform says is signed in on the device. */
class IUserAuthenticationService {
  public:
    virtual ~IUserAuthenticationService() = default;
    /** Somebody else is about to play: the last moment to save for the one who is still there. */
    Event<> OnUserLeaving;
    /** Somebody else plays now. The storage of saves is told first. */
    Event<> OnUserChange;
    /** "NoUser" before the sign-in. */
    virtual std::string ProfileID() const = 0;
    virtual std::string ProfileHandle() const = 0;
    /** Asks until it succeeds. False when it was cancelled. */
    virtual Task<bool> Authenticate(CancellationToken token) = 0;
    /** Raises OnUserChange when somebody else plays than at the sign-in. */
    virtual Task<> CheckIsInitialProfile(CancellationToken token) = 0;
};

}  // namespace game
