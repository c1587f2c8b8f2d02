#pragma once

#include "framework/models/BaseModel.h"

namespace game {

/** How far the player has come in the show. */
struct ProgressModel : BaseModel<ProgressModel> {
    static constexpr int MODEL_VERSION = 1;

    SubscribableValue<std::string> CurrentEpisodeTRN, CurrentChapterTRN;
    SubscribableValue<bool> IsGameFinished{true};
    /** The player has seen all that there is, and the story will go on later. */
    bool IsComingSoonContentReached = false;
    std::string CurrentSeasonTrn;
    /** In the order of completion. */
    std::vector<std::string> CompletedSeasonsTRNs, CompletedChapterTRNs, CompletedEpisodeTRNs;
    /** Every chapter that was ever completed, each once. */
    std::vector<std::string> CumulativeCompletedChapterTRNs;

    void Reset();
    /** The story moves to another chapter: the one before is completed. Nothing when it is the same. */
    void MoveToChapter(const std::string& chapterTRN);
};
BOOST_DESCRIBE_STRUCT(ProgressModel, (BaseModel<ProgressModel>),
                      (CurrentEpisodeTRN, CurrentChapterTRN, IsGameFinished, IsComingSoonContentReached,
                       CurrentSeasonTrn, CompletedSeasonsTRNs, CompletedChapterTRNs, CompletedEpisodeTRNs,
                       CumulativeCompletedChapterTRNs))

}  // namespace game
