#pragma once

#include <unicode/brkiter.h>

#include <string_view>
#include <vector>

namespace engine {

/**
 * Where the eye may rest in a Japanese text: before a word that has a meaning of its own, not before what grammar ties
 * to the word before it (particles, endings, titles, what is counted), nor behind a polite prefix. Doubtful places are
 * left out, so that a phrase can hold two words, but a word hardly ever lies in two phrases.
 *
 * `words` finds the dictionary's words and has been given the text. Results are positions in the text, ascending.
 */
std::vector<size_t> FindJapanesePhrases(std::u16string_view text, icu::BreakIterator& words);

}  // namespace engine
