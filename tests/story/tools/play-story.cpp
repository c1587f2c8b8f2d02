// Plays the season on the console, with players who choose by the dice:
//
//     play-story [PLAYERS [FIRST-SEED [LANGUAGE]]]     one player is read aloud, of more only the sums are told
#include <iostream>

#include "../StoryConsole.h"

int main(int count, char** arguments) {
    const int players = count > 1 ? std::atoi(arguments[1]) : 1;
    const int first = count > 2 ? std::atoi(arguments[2]) : 1;
    const auto language = count > 3 ? game::EnumFromName<game::Languages>(arguments[3]) : game::Languages::en_US;
    int unfinished = 0;
    size_t lines = 0;
    const auto start = std::chrono::steady_clock::now();
    for (int player = first; player < first + players; ++player) {
        StoryConsole console({.Seed = static_cast<uint32_t>(player), .Language = language.value()});
        if (!console.Play() || !console.Errors.empty()) {
            ++unfinished;
            std::cout << "Player " << player << " ended with " << console.Transcript.back() << "\n";
        }
        lines += console.Transcript.size();
        for (const auto& line : console.Transcript) {
            if (players == 1) std::cout << line << "\n";
        }
    }
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    std::cout << players << " players, " << lines << " lines and choices, " << seconds.count() << " s, " << unfinished
              << " with errors or unfinished\n";
    return unfinished > 0;
}
