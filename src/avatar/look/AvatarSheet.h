#pragma once

#include <map>

#include "avatar/look/PaintStrip.h"
#include "avatar/look/SkeletonLook.h"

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

    /** Whether the part's picture is needed for the next Build. */
    bool Lacks(const WornPart& part) const;

    /**
     * Makes a new texture in place of the old one, and a skin for each look, all drawn with the material. `paint` gives
     * the pictures their colours. A part whose picture is missing is left out.
     */
    std::vector<std::shared_ptr<skeleton::Skin>> Build(std::span<const SkeletonLook> looks, const Pictures& pictures,
                                                       const Ref<Material>& paint, const Ref<Material>& material);
    /** Gives the texture free. What was built shows nothing any more. */
    void Clear();

  private:
    struct Cut;
    /** What is known of the part's shape on its picture, whatever its colours were. */
    const Cut* Find(const WornPart& part) const;
    /** None when there is no picture. */
    std::shared_ptr<Cut> Make(const WornPart& part, const skeleton::SkeletonData& data, const Pictures& pictures) const;
    /** All of them on a new texture. */
    std::unique_ptr<Texture> Draw(std::span<const std::shared_ptr<Cut>> cuts, const Ref<Material>& paint) const;

    std::unique_ptr<Texture> texture_;
    std::vector<std::shared_ptr<Cut>> cuts_;
};

}  // namespace game
