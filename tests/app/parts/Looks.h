#pragma once

#include <sstream>

#include "Find.h"
#include "avatar/IAvatarManager.h"
#include "avatar/look/Wardrobe.h"
#include "avatar/model/AvatarExtensions.h"
#include "avatar/photos/IAvatarScreenshotService.h"
#include "engine/core/Files.h"
#include "engine/draw/Camera.h"
#include "framework/ScreenOrientation.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "story/models/DialogueModel.h"
#include "ui/game/roster/RosterView.h"

namespace game {

/**
 * How somebody is to be: "robin Evening angry", the content's person in one of their outfits, with a feeling, and
 * behind that what was chosen in place of the content's: "player Default happy b skin-deep hair-dreads/hair-black".
 */
class Looks {
  public:
    explicit Looks(const std::string& words) {
        std::istringstream stream(words);
        std::string person;
        stream >> person >> outfit_ >> feeling_;
        character_ = TRN("character", person);
        const auto file = GetDirectories().Streaming / "cdn/content/data/avatars.json";
        avatar_ = *FromJsonText<Records<Avatar>>(*ReadFile(file), "avatars").At(TRN("avatar", person));
        avatar_.TRN = TRN("avatar", person);
        // What the story has chosen by tags is no outfit of the content: all of it stands behind.
        Equipments worn = avatar_.Outfits.Contains(outfit_)
                              ? AvatarExtensions::GetEquipmentsWithOutfit(avatar_, outfit_)
                              : AvatarExtensions::GetEquipmentsWithTags(avatar_, {}, {});
        for (std::string word; stream >> word;) {
            const size_t slash = word.find('/');
            const auto piece = FindRecord<Equipment>(TRN("equipment", word.substr(0, slash)));
            if (!piece) {
                const std::string body = TRN("bodytype", word);
                if (FindRecord<BodyType>(body))
                    avatar_.BodyTypeTRN = body;
                else
                    avatar_.SkinColorTRN = TRN("texturesfloatparameterspaint", word);
                continue;
            }
            const bool isPainted = slash != std::string::npos;
            worn.Set(SlotOf(*piece), {piece->TRN, isPainted ? TRN("texturepaint", word.substr(slash + 1)) : ""});
        }
        Dress(avatar_, worn);
    }

    /** Empty when everything is as it should be: the record, who stands there, their feeling, and their pictures. */
    std::string Compare(const std::function<void()>& runFrame) const {
        const std::string trn = avatar_.TRN;
        const auto record = Locator::Get<IDataManager>()->GetByTRN<Avatar>(trn);
        Avatar dressed = *record;
        Dress(dressed, record->Equipments);
        if (CharacterUtils::GetCharacterCurrentOutfit(character_) != outfit_) return "wears another outfit";
        if (Describe(dressed) != Describe(avatar_))
            return "is " + Describe(dressed) + "\n    in place of " + Describe(avatar_);
        const auto avatars = Locator::Get<IAvatarManager>();
        const auto avatar = avatars->GetAvatar(trn);
        if (avatar && avatar->AvatarSceneObject()->IsActive()) {
            if (Describe(avatar->Data()) != Describe(avatar_)) return "stands there as " + Describe(avatar->Data());
            if (avatars->GetAvatarAnimation(trn) != feeling_) return "looks " + avatars->GetAvatarAnimation(trn);
            if (!IsInTheMiddle(*avatar)) return "speaks at the edge of the screen";
            if (!IsFullSize()) return "is smaller than before the answers";
        }
        Avatar sitter = avatar_;
        sitter.TRN += ":" + std::to_string(std::hash<std::string>()(Describe(sitter)));
        sitter.Outfits = {};
        const auto take = [&](const Avatar& who, CameraType type, const std::string& feeling) {
            const auto taking =
                Locator::Get<IAvatarScreenshotService>()->GetScreenshotTexture(who, type, outfit_, feeling, {}, true);
            while (!taking.IsDone()) runFrame();
            return taking.Result();
        };
        constexpr auto usual = CameraType::MediumCloseUp;
        if (!AreAlike(take(*record, usual, ""), take(sitter, usual, "")))
            return "is somebody else on their photographs";
        SceneObject* const place = Find("Roster_Item-" + character_ + " " + outfit_);
        if (!place) return "";
        const auto happy = take(sitter, Locator::Get<AvatarScreenshotConfig>()->CameraTypeForEmotes, "happy");
        const Ref<Sprite> theirs = place->Get<CharacterRosterItem>()->characterImage->Sprite;
        return AreAlike(theirs->Texture, happy) ? "" : "is somebody else among the company";
    }

  private:
    static std::string TRN(const std::string& kind, const std::string& name) {
        return "trn:game:1:data:" + kind + ":" + name;
    }
    static void Dress(Avatar& avatar, const Equipments& worn) {
        avatar.Equipments = {};
        Wardrobe(avatar).PutOn(worn);
    }
    static std::string Describe(const Avatar& avatar) {
        const Avatar seen = AvatarExtensions::AsSeen(avatar);
        std::set<std::string> parts{seen.BodyTypeTRN, seen.SkinColorTRN};
        for (const auto& [slot, worn] : seen.Equipments) {
            const auto piece = FindRecord<Equipment>(worn.EquipmentTRN);
            if (piece && !piece->SpritesTRN.empty()) parts.insert(worn.EquipmentTRN + "/" + worn.PaintTRN);
        }
        std::string text;
        for (const std::string& part : parts) {
            std::istringstream ends(part);
            for (std::string end; std::getline(ends, end, '/');) text += end.substr(end.rfind(':') + 1) + " ";
        }
        return text;
    }
    /** Whether a speaker is in the middle of an upright screen. Always true for others, and when all are seen. */
    bool IsInTheMiddle(const IRuntimeAvatar& avatar) const {
        const auto speaker = Locator::Get<ISceneCharactersManager>()->CurrentSpeakerPositionData.Value();
        if (IsLying() || !speaker || !speaker->Character || speaker->Character->TRN != character_) return true;
        const Vec3 head = avatar.GetHeadPosition();
        return head.X > Camera::Main()->ViewportToWorld({0.3f, 0}).X &&
               head.X < Camera::Main()->ViewportToWorld({0.7f, 0}).X;
    }
    /** People give way to answers, and come back when these are gone. */
    static bool IsFullSize() {
        return Model<DialogueConversationsModel>().Inside().Choices.Count() > 0 ||
               Locator::Get<ISceneCharactersManager>()->GetCharacterContainer()->LocalScale().X == 1;
    }
    /** How much of each colour there is, whatever the pose. */
    using Colors = std::array<double, 64>;
    static Colors Count(const Picture& picture) {
        Colors colors{};
        for (const Color32 pixel : picture.Pixels()) {
            if (pixel.A > 200) colors[pixel.R / 64 * 16 + pixel.G / 64 * 4 + pixel.B / 64] += 1;
        }
        for (double& color : colors) color /= picture.Pixels().size();
        return colors;
    }
    static bool AreAlike(const Ref<Texture>& theirs, const Ref<Texture>& right) {
        const Colors one = Count(theirs->Read()), other = Count(right->Read());
        double difference = 0;
        for (size_t i = 0; i < one.size(); ++i) difference += std::abs(one[i] - other[i]);
        // Another jumper or hairdo makes four times as much.
        return difference < 0.04;
    }

    std::string character_, outfit_, feeling_;
    Avatar avatar_;
};

}  // namespace game
