/*
 * Tests the economy from the bottom up: the key and value database, the progress of conditions,
 * achievements that pay a reward, and items that are bought and grant things. The fixture joins a
 * real database, router and currency service, so a value saved in one place is seen to take effect
 * in another. Much of what is checked concerns state: purse, ownership and claims must follow what
 * the database holds and not what an object remembers.
 */
#include <gmock/gmock.h>

#include "framework/files/File.h"
#include "framework/models/Store.h"
#include "state/database/DbService.h"
#include "state/economy/AchievementsService.h"
#include "state/economy/Conditions.h"
#include "state/economy/CurrencyService.h"
#include "state/economy/ItemsService.h"
#include "state/models/BadgeModel.h"

using namespace game;
using testing::ElementsAre;

namespace {

struct EconomyTest : testing::Test {
    EconomyTest() {
        Debug::Configure({.LogType = LogType::Exception});
        // The members below are built before this line runs, so their constructors cannot count on
        // the Store being registered.
        Locator::Register(std::make_shared<Store>());
    }
    ~EconomyTest() override { Locator::Clear(); }

    // The conditions are pasted into the JSON as they are, so they must be a valid array; the
    // reward is always 10.
    std::shared_ptr<RuntimeAchievement> MakeAchievement(const std::string& trn, const std::string& conditions) {
        auto achievement = FromJsonText<Achievement>("{\"Reward\": 10, \"Conditions\": " + conditions + "}", trn);
        achievement.TRN = trn;
        return std::make_shared<RuntimeAchievement>(std::make_shared<Achievement>(achievement), currency, database,
                                                    false);
    }

    // Declared first because the members are built in this order, each from those above it. The
    // database works on this very state: a test below reads from it what was saved through the
    // service.
    IDbService::State state{{"currency", "0"}};
    const std::shared_ptr<IDbService> database = std::make_shared<DbService>(state);
    const std::shared_ptr<IActionRouter> router = std::make_shared<ActionRouter>();
    const std::shared_ptr<ICurrencyService> currency = std::make_shared<CurrencyServiceDB>(database, router);
};

TEST_F(EconomyTest, TheDatabaseConvertsAndTells) {
    std::vector<std::string> heard;
    const auto listening = database->RegisterListenerWithFilter(
        "^stat\\.", [&](const std::string& key, const std::string& before, const std::string& now) {
            heard.push_back(key + ":" + before + ">" + now);
            // Saves from inside a listener, to show that the nested change is told at once and
            // does not disturb the one being told.
            if (now == "7") database->Save("stat.nested", "x");
        });
    database->Save("stat.love", "7");
    database->Save("my.stat.love", "1");
    database->Save("stat.love", "7.5");
    // "my.stat.love" is not heard, as the filter is a pattern tied to the start of the key.
    // FilterKeys("love") has no such tie and finds both keys.
    EXPECT_THAT(heard, ElementsAre("stat.love:>7", "stat.nested:>x", "stat.love:7>7.5"));
    EXPECT_THAT(database->FilterKeys("love"), ElementsAre("stat.love", "my.stat.love"));

    // "7.5" is not cut down to 7: text that is no whole number gives the default.
    EXPECT_EQ(database->Load<int>("stat.love", -1), -1);
    EXPECT_EQ(database->Load<float>("stat.love"), 7.5f);
    database->Save("flag", "TRUE");
    EXPECT_TRUE(database->Load<bool>("flag"));
    EXPECT_EQ(database->Load<std::string>("nothing", "default"), "default");
}

TEST_F(EconomyTest, ConditionsAreMetOrNearlyMet) {
    // Progress runs from 0 to 1, and 1 means met. 4 of 10 gives 0.4, and 20 where at most 10 is
    // wanted gives 10 / 20 = 0.5. A number just short of a strict bound stays slightly below 1.
    // The type of the target decides how the current text is read: "5.0" fails against 5, but "5"
    // meets 5.0. An unknown comparison gives 0.
    const struct {
        const char *Current, *Comparison, *Target;
        float Progress;
    } cases[] = {
        {"4", ">=", "10", 0.4f},     {"10", ">=", "10", 1},    {"10", ">", "10", 0.9999f}, {"20", "<=", "10", 0.5f},
        {"-20", ">=", "-10", 0.99f}, {"0", "<", "0", 0},       {"5.0", ">=", "5", 0},      {"5", ">=", "5.0", 1},
        {"true", "==", "true", 1},   {"true", ">", "true", 0}, {"yes", "==", "true", 0},   {"ben", "==", "\"ben\"", 1},
        {"3", "==", "3", 1},         {"3", "about", "3", 0},
    };
    for (const auto& [current, comparison, target, progress] : cases) {
        const Condition condition{"key", comparison, ParseJson(target, "target")};
        const float found = GetConditionProgress(condition, current);
        EXPECT_NEAR(found, progress, 0.011f) << current << comparison << target;
        // The tolerance above would let 0.9999 pass for 1, so whether the condition is met is
        // compared separately.
        EXPECT_EQ(found >= 1, progress >= 1) << current << comparison << target;
    }
}

TEST_F(EconomyTest, AnAchievementPaysOnce) {
    // The open bracket in "a(1" would break a pattern, so the service has to take the keys of
    // conditions literally.
    const std::string two = R"([{"ValueKey": "a(1", "ComparisonOperator": ">=", "Target": 2},
                                {"ValueKey": "b.c", "ComparisonOperator": "==", "Target": true}])";
    // "far" has no conditions and must not count as met, or something would be available to claim
    // too early below.
    const auto service = std::make_shared<AchievementsService>(IAchievementsService::Achievements{
        {"met", MakeAchievement("met", two)}, {"far", MakeAchievement("far", "[]")}});
    Locator::Register<IAchievementsService>(service);
    int changes = 0;
    const auto listening = service->OnAchievementStatusUpdated.Subscribe([&](auto&) { ++changes; });
    database->Save("a(1", "2");
    database->Save("bxc", "true");  // The point in "b.c" stands for itself.
    database->Save("a(1", "0");     // What was met stays met.
    EXPECT_FALSE(service->AchievementsAvailableToClaim());
    database->Save("b.c", "true");
    EXPECT_TRUE(service->AchievementsAvailableToClaim());

