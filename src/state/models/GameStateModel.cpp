#include "state/models/GameStateModel.h"

#include "engine/core/Format.h"
#include "framework/models/SavedModels.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"

namespace game {

SAVED_MODEL(GameStateModel, "game-state", {.IsInSnapshots = true})

bool GameStateModel::IsLost() {
    const auto& state = Model<GameStateModel>();
    const bool hasBegun =
        !Model<ProgressSnapshotsModel>().Snapshots.IsEmpty() || !Model<ProgressModel>().CompletedChapterTRNs.empty();
    return hasBegun && (!state.CurrentStoryState.Value().empty() || !state.CalledFunctions);
}

void GameStateModel::Overwrite(GameStateModel model) {
    // It asks for something of this moment, not of the one that was saved.
    model.ForceFlush = ForceFlush.Value();
    BaseModel::Overwrite(std::move(model));
}

void GameStateModel::Upgrade(int) {
    if (!DialogueHistory.empty()) DialogueHistoryList.clear();
    for (auto& [character, text] : DialogueHistory) {
        if (character) DialogueHistoryList.push_back({character->TRN, std::move(text)});
    }
    DialogueHistory.clear();
    CurrentModelVersion = MODEL_VERSION;
}

GameStateModel GameStateModel::Clone(bool clonePreviousGameStateModel) const {
    GameStateModel clone = *this;
    static_cast<BaseModel&>(clone) = {};
    clone.PrevGameStateModel = clonePreviousGameStateModel && PrevGameStateModel
                                   ? std::make_shared<GameStateModel>(PrevGameStateModel->Clone(true))
                                   : nullptr;
    return clone;
}

std::string GameStateModel::ToText() const {
    return "CurrentStoryState: " + CurrentStoryState.Value() + " / CurrentBackgroundId: " + CurrentLocationTRN.Value() +
           Format(" / CurrentZoomAmount: {0} / CurrentCameraX: {1} / CurrentCameraY: {2} / ", CurrentZoomAmount.Value(),
                  CurrentCameraX.Value(), CurrentCameraY.Value()) +
           "CurrentMusicId: " + CurrentMusicTRN.Value() + " / " +
           Format("AvatarEditorOpened: {0} / ", IsInAvatarCreatorFromGame.Value()) +
           "CurrentStitch: " + CurrentStitch.Value();
}

}  // namespace game
