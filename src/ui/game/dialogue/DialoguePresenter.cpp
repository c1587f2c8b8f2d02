#include "ui/game/dialogue/DialoguePresenter.h"

#include <charconv>

#include "avatar/IAvatarManager.h"
#include "engine/core/Time.h"
#include "framework/IsBlank.h"
#include "framework/ScreenOrientation.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "state/economy/IItemsService.h"
#include "state/flow/GameSceneModel.h"
#include "state/models/DebugModel.h"
#include "story/TagUtils.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {
namespace {

constexpr auto CHANNEL = "GameScreen";

/** Whether the choice requires an item that the player does not have. */
bool LacksItem(const SceneChoice& choice) {
    const auto tags = TagUtils::ParseTags(choice.Tags);
    const std::string* const required = tags.Find("requires");
    if (!required) return false;
    const auto item = Locator::Get<IItemsService>()->GetItem(*required);
    return !item || !item->IsOwned();
}

}  // namespace

void DialoguePresenter::Init(DialogueView& view) {
    view_ = &view;
    model_ = &Model<DialogueConversationsModel>().Inside();
    runtimeSceneService_ = Locator::Get<RuntimeSceneService>();
    dataManager_ = Locator::Get<IDataManager>();
    featureTogglesService_ = Locator::Get<IFeatureTogglesService>();
    dialogueSettings_ = dataManager_->GetFirstOrDefault<DialogueSettings>();
    if (!dialogueSettings_) dialogueSettings_ = std::make_shared<DialogueSettings>();

    view.ToggleNextButton(false);
    view.ToggleDialoguePanel(false, {});
    view.ToggleCharacterNamePanel(false);
    ApplyFeatureToggles();
    view.ToggleSkipButton(false);

    connections_ += view.OnNextButtonClick.Subscribe([this] { EndLineByTap(); });
    connections_ += view.OnSkipButtonClick.Subscribe([this] {
        Locator::Get<IDialogueParserService>()->ShouldSkipDialogues = true;
        EndLineByTap();
    });
    connections_ += view.OnChoiceSelected.Subscribe([this](ChoiceButton& button) { SelectChoice(button); });
    connections_ += view.OnTextAnimationEnded.Subscribe([this] { textAnimationFinishedTime_ = Time::Real(); });
    connections_ += featureTogglesService_->OnFeatureToggleValueChanged.Subscribe(
        [this](const std::string&, bool) { ApplyFeatureToggles(); });
    connections_ += model_->PendingDialogue.SubscribeAndInvoke([this](bool isPending) {
        if (isPending && IsLineOurs()) DisplayDialogue(cancellationTokenSource_.Renew()).Forget();
    });
    connections_ += model_->ForceHideUIElements.SubscribeAndInvoke([this](bool hide) {
        if (hide) Hide();
    });
    connections_ += OnTurn([this] { FollowScreen(cancellationTokenSource_.Token()).Forget(); });
    // The last words disappear when somebody walks, and when the camera turns to another speaker.
    const auto leave = [this] {
        if (!model_->PendingDialogue) view_->FadeOut(cancellationTokenSource_.Token()).Forget();
    };
    const auto people = Locator::Get<ISceneCharactersManager>();
    connections_ += people->OnStartMovingCharacter.Subscribe(leave);
    connections_ += people->CurrentSpeakerPositionData.Subscribe([leave](const auto&) { leave(); });
}

void DialoguePresenter::Shutdown() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
    if (model_) model_->Reset();
    view_ = {};
    room_ = {};
}

void DialoguePresenter::ApplyFeatureToggles() {
    if (!view_) return;
    view_->AnimationsEnabled = IsOn(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS);
    view_->ToggleSkipButton(ShouldDisplaySkipButton());
}

bool DialoguePresenter::ShouldDisplaySkipButton() const {
    return Model<DebugModel>().ShowDebug && IsOn(ProjectConstants::FEATURE_TOGGLE_FORCE_DIALOGUE_SKIP) &&
           model_->Choices.Count() == 0;
}

std::string DialoguePresenter::Tag(const char* name) const {
    const std::string* const value = model_->Tags.Find(name);
    return value ? *value : "";
}

float DialoguePresenter::SecondsOf(const char* tag) const {
    const std::string text = Tag(tag);
    if (text.empty()) return 0;
    float seconds = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    if (error == std::errc() && end == text.data() + text.size()) return std::max(0.0f, seconds);
    TagUtils::TellUnknown(tag, text);
    return 0;
}

// ---- A line appears

