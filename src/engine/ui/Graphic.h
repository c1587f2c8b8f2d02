#pragma once

#include "engine/draw/Material.h"
#include "engine/ui/Canvas.h"

namespace engine {

/** Paints a graphic: in its element's own units, relative to the pivot. */
class Painter {
  public:
    Painter(DrawList& list, const Affine& toPixels, Color tint, const Material* material)
        : list_(list), toPixels_(toPixels), tint_(tint), material_(material) {}

    void Quad(const Texture* texture, const Rect& area, const Rect& uv, Color color = {});
    void Quad(const Texture* texture, const DrawList::Corners& corners, const Rect& uv, Color color = {});
    /** Any triangles; positions are in the element's units, colours still without the tint. */
    void Triangles(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                   std::optional<BlendMode> blend = {});

    const Affine& ToPixels() const { return toPixels_; }

  private:
    DrawList& list_;
    const Affine toPixels_;
    const Color tint_;
    const Material* const material_;
};

/** Something that is seen on a canvas, and takes pointers if it should. */
class Graphic : public Component {
  public:
    Field<engine::Color> Color{this};
    /** Pointers stop here. */
    Field<bool> TakesPointer{this, true};
    Field<Ref<engine::Material>> Material{this};

    virtual void Paint(Painter& painter, Element& element) = 0;
    /** What all that it paints is multiplied with. */
    virtual engine::Color Tint() const { return Color; }
    /** Before anything is painted, in every frame that is seen; answers whether it looks different than before. */
    virtual bool Refresh(float /*pixelScale*/) { return false; }

    void OnFieldChange() override { Repaint(); }
    void OnEnable() override;
    void OnDisable() override;

  protected:
    void Repaint();

  private:
    friend class Canvas;
    bool isStale_ = true;
};
BOOST_DESCRIBE_STRUCT(Graphic, (Component), (Color, TakesPointer, Material))

}  // namespace engine
