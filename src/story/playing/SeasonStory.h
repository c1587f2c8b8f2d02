#pragma once

#include "engine/core/Task.h"
#include "story/playing/RuntimeScene.h"

namespace game {

/**
 * The show goes on for years, and nobody plays two seasons at once: each can have a story of its own, in which what
 * came before is known by variables and visits alone.
 */
struct SeasonStory {
    /** Compiles the story that the saved state belongs to; the first one for a new game. None when it was cancelled. */
    static Task<std::shared_ptr<RuntimeScene>> Get(CancellationToken token);
    /** The season that the player is in, which may be a later one of the same story. Empty for any other text. */
    static std::string SeasonOf(const RuntimeScene& scene);
    /** The seasons that begin another story than this one. */
    static std::vector<std::string> OthersThan(const RuntimeScene& scene);
    /**
     * The story that goes on where this one has ended, at its beginning. None when the show is over, as long as the
     * player's season is still the same.
     */
    static Task<std::shared_ptr<RuntimeScene>> GetNext(std::shared_ptr<RuntimeScene> scene, CancellationToken token);
};

}  // namespace game
