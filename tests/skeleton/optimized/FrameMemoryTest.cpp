// A frame of a running animation must not ask for memory. This file counts all that the program asks for, which it
// cannot do where the address sanitizer already stands in that place.
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <new>

#include "../Load.h"
#include "skeleton/AnimationState.h"
#include "skeleton/DrawList.h"

static std::atomic<int> allocations = 0;

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size);
}
void* operator new(std::size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete(void* memory, const std::nothrow_t&) noexcept { std::free(memory); }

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
