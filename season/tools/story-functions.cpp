// Prints the functions that the game offers its stories, one a line, with what a story hears that is read without it,
// and behind // what each parameter takes:
//
//     DbLoadIntExternal(key, defaultValue) = defaultValue // text, number
//     CloseDialogueByConversationLayerExternal(conversationLayer) =  // inside|outside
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

const char* KindOf(ink::Story::Parameter parameter) {
    static constexpr const char* KINDS[] = {"anything", "boolean", "number", "number", "text", "name"};
    return KINDS[static_cast<int>(parameter)];
}

}  // namespace

int main() {
    for (const SceneFunction* const function : SceneFunctions::All()) {
        std::string parameters, kinds, answer = function->When == SceneFunction::Mode::Instant ? "0" : "";
        for (size_t i = 0; i < function->Parameters.size(); ++i) {
            const std::string variable = ToVariable(function->ParameterNames[i]), &texts = function->ParameterTexts[i];
            const char* const comma = i == 0 ? "" : ", ";
            parameters += comma + variable;
            kinds += comma + (texts.empty() ? KindOf(function->Parameters[i]) : texts);
            if (variable == "defaultValue") answer = variable;
        }
        std::cout << function->Id << "(" << parameters << ") = " << answer << " // " << kinds << "\n";
    }
}
