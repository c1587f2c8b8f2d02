#include "content/data/ProfanityFilter.h"

#include <unicode/normalizer2.h>
#include <unicode/regex.h>

namespace game {
namespace {

// Not \b: Japanese puts no blanks between its words, and not every platform has the dictionary to tell them apart.
constexpr auto FORBIDDEN_WORDS_HEAD = "(?<![\\w--[\\p{Han}\\p{Hiragana}ー]])(?:", FORBIDDEN_WORDS_SEPARATOR = "|",
               FORBIDDEN_WORDS_TAIL = ")(?![\\w--[\\p{Han}\\p{Hiragana}ー]])";

icu::UnicodeString KatakanaAsHiragana(icu::UnicodeString text) {
    for (int i = 0; i < text.length(); ++i) {
        if (text[i] >= u'ァ' && text[i] <= u'ヶ') text.setCharAt(i, text[i] - u'ァ' + u'ぁ');
    }
    return text;
}

std::unique_ptr<icu::RegexPattern> Compile(const std::string& expression) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::RegexPattern> pattern(icu::RegexPattern::compile(
        KatakanaAsHiragana(icu::UnicodeString::fromUTF8(expression)), UREGEX_CASE_INSENSITIVE, status));
    return U_SUCCESS(status) ? std::move(pattern) : nullptr;
}

icu::UnicodeString Replace(const icu::UnicodeString& text, const char16_t* expression, const char16_t* replacement) {
    UErrorCode status = U_ZERO_ERROR;
    return icu::RegexMatcher(expression, text, 0, status).replaceAll(replacement, status);
}

/** Without what stands between and around words. Single letters are one word: "a_b.c1" is "abc". */
icu::UnicodeString OnlyWords(const icu::UnicodeString& text) {
    const icu::UnicodeString words = Replace(text, u"[^\\p{L}\\p{M}]+", u" ").trim();
    return Replace(words, u"(?<=(?:^| ).) (?=.(?: |$))", u"");
}

/**
 * With the letters that figures, signs, accents and Cyrillic letters hide; a 1 can be an i or an l. An umlaut is a
 * letter of its own.
 */
icu::UnicodeString OnlyPlainLetters(const icu::UnicodeString& text, char16_t one) {
    constexpr std::u16string_view SIGNS = u"03456789!$@ıаеіјорсухѕ", LETTERS = u"oeasgtbgisaiaeijopcyxs";
    UErrorCode status = U_ZERO_ERROR;
    icu::UnicodeString plain = icu::Normalizer2::getNFDInstance(status)->normalize(text, status);
    plain = Replace(plain, u"_|[\u0300-\u036F--\u0308]", u"");
    plain.findAndReplace(u'1', one);
    for (size_t i = 0; i < SIGNS.size(); ++i) plain.findAndReplace(SIGNS[i], LETTERS[i]);
    return icu::Normalizer2::getNFCInstance(status)->normalize(plain, status);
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
    const icu::UnicodeString subject =
        KatakanaAsHiragana(letters->normalize(icu::UnicodeString::fromUTF8(text), status));
    return std::ranges::any_of(
        std::array{subject, OnlyWords(subject), OnlyWords(OnlyPlainLetters(subject, u'i')),
                   OnlyWords(OnlyPlainLetters(subject, u'l'))},
        [&](const auto& reading) {
            const std::unique_ptr<icu::RegexMatcher> matcher(pattern_->Expression->matcher(reading, status));
            return U_SUCCESS(status) && matcher->find();
        });
}

}  // namespace game
