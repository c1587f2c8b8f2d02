#include "flow/chapter/GameInitializer.h"

#include "content/assets/IAssetManager.h"
#include "content/audio/AudioUtils.h"
#include "content/data/DataManager.h"
#include "content/records/AudioConfig.h"
#include "engine/core/AtMost.h"
#include "engine/input/Input.h"
#include "framework/models/Store.h"
#include "framework/services/ActionRouter.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/IDependenciesManager.h"
#include "state/models/UserModel.h"
#include "story/models/TutorialModel.h"

namespace game {

REGISTER_COMPONENT(GameInitializer)

namespace {

constexpr const char* SCREENS[] = {
    ScreenId::FULL_SCREEN_ACTORS,     ScreenId::DIALOGUE,           ScreenId::GRID_CHOICE, ScreenId::GAME,
    ScreenId::CHARACTER_PRESENTATION, ScreenId::ACHIEVEMENT_TOASTER};
/** Screens to close at the end of a chapter. The first ones are the story's, which may have left them open. */
constexpr const char* SCREENS_TO_CLOSE[] = {ScreenId::ROSTER,
                                            ScreenId::LIST_CHOICE,
                                            ScreenId::OUTSIDE_SPEAKER_DIALOGUE,
                                            ScreenId::EMOJI_BOMB,
                                            ScreenId::TUTORIAL,
                                            ScreenId::LOVE_LEADERBOARD,
                                            ScreenId::LOVE_TRIANGLE,
                                            ScreenId::WELCOME_INTERSTITIAL,
                                            ScreenId::GRID_CHOICE,
                                            ScreenId::DIALOGUE,
                                            ScreenId::GAME,
                                            ScreenId::CHARACTER_PRESENTATION,
                                            ScreenId::FULL_SCREEN_ACTORS,
                                            ScreenId::ACHIEVEMENT_TOASTER};

}  // namespace

Task<> GameInitializer::LoadSounds(CancellationToken token) {
    const auto config = Locator::Get<AudioTRNConfig>();
    const auto data = Locator::Get<IDataManager>();
    const auto dependencies = Locator::Get<IDependenciesManager>();
    std::vector<Task<>> loads;
    for (const std::string& trn :
         {config->AchievementUnlockSfxTRN, config->DramaMeterDecreaseSfxTRN, config->DramaMeterIncreaseSfxTRN,
          config->HotTipSfxTRN, config->LoveLeaderboardOpeningSfxTRN}) {
        const auto sound = data->GetByTRN<AudioConfig>(trn);
        if (!sound) continue;
        pinnedClips_.push_back(sound->ClipTRN);
        dependencies->MarkDependencyAsPersistent(pinnedClips_.back(), DependenciesConstants::SFX_TYPE);
        loads.push_back(AudioUtils::Preload(trn, token));
    }
    co_await AwaitAll(std::move(loads));
}

Task<> GameInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    waiting_ = context->OnInitializationFinish.Subscribe([this](int64_t milliseconds) {
        waiting_.Disconnect();
        Locator::Get<IActionRouter>()->Invoke("finishLoadingGame", milliseconds);
    });
    const Task<> starting = Start(token);
    co_await starting.End();
    // Nobody calls Shutdown after a start that failed.
    if (starting.Failed() || token.IsCancelled()) Release();
    starting.Result();
}

Task<> GameInitializer::Start(CancellationToken token) {
    co_await AtMost(1, LoadSounds(token), token);
    const auto screenManager = Locator::Get<IScreenManager>();
    for (const char* const screen : SCREENS) {
        if (token.IsCancelled()) co_return;
        co_await screenManager->ShowScreen(screen, token);
    }
    if (token.IsCancelled()) co_return;
    gameSceneService_ = std::make_shared<GameSceneService>(context);
    // Registered before the story starts, since its first steps may already want to leave.
    Locator::Register<IGameSceneService>(gameSceneService_);
    co_await gameSceneService_->Init(token);
    if (!token.IsCancelled()) Model<UserModel>().HasPlayedBefore = true;
}

void GameInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Release();
}

void GameInitializer::Release() {
    refreshing_.Cancel();
    // The story ends first: closing its screens would release the line that waits there.
    if (gameSceneService_) {
        gameSceneService_->Shutdown();
        Locator::Unregister<IGameSceneService>();
        gameSceneService_.reset();
    }
    const auto screenManager = Locator::Get<IScreenManager>();
    for (const char* const screen : SCREENS_TO_CLOSE) {
        if (screenManager->IsScreenOpened(screen)) screenManager->CloseScreenImmediately(screen);
    }
    // Drops tutorial pages that the story had no time to show.
    Model<TutorialModel>().Reset();
    const auto dependencies = Locator::Get<IDependenciesManager>();
    for (const auto& clip : std::exchange(pinnedClips_, {})) dependencies->RemovePersistentAsset(clip);
    // The compiled story is large, and every game compiles its own.
    Locator::Get<GameSceneConfig>()->Scene.reset();
}

void GameInitializer::OnUpdate() {
    if (!gameSceneService_ || !Input::WentDown(Key::Digit1)) return;
    if (Locator::Get<GameSceneConfig>()->GameSceneType() != GameSceneType::Halvard) return;
    gameSceneService_->RefreshAndRestartScene(refreshing_.Renew()).Forget();
}

}  // namespace game
