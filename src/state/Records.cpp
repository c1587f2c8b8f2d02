/*
 * Registers achievements, items and characters as record types, each with the key of its file
 * path; characters also get a default and a fallback.
 */
#include "content/data/RecordType.h"
#include "state/Character.h"
#include "state/economy/Rewards.h"

namespace game {

REGISTER_RECORDS(Achievement, "AchievementFilePath")
REGISTER_RECORDS(Item, "ItemFilePath")

static std::shared_ptr<void> MakeCharacter(IDataManager&, const InteractiveFictionConfig& story, const std::string&) {
    const auto character = std::make_shared<Character>();
    character->TRN = "character-fallback";
    character->NameLocKey = "Fallback";
    // Taken from the story's configuration: if that is empty, HasAvatar is false for the fallback
    // too.
    character->AvatarTRN = story.DefaultAvatarTRN;
    character->ObjectPronoun = "Them";
    character->SubjectPronoun = "They";
    return character;
}

REGISTER_RECORDS(Character, "CharacterFilePath",
                 {.DefaultTRN = &InteractiveFictionConfig::DefaultCharacterTRN, .Fallback = &MakeCharacter})

}  // namespace game
