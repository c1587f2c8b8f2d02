#include <deque>
#include <unordered_set>

#include "content/ApplicationSettings.h"
#include "content/assets/IAssetManager.h"
#include "content/data/DataManager.h"
#include "content/localization/Localization.h"
#include "content/records/Scene.h"
#include "engine/core/Files.h"
#include "engine/core/Until.h"
#include "flow/dependencies/InkDependencies.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ModalService.h"
#include "platform/ConnectionService.h"

namespace game {
namespace {

/** The story's stitches from the first one on, in the order in which a player can reach them. */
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

/** Stories and tables that only players of other languages read, by TRN. */
std::unordered_set<std::string> TextsOfOthers(const IAssetManager& assets) {
    const Languages language = Locator::Get<ILocalizationManager>()->CurrentLanguage();
    constexpr Languages always = SceneExtensions::DEFAULT_SCENE_LANGUAGE;
    std::unordered_set<std::string> others, own;
    for (const auto& [trn, scene] : Locator::Get<IDataManager>()->GetByType<Scene>()) {
        const bool isTold = scene->InkFiles.Contains(language);
        for (const auto& [told, file] : scene->InkFiles) {
            (told == (isTold ? language : always) ? own : others).insert(file);
        }
    }
    for (const auto& [trn, table] : assets.GetAssetsDataWithTRNSegment("localization", ".json")) {
        for (const auto& data : Locator::Get<LocalizationDirectory>()->localizations) {
            const bool isRead = data.language == EnumName(language) || data.language == EnumName(always);
            if (table->Path.find("/" + data.folder + "/") != std::string::npos) (isRead ? own : others).insert(trn);
        }
    }
    // Languages can share a file.
    for (const std::string& trn : own) others.erase(trn);
    return others;
}

/** Tells why there are no pictures, if that is news, and goes on with them when there is room. */
Task<> DownloadWithRoom(std::function<void()> download, bool isNews, CancellationToken token) {
    constexpr double PAUSE = 10;
    if (isNews) {
        // Another dialog may need an answer.
        const auto screens = Locator::Get<IScreenManager>();
        co_await Until([=] { return !screens->IsScreenOpened(UIConstants::MODAL_SCREEN_ID); }, token);
        Locator::Get<IModalService>()->ShowNotification("NoRoomTitle", "NoRoomDescription", "Ok");
    }
    while (IsDiskFull(GetDirectories().Persistent)) co_await Until(WaitDelay(PAUSE), token);
    download();
}

}  // namespace

/**
 * Begins to download, in the background, whatever of the content is missing: first what the story needs, in the order
 * in which it is reached. The texts of another language come when the player chooses it.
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
        const auto download = [assets, order] {
            const auto others = TextsOfOthers(*assets);
            std::vector<IAssetManager::Entry> entries;
            for (const auto& [trn, entry] : order) {
                if (!others.contains(trn)) entries.push_back(entry);
            }
            assets->StartDownloadOfAssets(entries);
        };
        listening_ += assets->OnAssetDownloadFailed.Subscribe([this, download](auto&) {
            if (!waiting_.IsDone() || !IsDiskFull(GetDirectories().Persistent)) return;
            waiting_ = DownloadWithRoom(download, !std::exchange(hasTold_, true), Lifetime());
        });
        download();
        // What could not be had without a connection is asked for again.
        listening_ +=
            Locator::Get<ConnectionService>()->OnConnectionStatusChanged.Subscribe([download](bool isConnected) {
                if (isConnected) download();
            });
        listening_ +=
            Locator::Get<ILocalizationManager>()->OnLanguageChanged.Subscribe([download](auto) { download(); });
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        listening_.Clear();
    }

  private:
    Connections listening_;
    Task<> waiting_;
    bool hasTold_ = false;
};
REGISTER_COMPONENT(AssetsDownloaderInitializer)

}  // namespace game