Task<> DialoguePresenter::DisplayDialogue(CancellationToken token) {
    const auto character = dataManager_->GetByTRN<Character>(model_->CharacterTRN);
    if (!character) {
        Debug::LogWarning("Tried to show a dialogue in a null position with a null character.", CHANNEL);
        // The story would wait for ever.
        model_->PendingDialogue = false;
        co_return;
    }
    const bool shouldDisplayChoices = model_->Choices.Count() > 0;
    const bool hasDialogueText = !IsBlank(model_->Text.Value());
    const std::string panel = PanelOf(*character);
    const bool isSomebodyElse = character->TRN != previousCharacterTRN_ || panel != previousPanel_;
    if (shouldDisplayChoices || isSomebodyElse) co_await view_->FadeOut(token);
    if (token.IsCancelled() || !view_) co_return;
    if (!shouldDisplayChoices && !hasDialogueText) {
        model_->PendingDialogue = false;
        Debug::LogWarning("Tried to show an empty text with no choices.", CHANNEL);
        co_return;
    }

    // An answer is needed, however long it takes.
    view_->SetForceContinueTimer(shouldDisplayChoices ? 0 : SecondsOf("hidden-time-limit"));
    view_->SetDelayTimer(SecondsOf("dialogue-delay-time"));
    view_->ClearChoices();
    SelectPanel(*character, panel, token);
    previousPanel_ = panel;
    const std::string name = CharacterUtils::GetLocalizedName(*character);
    view_->SetCharacterNameText(name.empty() ? "UNDEFINED" : name);
    if (!hasDialogueText) view_->ToggleCharacterNamePanel(false);
    view_->SetMaxVisibleCharacters(shouldDisplayChoices ? std::numeric_limits<int>::max() : 0);
    view_->ToggleNextButton(false);
    view_->ToggleSkipButton(ShouldDisplaySkipButton());
    view_->TimeBetweenChoicesMilliseconds = static_cast<float>(dialogueSettings_->TimeBetweenChoicesMilliseconds);
    view_->DelayAfterChoicesAreDisplayedMilliseconds =
        static_cast<float>(dialogueSettings_->DelayAfterChoicesAreDisplayedMilliseconds);
    view_->EnableDialogContainerAnimation = dialogueSettings_->EnableDialogContainerAnimation;
    view_->SetDialogue(model_->Text, model_->Tags.ToDictionary());
    room_ = shouldDisplayChoices ? Model<GameSceneModel>().TakeRoom(RoomAbove::Question) : nullptr;
    if (shouldDisplayChoices) {
        view_->DisplayChoices(model_->Choices.ToList(), token);
        if (view_->stageRoom) view_->stageRoom->Make(model_->CharacterTRN);
    } else if (view_->stageRoom) {
        view_->stageRoom->GiveBack();
    }
    if (Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled) ShowLineInformation();
    view_->Object().SetActive(true);

    if (shouldDisplayChoices) {
        co_await view_->FadeIn(token);
        if (token.IsCancelled()) co_return;
        PrepareFace(*character);
        co_await WaitUntil([this] { return IsOn(ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT); }, token);
        if (!token.IsCancelled()) co_await SelectChoiceByItself(token);
        co_return;
    }
    view_->ToggleNextButton(true);
    const Task<> typing = view_->PlayTextAnimation(token);
    if (Tag("thought").empty()) Talk(character->AvatarTRN, typing).Forget();
    const auto tapsByItself = [this] { return IsOn(ProjectConstants::FEATURE_TOGGLE_AUTO_TAP); };
    // Fades in also while the panel can be seen, since it may have begun to disappear.
    co_await view_->FadeIn(token);
    if (!tapsByItself()) {
        co_await typing;
        if (!token.IsCancelled()) PrepareFace(*character);
        // Auto tap can be switched on while the line stands there.
        co_await WaitUntil(tapsByItself, token);
    }
    if (!token.IsCancelled()) co_await FinishLineByItself(token);
}

/** The mouth moves as long as the words come. */
Task<> DialoguePresenter::Talk(std::string avatarTRN, Task<> typing) {
    const auto avatar = Locator::Get<IAvatarManager>()->GetAvatar(avatarTRN);
    if (!avatar || typing.IsDone()) co_return;
    avatar->SetTalking(true);
    co_await WaitUntil([typing] { return typing.IsDone(); });
    avatar->SetTalking(false);
}

/**
 * Takes the picture of a speaker's face while the player reads: later, when faces are to choose from, there is no time.
 */
void DialoguePresenter::PrepareFace(const Character& character) {
    constexpr auto face = CameraType::FaceCloseUp;
    if (!character.HasAvatar() || !GetCharacterPictureTRN(character.TRN, face).empty()) return;
    LoadCharacterPicture(character.TRN, face, {}).Forget();
}

std::string DialoguePresenter::PanelOf(const Character& character) const {
    const std::string panel = Tag("dialogue-ui");
    return panel.empty() && CharacterUtils::IsNarrator(character.TRN) ? "Narrator" : panel;
}

void DialoguePresenter::SelectPanel(const Character& character, const std::string& panel, CancellationToken token) {
    view_->SetSelectedPanel(panel, token);
    if (CharacterUtils::IsNarrator(character.TRN)) return view_->ToggleCharacterNamePanel(false);
    SetOrientation();
}

bool DialoguePresenter::IsLineOurs() const {
    const std::string choices = Tag("choices-ui");
    return choices.empty() || choices == "default";
}

