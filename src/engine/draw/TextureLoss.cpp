#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Screen.h"
#include "engine/draw/Display.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Engine.h"

// After the GPU has lost its memory, a texture is made anew when it is next needed: of its file, or, where something
// was drawn into it, of a copy that was kept. Such copies are made as soon as the drawing stays the same for a moment.

namespace engine {
namespace {

/** Textures into which something was drawn: in this frame, and earlier, but not kept yet. */
std::vector<Ref<Texture>> drawn, changed;

}  // namespace

unsigned Texture::OnGpu() const {
    if (memory_.Name.IsLost()) memory_ = MakeAnew();
    return memory_.Name;
}

Texture::Memory Texture::MakeAnew() const {
    TextureOptions options = options_;
    options.Compressed = false;  // that would hold up the game
    if (source_) {
        const auto needed = [this](int width, int height) {
            return PartSeen(options_.Use, Vec2(width, height), Screen::Size());
        };
        return std::move(Texture(source_(needed), options).memory_);
    }
    const Picture pixels = kept_ ? Picture::Decode(*kept_, Name) : Picture(memory_.Width, memory_.Height, {0, 0, 0, 0});
    Texture same(Unset(), memory_.Width, memory_.Height, options, content_);
    same.Write(0, 0, pixels.Width(), pixels.Height(), pixels.Pixels().data());
    same.MakeMipmaps();
    return std::move(same.memory_);
}

void Texture::OnDrawn() {
    Restamp();
    MakeMipmaps();
    // Coverage needs no copy: whoever writes it has it, and writes it again.
    if (!Display::LosesMemory || content_ != Content::Color) return;
    source_ = {};
    kept_ = {};
    drawn.push_back(this);
}

const FrameStep Texture::keeping_(FramePhase::Drawing, [] {
    for (const auto& texture : std::exchange(drawn, {})) {
        if (texture) texture->Keep().Forget();
    }
});

Task<> Texture::Keep() {
    const Ref<Texture> self = this;
    if (std::find(changed.begin(), changed.end(), self) != changed.end()) co_return;
    changed.push_back(self);
    while (self && !kept_) {
        constexpr double moment = 0.25;
        const uint64_t stamp = stamp_;
        co_await WaitDelay(moment);
        if (!self || stamp != stamp_) continue;
        const auto packing = PackLater();
        co_await packing.End();
        if (packing.Failed()) break;  // it went, or was lost
        if (self && stamp == stamp_) kept_ = std::make_shared<const std::string>(packing.Result());
    }
    std::erase(changed, self);
}

void Texture::KeepAll() {
    try {
        for (const auto* const list : {&drawn, &changed}) {
            for (const auto& texture : *list) {
                if (texture && !texture->kept_) texture->kept_ = std::make_shared<const std::string>(texture->Pack());
            }
        }
    } catch (const std::runtime_error& error) {
        LogWarning(error.what());  // It is lost already.
    }
}

}  // namespace engine
