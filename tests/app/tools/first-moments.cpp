// Says how long a player waits for the menu at the second start, and for the first line after "Continue", besides what
// splashes, bars and fades take by themselves: with a clock that is stepped they take no time.
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <iostream>

#include "../Player.h"
#include "app/App.h"

using namespace game;

namespace {

double Now() { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); }

bool IsLineThere() {
    if (Scenes::Active() != "Game" || Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID)) {
        return false;
    }
    for (const auto& [layer, model] : Model<DialogueConversationsModel>().Conversations) {
        if (model->PendingDialogue) return true;
    }
    return false;
}

bool IsMenuThere() {
    if (Scenes::Active() != "MainMenu") return false;
    const auto screens = Locator::Get<IScreenManager>();
    return !screens->IsScreenOpened(ScreenId::LOADING_SCREEN_ID) && screens->IsScreenOpened(ScreenId::MAIN_MENU);
}

/** One life: up to the first line, or with a few lines more. */
int Live(const std::string& data, double start, bool isFirst) {
    AppOptions options{.Headless = true, .Stepped = true, .Data = data};
    App app(options);
    const double opened = Now();
    while (app.RunFrame() && !IsMenuThere()) {
    }
    const double menu = Now();
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
    while (app.RunFrame() && !IsLineThere()) {
    }
    const double line = Now();
    if (isFirst) {
        Player player(1);
        for (int i = 0; i < 3000 && app.RunFrame(); ++i) player.Act();
        return 0;
    }
    std::cerr << "WAIT display " << opened - start << " s, menu " << menu - start << " s, first line " << line - menu
              << " s\n";
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 4) return Live(arguments[1], std::atof(arguments[2]), std::strcmp(arguments[3], "first") == 0);
    const std::string data = std::filesystem::temp_directory_path() / ("first-moments-" + std::to_string(getpid()));
    for (const char* const life : {"first", "second", "third"}) {
        const std::string start = std::to_string(Now());
        const pid_t child = fork();
        if (child == 0) {
            execl("/proc/self/exe", arguments[0], data.c_str(), start.c_str(), life, nullptr);
            _exit(1);
        }
        int status = 0;
        waitpid(child, &status, 0);
    }
    std::filesystem::remove_all(data);
}
