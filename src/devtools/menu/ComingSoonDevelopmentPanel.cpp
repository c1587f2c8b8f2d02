#include "devtools/menu/ComingSoonDevelopmentPanel.h"

#include "content/PlatformService.h"
#include "content/assets/IAssetManager.h"
#include "content/records/Scene.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/scene/Engine.h"

namespace game {

REGISTER_COMPONENT(SceneComingSoonItem)
REGISTER_COMPONENT(ComingSoonDevelopmentPanel)

namespace {

constexpr auto CHANNEL = "DevelopmentScreen", COMING_SOON_PATH = "scene/sceneDraftPlaceHolder.ink";

/** The story's source. No fallback stands in for it, since it may be written back. None when it cannot be had. */
Task<Loaded<std::string>> ReadStory(std::string trn, CancellationToken token) {
    constexpr auto flags = LoadAssetFlags::TryToDownload | LoadAssetFlags::TryToLoad | LoadAssetFlags::Safe;
    return Locator::Get<IAssetManager>()->GetAsset<std::string>(trn, token, flags);
}

Task<> Rewrite(std::string trn, bool isEnabled, std::string comingSoonContent) {
    const auto text = co_await ReadStory(trn, {});
    if (!text) {
        Debug::LogError("The text of " + trn + " cannot be had, so it stays as it is", CHANNEL);
        co_return;
    }
    const std::string changed = isEnabled ? InkUtils::AddComingSoonContent(*text, comingSoonContent)
                                          : InkUtils::RemoveComingSoonContent(*text, comingSoonContent);
    const auto content = GetDirectories().Persistent / Locator::Get<IPlatformService>()->GetContentDirectoryPath();
    const auto file = content / Locator::Get<IAssetManager>()->GetAssetData(trn)->Path;
    Debug::Log(Format("Saving Ink File {0} with coming soon {1}", file.string(), isEnabled), CHANNEL);
    const auto writing = RunOnPool([file, changed] {
        MakeOwnFolder(GetDirectories().Persistent, file.parent_path());
        WriteFile(file, changed);
    });
    co_await writing;
}

}  // namespace

void SceneComingSoonItem::Setup(const SceneComingSoonData& sceneData) {
    Object().Name = sceneData.SceneName;
    text->Text = sceneData.SceneName;
    toggle->SetQuietly(sceneData.HasComingSoon);
}

void ComingSoonDevelopmentPanel::OnCreate() {
    pressing_ = applyButton->Clicked.Subscribe([this] { Apply().Forget(); });
    ReadScenes(reading_.Token()).Forget();
}

Task<> ComingSoonDevelopmentPanel::ReadScenes(CancellationToken token) {
    const auto block =
        co_await ReadStory(Locator::Get<IAssetManager>()->GetAssetDataTRNByPath(COMING_SOON_PATH), token);
    if (!block) co_return;
    auto scenes = co_await InkUtils::GetSceneComingSoonDataList(*block, token);
    if (token.IsCancelled()) co_return;
    comingSoonContent_ = *block;
    sceneDataList_ = std::move(scenes);
    sceneComingSoonItems_.Show(*scenesContainer, sceneComingSoonItemTemplate, sceneDataList_,
                               [](SceneComingSoonItem& row, const auto& scene) { row.Setup(scene); });
}

Task<> ComingSoonDevelopmentPanel::Apply() {
    Debug::Log("Applying ComingSoon logic", CHANNEL);
    applyButton->Interactable = false;
    applyButtonText->Text = "SAVING...";
    std::vector<Task<>> rewriting;
    for (size_t i = 0; i < sceneDataList_.size(); ++i) {
        Toggle& toggle = *sceneComingSoonItems_.All()[i]->toggle;
        const Scene& scene = *sceneDataList_[i].Scene;
        Debug::Log(Format("Coming soon for Scene {0} is {1}", scene.TRN, *toggle.IsOn), CHANNEL);
        toggle.Interactable = false;
        for (const auto& [language, file] : scene.InkFiles) {
            rewriting.push_back(Rewrite(file, toggle.IsOn, comingSoonContent_));
        }
    }
    co_await AwaitAll(std::move(rewriting));
    Debug::Log("Finish adding/removing coming soon logic. Quitting application...", CHANNEL);
    Engine::Quit();
}

}  // namespace game
