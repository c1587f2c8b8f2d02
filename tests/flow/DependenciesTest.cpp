#include <gmock/gmock.h>

#include "flow/dependencies/PersistentDependencies.h"

namespace game {
namespace {

using testing::ElementsAre;

struct DependenciesTest : testing::Test {
    std::vector<std::string> removed;
    std::map<std::string, int> importance;

    QueueablePersistentDependencies Make(int size) {
        return {size, {{"SMALL", 0}}, [this](const std::string& trn, const std::string&) { return importance[trn]; }};
    }
    template <class List>
    Connection Listen(List& list) {
        return list.OnDependencyRemoved.Subscribe([&](const std::string& trn, const std::string&) {
            // Whoever unloads it asks the list first.
            EXPECT_FALSE(list.Contains(trn));
            removed.push_back(trn);
        });
    }
};

TEST_F(DependenciesTest, AFullListLosesWhatMattersLeast) {
    auto list = Make(2);
    const Connection listening = Listen(list);
    EXPECT_TRUE(list.Add("used", "AVATAR"));
    EXPECT_FALSE(list.Add("used", "AVATAR"));
    EXPECT_TRUE(list.Add("near", "AVATAR"));
    importance = {{"used", 2}, {"near", 1}, {"next", 1}};
    EXPECT_FALSE(list.Add("far", "AVATAR"));
    EXPECT_TRUE(removed.empty());
    EXPECT_TRUE(list.Add("next", "AVATAR"));
    EXPECT_THAT(removed, ElementsAre("near"));

    EXPECT_FALSE(list.Add("any", "SMALL"));
    EXPECT_FALSE(list.Add(" ", "AVATAR"));
    list.RemoveAll();
    EXPECT_THAT(removed, ElementsAre("near", "next", "used"));
}

TEST_F(DependenciesTest, PersistentOnesStayUntilTheyAreRemoved) {
    PersistentDependencies list;
    const Connection listening = Listen(list);
    list.Add("a", "TEXTURE");
    list.Add("b", "SFX");
    list.Add("c", "SFX");
    list.Remove("b");
    list.Remove("unknown");
    EXPECT_THAT(removed, ElementsAre("b"));
    list.RemoveAll();
    EXPECT_THAT(removed, ElementsAre("b", "a", "c"));
}

}  // namespace
}  // namespace game
