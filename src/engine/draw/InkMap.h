#pragma once

#include <vector>

#include "engine/core/Geometry.h"
#include "engine/draw/Picture.h"

namespace engine {

/**
 * Where a picture shows something, and where it hides all that lies behind it. Known for squares of a few pixels, so
 * both err on the safe side. Rectangles are in the pixels in which the picture was drawn, y down.
 */
class InkMap {
  public:
    explicit InkMap(const Picture& picture) : InkMap(picture, Vec2(picture.Width(), picture.Height())) {}
    /** `drawn` is the size of the whole picture, of which this one may be a smaller copy. */
    InkMap(const Picture& picture, Vec2 drawn);

    /** The smallest rectangle within `part` outside of which nothing is to be seen; an empty one when all is empty. */
    Rect SeenIn(const Rect& part) const;
    /** Whether `part`, and a little around it, hides all that lies behind. */
    bool IsSolidIn(const Rect& part) const;

  private:
    /** Pixels of the copy for one that was drawn. */
    Vec2 scale_;
    int columns_, rows_;
    std::vector<bool> squares_, solid_;
};

}  // namespace engine
