/*
 * Puts the pictures of an avatar's parts onto one new texture while the old one is still on show.
 * Prepare compares the wanted parts with the cuts of the present sheet, then has an Arrangement
 * worked out on the pool. The outcome is a Draft, which Paint fills over as many calls as the
 * frames' time demands: cuts whose colours stayed the same are copied, the others are painted.
 * Finish swaps the draft in. Until then the present sheet has to stay as it was, because the draft
 * copies from it.
 */
#include "avatar/look/AvatarSheet.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "avatar/look/EdgeLight.h"
#include "avatar/look/HiddenParts.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/skeletal/SkeletonAsset.h"

namespace game {

/** The sheet's next state, which another thread works out. References to textures stay on the main thread. */
struct AvatarSheet::Arrangement {
    struct Item {
        AvatarSheet::Cut Cut;
        /** The size of the picture that has to be cut out; none when that is done. */
        std::optional<Vec2> Size;
        std::shared_ptr<const InkMap> Ink;
        /** Its pixels can be copied from the sheet before, light included. */
        bool IsPainted = false;
    };
    std::vector<SkeletonLook> Looks;
    /** The items of each look. */
    std::vector<std::vector<Item>> Items;
    skeleton::Material Material;

    PixelBox Sheet;
    // One skin for each look, in the order of Looks.
    std::vector<std::shared_ptr<skeleton::Skin>> Skins;
    EdgeLight Light;

