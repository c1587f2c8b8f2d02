#pragma once
#include <exception>
#include <string>

#include "framework/Game.h"

namespace game {

/** The last error after which the game could not go on. In the locator. */
struct FatalErrorModel {
    /** What was tried; may be empty. */
    std::string MessageHeader;
    /** Null while there was none. */
    std::exception_ptr Exception;

    /** Header and reason, for people. */
    std::string ToText() const;
};

struct FatalError {
    /** Keeps the error and moves the game to the state FatalError, where it is told to the player. */
    static void Show(std::exception_ptr e, const std::string& messageHeader = {});
};

}  // namespace game
