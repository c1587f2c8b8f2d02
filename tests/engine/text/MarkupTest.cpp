#include "engine/text/TextMarkup.h"

#include <gmock/gmock.h>
#include <unicode/unistr.h>

using namespace engine;

namespace {

/** The text with what its tags say in front of each stretch, as "{b red}". */
std::string Describe(const TextMarkup& markup) {
    std::string result;
    for (size_t i = 0; i < markup.Stretches.size(); ++i) {
        const auto& [start, format] = markup.Stretches[i];
        const size_t end = i + 1 < markup.Stretches.size() ? markup.Stretches[i + 1].Start : markup.Text.size();
        std::string marks;
        const auto add = [&](const std::string& mark) { marks += (marks.empty() ? "" : " ") + mark; };
        if (format.Bold) add("b");
        if (format.Italic) add("i");
        if (format.SizeFactor != 1 || format.SizeOffset != 0) {
            add(std::to_string(int(format.SizeFactor * 100)) + "%+" + std::to_string(int(format.SizeOffset)));
        }
        if (format.Color) {
            char hex[10];
            snprintf(hex, sizeof hex, "#%02x%02x%02x%02x", format.Color->R, format.Color->G, format.Color->B,
                     format.Color->A);
            add(hex);
        }
        if (format.Alpha) add("a" + std::to_string(*format.Alpha));
        if (format.Effect == TextEffect::Wave) add("wave");
        if (format.Picture >= 0) add(markup.Pictures[format.Picture].Name);
        if (i > 0 || !marks.empty()) result += "{" + marks + "}";
        icu::UnicodeString(markup.Text.data() + start, int(end - start)).toUTF8String(result);
    }
    return result;
}

TEST(Markup, SaysHowEachStretchLooks) {
    const auto pictures = [](std::string_view name) {
        return name == "coin" ? std::optional(TextSize{1, 1}) : std::nullopt;
    };
    const std::pair<const char*, const char*> cases[] = {
        {"a<b>b<i>c</b>d</i>e", "a{b}b{b i}c{i}d{}e"},
        {"<B>loud", "{b}loud"},
        {"a</b>c", "ac"},
        {"<color=lightblue>x</color><color=\"#f80\">y<#01020304>z", "{#add8e6ff}x{#ff8800ff}y{#01020304}z"},
        {"<color=red><alpha=#80>x", "{#ff0000ff a128}x"},
        {"<size=40>a<size=150%>b<size=-4>c</size></size></size><size=50%>d", "{0%+40}a{0%+60}b{0%+56}c{50%+0}d"},
        {"<wave>w</wave><br>n<BR/>", "{wave}w{}\nn\n"},
        {"<sprite=coin>5<sprite name=\"coin\">", "{coin}\xEF\xBF\xBC{}5{coin}\xEF\xBF\xBC{}"},
        // What is no tag is text.
        {"a < b > c <3 <x> <color=mud> <size=> <sprite=none> <b",
         "a < b > c <3 <x> <color=mud> <size=> <sprite=none> <b"},
        {"cut \xE3\x81 off \xFF", "cut \xEF\xBF\xBD off \xEF\xBF\xBD"},
    };
    for (const auto& [source, expected] : cases) {
        EXPECT_EQ(Describe(ReadMarkup(source, false, pictures)), expected) << source;
    }
    EXPECT_EQ(Describe(ReadMarkup("<b>typed", true, pictures)), "<b>typed");
}

}  // namespace
