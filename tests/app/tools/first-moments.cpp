// Says how long a player waits at a later start until the menu is ready, and for the first line after "Continue", at
// several places of the story:
//
//     first-moments [PLACES] [--window]
//
// The time that the loading screen takes to go when all is ready (its bar runs to the end and it fades) does not count;
// what goes on meanwhile costs nobody anything. Beside the time that passed stands that of the processor, on the main
// thread and on all: on a busy machine it says more. Then comes the most memory that was resident meanwhile.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

#include "../Moments.h"
#include "../Resident.h"
#include "app/App.h"
#include "state/flow/LoadingModel.h"
#include "ui/menu/interstitials/Interstitial.h"

using namespace game;

namespace {

/** Lets the game run until there is something to see, and says how long that took. */
template <class Condition>
void Await(App& app, const char* what, const Moment& from, Condition isThere) {
    const auto isCovered = [] { return Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID); };
    Moment closing;
    double uncovering = 0;
    for (bool wasClosing = false; !isThere() || isCovered();) {
        app.RunFrame();
        const bool isClosing = !Locator::GetAll<Store>().empty() && Model<LoadingModel>().IsClosing;
        if (isClosing && !wasClosing) closing = {};
        if (!isClosing && wasClosing) uncovering += Moment().Passed - closing.Passed;
        wasClosing = isClosing;
    }
    const Moment to;
    std::fprintf(stderr, "first-moments: %s after %.3f s; %.3f s of the main thread, %.3f s of all; at most %.0f MB\n",
                 what, to.Passed - from.Passed - uncovering, to.Main - from.Main, to.All - from.All, Resident().Most);
    Resident::ForgetMost();
}

/** Somebody plays for a while and leaves. */
void Play(const std::string& data, uint32_t seed) {
    App app({.Headless = true, .Stepped = true, .Data = data});
    Player player(seed);
    for (int i = 0; i < 3000 && app.RunFrame(); ++i) player.Act();
}

void Return(const std::string& data, const Moment& start, bool isWindow) {
    App app({.Headless = !isWindow, .Data = data});
    Await(app, "the menu", start, IsMenuThere);
    // After the end of the season, there is no "Continue".
    if (Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::END_INTERSTITIAL)) return;
    const Moment pressed;
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
    Await(app, "the first line", pressed, IsLineThere);
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 5) {
        const Moment start{.Passed = std::atof(arguments[3]), .Main = 0, .All = 0};
        if (std::strcmp(arguments[1], "play") == 0) Play(arguments[2], std::atoi(arguments[4]));
        if (std::strcmp(arguments[1], "return") == 0) Return(arguments[2], start, std::atoi(arguments[4]) != 0);
        return 0;
    }
    int places = 1;
    bool isWindow = false;
    for (int i = 1; i < count; ++i) {
        std::strcmp(arguments[i], "--window") == 0 ? void(isWindow = true) : void(places = std::atoi(arguments[i]));
    }
    const std::string data = std::filesystem::temp_directory_path() / ("first-moments-" + std::to_string(getpid()));
    int status = 0;
    for (int life = 0; life < 2 * places && status == 0; ++life) {
        const bool isReturn = life % 2 != 0;
        const std::string start = std::to_string(Clock(CLOCK_MONOTONIC));
        const std::string number = std::to_string(isReturn ? isWindow : life);
        if (fork() == 0) {
            execl("/proc/self/exe", arguments[0], isReturn ? "return" : "play", data.c_str(), start.c_str(),
                  number.c_str(), nullptr);
            _exit(1);
        }
        wait(&status);
    }
    std::filesystem::remove_all(data);
    return status != 0;
}
