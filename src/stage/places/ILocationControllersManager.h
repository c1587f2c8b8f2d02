#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "stage/Location.h"

namespace game {

/** The picture of a place, behind everything. */
class ILocationController {
  public:
    virtual ~ILocationController() = default;
    virtual const std::shared_ptr<const game::Location>& Location() const = 0;
    /** The picture's place in the world. */
    virtual Rect Bounds() const = 0;
    /** Scales the picture so that it covers this much of the world. */
    virtual void Stretch(Vec2 size) = 0;

    virtual float Alpha() const = 0;
    /** A later fade never jumps back behind what is seen. Cancelling ends the wait, not the fade. */
    virtual Task<> Fade(float startValue, float endValue, float time, CancellationToken cancellationToken) = 0;
    /** Sets the transparency at once, for a restored game. The next fade begins there. */
    virtual void SetAlpha(float alpha) = 0;
};

/** Shows one place of the story at a time. */
class ILocationControllersManager {
  public:
    virtual ~ILocationControllersManager() = default;

    Event<const std::shared_ptr<const Location>&> OnLocationControllerChanged;

    /** None before the first place. */
    virtual Ref<ILocationController> CurrentLocationController() const = 0;
    /**
     * Nothing happens when it is shown already, when it is cancelled, or when its picture cannot be had. The new
     * picture is as transparent as the old one was.
     */
    virtual Task<> SetLocationController(std::string locationTRN, CancellationToken cancellationToken) = 0;
    /** None, with an error in the log, unless it is shown. */
    virtual Ref<ILocationController> GetLocationController(const std::string& locationTRN) const = 0;
};

}  // namespace game
