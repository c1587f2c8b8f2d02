#include "content/ApplicationSettings.h"
#include "framework/models/SavedModels.h"
#include "state/models/AvatarCreatorServiceModel.h"
#include "state/models/BadgeModel.h"
#include "state/models/DbModel.h"
#include "state/models/DebugModel.h"

namespace game {

SAVED_MODEL(AvatarCreatorServiceModelGameCache, "avatar-creator-service")
SAVED_MODEL(BadgeModel, "badge", {.IsInSnapshots = true})
SAVED_MODEL(DbModel, "db")
SAVED_MODEL(DebugModel, "debug", {.IsProgress = false, .IsDebugSave = true})

void AvatarCreatorServiceModelGameCache::Loaded() { Model<AvatarCreatorServiceModel>() = *this; }

void DebugModel::Reset() {
    BaseModel::Reset();
    ShowDebug = Locator::Get<ApplicationSettings>()->IsDevelopmentBuild;
}

void DebugModel::Loaded() {
    if (!Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled) Reset();
}

}  // namespace game
