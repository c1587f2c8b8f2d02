#include <gmock/gmock.h>

#include <regex>

#include "StoryConsole.h"

using namespace game;

namespace {

/** What the player has at the end, without times, and with ids that are made by chance numbered in their order. */
std::string Describe(const StoryConsole::Save& save) {
    // The game asks for names anew after each start.
    static const std::regex asked(R"re(\\*"GetTRN\\*":\[\d+,\d+\],|"StoryState\\*": ?\\*"\w+)re");
    static const std::regex id("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[0-9a-f]{4}-[0-9a-f]{12}");
    std::string all, described;
    for (const auto& [file, text] : save) {
        if (file == "login") continue;
        json::value model = ParseJson(text, file);
        model.as_object().erase("Metadata");
        if (auto* const previous = model.as_object().if_contains("PrevGameStateModel")) {
            if (previous->is_object()) previous->as_object().erase("Metadata");
        }
        all += file + "\n" + ToJson(model, JsonStyle::Indented) + "\n";
    }
    all = std::regex_replace(all, asked, "");
    std::map<std::string, std::string> numbers;
    auto rest = all.cbegin();
    for (std::sregex_iterator found(all.begin(), all.end(), id), end; found != end; ++found) {
        const auto [number, isNew] = numbers.try_emplace(found->str(), "#" + std::to_string(numbers.size()));
        described.append(rest, (*found)[0].first) += number->second;
        rest = (*found)[0].second;
    }
    return described.append(rest, all.cend());
}

}  // namespace

// However often the game dies, the player ends up with the same as if it never had.
TEST(ResumeTest, AppliesNothingTwiceAndLosesNothing) {
    int kills = 0;
    for (const uint32_t seed : {1, 2, 3}) {
        StoryConsole::Save expected, saved;
        {
            StoryConsole console({.Seed = seed});
            ASSERT_TRUE(console.Play());
            expected = console.Saved();
        }
        std::mt19937 dice(seed);
        for (bool isOver = false; !isOver; ++kills) {
            StoryConsole console({.Seed = seed, .From = saved});
            isOver = console.Play(dice() % 8 * (dice() % 8));
            saved = console.Saved();
            ASSERT_LT(kills, 2000);
        }
        const std::string resumed = Describe(saved), through = Describe(expected);
        if (resumed != through) {
            WriteFile("/tmp/through.txt", through);
            WriteFile("/tmp/resumed.txt", resumed);
        }
        EXPECT_TRUE(resumed == through) << "after " << kills << " kills: compare /tmp/through.txt and resumed.txt";
    }
    EXPECT_GT(kills, 100);
}
