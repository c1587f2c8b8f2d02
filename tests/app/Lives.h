#pragma once

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>

namespace game {

/** How a life ends, as the exit code of its process: with the story, with a fault, or so that the next one follows. */
constexpr int ended = 0, failed = 1, died = 9;

/** Plays on the same data until a life does not just die, and says how it went. `live` gets its number, and exits. */
template <class Live>
int PlayLives(const std::string& name, uint32_t seed, int most, Live live) {
    const auto data = std::filesystem::temp_directory_path() / (name + "-" + std::to_string(getpid()));
    std::filesystem::create_directories(data);
    int status = 0, life = 0;
    const auto isOver = [&](int how) { return WIFEXITED(status) && WEXITSTATUS(status) == how; };
    do {
        if (fork() == 0) live(life, data);
        wait(&status);
    } while (++life < most && isOver(died));
    std::filesystem::remove_all(data);
    const bool isWell = isOver(ended) || isOver(died);
    std::cout << "seed " << seed << ": " << life << " lives, " << (isWell ? "well" : "failed") << std::endl;
    return !isWell;
}

}  // namespace game
