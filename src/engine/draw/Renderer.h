#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/draw/DrawList.h"
#include "engine/draw/PictureMemory.h"
#include "engine/draw/Texture.h"
#include "engine/draw/View.h"

namespace engine {

class DrawPlan;
struct PixelArea;

/** Turns lists into pictures. Belongs to the Display. */
class Renderer {
  public:
    Renderer();
    ~Renderer();

    /** While it lives, drawing goes into a texture; then back to where it went before. */
    class Into {
      public:
        explicit Into(Texture& texture);
        ~Into();
        Into(const Into&) = delete;

      private:
        Texture* const previous_;
    };

    void Clear(const Color& color);
    void Draw(const DrawList& list, const View& view);
    /** Inside the engine: draws a part of the plan in place of what is there. */
    void Redraw(const DrawPlan& plan, const PixelArea& part);
    /** What the running cameras see, and what lies over it. */
    void DrawScreen();
    /**
     * DrawScreen for a window, on black, but only where the picture differs from what this drew before. `age` says how
     * many such pictures ago what is in the buffer now was drawn; 0 when that is not known, and everything is drawn.
     * Answers whether there is anything new to show: always after `everything`.
     */
    bool DrawChanges(int age, bool everything);
    /** Where the last call of DrawChanges that drew anything has changed the picture. */
    std::span<const PixelArea> Changes() const;
    /**
     * Where the processor draws: copies an area of the target into a picture of the same size, its top row first, four
     * bytes a pixel with blue in front.
     */
    void CopyTarget(const PixelArea& area, int bytesInRow, void* pixels) const;
    /** Whether this is a picture for a window, so that another one follows soon. */
    bool IsForWindow() const { return recording_ != nullptr; }
    /** Whether this is a picture for a window that there may be too little time to paint whole. */
    bool SavesTime() const { return savesTime_ && IsForWindow(); }
    /** Where the processor draws: the window's last picture left little time for anything else. */
    bool IsBusy() const { return isBusy_; }

    /** What the material makes of a texture, as a new texture of the same size. */
    std::unique_ptr<Texture> Process(const Texture& source, const Material& material, TextureOptions options = {});

    /** Since the start, for benchmarks. */
    struct Counts {
        int64_t DrawCalls = 0;
        /** Buffers that were made or had to grow. */
        int64_t NewBuffers = 0;
        /** Vertices that went to the GPU. */
        int64_t NewVertices = 0;
    };
    const Counts& GetCounts() const { return counts_; }

  private:
    class Pass;
    struct Recording;
    struct Shown;
    struct Layers;
    void BindTarget() const;
    void Clear(const Color& color, const PixelArea& area);
    /** Draws the commands from `first` to before `end`. */
    void Draw(const DrawPlan& plan, const PixelArea& area, size_t first = 0, size_t end = SIZE_MAX);
    void Draw(const Recording& recording, const PixelArea& area, size_t first, size_t end);
    /** Keeps the layers that have not changed, and goes on painting the next one. */
    void PaintLayers(const Recording& next, const PictureVector<PixelArea>& areas);
    void DrawLayered(const Recording& next, const PixelArea& area);
    /** Draws the masks that are marked, and those around them. */
    void DrawMasks(const DrawPlan& plan, PictureVector<bool>& which);
    bool DrawDifference(int age, bool everything);

    Texture* target_ = nullptr;
    std::unique_ptr<Texture> white_;
    /** For masks of even and odd depth: those that lie in others are drawn through the other sheet. */
    std::unique_ptr<Texture> maskSheets_[2];
    DrawList cover_, screen_;
    Counts counts_;
    /** What DrawScreen draws for a window; null at other times. */
    std::unique_ptr<Recording> recording_;
    std::unique_ptr<Shown> shown_;
    std::unique_ptr<Layers> layers_;
    bool savesTime_ = false, lastWasEasy_ = false, isBusy_ = false;
};

}  // namespace engine
