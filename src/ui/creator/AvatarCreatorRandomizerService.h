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
     * Another look for the person in the mirror; while somebody is undressed there, the clothes stay as they are. Ends
     * when it has settled, and never fails. Cancel the one before when you throw again.
     */
    Task<> Randomize(CancellationToken token);

  private:
    Task<> Throw(CancellationToken token);

    const std::shared_ptr<AvatarRandomizer> randomizer_;
    const std::shared_ptr<AvatarCreatorDependenciesManager> dependencies_;
    /** The latest throw says when nobody waits any more. */
    int throws_ = 0;
};

}  // namespace game
