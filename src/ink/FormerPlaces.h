#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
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

    struct FormerBody {
        uint32_t Now;
        std::optional<Comparison> Statements;  // none when they have not changed
    };
    // Null when not even its knot is left.
    const FormerBody* FindBody(std::string_view path);

    struct Place {
        uint32_t Body;
        uint32_t Code;
        std::vector<uint32_t> Steps;  // the statements that are left behind
        bool IsOwn;                   // else what the frame has called, or half of a line, means nothing any more
    };
    // Where a frame goes on that was at `path`, had come through these statements of its body and, when it was calling,
    // is in the last one. `held` is how many values the line holds that was left there half-way; NONE stands for any
    // number.
    std::optional<Place> FindPlace(std::string_view path, uint32_t held, bool isCalling,
                                   std::span<const uint32_t> steps);
    // Whether a place lies in front of calls that were made.
    bool IsBack() const { return isBack_; }
    // The code at which a statement begins.
    uint32_t StartOf(uint32_t body, uint32_t statement) const;
    // The choice in today's program that the state names like this.
    std::optional<uint32_t> FindChoice(std::string_view name);
    // The tally in today's program that the state names like this.
    std::optional<uint32_t> FindTally(std::string_view name);
    // The place in today's program that writers name like this.
    std::optional<uint32_t> FindTarget(std::string_view name) const;

  private:
    std::optional<uint32_t> FindAlike(std::string_view outline) const;
    bool IsTranslated();
    // The code right behind the line, or the call, that a statement is.
    uint32_t EndOf(uint32_t body, uint32_t statement, bool isCall) const;

    const Program& program_;
    const bool isOfAnotherStory_;
    std::unordered_map<std::string_view, uint32_t> tallies_;                // by their names
    std::unordered_map<uint32_t, uint32_t> choices_;                        // by their places
    std::map<std::pair<uint32_t, uint32_t>, uint32_t> choicesByStatement_;  // and body
    std::unordered_map<std::string, std::string> outlines_;
    std::optional<bool> isTranslated_;
    bool isBack_ = false;
    std::unordered_map<std::string, std::optional<FormerBody>> formerBodies_;
};

}  // namespace ink