void DialoguePresenter::SetOrientation() {
    const std::string side = Tag("force-nameplate-side");
    if (side == "left" || side == "right") return view_->SetDialogueOrientation(side == "left");
    if (!side.empty()) {
        Debug::LogWarning("force-side tag has mangled parameter: " + side + ", should be either 'left' or 'right'",
                          CHANNEL);
    }
    // With choices, the speaker may have been moved to make room.
    const float headX = view_->stageRoom ? view_->stageRoom->headX : -1;
    if (model_->Choices.Count() > 0 && headX >= 0) return view_->SetDialogueOrientation(headX <= 0.5f);
    const auto& position = model_->PositionData;
    if (!position || !position->PositionConfig) return;
    view_->SetDialogueOrientation(position->PositionConfig->GetNormalizedPositions(CurrentOrientation()).X <= 0.5f);
}

/** On a turned screen the speaker stands elsewhere, and has another place beside the answers. */
Task<> DialoguePresenter::FollowScreen(CancellationToken token) {
    // Waits until the answers have their new places.
    co_await WaitFrame(token);
    if (token.IsCancelled() || !view_ || !model_->PendingDialogue || !IsLineOurs()) co_return;
    if (!CharacterUtils::IsNarrator(model_->CharacterTRN)) SetOrientation();
    if (view_->stageRoom && view_->stageRoom->IsMade()) view_->stageRoom->Make(model_->CharacterTRN);
}

void DialoguePresenter::ShowLineInformation() {
    const auto& scene = runtimeSceneService_->CurrentRuntimeScene();
    if (!scene) return;
    const auto line = scene->DebugCurrentLine();
    view_->SetCurrentLineInformation(model_->Choices.Count() > 0 ? scene->PreviousKnot() : scene->CurrentKnot(),
                                     line ? std::to_string(line->Line) : "", Tag("uuid"));
}

void DialoguePresenter::Hide() {
    room_ = {};
    const CancellationToken token = cancellationTokenSource_.Renew();
    if (view_->stageRoom) view_->stageRoom->GiveBack();
    view_->ClearChoices();
    view_->SetDialogue("", {});
    view_->ToggleDialoguePanel(false, token);
    view_->ToggleSkipButton(false);
    view_->ToggleCharacterNamePanel(false);
}

// ---- It ends

void DialoguePresenter::EndLineByTap() {
    const double since = (Time::Real() - textAnimationFinishedTime_) * 1000;
    if (IsOn(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_TAP_DELAY) && since <= dialogueSettings_->TapDelayMilliseconds) {
        return;
    }
    FinishLine();
}

void DialoguePresenter::FinishLine() {
    room_ = {};
    view_->ToggleNextButton(false);
    // After choices the panel is at another place, so that the next line comes as if somebody else spoke.
    previousCharacterTRN_ = model_->Choices.Count() > 0 ? std::string() : model_->CharacterTRN.Value();
    view_->ToggleHotTipActor(false);
    const CancellationToken token = cancellationTokenSource_.Renew();
    model_->PendingDialogue = false;
    LeaveUnlessNeeded(token).Forget();
}

/** Hides the last line when the story does something else before the next one. */
Task<> DialoguePresenter::LeaveUnlessNeeded(CancellationToken token) {
    if (!previousCharacterTRN_.empty()) co_await WaitDelay(0.5, token);
    if (token.IsCancelled() || !view_) co_return;
    co_await view_->FadeOut(token);
    if (token.IsCancelled() || !view_) co_return;
    view_->ClearChoices();
    if (view_->stageRoom) view_->stageRoom->GiveBack();
}

Task<> DialoguePresenter::FinishLineByItself(CancellationToken token) {
    co_await WaitDelay(Locator::Get<AutoPlayConfigs>()->DefaultInputDelay.GetRandomValue(), token);
    if (!token.IsCancelled() && view_) FinishLine();
}

void DialoguePresenter::SelectChoice(ChoiceButton& button) {
    const SceneChoice choice = button.CurrentChoice();
    if (LacksItem(choice)) {
        const auto tags = TagUtils::ParseTags(choice.Tags);
        Debug::Log("Player does not have " + *tags.Find("requires") + " for option " + choice.Text + ".", CHANNEL);
        return button.Show("Refused");
    }
    view_->DisableChoices();
    view_->ShowTaken(button);
    runtimeSceneService_->SelectChoice(choice.Index, false);
    FinishLine();
}

Task<> DialoguePresenter::SelectChoiceByItself(CancellationToken token) {
    const auto automation = Locator::Get<AutomationController>();
    std::optional<SceneChoice> choice;
    if (automation->MustSelectChoice()) choice = automation->GetNextChoice(*model_);
    if (!choice) {
        const auto found = std::find_if_not(model_->Choices.begin(), model_->Choices.end(), LacksItem);
        if (found == model_->Choices.end()) co_return;
        choice = *found;
    }
    co_await WaitDelay(Locator::Get<AutoPlayConfigs>()->DefaultInputDelay.GetRandomValue(), token);
    if (token.IsCancelled() || !view_) co_return;
    runtimeSceneService_->SelectChoice(choice->Index, false);
    FinishLine();
}

}  // namespace game
