// Says how long a player waits for the menu at the second start, and for the first line after "Continue", besides what
// splashes, bars and fades take by themselves: with a clock that is stepped they take no time. On a busy machine the
// work of the main thread says more than the time that passed.
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstring>

#include "../Player.h"
#include "app/App.h"

using namespace game;

namespace {

struct Moment {
    double Passed = std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
    double Worked = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    }();
};

void Say(const char* what, const Moment& from, const Moment& to) {
    std::fprintf(stderr, "first-moments: %s after %.2f s, %.2f s of work\n", what, to.Passed - from.Passed,
                 to.Worked - from.Worked);
}

bool IsMenuThere() {
    if (Scenes::Active() != "MainMenu") return false;
    const auto screens = Locator::Get<IScreenManager>();
    return !screens->IsScreenOpened(ScreenId::LOADING_SCREEN_ID) && screens->IsScreenOpened(ScreenId::MAIN_MENU);
}

bool IsLineThere() {
    if (Scenes::Active() != "Game") return false;
    const auto& conversations = Model<DialogueConversationsModel>().Conversations;
    return std::any_of(conversations.begin(), conversations.end(),
                       [](const auto& conversation) { return conversation.second->PendingDialogue; });
}

void Live(const std::string& data, const Moment& start, bool isFirst) {
    App app({.Headless = true, .Stepped = true, .Data = data});
    while (!IsMenuThere()) app.RunFrame();
    const Moment menu;
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
    while (!IsLineThere()) app.RunFrame();
    const Moment line;
    if (isFirst) {
        Player player(1);
        for (int i = 0; i < 3000 && app.RunFrame(); ++i) player.Act();
    } else {
        Say("the menu", start, menu);
        Say("the first line", menu, line);
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 4) {
        Live(arguments[1], {.Passed = std::atof(arguments[2]), .Worked = 0}, std::strcmp(arguments[3], "first") == 0);
        return 0;
    }
    const std::string data = std::filesystem::temp_directory_path() / ("first-moments-" + std::to_string(getpid()));
    int status = 0;
    for (const char* const life : {"first", "second"}) {
        const std::string start = std::to_string(Moment().Passed);
        if (fork() == 0) {
            execl("/proc/self/exe", arguments[0], data.c_str(), start.c_str(), life, nullptr);
            _exit(1);
        }
        wait(&status);
        if (status != 0) break;
    }
    std::filesystem::remove_all(data);
    return status != 0;
}
