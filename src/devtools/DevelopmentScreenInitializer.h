#pragma once

#include "engine/core/Geometry.h"
#include "framework/services/Modules.h"

namespace game {

/** Recognises circles that one finger draws without leaving the screen. */
class GestureDetector {
  public:
    /** To be called once a frame. True when a circle is complete that is not the first. */
    bool IsGestureDone();

  private:
    std::vector<Vec2> points_;
    int gestureCount_ = 0;
};

/**
 * Where debug menus are on: K opens and closes the development menu, on phones two circles without lifting the finger.
 */
class DevelopmentScreenInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;
    void OnUpdate() override;

  private:
    bool isOn_ = false;
    GestureDetector gestureDetector_;
    CancellationSource cancellationTokenSource_;
};

}  // namespace game
