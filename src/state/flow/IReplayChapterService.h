#pragma once
#include "content/records/Season.h"
#include "framework/services/Modules.h"

namespace game {

/** Plays a chapter again from its beginning, with everything as it was then, except what was earned since. */
class IReplayChapterService {
  public:
    virtual ~IReplayChapterService() = default;
    /** Whether the story has come past that chapter's beginning. */
    virtual bool CanReplayChapter(const Chapter& chapter) const = 0;
    /**
     * Ends with the trigger Play, or Restart while a story is being played. A failure is told to the player and to the
     * log, not to the caller.
     */
    virtual Task<> ReplayChapter(Chapter chapter, CancellationToken token) = 0;
};

}  // namespace game
