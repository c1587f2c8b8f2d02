#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace ink {

// Finds knots, stitches and labels by the names that a writer uses for them. Full names are "knot", "knot.stitch",
// "knot.label", "knot.stitch.label", and ".label" in the top-level text.
class PlaceNames {
  public:
    // False when the name is taken.
    bool Add(const std::string& fullName, uint32_t place) { return places_.emplace(fullName, place).second; }
    // Lets "knot.label" mean a label inside a stitch, as long as only one fits.
    void AddShortcut(const std::string& name, uint32_t place);

    // From the inside out. `section` is where the name stands: "", "knot" or "knot.stitch".
    std::optional<uint32_t> Find(std::string_view name, std::string_view section) const;

  private:
    std::unordered_map<std::string, uint32_t> places_;
    std::unordered_map<std::string, std::optional<uint32_t>> shortcuts_;
};

}  // namespace ink
