/*
 * Declares the service that presents one or two characters, with separate settings for an upright
 * and a sideways screen.
 */
#pragma once

#include "stage/characters/CharacterPresentation.h"

namespace game {

class CharacterPresentationService : public ICharacterPresentationService,
                                     public std::enable_shared_from_this<CharacterPresentationService> {
  public:
    CharacterPresentationService(CharacterPresentationDatabase upright, CharacterPresentationDatabase sideways);
    void Shutdown();

    Task<> TriggerCharacterPresentation(std::string characterTRN, std::string locationTRN,
                                        CancellationToken cancellationToken, std::string coupleTRN = {}) override;

  private:
    // Both variants are built once and shared as const, so a turn or a new presentation merely
    // swaps a pointer in the model.
    struct Databases {
        explicit Databases(CharacterPresentationDatabase database);
        std::shared_ptr<const CharacterPresentationDatabase> One, Couple;
    };
    void ChooseDatabase();

    const Databases upright_, sideways_;
    Connection turning_;
};

}  // namespace game
