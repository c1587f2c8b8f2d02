#include <gmock/gmock.h>

#include "../story/StoryConsole.h"
#include "avatar/AvatarRandomizer.h"
#include "content/ApplicationSettings.h"
#include "content/records/Season.h"
#include "state/economy/Rewards.h"
#include "state/flow/IRestartService.h"
#include "state/models/ProgressModel.h"
#include "story/playing/InkUtils.h"
#include "telemetry/PerformanceTrackerService.h"
#include "telemetry/listeners/AnalyticsListener.h"
#include "ui/creator/IAvatarCreatorService.h"
#include "ui/creator/models/AvatarCreatorModel.h"

using namespace game;
using testing::Contains;
using testing::ElementsAre;

namespace {

struct Events : IAnalyticsService {
    /** "name value value" for each event, without the fields that most have in common. */
    std::vector<std::string> All;
    std::shared_ptr<const AnalyticsConfiguration> Configuration() const override { return nullptr; }
    void LogEvent(const std::string& event, AnalyticsFields fields) override {
        std::string text = event;
        for (const auto& [name, value] : fields) {
            if (name == "gameID" || name == "sceneID") continue;
            if ((name == "seasonID" || name == "episodeID") && event != "endChapter") continue;
            text += " ";
            if (const auto* const found = std::get_if<std::string>(&value)) text += *found;
            if (const auto* const found = std::get_if<int>(&value)) text += std::to_string(*found);
        }
        All.push_back(text);
    }
};

SceneObject* Make(json::object components, json::object child = {{"name", "child"}}) {
    return Instantiate(Assets::Add(std::make_unique<Template>(
        json::value{{"name", "modules"}, {"components", std::move(components)}, {"children", {std::move(child)}}})));
}

TEST(Listeners, TellWhatHappensInAStory) {
    const auto events = std::make_shared<Events>();
    StoryConsole console({.Text = R"(INCLUDE trn:game:1:asset:story:header
~ playerName = ")" + InkUtils::PlainText("<3 Mia") +
                                  R"("
Narrator: And now?
~ ChapterSetExternal(chapter_1)
~ SeasonSetExternal(season_2)
~ EpisodeSetExternal(episode_2)
~ ChapterSetExternal(chapter_2)
~ ItemForcePurchaseExternal(item_bell)
Mira: Tea, {playerName}? Miam!
* [With {playerName}]
- Mira: Sugar?
* [Two]
- Narrator: Good.
-> END
)"});
    Locator::Register<IAnalyticsService>(events);
    const auto listener = Make({{"GameAnalyticsListenerInitializer", json::object()}})->Get<AnalyticsListener>();
    Model<UserModel>().PlayerCharacter->UnlocalizableName = "<3  Mia";
    Model<GameStateModel>().LastSeenLovePointsPerCharacter = {{0, "mira", 9}, {1, "jun", 3}};
    listener->Init();
    Model<UserModel>().HasPlayedBefore = true;
    ASSERT_TRUE(console.Play(10'000));
    listener->Shutdown();
    const size_t count = events->All.size();
    Locator::Get<IActionRouter>()->Invoke("StartSeason");
    EXPECT_EQ(events->All.size(), count);
    const std::string first = "trn:game:1:data:chapter:1", second = "trn:game:1:data:chapter:2";
    EXPECT_THAT(
        events->All,
        testing::IsSupersetOf(
            {std::string("startGame Between Stations"), "startChapter " + first + " CHAPTER_1_NAME",
             "endChapter trn:game:1:data:season:1 trn:game:1:data:episode:1 " + first + " CHAPTER_1_NAME mira jun N/A",
             "viewChoice " + second + " Mira: Tea, Player? Miam!\n With Player",
             "viewChoice " + second + " Mira: Sugar?\n Two",
             "selectChoice " + second + " Mira: Tea, Player? Miam!\n 0 With Player"}));
}

struct Restarts : IRestartService {
    Task<> Restart(CancellationToken, bool, bool) override { return {}; }
};

TEST(Listeners, TellWhatIsDoneInTheMenu) {
    const auto events = std::make_shared<Events>();
    const StoryConsole console({});
    Locator::Register<IAnalyticsService>(events);
    const auto restarts = std::make_shared<Restarts>();
    Locator::Register<IRestartService>(restarts);
    const auto listener = Make({{"MenuAnalyticsListenerInitializer", json::object()}})->Get<AnalyticsListener>();
    Model<ProgressModel>().Reset();
    Locator::Get<ICurrencyService>()->Set(0);
    listener->Init();
    Locator::Get<ICurrencyService>()->Adjust(7);
    for (const int cost : {0, 5}) {
        const auto item = std::make_shared<Item>();
        item->TRN = "bell";
        item->NameLocKey = "BELL";
        item->Category = "possession";
        item->Cost = cost;
        Locator::Get<IActionRouter>()->Invoke("PurchaseItem", std::shared_ptr<const Item>(item));
    }
    Locator::Get<IActionRouter>()->Invoke("ReplayChapter", Chapter{"chapter:1", "ONE", ""});
    restarts->OnRestart.Notify();
    listener->Shutdown();
    EXPECT_THAT(events->All, ElementsAre("gainCurrency  7 7", "unlockItem  bell BELL possession",
                                         "spendCurrency  bell BELL possession 7 5", "unlockItem  bell BELL possession",
                                         "replayChapter  chapter:1 ONE", "resetProgress "));
}

struct Creator : IAvatarCreatorService {
    MOCK_METHOD(Task<>, OpenAvatarCreator, (Avatar, CancellationToken), (override));
    MOCK_METHOD(Task<>, OpenAvatarNameCreator, (CancellationToken), (override));
    MOCK_METHOD(Task<>, ConfirmAvatarNameCreation, (CancellationToken), (override));
    MOCK_METHOD(void, ConfirmAvatarCreation, (bool), (override));
    MOCK_METHOD(void, SelectPurchasableElement, (AvatarElement), (override));
    MOCK_METHOD(void, ConfirmResetAvatarToInitial, (), (override));
    MOCK_METHOD(void, ShowOtherLook, (), (override));
    MOCK_METHOD(void, ConfirmGoToMenu, (), (override));
    MOCK_METHOD(void, GoToPlayScene, (), (override));
    MOCK_METHOD(Task<>, OpenOutfitCreator, (), (override));
    MOCK_METHOD(Task<>, CloseOutfitCreator, (), (override));
    MOCK_METHOD(Task<>, SaveOutfits, ((OrderedMap<std::string, Equipments>)), (override));
    MOCK_METHOD(Task<>, OpenInfoPanelScreen, (CancellationToken), (override));
    MOCK_METHOD(Task<>, CloseInfoPanelScreen, (CancellationToken), (override));
    MOCK_METHOD(void, RefreshAvatarForInfoPanel, (), (override));
    MOCK_METHOD(void, CopyToClipboard, (const std::string&), (override));
    MOCK_METHOD(void, PasteAvatarFromClipboard, (), (override));
    MOCK_METHOD(void, PasteAvatarSeedFromClipboard, (), (override));
    MOCK_METHOD(Task<>, GenerateLora, (CancellationToken), (override));
};

TEST(Listeners, TellHowSomebodyWasDressed) {
    Debug::Configure({.LogType = LogType::Exception});
    {
        Engine engine(1);
        const auto events = std::make_shared<Events>();
        Locator::Register(std::make_shared<Store>());
        Locator::Register<IAnalyticsService>(events);
        const auto creator = std::make_shared<Creator>();
        Locator::Register<IAvatarCreatorService>(creator);
        const auto randomizer = std::make_shared<AvatarRandomizer>(nullptr);
        Locator::Register(randomizer);
        const auto listener =
            Make({{"AvatarCreatorAnalyticsListenerInitializer", json::object()}})->Get<AnalyticsListener>();
        listener->Init();
        const auto top = std::make_shared<EquipmentSlot>();
        top->NameLocKey = "Top";
        for (const auto& slot : {top, std::shared_ptr<EquipmentSlot>(), top}) {
            Model<AvatarCreatorModel>().CurrentEquipmentSlot = slot;
        }
        randomizer->OnRandomize.Notify();
        Avatar avatar;
        avatar.Equipments = {{"top", {"shirt", "red"}}};
        creator->OnAvatarDataSaved.Notify(avatar);
        listener->Shutdown();
        EXPECT_THAT(events->All, ElementsAre("saveAvatar  FirstAvatarCreation  {\"Top\":2,\"BodyType\":1} "
                                             "{\"top\":{\"EquipmentTRN\":\"shirt\",\"PaintTRN\":\"red\"}}  1"));
    }
    Locator::Clear();
}

TEST(Listeners, TellWhenTheGameIsSlow) {
    Debug::Configure({.LogType = LogType::Exception});
    {
        Engine engine(0.2);  // Five frames a second.
        const auto events = std::make_shared<Events>();
        Locator::Register(std::make_shared<Store>());
        Locator::Register<IAnalyticsService>(events);
        const std::shared_ptr<IActionRouter> router = std::make_shared<ActionRouter>();
        Locator::Register(router);
        SceneObject* const project = Make(
            {{"TickManager", json::object()},
             {"PerformanceTrackerServiceInitializer", json::object()},
             {"Context", {{"initializeOnCreate", false}, {"registerOnLocator", false}}}},
            {{"name", "listener"}, {"components", {{"PerformanceAnalyticsListenerInitializer", {{"context", ".."}}}}}});
        const auto settings = std::make_shared<ApplicationSettings>();
        settings->AreDebugMenusEnabled = false;
        Locator::Register(settings);
        project->Get<TickManager>()->Init();
        project->Get<PerformanceTrackerServiceInitializer>()->Init({}).Forget();
        project->GetInChildren<AnalyticsListener>()->Init();
        project->Get<Context>()->OnInitializationFinish.Notify(1500);
        for (int i = 0; i < 2; ++i) {
            router->Invoke("startLoadingGame");
            router->Invoke("finishLoadingGame", int64_t{500});
        }
        EXPECT_THAT(events->All, ElementsAre("loadGameStart", "loadAppComplete 2000", "loadGameComplete 500",
                                             "loadGameStart", "loadGameComplete 500"));
        events->All.clear();
        for (int i = 0; i < 5 * 65; ++i) engine.RunFrame();
        EXPECT_EQ(std::count_if(events->All.begin(), events->All.end(),
                                [](const std::string& event) { return event.starts_with("FPSWarning"); }),
                  2);
    }
    Locator::Clear();
}

}  // namespace
