#pragma once

#include "engine/draw/Camera.h"
#include "framework/services/Modules.h"
#include "stage/camera/ICameraService.h"

namespace game {

class ILocationControllersManager;

/** Lets every place cover the widest view, however the screen is shaped, and the camera stay within it. */
class CameraScreenSizeSetterByLocation {
  public:
    CameraScreenSizeSetterByLocation(std::shared_ptr<ILocationControllersManager> locations,
                                     std::shared_ptr<ICameraService> cameraService, Ref<Camera> camera);

  private:
    void SetScreenSize() const;

    const std::shared_ptr<ILocationControllersManager> locations_;
    const std::shared_ptr<ICameraService> cameraService_;
    const Ref<Camera> camera_;
    /** Half the height of the widest view. */
    const float size_;
    Connections connections_;
};

/** Shows the saved place, or the story's default one, in the widest view. */
class CameraServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken cancellationToken) override;
    void Shutdown() override;

  private:
    std::unique_ptr<CameraScreenSizeSetterByLocation> sizeSetter_;
};
BOOST_DESCRIBE_STRUCT(CameraServiceInitializer, (Component), ())

}  // namespace game
