#pragma once

#include <optional>
#include <vector>

#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLines.h"

namespace engine {

/** Turns placed lines into quads, and keeps them until the text, the scale or the atlas changes. */
class TextPainter {
  public:
    struct Source {
        const ShapedText& Text;
        const ShapedText& Ellipsis;
        const TextLines& Lines;
        const TextStyle& Style;
    };

    /** What was painted holds no more. */
    void Reset() { generation_ = 0; }

    const std::vector<TextQuad>& Paint(const Source& source, GlyphAtlas& atlas, float scale, int limit,
                                       std::optional<double> time);
    int Version() const { return version_; }

  private:
    class Builder;

    /** The atlas's generation for which this was painted; 0 when it has to be painted anew. */
    int generation_ = 0;
    float scale_ = 0;
    int limit_ = 0;
    std::optional<double> time_;
    int version_ = 0;

    std::vector<TextQuad> shadows_, outlines_, letters_, shown_;
    std::vector<int> pages_;
};

}  // namespace engine
