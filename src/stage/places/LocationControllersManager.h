/*
 * Declares the service that holds the current place and its sound, and the scene component that
 * creates it from a template and a parent object. The component's Init registers the service and
 * Shutdown removes it, so places can be changed only in between.
 */
#pragma once

#include "engine/sound/AudioSource.h"
#include "framework/services/Modules.h"
#include "stage/places/LocationController.h"

namespace game {

// Must be owned by a shared_ptr, as PlaySound takes a weak reference to it.
class LocationControllersManager : public ILocationControllersManager,
                                   public std::enable_shared_from_this<LocationControllersManager> {
  public:
    LocationControllersManager(Ref<Template> controllerTemplate, Ref<SceneObject> container)
        : template_(std::move(controllerTemplate)), container_(std::move(container)) {}

    Ref<ILocationController> CurrentLocationController() const override { return current_; }
    Task<> SetLocationController(std::string locationTRN, CancellationToken cancellationToken) override;
    Ref<ILocationController> GetLocationController(const std::string& locationTRN) const override;

  private:
    Task<> ShowLater(Ref<LocationController> place);
    /** Goes on without a break when the next place has the same sound. */
    Task<> PlaySound(std::string soundTRN);

    const Ref<Template> template_;
    const Ref<SceneObject> container_;
    // Empty before the first place. A place that fades out is no longer held here and destroys
    // itself.
    Ref<LocationController> current_;
    // The sound asked for last; it runs ahead of sound_ while the file loads.
    std::string soundTRN_;
    Ref<AudioSource> sound_;
};

class LocationControllersManagerInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    /** The parent of all backgrounds. */
    Ref<SceneObject> container;
    Ref<Template> locationControllerTemplate;

    void Init() override;
    void Shutdown() override;
};
BOOST_DESCRIBE_STRUCT(LocationControllersManagerInitializer, (Component), (container, locationControllerTemplate))

}  // namespace game
