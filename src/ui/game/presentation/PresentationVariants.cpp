/*
 * Shows a character on a card driven by animator triggers, and holds the presenters that run the
 * stage around it. The card view fills its labels, fires the start, end and reset triggers and
 * waits fixed times for the clips; its subclasses choose the presenter, and one of them adds a
 * picture. One presenter clears the stage and brings it back at the end, the other moves the
 * character's avatar beside the card. That second one keeps the avatar's former place between its
 * steps, so PresentationStart has to run before PresentationData. After waits the presenters throw
 * on cancellation, because the view's tasks may simply return.
 */
#include "ui/game/presentation/PresentationVariants.h"

#include "framework/IsBlank.h"
#include "framework/localization/ToLocalized.h"
#include "stage/characters/CharacterUtils.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

REGISTER_COMPONENT(ScreenshotCharacterPresentationView)
REGISTER_COMPONENT(SpineAnimatorCharacterPresentationnView)

static constexpr auto CHANNEL = "GameScreen";
static constexpr auto AVATAR_PARENT_ACTOR_RIGHT = "AvatarParentActorRight";
static constexpr auto AVATAR_PARENT_ACTOR_LEFT = "AvatarParentActorLeft";

// ---- Views

void CardPresentationView::OnCreate() {
    // A virtual call, so it belongs here and not in a constructor, where it would not reach the
    // subclass.
    presenter_ = MakePresenter();
    presenter_->Init(*this);
    continuing_ = continueButton->Clicked.Subscribe([this] {
        continueButton->Object().SetActive(false);
        continuePresentation_ = true;
    });
}

Task<> CardPresentationView::TriggerCharacterPresentation(std::shared_ptr<Character> character, CancellationToken token,
                                                          Ref<Sprite>) {
    const std::string occupation = IsBlank(character->OccupationLocKey) ? "" : ToLocalized(character->OccupationLocKey);
    characterDataName->Text = CharacterUtils::GetLocalizedName(*character);
    characterDataAge->Text = character->Age;
    characterDataOccupation->Text = occupation;
    // One known fact is enough: an age of "34" with a blank occupation shows the panel, two blanks
    // hide it.
    characterHiddenData->SetActive(!IsBlank(occupation) || !IsBlank(character->Age));
    characterPresentationAnimator->SetTrigger(characterPresentationStartKey);
    co_await WaitDelay(characterPresentationStartTime, token);
}

Task<> CardPresentationView::TriggerCharacterData(std::shared_ptr<Character>, bool isAutoTapEnabled,
                                                  CancellationToken token) {
    // With automatic taps the button isn't shown at all and the card stays no longer than the
    // pauses of the presenter.
    if (isAutoTapEnabled) co_return;
    // Reset before the button appears; the flag is still true from an earlier tap and would end
    // the wait at once.
    continuePresentation_ = false;
    continueButton->Object().SetActive(true);
    continueButton->Select();
    co_await WaitUntil([this] { return continuePresentation_; }, token);
}

Task<> CardPresentationView::FinishCharacterDataPresentation(CancellationToken token) {
    characterPresentationAnimator->SetTrigger(characterPresentationEndKey);
    co_await WaitDelay(characterPresentationEndTime, token);
    // The reset follows when the end clip has had its time. After a cancellation it is left out,
    // and the animator stays where the end trigger took it.
    if (!token.IsCancelled()) characterPresentationAnimator->SetTrigger(characterPresentationResetKey);
}

Task<> CardPresentationView::TriggerCouplePresentation(std::shared_ptr<Character>, std::shared_ptr<Character>,
                                                       CancellationToken) {
    // Cuts the type name at its last "View", so "ScreenshotCharacterPresentationView" is reported
    // as "ScreenshotCharacterPresentation".
    const std::string_view name = Type().Name.substr(0, Type().Name.rfind("View"));
    Debug::LogError(Format("There is no implementation for Couples presentation in {0}.", name), CHANNEL);
    co_return;
}

Task<> CardPresentationView::TriggerCoupleData(std::shared_ptr<Character> character, std::shared_ptr<Character> couple,
                                               bool, CancellationToken token) {
    // Ends in the same error message, so a couple's name and data steps log one each; neither
    // waits for a tap.
    return TriggerCouplePresentation(std::move(character), std::move(couple), std::move(token));
}

