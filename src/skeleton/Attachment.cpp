/*
 * Prepares pictures for drawing and answers questions about the kind held in an attachment's
 * variant. Both MakeFrame methods do the work that depends on the picture once, so that a finished
 * frame holds texture coordinates on the page and, for a region, corners in the bone's axes.
 * WithPicture copies an attachment and builds its single frame anew through them, leaving the
 * shared original untouched.
 */
#include "skeleton/Attachment.h"

namespace skeleton {

RegionAttachment::Frame RegionAttachment::MakeFrame(std::shared_ptr<const AtlasRegion> picture) const {
    Frame frame;
    float left = -Width / 2, bottom = -Height / 2, right = Width / 2, top = Height / 2;
    if (picture && picture->WholeWidth > 0 && picture->WholeHeight > 0) {
        const AtlasRegion& region = *picture;
        // Units per pixel. With Width 50 for a whole width of 100 this is 0.5; 10 blank columns
        // move the left edge from -25 to -20, and 60 packed columns put the right edge at 10.
        const float unitX = Width / region.WholeWidth, unitY = Height / region.WholeHeight;
        left += region.BlankLeft * unitX;
        bottom += region.BlankBottom * unitY;
        right = left + region.Width * unitX;
        top = bottom + region.Height * unitY;
        // Same order as Corners. Pixels count downwards, so the bottom edge is at region.Height.
        frame.Uvs = {region.OnPage({0, region.Height}), region.OnPage({region.Width, region.Height}),
                     region.OnPage({region.Width, 0}), region.OnPage({0, 0})};
    }
    frame.Corners = {Point{left, bottom}, {right, bottom}, {right, top}, {left, top}};
    for (Point& corner : frame.Corners) {
        // Scale comes before the turn, so it acts along the picture's own edges.
        corner = Turn({corner.X * Scale.X, corner.Y * Scale.Y}, Rotation) + Position;
    }
    frame.Picture = std::move(picture);
    return frame;
}

MeshAttachment::Frame MeshAttachment::MakeFrame(std::shared_ptr<const AtlasRegion> picture) const {
    Frame frame;
    frame.Uvs = Shape->Uvs;
    if (picture) {
        // Changes the frame's copy; the shape may be shared with linked meshes.
        for (Point& uv : frame.Uvs) uv = picture->WholeOnPage(uv);
    }
    frame.Picture = std::move(picture);
    return frame;
}

const Vertices* Attachment::Vertices() const {
    if (const auto* mesh = std::get_if<MeshAttachment>(&Content)) return &mesh->Shape->Vertices;
    if (const auto* box = std::get_if<BoundingBoxAttachment>(&Content)) return &box->Vertices;
    if (const auto* clipping = std::get_if<ClippingAttachment>(&Content)) return &clipping->Vertices;
    if (const auto* path = std::get_if<PathAttachment>(&Content)) return &path->Vertices;
    return nullptr;
}

int Attachment::FrameCount() const {
    if (const auto* region = std::get_if<RegionAttachment>(&Content)) return static_cast<int>(region->Frames.size());
    if (const auto* mesh = std::get_if<MeshAttachment>(&Content)) return static_cast<int>(mesh->Frames.size());
    return 0;
}

Material Attachment::Material() const {
    const auto materialOf = [](const auto& pictured) -> skeleton::Material {
        // Needs at least one frame, with SetupFrame within the list.
        const auto& picture = pictured.Frames[pictured.SetupFrame].Picture;
        return picture ? picture->Page->Material : nullptr;
    };
    if (const auto* region = std::get_if<RegionAttachment>(&Content)) return materialOf(*region);
    if (const auto* mesh = std::get_if<MeshAttachment>(&Content)) return materialOf(*mesh);
    return nullptr;
}

std::shared_ptr<const Attachment> WithPicture(const Attachment& original, std::shared_ptr<const AtlasRegion> picture,
                                              float scale) {
    auto copy = std::make_shared<Attachment>(original);
    if (auto* region = std::get_if<RegionAttachment>(&copy->Content)) {
        // The size must be set before MakeFrame, which reads it. A region needs a picture here,
        // while a mesh also takes none.
        region->Width = picture->WholeWidth * scale;
        region->Height = picture->WholeHeight * scale;
        region->SetupFrame = 0;
        region->Frames = {region->MakeFrame(std::move(picture))};
    } else if (auto* mesh = std::get_if<MeshAttachment>(&copy->Content)) {
        mesh->SetupFrame = 0;
        mesh->Frames = {mesh->MakeFrame(std::move(picture))};
    }
    return copy;
}

}  // namespace skeleton
