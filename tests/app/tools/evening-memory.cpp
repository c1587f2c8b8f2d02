// Plays an evening of four chapters on the real stage, says how much memory is resident after each, and fails when it
// grows from chapter to chapter, or when the end screen takes more than a phone can spare:
//
//     evening-memory [SEED]
//
// On a machine without a GPU about 95 MB of it are the driver that draws in its place, and libraries.
#include <unistd.h>

#include <fstream>
#include <iostream>

#include "../Player.h"
#include "app/App.h"

using namespace game;

namespace {

constexpr double mostAtTheEnd = 180, rounding = 12;

double ResidentMegabytes() {
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

void Say(const std::string& when, double megabytes) {
    std::cerr << "evening-memory: " << when << ": " << std::lround(megabytes) << " MB\n";
}

}  // namespace

int main(int count, char** arguments) {
    AppOptions options{.Headless = true, .Stepped = true};
    options.Data = std::filesystem::temp_directory_path() / ("evening-memory-" + std::to_string(getpid()));
    std::vector<double> chapters;
    double atTheEnd = 0, most = 0;
    {
        App app(options);
        Player player(count > 1 ? std::atoi(arguments[1]) : 1);
        double now = 0;
        while (app.RunFrame() && Scenes::Active() != "End") {
            player.Act();
            if (Time::Frame() % 30 != 0 || Scenes::Active() != "Game") continue;
            if (Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID)) continue;
            if (Model<ProgressModel>().CompletedChapterTRNs.size() > chapters.size()) {
                chapters.push_back(now);
                Say("after chapter " + std::to_string(chapters.size()), now);
            }
            now = ResidentMegabytes();
            most = std::max(most, now);
        }
        chapters.push_back(now);
        Say("after chapter " + std::to_string(chapters.size()), now);
        // Whatever the game has left behind goes.
        for (const double end = Time::Now() + 5; Time::Now() < end;) app.RunFrame();
        atTheEnd = ResidentMegabytes();
        Say("at the end screen", atTheEnd);
        Say("at most", most);
    }
    std::filesystem::remove_all(options.Data);
    const bool isLevel = chapters.size() >= 4 && chapters.back() <= chapters[1] + rounding;
    return isLevel && atTheEnd <= mostAtTheEnd ? 0 : 1;
}
