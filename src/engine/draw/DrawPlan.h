#pragma once

#include "engine/draw/DrawContent.h"
#include "engine/draw/PictureMemory.h"
#include "engine/draw/Renderer.h"

namespace engine {

/** Pixels of a picture, as the GPU counts them. */
struct PixelArea {
    int Left = 0, Bottom = 0, Right = 0, Top = 0;

    bool IsEmpty() const { return Right <= Left || Top <= Bottom; }
    PixelArea Intersection(const PixelArea& other) const;
    /** The smallest one around both. */
    PixelArea Union(const PixelArea& other) const;
    int64_t Size() const { return int64_t(Right - Left) * (Top - Bottom); }
    friend bool operator==(const PixelArea&, const PixelArea&) = default;
};

/** Inside the engine: the draw calls that a list stands for, with kept lists unfolded and masks in front. */
class DrawPlan : public InPictureMemory {
  public:
    struct Command {
        unsigned VertexArray;
        uint32_t FirstIndex, IndexCount;
        DrawStyle Style;
        Affine ToPicture;
        Color Tint;
        /** Where it changes the picture. */
        PixelArea Visible;
        /** Where nothing is left of what was there before; often empty. */
        PixelArea Covered;
        int Mask;
        /** Stands for what its triangles look like. */
        uint64_t Signature;
        bool HasDark, HasWhiteCorners, IsUpright;
    };
    /**
     * Drawn beforehand, onto a sheet that the masks of a picture share. `Visible` says which pixels of the picture it
     * is for; on the sheet they lie `ShiftX` to the right and `ShiftY` higher. Comes after its parent.
     */
    struct Mask {
        int Parent = -1;
        /** In how many other masks it lies. */
        int Depth = 0;
        PictureVector<Command> Shape;
        PixelArea Visible;
        int ShiftX = 0, ShiftY = 0;
    };

    DrawPlan(const DrawList& list, const Affine& toPicture, int width, int height, Renderer::Counts& counts);

    const Mask* ParentOf(const Mask& mask) const { return mask.Parent < 0 ? nullptr : &Masks[mask.Parent]; }

    PictureVector<Command> Commands;
    PictureVector<Mask> Masks;
    const int Width, Height;
    int SheetHeight = 0;

  private:
    struct Surroundings {
        Affine ToPicture;
        Color Tint;
        PixelArea Visible;
        int Mask = -1;
    };
    void Collect(const DrawList& list, const Surroundings& around, PictureVector<Command>& into);
    void Collect(const DrawList::Content& content, const DrawList::Content::Item& item, Surroundings around,
                 PictureVector<Command>& into);
    /** What becomes of pixels that a rectangle has only parts of. */
    enum class Edge { Nearest, Touched, Inside };
    PixelArea AreaOf(const Rect& rect, const Affine& toPicture, Edge edge = Edge::Nearest) const;
    void PlaceMasks();

    Renderer::Counts& counts_;
};

/** Inside the engine: what tells the picture of a command from others, pixels and materials included. */
uint64_t SignatureOf(const DrawPlan::Command& command);

}  // namespace engine
