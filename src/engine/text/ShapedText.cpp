/*
 * Turns marked-up text into characters, runs of one font and positioned glyphs. Shape makes a
 * Shaper for one call, whose steps fill one result: directions, characters as the eye counts them,
 * line breaks, runs, and at last HarfBuzz's glyphs for each run. Later steps read what earlier
 * ones left, so their order is fixed. Characters, runs and glyphs refer to each other by index,
 * and a closing entry behind the last character marks the end of text and glyphs.
 */
#include "engine/text/ShapedText.h"

#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/uscript.h>
#include <unicode/utext.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <map>
#include <memory>

#include "engine/text/FontFace.h"
#include "engine/text/FontLibrary.h"
#include "engine/text/JapanesePhrases.h"

namespace engine {
namespace {

enum class Between { Letters, Words, Lines };

/** ICU's iterators are slow to make and quick to use. */
icu::BreakIterator& Breaks(Between what, const std::string& language, const std::u16string& text) {
    // One iterator for each kind and language, shared by all callers: asking for the same pair
    // again moves it to the new text.
    static std::map<std::pair<Between, std::string>, std::unique_ptr<icu::BreakIterator>> all;
    UErrorCode error = U_ZERO_ERROR;
    auto& breaks = all[{what, language}];
    if (!breaks) {
        icu::Locale locale = icu::Locale::createFromName(language.c_str());
        // No line begins with a small kana.
        if (language.starts_with("ja")) locale.setKeywordValue("lb", "strict", error);
        const auto make = what == Between::Letters ? icu::BreakIterator::createCharacterInstance
                          : what == Between::Words ? icu::BreakIterator::createWordInstance
                                                   : icu::BreakIterator::createLineInstance;
        breaks.reset(make(locale, error));
    }
    // The text is not copied and has to outlive the use of the iterator. setText keeps a clone of
    // the UText, so this one can be closed.
    UText* opened = utext_openUChars(nullptr, text.data(), int64_t(text.size()), &error);
    breaks->setText(opened, error);
    utext_close(opened);
    return *breaks;
}

bool IsNewLine(char16_t unit) {
    return (unit >= '\n' && unit <= '\r') || unit == 0x85 || unit == 0x2028 || unit == 0x2029;
}

UScriptCode ScriptOf(char32_t letter) {
    UErrorCode error = U_ZERO_ERROR;
    const UScriptCode script = letter < 0x80 ? (u_isalpha(letter) ? USCRIPT_LATIN : USCRIPT_COMMON)
                                             : uscript_getScript(UChar32(letter), &error);
    // Japanese mixes three scripts in one word; its fonts treat them alike.
    if (script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA) return USCRIPT_HAN;
    return script;
}

/** Korean is broken at spaces, as readers expect it; the general rules would break it at any syllable. */
bool IsInsideKoreanWord(char16_t before, char16_t after) {
    const auto isKorean = [](char16_t letter) { return letter >= 0xac00 && letter <= 0xd7a3; };
    const auto isPart = [](char16_t letter, ULineBreak bracket) {
        return u_isalnum(letter) || u_getIntPropertyValue(letter, UCHAR_LINE_BREAK) == bracket;
    };
    // In 서울(강남)은 neither the opening bracket nor 은 behind the closing one begins a line.
    return (isKorean(before) && isPart(after, U_LB_OPEN_PUNCTUATION)) ||
           (isKorean(after) && isPart(before, U_LB_CLOSE_PARENTHESIS));
}

/** Whether a consonant that follows joins the letter before: the eye sees one letter, as in Hindi "ksha". */
bool EndsWithJoiner(const std::u16string& text, size_t end) {
    if (end == 0 || text[end - 1] < 0x900 || text[end - 1] > 0xd7f) return false;
    const UScriptCode script = ScriptOf(text[end - 1]);
    const bool joins = script == USCRIPT_DEVANAGARI || script == USCRIPT_BENGALI || script == USCRIPT_GUJARATI ||
                       script == USCRIPT_ORIYA || script == USCRIPT_TELUGU || script == USCRIPT_MALAYALAM;
    // Combining class 9 is that of viramas, which tie a consonant to the next one.
    return joins && u_getIntPropertyValue(text[end - 1], UCHAR_CANONICAL_COMBINING_CLASS) == 9;
}

bool IsEmoji(std::u32string_view letters) {
    // A digit alone is text, but one followed by 0xfe0f is not alone and gets past this line.
    if (letters.size() == 1 && letters[0] < 0x203c) return false;
    // The selector 0xfe0e asks for the plain form and wins over all the tests below.
    if (letters.find(0xfe0e) != letters.npos) return false;
    // 0xfe0f asks for the coloured form. Without it, the first letter must be coloured by default,
    // or be a pictograph with more letters in its cluster.
    return letters.find(0xfe0f) != letters.npos || u_hasBinaryProperty(letters[0], UCHAR_EMOJI_PRESENTATION) ||
           (letters.size() > 1 && u_hasBinaryProperty(letters[0], UCHAR_EXTENDED_PICTOGRAPHIC));
}

class Shaper {
  public:
    Shaper(FontLibrary& fonts, TextMarkup markup, const TextStyle& style) : fonts_(fonts), style_(style) {
        result_.Markup = std::move(markup);
        const FontFace& main = fonts.Main(style.Family);
        result_.Ascent = main.Ascent();
        result_.Descent = -main.Descent();
        result_.LineGap = main.LineGap();
    }

