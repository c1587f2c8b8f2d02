#include "state/models/GameTransitionModel.h"

#include "framework/models/SavedModels.h"

namespace game {

SAVED_MODEL(GameTransitionModel, "game-transition", {.IsInSnapshots = true})

}  // namespace game
