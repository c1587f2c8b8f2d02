// Plays an evening on the real stage, says how much memory is resident at most in each chapter, and fails when
// something stays: the fourth takes clearly more than the second, or the end screen little less than the chapters.
//
//     evening-memory [SEED]
//
// The end screen should stay below 140 MB. On a machine without a GPU about 40 MB of it are the driver that draws in
// its place, and libraries; they differ from machine to machine, so only growth is a failure.
#include <unistd.h>

#include <iostream>

#include "../Player.h"
#include "../Resident.h"
#include "app/App.h"
#include "state/flow/IGameSceneService.h"

using namespace game;

namespace {

/** Limits as parts of the second chapter's memory. */
constexpr double mostInTheFourth = 1.12, mostAtTheEnd = 0.9;

void Say(const std::string& when, double megabytes) {
    std::cerr << "evening-memory: " << when << ": " << std::lround(megabytes) << " MB\n";
}

/** Gives whatever was left behind the time to go. */
void Rest(App& app) {
    for (const double end = Time::Now() + 5; Time::Now() < end;) app.RunFrame();
}

/** Waits for the menu, so that memory is always measured at the same place. */
void SayInTheMenu(App& app, size_t chapter) {
    const auto isThere = [] {
        return Scenes::Active() == "MainMenu" &&
               !Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID);
    };
    while (!isThere()) app.RunFrame();
    Rest(app);
    Say("in the menu after chapter " + std::to_string(chapter), Resident().Now);
}

}  // namespace

int main(int count, char** arguments) {
    AppOptions options{.Headless = true, .Stepped = true};
    options.Data = std::filesystem::temp_directory_path() / ("evening-memory-" + std::to_string(getpid()));
    /** The most memory in each chapter. */
    std::vector<double> chapters(1);
    double atTheEnd = 0;
    {
        App app(options);
        Player player(count > 1 ? std::atoi(arguments[1]) : 1);
        while (app.RunFrame() && Scenes::Active() != "End") {
            player.Act();
            if (Time::Frame() % 30 != 0 || Scenes::Active() != "Game") continue;
            if (Model<ProgressModel>().CompletedChapterTRNs.size() >= chapters.size()) {
                Say("in chapter " + std::to_string(chapters.size()), chapters.back());
                Locator::Get<IGameSceneService>()->Exit(GameTriggers::GoToMenu);
                SayInTheMenu(app, chapters.size());
                chapters.push_back(0);
                continue;
            }
            chapters.back() = std::max(chapters.back(), Resident().Now);
        }
        Say("in chapter " + std::to_string(chapters.size()), chapters.back());
        Rest(app);
        atTheEnd = Resident().Now;
        Say("at the end screen", atTheEnd);
        Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::GoToMenu);
        SayInTheMenu(app, chapters.size());
    }
    std::filesystem::remove_all(options.Data);
    if (chapters.size() < 4) return 1;
    return chapters[3] <= chapters[1] * mostInTheFourth && atTheEnd <= chapters[1] * mostAtTheEnd ? 0 : 1;
}
