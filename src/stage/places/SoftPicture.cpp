#include "stage/places/SoftPicture.h"

#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"

namespace game {
namespace {

constexpr float BRIGHTNESS = 0.92f;

/** The mean of four views of the source, each moved by so many pixels of the result along both diagonals. */
std::unique_ptr<Texture> Blur(const Texture& source, int width, int height, float distance, float brightness) {
    const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
    const auto part = static_cast<uint8_t>(std::lround(brightness * 255 / 4));
    DrawList list;
    for (const Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{1, 1}}) {
        const Vec2 moved = side * distance / size;
        list.AddQuad({.Texture = &source, .Blend = BlendMode::Additive}, {{{0, 0}, {0, size.Y}, size, {size.X, 0}}},
                     {DrawList::WholeTexture.Min + moved, DrawList::WholeTexture.Max + moved}, {part, part, part});
    }
    auto result = std::make_unique<Texture>(width, height);
    Renderer& renderer = Display::Get()->GetRenderer();
    const Renderer::Into into(*result);
    renderer.Clear({0, 0, 0, 1});
    renderer.Draw(list, View::OfPixels(width, height));
    return result;
}

}  // namespace

Ref<Texture> Soften(const Texture& picture) {
    const int width = std::max(1, picture.Width() / 4), height = std::max(1, picture.Height() / 4);
    const auto half = Blur(picture, width * 2, height * 2, 0.25f, 1);
    const auto quarter = Blur(*half, width, height, 0.5f, 1);
    return Assets::Add(Blur(*quarter, width, height, 0.75f, BRIGHTNESS));
}

}  // namespace game
