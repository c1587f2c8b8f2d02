#include "stage/places/LocationControllersManager.h"

#include "content/data/DataManager.h"
#include "framework/services/ServiceModule.h"
#include "stage/places/SoftPicture.h"

namespace game {

REGISTER_COMPONENT(LocationControllersManagerInitializer)

Task<> LocationControllersManager::SetLocationController(std::string locationTRN, CancellationToken cancellationToken) {
    if (current_ && current_->Location()->TRN == locationTRN) co_return;
    const std::shared_ptr<const Location> location = Locator::Get<IDataManager>()->GetByTRN<Location>(locationTRN);
    if (!location) co_return;
    const auto picture = co_await SoftPicture(location->BackgroundTRN, cancellationToken);
    if (cancellationToken.IsCancelled() || !picture || !container_) co_return;

    const float alpha = current_ ? current_->Alpha() : 1;
    if (current_) current_->Object().Destroy();
    current_ = Instantiate<LocationController>(template_, container_.Get());
    current_->spriteRenderer->Color = Color().WithAlpha(alpha);
    current_->Setup(location, picture);
    OnLocationControllerChanged.Notify(location);
}

Ref<ILocationController> LocationControllersManager::GetLocationController(const std::string& locationTRN) const {
    if (current_ && current_->Location()->TRN == locationTRN) return current_;
    Debug::LogError("There is no location controller registered under the TRN '" + locationTRN + "'",
                    DebugChannels::APP_LIFE_CYCLE);
    return {};
}

void LocationControllersManagerInitializer::Init() {
    LogLifeCycle(*this, "Init");
    Locator::Register<ILocationControllersManager>(
        std::make_shared<LocationControllersManager>(locationControllerTemplate, container));
}

void LocationControllersManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<ILocationControllersManager>();
}

}  // namespace game
