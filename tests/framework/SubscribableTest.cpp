/*
 * Pins down how observable values and collections tell their subscribers about changes, and how
 * they are read from and written to JSON. Subscribers append what they hear to lists, so both the
 * number and the order of notifications can be compared. A subscription lasts as long as the
 * connection returned for it, which is why the tests keep connections in named variables. Reading
 * JSON or assigning a whole model changes values in place and keeps the subscribers.
 */
#include "framework/models/Subscribable.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace game;
using testing::ElementsAre;

namespace {

struct Model {
    SubscribableValue<std::string> Stitch;
    SubscribableValue<double> Volume{0.5};
    SubscribableValue<bool> On{true};
    // Unlike the bare values above, the boxed one is stored in JSON as an object: {"Value":true}
    // instead of true.
    BoxedSubscribableValue<bool> ForceFlush;
};
BOOST_DESCRIBE_STRUCT(Model, (), (Stitch, Volume, On, ForceFlush))

struct Odd {
    SubscribableValue<double> Number;
    SubscribableValue<std::optional<int>> Maybe;
    SubscribableValue<std::string> Text;
};
BOOST_DESCRIBE_STRUCT(Odd, (), (Number, Maybe, Text))

TEST(SubscribableTest, OnlyDifferentValuesAreToldAndNestedOnesComeFirst) {
    SubscribableValue<double> value(1);
    std::vector<double> a, b;
    const auto first = value.Subscribe([&](double now) {
        a.push_back(now);
        // Sets a new value while 2 is still being told. The nested round for 3 runs to its end
        // before the outer one goes on, so the second subscriber hears 3 before 2, although 3 is
        // the value that remains.
        if (now == 2) value.SetValue(3);
    });
    const auto second = value.SubscribeAndInvoke([&](double now) { b.push_back(now); });
    value.SetValue(1);
    value.SetValue(2);
    // The value is 3 already, so SetValue would stay silent; the forced change is told all the
    // same.
    value.ForceValueChange(3);
    value.SetValue(NAN);
    // NaN is not equal to itself, so a plain comparison would report this as a change. It counts
    // as the same value and is told once.
    value.SetValue(NAN);
    EXPECT_THAT(a, ElementsAre(2, 3, 3, testing::IsNan()));
    EXPECT_THAT(b, ElementsAre(1, 3, 2, 3, testing::IsNan()));
}

TEST(SubscribableTest, SubscriptionsEndWithTheirConnection) {
    SubscribableValue<int> value;
    int calls = 0;
    Connection later;
    {
        const auto connection = value.Subscribe([&](int) {
            ++calls;
            // A subscriber added during a notification does not hear the change in progress, so
            // calls is 1 after the first assignment. When the block ends the outer subscription
            // ends too, and the value 2 reaches just the inner one: 1 + 10 = 11.
            later = value.Subscribe([&](int) { calls += 10; });
        });
        value = 1;
        EXPECT_EQ(calls, 1);
    }
    value = 2;
    EXPECT_EQ(calls, 11);
}

TEST(SubscribableTest, FilesHoldBareValuesAndKeepSubscribers) {
    Model model;
    std::vector<double> heard;
    const auto listening = model.Volume.Subscribe([&](double volume) { heard.push_back(volume); });
    // Volume is 0.5 already, so reading it tells nobody. Fields that the text leaves out, like On,
    // keep their values.
    ReadJson(ParseJson(R"({"Stitch": "a.b", "Volume": 0.5, "ForceFlush": {"Value": true}})", ""), model);
    EXPECT_TRUE(heard.empty());
    ReadJson(ParseJson(R"({"Volume": 1.0})", ""), model);
    EXPECT_THAT(heard, ElementsAre(1));
    EXPECT_EQ(ToJson(model), R"({"Stitch":"a.b","Volume":1.0,"On":true,"ForceFlush":{"Value":true}})");
    // Types are matched strictly: the integer 1 is refused for a double, which is why 1.0 is
    // written with its fraction.
    for (const char* wrong : {R"({"Volume": 1})", R"({"On": null})", R"({"Stitch": 1})"}) {
        EXPECT_THROW(ReadJson(ParseJson(wrong, ""), model), JsonError) << wrong;
    }
    model = Model();
    EXPECT_THAT(heard, ElementsAre(1, 0.5));
}

TEST(SubscribableTest, WhatIsWrittenCanBeRead) {
    Odd odd;
    // JSON has no NaN, and a lone 0xff byte is not UTF-8. The written text must still be readable,
    // so they come back as 0 and as the replacement character.
    odd.Number = NAN;
    odd.Text = "\xff";
    const auto read = FromJsonText<Odd>(ToJson(odd), "odd");
    EXPECT_EQ(read.Number, 0);
    EXPECT_EQ(read.Maybe.Value(), std::nullopt);
    EXPECT_EQ(read.Text.Value(), "\uFFFD");
    odd.Maybe = 3;
    EXPECT_EQ(FromJsonText<Odd>(ToJson(odd), "odd").Maybe.Value(), 3);
}

TEST(SubscribableTest, CollectionsReportEveryChange) {
    SubscribableList<std::string> list;
    std::vector<std::string> heard;
    const auto note = [&](CollectionEvent event, const std::string& item) {
        // Notes the event's number before the item. Setting "x" over an equal "x" is still
        // reported, as "3x"; overwriting the whole list gives one "0" with an empty item. The
        // failed removals add nothing.
        heard.push_back(std::to_string(static_cast<int>(event)) + item);
    };
    const auto a = list.Subscribe(note);
    list.Add("x");
    list.Insert(0, "y");
    list.Set(1, "x");
    list.RemoveAt(0);
    EXPECT_FALSE(list.Remove("z"));
    list.Overwrite({"p", "q"});
    EXPECT_THROW(list.RemoveAt(2), std::out_of_range);
    EXPECT_THAT(heard, ElementsAre("1x", "1y", "3x", "2y", "0"));
    EXPECT_THAT(list.ToList(), ElementsAre("p", "q"));

    heard.clear();
    SubscribableDictionary<std::string, std::string> map;
    const auto b = map.Subscribe([&](CollectionEvent event, auto& key, auto& value) { note(event, key + value); });
    map.Add("k", "1");
    // Setting an existing key reports event 0 with the new value. The refused additions after it
    // stay silent, and Remove reports the value that was last stored, "2k2".
    map.Set("k", "2");
    EXPECT_FALSE(map.TryAdd("k", "3"));
    EXPECT_THROW(map.Add("k", "3"), std::invalid_argument);
    EXPECT_TRUE(map.Remove("k"));
    map.Clear();
    EXPECT_THAT(heard, ElementsAre("1k1", "0k2", "2k2", "0"));
}

}  // namespace
