// A frame of a running animation must not ask for memory.
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "../../Allocations.h"
#include "../Load.h"
#include "skeleton/AnimationState.h"
#include "skeleton/DrawList.h"

namespace skeleton {
namespace {

TEST(Frame, AsksForNoMemory) {
    std::ifstream file("tests/skeleton/cases/26-mixing-rules/skeleton.json");
    const auto data = Load(std::string(std::istreambuf_iterator<char>(file), {}));
    Skeleton skeleton(data);
    AnimationState state(data);
    DrawList list;
    state.DefaultMix = 10;
    const auto frame = [&] {
        state.Advance(0.1);
        state.Apply(skeleton);
        skeleton.Update();
        list.Fill(skeleton);
    };
    for (const char* animation : {"right", "left"}) {
        state.Play(0, *data->FindAnimation(animation), true);
        frame();
    }
    const int before = allocations;
    for (int i = 0; i < 20; ++i) frame();
    EXPECT_EQ(allocations, before);
}

}  // namespace
}  // namespace skeleton
