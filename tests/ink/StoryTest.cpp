/*
 * Runs small compiled stories and checks what the player reads and what the host program may do
 * meanwhile. A story moves on one line per Continue until it ends or offers choices; Choose or
 * GoTo then sets it going again. To know where a line ends, Continue looks ahead, so many tests
 * check that calls, variable changes and errors behind a line show no effect until the next
 * Continue. Others cover flows, saving, loading into a different program, and the warnings and
 * errors a story can raise.
 */
#include "ink/Story.h"

#include <gmock/gmock.h>

#include <map>

namespace ink {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Files : public IncludeHandler {
  public:
    // An unknown name gives an empty file here instead of an exception, as these tests are not
    // about includes.
    std::string Load(const std::string& name) override { return Files[name]; }
    std::map<std::string, std::string> Files;
};

// A source with errors fails the test here and prints them. The program returned is then null, so
// callers rely on a source that compiles.
std::shared_ptr<const Program> Compiled(std::string_view source) {
    Files none;
    const Compilation compilation = Compile(source, none);
    EXPECT_EQ(compilation.ErrorText(), "");
    return compilation.Program;
}

std::vector<std::string> ChoiceTexts(Story& story) {
    std::vector<std::string> texts;
    for (const Choice& choice : story.Choices()) texts.push_back(choice.Text);
    return texts;
}

TEST(StoryTest, ActionsRunOnceBetweenTheLinesAroundThem) {
    Story story(Compiled(R"(
EXTERNAL show(who, size)
Ann: One.
~ show("bob", 2)
Bob: Two.
* [Go] {show("go", 1)}
  Gone.
  ~ show("end", 1.5)
  -> END
)"));
    std::vector<std::string> calls;
    // The declared types shape the arguments: the integer 2 arrives for a Float parameter and
    // prints as "2", while 1.5 keeps its fraction.
    story.Bind("show", {Story::Parameter::String, Story::Parameter::Float}, [&](const std::vector<Value>& arguments) {
        calls.push_back(arguments[0].AsString() + arguments[1].ToText());
        return Value();
    });

    EXPECT_EQ(story.Continue(), "Ann: One.\n");
    // The call stands right behind the first line, and looking ahead must not run it. It runs with
    // the next Continue, before the line that follows it.
    EXPECT_THAT(calls, IsEmpty());
    EXPECT_EQ(story.Continue(), "Bob: Two.\n");
    EXPECT_THAT(calls, ElementsAre("bob2"));
    EXPECT_FALSE(story.CanContinue());
    EXPECT_THAT(ChoiceTexts(story), ElementsAre("Go"));

    // Choosing sets the place to go on from but leaves the current text alone. The call behind the
    // choice's brackets runs with the next Continue, not when the choice is offered.
    story.Choose(0);
    EXPECT_EQ(story.Text(), "Bob: Two.\n");
    EXPECT_EQ(story.Continue(), "Gone.\n");
    EXPECT_THAT(calls, ElementsAre("bob2", "go1"));
    // The call behind the last text needs a Continue of its own, which brings no text.
    EXPECT_TRUE(story.CanContinue());
    EXPECT_EQ(story.Continue(), "");
    EXPECT_THAT(calls, ElementsAre("bob2", "go1", "end1.5"));
    EXPECT_FALSE(story.CanContinue());
}

TEST(StoryTest, ExternalFunctionsMayUseTheStoryWhileItContinues) {
    Story story(Compiled(R"(
LIST CHARACTER = Default, Mara
EXTERNAL lookUp(character)
VAR seen = 0
Start.
She is {lookUp(Mara)}, seen {seen}.
-> END
=== function GetTRN(character)
Printed, but not for the player.
{ character:
- Mara: ~ return "trn:mara"
}
)"));
    std::vector<std::string> changes;
    story.Observe("", [&](const std::string& name, const Value& value) { changes.push_back(name + value.ToText()); });
    story.Bind("lookUp", {Story::Parameter::List}, [&](const std::vector<Value>& arguments) {
        // The line is being put together while this runs. The variable stands behind the call in
        // the same line, so the text already shows the new value, 1.
        story.SetVariable("seen", story.Variable("seen").AsInteger() + 1);
        // A nested Continue would move the story while it is moving, so it is refused. Calling a
        // story function is allowed, and the text it prints is dropped while its return value is
        // kept.
        EXPECT_THROW(story.Continue(), Error);
        return story.Call("GetTRN", {arguments[0]});
    });
    story.Continue();
    EXPECT_EQ(story.Continue(), "She is trn:mara, seen 1.\n");
    EXPECT_THAT(changes, ElementsAre("seen1"));

    // "Default" matches no branch in GetTRN, so the function ends without a return and gives the
    // empty value. Items that the list does not declare are refused.
    List someone = story.MakeList("CHARACTER");
    someone.Add("Default");
    EXPECT_TRUE(story.Call("GetTRN", {someone}).Is(Value::Type::Nothing));
    EXPECT_THROW(someone.Add("Nobody"), Error);
    EXPECT_THROW(story.Call("GetNothing", {someone}), Error);
}

TEST(StoryTest, WhatTheHostThrowsLeavesContinueAsItIs) {
    Story story(Compiled("EXTERNAL fail()\nFine.\n~ fail()\nNever.\n=== elsewhere\nHere.\n-> END"));
    story.Bind("fail", {}, [](const std::vector<Value>&) -> Value { throw std::out_of_range("no such actor"); });
    EXPECT_EQ(story.Continue(), "Fine.\n");
    // The host's exception comes out with its own type, not wrapped in the story's Error. The flow
    // stops there, so "Never." is not read, but GoTo can start it again elsewhere.
    EXPECT_THROW(story.Continue(), std::out_of_range);
    EXPECT_FALSE(story.CanContinue());
    story.GoTo("elsewhere");
    EXPECT_EQ(story.Continue(), "Here.\n");
}

TEST(StoryTest, ObserversHearOfEachChangeOnceAndNotOfWhatLookingAheadTookBack) {
    Story story(Compiled(R"(
VAR a = 1
VAR b = 1
~ b = 2
~ a = 2
~ a = 3
~ b = 1
First.
~ a = 4
Second.
-> END
)"));
    std::vector<std::string> changes;
    // An empty name observes every variable. The returned number is needed later to stop
    // observing.
    const int all = story.Observe("", [&](const std::string& name, const Value& value) {
        changes.push_back(name + value.ToText());
        if (name == "a") story.SetVariable("b", value);  // observers may write, too
    });
    int ofB = 0;
    story.Observe("b", [&](const std::string&, const Value&) { ++ofB; });
    story.Continue();
    // Changes are told once per Continue, by comparing before and after: a goes from 1 over 2 to 3
    // and is told once, while b goes to 2 and back to 1 and is not told for that. The "b3" comes
    // from the observer's own write. The assignment of 4 behind "First." was looked at and taken
    // back, so it is not heard yet.
    EXPECT_THAT(changes, ElementsAre("a3", "b3"));
    story.Continue();
    EXPECT_THAT(changes, ElementsAre("a3", "b3", "a4", "b4"));
    EXPECT_EQ(ofB, 2);
    story.StopObserving(all);
    // The value of b is 4 already, so the remaining observer hears nothing and its count stays at
    // 2.
    story.SetVariable("b", 4);
    EXPECT_EQ(ofB, 2);
    EXPECT_THROW(story.SetVariable("c", 1), Error);
}

TEST(StoryTest, PositionsNameTheKnotAndStitch) {
    Story story(Compiled(R"(Top.
-> hall
=== hall
Head.
-> helper ->
-> north
= north
{0: never}
In the north.
* [Stay]
- -> END
=== helper
Help.
Helped.
->->
)"));
    story.Continue();
    // Current names what runs next. Text outside any knot has a path that begins with "0.".
    EXPECT_EQ(story.Current()->Path.substr(0, 2), "0.");
    story.Continue();
    EXPECT_EQ(story.Current()->Knot, "hall");
    EXPECT_EQ(story.Current()->Stitch, "");
    story.Continue();
    // The innermost place comes first: the tunnel "helper", then "hall", which waits for it to
    // return.
    ASSERT_EQ(story.CallStack().size(), 2u);
    EXPECT_EQ(story.CallStack()[0].Knot, "helper");
    EXPECT_EQ(story.CallStack()[1].Knot, "hall");
    EXPECT_EQ(story.SourceOf(story.Previous()->Path)->Line, 13);
    // The first of these two reads "Helped."; the second returns from the tunnel and goes on to
    // the stitch. The condition {0: never} prints nothing and does not make a line of its own.
    story.Continue();
    story.Continue();
    // Nothing runs next, and the choice ran last.
    EXPECT_FALSE(story.Current());
    EXPECT_EQ(story.Previous()->Knot, "hall");
    EXPECT_EQ(story.Previous()->Stitch, "north");
    EXPECT_EQ(story.SourceOf(story.Previous()->Path)->Line, 10);
}

TEST(StoryTest, AJumpOutOfAFunctionStaysInTheTunnel) {
    Story story(Compiled(R"(
-> shop ->
Outside.
-> END
=== shop
~ chat()
->->
=== fire
Fire!
->->
=== function chat
One.
Two.
)"));
    EXPECT_EQ(story.Continue(), "One.\n");
    // Jumps while the function "chat" is still running. With true as the last argument the
    // function is left, so "Two." is never read, but the tunnel stays open, and the ->-> in "fire"
    // returns to the line behind it.
    story.GoTo("fire", {}, true);
    EXPECT_EQ(story.Continue(), "Fire!\n");
    EXPECT_EQ(story.Continue(), "Outside.\n");
}

TEST(StoryTest, AFlowKeepsItsPlaceWhileAnotherRuns) {
    Story story(Compiled(R"(
VAR heard = ""
One. #tag
* [Choose]
- -> END
=== listener(what)
~ heard = what
Heard {what}.
More.
-> DONE
)"));
    story.Continue();
    for (const char* what : {"rain", "wind"}) {
        // In the second round the flow still stands before "More." from the first one. GoTo moves
        // it to the start of the knot with the new argument.
        story.SwitchFlow("listener");
        story.GoTo("listener", {what});
        EXPECT_EQ(story.Continue(), "Heard " + std::string(what) + ".\n");
        EXPECT_THAT(story.Flows(), ElementsAre("listener"));
        story.SwitchToDefaultFlow();
        // The text, tags and choices belong to the flow and return unchanged, while variables and
        // visit counts are shared: "heard" and the two visits are seen from the default flow.
        EXPECT_EQ(story.Text(), "One.\n");
        EXPECT_THAT(story.Tags(), ElementsAre("tag"));
        EXPECT_THAT(ChoiceTexts(story), ElementsAre("Choose"));
    }
    EXPECT_EQ(story.Variable("heard").AsString(), "wind");
    EXPECT_EQ(story.Visits("listener"), 2);
    EXPECT_THROW(story.GoTo("nowhere"), Error);
    // "listener" needs an argument, so it cannot be reached without one. Neither failed jump
    // disturbs the choices on offer.
    EXPECT_THROW(story.GoTo("listener"), Error);
    EXPECT_THAT(ChoiceTexts(story), ElementsAre("Choose"));
}

constexpr char ENGLISH[] = R"(
VAR gold = 3
LIST Bag = (rope), lamp
-> market
=== market
The market {is quiet|is loud}. You hold {gold} coins.
<> How nice.
* (buy) [Buy a {~plum|pear}] One coin.
  ~ gold--
  ~ Bag += lamp
  That was cheap.
  -> market
+ [Leave] -> END
)";

// Keeps the names of variables, knot and choice label from the English text, so a saved place can
// be found again. The sentences are built differently, with deeper conditions and more glue, and
// there is one more variable, so positions inside a line do not match.
constexpr char GERMAN[] = R"(
VAR gold = 3
VAR silver = 7
LIST Bag = (rope), lamp
-> market
=== market
Auf dem Markt {ist es still|ist Lärm}, {gold} Münzen hast du <>
<> dabei.
* (buy) [Kaufe eine {~Pflaume|Birne}] Für eine Münze.
  ~ gold--
  ~ Bag += lamp
  Das war {gold > 0:{gold > 1:sehr }}billig.
  -> market
+ [Geh] -> END
)";

TEST(StoryTest, ASavedStoryGoesOnInAnotherLanguage) {
    Story english(Compiled(ENGLISH));
    english.Continue();
    english.Choose(0);
    english.Continue();
    EXPECT_EQ(english.Text(), "One coin.\n");
    const std::string state = english.Save();

    // The saved text is restored as it was, in English; what follows comes from the German
    // program. One purchase left 2 coins, which is more than 1 and gives "sehr". The second visit
    // picks the second variant, and the choice already taken is not offered again. "silver" is not
    // in the saved state and keeps its starting value.
    Story german(Compiled(GERMAN));
    german.Load(state);
    EXPECT_EQ(german.Text(), "One coin.\n");
    EXPECT_EQ(german.Continue(), "Das war sehr billig.\n");
    EXPECT_EQ(german.Continue(), "Auf dem Markt ist Lärm, 2 Münzen hast du dabei.\n");
    EXPECT_THAT(ChoiceTexts(german), ElementsAre("Geh"));
    EXPECT_EQ(german.Variable("silver").AsInteger(), 7);
    EXPECT_EQ(german.Variable("Bag").ToText(), "rope, lamp");
}

TEST(StoryTest, AStoryIsSavedAtTheEndOfItsProgram) {
    Story story(Compiled("-> a\n=== a\nHi.\n-> END\n"));
    while (story.CanContinue()) story.Continue();
    // Nothing is left to run, so the state has no next position. Loading and saving it again must
    // give the same text.
    const std::string state = story.Save();
    story.Load(state);
    EXPECT_EQ(story.Save(), state);
}

TEST(StoryTest, ASeasonFollowsAnother) {
    const std::string door = "* Knock\n  Who is there?\n  -> END\n* Ring\n  Nobody.\n  -> END\n";
    // The first story ends with gold at 4, one visit to "hall" and the choice "Knock" taken.
    Story first(Compiled("VAR gold = 3\nVAR old = 1\n-> hall\n=== hall\n~ gold++\nA door.\n" + door));
    first.Continue();
    first.Choose(0);
    while (first.CanContinue()) first.Continue();

    Story second(Compiled("VAR gold = 0\nVAR new = 2\n-> yard\n=== yard\n{hall:{gold}|{new}} {yard}\n" + door +
                          "=== hall\n-> END\n"));
    // Unlike Load, this starts the second story at its own beginning and takes over what has the
    // same name. The visit to "hall" selects the first branch, which prints the old gold, 4, and
    // "yard" counts its first visit. The variable "old" has no counterpart and does no harm.
    second.Follow(first.Save());
    EXPECT_EQ(second.Continue(), "4 1\n");
    // A choice that looks like the one that was taken is still offered.
    EXPECT_THAT(ChoiceTexts(second), ElementsAre("Knock", "Ring"));
}

TEST(StoryTest, AStateThatDoesNotFitChangesNothing) {
    Story story(Compiled(ENGLISH));
    story.Continue();
    const std::string state = story.Save();
    // Ranges from empty and broken text to another version number and to a state whose version is
    // accepted but whose parts are incomplete.
    for (const char* bad : {"", "{}", "[1", R"({"version":2})", R"({"version":1,"turn":0,"random":[1]})"}) {
        EXPECT_THROW(story.Load(bad), Error) << bad;
    }
    Story other(Compiled("A.\n-> b\n=== b\nB.\n* x\n- -> END"));
    other.Continue();
    other.Continue();
    // A complete state, but from a program whose knots this one does not have. The comparison
    // below shows that none of the refused loads left anything half changed.
    EXPECT_THROW(story.Load(other.Save()), Error);
    EXPECT_EQ(story.Save(), state);
}

TEST(StoryTest, ErrorsNameFileAndLineAndStopTheFlow) {
    // Maps a source to the text its error must contain. Some would never end by themselves, such
    // as a divert back to its own gather or a function that calls itself, so the story has to stop
    // them with an error. Inside a function the message also names the calling line.
    const std::map<std::string, std::string> stories = {
        {"Text.\nMore {1 / x}.\n", "line 2: Division by zero"},
        {"Text.\n- (a)\n-> a\n", "line 3: The story goes on and on"},
        {"Text.\n{f(1)}\n=== function f(n)\n~ return f(n + 1)\n",
         "line 4, called in line 2: The call stack is too deep"},
        {"Text.\n->->\n", "line 2: ->-> stands outside a tunnel"},
        {"Text.\n-> t ->\n=== t\nSub.\n", "line 4: This tunnel ran out of content"},
        {"Text.\n-> x\n", "line 2: Cannot divert to an integer"},
        {"Text.\n{\"a\" - 1}\n", "line 2: Cannot subtract a string and an integer"},
        {"Text.\n~ x = g()\n=== function g\n~ x = 1\n", "line 2: A value is missing"},
        {"EXTERNAL e()\nText.\n{e()}\n", "line 3: The function \"e\" is not bound"},
        {"EXTERNAL again()\nText.\n~ h()\n=== function h\n~ again()\n",
         "line 5, called in line 3: The game and the story call"},
    };
    for (const auto& [source, message] : stories) {
        // The variable is added at the end so that it does not shift the line numbers in the
        // expected messages. Its value of 0 serves the division and the divert to a number.
        Story story(Compiled(source + "VAR x = 0\n"));
        // This function calls the story, which calls it again. Recursion that passes through the
        // host has to be stopped as well, before it uses up the real stack.
        story.Bind("again", {}, [&](const std::vector<Value>&) { return story.Call("h", {}); });
        EXPECT_EQ(story.Continue(), "Text.\n") << "an error behind a line leaves the line alone";
        std::string error;
        try {
            while (story.CanContinue()) story.Continue();
        } catch (const Error& caught) {
            error = caught.what();
        }
        EXPECT_THAT(error, HasSubstr(message));
        // An error ends the flow, so a loop on CanContinue also ends for a host that catches it
        // and carries on.
        EXPECT_FALSE(story.CanContinue());
    }
}

TEST(StoryTest, WhatCannotBeComparedIsDifferent) {
    Story story(Compiled(R"(LIST people = Ann, Bob
VAR friend = Ann
{friend == "Ann":a}{friend != "Ann":b}{friend > 3:c}{friend ? "Ann":d}{friend !? "Ann":e}{friend == Ann:f}
)"));
    // A list and a string or number are never equal and never contain each other, so just != and
    // !? hold, giving "b" and "e". The last comparison is between two lists and gives "f". The
    // five others leave a warning each and do not stop the story.
    EXPECT_EQ(story.Continue(), "bef\n");
    EXPECT_THAT(story.Warnings(), testing::SizeIs(5));
    EXPECT_THAT(story.Warnings()[0], HasSubstr("line 3: Cannot compare a list and a string"));
}

TEST(StoryTest, AQuestionWithoutAnswersIsNoEnd) {
    // True stands for a story that stops at a question with nothing to pick. In the second source
    // the choice can be taken once, so after the way back to "again" none is left. The last two
    // end by a gather or by END.
    const std::pair<const char*, bool> stories[] = {
        {"Text.\n* {false} [a]\n- Behind.\n", true},
        {"Text.\n- (again)\n* [a] -> again\n", true},
        {"Text.\n* [a]\n- Behind.\n", false},
        {"Text.\n* [a] -> END\n", false},
    };
    for (const auto& [source, lacksChoices] : stories) {
        Story story(Compiled(source));
        while (story.CanContinue()) {
            story.Continue();
            if (!story.Choices().empty()) story.Choose(0);
        }
        EXPECT_EQ(story.LacksChoices(), lacksChoices) << source;
    }
}

TEST(StoryTest, RunningOutOfContentIsAWarning) {
    Story story(Compiled("-> a\n=== a\nThe last line.\n"));
    // Looking ahead already finds that nothing follows and that there is no -> END, so the warning
    // is there together with the last line.
    EXPECT_EQ(story.Continue(), "The last line.\n");
    EXPECT_THAT(story.Warnings(), ElementsAre(HasSubstr("line 3: The story ran out of content")));
    EXPECT_FALSE(story.CanContinue());
}

}  // namespace
}  // namespace ink