    // Can run just once, as the result is moved out. Runs are shaped in order, so glyph indexes
    // ascend, and a character's glyphs end where those of the next entry begin.
    ShapedText Run() {
        FindDirection();
        FindCharacters();
        FindLineBreaks();
        FindRuns();
        const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
        for (size_t i = 0; i < spans_.size(); ++i) ShapeRun(buffer.get(), int(i));
        result_.Characters.back().Glyph = uint32_t(result_.Glyphs.size());
        return std::move(result_);
    }

  private:
    // Belongs to the run of the same index: its characters, from First to before End, and the
    // script that HarfBuzz is told.
    struct Span {
        int First, End;
        UScriptCode Script;
    };

    const std::u16string& Text() const { return result_.Markup.Text; }

    /**
     * A text has its language's direction when it holds any letter of that direction, so that a foreign name at its
     * start turns nothing around. What a player typed follows its first letter.
     */
    void FindDirection() {
        const bool language = uloc_isRightToLeft(style_.Language.c_str());
        bool first = language, hasFirst = false, hasLanguage = false;
        const std::u16string& text = Text();
        // Stops once the answer is sure: at a letter of the language's direction, or for Literal
        // at the first letter of either direction.
        for (size_t i = 0; i < text.size() && !hasLanguage && !(hasFirst && style_.Literal);) {
            UChar32 letter;
            U16_NEXT(text.data(), i, text.size(), letter);
            const UCharDirection direction = u_charDirection(letter);
            const bool isRight = direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
            if (!isRight && direction != U_LEFT_TO_RIGHT) continue;
            if (!hasFirst) first = isRight;
            hasFirst = true;
            hasLanguage = isRight == language;
        }
        // With an Arabic style, a Latin name before Arabic words leaves the text right to left. A
        // wholly Hebrew text with an English style has no letter of the language's direction and
        // follows its first letter.
        result_.IsRightToLeft = hasLanguage && !style_.Literal ? language : first;

        levels_.assign(text.size(), 0);
        // Below 0x590 no letter runs from right to left, so a left-to-right text keeps level 0
        // without asking ICU.
        const bool mayTurn = std::any_of(text.begin(), text.end(), [](char16_t unit) { return unit >= 0x590; });
        if (text.empty() || (!result_.IsRightToLeft && !mayTurn)) return;
        UErrorCode error = U_ZERO_ERROR;
        const std::unique_ptr<UBiDi, decltype(&ubidi_close)> bidi(ubidi_open(), ubidi_close);
        ubidi_setPara(bidi.get(), text.data(), int32_t(text.size()), result_.IsRightToLeft, nullptr, &error);
        const UBiDiLevel* levels = ubidi_getLevels(bidi.get(), &error);
        // On failure all levels stay 0, left to right, still with one entry for each unit, as Add
        // needs it.
        if (U_SUCCESS(error)) levels_.assign(levels, levels + text.size());
    }

