#pragma once
#include "framework/models/Subscribable.h"

namespace game {

/** What the story tells the screens around it. Never saved. */
class GameSceneModel {
  public:
    /** Localized. Set it before FlagModifiedTrn, which shows it. */
    SubscribableValue<std::string> ToasterText;
    /** The flag definition that was changed last and is worth a toast; force it when the same one comes again. */
    SubscribableValue<std::string> FlagModifiedTrn;
    /** While something else needs the room. */
    SubscribableValue<bool> ForceHideRoster{false};

    /** The outfit by character TRN. Replaced as a whole only before the roster is shown. */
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

    /** The roster's events stay silent. */
    void Reset() {
        ToasterText = "";
        FlagModifiedTrn = "";
        ForceHideRoster = false;
        RosterCharacters.Clear();
    }
};

}  // namespace game
