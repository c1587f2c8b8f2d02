#include "flow/GameFSMInitializer.h"

#include <algorithm>

#include "avatar/look/AvatarLook.h"
#include "content/EnvironmentVars.h"
#include "content/localization/Localization.h"
#include "engine/core/Base64.h"
#include "engine/core/Memory.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/draw/HeadStart.h"
#include "engine/scene/Scenes.h"
#include "flow/automation/AutomationController.h"
#include "flow/loading/LoadingScreen.h"
#include "flow/restart/GameSceneStateController.h"
#include "framework/IsBlank.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/Store.h"
#include "framework/services/ActionRouter.h"
#include "state/files/ISavePoints.h"
#include "state/flow/FatalErrorModel.h"
#include "state/flow/IDependenciesManager.h"
#include "state/flow/IReloadService.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"

namespace game {

REGISTER_COMPONENT(GameFSMInitializer)

namespace {

constexpr auto CHANNEL = "GameFSM";

/** What the main thread would otherwise unpack while everybody looks. */
constexpr std::pair<GameStates, const char*> UNPACKED_EARLY[] = {
    {GameStates::AvatarCreator, "mirror"}, {GameStates::Game, "heart-card"}, {GameStates::Game, "line-dots"},
    {GameStates::Game, "medal"},           {GameStates::Game, "spotlight"},  {GameStates::Game, "suitcase"}};

struct Transition {
    GameStates From, To;
    GameTriggers Trigger;
};
constexpr Transition TRANSITIONS[] = {
    {GameStates::MainMenu, GameStates::Game, GameTriggers::Play},
    {GameStates::MainMenu, GameStates::AvatarCreator, GameTriggers::GoToAvatarCreator},
    {GameStates::MainMenu, GameStates::MainMenu, GameTriggers::Reload},
    {GameStates::AvatarCreator, GameStates::Game, GameTriggers::Play},
    {GameStates::AvatarCreator, GameStates::MainMenu, GameTriggers::GoToMenu},
    {GameStates::AvatarCreator, GameStates::AvatarCreator, GameTriggers::Reload},
    {GameStates::Game, GameStates::MainMenu, GameTriggers::GoToMenu},
    {GameStates::Game, GameStates::AvatarCreator, GameTriggers::GoToAvatarCreator},
    {GameStates::Game, GameStates::End, GameTriggers::GoToEnd},
    {GameStates::Game, GameStates::Game, GameTriggers::Restart},
    {GameStates::Game, GameStates::Game, GameTriggers::Reload},
    {GameStates::End, GameStates::MainMenu, GameTriggers::GoToMenu},
    {GameStates::End, GameStates::Game, GameTriggers::Restart},
    {GameStates::MainMenu, GameStates::FatalError, GameTriggers::GoToFatalError},
    {GameStates::Game, GameStates::FatalError, GameTriggers::GoToFatalError},
    {GameStates::AvatarCreator, GameStates::FatalError, GameTriggers::GoToFatalError},
};

/** The state's name in the log. */
std::string NameOf(GameStates state) { return state == GameStates::MainMenu ? "Menu" : EnumName(state); }

/** Decodes a parameter of the page: Base64 whose "+" may have become spaces. */
std::string DecodeParam(std::string param) {
    std::ranges::replace(param, ' ', '+');
    return FromBase64(param);
}

}  // namespace

const std::string& GameFSMInitializer::SceneOf(GameStates state) const {
    switch (state) {
        case GameStates::Game:
            return gameSceneName;
        case GameStates::AvatarCreator:
            return avatarCreatorSceneName;
        case GameStates::End:
            return endSceneName;
        case GameStates::FatalError:
            return fatalErrorSceneName;
        default:
            return menuSceneName;
    }
}

void GameFSMInitializer::Init() {
    LogLifeCycle(*this, "Init");
    ReadInitParams();

    fsm_ = std::make_shared<FSM<GameStates, GameTriggers>>(GetInitialGameState());
    for (const auto& [from, to, trigger] : TRANSITIONS) fsm_->AddTransition(from, to, trigger);
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<GameStates>>([&](auto id) {
        State& state = fsm_->GetState(id.value);
        connections_ += state.OnStateEnterEvent.Subscribe([this, id = id.value] { OnStateEnter(id); });
        connections_ += state.OnStateExitEvent.Subscribe([this, id = id.value] { OnStateExit(id); });
    });
    Locator::Register<IGameFSM>(fsm_);
    fsm_->Start();
}

void GameFSMInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    entering_.Cancel();
    connections_.Clear();
    fsm_.reset();
    Locator::Unregister<IGameFSM>();
}

