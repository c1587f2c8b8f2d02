#pragma once

#include "framework/services/ActionRouter.h"
#include "state/database/IDbService.h"
#include "state/economy/ICurrencyService.h"

namespace game {

class CurrencyServiceDB : public ICurrencyService {
  public:
    static constexpr auto CURRENCY_KEY = "currency", GAIN_CURRENCY_EVENT = "GainCurrency";

    CurrencyServiceDB(std::shared_ptr<IDbService> dbService, std::shared_ptr<IActionRouter> actionRouter);
    SubscribableValue<int>& Currency() override { return currency_; }
    void Load() override { currency_ = dbService_->Load<int>(CURRENCY_KEY); }
    void Save() override { dbService_->Save(CURRENCY_KEY, std::to_string(currency_)); }
    void Adjust(int amount) override;
    void Set(int amount) override;

  private:
    const std::shared_ptr<IDbService> dbService_;
    const std::shared_ptr<IActionRouter> actionRouter_;
    SubscribableValue<int> currency_;
    Connection listening_;
};

}  // namespace game
