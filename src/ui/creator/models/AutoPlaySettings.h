#pragma once

#include "flow/automation/AutomationController.h"

namespace game {

struct AutoPlaySettings {
    bool IsAutoPlayEnabled = false;
    /** Seconds before each press that has no delay of its own in Configs. */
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
