/*
 * Declares the element state service, which supplies the ownership decision behind every state.
 */
#pragma once

#include "avatar/IAvatarElementStateService.h"

namespace game {

class AvatarElementStateService : public IAvatarElementStateService {
  protected:
    AvatarElementState StateOf(const std::string& trn, bool isForSale) const override;
};

}  // namespace game