    void FindCharacters() {
        const std::u16string& text = Text();
        auto& characters = result_.Characters;
        characters.reserve(text.size() + 1);
        // Below 0x300 there are no combining marks: each unit is a character, except that a
        // carriage return takes its line feed along. The letter a, these two and b give characters
        // at 0, 1 and 3.
        const bool isPlain = std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit < 0x300; });
        icu::BreakIterator* breaks = isPlain ? nullptr : &Breaks(Between::Letters, "", text);
        size_t stretch = 0;
        for (size_t start = 0; start < text.size();) {
            size_t end;
            if (isPlain) {
                end = start + (text.compare(start, 2, u"\r\n") == 0 ? 2 : 1);
            } else {
                // A boundary of ICU is passed over while a joiner stands before it and a letter
                // behind it.
                do end = size_t(breaks->next());
                while (end < text.size() && EndsWithJoiner(text, end) && u_isalpha(text[end]));
            }
            // The stretch at the character's first unit holds for all of it. Units ascend, so the
            // search does not go back.
            while (stretch + 1 < result_.Markup.Stretches.size() &&
                   result_.Markup.Stretches[stretch + 1].Start <= start) {
                ++stretch;
            }
            ShapedText::Character character;
            character.Unit = uint32_t(start);
            character.Stretch = uint32_t(stretch);
            character.EndsLine = IsNewLine(text[start]);
            character.IsSpace = text[start] != 0xa0 && u_isUWhiteSpace(text[start]);
            characters.push_back(character);
            start = end;
        }
        // Its Unit is the text's length, so that the last character, too, ends where the next
        // entry begins.
        characters.emplace_back().Unit = uint32_t(text.size());
    }

    void FindLineBreaks() {
        const std::u16string& text = Text();
        // Whatever the game's language is: somebody's name, or what was said before it changed.
        const std::string language = HasKana() ? "ja" : style_.Language;
        const bool isJapanese = language.starts_with("ja");
        icu::BreakIterator& breaks = Breaks(Between::Lines, language, text);
        int next = breaks.next();
        for (int i = 1; i < result_.Count(); ++i) {
            ShapedText::Character& character = result_.Characters[i];
            while (next != icu::BreakIterator::DONE && next < int(character.Unit)) next = breaks.next();
            // True when a line may begin with this character. The loop above has passed over
            // boundaries that lie inside a character.
            character.MayBreak = next == int(character.Unit);
            character.BeginsPhrase = !isJapanese;
        }
        if (isJapanese) {
            icu::BreakIterator& words = Breaks(Between::Words, language, text);
            auto character = result_.Characters.begin();
            for (const size_t phrase : FindJapanesePhrases(text, words)) {
                while (character->Unit < phrase) ++character;
                // Phrases ascend, so one walk is enough. A phrase that begins inside a character
                // is dropped.
                character->BeginsPhrase = character->Unit == phrase;
            }
        }
        for (int i = 1; i < result_.Count(); ++i) {
            ShapedText::Character& character = result_.Characters[i];
            if (!character.MayBreak) continue;
            // Both neighbours must have KeepTogether, so a break at the edge of such a stretch
            // stays.
            character.MayBreak = !IsInsideKoreanWord(text[character.Unit - 1], text[character.Unit]) &&
                                 !(result_.Format(i).KeepTogether && result_.Format(i - 1).KeepTogether);
        }
        // Where lines break between any two letters, none stands alone at the end.
        for (int i = 2; i < result_.Count(); ++i) {
            ShapedText::Character& last = result_.Characters[i];
            const bool isLast = i + 1 == result_.Count() || result_.Characters[i + 1].EndsLine;
            // In a Chinese line of five letters the fifth loses its break, so the fourth comes
            // along to the next line. Behind a space the break stays, since it parts words there.
            if (isLast && text[last.Unit] >= 0x2e80 && !result_.Characters[i - 1].IsSpace) last.MayBreak = false;
        }
    }

    void FindRuns() {
        UScriptCode script = FirstScript();
        std::u32string letters;
        for (int i = 0; i < result_.Count(); ++i) {
            ShapedText::Character& character = result_.Characters[i];
            const TextFormat& format = result_.Format(i);
            letters.clear();
            for (uint32_t unit = character.Unit; unit < result_.Characters[i + 1].Unit;) {
                UChar32 letter;
                U16_NEXT(Text().data(), unit, Text().size(), letter);
                letters += char32_t(letter);
            }
            // Spaces and signs go with the letters before them.
            if (IsLetter(ScriptOf(letters[0]))) script = ScriptOf(letters[0]);
            FontChoice font = IsEmoji(letters) ? fonts_.Emojis().Find(letters) : FontChoice();
            // An empty emoji stack gives no face; the letters are then looked for among the text
            // fonts.
            if (!font.Face) {
                SelectStack(script, style_.Bold || format.Bold, style_.Italic || format.Italic);
                // A line's end gets no glyphs, but its run has a font too. It is looked up as a
                // space, since fonts need not have control characters.
                font = stack_->Find(character.EndsLine ? U" " : std::u32string_view(letters));
            }
            Add(i, font, script);
        }
    }

    static bool IsLetter(UScriptCode script) { return script != USCRIPT_COMMON && script != USCRIPT_INHERITED; }

