#include <gmock/gmock.h>

#include <boost/json/serialize.hpp>

#include "app/App.h"
#include "content/PlatformService.h"
#include "content/data/DataManager.h"
#include "content/data/FeatureToggles.h"
#include "devtools/AvatarInfoPanelView.h"
#include "devtools/SaveStatesHelper.h"
#include "devtools/menu/DevelopmentView.h"
#include "engine/input/Input.h"
#include "framework/models/SavedModels.h"
#include "state/files/ISavePoints.h"
#include "state/models/DbModel.h"
#include "state/models/DebugModel.h"
#include "state/models/ProgressSnapshotsModel.h"
#include "ui/menu/main/MenuPresenter.h"
#include "ui/menu/settings/SettingsTabView.h"

using namespace game;

namespace {

class DevelopmentTest : public testing::Test {
  protected:
    /** Starts the game and waits for its menu. */
    void Start(bool development) {
        app = nullptr;
        app = std::make_unique<App>(AppOptions{
            .Headless = true, .Stepped = true, .Width = 90, .Height = 160, .Data = data, .Development = development});
        Run(600);
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) app->RunFrame();
    }
    bool OpensByKey() {
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = Key::K});
        Run(2);
        return Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::DEVELOPMENT);
    }
    template <class T>
    static T* Find() {
        for (const Canvas* const canvas : Canvas::All()) {
            if (T* const found = canvas->Object().GetInChildren<T>()) return found;
        }
        return nullptr;
    }
    ~DevelopmentTest() override {
        app = nullptr;
        std::filesystem::remove_all(data);
    }
    const std::filesystem::path data =
        std::filesystem::temp_directory_path() / ("development-" + std::to_string(getpid()));
    std::unique_ptr<App> app;
};

/** Players have nothing of what a tester has switched on, not even with the tester's files. */
TEST_F(DevelopmentTest, PlayersHaveNoneOfIt) {
    Start(true);
    Locator::Get<DebugCdnSettings>()->UseDebugCdn = true;
    Locator::Get<DebugCdnSettings>()->Save();
    Locator::Get<IFeatureTogglesService>()->SetFeature("Auto Tap", true);
    const auto saving = Locator::Get<IModelFileHandler<DebugModel>>()->SaveModel();
    Run(60);
    EXPECT_TRUE(Model<DebugModel>().ShowDebug);
    EXPECT_TRUE(OpensByKey());

    Start(false);
    EXPECT_FALSE(OpensByKey());
    EXPECT_FALSE(Model<DebugModel>().ShowDebug);
    EXPECT_FALSE(Locator::Get<DebugCdnSettings>()->UseDebugCdn);
    EXPECT_FALSE(Locator::Get<IFeatureTogglesService>()->IsFeatureEnabled("Auto Tap"));
}

TEST_F(DevelopmentTest, LoadingAgainOutlivesTheMenu) {
    Start(true);
    ASSERT_TRUE(OpensByKey());
    Find<DevelopmentView>()->reloadButton->Click();
    Run(2);
    const auto screens = Locator::Get<IScreenManager>();
    ASSERT_TRUE(screens->IsScreenOpened("Loading"));
    EXPECT_FALSE(screens->IsScreenOpened(ScreenId::DEVELOPMENT));
    for (int i = 0; i < 6000 && screens->IsScreenOpened("Loading"); ++i) Run(1);
    EXPECT_FALSE(screens->IsScreenOpened("Loading"));
    EXPECT_TRUE(screens->IsScreenOpened(ScreenId::MAIN_MENU));
    EXPECT_TRUE(screens->IsScreenOpened(ScreenId::PERFORMANCE_TRACKER));
}

