#pragma once

#include "framework/services/Timers.h"

namespace game {

/** How the creator plays itself: seconds and counts. */
struct AvatarCreatorAutoPlayConfigs {
    int initialDelay = 0;
    MinMax skinSelectionIterations, bodyTypeSelectionIterations, confirmButtonDelay, bodyTypeChangeDelay,
        equipmentsPerSubcategoryToSelect, randomizeIterations, randomizeDelay;
};
BOOST_DESCRIBE_STRUCT(AvatarCreatorAutoPlayConfigs, (),
                      (initialDelay, skinSelectionIterations, bodyTypeSelectionIterations, confirmButtonDelay,
                       bodyTypeChangeDelay, equipmentsPerSubcategoryToSelect, randomizeIterations, randomizeDelay))

struct AutoPlaySettings {
    bool IsAutoPlayEnabled = false;
    /** Seconds before any other press. */
    MinMax DefaultInputDelay;
    AvatarCreatorAutoPlayConfigs Configs;
};

/** How far the creator has come by itself, on a screen that lies. Kept while the game runs. */
struct AutoPlayModel {
    bool RandomizeIterationsDone = false, CategoriesIterationsDone = false;
    /** The next category. */
    int CategoriesIterations = 0;
};

}  // namespace game
