#include "story/functions/SceneFunction.h"

#include "framework/TextCase.h"

namespace game {

namespace {

std::map<std::string, SceneFunction>& Registered() {
    static std::map<std::string, SceneFunction> functions;
    return functions;
}

}  // namespace

void SceneFunctions::Register(SceneFunction function) {
    std::string key = ToLower(function.Id);
    Registered().insert_or_assign(std::move(key), std::move(function));
}

const SceneFunction* SceneFunctions::Find(std::string_view id) {
    const auto found = Registered().find(ToLower(std::string(id)));
    return found == Registered().end() ? nullptr : &found->second;
}

std::vector<const SceneFunction*> SceneFunctions::All() {
    std::vector<const SceneFunction*> all;
    for (const auto& [key, function] : Registered()) all.push_back(&function);
    return all;
}

}  // namespace game
