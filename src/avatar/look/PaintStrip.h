#pragma once

#include "avatar/model/Avatar.h"
#include "avatar/model/Paint.h"
#include "engine/draw/Material.h"
#include "skeleton/Color.h"

namespace game {

/** A paint that an avatar wears, and the id of the painter that applies it. */
struct WornPaint {
    game::Paint Paint;
    std::string Painter;
};

/** The record's paints for skin, parameters and garments. A missing one is logged; another one takes its place. */
std::vector<WornPaint> PaintsOf(const Avatar& avatar, const BodyType& bodyType);

/** What paints tell a material. */
struct PaintValues {
    OrderedMap<std::string, float> Floats;
    /** TRNs. */
    OrderedMap<std::string, std::string> Textures;

    static PaintValues Of(std::span<const WornPaint> paints);
};

/**
 * The paints of one avatar under each other in one texture, since each of its pixels may need any of them. The row of a
 * paint is its place in the list of names; in the first one, and where there is no paint, every grey stays as it is.
 */
class PaintStrip {
  public:
    explicit PaintStrip(Texts names) : names_(std::move(names)) {}

    /** Which row a slot asks for: drawings say it by the blue of its colour. 0 when that is a tint. */
    int RowOf(const skeleton::Color& slot) const;
    /** A text that changes whenever the row would look different, or a value that belongs to no row. */
    std::string Describe(int row, const PaintValues& values) const;

    /** Gives the material all values. Textures without a row are set as they are. */
    void Apply(const PaintValues& values, const std::map<std::string, Ref<Texture>>& textures,
               const Ref<Material>& material);
    void Clear() { strip_.reset(); }

  private:
    const Texts names_;
    std::unique_ptr<Texture> strip_;
};

}  // namespace game
