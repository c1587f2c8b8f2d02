#include "ui/game/choices/ChoiceButton.h"

#include "content/assets/IAssetManager.h"
#include "framework/localization/ToLocalized.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "state/economy/IItemsService.h"
#include "story/TagUtils.h"

namespace game {

REGISTER_COMPONENT(ChoiceButton)

static constexpr auto CHANNEL = "GameScreen";
static constexpr auto LOCKED_NAME_KEY = "LockedByItem";

void ChoiceButton::OnCreate() {
    pressing_ = button->Clicked.Subscribe([this] {
        if (!clickWithAnimation) InvokeOnClickEvent();
    });
}

void ChoiceButton::Setup(SceneChoice choice, const Ref<Sprite>& sprite, CancellationToken cancellationToken) {
    currentChoice_ = std::move(choice);
    choiceText->Text = currentChoice_.Text;
    if (buttonImage) {
        buttonImage->Sprite = sprite;
        buttonImage->SetEnabled(static_cast<bool>(sprite));
        if (waiting) waiting->SetActive(!sprite);
    }
    const auto tags = TagUtils::ParseTags(currentChoice_.Tags);
    if (const std::string* const item = tags.Find("requires")) ShowItem(*item, cancellationToken).Forget();
}

void ChoiceButton::Setup(SceneChoice choice, int choiceIndex, CancellationToken cancellationToken) {
    const Ref<Sprite> sprite =
        choiceButtonSprites.empty() ? Ref<Sprite>() : choiceButtonSprites[choiceIndex % choiceButtonSprites.size()];
    Setup(std::move(choice), sprite, std::move(cancellationToken));
}

Task<> ChoiceButton::ShowItem(std::string itemTRN, CancellationToken cancellationToken) {
    const auto item = Locator::Get<IItemsService>()->GetItem(itemTRN);
    if (!item) {
        Debug::LogWarning("Could not localize find item to localize. TRN:" + itemTRN, CHANNEL);
        co_return;
    }
    // The words need not wait for the picture.
    if (!item->IsOwned() && lockedText) {
        try {
            lockedText->Text = ToLocalized(LOCKED_NAME_KEY, ToLocalized(item->Data->NameLocKey));
        } catch (const std::exception& e) {
            Debug::LogException("Could not localize locked text", CHANNEL, e);
        }
    }
    co_await LoadIconImage(item->Data->IconTRN, cancellationToken);
}

Task<> ChoiceButton::LoadIconImage(std::string trn, CancellationToken cancellationToken) {
    if (!itemImage) co_return;
    const Ref<Texture> texture = co_await Locator::Get<IAssetManager>()->GetAsset<Texture>(trn, cancellationToken);
    if (cancellationToken.IsCancelled() || !itemImage) co_return;
    if (!texture) {
        LogError("Could not set the icon for the item because the asset " + trn + " doesn't exist.");
        co_return;
    }
    itemImage->Sprite = ConvertToSprite(texture);
    itemImage->Color = itemImage->Color->WithAlpha(1);
}

Task<> ChoiceButton::AnimateIn(CancellationToken cancellationToken) {
    SceneObject& object = Object();
    const Vec2 scale = object.LocalScale();
    const float half = pulseDurationSeconds / 2;
    TweenTo(canvasGroup->Object(), "Alpha", {1}, pulseDurationSeconds);
    TweenTo(object, "Scale", {pulseScale, pulseScale}, half, {.Ease = Ease::OutQuad});
    const Tween back = TweenTo(object, "Scale", {scale.X, scale.Y}, half, {.Ease = Ease::InQuad, .Delay = half});
    co_await back.End(cancellationToken);
    if (sparks && sparklesWhenThere && !cancellationToken.IsCancelled()) sparks->Play();
}

}  // namespace game
