#pragma once

#include "framework/services/Modules.h"

namespace game {

struct ProfanitiesConfiguration {
    /** Each a word, or an expression for words. */
    std::vector<std::string> ProfanitiesToFilter;
};
BOOST_DESCRIBE_STRUCT(ProfanitiesConfiguration, (), (ProfanitiesToFilter))

/** Finds forbidden words in what the player typed: whole words, in any case and alphabet. */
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
