#pragma once

#include "avatar/AvatarRandomizer.h"

namespace game {

class AvatarCreatorDependenciesManager;

/** The dice of the creator. */
class AvatarCreatorRandomizerService : public std::enable_shared_from_this<AvatarCreatorRandomizerService> {
  public:
    AvatarCreatorRandomizerService(std::shared_ptr<AvatarRandomizer> randomizer,
                                   std::shared_ptr<AvatarCreatorDependenciesManager> dependencies)
        : randomizer_(std::move(randomizer)), dependencies_(std::move(dependencies)) {}

    /**
     * Gives the person in the mirror another look, but no other clothes while they are undressed. Ends when the look
     * has settled, and never fails. Cancel the last call before you call again.
     */
    Task<> Randomize(CancellationToken token);

  private:
    Task<> Throw(CancellationToken token);

    const std::shared_ptr<AvatarRandomizer> randomizer_;
    const std::shared_ptr<AvatarCreatorDependenciesManager> dependencies_;
    /** Counts the calls of Randomize: only the latest one says that nobody waits any more. */
    int throws_ = 0;
};

}  // namespace game