/** The whole game as a text brings it back, as far as the text tells; one that cannot be read changes nothing. */
TEST_F(DevelopmentTest, SaveStatesComeBack) {
    Start(true);
    const auto write = [&] {
        const Task<std::string> writing = SaveStatesHelper::GetSerializedSaveStates();
        while (!writing.IsDone()) Run(1);
        return writing.Result();
    };
    const auto apply = [&](const std::string& text) {
        const Task<> applying = SaveStatesHelper::DeserializerAndApplySaveStates(text, {});
        while (!applying.IsDone()) Run(1);
        return !applying.Failed();
    };
    auto& db = Model<DbModel>();
    auto& music = Model<SettingsModel>().MusicVolume;
    // The beginning of a chapter lies in a file of its own, which another device does not have.
    auto& beginnings = Model<ProgressSnapshotsModel>().Snapshots;
    beginnings.Set("chapter", ProgressSnapshot::Take());
    const Task<> saving = Locator::Get<ISavePoints>()->Save();
    while (!saving.IsDone()) Run(1);
    ASSERT_FALSE(beginnings.At("chapter").File.empty());
    const std::string before = write(), dbBefore = ToJson(db);
    ASSERT_TRUE(SaveStatesHelper::IsValid(before));
    music = -12;
    const std::string after = write();
    Locator::Get<ICurrencyService>()->Set(4321);
    const std::string rich = ToJson(db);

    // A text with some of the models only changes these.
    const auto all = ParseJson(after, "after").as_object();
    const json::object settings{{"Orlund.SettingsModel", all.at("Orlund.SettingsModel")}};
    music = -3;
    EXPECT_TRUE(apply(boost::json::serialize(settings)));
    EXPECT_EQ(music, -12);
    EXPECT_EQ(ToJson(db), rich);

    json::object broken = ParseJson(before, "before").as_object();
    broken["Orlund.SettingsModel"] = "no model";
    EXPECT_FALSE(apply(boost::json::serialize(broken)));
    EXPECT_EQ(music, -12);
    EXPECT_EQ(ToJson(db), rich);

    EXPECT_TRUE(apply(before));
    EXPECT_EQ(ToJson(db), dbBefore);
    EXPECT_FALSE(SaveStatesHelper::IsValid(R"({"std.string": "x"})"));

    app = nullptr;
    std::filesystem::remove_all(data);
    Start(true);
    ASSERT_TRUE(apply(before));
    const auto reading = ProgressSnapshot::Read(Model<ProgressSnapshotsModel>().Snapshots.At("chapter"));
    while (!reading.IsDone()) Run(1);
    EXPECT_FALSE(reading.Result().Models.IsEmpty());
}

class CreatorOfNobody : public IAvatarCreatorService {
  public:
    Task<> OpenAvatarCreator(Avatar, CancellationToken) override { return {}; }
    Task<> OpenAvatarNameCreator(CancellationToken) override { return {}; }
    Task<> ConfirmAvatarNameCreation(CancellationToken) override { return {}; }
    void ConfirmAvatarCreation(bool) override {}
    void SelectPurchasableElement(AvatarElement) override {}
    void ConfirmResetAvatarToInitial() override {}
    void ShowOtherLook() override {}
    void ConfirmGoToMenu() override {}
    void GoToPlayScene() override {}
    Task<> OpenOutfitCreator() override { return {}; }
    Task<> CloseOutfitCreator() override { return {}; }
    Task<> SaveOutfits(OrderedMap<std::string, Equipments>) override { return {}; }
    Task<> OpenInfoPanelScreen(CancellationToken) override { return {}; }
    Task<> CloseInfoPanelScreen(CancellationToken) override { return {}; }
    void RefreshAvatarForInfoPanel() override {
        Model<AvatarInfoPanelModel>().AvatarDataToDisplay = std::make_shared<Avatar>(Shown);
    }
    void CopyToClipboard(const std::string& text) override { Copied = text; }
    void PasteAvatarFromClipboard() override {}
    void PasteAvatarSeedFromClipboard() override {}
    Task<> GenerateLora(CancellationToken) override { return {}; }

    Avatar Shown;
    std::string Copied;
};

/** What the catalogue does not know ends its own section only. */
TEST_F(DevelopmentTest, TheInfoPanelTellsWhatAnAvatarIsMadeOf) {
    Start(true);
    const auto creator = std::make_shared<CreatorOfNobody>();
    Locator::Register<IAvatarCreatorService>(creator);
    creator->Shown = *Locator::Get<IDataManager>()->GetByTRN<Avatar>("trn:game:1:data:avatar:mira");
    creator->Shown.Outfits["Lost"]["trn:game:1:data:equipmentslot:none"] = {};
    creator->Shown.MorphTargetValues["nose"] = 0.5f;
    const auto showing = Locator::Get<IScreenManager>()->ShowScreen("AvatarInfoPanel");
    Run(2);
    const auto* const panel = Find<AvatarInfoPanelView>();
    ASSERT_TRUE(panel);
    EXPECT_EQ(*panel->detailsText->Text, "");
    panel->copyButton->Click();
    EXPECT_EQ(creator->Copied, ToJson(creator->Shown));
    const std::string text = panel->detailsText->Text;
    EXPECT_THAT(text, testing::HasSubstr("(trn:game:1:data:equipmentslot:top)</color>: "));
    EXPECT_THAT(text, testing::HasSubstr("<color=red>EXCEPTION: There is no trn:game:1:data:equipmentslot:none"));
    EXPECT_THAT(text, testing::HasSubstr("<color=lightblue>nose</color>: 0.5"));
    Locator::Get<IScreenManager>()->CloseScreenImmediately("AvatarInfoPanel");
    Locator::Unregister<IAvatarCreatorService>();
}

}  // namespace
