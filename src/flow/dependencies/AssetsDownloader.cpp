#include <deque>
#include <unordered_set>

#include "content/ApplicationSettings.h"
#include "content/assets/IAssetManager.h"
#include "flow/dependencies/InkDependencies.h"
#include "framework/services/ServiceModule.h"
#include "platform/ConnectionService.h"

namespace game {
namespace {

/** From the first stitch on, each step of the story before the next one. */
std::vector<const StitchInfo*> StoryOrder(const InkDependencies& story) {
    std::vector<const StitchInfo*> order;
    if (story.StitchesInfo.IsEmpty()) return order;
    std::unordered_set<std::string> known;
    std::deque<std::string> queue{story.StitchesInfo.EntryAt(0).first};
    for (; !queue.empty(); queue.pop_front()) {
        if (!known.insert(queue.front()).second) continue;
        const StitchInfo* const stitch = story.StitchesInfo.Find(queue.front());
        if (!stitch) continue;
        order.push_back(stitch);
        queue.insert(queue.end(), stitch->NextStitches.begin(), stitch->NextStitches.end());
    }
    return order;
}

}  // namespace

/**
 * Begins to download, in the background, whatever of the content is missing: first what the story needs, in the order
 * in which it is reached.
 */
class AssetsDownloaderInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        if (IsAllContentShipped() || !Locator::Get<ApplicationSettings>()->DownloadFromCdn) return;
        const auto assets = Locator::Get<IAssetManager>();
        OrderedMap<std::string, IAssetManager::Entry> order;
        for (const StitchInfo* const stitch : StoryOrder(*Locator::Get<InkDependencies>())) {
            for (const auto& [trn, dependency] : ParseDependencies(stitch->Dependencies, DependencyUse::Download)) {
                if (!order.Contains(trn) && assets->ContainsAssetData(trn)) order.Set(trn, assets->GetAssetData(trn));
            }
        }
        for (const auto& entry : assets->GetAssetsDataInManifest()) {
            if (!order.Contains(entry->TRN)) order.Set(entry->TRN, entry);
        }
        std::vector<IAssetManager::Entry> entries;
        for (const auto& [trn, entry] : order) entries.push_back(entry);
        assets->StartDownloadOfAssets(entries);
        // What could not be had without a connection is asked for again.
        reconnecting_ =
            Locator::Get<ConnectionService>()->OnConnectionStatusChanged.Subscribe([assets, entries](bool isConnected) {
                if (isConnected) assets->StartDownloadOfAssets(entries);
            });
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        reconnecting_.Disconnect();
    }

  private:
    Connection reconnecting_;
};
REGISTER_COMPONENT(AssetsDownloaderInitializer)

}  // namespace game
