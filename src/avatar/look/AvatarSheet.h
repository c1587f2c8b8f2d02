#pragma once

#include <map>

#include "avatar/look/CutOut.h"
#include "avatar/look/PaintStrip.h"
#include "avatar/look/SkeletonLook.h"
#include "engine/core/Task.h"

namespace game {

/**
 * The pictures of all that an avatar wears, painted, on one texture: so it is drawn in a few calls, and what nobody
 * would see of the pictures takes no memory. They are copied: where they came from may be gone afterwards.
 */
class AvatarSheet {
  public:
    struct Picture {
        Ref<const engine::Texture> Texture;
        /** The picture after a program has worked on it; none when there is no program. */
        std::shared_ptr<const engine::Texture> Processed;
    };
    /** Pictures by the names that PictureOf() gives. */
    using Pictures = std::map<std::string, Picture>;
    /** A name for the part's picture together with the program that works on it. */
    static std::string PictureOf(const WornPart& part);

    /** Whether the part's picture is needed for the next Draft. */
    bool Lacks(const WornPart& part) const;

    /** The next texture, still empty, and a skin for each look that will show it. */
    struct Draft;
    /**
     * Cuts and arranges the pictures on other threads, while what is seen stays as it is. All will be drawn with the
     * material. A part whose picture is missing is left out.
     */
    Task<std::shared_ptr<Draft>> Prepare(std::vector<SkeletonLook> looks, Pictures pictures,
                                         Ref<Material> material) const;
    /**
     * Draws as much of the draft as a frame has time for, and answers whether it is done. `paint` gives the pictures
     * their colours, `light` makes the light on an outline. The sheet must not have changed since Prepare. With
     * `isSeen`, more time is taken, because somebody waits for the new look.
     */
    static bool Paint(Draft& draft, const Ref<Material>& paint, const Ref<Material>& light, bool isSeen);
    /** Puts the draft in the place of the old texture, and gives the skins that show it. */
    std::vector<std::shared_ptr<skeleton::Skin>> Finish(Draft& draft, const Ref<Material>& material);
    /** Whether the GPU has lost the sheet before it was kept: see Texture::IsForgotten. */
    bool IsForgotten() const { return texture_ && texture_->IsForgotten(); }
    /** Gives the texture free. Skins that were made for it show nothing from then on. */
    void Clear();

  private:
    struct Cut {
        std::string Picture;
        WornPart Part;
        CutOut Content;
        /** Its place on the sheet. */
        PixelBox Place;
    };
    struct Arrangement;
    /** The cut of the part's shape and picture, whatever its colours were. */
    const Cut* Find(const WornPart& part) const;

    std::unique_ptr<Texture> texture_;
    std::vector<Cut> cuts_;
};

}  // namespace game
