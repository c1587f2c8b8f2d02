#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "ink/Comparison.h"
#include "ink/State.h"

namespace ink {

// One's place in a changed story: finds in today's program what a saved state names as it was when it was written.
class FormerPlaces {
  public:
    // A state of another story has nothing but names in common with this one: there, a likeness means nothing.
    FormerPlaces(const Program& program, bool isOfAnotherStory);

    // A body as the state knew it, by path. All of them come before anything is looked for.
    void AddOutline(const std::string& path, const std::string& outline) { outlines_.emplace(path, outline); }
    bool HasOutlines() const { return !outlines_.empty(); }

    struct FormerBody {
        uint32_t Now;
        std::optional<Comparison> Statements;  // none in states without outlines
        bool IsChanged = false;
    };
    // Null when not even its knot is left.
    const FormerBody* FindBody(std::string_view path);

    struct Place {
        uint32_t Body;
        uint32_t Code;
        bool IsOwn;  // else it is only near
    };
    // `held` is how many values the line holds that was left there half-way; NONE stands for any number. `line` is the
    // path of the last one, if the story had ended behind it.
    std::optional<Place> FindPlace(std::string_view path, uint32_t held, bool isAhead = false,
                                   std::string_view line = {});
    // The choice in today's program that the state names like this.
    std::optional<uint32_t> FindChoice(std::string_view name);
    // The tally in today's program that the state names like this.
    std::optional<uint32_t> FindTally(std::string_view name);
    // The place in today's program that writers name like this.
    std::optional<uint32_t> FindTarget(std::string_view name) const;

    // A state without outlines knows its place by numbers only, but also what was said last. When something else stands
    // there now, the story goes on behind that line. `previous` ran last, `at` was to follow.
    void Reorient(std::string_view previous, std::string_view at, FlowState& flow) const;

  private:
    std::optional<uint32_t> FindAlike(std::string_view outline) const;

    const Program& program_;
    const bool isOfAnotherStory_;
    std::unordered_map<std::string_view, uint32_t> tallies_;                // by their names
    std::unordered_map<uint32_t, uint32_t> choices_;                        // by their places
    std::map<std::pair<uint32_t, uint32_t>, uint32_t> choicesByStatement_;  // and body
    std::unordered_map<std::string, std::string> outlines_;
    std::unordered_map<std::string, std::optional<FormerBody>> formerBodies_;
};

}  // namespace ink
