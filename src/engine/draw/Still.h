#pragma once

#include <chrono>
#include <functional>
#include <memory>

#include "engine/draw/DrawPlan.h"
#include "engine/draw/Texture.h"

namespace engine {

/**
 * Something costly that moves in itself all the time. Where the processor draws, a window shows the last finished
 * picture of it, which is moved along, while the next one is painted piece by piece, in the time that is left; so all
 * else stays smooth. What there is no picture of yet gets a coarse one at once. Everywhere else it is simply drawn.
 */
class Still {
  public:
    using Content = std::function<void(DrawList&, const View&)>;
    /** `place` says where the whole thing stands. */
    Still(std::function<Affine()> place, Content draw);
    ~Still();
    Still(const Still&) = delete;

    void Draw(DrawList& list, const View& view);

    /**
     * Inside the engine: goes on with the pictures of what was seen last, in turn, for about so long. After a long
     * frame that can wait for the next one, now and then.
     */
    static void Paint(double seconds, bool isLong);
    /** Finished pictures since the start, for benchmarks. */
    static int64_t Count() { return count_; }

  private:
    struct Painting {
        std::unique_ptr<Texture> Sheet;
        /** In pixels of the screen: what was painted, and all that there is, also beyond the screen's edges. */
        PixelArea Area, All;
        /** From the screen's pixels to the axes of `place`. */
        Affine FromPixels;
        uint64_t Signature = 0;
    };
    /** Takes the content as it is now, for a painting so many times smaller. False when the last one shows the same. */
    bool Begin(int coarseness);
    /** Paints for about so long. Answers whether the painting is finished and can be shown. */
    bool Continue(double seconds);
    void Show();
    bool IsCovered(const Affine& moved, const View& view) const;

    const std::function<Affine()> place_;
    const Content draw_;
    Painting shown_, next_;
    DrawList content_;
    /** Draws the content onto the next sheet. `sources_` tells the textures in it. */
    std::unique_ptr<DrawPlan> plan_;
    uint64_t sources_ = 0;
    View view_;
    Vec2 middle_;
    int rowsLeft_ = 0;
    bool isReady_ = false;
    double secondsForPixel_ = 0;
    std::chrono::steady_clock::time_point begun_;
    float speed_ = 0;
    int64_t lastSeen_ = -1;
    static inline int64_t count_ = 0;
};

}  // namespace engine
