#pragma once

#include "engine/core/Color.h"
#include "engine/core/Geometry.h"
#include "engine/core/Task.h"
#include "engine/motion/Ease.h"
#include "framework/Game.h"

namespace game {

/** Half the height of what the camera sees, and its middle. */
struct CameraView {
    float Size = 0;
    Vec2 Position;
};

/** Where the camera was sent, and the form of the screen then. The bounds may have kept the camera from there. */
struct CameraAim {
    float X = 0, Aspect = 0;
};
BOOST_DESCRIBE_STRUCT(CameraAim, (), (X, Aspect))

/**
 * The stage's camera. It can be kept inside the bounds of the place ("clamp"). Normalized positions are parts of the
 * place from its lower left corner, viewport positions parts of the screen. A normalized zoom goes from 0, the widest
 * view, to 1. Cancelling ends the wait, not the movement.
 */
class ICameraService {
  public:
    virtual ~ICameraService() = default;

    /** The colour that shines through a faded place. */
    virtual void SetBackgroundColor(Color color) = 0;
    virtual Color GetBackgroundColor() const = 0;
    /** The bounds. */
    virtual void SetScreenSize(float width, float height, float minX, float maxX, float minY, float maxY) = 0;
    /** These two act at once and ask for no bounds. */
    virtual void SetCameraSize(float size) = 0;
    virtual void SetPosition(float x, float y) = 0;
    virtual float GetCurrentZoom() const = 0;
    virtual Vec2 GetCurrentPosition() const = 0;
    /** What the camera sees when its movements have ended: this is what to save. */
    virtual CameraView GetFinalView() const = 0;
    /**
     * To be saved with GetFinalView: on a screen of another form, SetAim turns the camera to the same point of the
     * place.
     */
    virtual CameraAim GetAim() const = 0;
    virtual void SetAim(const CameraAim& aim) = 0;

    virtual Task<CameraView> ZoomToNormalizedValue(float normalizedValue, float duration, Ease ease,
                                                   CancellationToken cancellationToken, bool clampPosition) = 0;
    virtual Task<CameraView> ZoomToValue(float targetValue, float duration, Ease ease,
                                         CancellationToken cancellationToken, bool clampPosition) = 0;
    /** The result is where the camera was before. */
    virtual Task<Vec2> PanToPosition(Vec2 position, float duration, Ease ease, CancellationToken cancellationToken,
                                     bool clampPosition) = 0;
    virtual Task<Vec2> PanToNormalizedPosition(Vec2 normalizedPosition, float duration, Ease ease,
                                               CancellationToken cancellationToken, bool clampPosition) = 0;
    /** To what it was before the last zoom, which may have been a reset. */
    virtual void ResetToPreviousZoom() = 0;

    virtual float GetZoomValueOfNormalizedValue(float normalizedValue) const = 0;
    virtual float GetNormalizedXPosition(float x) const = 0;
    virtual float GetNormalizedYPosition(float y) const = 0;
    virtual float GetXPositionFromNormalizedValue(float normalizedX) const = 0;
    virtual float GetYPositionFromNormalizedValue(float normalizedY) const = 0;
    virtual Vec2 GetPositionFromNormalizedPosition(Vec2 normalizedPosition) const = 0;
    virtual float GetXPositionFromViewport(float viewportXPosition) const = 0;
    virtual float GetYPositionFromViewport(float viewportYPosition) const = 0;
    /** While the camera is close, this is the point in the widest view, not in the present one. */
    virtual Vec2 GetPositionFromViewport(Vec2 viewportPosition) const = 0;
};

}  // namespace game
