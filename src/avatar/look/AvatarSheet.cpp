#include "avatar/look/AvatarSheet.h"

#include <algorithm>
#include <cmath>

#include "avatar/look/CutOut.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/skeletal/SkeletonAsset.h"

namespace game {

struct AvatarSheet::Cut {
    std::string Picture;
    WornPart Part;
    CutOut Content;
    /** On the sheet. */
    PixelBox Place;

    /** Where the pixels come from: the picture, or the sheet before. */
    Ref<const Texture> From;
    std::shared_ptr<const Texture> Processed;
    PixelBox Source;
    bool IsPainted = false;
};

namespace {

/** What eight people may take in memory allows no more than this part of the pictures' own pixels to a length. */
constexpr float density = 0.88f;

/** What the shape comes with; none for shapes without a picture. */
Ref<Texture> OwnPictureOf(const skeleton::Attachment& shape) {
    const skeleton::Material page = shape.Material();
    return page ? SkeletonAsset::Unwrap(page.get())->GetTexture("_MainTex") : nullptr;
}

/** `y` runs down the sheet. */
void AddQuad(DrawList& list, const DrawStyle& style, const PixelBox& from, const PixelBox& to, int sheetHeight,
             Color32 color) {
    const Vec2 size(style.Texture->Width(), style.Texture->Height());
    const Vec2 low(to.X, sheetHeight - to.Y - to.Height), high(to.X + to.Width, sheetHeight - to.Y);
    list.AddQuad(style, {low, Vec2(low.X, high.Y), high, Vec2(high.X, low.Y)},
                 {Vec2(from.X, from.Y + from.Height) / size, Vec2(from.X + from.Width, from.Y) / size}, color);
}

}  // namespace

std::string AvatarSheet::PictureOf(const WornPart& part) {
    std::string name = part.PictureTRN;
    if (part.PreProcess) {
        name += '|' + part.PreProcess->ComputeShaderIdentifier;
        for (const auto& texture : part.PreProcess->Textures) name += '|' + texture.TextureTRN;
    }
    return name;
}

const AvatarSheet::Cut* AvatarSheet::Find(const WornPart& part) const {
    const std::string picture = PictureOf(part);
    const auto found = std::find_if(cuts_.begin(), cuts_.end(), [&](const auto& cut) {
        return cut->Part.Shape == part.Shape && cut->Picture == picture;
    });
    return found == cuts_.end() ? nullptr : found->get();
}

bool AvatarSheet::Lacks(const WornPart& part) const {
    const Cut* const known = Find(part);
    return !part.PictureTRN.empty() && !(known && known->Part.Paint == part.Paint);
}

std::shared_ptr<AvatarSheet::Cut> AvatarSheet::Make(const WornPart& part, const skeleton::SkeletonData& data,
                                                    const Pictures& pictures) const {
    const Cut* const known = Find(part);
    const auto cut = std::make_shared<Cut>(known ? *known : Cut{PictureOf(part), part, {}, {}});
    cut->Part = part;
    if (known && known->Part.Paint == part.Paint) {
        cut->From = texture_.get();
        cut->Processed = nullptr;
        cut->Source = known->Place;
        cut->IsPainted = true;
        return cut;
    }
    const auto found = pictures.find(cut->Picture);
    const Picture picture = part.PictureTRN.empty()   ? Picture{OwnPictureOf(*part.Shape), {}}
                            : found == pictures.end() ? Picture()
                                                      : found->second;
    if (!picture.Texture) return nullptr;
    const Texture& texture = *picture.Texture;
    if (!known) {
        const auto shown = part.PictureTRN.empty()
                               ? part.Shape
                               : skeleton::WithPicture(
                                     *part.Shape, skeleton::WholeTexture({}, texture.Width(), texture.Height()), 0.01f);
        cut->Content = CutOut::Of(data, *shown, texture);
    }
    cut->From = picture.Processed ? picture.Processed.get() : picture.Texture;
    cut->Processed = picture.Processed;
    cut->Source = cut->Content.Seen;
    cut->IsPainted = false;
    cut->Place = {0, 0, static_cast<int>(std::ceil(cut->Source.Width * density)),
                  static_cast<int>(std::ceil(cut->Source.Height * density))};
    return cut;
}

std::unique_ptr<Texture> AvatarSheet::Draw(std::span<const std::shared_ptr<Cut>> cuts,
                                           const Ref<Material>& paint) const {
    std::vector<PixelBox> places;
    for (const auto& cut : cuts) places.push_back(cut->Place);
    const PixelBox size = Pack(places);
    auto sheet = std::make_unique<Texture>(size.Width, size.Height);
    DrawList list;
    for (size_t i = 0; i < cuts.size(); ++i) {
        Cut& cut = *cuts[i];
        cut.Place = places[i];
        if (cut.Place.Width == 0) continue;
        const auto row = static_cast<uint8_t>(cut.IsPainted ? 0 : cut.Part.PaintRow);
        AddQuad(list, {cut.From, cut.IsPainted ? Ref<Material>() : paint, BlendMode::Replace}, cut.Source, cut.Place,
                size.Height, Color32(255, 255, 255 - row));
    }
    const Renderer::Into into(*sheet);
    Display::Get()->GetRenderer().Draw(list, View::OfPixels(size.Width, size.Height));
    return sheet;
}

std::vector<std::shared_ptr<skeleton::Skin>> AvatarSheet::Build(std::span<const SkeletonLook> looks,
                                                                const Pictures& pictures, const Ref<Material>& paint,
                                                                const Ref<Material>& material) {
    std::vector<std::shared_ptr<Cut>> cuts;
    std::vector<size_t> ends;
    for (const SkeletonLook& look : looks) {
        for (const WornPart& part : look.Parts) {
            if (auto cut = Make(part, *look.Data, pictures)) cuts.push_back(std::move(cut));
        }
        ends.push_back(cuts.size());
    }
    auto texture = Draw(cuts, paint);

    const auto sheet = skeleton::WholeTexture(SkeletonAsset::Wrap(material), texture->Width(), texture->Height());
    std::vector<std::shared_ptr<skeleton::Skin>> skins;
    size_t next = 0;
    for (size_t i = 0; i < looks.size(); ++i) {
        auto& skin = skins.emplace_back(std::make_shared<skeleton::Skin>(looks[i].Data->Name));
        // For their bones and constraints.
        for (const auto& worn : looks[i].Skins) {
            skeleton::Skin bare;
            bare.Bones = worn->Bones;
            bare.Constraints = worn->Constraints;
            skin->Merge(bare);
        }
        for (; next < ends[i]; ++next) {
            Cut& cut = *cuts[next];
            skin->Set(cut.Part.Slot, cut.Part.Key, cut.Content.At(cut.Place, sheet, cut.Part.PaintRow));
            cut.From = nullptr;
            cut.Processed = nullptr;
        }
    }
    cuts_ = std::move(cuts);
    material->SetTexture("_MainTex", texture.get());
    texture_ = std::move(texture);
    return skins;
}

void AvatarSheet::Clear() {
    cuts_.clear();
    texture_.reset();
}

}  // namespace game
