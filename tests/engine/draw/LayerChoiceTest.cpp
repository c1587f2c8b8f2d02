#include <gmock/gmock.h>

#include <set>

#include "engine/draw/LayerChoice.h"

using namespace engine;

namespace {

/** Ten pieces that fill a picture of 10 x 10 pixels. Some of them look different each time. */
struct LayerChoiceTest : testing::Test {
    void Show(std::set<size_t> moving, int times = 1, bool isWhole = false) {
        for (int i = 0; i < times; ++i) {
            const auto before = pieces;
            for (const size_t piece : moving) pieces[piece].Signature += 100;
            choice.GoOn(before, pieces, isWhole, std::vector<Layer*>{&painted});
        }
    }
    std::optional<Layer> Choose(std::vector<Layer> layers = {}) { return choice.Choose(pieces, 100, 100, layers); }

    static constexpr PixelArea ALL{0, 0, 10, 10};
    LayerChoice choice;
    LayerChoice::Pieces pieces = [] {
        LayerChoice::Pieces all;
        for (uint64_t i = 0; i < 10; ++i) all.push_back({i, ALL, true});
        return all;
    }();
    Layer painted{0, 4, ALL};
};

TEST_F(LayerChoiceTest, TakesWhatStandsStillForAWhile) {
    Show({5}, 2);
    EXPECT_EQ(Choose(), std::nullopt) << "it may be gone with the next picture";
    Show({5}, 2);
    const Layer below{0, 5, ALL}, above{6, 10, ALL};
    EXPECT_EQ(Choose(), below);
    EXPECT_EQ(Choose({below}), above);
    EXPECT_EQ(Choose({below, above}), std::nullopt);
    EXPECT_EQ(choice.Choose(pieces, 100, 20, {}), std::nullopt) << "little is drawn anyway";
    Show({1, 8}, 4);
    EXPECT_EQ(Choose(), (Layer{2, 8, ALL}));
    pieces[4].BlendsNormally = false;
    EXPECT_EQ(Choose(), (Layer{2, 4, ALL})) << "the next one needs what lies below";
}

TEST_F(LayerChoiceTest, ALargerOneWaitsUntilNobodyOnlyPauses) {
    Show({3, 6}, 4);
    const Layer small{0, 3, ALL}, above{7, 10, ALL};
    EXPECT_EQ(Choose(), small);
    Show({6}, 8);
    EXPECT_EQ(Choose({small, above}), std::nullopt);
    Show({6}, 8);
    EXPECT_EQ(Choose({small, above}), (Layer{0, 6, ALL}));
}

TEST_F(LayerChoiceTest, LayersFollowTheirPieces) {
    Show({9}, 4);
    EXPECT_FALSE(choice.HasChanged(painted));
    const struct {
        const char* What;
        size_t At;
        int More;
        Layer Painted, Expected;
        bool HasChanged;
    } cases[] = {{"above", 5, 2, {0, 4, ALL}, {0, 4, ALL}, false},
                 {"below", 1, 2, {3, 6, ALL}, {5, 8, ALL}, false},
                 {"gone below", 1, -1, {3, 6, ALL}, {2, 5, ALL}, false},
                 {"inside", 4, 1, {3, 6, ALL}, {3, SIZE_MAX, ALL}, true},
                 {"gone inside", 4, -1, {3, 6, ALL}, {3, SIZE_MAX, ALL}, true}};
    for (const auto& one : cases) {
        const auto before = pieces;
        const auto place = pieces.begin() + one.At;
        one.More > 0 ? void(pieces.insert(place, one.More, {77, ALL, true})) : void(pieces.erase(place));
        painted = one.Painted;
        choice.GoOn(before, pieces, false, std::vector<Layer*>{&painted});
        EXPECT_EQ(painted, one.Expected) << one.What;
        EXPECT_EQ(choice.HasChanged(painted), one.HasChanged) << one.What;
        pieces = before;
        Show({}, 4);
    }
    painted = {0, 4, ALL};
    Show({2});
    EXPECT_TRUE(choice.HasChanged(painted));
}

}  // namespace
