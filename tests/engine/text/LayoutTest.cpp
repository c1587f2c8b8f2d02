#include "engine/text/TextLayout.h"

#include <gmock/gmock.h>

#include <cmath>
#include <fstream>
#include <set>

#include "engine/text/FontLibrary.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/ShapedText.h"

using namespace engine;
using testing::AllOf;
using testing::ElementsAre;
using testing::Ge;
using testing::Le;

namespace {

constexpr float FREE = std::numeric_limits<float>::infinity();

FontLibrary& Fonts() {
    static FontLibrary fonts;
    return fonts;
}

TextLayout Layout(std::string_view text, const TextStyle& style = {}, TextSize box = {FREE, FREE}) {
    TextLayout layout(Fonts(), [](std::string_view) { return TextSize{1, 1}; });
    layout.SetText(text);
    layout.SetStyle(style);
    layout.SetBox(box);
    return layout;
}

TextStyle In(const char* language) {
    TextStyle style;
    style.Language = language;
    return style;
}

/** The lines as they are read, told apart by the height of the caret. */
std::vector<std::string> Lines(TextLayout& layout, std::string_view text) {
    std::vector<std::string> lines;
    float top = -1;
    for (int i = 0; i < layout.VisibleCount(); ++i) {
        if (layout.Caret(i).Top != top) lines.emplace_back();
        top = layout.Caret(i).Top;
        lines.back() += text.substr(layout.ByteAt(i), layout.ByteAt(i + 1) - layout.ByteAt(i));
    }
    return lines;
}

TEST(TextLayout, WritesEveryLanguage) {
    std::ifstream sheet("tests/engine/text/languages.txt");
    std::set<std::string> languages;
    for (std::string line; std::getline(sheet, line);) {
        const std::string language = line.substr(0, line.find(' '));
        languages.insert(language);
        const TextStyle style = In(language.c_str());
        const ShapedText text = Shape(Fonts(), ReadMarkup(line.substr(line.find("| ") + 2), false, nullptr), style);
        for (const ShapedText::Glyph& glyph : text.Glyphs) EXPECT_NE(glyph.Id, 0u) << line;
        const std::set<std::string> leftwards = {"ar_SA", "fa_IR", "ur_PK"};
        EXPECT_EQ(text.IsRightToLeft, leftwards.contains(language)) << line;
    }
    EXPECT_EQ(languages.size(), 34u);
}

TEST(TextLayout, CountsWhatTheEyeCounts) {
    const std::pair<const char*, int> cases[] = {
        {"", 0},
        {"a b\nc", 5},
        {"a\r\nb", 3},
        {"e\u0301\u0323", 1},
        {"👨‍👩‍👧👍🏽🇪🇸1️⃣", 4},
        {"क्षत्रिय", 3},
        {"நிலா", 2},
        {"office", 6},
        {"لا", 2},
        {"한국", 2},
        {"<b>a</b><sprite=x>", 2},
    };
    for (const auto& [text, count] : cases) EXPECT_EQ(Layout(text).VisibleCount(), count) << text;
}

TEST(TextLayout, BreaksLinesWhereReadersExpectIt) {
    struct Case {
        const char* Language;
        const char* Text;
        float Ems;
        std::vector<std::string> Lines;
    };
    const Case cases[] = {
        {"en", "one two  three", 4.2f, {"one two  ", "three"}},
        {"en", "a\n\nb", 9, {"a\n", "\n", "b"}},
        {"en", "WWWWWW a", 2.9f, {"WWW", "WWW ", "a"}},
        {"ja", "今日は雨。", 4.1f, {"今日は", "雨。"}},
        {"ja", "きれいに", 3.1f, {"きれ", "いに"}},
        {"ja", "ことばっていい", 3.1f, {"こと", "ばって", "いい"}},
        {"ja", "オーレリア号へようこそ。", 9.1f, {"オーレリア号へ", "ようこそ。"}},
        {"ja", "どなたと、お座りになりますか？", 10.1f, {"どなたと、お座りに", "なりますか？"}},
        {"ja", "いちばんときめいているのは？", 10.1f, {"いちばん", "ときめいているのは？"}},
        {"ja", "海に向かって。", 5.1f, {"海に", "向かって。"}},
        {"ja", "また数え直せ。", 5.1f, {"また", "数え直せ。"}},
        {"ja", "これは何点。", 4.1f, {"これは", "何点。"}},
        {"ja", "ここは食堂車です。", 7.1f, {"ここは", "食堂車です。"}},
        {"de", "どなたと、お座りになりますか？", 10.1f, {"どなたと、お座りに", "なりますか？"}},
        {"ko", "서울은 좋다", 4.5f, {"서울은 ", "좋다"}},
        {"ko", "나는 Ana와", 4.1f, {"나는 ", "Ana와"}},
    };
    for (const Case& each : cases) {
        TextStyle style = In(each.Language);
        style.Size = 20;
        TextLayout layout = Layout(each.Text, style, {each.Ems * 20, FREE});
        EXPECT_EQ(Lines(layout, each.Text), each.Lines);
    }
    TextLayout together = Layout("one <nobr>two three</nobr>", {}, {120, FREE});
    EXPECT_EQ(together.Caret(4).Top, together.Caret(8).Top);
    EXPECT_LT(together.Caret(0).Top, together.Caret(4).Top);
}

TEST(TextLayout, KeepsJapaneseWordsWhole) {
    // Lines may begin at the marks ("|") and behind punctuation.
    const char* const texts[] = {
        "もし|よろしければ、窓側の|お席も|ご用意できますが。",
        "どうして|そんなに|急いで|いるんですか？",
        "彼は|ゆっくりと|振り返り、何も|言わずに|ほほえんだ。",
        "うっかり|していたら、おなべが|ふきこぼれて|しまった。",
        "そろそろ|帰らないと、終電に|間に合わなく|なりますよ。",
        "友だちが|言ってたんだけど、自分の|椅子、気に入ってるんだって。",
        "むすめさんは|おいくつに|なられましたか？",
        "てめえ、こんな|ところで|なにを|こそこそ|やって|やがる。",
        "わしが|若いころは、この|川で|よく|うなぎを|とったものじゃ。",
        "玉ねぎは|みじん切りに|して、きつね色に|なるまで|炒めます。",
        "アイスクリームと|チョコレートケーキ、どちらに|しますか？",
        "その|犬を|「ポチ」と|名づけたのは、いちばん|下の|妹だった。",
        "この|ビルは|地上|四十八階、地下|三階建てです。",
        "いつかは|出すはずの、海への|手紙を|書いた。",
    };
    for (const std::string marked : texts) {
        std::string text;
        std::set<size_t> starts;
        for (const char letter : marked) {
            if (letter == '|') starts.insert(text.size());
            if (letter != '|') text += letter;
        }
        for (const float ems : {12.1f, 14.1f, 16.1f, 20.1f}) {
            TextStyle style = In("ja");
            style.Size = 20;
            TextLayout layout = Layout(text, style, {ems * 20, FREE});
            size_t start = 0;
            for (const std::string& line : Lines(layout, text)) {
                const bool isAfterSign = start > 0 && text.compare(start - 3, 3, "、") == 0;
                EXPECT_TRUE(start == 0 || isAfterSign || starts.contains(start)) << ems << ": " << text.substr(start);
                start += line.size();
            }
        }
    }
}

TEST(TextLayout, ShrinksBeforeItCutsAPhrase) {
    const char* const text = "とても暑苦しかった。";
    struct Case {
        float MinSize, Size;
        std::vector<std::string> Lines;
    };
    const Case cases[] = {
        {0, 20, {"とても", "暑苦しかっ", "た。"}},
        {16, 18, {"とても", "暑苦しかった。"}},
        // The letters keep their size when a smaller one would not keep the phrase whole.
        {19, 20, {"とても", "暑苦しかっ", "た。"}},
    };
    for (const Case& each : cases) {
        TextStyle style = In("ja");
        style.Size = 20;
        style.MinSize = each.MinSize;
        TextLayout layout = Layout(text, style, {6.5f * 20, FREE});
        EXPECT_EQ(Lines(layout, text), each.Lines) << each.MinSize;
        EXPECT_EQ(layout.FontSize(), each.Size);
    }

    TextStyle name = In("ja");
    name.Size = 20;
    name.MaxLines = 2;
    TextLayout layout = Layout("藤原朝臣秀郷之助左衛門尉義経", name, {8.1f * 20, FREE});
    EXPECT_EQ(layout.Caret(14).Left, 6 * 20) << "before letters are left out, a phrase is cut";
}

TEST(TextLayout, LeavesNoWordAloneBelowCentredLines) {
    const char* text = "one two three four";
    TextStyle style;
    const TextSize box{style.Size * 7, FREE};
    TextLayout layout = Layout(text, style, box);
    EXPECT_THAT(Lines(layout, text), ElementsAre("one two three ", "four"));
    style.Align = TextAlign::Center;
    layout.SetStyle(style);
    EXPECT_THAT(Lines(layout, text), ElementsAre("one two ", "three four"));
}

TEST(TextLayout, PutsRightToLeftAndLeftToRightInOrder) {
    // Reading order; on screen from left to right: cd 12 ba
    TextLayout arabic = Layout("اب 12 cd", In("ar"), {300, FREE});
    const auto x = [&](int position) { return arabic.Caret(position).Left; };
    EXPECT_FLOAT_EQ(x(0), 300);
    EXPECT_GT(x(0), x(1));
    EXPECT_LT(x(3), x(4)) << "digits run rightwards";
    EXPECT_LT(x(6), x(3));
    EXPECT_LT(x(6), x(7));

    TextStyle literal = In("en");
    EXPECT_FLOAT_EQ(Layout("علي joined", literal, {300, FREE}).Caret(4).Left,
                    Layout("علي", literal).Size().Width + Layout(" ", literal).Size().Width)
        << "a foreign name does not turn the sentence";
    literal.Literal = true;
    EXPECT_FLOAT_EQ(Layout("علي joined", literal, {300, FREE}).Caret(0).Left, 300);
}

TEST(TextLayout, LimitShowsCharactersOneByOne) {
    GlyphAtlas atlas;
    TextStyle style;
    style.Shadow = {1, 1, 0, {}};
    TextLayout layout = Layout("ab <u>c</u>", style, {20, FREE});
    const std::pair<int, size_t> cases[] = {{-1, 0}, {0, 0}, {1, 2}, {2, 4}, {3, 4}, {4, 7}, {2147483647, 7}};
    for (const auto& [limit, quads] : cases) {
        layout.SetVisibleLimit(limit);
        EXPECT_EQ(layout.Quads(atlas, 1).size(), quads) << limit;
    }
    const int version = layout.QuadsVersion();
    layout.Quads(atlas, 1);
    EXPECT_EQ(layout.QuadsVersion(), version);
}

TEST(TextLayout, KeepsToItsBox) {
    const char* text = "A rather long sentence that does not fit into a small box at all.";
    TextStyle style;
    const auto size = [&](TextSize box) { return Layout(text, style, box).Size(); };

    const TextSize preferred = Layout(text, style).PreferredSize(200);
    EXPECT_EQ(size({preferred.Width, FREE}), preferred) << "what it asks for is enough";

    style.Overflow = TextOverflow::Ellipsis;
    EXPECT_THAT(size({200, 80}).Height, Le(80));
    style.Wrap = false;
    EXPECT_THAT(size({200, 80}).Width, AllOf(Ge(170), Le(200)));
    style.Wrap = true;
    style.MaxLines = 1;
    EXPECT_EQ(Layout(text, style, {200, FREE}).LineCount(), 1);
    style.Overflow = TextOverflow::Grow;
    EXPECT_GT(Layout(text, style, {200, FREE}).LineCount(), 1);

    style = {};
    style.MinSize = 5;
    TextLayout shrunk = Layout(text, style, {200, 80});
    EXPECT_THAT(shrunk.Size().Height, AllOf(Ge(60), Le(80)));
    EXPECT_THAT(shrunk.FontSize(), AllOf(Ge(14), Le(23)));
    EXPECT_EQ(Layout("short", style, {200, 80}).FontSize(), 24);
    EXPECT_EQ(Layout(text, style, {10, 10}).FontSize(), 5);
}

TEST(TextLayout, LinesDoNotDependOnTheScreen) {
    GlyphAtlas atlas;
    const char* text = "Where lines end is the same on every screen, and letters stand on whole pixels.";
    TextLayout layout = Layout(text, {}, {200, FREE});
    const auto lines = Lines(layout, text);
    for (const float scale : {0.75f, 1.0f, 1.37f, 3.0f}) {
        for (const TextQuad& quad : layout.Quads(atlas, scale)) {
            for (const float edge : {quad.Position.Left, quad.Position.Top, quad.Position.Right}) {
                EXPECT_NEAR(edge * scale, std::round(edge * scale), 0.01);
            }
        }
        EXPECT_EQ(Lines(layout, text), lines);
    }
}

TEST(TextLayout, CaretAndPointAgree) {
    for (const auto& [language, text] : {std::pair("en", "Some words\nin e\u0301 lines "),
                                         std::pair("ar", "كلمات في سطور"), std::pair("hi", "क्षत्रिय नाव")}) {
        TextLayout layout = Layout(text, In(language), {110, FREE});
        for (int position = 0; position <= layout.VisibleCount(); ++position) {
            const TextRect caret = layout.Caret(position);
            EXPECT_EQ(layout.PositionAt(caret.Left, (caret.Top + caret.Bottom) / 2), position) << text;
            EXPECT_EQ(layout.PositionOfByte(layout.ByteAt(position)), position) << text;
        }
    }
    TextLayout empty = Layout("");
    EXPECT_GT(empty.Caret(0).Bottom, 20);
    EXPECT_EQ(empty.Size(), TextSize());

    TextLayout two = Layout("ab\ncd");
    const std::vector<TextRect> selection = two.Selection(1, 4);
    ASSERT_EQ(selection.size(), 2u);
    EXPECT_EQ(selection[0].Left, two.Caret(1).Left);
    EXPECT_EQ(selection[1].Right, two.Caret(4).Left);
}

TEST(TextLayout, OnlyMarkedLettersMove) {
    GlyphAtlas atlas;
    TextLayout layout = Layout("a<shake>b</shake>");
    const std::vector<TextQuad> still = layout.Quads(atlas, 1);
    const std::vector<TextQuad> moved = layout.Quads(atlas, 1, 0.5);
    EXPECT_EQ(moved[0].Position, still[0].Position);
    EXPECT_NE(moved[1].Position, still[1].Position);
    EXPECT_EQ(layout.Quads(atlas, 1)[1].Position, still[1].Position);
}

TEST(TextLayout, StyleAndPicturesReachTheQuads) {
    GlyphAtlas atlas;
    TextStyle style;
    style.Color = {10, 20, 30, 128};
    TextLayout layout = Layout("a<color=red>b</color><sprite=coin>", style);
    const auto colors = [&] {
        std::vector<TextColor> result;
        for (const TextQuad& quad : layout.Quads(atlas, 1)) result.push_back(quad.Color);
        return result;
    };
    EXPECT_THAT(colors(), ElementsAre(style.Color, TextColor{255, 0, 0, 128}, TextColor{255, 255, 255, 128}));
    EXPECT_THAT(layout.Pictures(), ElementsAre("coin"));
    const TextQuad picture = layout.Quads(atlas, 1).back();
    EXPECT_EQ(picture.Picture, 0);
    EXPECT_FLOAT_EQ(picture.Position.Right - picture.Position.Left, style.Size);

    style.Color.A = 255;
    layout.SetStyle(style);
    EXPECT_EQ(colors()[1].A, 255);
}

}  // namespace
