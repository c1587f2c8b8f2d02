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
        /** The same after a program has worked on it; none for the picture as it is. */
        std::shared_ptr<const engine::Texture> Processed;
    };
    /** By PictureOf(). */
    using Pictures = std::map<std::string, Picture>;
    /** Tells a part's picture apart, with the program that works on it. */
    static std::string PictureOf(const WornPart& part);

    /** Whether the part's picture is needed for the next Draft. */
    bool Lacks(const WornPart& part) const;

    /** The next texture, still empty, and a skin for each look that will show it. */
    struct Draft;
    /**
     * Other threads do it, and what is seen stays as it is. All will be drawn with the material. A part whose picture
     * is missing is left out.
     */
    Task<std::shared_ptr<Draft>> Prepare(std::vector<SkeletonLook> looks, Pictures pictures,
                                         Ref<Material> material) const;
    /**
     * Draws as much of it as a frame has time for, and answers whether that was the last of it. `paint` gives the
     * pictures their colours, `light` makes the light on an outline. The old one has to be the same as when this was
     * prepared. When it is on screen, somebody waits for the new one.
     */
    static bool Paint(Draft& draft, const Ref<Material>& paint, const Ref<Material>& light, bool isSeen);
    /** Lets it take the place of the old one. */
    std::vector<std::shared_ptr<skeleton::Skin>> Finish(Draft& draft, const Ref<Material>& material);
    /** Gives the texture free. What was built shows nothing any more. */
    void Clear();

  private:
    struct Cut {
        std::string Picture;
        WornPart Part;
        CutOut Content;
        /** On the sheet. */
        PixelBox Place;
    };
    struct Arrangement;
    /** What is known of the part's shape on its picture, whatever its colours were. */
    const Cut* Find(const WornPart& part) const;

    std::unique_ptr<Texture> texture_;
    std::vector<Cut> cuts_;
};

}  // namespace game
