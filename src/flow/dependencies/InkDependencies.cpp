/*
 * Turns the JSON entries of a stitch into a map from TRN to type and scope. ParseDependencies
 * makes one parser per call, which takes the entries type by type in a fixed order, looks up the
 * records they name and files the assets that the asset manager has data for. The first pass to
 * file a TRN keeps it, so the order of passes matters. People come last: pictures for characters,
 * tags and avatar creators gather in one collection and are filed as textures at the end.
 */
#include "flow/dependencies/InkDependencies.h"

#include "avatar/look/AvatarPictures.h"
#include "avatar/model/Tags.h"
#include "avatar/photos/AvatarScreenshot.h"
#include "content/assets/IAssetManager.h"
#include "content/data/DeviceTier.h"
#include "content/localization/Localization.h"
#include "content/records/AudioConfig.h"
#include "framework/IsBlank.h"
#include "framework/localization/ToLocalized.h"
#include "stage/Location.h"
#include "stage/characters/CharacterUtils.h"
#include "state/economy/Rewards.h"
#include "state/flow/IDependenciesManager.h"

namespace game {
namespace {

using Constants = DependenciesConstants;

/** Empty when the entry has no such text. */
std::string TextOf(const json::value& entry, const char* field) {
    // An entry that is not an object reads as empty text here, so it matches no type. The handlers
    // that call get_object() on an entry rely on this.
    const json::object* const object = entry.if_object();
    const json::value* const value = object ? object->if_contains(field) : nullptr;
    return value && value->is_string() ? std::string(value->get_string()) : std::string();
}

/** All texts in the object that the member `field` holds. */
Texts TextsOf(const json::object& object, const char* field) {
    Texts texts;
    const json::value* const list = object.if_contains(field);
    if (!list || !list->is_object()) return texts;
    // Only the values count, the member names are dropped. A value that is no string is kept as
    // its JSON text, so the number 7 becomes "7".
    for (const auto& [name, text] : list->get_object()) {
        texts.push_back(text.is_string() ? std::string(text.get_string()) : ToJson(text));
    }
    return texts;
}

// Good for a single Parse: the result is moved out at its end. The entries are held by reference
// and must outlive the parser.
class Parser {
  public:
    Parser(const std::vector<json::value>& entries, DependencyUse use) : entries_(entries), use_(use) {}

    ContextDependencies Parse() {
        // A TRN that entries of several types ask for gets the first of these types.
        for (const char* const type : {Constants::MUSIC_TYPE, Constants::SFX_TYPE})
            AddRecords<AudioConfig>(type, &AudioConfig::ClipTRN);
        // These entries carry a key in place of a TRN; the localized TRN is worked out from it on
        // each parse.
        ForType(Constants::TUTORIAL_LOCALIZED_TYPE, [&](const json::value& entry) {
            AddAsset(LocalizationUtilities::ToLocalizedAssetTRN(TextOf(entry, "key")), entry);
        });
        for (const char* const type : {Constants::EMOJI_TYPE, Constants::TUTORIAL_TYPE, Constants::TEXTURE_TYPE}) {
            ForType(type, [&](const json::value& entry) { AddAsset(TextOf(entry, "trn"), entry); });
        }
        AddRecords<Item>(Constants::ITEM_TYPE, &Item::IconTRN);
        AddRecords<Location>(Constants::LOCATION_TYPE, &Location::BackgroundTRN);
        AddPeople();
        return std::move(result_);
    }

  private:
    template <class Action>
    void ForType(const char* type, Action action) {
        for (const json::value& entry : entries_) {
            if (TextOf(entry, "type") == type) action(entry);
        }
    }
    /** Adds an asset, if the content has it. */
    void AddAsset(const std::string& trn, const std::string& type, std::string scope) {
        // If a music and an sfx entry lead to the same clip, it is filed as music with the scope
        // of the music entry, even when the sfx entry stands first in the list.
        if (trn.empty() || result_.Contains(trn) || !assets_->GetAssetData(trn)) return;
        if (IsBlank(scope)) scope = Constants::SCOPE_CONTEXT;
        result_.Set(trn, {type, std::move(scope)});
    }
    void AddAsset(const std::string& trn, const json::value& entry) {
        AddAsset(trn, TextOf(entry, "type"), TextOf(entry, "scope"));
    }
    /** Adds one asset of each record that entries of this type name. */
    template <class Record>
    void AddRecords(const char* type, std::string Record::*asset) {
        // What gets filed is the TRN of the record's asset, not the TRN in the entry. An entry
        // whose record is not found is skipped without a message.
        ForType(type, [&](const json::value& entry) {
            if (const auto record = data_->GetByTRN<Record>(TextOf(entry, "trn"))) AddAsset((*record).*asset, entry);
        });
    }

    // Runs after the other passes, so a picture that an entry has asked for directly keeps the
    // type and scope of that entry.
    void AddPeople() {
        AvatarPictures pictures;
        ForType(Constants::CHARACTER_TYPE,
                [&](const json::value& entry) { AddCharacter(TextOf(entry, "trn"), pictures); });
        Texts tags;
        if (use_ == DependencyUse::Download)
            ForType(Constants::OUTFIT_SET_BY_TAG_TYPE, [&](const json::value& entry) {
                const Texts named = TextsOf(entry.get_object(), "tags");
                tags.insert(tags.end(), named.begin(), named.end());
            });
        // Without tags the filter is not run, so entries that name none add no equipment.
        if (!tags.empty()) {
            for (const auto& [trn, equipment] :
                 TaggableExtensions::FilterByTags(data_->GetByType<Equipment>(), tags, {})) {
                pictures.AddEquipment(*equipment);
            }
        }
        if (use_ == DependencyUse::Download)
            ForType(Constants::AVATAR_CREATOR_TYPE, [&](const json::value& entry) { AddCreator(entry, pictures); });
        for (const auto& trn : pictures.TRNs()) AddAsset(trn, Constants::TEXTURE_TYPE, Constants::SCOPE_CONTEXT);
    }

