/*
 * Turns four of the content's data files into services in the locator, and holds the loader in
 * which the typed LoadDataFile templates end. Two modules register what the file holds, so they
 * fail without it; the other two build a service from the file and go on with a default-made
 * configuration when loading fails.
 */
#include "content/data/ContentModule.h"
#include "content/data/DeviceTier.h"
#include "content/data/GameManifest.h"
#include "content/data/ProfanityFilter.h"
#include "content/records/InteractiveFictionConfig.h"

/** Services that are one data file, or are made of one. */
namespace game {

Task<AnyAsset> LoadDataFile(AssetType type, std::string path, CancellationToken token) {
    const auto assets = Locator::Get<IAssetManager>();
    const AnyAsset data = co_await assets->GetAsset(type, assets->GetAssetDataTRNByPath(path), token);
    // A cancelled load ends without an error and gives back whatever came, perhaps nothing, so
    // callers look at the token before they use the result.
    if (!data && !token.IsCancelled()) throw std::runtime_error("The content lacks its data file \"" + path + "\"");
    co_return data;
}

using InteractiveFictionConfigInitializer = ContentModule<InteractiveFictionConfig, "InteractiveFictionConfigFilePath">;
REGISTER_COMPONENT(InteractiveFictionConfigInitializer)

using GameManifestInitializer = ContentModule<GameManifest, "GameManifestFilePath">;
REGISTER_COMPONENT(GameManifestInitializer)

using DeviceTierServiceInitializer =
    ContentModule<DeviceTierService, "PerformanceConfigFilePath", DeviceTierConfiguration>;
REGISTER_COMPONENT(DeviceTierServiceInitializer)

using ProfanityFilterServiceInitializer =
    ContentModule<ProfanityFilterService, "ProfanitiesConfigFilePath", ProfanitiesConfiguration>;
REGISTER_COMPONENT(ProfanityFilterServiceInitializer)

}  // namespace game
