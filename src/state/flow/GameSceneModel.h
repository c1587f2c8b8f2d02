#pragma once
#include "framework/models/Subscribable.h"

namespace game {

/** What the story tells the screens around it. Never saved. */
class GameSceneModel {
  public:
    /** A localized text. To be set before FlagModifiedTrn, which shows it. */
    SubscribableValue<std::string> ToasterText;
    /** The flag definition that was changed last and is worth a toast; force it when the same one comes again. */
    SubscribableValue<std::string> FlagModifiedTrn;
    /** While that toast is on the screen. */
    bool IsToasterActive = false;
    /** Hides the roster, and the love meter in its place, while something else needs the room. */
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
        IsToasterActive = false;
        ForceHideRoster = false;
        RosterCharacters.Clear();
    }
};

}  // namespace game
