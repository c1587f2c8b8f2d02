// A moving camera must not ask for memory. This file counts all that the program asks for, which it cannot do where the
// address sanitizer already stands in that place.
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "../Theatre.h"
#include "engine/draw/Renderer.h"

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

TEST(Pan, AsksForNoMemory) {
    Theatre theatre(90, 160);
    // Where no train runs: of the lights outside there are now more, now fewer.
    theatre.Wait(theatre.Places->SetLocationController("trn:game:1:data:location:platform", {}));
    theatre.Run(5);
    const auto pan = theatre.View->PanToNormalizedPosition({1, 0.5f}, 1, game::Ease::InOutQuad, {}, true);
    game::Texture window(90, 160);
    const auto show = [&](int frames) {
        while (frames-- > 0) {
            theatre.Run(1);
            const engine::Renderer::Into into(window);
            theatre.Screen().GetRenderer().DrawChanges(1, false);
        }
    };
    show(5);
    const int before = allocations;
    show(30);
    EXPECT_EQ(allocations, before);
    EXPECT_FALSE(pan.IsDone());
}
