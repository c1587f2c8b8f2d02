#include "state/models/ProgressModel.h"

#include <algorithm>

#include "framework/models/SavedModels.h"

namespace game {

SAVED_MODEL(ProgressModel, "progress", {.IsInSnapshots = true})

void ProgressModel::Reset() {
    BaseModel::Reset();
    IsGameFinished = false;
}

void ProgressModel::MoveToChapter(const std::string& chapterTRN) {
    const std::string before = CurrentChapterTRN;
    if (before == chapterTRN) return;
    const auto add = [&](std::vector<std::string>& chapters) {
        if (std::find(chapters.begin(), chapters.end(), before) == chapters.end()) chapters.push_back(before);
    };
    if (!before.empty()) {
        add(CompletedChapterTRNs);
        add(CumulativeCompletedChapterTRNs);
    }
    CurrentChapterTRN = chapterTRN;
}

}  // namespace game