    // Needs both a character and a blob object. If either is missing, the error is logged and only
    // this entry is left out; the parse goes on.
    void AddCreator(const json::value& entry, AvatarPictures& pictures) {
        const std::string characterTRN = TextOf(entry, "characterTRN");
        if (characterTRN.empty()) {
            return Debug::LogError("Cannot get AvatarCreator dependency. The character trn is null or empty.",
                                   DebugChannels::APP_LIFE_CYCLE);
        }
        const json::value* const blob = entry.get_object().if_contains("blob");
        if (!blob || !blob->is_object()) {
            return Debug::LogError("Could not get the blob of the AvatarCreator dependency. JObject: " + ToJson(entry),
                                   DebugChannels::APP_LIFE_CYCLE);
        }
        const json::object& offer = blob->get_object();
        AvatarPictures::Creator creator{.InitialAvatar = CharacterUtils::GetAvatarOfCharacter(characterTRN),
                                        .IncludeTags = TextsOf(offer, "include"),
                                        .ExcludeTags = TextsOf(offer, "exclude"),
                                        .IncludeSeeds = TextsOf(offer, "seed"),
                                        .OutfitName = TextOf(*blob, "outfitName"),
                                        .IsInAvatarEditorMode = TextOf(entry, "mode") == "Outfit"};
        pictures.AddCreator(creator, Locator::Get<DeviceTierService>()->DeviceTier() == DeviceTier::HighEnd);
    }

    void AddCharacter(const std::string& characterTRN, AvatarPictures& pictures) {
        if (CharacterUtils::IsNarrator(characterTRN)) return;
        const auto character = data_->GetByTRN<Character>(characterTRN);
        // The avatar's TRN in the result also marks the character as done, so a second entry for
        // the same character adds nothing.
        if (!character || !character->HasAvatar() || result_.Contains(character->AvatarTRN)) return;
        // Set directly, because AddAsset would drop a TRN for which the asset manager has no data.
        // The scope is fixed here, whatever the entry says.
        result_.Set(character->AvatarTRN, {Constants::AVATAR_OBJECT_TYPE, Constants::SCOPE_QUEUEABLE_PERSISTENT});
        const auto photos = Locator::Find<AvatarScreenshotConfig>();
        const auto* const emotes = photos ? photos->CharacterEmoteScreenshotsTrns.Find(characterTRN) : nullptr;
        // Emote pictures are added before the exit for memory use below, so both uses get them.
        // The config is optional, and so is the character's place in it.
        if (emotes) {
            for (const auto& [name, trn] : *emotes) pictures.Add(trn);
        }
        const auto avatar = data_->GetByTRN<Avatar>(character->AvatarTRN);
        // For memory the avatar itself is enough; the pictures it is put together from, and those
        // of its outfits, matter only for a download.
        if (!avatar || use_ == DependencyUse::Memory) return;
        pictures.AddAvatar(*avatar);
        // Outfit entries are read only from here, so one for a character without a character entry
        // of its own has no effect.
        ForType(Constants::OUTFIT_TYPE, [&](const json::value& entry) {
            const std::string outfitName = TextOf(entry, "outfitName");
            if (TextOf(entry, "characterTRN") != characterTRN || outfitName.empty()) return;
            if (const auto* const outfit = avatar->Outfits.Find(outfitName)) {
                pictures.AddOutfit(*avatar, *outfit);
            } else if (!CharacterUtils::IsDynamicPlayer(characterTRN)) {
                Debug::LogWarning("Failed to load outfit of name '" + outfitName + "' for character '" +
                                      ToLocalized(character->NameLocKey) + "' (" + characterTRN + ")",
                                  DebugChannels::APP_LIFE_CYCLE);
            }
        });
    }

    const std::vector<json::value>& entries_;
    const DependencyUse use_;
    const std::shared_ptr<IDataManager> data_ = Locator::Get<IDataManager>();
    const std::shared_ptr<IAssetManager> assets_ = Locator::Get<IAssetManager>();
    ContextDependencies result_;
};

}  // namespace

ContextDependencies ParseDependencies(const std::vector<json::value>& dependenciesToParse, DependencyUse use) {
    // An empty list returns early and needs neither of the managers that the parser fetches from
    // the locator.
    return dependenciesToParse.empty() ? ContextDependencies() : Parser(dependenciesToParse, use).Parse();
}

std::string ParseToDependencyType(const std::string& assetType) {
    using Types = AssetManagerConstants;
    // Both image types fold into one texture type, so the asset type cannot be recovered from the
    // result.
    if (assetType == Types::IMAGE_TYPE || assetType == Types::UNCOMPRESSED_IMAGE_TYPE) return Constants::TEXTURE_TYPE;
    if (assetType == Types::SFX_TYPE) return Constants::SFX_TYPE;
    if (assetType == Types::MUSIC_TYPE) return Constants::MUSIC_TYPE;
    return {};
}

}  // namespace game
