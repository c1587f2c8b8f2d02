#pragma once
#include "engine/core/Event.h"
#include "framework/services/Modules.h"

namespace game {

/**
 * Takes the player back to the beginning of the story. Callers cover the screen before, and set the game's next state
 * afterwards.
 */
class IRestartService {
  public:
    virtual ~IRestartService() = default;

    /** A restart has run to its end. */
    Event<> OnRestart;
    /** Listeners add work that the restart has to wait for, such as sending the new saves. */
    Event<std::vector<Task<>>& /* tasks */> OnRestartTask;

    /**
     * A full reset forgets everything. The other kind keeps the database (currency, things, achievements), what the
     * characters have told of themselves, and their outfits. One runs at a time; a cancelled one stops half-way.
     * Throws OperationCancelled when somebody else signs in meanwhile.
     */
    virtual Task<> Restart(CancellationToken token, bool clearScreens, bool fullReset) = 0;
};

}  // namespace game
