// Prints the functions that the game offers its stories, one a line, with what a story hears that is read without it:
//
//     DbLoadIntExternal(key, defaultValue) = defaultValue
#include <cctype>
#include <iostream>

#include "story/functions/SceneFunction.h"

using namespace game;

namespace {

/** "position id" becomes positionId. */
std::string ToVariable(const std::string& name) {
    std::string variable;
    bool isWord = false;
    for (const char letter : name) {
        if (letter != ' ') variable += isWord ? static_cast<char>(std::toupper(letter)) : letter;
        isWord = letter == ' ';
    }
    return variable;
}

}  // namespace

int main() {
    for (const SceneFunction* const function : SceneFunctions::All()) {
        std::string parameters, answer = function->When == SceneFunction::Mode::Instant ? "0" : "";
        for (const std::string& name : function->ParameterNames) {
            const std::string variable = ToVariable(name);
            parameters += (parameters.empty() ? "" : ", ") + variable;
            if (variable == "defaultValue") answer = variable;
        }
        std::cout << function->Id << "(" << parameters << ") = " << answer << "\n";
    }
}
