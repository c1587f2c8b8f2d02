#include "stage/actors/SignalHandlers.h"

#include <boost/algorithm/string/trim.hpp>

#include "avatar/photos/IAvatarScreenshotService.h"
#include "content/assets/IAssetManager.h"
#include "content/data/DataManager.h"
#include "framework/TextCase.h"
#include "framework/localization/ToLocalized.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/characters/LoveLeaderboard.h"
#include "state/economy/Rewards.h"

namespace game {

REGISTER_COMPONENT(AnimatorTriggerSignalHandler)
REGISTER_COMPONENT(TweenTriggerSignalHandler)
REGISTER_COMPONENT(CanvasFaderSignalHandler)
REGISTER_COMPONENT(SetComponentActiveSignalHandler)
REGISTER_COMPONENT(TextSignalHandler)
REGISTER_COMPONENT(CharacterNameUpdateSignalHandler)
REGISTER_COMPONENT(ImageChangeSignalHandler)
REGISTER_COMPONENT(ParticleSpriteChangeSignalHandler)
REGISTER_COMPONENT(SpriteChangeSignalHandler)
REGISTER_COMPONENT(RelationshipEmojiChangeSignalHandler)
REGISTER_COMPONENT(SpicyPicSpriteSignalHandler)
REGISTER_COMPONENT(CharacterSpriteSignalHandler)
REGISTER_COMPONENT(RelationshipImageFillSignalHandler)

static constexpr auto ACTOR_SYSTEM = "ActorSystem";

Task<> AnimatorTriggerSignalHandler::ProcessSignal(std::string data, CancellationToken token) {
    if (data.empty() || (isPlaying_ && data == state_)) co_return;
    state_ = data;
    Animator->SetTrigger(data);
    if (!waitForAnimation) co_return;
    isPlaying_ = true;
    co_await WaitUntil([animator = Animator] { return !animator || animator->NormalizedTime() >= 1; }, token);
    isPlaying_ = false;
}

Task<> TweenTriggerSignalHandler::ProcessSignal(std::string data, CancellationToken) {
    if (data.empty()) return {};
    state_ = data;
    Tweens::Restart(data, onlyOwnObject ? &Object() : nullptr);
    return {};
}

Task<> SwitchSignalHandler::ProcessSignal(std::string data, CancellationToken token) {
    if (data.empty()) return {};
    const std::string word = ToLower(boost::trim_copy(data));
    if (word == "true" || word == "false") return Switch(word == "true", token);
    LogError("Failed to parse " + data + " as a boolean. Skipping process signal for key " + key + Object().Name);
    return {};
}

void CanvasFaderSignalHandler::OnCreate() {
    isOn_ = !startInactive;
    canvasFader->SetAlpha(isOn_ ? 1 : 0);
}

Task<> CanvasFaderSignalHandler::Switch(bool on, CancellationToken token) {
    // A fade in begins invisible, a fade out visible: the object would flicker if one was repeated.
    const bool isDone = std::exchange(isOn_, on) == on;
    if (isDone) return {};
    return on ? canvasFader->FadeIn(token) : canvasFader->FadeOut(token);
}

Task<> SetComponentActiveSignalHandler::Switch(bool on, CancellationToken) {
    Object().SetActive(on);
    return {};
}

Task<> TextSignalHandler::ProcessSignal(std::string data, CancellationToken) {
    state_ = data;
    if (!localize) {
        const size_t tag = data.find("#uuid=");
        text->Text = tag == data.npos ? data : boost::trim_copy(data.substr(0, tag));
    } else if (!data.empty()) {
        text->Text = ToLocalized(data);
    }
    return {};
}

std::string TextSignalHandler::GetSignalState() const { return localize || !text ? state_ : text->Text.Get(); }

Task<> CharacterNameUpdateSignalHandler::ProcessSignal(std::string data, CancellationToken) {
    if (data.empty()) return {};
    state_ = data;
    const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(data);
    if (character) text->Text = CharacterUtils::GetLocalizedName(*character);
    return {};
}

Task<> PictureSignalHandler::ProcessSignal(std::string data, CancellationToken token) {
    if (data.empty()) co_return;
    state_ = data;
    const std::string picture = FindPicture(data);
    if (picture.empty()) co_return;
    const auto texture = co_await Locator::Get<IAssetManager>()->GetAsset<Texture>(picture, token);
    if (token.IsCancelled()) co_return;
    if (!texture) {
        Debug::LogError("Could not set the value for the " + std::string(Type().Name) + " because the asset " + data +
                            " doesn't exist.",
                        ACTOR_SYSTEM);
        co_return;
    }
    if (delay > 0) co_await WaitDelay(delay, token);
    if (!token.IsCancelled()) Show(ConvertToSprite(texture));
}

void ImageChangeSignalHandler::Show(const Ref<Sprite>& sprite) {
    if (image) image->Sprite = sprite;
}

std::string RelationshipEmojiChangeSignalHandler::FindPicture(const std::string& data) {
    const auto love = LoveLeaderboardUtils::GetCharacterLovePoints(data);
    const auto* const tier =
        RelationshipTypeExtension::GetRelationshipTierByPoints(love.LoveType, static_cast<int>(love.NewLovePoints));
    return tier ? tier->EmojiIconTRN : "";
}

std::string SpicyPicSpriteSignalHandler::FindPicture(const std::string& data) {
    const auto item = Locator::Get<IDataManager>()->GetByTRN<Item>(data);
    if (!item || !item->Grants || item->Grants->SpicyPicTrn.empty()) {
        Debug::LogError("Could not set the value for the SpicyPicSignalHandler because the item " + data +
                            " does not contain a Spicy Pic value.",
                        ACTOR_SYSTEM);
        return "";
    }
    if (nameText) nameText->Text = ToLocalized(item->NameLocKey);
    if (descriptionText) descriptionText->Text = ToLocalized(item->DescriptionLocKey);
    return item->Grants->SpicyPicTrn;
}

void CharacterSpriteSignalHandler::OnCreate() {
    // Without a picture, the image would be a white rectangle.
    if (!*image->Sprite) image->SetEnabled(false);
}

Task<> CharacterSpriteSignalHandler::ProcessSignal(std::string data, CancellationToken token) {
    if (data.empty()) co_return;
    // A photograph keeps the clothes of its moment: in a saved game they stand behind the character.
    const size_t space = data.find(' ');
    const std::string character = data.substr(0, space);
    const std::string outfit =
        space == data.npos ? CharacterUtils::GetCharacterCurrentOutfit(character) : data.substr(space + 1);
    state_ = character + " " + outfit;
    const auto avatar = CharacterUtils::GetAvatarOfCharacter(character);
    if (!avatar) co_return image->SetEnabled(false);
    const auto photos = Locator::Get<IAvatarScreenshotService>();
    const auto texture = co_await photos->GetScreenshotTexture(*avatar, cameraType, outfit, emote, token, true);
    if (token.IsCancelled()) co_return;
    kept_.Keep(photos->GetScreenshotTextureTRN(*avatar, cameraType, outfit, emote));
    image->Sprite = ConvertToSprite(texture);
    image->SetEnabled(bool(texture));
}

Task<> RelationshipImageFillSignalHandler::ProcessSignal(std::string data, CancellationToken token) {
    if (data.empty()) co_return;
    state_ = data;
    const auto love = LoveLeaderboardUtils::GetCharacterLovePoints(data);
    const float highest = RelationshipTypeExtension::GetRelationshipTypeHighestValue(love.LoveType);
    const float fill = highest > 0 ? std::abs(love.NewLovePoints / highest) : 0;
    if (delay > 0) co_await WaitDelay(delay, token);
    if (!image) co_return;
    Tween filling;
    if (image->Mode.Get() == ImageMode::Filled) {
        filling = TweenValue<float>(image->FillAmount, fill, duration,
                                    [image = image.Get()](float amount) { image->FillAmount = amount; },
                                    {.Ease = easing, .Target = image});
    } else {
        Element* const element = Element::On(image->Object());
        filling =
            TweenValue<float>(element->Anchor->Max.X, fill, duration,
                              [element](float right) {
                                  element->Anchor = Anchors{element->Anchor->Min, {right, element->Anchor->Max.Y}};
                              },
                              {.Ease = easing, .Target = element});
    }
    co_await filling.End(token);
}

}  // namespace game
