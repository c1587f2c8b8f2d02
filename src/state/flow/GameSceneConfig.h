#pragma once
#include <boost/describe.hpp>
#include <memory>
#include <string>

#include "framework/Game.h"

namespace game {

class RuntimeScene;

enum class GameSceneType {
    Normal = 0,
    /** A story that was given to the game from outside. */
    Halvard = 1,
    /** A single scene, replayed from the menu and then forgotten: nothing that happens in it is saved. */
    OneShotNoSave = 2
};
BOOST_DESCRIBE_ENUM(GameSceneType, Normal, Halvard, OneShotNoSave)

/** Which story is played, or comes next. To be set before the trigger Play, and kept until it is set again. */
class GameSceneConfig {
  public:
    /** Compiled when the game is entered. */
    std::shared_ptr<RuntimeScene> Scene;

    /** Ink source; blank for the whole story. */
    const std::string& SceneText() const { return sceneText_; }
    void SetSceneText(std::string sceneText);
    game::GameSceneType GameSceneType() const { return gameSceneType_; }
    void SetGameSceneType(game::GameSceneType gameSceneType);

  private:
    std::string sceneText_;
    game::GameSceneType gameSceneType_ = game::GameSceneType::Normal;
};

}  // namespace game
