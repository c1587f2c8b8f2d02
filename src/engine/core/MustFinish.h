#pragma once

namespace engine {

/**
 * While one exists, the engine's end and its way to the background wait for it, some seconds at most: for what must not
 * be lost half-way, such as saving. A coroutine that holds one must not wait for frames or game time, for there are
 * none any more by then. Main thread only.
 */
class MustFinish {
  public:
    MustFinish() { ++count_; }
    MustFinish(const MustFinish&) { ++count_; }
    MustFinish& operator=(const MustFinish&) = default;
    ~MustFinish() { --count_; }
    static bool IsAny() { return count_ > 0; }

  private:
    static inline int count_ = 0;
};

}  // namespace engine
