#include <atomic>

#include "content/data/ContentModule.h"
#include "engine/core/Loop.h"
#include "framework/TextCase.h"
#include "framework/ui/ModalService.h"
#include "state/flow/IGameSceneService.h"

namespace game {

struct ErrorHandlerConfig {
    std::vector<std::string> ErrorsToHandle;
};
BOOST_DESCRIBE_STRUCT(ErrorHandlerConfig, (), (ErrorsToHandle))

/**
 * Errors that the content knows by their text end in the menu, with a word to the player, instead of in a game that
 * cannot go on. The first one counts.
 */
class ErrorHandlerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    static void Tell(const std::string& error);
    static void GoToMenu();

    Connection listening_;
};
REGISTER_COMPONENT(ErrorHandlerInitializer)

Task<> ErrorHandlerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const std::string path = DataFilePath<"ErrorHandlerConfigFilePath">();
    if (path.empty() || !Locator::Get<IAssetManager>()->ContainsAssetDataWithPath(path)) {
        Debug::Log("ErrorHandlerConfig doesn't exist. Error handler logic won't be used in this game.",
                   DebugChannels::APP_LIFE_CYCLE);
        co_return;
    }
    const auto loading = LoadDataFile<ErrorHandlerConfig, "ErrorHandlerConfigFilePath">(token);
    co_await loading.End();
    if (token.IsCancelled() || loading.Failed()) co_return;
    const auto config = loading.Result();
    if (config->ErrorsToHandle.empty()) co_return;
    std::vector<std::string> errors;
    for (const auto& error : config->ErrorsToHandle) errors.push_back(ToLower(error));

    // Any thread may log, and telling the player may log again.
    const auto hasOccurred = std::make_shared<std::atomic<bool>>(false);
    listening_ = OnLogMessage([errors, hasOccurred](const LogMessage& message) {
        if (*hasOccurred || message.Kind == LogKind::Warning || message.Kind == LogKind::Info) return;
        const std::string text = ToLower(message.Text);
        const bool isKnown = std::any_of(errors.begin(), errors.end(),
                                         [&](const auto& error) { return text.find(error) != std::string::npos; });
        if (isKnown && !hasOccurred->exchange(true)) PostToMainThread([text = message.Text] { Tell(text); });
    });
}

void ErrorHandlerInitializer::Tell(const std::string& error) {
    Locator::Get<IModalService>()->ShowNotification("ErrorHandlerTitle", "ErrorHandlerDescription", "Ok", GoToMenu);
    Debug::Log("Error we listen for was found: " + error, DebugChannels::APP_LIFE_CYCLE);
}

void ErrorHandlerInitializer::GoToMenu() {
    if (const auto game = IGameSceneService::Running()) {
        game->Exit(GameTriggers::GoToMenu);
    } else {
        Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::GoToMenu);
    }
}

void ErrorHandlerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    listening_.Disconnect();
}

}  // namespace game
