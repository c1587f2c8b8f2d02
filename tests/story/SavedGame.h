#pragma once

#include <map>

#include "engine/core/Difference.h"
#include "engine/core/Json.h"
#include "engine/core/Pattern.h"

/**
 * Removes differences that mean nothing: who wrote a model and when, and the order in which the game has met what is
 * found by its name. The state one step earlier is written out, because its difference depends on names in the state.
 */
inline void MakeComparable(boost::json::value& value) {
    using namespace engine;
    if (!value.is_object()) return;
    value.as_object().erase("Metadata");
    for (auto& [key, member] : value.as_object()) {
        if (key.ends_with("ModelJson")) {
            json::value model = ParseJson(member.as_string(), key);
            MakeComparable(model);
            member = ToJson(model);
        } else {
            MakeComparable(member);
        }
        if (key != "AvatarAnimations" && key != "Database") continue;
        std::map<std::string, json::value> sorted;
        for (const auto& [name, found] : member.as_object()) sorted[name] = found;
        member = json::object(sorted.begin(), sorted.end());
    }
    json::value* const previous = value.as_object().if_contains("PrevGameStateModel");
    if (!previous || !previous->is_object()) return;
    json::value& difference = previous->at("StoryStateDifference");
    difference = ApplyDifference(value.at("CurrentStoryState").as_string(), difference.as_string()).value();
}

/**
 * A saved game as text, to compare two of them: file by file, without times, and with the ids that are made by chance
 * numbered in their order.
 */
inline std::string DescribeSavedGame(const std::map<std::string, std::string>& files) {
    using namespace engine;
    // The game asks the story for names anew after each start.
    static const Pattern asked(R"re(\\*"GetTRN\\*":\[\d+,\d+\],|"StoryState\\*": ?\\*"\w+)re");
    static const Pattern id("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[0-9a-f]{4}-[0-9a-f]{12}");
    std::string all;
    for (const auto& [file, text] : files) {
        if (file == "login") continue;
        json::value model = ParseJson(text, file);
        MakeComparable(model);
        all += file + "\n" + ToJson(model, JsonStyle::Indented) + "\n";
    }
    all = asked.Replace(all, [](std::string_view) { return ""; });
    std::map<std::string, std::string> numbers;
    return id.Replace(all, [&](std::string_view place) {
        return numbers.try_emplace(std::string(place), "#" + std::to_string(numbers.size())).first->second;
    });
}
