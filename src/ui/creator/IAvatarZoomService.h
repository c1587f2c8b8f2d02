#pragma once

#include <string>

#include "engine/core/Event.h"
#include "framework/Game.h"

namespace game {

/** What the creator's camera sees of the avatar. */
class IAvatarZoomService {
  public:
    virtual ~IAvatarZoomService() = default;

    /** The camera begins to zoom. */
    Event<> OnZoomChanged;

    /** From 0, the widest view that the level has, to 1, the closest. */
    virtual float CurrentZoomLevelIndexPercentage() const = 0;
    /** Goes there, unless it is the present level: that one keeps what the player zoomed. */
    virtual void SetZoomLevel(const std::string& zoomLevelId) = 0;
    /** Goes to that level, and stays there whatever is set meanwhile, also when the screen is turned. */
    virtual void StepBack(const std::string& zoomLevelId) = 0;
    /** Goes to where the camera would be without that step back. */
    virtual void ComeCloser(const std::string& zoomLevelId) = 0;
    virtual bool IsFar() const = 0;
    virtual void ZoomInToCurrentLevel() = 0;
    virtual void ZoomOutToCurrentLevel() = 0;
    virtual bool CanApplyZoomInToCurrentLevel() const = 0;
    virtual bool CanApplyZoomOutToCurrentLevel() const = 0;
};

}  // namespace game
