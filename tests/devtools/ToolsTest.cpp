#include <gmock/gmock.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <numbers>

#include "devtools/DevelopmentScreenInitializer.h"
#include "devtools/menu/DebugCdnSettingsView.h"
#include "engine/core/Files.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Engine.h"

using namespace game;
using Kind = InputEvent::Kind;

/** Two circles without lifting the finger, and nothing else that a player's finger does. */
TEST(GestureDetectorTest, KnowsTwoCircles) {
    // C a circle, D one the other way round, U the finger leaves for a moment, L a long stroke.
    const std::pair<const char*, int> cases[] = {{"C", 0},   {"CC", 1},  {"CCC", 2}, {"DD", 1},
                                                 {"CUC", 0}, {"CDC", 0}, {"LLLL", 0}};
    for (const auto& [way, expected] : cases) {
        SCOPED_TRACE(way);
        Engine engine(1.0 / 60);
        Input::Reset();
        Screen::Set({720, 1280});
        GestureDetector detector;
        int found = 0;
        const auto move = [&](Kind what, Vec2 place) {
            Input::Feed({.What = what, .Position = place});
            engine.RunFrame();
            found += detector.IsGestureDone();
        };
        Vec2 place(560, 640);
        move(Kind::PointerDown, place);
        for (const char* part = way; *part; ++part) {
            if (*part == 'U') {
                move(Kind::PointerUp, place);
                move(Kind::PointerDown, place);
                continue;
            }
            constexpr int steps = 40;
            for (int i = 1; i <= steps; ++i) {
                const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / steps;
                const float side = *part == 'D' ? -1.0f : 1.0f;
                if (*part == 'L') {
                    place.Y += 20;
                } else {
                    place = {360 + 200 * std::cos(angle), 640 + side * 200 * std::sin(angle)};
                }
                move(Kind::PointerMove, place);
            }
        }
        EXPECT_EQ(found, expected);
    }
}

/** Only a folder that the game itself has made is emptied, and no link is followed. */
TEST(DebugCdnSettingsTest, DeletesTheGamesOwnFilesAlone) {
    namespace fs = std::filesystem;
    const fs::path root = fs::temp_directory_path() / ("own-" + std::to_string(getpid()));
    const fs::path own = root / "game", others = root / "photos";
    for (const fs::path& file :
         {own / "preferences.json", own / "save", own / "cdn/content/story.ink", others / "us.png"})
        WriteFile(file, "{}");
    fs::create_directory_symlink(others, own / "cdn/link");
    fs::create_directory_symlink(others, own / "link");

    DebugCdnSettingsView::DeleteLocalContent(others);
    DebugCdnSettingsView::DeleteLocalContent("");
    EXPECT_TRUE(fs::exists(others / "us.png"));
    const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", own.c_str(), 1);
    DebugCdnSettingsView::DeleteLocalContent(own);
    setenv("HOME", home.c_str(), 1);
    EXPECT_TRUE(fs::exists(own / "save"));

    DebugCdnSettingsView::DeleteLocalContent(own);
    std::vector<std::string> left;
    for (const auto& file : fs::directory_iterator(own)) left.push_back(file.path().filename());
    EXPECT_THAT(left, testing::ElementsAre("preferences.json"));
    EXPECT_TRUE(fs::exists(others / "us.png"));
    fs::remove_all(root);
}
