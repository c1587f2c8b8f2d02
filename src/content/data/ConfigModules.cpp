#include "content/data/ContentModule.h"
#include "content/data/DeviceTier.h"
#include "content/data/GameManifest.h"
#include "content/data/ProfanityFilter.h"
#include "content/data/StoryRecords.h"

/** Services that are one data file, or are made of one. */
namespace game {

using InteractiveFictionConfigInitializer =
    ContentModule<InteractiveFictionConfig, &DataFilePaths::InteractiveFictionConfigFilePath>;
REGISTER_COMPONENT(InteractiveFictionConfigInitializer)

using GameManifestInitializer = ContentModule<GameManifest, &DataFilePaths::GameManifestFilePath>;
REGISTER_COMPONENT(GameManifestInitializer)

using DeviceTierServiceInitializer =
    ContentModule<DeviceTierService, &DataFilePaths::PerformanceConfigFilePath, DeviceTierConfiguration>;
REGISTER_COMPONENT(DeviceTierServiceInitializer)

using ProfanityFilterServiceInitializer =
    ContentModule<ProfanityFilterService, &DataFilePaths::ProfanitiesConfigFilePath, ProfanitiesConfiguration>;
REGISTER_COMPONENT(ProfanityFilterServiceInitializer)

}  // namespace game
