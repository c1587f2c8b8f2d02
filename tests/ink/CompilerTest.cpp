/*
 * Feeds the compiler faulty, nested and extreme sources and checks what it reports or builds.
 * Sources are passed as text, and an in-memory include handler supplies the files they name. A
 * compilation with errors has no program but a list of problems with file and line; one without
 * errors has a program that a Story can run. The tests look at both sides, and at the order in
 * which files are loaded and knots are listed.
 */
#include "ink/Compiler.h"

#include <gmock/gmock.h>

#include <map>

#include "ink/Story.h"

namespace ink {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Files : public IncludeHandler {
  public:
    std::string Load(const std::string& name) override {
        Loaded.push_back(name);
        // Throws for an unknown name, which is how "INCLUDE missing" becomes an error of its line
        // instead of an empty file.
        return Files.at(name);
    }
    std::map<std::string, std::string> Files;
    std::vector<std::string> Loaded;
};

TEST(CompilerTest, ReportsEveryErrorWithFileAndLine) {
    Files files;
    files.Files["trn:game:1:data:scene:7"] = std::string("=== scene\n{ oops:\nText.\n") + '\0' + "\nMore.\n";
    const Compilation compilation = Compile(R"(INCLUDE trn:game:1:data:scene:7
INCLUDE missing
-> nowhere
* [open
~ gold = 1
{price(1, 2)} {scene.x}
=== scene
= one
= one
-> price
=== function price(x)
* no
=== next == text
{ true:
- - gather
* choice without a divert
}
{gold = 1: rich|poor}
{
- gold = 1: Rich.
}
~ price(
)",
                                            files);
    EXPECT_FALSE(compilation.Program);
    std::map<std::string, std::string> problems;
    for (const Problem& problem : compilation.Problems) {
        if (problem.What != Problem::Kind::Error) continue;
        // Errors of the same line are joined, so the check below finds its text whichever error
        // came first. The main source has an empty file name, hence keys like ":3".
        problems[problem.File + ":" + std::to_string(problem.Line)] += problem.Text;
    }
    const std::map<std::string, std::string> expected = {
        {":2", "cannot be read"},
        {":3", "nowhere"},
        {":4", "never closed"},
        {":5", "no variable \"gold\""},
        {":6", "takes 1 arguments, not 2"},
        {":7", "two knots"},
        {":9", "\"one\""},
        {":10", "is a function"},
        {":12", "cannot offer choices"},
        {":13", "behind this header"},
        {":15", "gather"},
        {":18", "compares with =="},
        {":20", "compares with =="},
        {":22", "missing"},
        {"trn:game:1:data:scene:7:2", "never closed"},
        {"trn:game:1:data:scene:7:4", "not UTF-8"},
    };
    // A line without an error yields an empty string here and fails with its place in the message.
    // Errors beyond the expected ones do not fail the test.
    for (const auto& [place, text] : expected) EXPECT_THAT(problems[place], HasSubstr(text)) << place;
    EXPECT_THAT(compilation.ErrorText(), HasSubstr("trn:game:1:data:scene:7, line 2: "));
}

TEST(CompilerTest, IncludedTextStandsWhereItIsNamedAndKnotsKeepTheirOrder) {
    Files files;
    files.Files = {{"a", "From a.\nVAR x = 1\n=== ka\n= s1(n)\n-> DONE\n= s2\n-> DONE\n"},
                   {"b", ""},
                   {"c d.ink", "INCLUDE a\n=== function kc(n)\n"}};
    const Compilation compilation = Compile("INCLUDE c d.ink \nINCLUDE b\nMain {x}.\n-> END\n=== main\n-> DONE", files);
    ASSERT_TRUE(compilation.Program) << compilation.ErrorText();
    // Includes are followed depth first: "a" is named inside "c d.ink" and is loaded before "b".
    // The name keeps its inner space and loses the one at the end of the line.
    EXPECT_THAT(files.Loaded, ElementsAre("c d.ink", "a", "b"));

    Story story(compilation.Program);
    // The loose text of an included file comes before the text behind the INCLUDE, even though
    // knots stand between the two in the sources. The variable declared there is known in the main
    // text.
    EXPECT_EQ(story.Continue(), "From a.\n");
    EXPECT_EQ(story.Continue(), "Main 1.\n");
    std::string outline;
    for (const Section& knot : story.Knots()) {
        outline += (knot.IsFunction ? "function " : "") + knot.Name + (knot.HasParameters ? "()" : "") + " ";
        for (const Section& stitch : knot.Stitches) outline += "." + stitch.Name + (stitch.HasParameters ? "() " : " ");
    }
    EXPECT_EQ(outline, "ka .s1() .s2 function kc() main ");
}

std::string Repeated(const std::string& text, int count) {
    std::string all;
    for (int i = 0; i < count; ++i) all += text;
    return all;
}

TEST(CompilerTest, SurvivesHostileSources) {
    Files files;
    // These two include each other and must end in an error, not in endless recursion. "twice"
    // names one file two times without a cycle, which is allowed.
    files.Files = {{"loop", "INCLUDE other\n"},
                   {"other", "INCLUDE loop\n"},
                   {"twice", "INCLUDE empty\nINCLUDE empty"},
                   {"empty", ""}};
    const int many = 10'000;
    std::string stairs;
    for (int i = 1; i < 1000; ++i) stairs += std::string(i, '*') + " step\n";
    // Each source must be refused without exhausting the stack. Among them are well-formed ones,
    // such as 1 inside 10,000 pairs of parentheses, so depth alone is a reason to refuse. The one
    // with raw bytes is given its length of 7, or it would end at its zero byte.
    const std::string sources[] = {
        stairs,
        "INCLUDE loop\n",
        Repeated("{x:", many),
        Repeated("{ x:\n", many),
        "{" + Repeated("(", many) + "1" + Repeated(")", many) + "}",
        "{1" + Repeated("+1", many) + "}",
        "{" + Repeated("not ", many) + "1}",
        Repeated("{\"", many),
        Repeated("{a|", many),
        "~ x = \"" + Repeated("{\"a\" + \"", many),
        Repeated("# {", many),
        std::string("\xFF\xFE\x00text", 7),
        "/*",
    };
    for (const std::string& source : sources) {
        const Compilation compilation = Compile(source, files);
        EXPECT_FALSE(compilation.Program) << source.substr(0, 20);
    }
    // Sheer number is no problem: 10,000 choices followed by 10,000 gathers compile, because they
    // stand side by side and not inside each other.
    EXPECT_TRUE(Compile("INCLUDE twice\n" + Repeated("* a\n", many) + Repeated("- b\n", many), files).Program);
}

}  // namespace
}  // namespace ink
