#include "content/data/ProfanityFilter.h"

#include <unicode/normalizer2.h>
#include <unicode/regex.h>

namespace game {
namespace {

// ICU's \b for all languages finds no word's end in "a.b" and "a'b", so a word also ends where no letter follows.
constexpr auto FORBIDDEN_WORDS_HEAD = "(?:\\b|(?<![\\p{L}\\p{M}\\p{N}]))(?:", FORBIDDEN_WORDS_SEPARATOR = "|",
               FORBIDDEN_WORDS_TAIL = ")(?:\\b|(?![\\p{L}\\p{M}\\p{N}]))";

std::unique_ptr<icu::RegexPattern> Compile(const std::string& expression) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::RegexPattern> pattern(icu::RegexPattern::compile(
        icu::UnicodeString::fromUTF8(expression), UREGEX_CASE_INSENSITIVE | UREGEX_UWORD, status));
    return U_SUCCESS(status) ? std::move(pattern) : nullptr;
}

}  // namespace

struct ProfanityFilterService::Pattern {
    std::unique_ptr<icu::RegexPattern> Expression;
};

ProfanityFilterService::ProfanityFilterService(const ProfanitiesConfiguration& configuration)
    : pattern_(std::make_unique<Pattern>()) {
    std::string words;
    for (const std::string& word : configuration.ProfanitiesToFilter) {
        if (word.empty()) continue;
        // What stands around the words takes long to compile, so that is done once for all.
        if (!Compile("(?:" + word + ")")) {
            Debug::LogError("A forbidden word is no valid expression and is left out: " + word, DebugChannels::INIT);
            continue;
        }
        words += (words.empty() ? "" : FORBIDDEN_WORDS_SEPARATOR) + word;
    }
    if (words.empty()) {
        Debug::LogWarning("There are no forbidden words. The game will have no profanity filter.", DebugChannels::INIT);
        return;
    }
    pattern_->Expression = Compile(FORBIDDEN_WORDS_HEAD + words + FORBIDDEN_WORDS_TAIL);
}

ProfanityFilterService::~ProfanityFilterService() = default;

bool ProfanityFilterService::FilterProfanity(const std::string& text) const {
    if (!pattern_->Expression || text.empty()) return false;
    UErrorCode status = U_ZERO_ERROR;
    // Wide and narrow letters are the same ones, and invisible ones between them are none.
    const auto* const letters = icu::Normalizer2::getNFKCCasefoldInstance(status);
    if (U_FAILURE(status)) return false;
    const icu::UnicodeString subject = letters->normalize(icu::UnicodeString::fromUTF8(text), status);
    const std::unique_ptr<icu::RegexMatcher> matcher(pattern_->Expression->matcher(subject, status));
    return U_SUCCESS(status) && matcher->find();
}

}  // namespace game
