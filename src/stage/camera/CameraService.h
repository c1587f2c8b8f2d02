/*
 * Declares the stage camera's service, which keeps the camera itself, the limits of its zoom and
 * the bounds of the place next to the state of its latest movements. SetScreenSize has to bring
 * the bounds before a clamped movement can be held within them. Zoom and pan are recorded apart,
 * each with its end, because GetFinalView must tell where the camera comes to rest and not where
 * it is on the way.
 */
#pragma once

#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "stage/camera/ICameraService.h"

namespace game {

// Must be owned by a shared_ptr, as with the initializer's make_shared: shared_from_this throws on
// an object that none owns.
class CameraService : public ICameraService, public std::enable_shared_from_this<CameraService> {
  public:
    CameraService(Ref<Camera> camera, float defaultNormalizedZoomValue, float minCameraSize, float maxCameraSize);

    void SetBackgroundColor(Color color) override;
    Color GetBackgroundColor() const override;
    // Called again whenever the place or the screen changes. With a widest size of 20 the stage is
    // 40 high and at least 40 * 4 / 3 = 53.3 wide, laid around the middle of the place.
    void SetScreenSize(float width, float height, float minX, float maxX, float minY, float maxY) override;
    void SetCameraSize(float size) override;
    void SetPosition(float x, float y) override;
    float GetCurrentZoom() const override;
    Vec2 GetCurrentPosition() const override;
    CameraView GetFinalView() const override;
    CameraAim GetAim() const override;
    void SetAim(const CameraAim& aim) override;

    Task<CameraView> ZoomToNormalizedValue(float normalizedValue, float duration, Ease ease,
                                           CancellationToken cancellationToken, bool clampPosition) override;
    Task<CameraView> ZoomToValue(float targetValue, float duration, Ease ease, CancellationToken cancellationToken,
                                 bool clampPosition) override;
    Task<Vec2> PanToPosition(Vec2 position, float duration, Ease ease, CancellationToken cancellationToken,
                             bool clampPosition) override;
    Task<Vec2> PanToNormalizedPosition(Vec2 normalizedPosition, float duration, Ease ease,
                                       CancellationToken cancellationToken, bool clampPosition) override;
    void ResetToPreviousZoom() override;

    float GetZoomValueOfNormalizedValue(float normalizedValue) const override;
    float GetNormalizedXPosition(float x) const override;
    float GetNormalizedYPosition(float y) const override;
    float GetXPositionFromNormalizedValue(float normalizedX) const override;
    float GetYPositionFromNormalizedValue(float normalizedY) const override;
    Vec2 GetPositionFromNormalizedPosition(Vec2 normalizedPosition) const override;
    float GetXPositionFromViewport(float viewportXPosition) const override;
    float GetYPositionFromViewport(float viewportYPosition) const override;
    Vec2 GetPositionFromViewport(Vec2 viewportPosition) const override;

  private:
    /** The position nearest to this one where a view of this size stays within the bounds. */
    Vec2 Clamped(Vec2 position, float size) const;
    void Place(Vec2 position, bool clamped);

    const Ref<Camera> camera_;
    // The sizes are half heights: the initializer's 7 and 20 let the view be 14 to 40 units high.
    const float defaultNormalizedZoomValue_, minCameraSize_, maxCameraSize_;
    Rect screen_;
    /** Where the camera was when it last saw all of the place. */
    Vec2 lastCameraPositionNoZoom_;
    /** Where the camera was sent last, also when the bounds kept it from there. */
    std::optional<float> wantedX_;
    // ResetToPreviousZoom takes no arguments, so what it needs for its movement has to be
    // remembered.
    struct PreviousZoom {
        float Amount, Duration;
        // Qualified because a member called Ease may not change what the plain name Ease means
        // within the struct.
        engine::Ease Ease;
    };
    std::optional<PreviousZoom> previous_;
    /** The latest movements, and where they end. */
    struct Movement {
        Tween Motion;
        CameraView End;
        bool IsClamped = false;
    } zoom_, pan_;
};

}  // namespace game
