#include "ui/game/choices/GridChoicesPresenter.h"

#include "content/assets/IAssetManager.h"
#include "engine/core/Random.h"
#include "flow/automation/AutomationController.h"
#include "framework/models/Store.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "state/flow/GameSceneModel.h"
#include "story/TagUtils.h"

namespace game {

void GridChoicesPresenter::Init(GridChoicesView& view) {
    view_ = &view;
    model_ = &Model<DialogueConversationsModel>().Inside();
    runtimeSceneService_ = Locator::Get<RuntimeSceneService>();
    connections_ += view.OnNextButtonClick.Subscribe([this] { Finish(cancellationTokenSource_.Renew()).Forget(); });
    connections_ += view.OnChoiceSelected.Subscribe([this](const SceneChoice& choice) { Choose(choice).Forget(); });
    connections_ += model_->PendingDialogue.SubscribeAndInvoke([this](bool isPending) {
        const std::string* const choices = model_->Tags.Find("choices-ui");
        if (isPending && choices && *choices == "grid") {
            Display(cancellationTokenSource_.Renew()).Forget();
        } else if (isAsking_) {
            StepAside(cancellationTokenSource_.Renew()).Forget();
        }
    });
}

void GridChoicesPresenter::Shutdown() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
    model_->Reset();
    view_ = {};
    room_ = {};
}

Task<> GridChoicesPresenter::Display(CancellationToken token) {
    std::string text = model_->Text;
    text.erase(text.find_last_not_of(" \t\r\n") + 1);
    if (model_->Choices.Count() == 0 && text.empty()) {
        model_->PendingDialogue = false;
        Debug::LogWarning("Tried to show an empty text with no choices.", "GameScreen");
        co_return;
    }
    isAsking_ = true;
    room_ = Model<GameSceneModel>().TakeRoom(RoomAbove::Question);
    view_->Object().SetActive(true);
    const std::string* const tabName = model_->Tags.Find("grid-tab");
    view_->SetChoiceTab(tabName ? *tabName : "");
    GridChoicesTab& tab = view_->SelectedTab();
    tab.ClearChoices();
    tab.SetDialogue(text);
    tab.ToggleNextButton(model_->Choices.Count() == 0);
    tab.ToggleDialoguePanel(!text.empty());
    DisplayChoices(token).Forget();
    co_await view_->FadeIn(token);
    const char* const toggle = model_->Choices.Count() == 0 ? ProjectConstants::FEATURE_TOGGLE_AUTO_TAP
                                                            : ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT;
    // It can be switched on while the cards lie there.
    co_await WaitUntil(
        [toggle, toggles = Locator::Get<IFeatureTogglesService>()] { return toggles->IsFeatureEnabled(toggle); },
        token);
    if (!token.IsCancelled()) co_await GoOnByItself(token);
}

Task<> GridChoicesPresenter::DisplayChoices(CancellationToken token) {
    int position = 0;
    std::vector<INavItem::Control> selectables;
    const std::vector<SceneChoice> choices = model_->Choices.ToList();
    for (const SceneChoice& choice : choices) {
        const auto tags = TagUtils::ParseTags(choice.Tags);
        const std::string* const picture = tags.Find("grid-ui");
        const std::string* const character = tags.Find("character");
        Ref<Sprite> sprite;
        if (picture) {
            const Ref<Texture> texture = co_await Locator::Get<IAssetManager>()->GetAsset<Texture>(*picture, token);
            if (token.IsCancelled() || !view_) co_return;
            if (texture) sprite = ConvertToSprite(texture);
        }
        const auto button = view_->SelectedTab().DisplayChoice(choice, sprite, picture || !character ? "" : *character,
                                                               position++, token);
        selectables.push_back(button->button);
    }
    view_->SelectedTab().SetChoicesInteraction(true);
    if (selectables.empty()) view_->SelectedTab().nextButton->Select();
    view_->RefreshNavigation(std::move(selectables));
    view_->SelectedTab().ForceRebuildLayoutGroup();
}

Task<> GridChoicesPresenter::Choose(SceneChoice choice) {
    const CancellationToken token = cancellationTokenSource_.Renew();
    view_->SelectedTab().ClearChoices();
    runtimeSceneService_->SelectChoice(choice.Index, false);
    co_await Finish(token);
}

Task<> GridChoicesPresenter::GoOnByItself(CancellationToken token) {
    const int count = model_->Choices.Count();
    const auto automation = Locator::Get<AutomationController>();
    std::optional<SceneChoice> choice;
    if (count > 0 && automation->MustSelectChoice()) choice = automation->GetNextChoice(*model_);
    if (count > 0 && !choice) choice = model_->Choices[Random::Between(0, count - 1)];
    co_await WaitDelay(Locator::Get<AutoPlayConfigs>()->DefaultInputDelay.GetRandomValue(), token);
    if (token.IsCancelled() || !view_) co_return;
    co_await (choice ? Choose(*choice) : Finish(token));
}

Task<> GridChoicesPresenter::Finish(CancellationToken token) {
    isAsking_ = false;
    view_->SelectedTab().ToggleNextButton(false);
    co_await view_->FadeOut(token);
    if (token.IsCancelled() || !view_) co_return;
    view_->SelectedTab().ToggleDialoguePanel(false);
    room_ = {};
    model_->PendingDialogue = false;
}

/** The story has gone elsewhere without an answer, as the development menu makes it. */
Task<> GridChoicesPresenter::StepAside(CancellationToken token) {
    isAsking_ = false;
    view_->SelectedTab().ClearChoices();
    view_->SelectedTab().ToggleNextButton(false);
    co_await view_->FadeOut(token);
    if (!token.IsCancelled()) room_ = {};
}

}  // namespace game
