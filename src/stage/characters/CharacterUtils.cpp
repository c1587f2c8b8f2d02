/*
 * Answers questions about characters by bringing together the content's records, the story's
 * settings and the state of the game. Most answers start from a TRN: the data manager finds the
 * character, whose EntityTRN leads to the entity that carries its flags. Those flags decide who is
 * known and what a bio shows, while outfits are kept by TRN in the game state. Nothing is stored
 * here but a list of warnings already given, and SetCharacterCurrentOutfit is what changes the
 * game.
 */
#include "stage/characters/CharacterUtils.h"

#include <boost/algorithm/string.hpp>
#include <set>

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "framework/TextCase.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "stage/entities/EntitiesModel.h"
#include "state/flow/GameSceneModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/UserModel.h"

namespace game {
namespace {

constexpr auto ENTITY_SYSTEM = "EntitySystem";

// Takes null, so a failed lookup can be passed straight in and comes out as no entity.
std::shared_ptr<Entity> EntityOf(const std::shared_ptr<Character>& character) {
    return character ? Model<EntitiesModel>().GetEntity(character->EntityTRN) : nullptr;
}

/** Not an error when there is no such flag. */
bool IsSet(const Entity& entity, const std::string& flagTRN) {
    // Find points at the stored flag, which is a pointer itself, hence the two steps to its value.
    const auto* const flag = entity.Flags.Find(flagTRN);
    return flag && (*flag)->CurrentValue;
}

}  // namespace

std::shared_ptr<Entity> CharacterUtils::GetEntityOfCharacter(const std::string& characterTRN) {
    return EntityOf(Locator::Get<IDataManager>()->GetByTRN<Character>(characterTRN));
}

std::shared_ptr<Avatar> CharacterUtils::GetAvatarOfCharacter(const std::string& characterTRN) {
    const auto data = Locator::Get<IDataManager>();
    const auto character = data->GetByTRN<Character>(characterTRN);
    return character && character->HasAvatar() ? data->GetByTRN<Avatar>(character->AvatarTRN) : nullptr;
}

// Compares with the TRNs in the story's settings, whereas IsPlayer asks for the character the user
// model holds now. The two can therefore differ.
bool CharacterUtils::IsDynamicPlayer(const std::string& characterTRN) {
    const auto story = Locator::Get<InteractiveFictionConfig>();
    return EqualsIgnoringCase(characterTRN, story->PlayerTRN) ||
           EqualsIgnoringCase(characterTRN, story->PlayerPartnerTRN);
}
bool CharacterUtils::IsPlayer(const std::string& characterTRN) {
    // Needs a PlayerCharacter in the user model, which is not checked for null.
    return EqualsIgnoringCase(characterTRN, Model<UserModel>().PlayerCharacter->TRN);
}
bool CharacterUtils::IsNarrator(const std::string& characterTRN) {
    return EqualsIgnoringCase(characterTRN, Locator::Get<InteractiveFictionConfig>()->NarratorTRN);
}
bool CharacterUtils::IsDefault(const std::string& characterTRN) {
    return EqualsIgnoringCase(characterTRN, Locator::Get<InteractiveFictionConfig>()->DefaultCharacterTRN);
}

bool CharacterUtils::IsKnownByPlayer(const std::string& characterTRN) {
    if (const auto entity = GetEntityOfCharacter(characterTRN)) {
        // A missing flag means unknown and is not logged; a missing entity is also answered with
        // false, but as an error.
        return IsSet(*entity, Locator::Get<InteractiveFictionConfig>()->KnownByPlayerFlagTRN);
    }
    Debug::LogError("Failed to get character entity for " + characterTRN, ENTITY_SYSTEM);
    return false;
}

std::vector<std::shared_ptr<Character>> CharacterUtils::GetCharactersWithBio() {
    std::vector<std::shared_ptr<Character>> known;
    const std::string& inBio = Locator::Get<InteractiveFictionConfig>()->CharacterInBioFlagTRN;
    for (const auto& [trn, character] : Locator::Get<IDataManager>()->GetByType<Character>()) {
        const auto entity = EntityOf(character);
        if (!entity) Debug::LogWarning("Failed to get character entity for " + trn, ENTITY_SYSTEM);
        // A character without an entity is left out with a warning, and the others are still
        // gathered.
        if (entity && IsSet(*entity, inBio)) known.push_back(character);
    }
    return known;
}

bool CharacterUtils::DoesCharacterHaveFullBio(const std::string& trn) {
    const auto entity = GetEntityOfCharacter(trn);
    if (!entity) {
        Debug::LogError("Failed to refresh bio. Entity for " + trn + " is null.", ENTITY_SYSTEM);
        return false;
    }
    // Comes after the entity check, so a player without an entity is logged as well.
    if (IsPlayer(trn)) return false;
    for (const auto& [flagTRN, flag] : entity->Flags) {
        // What an update has taken from the content is in nobody's bio.
        const bool isMissing = flag->Definition && !flag->CurrentValue;
        // A single unset flag with bio metadata is enough for false. An unset flag without
        // metadata does not count, so an entity with no bio flags at all has a full bio.
        if (isMissing && CharacterBioFlagExtensions::GetBioMetadata(*flag->Definition)) return false;
    }
    return true;
}

std::shared_ptr<Character> CharacterUtils::GetCharacterWithAvatarTRN(const std::string& avatarTRN) {
    for (const auto& [trn, character] : Locator::Get<IDataManager>()->GetByType<Character>()) {
        // Unlike the player checks this minds the case. If several characters share an avatar, the
        // first one in the data manager's order is returned.
        if (character->AvatarTRN == avatarTRN) return character;
    }
    Debug::LogError("Could not find a character with the avatar trn " + avatarTRN, ENTITY_SYSTEM);
    return nullptr;
}

std::string CharacterUtils::GetLocalizedName(const Character& character) {
    // A name typed by a player has no key to translate, so it goes before the localized one.
    if (character.UnlocalizableName.empty()) return ToLocalized(character.NameLocKey);
    // An invisible letter keeps what a player typed from being a tag.
    return boost::replace_all_copy(character.UnlocalizableName, "<", "<\u2060");
}

std::string CharacterUtils::GetCharacterCurrentOutfit(const std::string& characterTRN) {
    if (characterTRN.empty()) {
        Debug::LogError("Could not get character outfit because the TRN is null", ENTITY_SYSTEM);
        return "";
    }
    if (const auto* const outfit = Model<GameStateModel>().CharacterOutfits.Find(characterTRN)) return *outfit;
    // Most people never change, and every line asks.
    static std::set<std::string> reported;
    // The insertion succeeds only the first time. If the outfit of one character is asked for
    // fifty times, there is one warning and fifty usual outfits. The set lasts as long as the
    // program, so loading another game does not repeat the warning.
    if (reported.insert(characterTRN).second) {
        Debug::LogWarning("Could not find the outfit for the character " + characterTRN + ". Using default outfit.",
                          ENTITY_SYSTEM);
    }
    return Avatar::USUAL_OUTFIT;
}

void CharacterUtils::SetCharacterCurrentOutfit(const std::string& characterTRN, const std::string& outfitName) {
    auto& state = Model<GameStateModel>();
    state.CharacterOutfits.Set(characterTRN, outfitName);
    // Both the saved roster and the scene's carry outfits of their own and would go on showing the
    // old one. Only entries that exist are changed, since Set on a missing TRN would bring the
    // character onto the roster.
    for (auto* const roster : {&state.RosterCharacters, &Model<GameSceneModel>().RosterCharacters}) {
        if (roster->Contains(characterTRN)) roster->Set(characterTRN, outfitName);
    }
}

}  // namespace game
