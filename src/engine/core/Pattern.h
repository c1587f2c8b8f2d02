#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/**
 * A regular expression in ECMAScript's form. The standard library's own takes seconds to compile in each file that uses
 * it.
 */
class Pattern {
  public:
    /** Throws when this is no regular expression. */
    explicit Pattern(const std::string& expression);

    /** The text that the whole expression fits, then those of its groups. */
    using Match = std::vector<std::string_view>;
    /** The first match; empty when there is none. */
    Match Find(std::string_view text) const;
    std::vector<Match> FindAll(std::string_view text) const;
    /** The text with each match replaced by what `with` makes of it. */
    std::string Replace(std::string_view text, const std::function<std::string(std::string_view place)>& with) const;

  private:
    struct Expression;
    std::shared_ptr<const Expression> expression_;
};

}  // namespace engine