    void CutAndPack();
    void MakeSkins();
    void MakeLight();
};

struct AvatarSheet::Draft {
    /** Where a cut's pixels come from: a picture, or the sheet before. */
    struct Source {
        Ref<const Texture> From;
        // Keeps the processed picture alive while the draft is painted: `From` refers to it, and
        // the map that Prepare was given is gone by then.
        std::shared_ptr<const Texture> Processed;
        /** The place on the sheet before; none when the cut has to be painted. */
        std::optional<PixelBox> Painted;
    };
    std::vector<AvatarSheet::Cut> Cuts;
    /** The sources of the cuts, in the same order. */
    std::vector<Source> Sources;
    std::unique_ptr<Texture> Sheet;
    std::vector<std::shared_ptr<skeleton::Skin>> Skins;
    EdgeLight Light;
    /** How many cuts are on the sheet, and rows of the next one. */
    size_t Painted = 0;
    int Rows = 0;
};

namespace {

/** A picture's scale on the sheet. More would not fit into the memory that eight people may take. */
constexpr float DENSITY = 0.88f;

/** The picture that the shape comes with; none for shapes without one. */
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

// The parts of the name are joined with bars, as in picture|shader|texture, so one picture under
// two programs gets two names and two cuts.
std::string AvatarSheet::PictureOf(const WornPart& part) {
    std::string name = part.PictureTRN;
    if (part.PreProcess) {
        name += '|' + part.PreProcess->ComputeShaderIdentifier;
        for (const auto& texture : part.PreProcess->Textures) name += '|' + texture.TextureTRN;
    }
    return name;
}

// The result points into cuts_, so it holds only until Finish or Clear.
const AvatarSheet::Cut* AvatarSheet::Find(const WornPart& part) const {
    const std::string picture = PictureOf(part);
    const auto found = std::find_if(cuts_.begin(), cuts_.end(), [&](const Cut& cut) {
        return cut.Part.Shape == part.Shape && cut.Picture == picture;
    });
    return found == cuts_.end() ? nullptr : &*found;
}

// A part without a TRN brings its picture with its shape and lacks nothing. A cut in the same
// paint can be copied from the sheet; in another paint it has to be painted from the picture
// again.
bool AvatarSheet::Lacks(const WornPart& part) const {
    const Cut* const known = Find(part);
    return !part.PictureTRN.empty() && !(known && known->Part.Paint == part.Paint);
}

void AvatarSheet::Arrangement::CutAndPack() {
    std::vector<PixelBox> places;
    for (size_t i = 0; i < Looks.size(); ++i) {
        for (Item& item : Items[i]) {
            AvatarSheet::Cut& cut = item.Cut;
            // Only a new cut has a size. A known one keeps its content, and so its measures on the
            // sheet, which lets its pixels be copied one to one.
            if (item.Size) {
                const auto width = static_cast<int>(item.Size->X), height = static_cast<int>(item.Size->Y);
                const auto shown =
                    cut.Part.PictureTRN.empty()
                        ? cut.Part.Shape
                        : skeleton::WithPicture(*cut.Part.Shape, skeleton::WholeTexture({}, width, height), 0.01f);
                cut.Content = CutOut::Of(*Looks[i].Data, *shown, *item.Size, item.Ink);
            }
            // Rounds up, so that even a narrow cut gets a pixel: 101 pixels become 89, and 1 stays
            // 1.
            const auto length = [](int pixels) { return static_cast<int>(std::ceil(pixels * DENSITY)); };
            places.push_back({0, 0, length(cut.Content.Seen.Width), length(cut.Content.Seen.Height)});
        }
    }
    // The boxes go in with a size only and get their places here. The loop below must walk the
    // items in the same order as the one above.
    Sheet = Pack(places);
    size_t next = 0;
    for (auto& items : Items) {
        for (Item& item : items) item.Cut.Place = places[next++];
    }
}

void AvatarSheet::Arrangement::MakeSkins() {
    const auto sheet = skeleton::WholeTexture(Material, Sheet.Width, Sheet.Height);
    for (size_t i = 0; i < Looks.size(); ++i) {
        auto& skin = Skins.emplace_back(std::make_shared<skeleton::Skin>(Looks[i].Data->Name));
        // The skin needs the bones and constraints of all skins that are worn.
        for (const auto& worn : Looks[i].Skins) {
            // Takes over bones and constraints but no shapes; otherwise shapes with their old
            // pictures would get into the skin.
            skeleton::Skin bare;
            bare.Bones = worn->Bones;
            bare.Constraints = worn->Constraints;
            skin->Merge(bare);
        }
        // Layers hold copies of the contents. What is left out of them stays in the cuts, so a
        // later look that uncovers it finds the whole cut on the sheet.
        std::vector<Layer> layers;
        for (const Item& item : Items[i]) layers.push_back({item.Cut.Part.Slot, item.Cut.Part.Key, item.Cut.Content});
        LeaveOutHidden(Looks[i].Data, layers);
        // Layers and items are matched by index, so layers must keep their order and number.
        for (size_t j = 0; j < layers.size(); ++j) {
            const AvatarSheet::Cut& cut = Items[i][j].Cut;
            skin->Set(layers[j].Slot, layers[j].Key, layers[j].Content.At(cut.Place, sheet, cut.Part.PaintRow));
        }
    }
}

void AvatarSheet::Arrangement::MakeLight() {
    std::vector<PixelBox> places;
    for (const auto& items : Items) {
        for (const Item& item : items) {
            if (!item.IsPainted) places.push_back(item.Cut.Place);
        }
    }
    Light = EdgeLight(Looks, Skins, places, Vec2(Sheet.Width, Sheet.Height));
}

Task<std::shared_ptr<AvatarSheet::Draft>> AvatarSheet::Prepare(std::vector<SkeletonLook> looks, Pictures pictures,
                                                               Ref<Material> material) const {
    const auto draft = std::make_shared<Draft>();
    const auto arrangement = std::make_shared<Arrangement>();
    arrangement->Material = SkeletonAsset::Wrap(material);
    for (const SkeletonLook& look : looks) {
        auto& items = arrangement->Items.emplace_back();
        for (const WornPart& part : look.Parts) {
            const Cut* const known = Find(part);
            Arrangement::Item item{known ? *known : Cut{PictureOf(part), part, {}, {}}, {}, {}};
            // A known cut still carries the part as it was worn before. Slot, key and paint must
            // be those of the new look.
            item.Cut.Part = part;
            if (known && known->Part.Paint == part.Paint) {
                draft->Sources.push_back({texture_.get(), nullptr, known->Place});
                item.IsPainted = true;
            } else {
                const auto found = pictures.find(item.Cut.Picture);
                const Picture picture = part.PictureTRN.empty()   ? Picture{OwnPictureOf(*part.Shape), {}}
                                        : found == pictures.end() ? Picture()
                                                                  : found->second;
                // Leaves before either list has grown, so that items and sources stay in step.
                if (!picture.Texture) continue;
                if (!known) item.Size = Vec2(picture.Texture->Width(), picture.Texture->Height());
                item.Ink = picture.Texture->Ink();
                const Ref<const Texture> from = picture.Processed ? picture.Processed.get() : picture.Texture;
                draft->Sources.push_back({from, picture.Processed, {}});
            }
            items.push_back(std::move(item));
        }
    }
    arrangement->Looks = std::move(looks);

    // Only the arrangement goes along; the draft with its references to textures stays here. The
    // skins need the places and the sheet's size, and the light needs the skins, hence this order.
    co_await RunOnPool([arrangement] {
        arrangement->CutAndPack();
        arrangement->MakeSkins();
        arrangement->MakeLight();
    });
    draft->Skins = std::move(arrangement->Skins);
    draft->Light = std::move(arrangement->Light);
    // Look by look and part by part, as Sources was filled: Paint uses one index for both.
    for (auto& items : arrangement->Items) {
        for (auto& item : items) draft->Cuts.push_back(std::move(item.Cut));
    }
    draft->Sheet = co_await Texture::Make(arrangement->Sheet.Width, arrangement->Sheet.Height);
    co_return draft;
}

bool AvatarSheet::Paint(Draft& draft, const Ref<Material>& paint, const Ref<Material>& light, bool isSeen) {
    // All sheets share the time in a frame. When somebody who is seen is being dressed, that may take more of it.
    static int64_t frame = -1, done = 0;
    // The first call in a new frame starts the count again.
    if (std::exchange(frame, Time::Frame()) != Time::Frame()) done = 0;
    constexpr int64_t all = 1 << 30;
    const int64_t pixels = !Display::DrawsOnProcessor() ? all : isSeen ? 200'000 : 130'000;
    // May be negative: after a seen sheet has used 150'000, an unseen one has 130'000 - 150'000
    // left and waits for another frame.
    int64_t pixelsLeft = pixels - done;
    Texture& sheet = *draft.Sheet;
    DrawList list;
    while (draft.Painted < draft.Cuts.size() && pixelsLeft > 0) {
        const Cut& cut = draft.Cuts[draft.Painted];
        const Draft::Source& source = draft.Sources[draft.Painted];
        const PixelBox& place = cut.Place;
        // Copying a pixel costs an eighth of painting it.
        const int64_t possible = pixelsLeft * (source.Painted ? 8 : 1) / std::max(place.Width, 1) + 1;
        const int first = draft.Rows;
        const int end = static_cast<int>(std::min<int64_t>(first + possible, place.Height));
        if (place.Width > 0 && end > first) {
            pixelsLeft -= int64_t(place.Width) * (end - first) / (source.Painted ? 8 : 1);
            const auto row = static_cast<uint8_t>(source.Painted ? 0 : cut.Part.PaintRow);
            // Rows count downwards, drawing goes upwards. On a sheet 1000 high, rows 0 to 50 of a
            // cut at Y 100 lie between 850 and 900.
            const int bottom = sheet.Height() - place.Y;
            list.BeginClip({Vec2(place.X, bottom - end), Vec2(place.X + place.Width, bottom - first)});
            // The quad is the whole cut each time and the clip lets the new rows through, so the
            // scale is the same in every frame. Blue carries the row of the paint.
            AddQuad(list, {source.From, source.Painted ? Ref<Material>() : paint, BlendMode::Replace},
                    source.Painted.value_or(cut.Content.Seen), place, sheet.Height(), Color32(255, 255, 255 - row));
            list.End();
        }
        draft.Rows = end;
        if (end == place.Height) ++draft.Painted, draft.Rows = 0;
    }
    if (!list.IsEmpty()) {
        const Renderer::Into into(sheet);
        Display::Get()->GetRenderer().Draw(list, View::OfPixels(sheet.Width(), sheet.Height()));
    }
    // The light comes last, because it is made from the finished colours of the whole sheet.
    const bool isComplete = draft.Painted == draft.Cuts.size() && draft.Light.Paint(sheet, light, pixelsLeft);
    // Counts what this call has used on top of the earlier ones, for the next sheet in this frame.
    done = pixels - pixelsLeft;
    return isComplete;
}

std::vector<std::shared_ptr<skeleton::Skin>> AvatarSheet::Finish(Draft& draft, const Ref<Material>& material) {
    cuts_ = std::move(draft.Cuts);
    // The material gets the new texture before the next line frees the old one. Skins made for the
    // old sheet have other places, so the returned ones must be worn from now on.
    material->SetTexture("_MainTex", draft.Sheet.get());
    texture_ = std::move(draft.Sheet);
    return std::move(draft.Skins);
}

void AvatarSheet::Clear() {
    // Cuts must go with the texture, or Prepare would plan to copy from a sheet that is gone.
    cuts_.clear();
    texture_.reset();
}

}  // namespace game
