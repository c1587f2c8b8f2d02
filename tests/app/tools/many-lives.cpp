// Plays the whole game by itself, on the real stage with its real screens, and dies now and then:
//
//     many-lives FILE [SEED [FRAMES]]
//
// It lives for up to so many frames at a time, or for ever without FRAMES, and goes on each time with what is saved. At
// the end FILE holds the saved game as text: the same for the same seed, however often the game died.
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <random>

#include "../../story/SavedGame.h"
#include "../Player.h"
#include "app/App.h"
#include "engine/core/Files.h"
#include "engine/scene/Scenes.h"
#include "framework/models/SavedModels.h"

using namespace game;

namespace {

/** Only in a process of its own. */
[[noreturn]] void Live(const AppOptions& options, uint32_t seed, int64_t frames, const std::filesystem::path& file) {
    App app(options);
    Player player(seed);
    while (app.RunFrame()) {
        if (frames-- == 0) _exit(9);
        player.Act();
        if (Scenes::Active() == "FatalError") _exit(2);
        if (Scenes::Active() != "End") continue;
        std::map<std::string, std::string> models;
        for (const auto& model : SavedModel::All()) models[model->FileName] = model->ToJson();
        WriteFile(file, DescribeSavedGame(models));
        _exit(0);
    }
    _exit(3);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "many-lives FILE [SEED [FRAMES]]\n";
        return 2;
    }
    const uint32_t seed = count > 2 ? std::atoi(arguments[2]) : 1;
    const int64_t frames = count > 3 ? std::atoi(arguments[3]) : 0;
    AppOptions options{.Headless = true, .Stepped = true, .Width = 90, .Height = 160};
    options.Data = std::filesystem::temp_directory_path() / ("many-lives-" + std::to_string(getpid()));
    std::mt19937 dice(seed);
    int lives = 0, status = 0;
    do {
        const int64_t length = frames > 0 ? dice() % frames : -1;
        if (fork() == 0) Live(options, seed, length, arguments[1]);
        wait(&status);
    } while (++lives < 10000 && WIFEXITED(status) && WEXITSTATUS(status) == 9);
    std::filesystem::remove_all(options.Data);
    std::cout << lives << " lives, " << (WIFEXITED(status) && WEXITSTATUS(status) == 0 ? "done" : "failed") << "\n";
    return status != 0;
}
