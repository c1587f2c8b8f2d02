#include "engine/core/OrderedMap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace engine;

namespace {

/** The same changes to a map and to a plain list of pairs. */
TEST(OrderedMapTest, KeepsItsOrderAtEverySize) {
    std::mt19937 random(5);
    OrderedMap<std::string, int> map;
    std::vector<std::pair<std::string, int>> list;
    for (int i = 0; i < 3000; ++i) {
        const std::string key = std::to_string(random() % 400);
        const auto found = std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.first == key; });
        ASSERT_EQ(map.Contains(key), found != list.end());
        if (random() % 4 == 0) {
            EXPECT_EQ(map.Remove(key), found != list.end());
            if (found != list.end()) list.erase(found);
        } else {
            map.Set(key, i);
            found == list.end() ? (void)list.emplace_back(key, i) : (void)(found->second = i);
        }
        ASSERT_TRUE(std::equal(map.begin(), map.end(), list.begin(), list.end()));
    }
    EXPECT_GT(map.Count(), 100u);
}

}  // namespace
