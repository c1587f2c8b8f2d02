#pragma once
#include <array>

#include "framework/models/Subscribable.h"

namespace game {

/** Who has the room above the people. Each sends away those before: first of all announcements, then the roster. */
enum class RoomAbove { Free, News, LoveMeter, Question };

/** What the story tells the screens around it. Never saved. */
class GameSceneModel {
  public:
    /** A localized text. To be set before FlagModifiedTrn, which shows it. */
    SubscribableValue<std::string> ToasterText;
    /** The flag definition that was changed last and is worth a toast; force it when the same one comes again. */
    SubscribableValue<std::string> FlagModifiedTrn;
    /** The last of those that TakeRoom counts. */
    SubscribableValue<RoomAbove> Room;
    /** Hides the roster while somebody else needs its room. Only TakeRoom sets it. */
    SubscribableValue<bool> ForceHideRoster{false};

    /** The outfits of the characters on the roster. Replaced as a whole only before the roster is shown. */
    OrderedMap<std::string, std::string> RosterCharacters;
    Event<const std::string& /* characterTRN */, const std::string& /* outfitName */> OnAddRosterCharacter;
    Event<const std::string& /* characterTRN */> OnRemoveRosterCharacter;
    Event<> OnClearRosterCharacters;

    void AddRosterCharacter(const std::string& characterTRN, const std::string& outfitName) {
        RosterCharacters.Set(characterTRN, outfitName);
        OnAddRosterCharacter.Notify(characterTRN, outfitName);
    }
    void RemoveRosterCharacter(const std::string& characterTRN) {
        RosterCharacters.Remove(characterTRN);
        OnRemoveRosterCharacter.Notify(characterTRN);
    }
    void ClearRosterCharacters() {
        RosterCharacters.Clear();
        OnClearRosterCharacters.Notify();
    }

    /** Raises none of the roster's events. */
    void Reset() {
        ToasterText = "";
        FlagModifiedTrn = "";
        RosterCharacters.Clear();
    }

    /** The room is taken as long as the result lives. Answers, lists and introductions are all a Question. */
    [[nodiscard]] std::shared_ptr<void> TakeRoom(RoomAbove use) {
        Count(use, 1);
        return {this, [use](GameSceneModel* model) { model->Count(use, -1); }};
    }

  private:
    void Count(RoomAbove use, int more) {
        takers_.at(static_cast<size_t>(use)) += more;
        RoomAbove last = RoomAbove::Question;
        while (last != RoomAbove::Free && takers_.at(static_cast<size_t>(last)) == 0) {
            last = static_cast<RoomAbove>(static_cast<int>(last) - 1);
        }
        Room = last;
        // Who hears of it may take the room at once.
        ForceHideRoster = Room.Value() > RoomAbove::News;
    }

    std::array<int, 4> takers_{};
};

}  // namespace game
