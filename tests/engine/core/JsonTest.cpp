#include "engine/core/Json.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

enum class Kind { Plain = 1, Shiny = 4 };
BOOST_DESCRIBE_ENUM(Kind, Plain, Shiny)

struct Base {
    std::string TRN;
};
BOOST_DESCRIBE_STRUCT(Base, (), (TRN))

struct Item : Base {
    int Cost = 5;
    float Scale = 1;
    std::optional<double> Weight;
    std::vector<std::string> Tags;
    OrderedMap<Kind, int64_t> Counts;
    Kind Type = Kind::Plain;
};
BOOST_DESCRIBE_STRUCT(Item, (Base), (Cost, Scale, Weight, Tags, Counts, Type))

/** Reading or writing such a record, or one that is built on it, stops the build. */
struct Forgetful {
    std::optional<int> Known;
    bool IsForgotten = false;
};
BOOST_DESCRIBE_STRUCT(Forgetful, (), (Known))
struct Heir : Forgetful {};
BOOST_DESCRIBE_STRUCT(Heir, (Forgetful), ())
static_assert(!detail::WhollyDescribed<Forgetful> && !detail::WhollyDescribed<Heir>);

TEST(JsonTest, RecordsSurviveTheirText) {
    const auto item = FromJsonText<Item>(
        R"({"trn": "a:\u00e9\"", "unknown": {}, "Scale": 0.1, "Counts": {"shiny": 9007199254740993, "Plain": 1}, "Type": "Shiny"})",
        "x");
    EXPECT_EQ(item.Cost, 5) << "absent members keep their value";
    EXPECT_EQ(item.Type, Kind::Shiny);
    const std::string text = ToJson(item);
    EXPECT_EQ(text,
              "{\"TRN\":\"a:\u00e9\\\"\",\"Cost\":5,\"Scale\":0.1,\"Weight\":null,\"Tags\":[],"
              "\"Counts\":{\"Shiny\":9007199254740993,\"Plain\":1},\"Type\":4}");
    EXPECT_EQ(ToJson(FromJsonText<Item>(ToJson(item, JsonStyle::Indented), "x")), text);
}

TEST(JsonTest, ExactNamesWinOverOtherCases) {
    EXPECT_EQ(FromJsonText<Item>(R"({"COST": 1, "Cost": 2, "cost": 3})", "x").Cost, 2);
}

TEST(JsonTest, WhatIsWrittenCanBeRead) {
    const std::string good = "a\u00e9\u20ac\U0001F682";
    for (const char* broken :
         {"\xff", "\xc3", "\xe2\x82", "\xed\xa0\x80", "\xf0\x9f\x9a", "\xc0\x80", "\xf5\x80\x80\x80"}) {
        const auto text = FromJsonText<std::string>(ToJson(good + broken + "z"), "x");
        EXPECT_TRUE(text.starts_with(good + "\uFFFD")) << text;
        EXPECT_TRUE(text.ends_with("z")) << text;
    }
    // Every character has to survive at every place in a text.
    std::string all = good;
    for (char c = 1; c < 127; ++c) all += c;
    for (int shift = 0; shift < 8; ++shift, all = "x" + all) {
        const std::string written = ToJson(all);
        EXPECT_EQ(FromJsonText<std::string>(written, "x"), all) << written;
    }
    EXPECT_EQ(FromJsonText<Item>(ToJson(Item{.Scale = std::numeric_limits<float>::quiet_NaN()}), "x").Scale, 1);
}

TEST(JsonTest, ErrorsNameTheirPlace) {
    const auto error = [](const char* text) -> std::string {
        try {
            FromJsonText<std::vector<Item>>(text, "items.json");
        } catch (const JsonError& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_EQ(error(R"([{}, {"Tags": ["a", 3]}])"), "items.json: [1].Tags[1]: expected a text, found 3");
    EXPECT_EQ(error(R"([{"Cost": 1.5}])"), "items.json: [0].Cost: expected a whole number, found 1.5");
    EXPECT_THAT(error("[\n  {]"), testing::StartsWith("items.json:2:4: "));
}

}  // namespace
