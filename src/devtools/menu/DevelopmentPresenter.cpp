#include <cstdlib>

#include "devtools/LogDownloader.h"
#include "devtools/menu/DevelopmentView.h"
#include "engine/device/Clipboard.h"
#include "engine/scene/Engine.h"
#include "flow/automation/AutomationController.h"
#include "flow/restart/RestartBehindDialog.h"
#include "framework/ParseInteger.h"
#include "framework/models/SavedModels.h"
#include "framework/ui/Bind.h"
#include "platform/ICSPlatform.h"
#include "state/economy/IAchievementsService.h"
#include "state/flow/IGameSceneService.h"
#include "state/flow/IReloadService.h"
#include "state/models/DbModel.h"
#include "state/models/DebugModel.h"
#include "state/models/GameStateModel.h"
#include "ui/menu/settings/SettingsTabView.h"

namespace game {

static constexpr auto CHANNEL = "DevelopmentScreen";

void DevelopmentPresenter::Init(DevelopmentView& view) {
    const auto onClick = [this](const Ref<Button>& button, std::function<void()> action) {
        connections_ += button->Clicked.Subscribe(std::move(action));
    };
    onClick(view.closeButton, [] { Locator::Get<IScreenManager>()->Leave(ScreenId::DEVELOPMENT); });

    onClick(view.copyInkPathButton, [this] { CopyInkPath(); });
    onClick(view.pasteAutomationConfigButton, [this] { PasteAutomationConfig(); });

    onClick(view.goToMenuButton, [this] { GoToMenu(); });
    onClick(view.reloadButton, [this] {
        if (!isResetting_) Locator::Get<IReloadService>()->Reload({}).Forget();
    });
    onClick(view.resetProgressButton, [this] {
        if (!isResetting_) ResetProgress().Forget();
    });
    onClick(view.forceCrashButton, [this] {
        if (!isResetting_) std::abort();
    });
    onClick(view.triggerCSConversationButton, [] {
        if (SettingsTabPresenter::LogIntoSupport()) Locator::Get<ICSPlatform>()->ShowConversation();
    });
    onClick(view.showFAQButton, [] { Locator::Get<ICSPlatform>()->ShowFAQ(); });
    onClick(view.downloadLogButton, [] { Locator::Get<ILogDownloader>()->DownloadLog(); });

    static constexpr int steps[] = {-100, -1, 0, 1, 100};
    for (size_t i = 0; i < std::size(steps) && i < view.currencyButtons.size(); ++i) {
        const int step = steps[i];
        const std::string sign = step > 0 ? "+" : step == 0 ? "=" : "";
        view.currencyButtons[i]->Object().GetInChildren<Label>(true)->Text = sign + std::to_string(step);
        onClick(view.currencyButtons[i],
                [this, step] { ChangeCurrency(step == 0 ? std::optional(0) : std::nullopt, step); });
    }
    onClick(view.currencyCustomSetButton, [this, field = view.currencyCustomValueInputField] {
        const auto amount = ParseInteger(*field->Text);
        if (!amount) return LogError("Debug Menu: Custom currency value invalid: " + *field->Text);
        ChangeCurrency(amount, 0);
    });
    onClick(view.completeAchievementsButton,
            [] { Locator::Get<IAchievementsService>()->DebugSetAllAvailableAchievementsToClaimable(); });
    onClick(view.completeOneAchievementButton,
            [] { Locator::Get<IAchievementsService>()->DebugSetOneAvailableAchievementToClaimable(); });

    connections_ += Bind(view.debugDisplayToggle, Model<DebugModel>().ShowDebug);
    connections_ += Model<DebugModel>().ShowDebug.Subscribe(
        [](bool) { Locator::Get<IModelFileHandler<DebugModel>>()->SaveModel().Forget(); });
}

void DevelopmentPresenter::Shutdown() {
    connections_.Clear();
    // A pasted run begins when the menu closes. The line that still waits for a tap must not hold it up.
    auto& line = Model<DialogueConversationsModel>().Inside();
    if (hasPastedRun_ && line.Choices.Count() == 0) line.PendingDialogue = false;
}

void DevelopmentPresenter::GoToMenu() {
    const auto fsm = Locator::Get<IGameFSM>();
    if (isResetting_ || fsm->CurrentStateId() != GameStates::Game) return;
    if (const auto game = IGameSceneService::Running()) return game->Exit(GameTriggers::GoToMenu);
    fsm->SetTrigger(GameTriggers::GoToMenu);
}

Task<> DevelopmentPresenter::ResetProgress() {
    isResetting_ = true;
    const bool isAtBeginning =
        co_await RestartBehindDialog("ResetProgressLoadingTitle", "ResetProgressLoadingDesc", true);
    if (isAtBeginning) co_return Engine::Quit();
    isResetting_ = false;
}

void DevelopmentPresenter::CopyInkPath() {
    const auto& state = Model<GameStateModel>();
    Clipboard::SetText(
        ToJson(InkPathConfig{.Choices = state.SelectedChoices, .TargetPathString = state.CurrentPathString}));
}

void DevelopmentPresenter::PasteAutomationConfig() {
    Debug::Log("Trying to paste automation config", CHANNEL);
    try {
        std::string text = Clipboard::Text();
        // Leaves out whatever was copied along behind the JSON.
        const size_t end = text.rfind('}');
        if (end != std::string::npos) text.resize(end + 1);
        const auto json = ParseJson(text, "clipboard");
        AutomationConfig config;
        // A copied place (see CopyInkPath) serves as the way there, too.
        if (json.as_object().contains("TargetPathString")) {
            config.InkPathConfig = FromJson<InkPathConfig>(json);
        } else {
            config = FromJson<AutomationConfig>(json);
        }
        Locator::Get<AutomationController>()->EnableAutomation(std::move(config));
        hasPastedRun_ = true;
    } catch (const std::exception& error) {
        Debug::LogException("Failed to enable automation from clipboard", CHANNEL, error);
    }
}

void DevelopmentPresenter::ChangeCurrency(std::optional<int> amount, int change) {
    const auto currency = Locator::Get<ICurrencyService>();
    amount ? currency->Set(*amount) : currency->Adjust(change);
    Locator::Get<IModelFileHandler<DbModel>>()->SaveModel().Forget();
}

}  // namespace game
