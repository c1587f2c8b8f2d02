#pragma once

#include "framework/models/BaseModel.h"

namespace game {

/**
 * What the story has already done since its own state was taken, so that going on from there does not repeat it. For
 * others who read saved games: GameStateModel::CalledFunctions knows more.
 */
struct GameTransitionModel : BaseModel<GameTransitionModel> {
    static constexpr int MODEL_VERSION = 1;

    /** In the order in which they ran. */
    std::vector<std::string> CalledFunctionsId;
};
BOOST_DESCRIBE_STRUCT(GameTransitionModel, (BaseModel<GameTransitionModel>), (CalledFunctionsId))

}  // namespace game