    const auto claimed = service->GetAchievement("met");
    claimed->ClaimAchievement();
    claimed->ClaimAchievement();
    EXPECT_EQ(currency->Currency(), 10);
    // One change when the last condition is met and one for the first claim; the second claim
    // neither pays nor tells.
    EXPECT_EQ(changes, 2);

    // New achievements replace the old ones, as after a restart: these must not come back to life.
    const auto before = service->GetAchievement("far");
    service->SetAchievements({{"met", MakeAchievement("met", two)}});
    // The new object has never been claimed itself, so its status can only come from the database.
    EXPECT_EQ(service->GetAchievement("met")->Status(), AchievementStatus::Claimed);
    // Touches a key that the replaced achievement listened to; if it still did, it could write
    // over the saved status.
    database->Save("b.c", "true");
    EXPECT_EQ(*state.Find("achievements.status.met"), "claimed");
}

TEST_F(EconomyTest, AnItemIsBoughtAndGrantsWhatItHolds) {
    const auto make = [&](const char* trn, int cost, const char* grants) {
        auto item = std::make_shared<Item>(
            FromJsonText<Item>(std::string(R"({"Category": "Clothing", "Grants": )") + grants + "}", trn));
        item->TRN = trn;
        item->Cost = cost;
        return std::make_shared<RuntimeItem>(item, currency, database, router);
    };
    const auto hat = make("hat", 30, R"({"Equipment": ["hat-red"], "Scene": {"TRN": "attic"}})");
    ItemsService items({{"hat", hat}});
    int gained = 0;
    // The cast throws unless the router sends exactly an int.
    const auto listening =
        router->Subscribe("GainCurrency", [&](const std::any& amount) { gained += std::any_cast<int>(amount); });
    currency->Adjust(30);
    // The hat costs 30, and the limit itself is excluded: 30 finds nothing, 31 finds the hat.
    EXPECT_FALSE(items.ItemAvailableForPurchase(30));
    EXPECT_TRUE(items.ItemAvailableForPurchase(31));
    hat->PurchaseWithCurrency();
    // Does nothing for an item already owned, so the amount stays at 1.
    hat->ForcePurchaseIfNotOwned();
    EXPECT_EQ(hat->AmountOwned(), 1);
    EXPECT_EQ(currency->Currency(), 0);
    // Only the 30 put into the purse count as a gain; paying for the hat is not reported as one.
    EXPECT_EQ(gained, 30);
    EXPECT_TRUE(database->Load<bool>("equipment.hat-red") && database->Load<bool>("scene.attic"));
    EXPECT_TRUE(Model<BadgeModel>().IsBadgeReady("RewardBadge"));
    // The item says "Clothing", so the category is found whatever its case.
    EXPECT_EQ(items.GetItemsWithCategory("clothing").size(), 1u);
    EXPECT_TRUE(hat->RecentlyOwned());

    // The purse belongs to the state of the database, and so does what is new.
    database->SetDbState({{"currency", "5"}});
    EXPECT_EQ(currency->Currency(), 5);
    EXPECT_FALSE(hat->IsOwned() || hat->RecentlyOwned());
}

}  // namespace
