#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/core/Screen.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"

namespace engine {

REGISTER_COMPONENT(Canvas, -100)
REGISTER_COMPONENT(CanvasGroup)
REGISTER_COMPONENT(DrawOrder)
REGISTER_COMPONENT(RectMask)
REGISTER_COMPONENT(Mask)

namespace {

std::vector<Canvas*> running;
int64_t paintCount = 0;

/** How many graphics a chunk has at most: when one of them changes, all are painted again. */
constexpr size_t CHUNK_SIZE = 48;

void StructureChanged(const Component& component) {
    if (auto* const watcher = component.Object().Watcher()) {
        watcher->OnChange(component.Object(), HierarchyWatcher::Change::Components);
    }
}

}  // namespace

struct Canvas::Entry {
    Graphic* Picture;
    Element* Place;
    float Alpha;
    bool TakesPointer;
    /** Elements of the masks through which it is seen. */
    std::vector<Element*> Clips;
    size_t Chunk;
    // Where it was, and how large, when it was painted.
    Affine ToCanvas;
    Vec2 Size;
    /** Where it was in the last picture. */
    Affine Latest;

    /** How far its corners have moved since it was painted, in canvas units. */
    float Distance() const {
        float distance = 0;
        const Rect rect = Place->LocalRect();
        for (const Vec2 corner : {rect.Min, Vec2(rect.Min.X, rect.Max.Y), rect.Max, Vec2(rect.Max.X, rect.Min.Y)}) {
            distance = std::max(distance, (Latest * corner - ToCanvas * corner).Length());
        }
        return distance;
    }
};

struct Canvas::Chunk {
    size_t First, Count;
    DrawList List;
    bool IsStale = true;
};

struct Canvas::Step {
    enum { Clip, Mask, Masked, End, Draw } What;
    Element* Area = nullptr;
    size_t Chunk = 0;
};

struct Canvas::Walk {
    float Alpha = 1;
    bool BlocksPointer = true;
    std::vector<Element*> Clips;
};

struct Canvas::Content {
    std::vector<Entry> Entries;
    std::vector<Chunk> Chunks;
    /** Clips, masks and chunks in the order of drawing. */
    std::vector<Step> Steps;
    /** Objects with a DrawOrder, which are drawn after all else. */
    std::vector<std::pair<SceneObject*, Walk>> Later;
};

Canvas::Canvas() : Drawable(Space::Screen), content_(std::make_unique<Content>()) {}
Canvas::~Canvas() = default;

Canvas* Canvas::Of(const SceneObject& object) { return dynamic_cast<Canvas*>(object.Watcher()); }
const std::vector<Canvas*>& Canvas::All() { return running; }
int64_t Canvas::PaintCount() { return paintCount; }

void Canvas::OnCreate() {
    Object().SetWatcher(this);
    if (!Element::On(Object())) Object().Add<Element>();
    Resize();
    resizing_ = Screen::Changed().Subscribe([this] { Resize(); });
}

void Canvas::OnDestroy() {
    resizing_.Disconnect();
    Object().SetWatcher(nullptr);
}

void Canvas::OnEnable() {
    running.push_back(this);
    std::stable_sort(running.begin(), running.end(), [](auto* a, auto* b) { return a->Order > b->Order; });
}

void Canvas::OnDisable() { std::erase(running, this); }

void Canvas::OnFieldChange() {
    if (Object().Watcher() == this) Resize();
}

void Canvas::Resize() {
    const Vec2 screen = Screen::Size();
    Vec2 reference = *ReferenceResolution;
    if ((screen.X > screen.Y) != (reference.X > reference.Y)) std::swap(reference.X, reference.Y);
    pixelScale_ = std::max(0.01f, std::min(screen.X / reference.X, screen.Y / reference.Y));
    if (Element* const element = Element::On(Object())) {
        element->Anchor = Anchors{{0, 0}, {0, 0}};
        element->Pivot = {0, 0};
        element->Position = {0, 0};
        element->Size = screen / pixelScale_;
    }
    for (Chunk& chunk : content_->Chunks) chunk.IsStale = true;
    isStale_ = true;
}

void Canvas::OnChange(SceneObject&, Change change) {
    isStale_ = true;
    if (change != Change::Place) structureIsStale_ = true;
}

// ---- what there is

void Canvas::Collect() {
    structureIsStale_ = false;
    content_->Entries.clear();
    content_->Steps.clear();
    content_->Later.clear();
    std::vector<Chunk> before = std::exchange(content_->Chunks, {});
    if (!Object().IsActive()) return;
    CollectFrom(Object(), {});
    // Objects with a DrawOrder follow, the lowest first; they may hold more of their kind.
    while (!content_->Later.empty()) {
        const auto order = [](const auto& entry) { return *entry.first->template Get<DrawOrder>()->Order; };
        const auto next = std::min_element(content_->Later.begin(), content_->Later.end(),
                                           [&](const auto& a, const auto& b) { return order(a) < order(b); });
        const auto [object, walk] = *next;
        content_->Later.erase(next);
        CollectFrom(*object, walk);
    }
    // The new chunks take over the lists, which keep their memory on the GPU.
    for (size_t i = 0; i < content_->Chunks.size() && i < before.size(); ++i)
        content_->Chunks[i].List = std::move(before[i].List);
}

void Canvas::CollectFrom(SceneObject& object, Walk walk) {
    Element* const element = Element::On(object);
    const RectMask* clip = nullptr;
    Graphic* mask = nullptr;
    std::vector<Graphic*> pictures;
    for (const auto& component : object.Components()) {
        if (!component->IsRunning()) continue;
        if (auto* const picture = dynamic_cast<Graphic*>(component.get())) {
            pictures.push_back(picture);
        } else if (const auto* const group = dynamic_cast<CanvasGroup*>(component.get())) {
            walk.Alpha *= std::clamp<float>(group->Alpha, 0, 1);
            walk.BlocksPointer = walk.BlocksPointer && *group->BlocksPointer;
        } else if (const auto* const rect = dynamic_cast<RectMask*>(component.get())) {
            clip = rect;
        }
    }
    // An object without an element shows nothing itself, but can hold others.
    if (!element) pictures.clear(), clip = nullptr;
    if (dynamic_cast<const Mask*>(clip) && !pictures.empty()) mask = pictures.front();

    const auto draw = [&](Graphic* picture, float alpha) {
        const bool continues = !content_->Steps.empty() && content_->Steps.back().What == Step::Draw &&
                               content_->Chunks.back().Count < CHUNK_SIZE;
        if (!continues) {
            content_->Chunks.push_back({content_->Entries.size(), 0, {}});
            content_->Steps.push_back({Step::Draw, nullptr, content_->Chunks.size() - 1});
        }
        ++content_->Chunks.back().Count;
        content_->Entries.push_back({picture,
                                     element,
                                     alpha,
                                     walk.BlocksPointer && *picture->TakesPointer,
                                     walk.Clips,
                                     content_->Chunks.size() - 1,
                                     {},
                                     {},
                                     {}});
    };
    if (mask) content_->Steps.push_back({Step::Mask});
    // The mask itself does not fade, as what stands on it does.
    if (mask) draw(mask, 1);
    if (mask) content_->Steps.push_back({Step::Masked});
    for (Graphic* const picture : pictures) draw(picture, walk.Alpha);
    if (clip) walk.Clips.push_back(element);
    if (clip && !mask) content_->Steps.push_back({Step::Clip, element});
    for (const auto& child : object.Children()) {
        if (!child->IsActive()) continue;
        const auto* const order = child->Get<DrawOrder>();
        if (order && order->IsEnabled()) {
            content_->Later.emplace_back(child.get(), Walk{walk.Alpha, walk.BlocksPointer, {}});
        } else {
            CollectFrom(*child, walk);
        }
    }
    if (clip) content_->Steps.push_back({Step::End});
}

Graphic* Canvas::Hit(Vec2 point) {
    if (structureIsStale_) Collect();
    for (auto entry = content_->Entries.rbegin(); entry != content_->Entries.rend(); ++entry) {
        // The bounds are asked first, because an element that is scaled to nothing has no inverse.
        if (!entry->TakesPointer || !entry->Place->Bounds().Contains(point)) continue;
        const Vec2 local = entry->Place->Object().ToWorld().Inverse() * point;
        const bool isSeen = std::all_of(entry->Clips.begin(), entry->Clips.end(),
                                        [&](const Element* clip) { return clip->Bounds().Contains(point); });
        if (isSeen && entry->Place->LocalRect().Contains(local)) return entry->Picture;
    }
    return nullptr;
}

// ---- painting

void Canvas::Draw(DrawList& list, const View&) {
    // A picture may be taken before a new object has had its first layout.
    Layout::RebuildChanged();
    if (structureIsStale_) Collect();
    TextPages::Get().BeginPicture();
    for (const Entry& entry : content_->Entries) {
        if (entry.Picture->Refresh(pixelScale_)) entry.Picture->Repaint();
    }
    TextPages::Get().Upload();

    if (std::exchange(isStale_, false)) {
        // In a window, what moves very slowly is not painted anew for each picture, but once it stands still.
        const bool isForWindow = Display::Get()->GetRenderer().IsForWindow();
        for (Entry& entry : content_->Entries) {
            const Affine& toCanvas = entry.Place->Object().ToWorld();
            const bool isMoving = entry.Latest != toCanvas;
            entry.Latest = toCanvas;
            const bool isSame =
                !entry.Picture->isStale_ && entry.Size == Vec2{entry.Place->Width(), entry.Place->Height()};
            if (isSame && entry.ToCanvas == toCanvas) continue;
            constexpr float visible = 0.25f;
            if (isSame && isForWindow && isMoving && entry.Distance() * pixelScale_ < visible) {
                isStale_ = true;
                continue;
            }
            entry.Picture->isStale_ = false;
            content_->Chunks[entry.Chunk].IsStale = true;
        }
        for (Chunk& chunk : content_->Chunks) {
            if (std::exchange(chunk.IsStale, false)) Paint(chunk);
        }
    }
    for (const Step& step : content_->Steps) {
        switch (step.What) {
            case Step::Clip: {
                const Rect bounds = step.Area->Bounds();
                list.BeginClip({bounds.Min * pixelScale_, bounds.Max * pixelScale_});
                break;
            }
            case Step::Mask:
                list.BeginMask();
                break;
            case Step::Masked:
                list.BeginMasked();
                break;
            case Step::End:
                list.End();
                break;
            case Step::Draw:
                list.Add(content_->Chunks[step.Chunk].List);
                break;
        }
    }
}

void Canvas::Paint(Chunk& chunk) {
    const Affine toPixels{pixelScale_, 0, 0, pixelScale_, 0, 0};
    chunk.List.Clear();
    for (size_t i = chunk.First; i < chunk.First + chunk.Count; ++i) {
        Entry& entry = content_->Entries[i];
        entry.ToCanvas = entry.Latest;
        entry.Size = {entry.Place->Width(), entry.Place->Height()};
        Color tint = entry.Picture->Tint();
        tint.A *= entry.Alpha;
        if (tint.A <= 0) continue;
        ++paintCount;
        Painter painter(chunk.List, toPixels * entry.ToCanvas, tint, entry.Picture->Material->Get());
        entry.Picture->Paint(painter, *entry.Place);
    }
}

// ---- parts

void Graphic::Repaint() {
    isStale_ = true;
    if (Canvas* const canvas = Canvas::Of(Object())) canvas->isStale_ = true;
}
void Graphic::OnEnable() { StructureChanged(*this); }
void Graphic::OnDisable() { StructureChanged(*this); }
void CanvasGroup::OnFieldChange() {
    StructureChanged(*this);
    const bool forbids = IsEnabled() && !*Interactable;
    if (std::exchange(forbids_, forbids) == forbids) return;
    for (Selectable* const control : Object().GetAllInChildren<Selectable>()) control->ShowState();
}
void DrawOrder::OnFieldChange() { StructureChanged(*this); }
void RectMask::OnEnable() { StructureChanged(*this); }
void RectMask::OnDisable() { StructureChanged(*this); }

void Painter::Quad(const Texture* texture, const Rect& area, const Rect& uv, Color color) {
    Quad(texture, {area.Min, Vec2(area.Min.X, area.Max.Y), area.Max, Vec2(area.Max.X, area.Min.Y)}, uv, color);
}

void Painter::Quad(const Texture* texture, const DrawList::Corners& corners, const Rect& uv, Color color) {
    DrawList::Corners pixels;
    for (size_t i = 0; i < corners.size(); ++i) pixels[i] = toPixels_ * corners[i];
    list_.AddQuad({.Texture = texture, .Material = material_}, pixels, uv, color * tint_);
}

void Painter::Triangles(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                        std::optional<BlendMode> blend) {
    const auto added = list_.Add({.Texture = texture, .Material = material_, .Blend = blend}, vertices.size(), indices);
    for (size_t i = 0; i < vertices.size(); ++i) {
        added[i] = vertices[i];
        added[i].Position = toPixels_ * vertices[i].Position;
        const Color32 color = vertices[i].Color;
        added[i].Color = Color{color.R / 255.0f, color.G / 255.0f, color.B / 255.0f, color.A / 255.0f} * tint_;
    }
}

}  // namespace engine
