// One input is an atlas text and, from its first "{" on, a skeleton text. What loads is dressed, animated and drawn,
// and whatever the numbers in it, the triangles must be finite and refer to vertices that exist.
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <string_view>

#include "json/FileError.h"
#include "skeleton/AnimationState.h"
#include "skeleton/DrawList.h"
#include "skeleton/ReadSkeleton.h"

using namespace skeleton;

namespace {

// Unlike assert, this also stops in builds that define NDEBUG, and the fuzzer sees the abort as a
// crash.
void Require(bool holds) {
    if (!holds) std::abort();
}

void Draw(Skeleton& skeleton, DrawList& list) {
    skeleton.Update();
    // Splits the drawing in the middle. Without any slots this is 0, which names no slot, and Fill
    // must cope with that too.
    const int separator[] = {static_cast<int>(skeleton.Data().Slots.size()) / 2};
    list.Fill(skeleton, separator);
    for (const Vertex& vertex : list.Vertices) {
        Require(std::isfinite(vertex.Position.X) && std::isfinite(vertex.Position.Y));
        Require(std::isfinite(vertex.Uv.X) && std::isfinite(vertex.Uv.Y));
    }
    for (const std::uint32_t index : list.Indices) Require(index < list.Vertices.size());
}

// Draws the bare skeleton first, then one that wears all skins merged into one, then the
// animations.
void Play(const std::shared_ptr<const SkeletonData>& data) {
    Skeleton skeleton(data);
    DrawList list;
    Draw(skeleton, list);

    const auto all = std::make_shared<Skin>("all");
    for (const auto& skin : data->Skins) all->Merge(*skin);
    skeleton.Wear(all);
    skeleton.SetupSlots();
    Draw(skeleton, list);

    AnimationState state(data);
    state.DefaultMix = 0.3f;
    constexpr std::size_t MOST_ANIMATIONS = 6;
    // The limit keeps one input from taking too long. The animations alternate between two tracks,
    // so they replace and overlay each other; the first and fourth do not loop, and the second
    // plays at half strength.
    for (std::size_t i = 0; i < std::min(data->Animations.size(), MOST_ANIMATIONS); ++i) {
        state.Play(static_cast<int>(i % 2), data->Animations[i], i % 3 != 0)->Alpha = i == 1 ? 0.5f : 1;
        // Looks at the start, inside the mix of 0.3 seconds, and at 0.8 seconds, after it.
        for (const double seconds : {0.0, 0.1, 0.7}) {
            state.Advance(seconds);
            state.Apply(skeleton);
            Draw(skeleton, list);
        }
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::string_view input(reinterpret_cast<const char*>(data), size);
    // Without a brace find gives npos, and substr would throw on that; the size instead leaves the
    // skeleton text empty.
    const std::size_t split = std::min(input.find('{'), size);
    const std::vector<PageMaterial> materials(2, {std::make_shared<int>(), 64, 64});
    try {
        const Atlas atlas("fuzz.atlas", input.substr(0, split), materials);
        Play(ReadSkeleton("fuzz.json", input.substr(split), atlas, 0.01f));
    } catch (const jsontext::FileError&) {
    }
    return 0;
}
