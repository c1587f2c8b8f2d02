#include "content/data/DataManager.h"
#include "engine/scene/Scenes.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/Store.h"
#include "framework/ui/ModalService.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "stage/characters/CharacterUtils.h"
#include "state/flow/FatalErrorModel.h"
#include "state/flow/GameSceneModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/UserModel.h"
#include "story/functions/SceneFunctionsService.h"
#include "story/models/DramaMeterModel.h"
#include "story/models/EmojiBombModel.h"
#include "story/models/LoveLeaderboardModel.h"
#include "story/models/LoveTriangleModel.h"
#include "story/models/TutorialModel.h"
#include "ui/menu/scenes/ScenesTab.h"

using namespace game;

namespace {

std::string Trn(const std::string& name) { return "trn:game:1:" + name; }

/** Opens the screens of tests/app/story-screens.json as a story would, without one. */
class StoryScreensDesk : public Component, public IInitializable {
  public:
    Ref<SceneObject> Menu, Album;
    Ref<SeasonRepeatButton> Season;

    void Init() override {
        Menu->SetActive(true);
        // This desk stays as long as the screens that need it.
        Scenes::Keep(*Object().Parent());
        Locator::Get<IScreenManager>()->CloseScreen(ScreenId::LOADING_SCREEN_ID).Forget();
        Locator::Register<ISceneFunctionsService>(std::make_shared<SceneFunctionsService>());
        auto& progress = Model<ProgressModel>();
        progress.CurrentEpisodeTRN = Trn("data:episode:1");
        progress.CurrentChapterTRN = Trn("data:chapter:2");
        const std::pair<const char*, float> love[] = {{"robin", 78}, {"zola", 52},  {"mira", 44}, {"jun", 22},
                                                      {"tomas", -9}, {"rafael", 5}, {"oksana", 3}};
        for (const auto& [name, points] : love) {
            const auto entity = CharacterUtils::GetEntityOfCharacter(Character(name));
            if (points != 3) EntityExtensions::SetFlagValue(entity, Trn("data:flagdefinition:known-by-player"), true);
            EntityExtensions::SetTraitValue(entity, Trn("data:traitdefinition:relationship-type"), 1);
            EntityExtensions::SetTraitValue(entity, lovePoints_, points / 2);
            EntityExtensions::SetTraitValue(entity, lovePoints_, points);
        }
        // Pretends to save, for screens that wait for it.
        flushing_ = Model<GameStateModel>().ForceFlush.Subscribe([](bool isWanted) {
            if (isWanted) Model<GameStateModel>().ForceFlush = false;
        });
        Season->Setup(*Locator::Get<IDataManager>()->GetByTRN<game::Season>(Trn("data:season:1")));
        repeating_ = Season->OnClickRepeatButton.Subscribe([](const game::Season& season) {
            Locator::Get<IModalService>()->ShowNotification(season.NameLocKey, "RideAgain", "Ok");
        });
    }

    void Photos() { Album->SetActive(!Album->IsActiveSelf()); }
    void Leaderboard() {
        auto& model = Model<LoveLeaderboardModel>();
        model.BackgroundTRN = Trn("asset:places:dining-car");
        model.LoveLeaderboardCharacterTRNs =
            std::vector<std::string>{Character("robin"), Character("zola"),   Character("mira"),  Character("jun"),
                                     Character("tomas"), Character("rafael"), Character("oksana")};
        Show(ScreenId::LOVE_LEADERBOARD);
    }
    void Triangle() {
        Model<LoveTriangleModel>() = {Trn("asset:places:dining-car"), Character("zola")};
        Show(ScreenId::LOVE_TRIANGLE);
    }
    void Tutorial() {
        auto& pages = Model<TutorialModel>().TutorialDataList;
        for (const char* const title : {"The love meter", "Somebody else", "And one more thing"})
            pages.Add({title, "It shows how somebody feels about you, also when their face does not.",
                       Trn("asset:pictures:tutorial-love"), ""});
        Show(ScreenId::TUTORIAL);
    }
    void Emojis() { Rain().Forget(); }
    void Roster() {
        for (const char* const name : {"player", "oksana", "jun", "zola", "tomas"})
            Model<GameSceneModel>().AddRosterCharacter(Character(name), "Default");
        Show(ScreenId::ROSTER);
    }
    void Drama() {
        auto& meter = Model<DramaMeterModel>();
        meter.EmojiTRN = Trn("asset:emojis:blush");
        meter.BarText = "Is that so?";
        meter.CharacterTRN = Character("robin");
        meter.IsActive = !meter.IsActive;
    }
    void Error() {
        Locator::Get<FatalErrorModel>()->Exception =
            std::make_exception_ptr(std::runtime_error("Could not read the passenger list (data/characters.json)."));
        Locator::Get<IScreenManager>()->CloseScreenImmediately(ScreenId::ROSTER);
        Show(ScreenId::FATAL_ERROR);
    }
    void Like() { Love(7); }
    void Dislike() { Love(-100); }

  private:
    static std::string Character(const std::string& name) { return Trn("data:character:" + name); }
    static void Show(const std::string& id) { Locator::Get<IScreenManager>()->ShowScreen(id).Forget(); }
    void Love(float points) {
        EntityExtensions::AdjustTraitValue(CharacterUtils::GetEntityOfCharacter(Character("robin")), lovePoints_,
                                           points);
    }
    static Task<> Rain() {
        co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::EMOJI_BOMB);
        Model<EmojiBombModel>().EmojiTRN.ForceValueChange(Trn("asset:emojis:love"));
    }

    const std::string lovePoints_ = Trn("data:traitdefinition:love-points");
    Connection flushing_, repeating_;
};
BOOST_DESCRIBE_STRUCT(StoryScreensDesk, (Component),
                      (Menu, Album, Season, Photos, Leaderboard, Triangle, Tutorial, Emojis, Roster, Drama, Like,
                       Dislike, Error))
REGISTER_COMPONENT(StoryScreensDesk)

}  // namespace
