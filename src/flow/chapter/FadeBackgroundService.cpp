#include "framework/services/ServiceModule.h"
#include "stage/camera/ICameraService.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/flow/IFadeBackgroundService.h"

namespace game {

class FadeBackgroundService : public IFadeBackgroundService {
  public:
    Task<> FadeBackgroundToColor(float startValue, float endValue, float time, Color cameraColor,
                                 CancellationToken token) override {
        Locator::Get<ICameraService>()->SetBackgroundColor(cameraColor);
        const auto place = Locator::Get<ILocationControllersManager>()->CurrentLocationController();
        return place ? place->Fade(startValue, endValue, time, token) : Task<>();
    }
};

using FadeServiceInitializer = ServiceModule<IFadeBackgroundService, FadeBackgroundService>;
REGISTER_COMPONENT(FadeServiceInitializer)

}  // namespace game
