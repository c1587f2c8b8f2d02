#pragma once

#include "stage/characters/CharacterPresentation.h"

namespace game {

class CharacterPresentationService : public ICharacterPresentationService,
                                     public std::enable_shared_from_this<CharacterPresentationService> {
  public:
    explicit CharacterPresentationService(CharacterPresentationDatabase database);
    void Shutdown();

    Task<> TriggerCharacterPresentation(std::string characterTRN, std::string locationTRN,
                                        CancellationToken cancellationToken, std::string coupleTRN = {}) override;

  private:
    const std::shared_ptr<const CharacterPresentationDatabase> database_;
    std::shared_ptr<const CharacterPresentationDatabase> coupleDatabase_;
};

}  // namespace game
