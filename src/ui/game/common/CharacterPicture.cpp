#include "ui/game/common/CharacterPicture.h"

#include "avatar/photos/IAvatarScreenshotService.h"
#include "content/assets/LaterTries.h"
#include "engine/ui/Image.h"
#include "framework/models/Store.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/characters/CharacterUtils.h"
#include "state/models/UserModel.h"

namespace game {

namespace {

struct Sitter {
    std::shared_ptr<const Avatar> Person;
    std::string OutfitName;

    Sitter(const std::string& characterTRN, const std::string& outfitName)
        : Person(CharacterUtils::GetAvatarOfCharacter(characterTRN)), OutfitName(outfitName) {
        if (OutfitName.empty()) OutfitName = CharacterUtils::GetCharacterCurrentOutfit(characterTRN);
    }
};

}  // namespace

Task<Ref<Sprite>> LoadCharacterPicture(std::string characterTRN, CameraType cameraType, CancellationToken token,
                                       std::string outfitName) {
    const Sitter sitter(characterTRN, outfitName);
    if (!sitter.Person) co_return {};
    const Ref<Texture> texture = co_await Locator::Get<IAvatarScreenshotService>()->GetScreenshotTexture(
        *sitter.Person, cameraType, sitter.OutfitName, token, true);
    co_return texture ? ConvertToSprite(texture) : Ref<Sprite>();
}

Task<Ref<Sprite>> LoadEmotePicture(std::string characterTRN, std::string emote, CancellationToken token,
                                   std::string outfitName) {
    const Sitter sitter(characterTRN, outfitName);
    if (!sitter.Person) co_return {};
    const CameraType camera = Locator::Get<AvatarScreenshotConfig>()->CameraTypeForEmotes;
    const Ref<Texture> texture = co_await Locator::Get<IAvatarScreenshotService>()->GetScreenshotTexture(
        *sitter.Person, camera, sitter.OutfitName, emote, token, true);
    co_return texture ? ConvertToSprite(texture) : Ref<Sprite>();
}

Ref<Sprite> CutOutFace(const Ref<Sprite>& emotePicture) {
    const auto config = Locator::Get<AvatarScreenshotConfig>();
    const CameraConfig* const whole = config->CameraConfigs.Find(config->CameraTypeForEmotes);
    const CameraConfig* const face = config->CameraConfigs.Find(CameraType::FaceCloseUp);
    if (!emotePicture || !whole || !face) return emotePicture;
    const Vec2 size = emotePicture->Size();
    const float pixels = size.Y / (2 * whole->OrthographicSize);
    const float half = std::min(face->OrthographicSize, whole->OrthographicSize) * pixels;
    const float up = (face->PositionOffset.ToVector3().Y - whole->PositionOffset.ToVector3().Y) * pixels;
    return ConvertToSprite(emotePicture->Texture,
                           SpriteArea{size.X / 2 - half, std::max(size.Y / 2 - up - half, 0.0f), half * 2, half * 2});
}

std::string GetCharacterPictureTRN(const std::string& characterTRN, CameraType cameraType, std::string outfitName) {
    const Sitter sitter(characterTRN, outfitName);
    return sitter.Person ? Locator::Get<IAvatarScreenshotService>()->GetScreenshotTextureTRN(*sitter.Person, cameraType,
                                                                                             sitter.OutfitName)
                         : "";
}

std::string GetEmotePictureTRN(const std::string& characterTRN, const std::string& emote, std::string outfitName) {
    const Sitter sitter(characterTRN, outfitName);
    const CameraType camera = Locator::Get<AvatarScreenshotConfig>()->CameraTypeForEmotes;
    return sitter.Person ? Locator::Get<IAvatarScreenshotService>()->GetScreenshotTextureTRN(*sitter.Person, camera,
                                                                                             sitter.OutfitName, emote)
                         : "";
}

REGISTER_COMPONENT(CharacterPicture)

void CharacterPicture::OnCreate() {
    const bool isNobodyYet = !StrangerTRN.empty() && CharacterUtils::IsPlayer(CharacterTRN) &&
                             !Model<UserModel>().HasPlayerAvatarBeenCreated;
    Show(isNobodyYet ? StrangerTRN : CharacterTRN).Forget();
}

Task<> CharacterPicture::Show(std::string characterTRN) {
    Object().Need<Image>().SetEnabled(false);
    CharacterTRN = std::move(characterTRN);
    return Load();
}

Task<> CharacterPicture::Feel(std::string emote) {
    if (Emote == emote) return {};
    Emote = std::move(emote);
    return Load();
}

Task<> CharacterPicture::Load() {
    if (CharacterTRN.empty()) co_return;
    const std::string character = CharacterTRN, emote = Emote;
    const CancellationToken token = Lifetime();
    const auto isWanted = [&] { return !token.IsCancelled() && character == CharacterTRN && emote == Emote; };
    // On a bad line, nobody is photographed before all their clothes have come.
    for (LaterTries tries; isWanted(); co_await tries.Next({})) {
        const Ref<Sprite> picture = co_await (emote.empty() ? LoadCharacterPicture(character, CameraType, token)
                                                            : LoadEmotePicture(character, emote, token));
        if (!isWanted()) co_return;
        if (!picture) continue;
        auto& image = Object().Need<Image>();
        image.Sprite = picture;
        co_return image.SetEnabled(true);
    }
}

}  // namespace game
