#pragma once

#include <chrono>

#include "framework/localization/Languages.h"
#include "framework/services/Context.h"
#include "state/flow/GameStates.h"

namespace game {

/**
 * Makes the machine of the game's states and turns each change into scenes: the old one's context is shut down before
 * anything of the new one begins, and the loading screen lies over the change. What fails on the way leads to the state
 * FatalError, or to the menu where there is no way there.
 *
 * Enters the first state when it starts, so it comes last.
 */
class GameFSMInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    std::string gameSceneName = "Game", menuSceneName = "MainMenu", avatarCreatorSceneName = "AvatarCreator",
                fatalErrorSceneName = "FatalError", endSceneName = "End";

    void Init() override;
    void Shutdown() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override;

  private:
    const std::string& SceneOf(GameStates state) const;
    void ReadInitParams();
    GameStates GetInitialGameState() const;

    void OnStateEnter(GameStates state);
    void OnStateExit(GameStates state);
    Task<> Enter(GameStates state, CancellationToken token);
    /** Ends when the state's scene is there and its context is ready. */
    Task<> LoadScene(GameStates state, CancellationToken token);
    void ShutdownScene(const std::string& sceneName);
    void Fail(std::exception_ptr error, const std::string& messageHeader);

    std::shared_ptr<IGameFSM> fsm_;
    Connections connections_;
    /** Cancelled when a state is left, or another one entered. */
    CancellationSource entering_;
    /** A failure while a state was left: the next state tells of it, since nothing else can be entered before. */
    std::exception_ptr shutdownError_;
    /** A story that came from outside; blank when there is none. */
    std::string globalSceneParam_;
    /** The language that the page asks for; its texts are loaded before the first state. */
    std::optional<Languages> pageLanguage_;
    bool isQuitting_ = false;
    std::optional<std::chrono::system_clock::time_point> pausedTime_;
};
BOOST_DESCRIBE_STRUCT(GameFSMInitializer, (Component),
                      (gameSceneName, menuSceneName, avatarCreatorSceneName, fatalErrorSceneName, endSceneName))

}  // namespace game
