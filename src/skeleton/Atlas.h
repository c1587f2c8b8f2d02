#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "skeleton/Geometry.h"

namespace skeleton {

/**
 * Whatever the caller draws a page with. It is kept, compared and handed back with the triangles, never looked into.
 * Nothing is drawn with an empty one.
 */
using Material = std::shared_ptr<void>;

/** What the caller has for one page. The size counts only when the atlas text does not give the page's size. */
struct PageMaterial {
    skeleton::Material Material;
    int Width = 0, Height = 0;
};

struct AtlasPage {
    std::string Name;
    int Width = 0, Height = 0;
    std::string ShrinkFilter = "Nearest", EnlargeFilter = "Nearest";
    bool RepeatX = false, RepeatY = false;
    /** The picture's colours are already multiplied by alpha. */
    bool Premultiplied = false;
    skeleton::Material Material;
};

/** A picture on a page. It may have lost blank edges and been turned when it was packed. Sizes are in pixels. */
struct AtlasRegion {
    std::string Name;
    std::shared_ptr<const AtlasPage> Page;
    /** The packed picture: its top left corner on the page, y down, and its size before it was turned. */
    float X = 0, Y = 0, Width = 0, Height = 0;
    /** The whole picture's size, and the blank columns and rows that were cut off at its left and bottom edge. */
    float WholeWidth = 0, WholeHeight = 0, BlankLeft = 0, BlankBottom = 0;
    /** Quarter turns counter-clockwise. */
    int QuarterTurns = 0;
    /** Tells regions of the same name apart; -1 for none. */
    int Index = -1;

    /** Texture coordinates, v down, of a point of the packed picture: pixels from its top left corner, y down. */
    Point OnPage(Point pixel) const;
    /** Texture coordinates, v down, of a point of the whole picture: from (0, 0) top left to (1, 1) bottom right. */
    Point WholeOnPage(Point uv) const;
};

/** All of a texture as one region, for pictures that come one by one. */
std::shared_ptr<const AtlasRegion> WholeTexture(Material material, int width, int height);

/** The pictures that skeleton files refer to by name. Regions live on with whoever took them from here. */
class Atlas {
  public:
    Atlas() = default;
    /**
     * Page i is drawn with material i; pages beyond the list have none. Throws FileError for a damaged text, `file`
     * being its name.
     */
    Atlas(const std::string& file, std::string_view text, std::span<const PageMaterial> materials);

    /** The first region of that name; none when there is none. */
    std::shared_ptr<const AtlasRegion> Find(std::string_view name) const;

    const std::vector<std::shared_ptr<const AtlasPage>>& Pages() const { return pages_; }
    const std::vector<std::shared_ptr<const AtlasRegion>>& Regions() const { return regions_; }

  private:
    std::vector<std::shared_ptr<const AtlasPage>> pages_;
    std::vector<std::shared_ptr<const AtlasRegion>> regions_;
    std::vector<std::uint32_t> byName_;  // into regions_, by name and then place
};

}  // namespace skeleton
