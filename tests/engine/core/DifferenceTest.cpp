#include "engine/core/Difference.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/core/Json.h"

using namespace engine;

namespace {

TEST(DifferenceTest, MakesOneTextOfAnother) {
    std::mt19937 random(3);
    std::string from;
    for (int i = 0; i < 4000; ++i)
        from += "\"ställe_" + std::to_string(i) + "\":[1," + std::to_string(random() % 600) + "],";
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"", from}, {from, ""}, {from, from}, {from, from + from}, {from, "5:hello0+0;"},
    };
    for (const auto& [before, after] : cases) EXPECT_EQ(ApplyDifference(before, MakeDifference(before, after)), after);

    for (int round = 0; round < 200; ++round) {
        std::string to = from;
        for (int change = 0; change < 5; ++change) {
            const size_t place = to.find("ä", random() % (to.size() - 200));
            // Only a part of the character stays the same.
            if (change % 2)
                to.replace(place, 2, "ö");
            else
                to.replace(place, to.find("ä", place + random() % 90) - place, std::string(random() % 90, 'x'));
        }
        const std::string difference = MakeDifference(from, to);
        ASSERT_EQ(ApplyDifference(from, difference), to);
        EXPECT_LT(difference.size(), 1500u);
        EXPECT_EQ(FromJsonText<std::string>(ToJson(difference), ""), difference) << "goes through JSON";
    }
}

TEST(DifferenceTest, RefusesWhatDoesNotFit) {
    for (const char* const difference :
         {"x", "3:ab", "0:0+4;", "0:4+1;", "0:1", "0:0+1", "9999999999999999999999:", "-1:0+0;"}) {
        EXPECT_EQ(ApplyDifference("abc", difference), std::nullopt) << difference;
    }
}

}  // namespace
