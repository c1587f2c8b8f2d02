#include "engine/core/Until.h"
#include "engine/motion/Tween.h"
#include "framework/Debug.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "stage/characters/CharacterUtils.h"
#include "state/flow/GameSceneModel.h"
#include "state/models/GameStateModel.h"
#include "story/functions/FunctionTable.h"
#include "story/models/DialogueModel.h"
#include "story/models/DramaMeterModel.h"
#include "story/models/EmojiBombModel.h"
#include "story/models/TutorialModel.h"
#include "story/playing/RuntimeSceneService.h"

#include <boost/algorithm/string/trim.hpp>

namespace game {

namespace {

constexpr auto CHANNEL = "SceneFunctions";

std::shared_ptr<IScreenManager> Screens() { return Locator::Get<IScreenManager>(); }

Task<> CloseIfOpen(const char* id, CancellationToken token) {
    if (Screens()->IsScreenOpened(id)) co_await Screens()->CloseScreen(id, token);
}
Task<> CloseLater(const char* id, float seconds, CancellationToken token) {
    co_await Until(WaitDelay(seconds, token), token);
    co_await CloseIfOpen(id, token);
}

Task<> PlayEmojiBomb(std::string emoji, bool stays, CancellationToken token) {
    Model<EmojiBombModel>().Ending.Cancel();
    co_await Until(CloseIfOpen(ScreenId::EMOJI_BOMB, token), token);
    co_await Until(Screens()->ShowScreen(ScreenId::EMOJI_BOMB, token), token);
    Model<EmojiBombModel>().Stays = stays;
    // The screen is new, and shows nothing before it hears of a change.
    Model<EmojiBombModel>().EmojiTRN.ForceValueChange(emoji);
}

/** Adds somebody to the roster on the screen, and to the one in the saved game. */
void AddToRoster(const std::string& character, const std::string& outfitName) {
    const std::string outfit = outfitName.empty() ? CharacterUtils::GetCharacterCurrentOutfit(character) : outfitName;
    Model<GameStateModel>().RosterCharacters.Set(character, outfit);
    Model<GameSceneModel>().AddRosterCharacter(character, outfit);
}

void AddTutorialPage(const std::string& title, const std::string& message, std::string imageTRN, std::string imageKey) {
    if (boost::trim_copy(title).empty()) throw std::invalid_argument("The title argument is empty or null.");
    if (boost::trim_copy(message).empty()) throw std::invalid_argument("The message argument is empty or null.");
    Model<TutorialModel>().TutorialDataList.Add(
        {ToLocalized(title), ToLocalized(message), std::move(imageTRN), std::move(imageKey)});
}

#define WRONG_AMOUNT(id) "Trying to call scene function '" id "' with the wrong amount of arguments."
#define NOT_ENOUGH(id) "Not enough arguments have been assigned for " id "."

const ArgumentName TITLE{"title key", "The title argument is empty or null."};
const ArgumentName MESSAGE{"message key", "The message argument is empty or null."};

const FunctionTable TABLE{
    Queued(
        "DramaMeterShowExternal",
        {"character", {"show", "The 'show' argument not a bool for function 'DramaMeterShowExternal'."}},
        [](Trn character, bool show) {
            DramaMeterModel& meter = Model<DramaMeterModel>();
            meter.CharacterTRN = character;
            meter.IsActive = show;
        },
        WRONG_AMOUNT("DramaMeterShowExternal")),
    Queued(
        "DramaMeterEmojiSetExternal",
        {"emoji", {"barText", "The 'barText' argument is null or empty for function 'DramaMeterEmojiSetExternal'."}},
        [](Trn emoji, std::string barText) {
            DramaMeterModel& meter = Model<DramaMeterModel>();
            meter.EmojiTRN = emoji;
            meter.BarText = barText;
        },
        WRONG_AMOUNT("DramaMeterEmojiSetExternal")),

    Queued(
        "EmojiBombPlayExternal", {"emoji"},
        [](Trn emoji, CancellationToken token) { return PlayEmojiBomb(std::move(emoji), true, std::move(token)); },
        WRONG_AMOUNT("EmojiBombPlayExternal")),
    Queued(
        "EmojiBombPlayWithTimerExternal", {"emoji", "timer"},
        [](Trn emoji, float timer, CancellationToken token) -> Task<> {
            if (timer <= 0) {
                Debug::LogError(Format("Timer for {0} is {1}, it should be a positive value.",
                                       "EmojiBombPlayWithTimerExternal", timer),
                                CHANNEL);
                co_return;
            }
            co_await PlayEmojiBomb(emoji, false, token);
            CancellationSource& ending = Model<EmojiBombModel>().Ending;
            ending = CancellationSource::Linked(token);
            CloseLater(ScreenId::EMOJI_BOMB, timer, ending.Token()).Forget();
        },
        WRONG_AMOUNT("EmojiBombPlayWithTimerExternal")),
    Queued("EmojiBombStopExternal", {},
           [](CancellationToken token) { return CloseIfOpen(ScreenId::EMOJI_BOMB, std::move(token)); }),

    Queued(
        "RosterAddExternal", {"character", "outfitName"},
        [](Trn character, Text outfitName) { AddToRoster(character, outfitName); }, NOT_ENOUGH("RosterAddExternal")),
    Queued(
        "RosterAddListExternal", {"charactersList", "outfitName"},
        [](ink::List characters, Text outfitName) {
            const auto story = Locator::Get<RuntimeSceneService>();
            for (const ink::ListItem& item : characters.Items()) {
                const std::string character = story->GetTRNFromInkHelper(item);
                if (!character.empty()) AddToRoster(character, outfitName);
            }
        },
        NOT_ENOUGH("RosterAddListExternal")),
    Queued(
        "RosterRemoveExternal", {"character"},
        [](Trn character) {
            Model<GameStateModel>().RosterCharacters.Remove(character);
            Model<GameSceneModel>().RemoveRosterCharacter(character);
        },
        NOT_ENOUGH("RosterRemoveExternal")),
    Queued("RosterRemoveAllExternal", {},
           [] {
               Model<GameStateModel>().RosterCharacters.Clear();
               Model<GameSceneModel>().ClearRosterCharacters();
           }),
    Queued("RosterShowExternal", {},
           [](CancellationToken token) {
               const bool wasActive = std::exchange(Model<GameStateModel>().IsRosterActive, true);
               if (!Screens()->IsScreenOpened(ScreenId::ROSTER))
                   return Screens()->ShowScreen(ScreenId::ROSTER, std::move(token));
               // It is just leaving.
               if (!wasActive) Tweens::Restart("RosterShow");
               return Task<>();
           }),
    Queued("RosterHideExternal", {},
           [](CancellationToken token) {
               Model<GameStateModel>().IsRosterActive = false;
               Tweens::Restart("RosterHide");
               [](CancellationToken token) -> Task<> {
                   co_await Until(WaitDelay(0.3, token), token);
                   // The story may have asked for it again meanwhile.
                   if (!Model<GameStateModel>().IsRosterActive) co_await CloseIfOpen(ScreenId::ROSTER, token);
               }(std::move(token))
                                                  .Forget();
           }),

    Queued("TutorialAddExternal", {TITLE, MESSAGE, "image"},
           [](std::string title, std::string message, Trn image) { AddTutorialPage(title, message, image, {}); }),
    Queued("TutorialAddLocalizedExternal", {TITLE, MESSAGE, "localized image key"},
           [](std::string title, std::string message, std::string imageKey) {
               AddTutorialPage(title, message, {}, imageKey);
           }),
    Queued("TutorialShowExternal", {},
           [](CancellationToken token) -> Task<> {
               const TutorialModel& tutorial = Model<TutorialModel>();
               if (tutorial.TutorialDataList.Count() == 0) {
                   Debug::LogWarning("Tried to show a tutorial without tutorials in the queue", CHANNEL);
                   co_return;
               }
               if (!Screens()->IsScreenOpened(ScreenId::TUTORIAL))
                   co_await Until(Screens()->ShowScreen(ScreenId::TUTORIAL, token), token);
               co_await WaitUntil([&tutorial] { return tutorial.TutorialDataList.Count() == 0; }, token);
           }),

    Queued(
        "CloseDialogueByConversationLayerExternal",
        {{"conversationLayer",
          "The CloseDialogueByConversationLayerFunction requires argument 1 to be non-empty string.",
          "inside|outside"}},
        [](std::string layer) {
            const auto* const conversation = Model<DialogueConversationsModel>().Conversations.Find(layer);
            if (!conversation)
                throw std::invalid_argument(
                    "The CloseDialogueByConversationLayerFunction requires argument 1 to be known conversation "
                    "layer. " +
                    layer + " is not a valid choice.");
            (*conversation)->ForceHideUIElements.ForceValueChange(true);
        },
        "The CloseDialogueByConversationLayerFunction requires at least 1 argument."),
};

}  // namespace

}  // namespace game
