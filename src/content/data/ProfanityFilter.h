#pragma once

#include "framework/services/Modules.h"

namespace game {

struct ProfanitiesConfiguration {
    /**
     * Each a word, or an expression for words, which needs no variants with figures, signs, accents or katakana. A word
     * that is also a name stands between `^` and `$`: alone it is refused, but "Kurt Heeb" may be called so.
     */
    std::vector<std::string> ProfanitiesToFilter;
};
BOOST_DESCRIBE_STRUCT(ProfanitiesConfiguration, (), (ProfanitiesToFilter))

/** Finds forbidden words in what the player typed: whole words, in any case and alphabet, also "w_o.r d5". */
class ProfanityFilterService {
  public:
    /** Entries that are no valid expression are logged and left out. */
    explicit ProfanityFilterService(const ProfanitiesConfiguration& configuration);
    ~ProfanityFilterService();
    bool FilterProfanity(const std::string& text) const;

  private:
    struct Pattern;
    std::unique_ptr<Pattern> pattern_;
};

}  // namespace game
