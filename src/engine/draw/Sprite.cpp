/*
 * Reads sprites from JSON or falls back to a whole texture, and turns their pixel measures into
 * what drawing needs. Size gives the pixels, Bounds scales and shifts them around the pivot, and
 * Uv finds the same part within the texture. The measures are worked out anew at each call, so
 * changed fields count at once.
 */
#include "engine/draw/Sprite.h"

#include "engine/core/Files.h"
#include "engine/draw/DrawList.h"

namespace engine {
namespace {

void ReadFour(const json::value& from, float& a, float& b, float& c, float& d) {
    const auto numbers = FromJson<std::vector<float>>(from);
    if (numbers.size() != 4) detail::FailJson("a list of four numbers", from);
    a = numbers[0], b = numbers[1], c = numbers[2], d = numbers[3];
}

Vec2 SizeOf(const Texture& texture) { return Vec2(texture.Width(), texture.Height()); }

}  // namespace

void JsonForm<SpriteArea>::Read(const json::value& from, SpriteArea& into) {
    ReadFour(from, into.Left, into.Top, into.Width, into.Height);
}
void JsonForm<SpriteBorder>::Read(const json::value& from, SpriteBorder& into) {
    ReadFour(from, into.Left, into.Bottom, into.Right, into.Top);
}

std::unique_ptr<Sprite> Sprite::Load(const std::string& name) {
    const std::string file = (GetDirectories().Assets / "sprites" / (name + ".json")).string();
    if (const auto text = ReadFile(file)) {
        auto sprite = std::make_unique<Sprite>();
        const json::value content = ParseJson(*text, file);
        try {
            ReadJson(content, *sprite);
        } catch (const JsonError& error) {
            throw JsonError(file + ": " + error.what());
        }
        return sprite;
    }
    const auto texture = Assets::Find<engine::Texture>(name);
    return texture ? std::make_unique<Sprite>(texture) : nullptr;
}

// The texture must not be null, as its name is read at once; Load checks that first.
Sprite::Sprite(const Ref<engine::Texture>& texture) : Texture(texture) { Name = texture->Name; }

Vec2 Sprite::Size() const {
    if (!Texture) return {};
    return Area ? Vec2{Area->Width, Area->Height} : SizeOf(*Texture);
}

Rect Sprite::Bounds() const {
    // An area of 64 by 64 with pivot (0.5, 0) and 100 pixels per unit reaches from (-0.32, 0) to
    // (0.32, 0.64).
    const Vec2 size = Size() / PixelsPerUnit;
    return {-(size * Pivot), size - size * Pivot};
}

Rect Sprite::Uv() const {
    if (!Texture || !Area) return DrawList::WholeTexture;
    const Vec2 all(Texture->Width(), Texture->Height());
    // Areas count down from the top, so the bottom left corner has the larger second coordinate.
    return {Vec2{Area->Left, Area->Top + Area->Height} / all, Vec2{Area->Left + Area->Width, Area->Top} / all};
}

}  // namespace engine
