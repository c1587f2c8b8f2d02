#pragma once
#include "framework/models/Subscribable.h"

namespace game {

class RuntimeSceneService;

/**
 * Keeps the saved game in step with the story that runs: saves when a line is on screen, when the story goes on, and
 * whenever somebody asks for it by ForceFlush.
 */
class GameStateObserver : public std::enable_shared_from_this<GameStateObserver> {
  public:
    GameStateObserver();
    void Shutdown() { connections_.Clear(); }

  private:
    Task<> Flush(bool isWanted);
    Connections connections_;
};

/** Copies what the player tells the story about themselves and their partner into the two characters. */
class UserVariablesObserver {
  public:
    UserVariablesObserver();

  private:
    static void OnInkVariableUpdated(const RuntimeSceneService& runtime, const std::string& name);
    Connection listening_;
};

}  // namespace game
