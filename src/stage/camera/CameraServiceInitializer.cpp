#include "stage/camera/CameraServiceInitializer.h"

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "engine/core/Screen.h"
#include "engine/core/Until.h"
#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "stage/Location.h"
#include "stage/camera/CameraService.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/models/GameStateModel.h"

namespace game {
namespace {
constexpr float MIN_CAMERA_SIZE = 7, MAX_CAMERA_SIZE = 20;
/** Width of the places' pictures by their height. */
constexpr float PICTURE_ASPECT = 4.0f / 3;
}  // namespace

REGISTER_COMPONENT(CameraServiceInitializer)

CameraScreenSizeSetterByLocation::CameraScreenSizeSetterByLocation(
    std::shared_ptr<ILocationControllersManager> locations, std::shared_ptr<ICameraService> cameraService,
    Ref<Camera> camera)
    : locations_(std::move(locations)),
      cameraService_(std::move(cameraService)),
      camera_(std::move(camera)),
      size_(camera_->Size) {
    connections_ += locations_->OnLocationControllerChanged.Subscribe([this](const auto&) { SetScreenSize(); });
    connections_ += Screen::Changed().Subscribe([this] { SetScreenSize(); });
}

/**
 * The widest view shows all of the stage's height, so that heads stay where they belong whatever moves the camera, and
 * on most screens that lie all of its width. The place's picture covers it, and may reach beyond.
 */
void CameraScreenSizeSetterByLocation::SetScreenSize() const {
    const auto place = locations_->CurrentLocationController();
    if (!place || !camera_) return;
    const float seen = 2 * size_;
    const Vec2 stage{seen * std::max(camera_->Aspect(), PICTURE_ASPECT), seen};
    place->Stretch(stage);
    const Vec2 low = place->Bounds().Center() - stage / 2, high = low + stage;
    cameraService_->SetScreenSize(stage.X, stage.Y, low.X, high.X, low.Y, high.Y);
}

Task<> CameraServiceInitializer::Init(CancellationToken cancellationToken) {
    LogLifeCycle(*this, "Init");
    const auto locations = Locator::Get<ILocationControllersManager>();
    const Ref<Camera> camera = Camera::Main();
    camera->Size = MAX_CAMERA_SIZE;
    const auto service = std::make_shared<CameraService>(camera, 0, MIN_CAMERA_SIZE, MAX_CAMERA_SIZE);
    sizeSetter_ = std::make_unique<CameraScreenSizeSetterByLocation>(locations, service, camera);

    // A saved game goes on where it was.
    const std::string saved = Model<GameStateModel>().CurrentLocationTRN;
    const bool isKnown = !saved.empty() && Locator::Get<IDataManager>()->ContainsTRN<Location>(saved);
    const std::string place = isKnown ? saved : Locator::Get<InteractiveFictionConfig>()->DefaultLocationTRN;
    co_await Until(locations->SetLocationController(place, cancellationToken), cancellationToken);
    co_await Until(service->ZoomToNormalizedValue(0, 0, Ease::OutQuad, cancellationToken, true), cancellationToken);
    co_await Until(service->PanToNormalizedPosition({0.5f, 0.6f}, 0, Ease::OutQuad, cancellationToken, true),
                   cancellationToken);
    // Nobody calls Shutdown for a stage that was left before its place could be seen.
    Locator::Register<ICameraService>(service);
}

void CameraServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    sizeSetter_ = nullptr;
    Locator::Unregister<ICameraService>();
}

}  // namespace game
