#pragma once

#include "avatar/look/Packing.h"
#include "avatar/look/SkeletonLook.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

namespace game {

/**
 * The lamp's light on the outline of somebody at rest, as pixels of their sheet: it goes along with every movement,
 * lies on no seam between two parts, and costs nothing later on.
 */
class EdgeLight {
  public:
    EdgeLight() = default;
    /**
     * On any thread. The skins are those of body and head, and show the sheet. Only what lies in one of the sheet's
     * `places` will be lit.
     */
    EdgeLight(std::span<const SkeletonLook> looks, std::span<const std::shared_ptr<skeleton::Skin>> skins,
              std::span<const PixelBox> places, Vec2 sheetSize);

    /** Draws a part of the light, and answers whether it is done. What it draws comes off the frame's `pixelsLeft`. */
    bool Paint(Texture& sheet, const Ref<Material>& material, int64_t& pixelsLeft);

  private:
    struct Corner {
        /** Places on a picture of the person, and on the sheet: from 0 to 1, y runs down. */
        Vec2 OnPerson, OnSheet;
    };
    void Outline(const Texture& sheet, const Ref<Material>& material);

    std::vector<Corner> corners_;
    std::vector<uint32_t> triangles_, lit_;
    std::unique_ptr<Texture> light_;
    size_t done_ = 0;
};

}  // namespace game
