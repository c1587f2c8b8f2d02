#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/draw/DrawPlan.h"
#include "engine/draw/PictureMemory.h"

namespace engine {

/** Inside the engine: a background or a draw command, and where it is seen. */
struct Piece {
    uint64_t Signature;
    PixelArea Area;
    /** Whether it can be painted onto a transparent sheet first, together with others. */
    bool BlendsNormally = false;
    friend bool operator==(const Piece&, const Piece&) = default;
};

/** Pieces of a picture, from `First` to before `End`, that are painted once onto a sheet of their own. */
struct Layer {
    size_t First, End;
    PixelArea Area;
    friend bool operator==(const Layer&, const Layer&) = default;
};

/**
 * Where the processor draws: finds what stands still below, between and above all that moves. To put a sheet into the
 * picture is cheaper than all that is on it. This only chooses: the Renderer paints.
 */
class LayerChoice {
  public:
    using Pieces = PictureVector<Piece>;

    /**
     * Goes on from one picture to the next, and takes the layers along to where their pieces are now. `isWhole` says
     * that all of the picture is drawn anew.
     */
    void GoOn(const Pieces& before, const Pieces& next, bool isWhole, std::span<Layer* const> layers);
    /** Nothing was new, so nothing is drawn. */
    void Rest() { wholeInARow_ = 0; }
    /** Whether the layer no longer shows what its pieces look like. */
    bool HasChanged(const Layer& layer) const;
    /**
     * The layer to paint next, which may take the place of some that there are. None when none would pay: `drawn` says
     * how many pixels of the picture are drawn anew.
     */
    std::optional<Layer> Choose(const Pieces& pieces, int64_t pixels, int64_t drawn,
                                std::span<const Layer> layers) const;

  private:
    /** For how many pictures each piece has been the same. */
    std::vector<int> ages_;
    /** How many of the last pictures were drawn whole, one right after the other. */
    int wholeInARow_ = 0;
};

}  // namespace engine