// ---- How it begins

void GameFSMInitializer::ReadInitParams() {
    globalSceneParam_.clear();
    std::string language, automation;
    if (Device().Platform == Platform::WebGLPlayer) {
        const auto variables = Locator::Get<EnvironmentVarsService>();
        const auto read = [&](const char* key) { return variables->GetVar<std::string>(key, ""); };
        language = read(EnvironmentVars::LANGUAGE_VAR_KEY);
        globalSceneParam_ = read(EnvironmentVars::GLOBAL_SCENE_VAR_KEY);
        automation = read(EnvironmentVars::AUTOMATION_CONFIG_VAR_KEY);
        try {
            if (!IsBlank(globalSceneParam_)) globalSceneParam_ = DecodeParam(globalSceneParam_);
        } catch (const std::exception& e) {
            Debug::LogException("Failed to parse global scene param '" + globalSceneParam_ + "'", CHANNEL, e);
        }
        try {
            if (!IsBlank(automation)) {
                automation = DecodeParam(automation);
                Locator::Get<AutomationController>()->EnableAutomation(
                    FromJsonText<AutomationConfig>(automation, "The automation config"));
            }
        } catch (const std::exception& e) {
            Debug::LogException("Failed to parse automation config param '" + automation + "'", CHANNEL, e);
        }
    }
    Debug::Log(
        Format("Init params:\n{0}: {1}\n{2}: {3}\n{4}: {5}\n", EnvironmentVars::GLOBAL_SCENE_VAR_KEY, globalSceneParam_,
               EnvironmentVars::LANGUAGE_VAR_KEY, language, EnvironmentVars::AUTOMATION_CONFIG_VAR_KEY, automation),
        CHANNEL);
    pageLanguage_ = EnumFromName<Languages>(language);
}

GameStates GameFSMInitializer::GetInitialGameState() const {
    if (Locator::Get<FatalErrorModel>()->Exception) return GameStates::FatalError;
    if (Model<GameStateModel>().IsInAvatarCreatorFromGame && !GameSceneStateController::NeedsUpdate())
        return GameStates::AvatarCreator;
    if (Model<ProgressModel>().IsComingSoonContentReached) return GameStates::MainMenu;
    if (!IsBlank(globalSceneParam_)) return GameStates::Game;
    return Locator::Get<ApplicationSettings>()->InitialGameState;
}

// ---- From state to state

void GameFSMInitializer::OnStateEnter(GameStates state) { Enter(state, entering_.Renew()).Forget(); }

Task<> GameFSMInitializer::Enter(GameStates state, CancellationToken token) {
    Debug::Log("On" + NameOf(state) + "StateEnter", CHANNEL);
    const auto shutdownError = std::exchange(shutdownError_, nullptr);
    if (shutdownError && state != GameStates::FatalError) {
        Fail(shutdownError, "Failed to shutdown context");
        co_return;
    }
    try {
        co_await Locator::Get<IReloadService>()->Finish(token);
        if (token.IsCancelled()) co_return;
        if (const auto language = std::exchange(pageLanguage_, std::nullopt)) {
            co_await LocalizationUtilities::TakeLanguage(*language, Locator::Get<ILocalizationManager>(), token);
            if (token.IsCancelled()) co_return;
        }
        if (state == GameStates::FatalError) {
            Debug::LogError(Locator::Get<FatalErrorModel>()->ToText(), CHANNEL);
        } else if (state != GameStates::AvatarCreator) {
            if (state != GameStates::End) co_await LoadingScreen::Show(token);
            if (token.IsCancelled()) co_return;
            if (state == GameStates::Game) {
                co_await GameSceneStateController::EnterGameState(globalSceneParam_, token);
                if (token.IsCancelled()) co_return;
                Locator::Get<IActionRouter>()->Invoke("startLoadingGame");
            } else {
                const auto dependencies = Locator::Get<IDependenciesManager>();
                dependencies->RemoveAllQueueablePersistentDependencies();
                dependencies->ChangeCurrentContext(state == GameStates::End ? DependenciesConstants::END_CONTEXT_NAME
                                                                            : DependenciesConstants::HOME_CONTEXT_NAME,
                                                   false, token);
            }
        }
        co_await LoadScene(state, token);
    } catch (const std::exception& e) {
        if (token.IsCancelled() || isQuitting_) co_return;
        Debug::LogException(e, CHANNEL);
        Fail(std::current_exception(), "");
    }
}

