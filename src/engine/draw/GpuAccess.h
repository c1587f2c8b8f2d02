#pragma once

#include <mutex>

namespace engine {

/**
 * While it lives, its thread of the pool can talk to the GPU: to make, fill and read textures while the game goes on.
 * One thread at a time has it, the others wait; when it goes, all that was asked for is done. It shares the textures of
 * the main thread, but no framebuffers and nothing that is drawn with.
 */
class GpuAccess {
  public:
    GpuAccess();
    ~GpuAccess();
    GpuAccess(const GpuAccess&) = delete;

    /** Whether a second thread can talk to the GPU. Where it cannot, the main thread has to do this work. */
    static bool IsPossible();

    /** The Display's side, on the main thread. */
    static void Open();
    static void Close();
    /** Waits until no thread has access. Others get it only after the result was destroyed. */
    [[nodiscard]] static std::unique_lock<std::mutex> Pause();
};

}  // namespace engine
