#pragma once

#include "avatar/look/Packing.h"
#include "engine/draw/Texture.h"
#include "framework/Game.h"
#include "skeleton/SkeletonData.h"

namespace game {

/** A shape without the triangles on which its picture shows nothing, and the rectangle of the picture that is left. */
struct CutOut {
    /** The shape, with its places on the picture in pixels. */
    std::shared_ptr<const skeleton::Attachment> Shape;
    /** The rectangle, in the picture's pixels. Empty when nothing is seen. */
    PixelBox Seen;
    /** The picture's ink; none when that is not known. */
    std::shared_ptr<const InkMap> Ink;

    /** `size` and `ink` are the picture's. */
    static CutOut Of(const skeleton::SkeletonData& data, const skeleton::Attachment& shape, Vec2 size,
                     std::shared_ptr<const InkMap> ink);

    /** A copy with only those triangles of the mesh for which `isKept` says so. */
    CutOut With(const std::vector<bool>& isKept) const;

    /**
     * The shape on a sheet where the rectangle was copied to `place`. The slot's colour names a paint, which is in the
     * picture by now, and is no tint.
     */
    std::shared_ptr<const skeleton::Attachment> At(const PixelBox& place,
                                                   const std::shared_ptr<const skeleton::AtlasRegion>& sheet,
                                                   int paintRow) const;
};

}  // namespace game