Task<> GameFSMInitializer::LoadScene(GameStates state, CancellationToken token) {
    const std::string sceneName = SceneOf(state);
    const bool hideLoadingScreen = state == GameStates::End;
    Debug::Log(Format("Loading scene {0}. Hide loading screen: {1}", sceneName, hideLoadingScreen), CHANNEL);
    std::vector<std::string> early;
    for (const auto& [place, texture] : UNPACKED_EARLY) {
        if (place == state) early.push_back(texture);
    }
    const Task<> unpacking = ReadTexturesAhead(std::move(early));
    if (!hideLoadingScreen) co_await LoadingScreen::Show(token);
    co_await unpacking;
    if (token.IsCancelled()) co_return;

    bool isLoaded = false;
    const Connection loading =
        Scenes::Loaded().Subscribe([&](const std::string& name) { isLoaded = isLoaded || name == sceneName; });
    Scenes::Load(sceneName);
    // The scene is loaded at the end of this frame or of the next one, or never.
    const int64_t last = Time::Frame() + 2;
    co_await WaitUntil([&] { return isLoaded || Time::Frame() > last; }, token);
    if (token.IsCancelled()) co_return;
    if (!isLoaded) throw std::runtime_error("The scene " + sceneName + " could not be loaded");
    Debug::Log("OnSceneLoaded: " + sceneName, CHANNEL);
    // The scene before is gone, and this one needs room.
    Locator::Get<IDependenciesManager>()->UnloadLeftovers();
    RunOnPool(ReturnFreeMemory).Forget();

    if (state == GameStates::MainMenu) Locator::Get<IActionRouter>()->Invoke("EnterMainMenu");
    co_await Locator::Get<Context>(sceneName)->Init();
    // Another state may have been entered meanwhile, and needs the loading screen for its own scene.
    if (token.IsCancelled()) co_return;
    if (state == GameStates::Game || state == GameStates::AvatarCreator) PreparePatterns();
    co_await LoadingScreen::Close(token);
    co_await WaitFrame(token);
    if (token.IsCancelled()) co_return;
    Locator::Get<IDependenciesManager>()->UnloadLeftovers();
    RunOnPool(ReturnFreeMemory).Forget();
}

void GameFSMInitializer::OnStateExit(GameStates state) {
    if (state != GameStates::End && state != GameStates::FatalError) {
        Debug::Log("On" + NameOf(state) + "StateExit", CHANNEL);
    }
    if (state == GameStates::MainMenu) Locator::Get<IActionRouter>()->Invoke("ExitMainMenu");
    if (state == GameStates::AvatarCreator) Locator::Get<IActionRouter>()->Invoke("exitAvatarCreator");
    entering_.Cancel();
    ShutdownScene(SceneOf(state));
    if (state == GameStates::Game) GameSceneStateController::ExitGameState();
}

void GameFSMInitializer::ShutdownScene(const std::string& sceneName) {
    // A state can be left before its scene is there.
    if (Scenes::Active() != sceneName) return;
    try {
        const auto context = Locator::Get<Context>(sceneName);
        Debug::Log("Start Shutdown of " + sceneName, CHANNEL);
        context->Shutdown();
    } catch (const std::exception& e) {
        if (isQuitting_) return;
        Debug::LogException(e, CHANNEL);
        shutdownError_ = std::current_exception();
    }
}

void GameFSMInitializer::Fail(std::exception_ptr error, const std::string& messageHeader) {
    const GameStates state = fsm_->CurrentStateId();
    FatalError::Show(std::move(error), messageHeader);
    if (state == GameStates::End) fsm_->SetTrigger(GameTriggers::GoToMenu);
    // The screen that tells of errors has failed itself: whatever there is of it is better than the loading screen.
    if (state == GameStates::FatalError) LoadingScreen::Close({}).Forget();
}

// ---- The application

/** Keeps also what open screens save only when they close: they may have no time for it any more. */
static void SaveEverything() {
    for (const auto& savePoints : Locator::GetAll<ISavePoints>()) savePoints->Save().Forget();
}

void GameFSMInitializer::OnPause(bool isPaused) {
    if (!fsm_) return;
    if (isPaused) {
        pausedTime_ = Time::Date();
        Debug::Log("Pausing application", CHANNEL);
        SaveEverything();
    } else if (const auto pausedTime = std::exchange(pausedTime_, std::nullopt)) {
        Debug::Log("Resuming application", CHANNEL);
        const std::chrono::duration<double> passed = Time::Date() - *pausedTime;
        Locator::Get<IActionRouter>()->Invoke("ResumeGameEvent", std::max(static_cast<float>(passed.count()), 0.0f));
    }
}

void GameFSMInitializer::OnQuit() {
    Debug::Log("Quitting application", CHANNEL);
    isQuitting_ = true;
    SaveEverything();
}

}  // namespace game
