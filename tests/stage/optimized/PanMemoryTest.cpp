// A moving camera must not ask for memory.
#include <gtest/gtest.h>

#include "../../Allocations.h"
#include "../Theatre.h"
#include "engine/draw/Renderer.h"

TEST(Pan, AsksForNoMemory) {
    Theatre theatre(90, 160);
    // A place where no train runs: a train passes lights, and their number changes.
    theatre.Wait(theatre.Places->SetLocationController("trn:game:1:data:location:hall-dark", {}));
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
