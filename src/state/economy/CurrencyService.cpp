/*
 * Holds the currency as a number in memory, loads it at the start and whenever the database's
 * state is replaced, and saves it after a change. Gains are reported to the action router, losses
 * are not.
 */
#include "state/economy/CurrencyService.h"

#include <algorithm>
#include <limits>

namespace game {

CurrencyServiceDB::CurrencyServiceDB(std::shared_ptr<IDbService> dbService, std::shared_ptr<IActionRouter> actionRouter)
    : dbService_(std::move(dbService)), actionRouter_(std::move(actionRouter)) {
    Load();
    listening_ = dbService_->OnStateReplaced.Subscribe([this] { Load(); });
}

void CurrencyServiceDB::Adjust(int amount) {
    // Added in 64 bits so that the sum cannot overflow, then held within int: 2147483647 plus 1
    // stays 2147483647.
    const int64_t balance = int64_t{currency_} + amount;
    currency_ = static_cast<int>(
        std::clamp<int64_t>(balance, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    if (amount > 0) actionRouter_->Invoke(GAIN_CURRENCY_EVENT, amount);
    Save();
}

void CurrencyServiceDB::Set(int amount) {
    const int before = currency_;
    if (amount == before) return;
    currency_ = amount;
    // Reports the difference: from 30 to 50 it is 20, from 30 to 10 there is no event.
    if (amount > before) actionRouter_->Invoke(GAIN_CURRENCY_EVENT, amount - before);
    Save();
}

class CurrencyServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        // The database and the action router have to be registered before this.
        Locator::Register<ICurrencyService>(
            std::make_shared<CurrencyServiceDB>(Locator::Get<IDbService>(), Locator::Get<IActionRouter>()));
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<ICurrencyService>();
    }
};
REGISTER_COMPONENT(CurrencyServiceInitializer)

}  // namespace game
