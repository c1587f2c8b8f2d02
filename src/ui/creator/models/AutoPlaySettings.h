#pragma once

#include "flow/automation/AutomationController.h"

namespace game {

struct AutoPlaySettings {
    bool IsAutoPlayEnabled = false;
    /** Seconds before any other press. */
    MinMax DefaultInputDelay;
    AvatarCreatorAutoPlayConfigs Configs;
};

/** How far the creator has come by itself, on a screen that lies. Each stay begins anew. */
struct AutoPlayModel {
    bool RandomizeIterationsDone = false, CategoriesIterationsDone = false;
    /** The next category. */
    int CategoriesIterations = 0;
};

}  // namespace game
