/*
 * Lays out styled text and paints it as quads from shared glyph pages, which are copied to
 * textures row by row as they change. A field change marks the style stale, and the next call of
 * Layout passes it on. Refresh has to run before Paint, because it fetches the quads that Paint
 * draws. Language and effects are shared by the labels.
 */
#include "engine/ui/Label.h"

#include "engine/core/Ambience.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Sprite.h"

namespace engine {

REGISTER_COMPONENT(Label)

namespace {

std::string language = "en";
// Counts language changes. A label compares it with its own language_ in Layout, so one that
// SetLanguage did not reach still catches up.
int languageVersion = 0;
bool effects = true;

TextColor ToTextColor(const Color& color) {
    const Color32 bytes(color);
    return {bytes.R, bytes.G, bytes.B, bytes.A};
}

}  // namespace

// ---- TextPages

TextPages& TextPages::Get() {
    static TextPages pages;
    return pages;
}

void TextPages::BeginPicture() {
    // However many calls a frame brings, the atlas begins it once.
    if (std::exchange(frame_, Time::Frame()) != Time::Frame()) Atlas.BeginFrame();
}

void TextPages::Upload() {
    if (std::exchange(display_, Display::Number()) != Display::Number()) Atlas.ForgetUploads();
    Atlas.Upload([this](int number, const GlyphAtlas::Page& page, GlyphAtlas::Rows changed) {
        textures_.resize(std::max<size_t>(textures_.size(), number + 1));
        auto& texture = textures_[number];
        if (!texture) {
            const auto content = page.HasColor ? Texture::Content::Color : Texture::Content::Coverage;
            texture = Assets::Add(std::make_unique<Texture>(page.Size, page.Size, TextureOptions{}, content));
            // A new texture has nothing in it yet, so it gets the whole page instead of the
            // changed rows.
            changed = {0, page.Size};
        }
        const int rows = changed.Bottom - changed.Top;
        const size_t pixelSize = page.HasColor ? 4 : 1;
        // Whole rows, in bytes: for a page 1024 wide, rows 10 to 14 start at 10240 and take 4096,
        // or four times both with colour.
        const std::span pixels(page.Pixels.data() + changed.Top * page.Size * pixelSize, rows * page.Size * pixelSize);
        if (page.HasColor) {
            Picture picture(page.Size, rows);
            std::copy(pixels.begin(), pixels.end(), reinterpret_cast<uint8_t*>(picture.Pixels().data()));
            texture->Update(0, changed.Top, picture);
        } else {
            texture->Update(0, changed.Top, page.Size, rows, pixels);
        }
    });
}

// ---- Label

void Label::SetLanguage(const std::string& value) {
    if (std::exchange(language, value) == value) return;
    ++languageVersion;
    for (Canvas* const canvas : Canvas::All()) {
        for (Label* const label : canvas->Object().GetAllInChildren<Label>()) label->OnFieldChange();
    }
}

void Label::ForgetFonts() {
    TextPages::Get().Fonts.LookAgain();
    for (Canvas* const canvas : Canvas::All()) {
        for (Label* const label : canvas->Object().GetAllInChildren<Label>()) {
            label->layout_.ForgetFonts();
            label->OnFieldChange();
        }
    }
}

void Label::SetEffects(bool on) { effects = on; }

std::optional<TextSize> Label::PictureSize(std::string_view name) {
    const auto sprite = Assets::Find<Sprite>(std::string(name));
    if (!sprite) return std::nullopt;
    const Vec2 size = sprite->Size();
    // The height is fixed and the width follows the sprite's shape: 64 by 32 gives 2.4 by 1.2. The
    // maximum prevents a division by zero.
    return TextSize{1.2f * size.X / std::max(1.0f, size.Y), 1.2f};
}

TextLayout& Label::Layout() {
    if (std::exchange(language_, languageVersion) != languageVersion) styleIsStale_ = true;
    if (std::exchange(styleIsStale_, false)) {
        TextStyle style;
        style.Family = Font;
        style.Language = language;
        // Opaque, because Tint brings the alpha; here it would count twice.
        style.Color = ToTextColor({Color->R, Color->G, Color->B, 1});
        style.Size = Size;
        style.MinSize = MinSize;
        style.Bold = Bold;
        style.Italic = Italic;
        style.Align = Align;
        style.VerticalAlign = VerticalAlign;
        style.Wrap = Wrap;
        style.Overflow = Overflow;
        style.MaxLines = MaxLines;
        style.LineSpacing = LineSpacing;
        style.Literal = Literal;
        style.Outline = {OutlineWidth, ToTextColor(OutlineColor)};
        // The field's offset points up, the layout's y down, hence the minus.
        style.Shadow = {ShadowOffset->X, -ShadowOffset->Y, ShadowBlur, ToTextColor(ShadowColor)};
        layout_.SetStyle(style);
        layout_.SetText(*Text);
    }
    // Set at every call, as the element can change its size without a field of the label changing.
    if (const Element* const element = Element::On(Object())) layout_.SetBox({element->Width(), element->Height()});
    layout_.SetVisibleLimit(VisibleCharacters);
    return layout_;
}

int Label::CharacterCount() { return Layout().VisibleCount(); }

void Label::OnFieldChange() {
    styleIsStale_ = true;
    Repaint();
    // The namespace is needed, since Layout alone means the label's own method here.
    engine::Layout::ContentChanged(Object());
}

// Rounded up, so that a box of this width is not a fraction too narrow for its text.
float Label::PreferredWidth() { return std::ceil(Layout().PreferredSize().Width); }

float Label::PreferredHeight() {
    const Element* const element = Element::On(Object());
    return std::ceil(Layout().PreferredSize(element ? element->Width() : 0).Height);
}

bool Label::Refresh(float pixelScale) {
    TextLayout& layout = Layout();
    std::optional<double> time;
    if (effects && layout.HasEffects()) time = Ambience::Now();
    // Paint reads the quads through this pointer, which leads into layout_. Without a time,
    // effects stand still.
    quads_ = &layout.Quads(TextPages::Get().Atlas, pixelScale, time);
    return std::exchange(version_, layout.QuadsVersion()) != layout.QuadsVersion();
}

void Label::Paint(Painter& painter, Element& element) {
    const Rect box = element.LocalRect();
    // Letters are sharp when the corner of their box lies on a whole pixel.
    const Affine& toPixels = painter.ToPixels();
    Vec2 corner = toPixels * Vec2(box.Min.X, box.Max.Y);
    // Skipped for turned or skewed text, whose edges do not follow the pixel rows anyway.
    if (toPixels.B == 0 && toPixels.C == 0) corner = {std::round(corner.X), std::round(corner.Y)};
    const Vec2 origin = toPixels.Inverse() * corner;
    const auto area = [&](const TextRect& rect) {
        // Turns y around: with the origin at 100, a letter from 5 to 25 down lies between 75 and
        // 95.
        return Rect{{origin.X + rect.Left, origin.Y - rect.Bottom}, {origin.X + rect.Right, origin.Y - rect.Top}};
    };
    for (const TextQuad& quad : *quads_) {
        const engine::Color color{quad.Color.R / 255.0f, quad.Color.G / 255.0f, quad.Color.B / 255.0f,
                                  quad.Color.A / 255.0f};
        if (quad.Picture >= 0) {
            const auto sprite = Assets::Find<Sprite>(Layout().Pictures()[quad.Picture]);
            if (sprite) painter.Quad(sprite->Texture.Get(), area(quad.Position), sprite->Uv(), color);
        } else {
            const Rect uv{{quad.Uv.Left, quad.Uv.Bottom}, {quad.Uv.Right, quad.Uv.Top}};
            painter.Quad(TextPages::Get().PageTexture(quad.Page), area(quad.Position), uv, color);
        }
    }
}

}  // namespace engine
