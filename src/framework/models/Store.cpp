#include "framework/models/Store.h"

#include "framework/services/ServiceModule.h"
#include "framework/ui/ModalModel.h"

namespace game {

Store& Store::Current() { return *Locator::Get<Store>(); }

const std::shared_ptr<void>& Store::Find(std::type_index type, std::shared_ptr<void> (*make)()) {
    if (const auto found = models_.find(type); found != models_.end()) return found->second;
    // The model's constructor may ask for other models, which changes `models_`.
    auto made = make();
    return models_[type] = std::move(made);
}

/** Makes the store, and registers the dialogs' model by itself, too, for dialogs know no store. */
class StoreInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        const auto store = std::make_shared<Store>();
        Locator::Register(store);
        Locator::Register(store->Share<ModalModel>());
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<Store>();
        Locator::Unregister<ModalModel>();
    }
};

REGISTER_COMPONENT(StoreInitializer)

}  // namespace game
