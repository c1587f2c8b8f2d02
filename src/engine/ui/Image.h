#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

enum class ImageMode {
    /** Stretched to the rectangle. */
    Simple,
    /** The sprite's border keeps its size. */
    Sliced,
    /** Repeated. */
    Tiled,
    /** Only a part of it, see FillAmount. */
    Filled
};
BOOST_DESCRIBE_ENUM(ImageMode, Simple, Sliced, Tiled, Filled)

enum class FillDirection { Right, Left, Up, Down, Clockwise, CounterClockwise };
BOOST_DESCRIBE_ENUM(FillDirection, Right, Left, Up, Down, Clockwise, CounterClockwise)

/** A picture, or without a sprite an even rectangle. */
class Image : public Graphic, public LayoutSource {
  public:
    Field<Ref<engine::Sprite>> Sprite{this};
    Field<ImageMode> Mode{this, ImageMode::Simple};
    /** 0 to 1. Round fills begin at the top. */
    Field<float> FillAmount{this, 1};
    Field<FillDirection> Fill{this, FillDirection::Right};
    /** As large as fits, without stretching. */
    Field<bool> PreserveAspect{this, false};
    /** As large as needed to cover the rectangle, cut at its edges, without stretching. */
    Field<bool> Cover{this, false};
    /** Makes borders and tiles smaller than the sprite would have them. */
    Field<float> PixelsPerUnit{this, 1};

    float PreferredWidth() override { return *Sprite ? (*Sprite)->Size().X / Density() : 0; }
    float PreferredHeight() override { return *Sprite ? (*Sprite)->Size().Y / Density() : 0; }
    void Paint(Painter& painter, Element& element) override;
    void OnFieldChange() override;

  private:
    /** Pixels of the sprite to a canvas unit; sprites have 100 if they are not made for dense screens. */
    float Density() const { return *PixelsPerUnit * (*Sprite)->PixelsPerUnit / 100; }
    void PaintSliced(Painter& painter, const Rect& area);
    void PaintTiled(Painter& painter, const Rect& area);
    void PaintFilled(Painter& painter, Rect area);
};
BOOST_DESCRIBE_STRUCT(Image, (Graphic), (Sprite, Mode, FillAmount, Fill, PreserveAspect, Cover, PixelsPerUnit))

}  // namespace engine