Task<> ScreenshotCharacterPresentationView::TriggerCharacterPresentation(std::shared_ptr<Character> character,
                                                                         CancellationToken token, Ref<Sprite> picture) {
    // A missing picture is logged but doesn't stop the introduction: the image is disabled and the
    // card comes with its texts alone.
    if (!picture) Debug::LogError("Sprite for Screenshot Character Presentation is invalid.", CHANNEL);
    characterScreenshot->Sprite = picture;
    characterScreenshot->SetEnabled(static_cast<bool>(picture));
    return CardPresentationView::TriggerCharacterPresentation(std::move(character), std::move(token), picture);
}

std::shared_ptr<PresentationPresenter> ScreenshotCharacterPresentationView::MakePresenter() const {
    return std::make_shared<ScreenshotCharacterPresentationPresenter>();
}

std::shared_ptr<PresentationPresenter> SpineAnimatorCharacterPresentationnView::MakePresenter() const {
    return std::make_shared<SpineAnimatorCharacterPresentationPresenter>();
}

// ---- ScreenshotCharacterPresentationPresenter

Task<> ScreenshotCharacterPresentationPresenter::PresentationStart(CancellationToken token) {
    // The stage is cleared first and the card's container shown after that.
    co_await ClearStage(token);
    view_->ShowCharacterPresentation();
    effectsService_->PlayEffect("SwipeEnd");
}

Task<> ScreenshotCharacterPresentationPresenter::PresentationName(CancellationToken token) {
    const float pause = model_->CurrentDatabase.Value()->DelayBetweenSteps;
    if (const auto character = CurrentCharacter()) {
        // Loaded before the view is triggered, so the card doesn't come in with an empty or former
        // picture. Without a current character both steps are skipped and just the pause remains.
        const Ref<Sprite> picture = co_await LoadCharacterPicture(character->TRN, CameraType::FullBody, token);
        token.ThrowIfCancelled();
        co_await view_->TriggerCharacterPresentation(character, token, picture);
        token.ThrowIfCancelled();
    }
    co_await WaitDelay(pause, token);
}

Task<> ScreenshotCharacterPresentationPresenter::PresentationData(CancellationToken token) {
    const float pause = model_->CurrentDatabase.Value()->DelayBetweenSteps;
    co_await view_->TriggerCharacterData(model_->CurrentDisplayedCharacter, TapsByItself(), token);
    token.ThrowIfCancelled();
    co_await WaitDelay(pause, token);
}

Task<> ScreenshotCharacterPresentationPresenter::PresentationEnd(CancellationToken token) {
    const auto settings = model_->CurrentDatabase.Value();
    effectsService_->PlayEffect("SwipeStart");
    co_await WaitDelay(settings->BackgroundChangeDelay, token);
    token.ThrowIfCancelled();
    // The card's leaving is begun before the stage is brought back but awaited after it. The
    // container is thus hidden when both are done, and neither is cut off.
    const Task<> leaving = view_->FinishCharacterDataPresentation(token);
    co_await BringBackStage(token);
    co_await leaving;
    token.ThrowIfCancelled();
    view_->HideCharacterPresentation();
    effectsService_->PlayEffect("SwipeEnd");
    co_await WaitDelay(settings->SwipeEndDelay, token);
}

// ---- SpineAnimatorCharacterPresentationPresenter

void SpineAnimatorCharacterPresentationPresenter::Init(ICharacterPresentationView& view) {
    PresentationPresenter::Init(view);
    actorsManager_ = Locator::Get<ActorsManager>();
}

