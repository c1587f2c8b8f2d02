#include <gmock/gmock.h>

#include "SavedGame.h"
#include "StoryConsole.h"

// However often the game dies, the player ends up with the same as if it never had.
TEST(ResumeTest, AppliesNothingTwiceAndLosesNothing) {
    int kills = 0;
    for (const uint32_t seed : {1, 2, 3}) {
        StoryConsole::Save expected, saved;
        {
            StoryConsole console({.Seed = seed});
            ASSERT_TRUE(console.Play());
            expected = console.Saved();
            EXPECT_LT(game::Model<game::GameStateModel>().Blobs.Count(), 10u) << "saves grow with every line";
        }
        std::mt19937 dice(seed);
        for (bool isOver = false; !isOver; ++kills) {
            StoryConsole console({.Seed = seed, .From = saved});
            isOver = console.Play(dice() % 8 * (dice() % 8));
            saved = console.Saved();
            ASSERT_LT(kills, 2000);
        }
        const std::string resumed = DescribeSavedGame(saved), through = DescribeSavedGame(expected);
        if (resumed != through) {
            game::WriteFile("/tmp/through.txt", through);
            game::WriteFile("/tmp/resumed.txt", resumed);
        }
        EXPECT_TRUE(resumed == through) << "after " << kills << " kills: compare /tmp/through.txt and resumed.txt";
    }
    EXPECT_GT(kills, 100);
}

// Every language is a story of its own, and yet the player goes on in it at the same line, and reads nothing else.
TEST(ResumeTest, GoesOnInAnotherLanguage) {
    using game::Languages;
    constexpr Languages languages[] = {Languages::en_US, Languages::de_DE, Languages::ja_JP};
    constexpr uint32_t seed = 14;
    std::vector<int> choices;
    std::vector<std::string> speakers;
    std::set<std::string> lines;
    const auto speakersOfHistory = [] {
        std::vector<std::string> names;
        for (const auto& line : game::Model<game::GameStateModel>().DialogueHistoryList) names.push_back(line.Key);
        return names;
    };
    for (const Languages language : languages) {
        StoryConsole console({.Seed = seed, .Language = language});
        ASSERT_TRUE(console.Play());
        choices = game::Model<game::GameStateModel>().SelectedChoices;
        speakers = speakersOfHistory();
        lines.insert(console.Transcript.begin(), console.Transcript.end());
    }
    StoryConsole::Save saved;
    std::mt19937 dice(seed);
    for (int life = 0;; ++life) {
        StoryConsole console({.Seed = seed, .From = saved, .Language = languages[life % 3]});
        const bool isOver = console.Play(20 + dice() % 300);
        ASSERT_THAT(console.Errors, testing::IsEmpty()) << "in life " << life;
        for (const auto& line : console.Transcript) EXPECT_TRUE(lines.contains(line)) << line;
        saved = console.Saved();
        if (isOver) {
            EXPECT_EQ(game::Model<game::GameStateModel>().SelectedChoices, choices);
            EXPECT_EQ(speakersOfHistory(), speakers) << "the history has each line once";
            break;
        }
        ASSERT_LT(life, 500);
    }
}
