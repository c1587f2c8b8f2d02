#include <gtest/gtest.h>

#include "ui/game/common/LoveBar.h"
#include "ui/game/leaderboard/LoveLeaderboardView.h"

using namespace game;

TEST(LovePoints, EqualOnesShareAPlace) {
    const LeaderboardRanking ranking =
        RankByLovePoints({{"d", nullptr, 0, -3}, {"b", nullptr, 0, 40}, {"c", nullptr, 90, 12}, {"a", nullptr, 0, 40}});
    std::string places;
    for (const auto& item : ranking.Items()) places += item.CharacterTRN + std::to_string(item.Rank + 1) + " ";
    EXPECT_EQ(places, "a1 b1 c2 d3 ");
}

TEST(LovePoints, FillTheBarByTheEndThatTheyAreOn) {
    EXPECT_FLOAT_EQ(LoveBar::PartOf(25, -40, 100), 0.25f);
    EXPECT_FLOAT_EQ(LoveBar::PartOf(-10, -40, 100), -0.25f);
    EXPECT_FLOAT_EQ(LoveBar::PartOf(300, -40, 100), 1);
    // A bar that begins at 0 is never filled below that.
    EXPECT_FLOAT_EQ(LoveBar::PartOf(-10, 0, 100), 0);
    EXPECT_FLOAT_EQ(LoveBar::PartOf(25, nullptr), 0);
}