Task<> SpineAnimatorCharacterPresentationPresenter::PresentationStart(CancellationToken token) {
    const auto settings = model_->CurrentDatabase.Value();
    const auto character = model_->CurrentDisplayedCharacter.Value();
    // Taken before the characters are hidden, as is the facing direction below; PresentationEnd
    // restores these positions.
    RememberPositions();
    const bool isFacingRight = sceneCharactersManager_->LastCharacterFacingDirectionIsRight(character->TRN);
    view_->ShowCharacterPresentation();
    co_await sceneCharactersManager_->HideAllCharacters(token, {character});
    token.ThrowIfCancelled();
    if (!character->HasAvatar()) co_return;

    auto avatar = avatarManager_->GetAvatar(character->AvatarTRN);
    const Ref<SceneObject> object = avatar ? avatar->AvatarSceneObject() : nullptr;
    // Decides what PresentationData does afterwards: an avatar that was already visible goes back
    // to its place, one displayed for this card is hidden again.
    isAvatarDisplayed_ = object && object->IsActive();
    if (isAvatarDisplayed_) {
        // Must be saved before Move, which gives the avatar another parent and changes its local
        // position and scale.
        avatarParent_ = object->Parent();
        avatarPosition_ = object->LocalPosition();
        avatarScale_ = object->LocalScale();
    } else {
        avatar = co_await avatarManager_->DisplayAvatar(character->AvatarTRN, token, false, false, true);
        token.ThrowIfCancelled();
        if (!avatar) {
            Debug::LogError("Could not show the avatar because its null.", CHANNEL);
            co_return;
        }
    }
    // Someone who faces right stands on the left, and the other way round.
    const auto place = actorsManager_->GetActor(isFacingRight ? AVATAR_PARENT_ACTOR_LEFT : AVATAR_PARENT_ACTOR_RIGHT);
    if (!place) throw std::runtime_error("The stage has no place beside the card.");
    // The place is counted from the middle of what the camera sees, so that the avatar is always beside the card.
    SceneObject& node = place->GetSceneNode();
    const Vec2 middle = Locator::Get<ICameraService>()->GetPositionFromViewport({0.5f, 0.5f});
    // The sum is a point in the world, and the inverse matrix turns it into the node's own
    // coordinates, which Move needs for a child of that node. If the node is merely shifted by
    // (300, 0) and the camera's middle is (1000, 0), the sum (1300, 0) becomes the local (1000,
    // 0).
    Move(*avatar, &node, {node.ToWorld().Inverse() * (node.Position().XY() + middle), 0}, settings->AvatarScale.XY());
    co_await avatar->ChangeAnimation(settings->AvatarAnimationName, {false, false}, token);
}

void SpineAnimatorCharacterPresentationPresenter::Move(const IRuntimeAvatar& avatar, SceneObject* parent, Vec3 position,
                                                       Vec2 scale) {
    const Ref<SceneObject> object = avatar.AvatarSceneObject();
    object->SetParent(parent);
    // Read after SetParent, so that start and target are both measured in the new parent; a start
    // taken earlier would belong to the old one.
    const Vec3 from = object->LocalPosition();
    const Vec2 fromScale = object->LocalScale();
    // Captures copies, since Move returns while the tween is still running. A part of 0 gives the
    // start and 1 the target; halfway from x 100 to x 300 is 200.
    const auto move = [object, from, position, fromScale, scale](float part) {
        object->SetLocalPosition(from + (position - from) * part);
        object->SetLocalScale(fromScale + (scale - fromScale) * part);
    };
    Tween(model_->CurrentDatabase.Value()->BackgroundChangeDelay, move, {.Target = object});
}

Task<> SpineAnimatorCharacterPresentationPresenter::PresentationName(CancellationToken token) {
    const float pause = model_->CurrentDatabase.Value()->DelayBetweenSteps;
    if (const auto character = CurrentCharacter()) {
        co_await view_->TriggerCharacterPresentation(character, token, {});
        token.ThrowIfCancelled();
    }
    co_await WaitDelay(pause, token);
}

Task<> SpineAnimatorCharacterPresentationPresenter::PresentationData(CancellationToken token) {
    const float pause = model_->CurrentDatabase.Value()->DelayBetweenSteps;
    const auto character = model_->CurrentDisplayedCharacter.Value();
    co_await view_->TriggerCharacterData(character, TapsByItself(), token);
    token.ThrowIfCancelled();
    const auto avatar = avatarManager_->GetAvatar(character->AvatarTRN);
    // Follows the choice made in PresentationStart. The way back needs both the avatar and its
    // former parent to be there still, and it runs while the card leaves, as Move doesn't wait.
    if (!isAvatarDisplayed_) {
        avatarManager_->HideAvatar(character->AvatarTRN);
    } else if (avatar && avatarParent_) {
        Move(*avatar, avatarParent_.Get(), avatarPosition_, avatarScale_);
    }
    // The card leaves already in this step, which is why PresentationEnd has just the positions
    // and the container left to do.
    co_await view_->FinishCharacterDataPresentation(token);
    token.ThrowIfCancelled();
    co_await WaitDelay(pause, token);
}

Task<> SpineAnimatorCharacterPresentationPresenter::PresentationEnd(CancellationToken) {
    RestorePositions();
    view_->HideCharacterPresentation();
    co_return;
}

}  // namespace game
