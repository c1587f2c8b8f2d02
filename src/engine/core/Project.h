#pragma once

#include <string>
#include <vector>

#include "engine/core/Json.h"

namespace engine {

/** What assets/game.json says about the game as a whole. Read at the first call; defaults when there is no such file.
 */
struct Project {
    std::string Name = "Game";
    std::string Company = "";
    std::string Version = "0.1";
    /** The first one is loaded at the start. */
    std::vector<std::string> Scenes;
    /** Names of the layers 0 to 31. */
    std::vector<std::string> Layers = {"Default"};

    static const Project& Get();
    /** Reads the file anew at the next call: the next engine may run another game. */
    static void Forget();
};
BOOST_DESCRIBE_STRUCT(Project, (), (Name, Company, Version, Scenes, Layers))

}  // namespace engine
