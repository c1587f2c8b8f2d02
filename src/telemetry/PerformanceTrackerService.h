#pragma once

#include "engine/core/Event.h"
#include "framework/services/TickManager.h"

namespace game {

/** How fast the game runs, and what memory it takes. Megabytes. */
class PerformanceTrackerService : public ITickable {
  public:
    /** Every frame: frames a second, used and free memory. */
    Event<int, int, int> OnUpdated;

    int Fps() const { return fps_; }
    int SystemMemory() const;
    /** Measured once a second. */
    int UsedMemory() const { return usedMemory_; }
    int FreeMemory() const { return SystemMemory() - usedMemory_; }

    void Tick(float deltaTime) override;

  private:
    /** Seconds for a frame, smoothed. */
    double elapsedTime_ = 0;
    int fps_ = 0, usedMemory_ = 0;
    double measuredAt_ = -1;
};

/** Registers the service; in builds with debug menus it also shows the screen PERFORMANCE_TRACKER. */
class PerformanceTrackerServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    std::shared_ptr<PerformanceTrackerService> service_;
};

}  // namespace game