    /** Signs at the start go with the first letter, or with the language where there is none. */
    UScriptCode FirstScript() const {
        for (int i = 0; i < result_.Count(); ++i) {
            const uint32_t unit = result_.Characters[i].Unit;
            UChar32 letter;
            U16_GET(Text().data(), 0, unit, Text().size(), letter);
            const UScriptCode script = ScriptOf(char32_t(letter));
            if (IsLetter(script)) return script;
        }
        UErrorCode error = U_ZERO_ERROR;
        UScriptCode scripts[8] = {USCRIPT_LATIN};
        uscript_getCode(style_.Language.c_str(), scripts, 8, &error);
        // Merged as in ScriptOf, so that a text of signs alone asks for the same script as one
        // with letters.
        switch (scripts[0]) {
            case USCRIPT_HIRAGANA:
            case USCRIPT_KATAKANA:
            case USCRIPT_SIMPLIFIED_HAN:
            case USCRIPT_TRADITIONAL_HAN:
                return USCRIPT_HAN;
            default:
                return scripts[0];
        }
    }

    void SelectStack(UScriptCode script, bool bold, bool italic) {
        // Family and language are not compared: style and text stay the same for a Shaper, so the
        // script alone decides the language.
        if (stack_ && script == request_.Script && bold == request_.Bold && italic == request_.Italic) return;
        request_ = {style_.Family, LanguageOf(script), script, bold, italic};
        stack_ = &fonts_.Stack(request_);
    }

    /** Chinese characters look different in each country. Where the style gives no hint, the letters around them do. */
    std::string LanguageOf(UScriptCode script) const {
        const std::string& language = style_.Language;
        if (script != USCRIPT_HAN || language.starts_with("ja") || language.starts_with("zh") ||
            language.starts_with("ko")) {
            return language;
        }
        return HasKana() ? "ja" : "zh";
    }
    bool HasKana() const {
        return std::any_of(Text().begin(), Text().end(), [](char16_t c) { return c >= 0x3041 && c <= 0x30ff; });
    }

    void Add(int character, const FontChoice& font, UScriptCode script) {
        const TextFormat& format = result_.Format(character);
        const uint8_t level = levels_[result_.Characters[character].Unit];
        // Pictures and line ends have runs of their own; wasAlone_ keeps the character behind them
        // from joining.
        const bool isAlone = format.Picture >= 0 || result_.Characters[character].EndsLine;
        if (!spans_.empty() && !isAlone && !wasAlone_) {
            const ShapedText::Run& last = result_.Runs.back();
            // HarfBuzz shapes a run with one font, direction and script, and a run has one size,
            // so a change in any of these starts a new one.
            if (last.Font == font && last.Level == level && last.SizeFactor == format.SizeFactor &&
                last.SizeOffset == format.SizeOffset && spans_.back().Script == script) {
                result_.Characters[character].Run = uint32_t(spans_.size() - 1);
                spans_.back().End = character + 1;
                return;
            }
        }
        wasAlone_ = isAlone;
        result_.Characters[character].Run = uint32_t(spans_.size());
        spans_.push_back({character, character + 1, script});
        ShapedText::Run run{font,           format.SizeFactor, format.SizeOffset, level,
                            result_.Ascent, result_.Descent,   format.Picture};
        if (format.Picture >= 0) {
            // The picture's middle lies PICTURE_MIDDLE above the baseline. If that were 0.25, a
            // picture 2 high would reach 1.25 up and 0.75 down. A small one leaves the text's own
            // ascent and descent.
            const float half = result_.Markup.Pictures[format.Picture].Size.Height / 2;
            run.Ascent = std::max(run.Ascent, half + ShapedText::PICTURE_MIDDLE);
            run.Descent = std::max(run.Descent, half - ShapedText::PICTURE_MIDDLE);
        }
        result_.Runs.push_back(run);
    }

