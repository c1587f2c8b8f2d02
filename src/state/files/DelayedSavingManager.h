#pragma once

#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/** Decides when saves go to the cloud. Without a cloud there is nothing to do, and everything ends at once. */
class DelayedSavingManager {
  public:
    virtual ~DelayedSavingManager() = default;
    /** Sends within two seconds. */
    virtual void ScheduleEarlyFlush() = 0;
    /** Sends now. Ends when all is sent. */
    virtual Task<> FlushTask() = 0;
    /** From now on nothing is sent: another device has taken over. */
    virtual void StopFlush() = 0;
    /**
     * Sends at once what was about to be sent, and ends when nothing of it is left, or after some seconds: then the
     * rest is sent behind what comes next.
     */
    virtual Task<> WaitUntilFlush(CancellationToken token) = 0;
};

}  // namespace game
