#include "framework/ServiceModule.h"
#include "state/Store.h"

namespace game {

/** The store is there before whatever keeps something in it. */
class StoreInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register(std::make_shared<Store>());
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Get<Store>()->Shutdown();
        Locator::Unregister<Store>();
    }
};

REGISTER_COMPONENT(StoreInitializer)

}  // namespace game
