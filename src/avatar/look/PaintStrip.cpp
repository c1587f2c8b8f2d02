/*
 * Collects the paints that an avatar wears and hands them to a material. PaintsOf turns the
 * avatar's record into paints, PaintValues::Of sorts what they hold into numbers and texture TRNs,
 * and Apply draws the textures that have a row into one strip and sets everything else directly.
 * Apply expects the textures to be loaded already; a row whose texture is absent stays grey.
 */
#include "avatar/look/PaintStrip.h"

#include <algorithm>
#include <cmath>

#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/FindRecord.h"
#include "avatar/model/Paints.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"

namespace game {

namespace {

constexpr int GREYS = 256;

}  // namespace

std::vector<WornPaint> PaintsOf(const Avatar& avatar, const BodyType& bodyType) {
    std::vector<WornPaint> paints;
    const auto add = [&](const std::string& trn, const std::string& painter, const Texts& offered, size_t usual = 0) {
        if (trn.empty() || painter.empty()) return;
        Paint paint = PaintUtils::GetPaintFromTRN(trn, painter);
        // The paint went with an update of the content. Without any, people are grey.
        if (!paint && !offered.empty()) paint = PaintUtils::GetPaintFromTRN(offered[usual], painter);
        // A paint that is not found and has no replacement is dropped, so the list holds no empty
        // ones. That is the case for ActivePainters, which offer none.
        if (paint) paints.push_back({paint, painter});
    };
    for (const auto& [type, painter] : avatar.ActivePainters) add(painter.PaintTRN, painter.PainterTRN, {});
    // Skins lie between the palest and the darkest. Nobody is to be taken from one end to the other.
    add(avatar.SkinColorTRN, bodyType.Painter, bodyType.SkinPaintsTRN, bodyType.SkinPaintsTRN.size() / 2);
    for (const auto& [trn, worn] : avatar.Equipments) {
        const auto slot = FindRecord<EquipmentSlot>(trn);
        if (slot) add(AvatarExtensions::PaintOf(worn), slot->Painter, slot->SlotPaintsTRN);
    }
    return paints;
}

PaintValues PaintValues::Of(std::span<const WornPaint> paints) {
    PaintValues values;
    const auto add = [&](const auto& record) {
        for (const auto& [name, value] : record->FloatParameters) values.Floats.Set(name, value);
    };
    for (const auto& [paint, painter] : paints) {
        if (painter == PainterIds::DUMMY) continue;
        if (const auto texture = paint.As<TexturePaint>()) {
            values.Textures.Set(texture->MaterialPropertyName, texture->TextureTRN);
        } else if (const auto parameters = paint.As<FloatParametersPaint>()) {
            add(parameters);
        } else if (const auto both = paint.As<TexturesFloatParametersPaint>()) {
            add(both);
            for (const auto& [name, trn] : both->TextureParameters) values.Textures.Set(name, trn);
        }
    }
    return values;
}

int PaintStrip::RowOf(const skeleton::Color& slot) const {
    // Blue 1 gives row 0, 254/255 row 1 and 253/255 row 2. With two names in the list, less blue
    // than that lies beyond the last row and counts as a tint.
    const long row = std::lround((1 - slot.B) * 255);
    return row <= static_cast<long>(names_.size()) ? static_cast<int>(row) : 0;
}

std::string PaintStrip::Describe(int row, const PaintValues& values) const {
    std::string description;
    for (const auto& [name, value] : values.Floats) description += name + '=' + std::to_string(value) + '|';
    for (const auto& [name, trn] : values.Textures) {
        // A name's row is its index plus 1. A name that is not listed gets names_.size() + 1 and
        // goes into the text of every row, as the numbers do, since it may change the look of all
        // of them.
        const int own = static_cast<int>(std::find(names_.begin(), names_.end(), name) - names_.begin()) + 1;
        if (own == row || own > static_cast<int>(names_.size())) description += name + '=' + trn + '|';
    }
    return description;
}

void PaintStrip::Apply(const PaintValues& values, const std::map<std::string, Ref<Texture>>& textures,
                       const Ref<Material>& material) {
    // Column x holds grey x, so looking up a grey in this ramp gives the same grey back.
    Picture ramp(GREYS, 1);
    for (int x = 0; x < GREYS; ++x) ramp.At(x, 0) = Color32(x, x, x);
    const Texture unpainted(ramp);

    const int rows = static_cast<int>(names_.size()) + 1;
    std::vector<const Texture*> paints(rows, &unpainted);
    for (const auto& [name, trn] : values.Textures) {
        const auto texture = textures.find(trn);
        if (texture == textures.end() || !texture->second) continue;
        const size_t row = std::find(names_.begin(), names_.end(), name) - names_.begin() + 1;
        // For a name that is not in the list, row equals paints.size(), one past the end.
        if (row < paints.size()) {
            paints[row] = texture->second.Get();
        } else {
            material->SetTexture(name, texture->second);
        }
    }
    auto strip = std::make_unique<Texture>(GREYS, rows);
    DrawList list;
    for (int row = 0; row < rows; ++row) {
        // Row 0 gets the band with the highest y: of 4 rows it takes 3 to 4, and row 3 takes 0 to
        // 1.
        const auto top = static_cast<float>(rows - row), bottom = top - 1;
        list.AddQuad({paints[row], {}, BlendMode::Replace},
                     {Vec2(0, bottom), Vec2(0, top), Vec2(GREYS, top), Vec2(GREYS, bottom)}, DrawList::WholeTexture,
                     {});
    }
    {
        const Renderer::Into into(*strip);
        Display::Get()->GetRenderer().Draw(list, View::OfPixels(GREYS, rows));
    }
    for (const auto& [name, value] : values.Floats) material->SetFloat(name, value);
    // The material gets a bare pointer, while strip_ owns the texture. The new strip is set before
    // the move below destroys the old one; the other way round, the material would point to a
    // destroyed texture for a moment.
    material->SetTexture("_PaintsTex", strip.get());
    strip_ = std::move(strip);
}

}  // namespace game
