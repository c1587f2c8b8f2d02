#include "state/flow/GameSceneConfig.h"

#include "framework/services/ServiceModule.h"

namespace game {

void GameSceneConfig::SetSceneText(std::string sceneText) {
    Debug::Log("GameSceneConfig setup. SceneText:\n" + sceneText, "SceneSystems");
    sceneText_ = std::move(sceneText);
}

void GameSceneConfig::SetGameSceneType(game::GameSceneType gameSceneType) {
    Debug::Log("GameSceneConfig setup. GameSceneType: " + EnumName(gameSceneType), "SceneSystems");
    gameSceneType_ = gameSceneType;
}

using GameSceneConfigInitializer = ServiceModule<GameSceneConfig, GameSceneConfig>;
REGISTER_COMPONENT(GameSceneConfigInitializer)

}  // namespace game
