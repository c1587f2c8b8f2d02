// Plays an evening of four chapters on the real stage, says how much memory is resident at most in each, and fails when
// the fourth takes more than the second, or the end screen more than a phone can spare:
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
    /** The most in each. */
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
                chapters.push_back(0);
            }
            chapters.back() = std::max(chapters.back(), ResidentMegabytes());
        }
        Say("in chapter " + std::to_string(chapters.size()), chapters.back());
        // Whatever the game has left behind goes.
        for (const double end = Time::Now() + 5; Time::Now() < end;) app.RunFrame();
        atTheEnd = ResidentMegabytes();
        Say("at the end screen", atTheEnd);
    }
    std::filesystem::remove_all(options.Data);
    const bool isLevel = chapters.size() == 4 && chapters[3] <= chapters[1] + rounding;
    return isLevel && atTheEnd <= mostAtTheEnd + rounding ? 0 : 1;
}
