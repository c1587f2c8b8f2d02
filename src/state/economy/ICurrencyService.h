#pragma once

#include "framework/models/Subscribable.h"

namespace game {

/** What the player earns with achievements and pays for items. Lies in the database. */
class ICurrencyService {
  public:
    virtual ~ICurrencyService() = default;
    virtual SubscribableValue<int>& Currency() = 0;
    /** Load reads the currency from the database, Save writes it there. */
    virtual void Load() = 0;
    virtual void Save() = 0;
    /** May go below zero. A gain raises "GainCurrency" with the amount. */
    virtual void Adjust(int amount) = 0;
    virtual void Set(int amount) = 0;
};

}  // namespace game