    void ShapeRun(hb_buffer_t* buffer, int index) {
        const Span& span = spans_[index];
        const ShapedText::Run& run = result_.Runs[index];
        auto& characters = result_.Characters;
        const uint32_t start = characters[span.First].Unit, end = characters[span.End].Unit;
        // Set before the early returns, so that pictures and line ends have their place in the
        // glyph order, with an empty range.
        characters[span.First].Glyph = uint32_t(result_.Glyphs.size());
        if (run.Picture >= 0) {
            characters[span.First].Advance = result_.Markup.Pictures[run.Picture].Size.Width;
            return;
        }
        if (characters[span.First].EndsLine) return;

        const bool isRight = run.Level & 1;
        hb_buffer_reset(buffer);
        // HarfBuzz gets the whole text with the run marked in it: letters at its edges can take
        // joined forms from neighbours in other runs, and clusters are positions in the text,
        // which can be compared with Unit.
        hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(Text().data()), int(Text().size()), start,
                            int(end - start));
        hb_buffer_set_direction(buffer, isRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_script(buffer, hb_script_from_string(uscript_getShortName(span.Script), 4));
        hb_buffer_set_language(buffer, hb_language_from_string(style_.Language.c_str(), -1));
        hb_shape(run.Font.Face->Shaper(), buffer, nullptr, 0);

        unsigned count;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
        const float unit = run.Font.Face->Unit();

        // Glyphs come from left to right. Take them in reading order, cluster by cluster.
        int character = span.First - 1;
        // Each round takes one cluster. Of 5 glyphs from right to left, the first round starts at
        // index 4. If 3 has the same cluster, first is 3, and the two are placed from left to
        // right.
        for (unsigned taken = 0; taken < count;) {
            unsigned length = 1;
            const auto at = [&](unsigned i) { return isRight ? count - 1 - i : i; };
            const uint32_t cluster = infos[at(taken)].cluster;
            while (taken + length < count && infos[at(taken + length)].cluster == cluster) ++length;
            const unsigned first = isRight ? count - taken - length : taken;
            taken += length;

            const int before = character;
            // Goes to the last character that begins at or before the cluster. Those passed on the
            // way get the same glyph index as the owner, so their ranges are empty.
            while (character + 1 < span.End && (character < span.First || characters[character + 1].Unit <= cluster)) {
                characters[++character].Glyph = uint32_t(result_.Glyphs.size());
            }
            // Take a ligature of f, f and i, 18 wide, before an x: the clusters are 0 and 3, so
            // before is 0, character is 3, and three characters get 6 each.
            if (before >= span.First && character - before > 1) ShareAdvance(before, character - before, isRight);
            ShapedText::Character& owner = characters[character];
            float width = 0;
            for (unsigned i = first; i < first + length; ++i) width += positions[i].x_advance * unit;
            if (isRight) {
                // A further cluster of the same character lies to the left of the earlier ones,
                // which move right by its width. From left to right, the pen starts behind them
                // instead.
                for (uint32_t i = owner.Glyph; i < result_.Glyphs.size(); ++i) result_.Glyphs[i].X += width;
            }
            float pen = isRight ? 0 : owner.Advance;
            for (unsigned i = first; i < first + length; ++i) {
                // HarfBuzz counts upwards, Y here downwards. Offsets move the glyph but not the
                // pen.
                result_.Glyphs.push_back(
                    {infos[i].codepoint, pen + positions[i].x_offset * unit, -positions[i].y_offset * unit});
                pen += positions[i].x_advance * unit;
            }
            owner.Advance += width;
        }
        const int rest = span.End - 1 - character;
        // Characters behind the last cluster, such as the rest of a ligature. Their Glyph must be
        // set before ShareAdvance, which reads from the next character where the first one's
        // glyphs end.
        for (int i = character + 1; i < span.End; ++i) characters[i].Glyph = uint32_t(result_.Glyphs.size());
        if (rest > 0) ShareAdvance(character, rest + 1, isRight);
    }

    /** Characters without glyphs of their own stand in the one before them. */
    void ShareAdvance(int first, int count, bool isRight) {
        auto& characters = result_.Characters;
        const float share = characters[first].Advance / float(count);
        if (isRight) {
            const uint32_t end = characters[first + 1].Glyph;
            // From right to left, the first character keeps the rightmost share. Of 18 for 3
            // characters its left edge moves from 0 to 12, so its glyphs go back by 12 to stay
            // where they were.
            for (uint32_t i = characters[first].Glyph; i < end; ++i) result_.Glyphs[i].X -= share * float(count - 1);
        }
        for (int i = first; i < first + count; ++i) {
            characters[i].Advance = share;
            characters[i].IsJoined = i > first;
        }
    }

    FontLibrary& fonts_;
    const TextStyle& style_;
    ShapedText result_;
    std::vector<uint8_t> levels_;
    std::vector<Span> spans_;
    // What stack_ was chosen for; it means nothing while stack_ is null.
    FontLibrary::Request request_;
    FontStack* stack_ = nullptr;
    bool wasAlone_ = false;
};

}  // namespace

// At least 1: a text size of 10 with factor 0.5 and offset -6 would give -1.
float ShapedText::Run::Size(float textSize) const { return std::max(1.0f, textSize * SizeFactor + SizeOffset); }

ShapedText Shape(FontLibrary& fonts, TextMarkup markup, const TextStyle& style) {
    return Shaper(fonts, std::move(markup), style).Run();
}

}  // namespace engine
