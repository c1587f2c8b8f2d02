#include "avatar/IAvatarManager.h"
#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterPresentation.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "state/flow/GameSceneModel.h"
#include "story/functions/FunctionTable.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

namespace {

std::shared_ptr<ISceneCharactersManager> Stage() { return Locator::Get<ISceneCharactersManager>(); }

const FunctionTable TABLE{
    // The narrator speaks without standing anywhere.
    Queued("CharacterShowExternal", {"character", "position id", "isFacingRight"},
           [](Trn character, Text positionId, bool isFacingRight, CancellationToken token) -> Task<> {
               if (CharacterUtils::IsNarrator(character)) {
                   Stage()->SetCurrentSpeaker(Locator::Get<InteractiveFictionConfig>()->NarratorTRN);
                   co_return;
               }
               if (positionId.empty()) throw std::invalid_argument("The position id argument is empty or null.");
               co_await Stage()->ShowOnscreenCharacter(character, positionId, isFacingRight, token, false, true);
           }),
    Queued("OffscreenCharacterShowExternal", {"character", "position id"},
           [](Trn character, std::string positionId, CancellationToken token) -> Task<> {
               co_await Stage()->ShowOffscreenCharacter(character, positionId, token);
           }),
    Queued(
        "CharacterHideExternal", {"character", "instant"},
        [](Trn character, bool instant, CancellationToken token) -> Task<> {
            co_await Stage()->HideCharacter(character, token, instant);
        },
        "Not enough arguments have been assigned."),
    Queued("ToggleCharacterDarkenExternal", {"character", {"shouldDarken", "The darken argument is not a boolean"}},
           [](Trn character, bool shouldDarken) { Stage()->SetCharacterDarkenedState(character, shouldDarken); }),
    Queued("CharacterAnimationPlayExternal", {"character", "animation name"},
           [](Trn trn, std::string animation) {
               if (CharacterUtils::IsNarrator(trn)) return;
               const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(trn);
               if (!character) throw std::runtime_error("Could not find a character with the trn '" + trn + "'.");
               if (!character->HasAvatar()) return;
               Locator::Get<IAvatarManager>()->SetAvatarAnimation(character->AvatarTRN, animation);
           }),
    Queued(
        "PresentationShowExternal", {"character", "location", "couple character"},
        [](Trn character, Trn location, Trn couple, CancellationToken token) -> Task<> {
            const auto room = Model<GameSceneModel>().TakeRoom(RoomAbove::Question);
            // The card waits for the player as a line does, who may leave meanwhile.
            const auto waiting = Model<CharacterPresentationModel>().IsStartCharacterDataEnabled.Subscribe(
                [story = Locator::Get<RuntimeSceneService>()](bool isCard) { story->IsBusy = !isCard; });
            co_await Locator::Get<ICharacterPresentationService>()->TriggerCharacterPresentation(
                character, location, token, CharacterUtils::IsDefault(couple) ? std::string() : couple);
        },
        "The ShowCharacterPresentationFunction requires at least two arguments."),
};

}  // namespace

}  // namespace game
