#pragma once

#include <array>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "skeleton/Atlas.h"
#include "skeleton/Color.h"
#include "skeleton/Vertices.h"

namespace skeleton {

/** A picture on a rectangle. Corners run from the bottom left one counter-clockwise. */
struct RegionAttachment {
    struct Frame {
        std::shared_ptr<const AtlasRegion> Picture;  // none: nothing is drawn
        std::array<Point, 4> Corners, Uvs;           // in the axes of the slot's bone; on the page, v down
    };

    Point Position, Scale{1, 1};
    float Rotation = 0;
    float Width = 0, Height = 0;  // of the whole picture, in skeleton units
    Color Tint;
    std::vector<Frame> Frames;  // more than one for a sequence of pictures
    int SetupFrame = 0;

    Frame MakeFrame(std::shared_ptr<const AtlasRegion> picture) const;
};

/** What a mesh and all meshes linked to it have in common. */
struct MeshShape {
    skeleton::Vertices Vertices;
    std::vector<Point> Uvs;  // on the whole picture, v down
    std::vector<std::uint32_t> Triangles;
};

/** A picture on triangles. */
struct MeshAttachment {
    struct Frame {
        std::shared_ptr<const AtlasRegion> Picture;
        std::vector<Point> Uvs;
    };

    std::shared_ptr<const MeshShape> Shape;
    Color Tint;
    std::vector<Frame> Frames;
    int SetupFrame = 0;

    Frame MakeFrame(std::shared_ptr<const AtlasRegion> picture) const;
};

/** A polygon for hit tests. */
struct BoundingBoxAttachment {
    skeleton::Vertices Vertices;
};

/** A polygon that cuts what is drawn after it, up to and including a slot. */
struct ClippingAttachment {
    skeleton::Vertices Vertices;
    int EndSlot = -1;  // -1: up to the last
};

/** A curve that bones follow. Three vertices for each of its points: the handle before, the point, the handle after. */
struct PathAttachment {
    skeleton::Vertices Vertices;
    bool Closed = false, ConstantSpeed = true;
    std::vector<float> Lengths;  // in the setup pose, from the start to the end of each curve

    std::size_t CurveCount() const { return Vertices.Count() / 3 - !Closed; }
};

/** A place and a direction. */
struct PointAttachment {
    Point Position;
    float Rotation = 0;
};

/**
 * What a slot can show. Attachments are shared by all skeletons that wear them; whoever wants another one copies it
 * and changes the copy.
 */
struct Attachment {
    std::string Name;
    std::variant<RegionAttachment, MeshAttachment, BoundingBoxAttachment, ClippingAttachment, PathAttachment,
                 PointAttachment>
        Content;
    /** Its number within the skeleton file, and that of the mesh whose keys move it as well. Copies keep both. */
    int Id = -1, FollowedId = -1;

    /** Null for kinds without any. */
    const skeleton::Vertices* Vertices() const;
    /** How many pictures its sequence has; 0 for kinds without any. */
    int FrameCount() const;
    /** What its picture is drawn with, in the setup pose; empty for kinds without one. */
    skeleton::Material Material() const;
};

/**
 * A copy that shows another picture. A region takes the picture's size, `scale` being the length of one pixel. A mesh
 * keeps its shape and goes on following the same vertex keys. Other kinds are copied as they are.
 */
std::shared_ptr<const Attachment> WithPicture(const Attachment& original, std::shared_ptr<const AtlasRegion> picture,
                                              float scale);

}  // namespace skeleton
