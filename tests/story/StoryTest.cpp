#include <gmock/gmock.h>

#include "StoryConsole.h"

using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

/** What every story needs. */
const std::string head = R"(
VAR conversationLayerBlobId = ""
VAR playerName = ""
LIST CHARACTER = Default, Player, Mira
=== function GetTRN(thing)
~ return "{thing}"
=== function TraitGetExternal(entity, trait)
~ return 7
=== function BlobGetFloatExternal(id, path, otherwise)
~ return 7
=== start
)";

}  // namespace

TEST(StoryTest, ShowsWhoSpeaksAndHow) {
    const std::pair<const char*, const char*> lines[] = {
        {"Mira: Hello.", "Mira: Hello."},       {"Mira: (sad) At five: tea.", "Mira: At five: tea."},
        {"Mira: () Hm.", "Mira: Hm."},          {"Mira: (never closed", "Mira: (never closed"},
        {"Stranger: Who am I?", ": Who am I?"},
    };
    for (const auto& [line, shown] : lines) {
        StoryConsole console({.Text = "-> start\n" + head + line + "\n-> END\n"});
        EXPECT_TRUE(console.Play(100)) << line;
        EXPECT_THAT(console.Transcript, ElementsAre(shown));
    }
}

TEST(StoryTest, OffersChoicesThatNoLineCameWith) {
    StoryConsole console({.Text = "-> start\n" + head + R"(
Mira: Tea?
nobody says this
* [Yes]
- Mira: Good.
-> END)"});
    EXPECT_TRUE(console.Play(100));
    EXPECT_THAT(console.Transcript, ElementsAre("Mira: Tea?", "Mira: Tea?", "> Yes", "Mira: Good."));
}

// Whatever a function, a listener or a name does, the player can go on.
TEST(StoryTest, GoesOnWhenSomethingFails) {
    StoryConsole console({.Text = "-> start\n" + head + R"(
~ AddListenerExternal("PreSpeak", "nowhere")
~ ItemForcePurchaseExternal(())
~ temp points = Points()
Mira: {points} points.
-> END
=== function Points()
~ return BlobGetFloatExternal("", "", 1)
EXTERNAL AddListenerExternal(event, knot)
EXTERNAL ItemForcePurchaseExternal(item)
EXTERNAL BlobGetFloatExternal(id, path, otherwise))"});
    EXPECT_TRUE(console.Play(100));
    EXPECT_THAT(console.Transcript, ElementsAre("Mira: 7 points."));
    EXPECT_THAT(console.Errors, ElementsAre(HasSubstr("BlobGetFloatExternal failed (line 20, called in line 16)"),
                                            HasSubstr("ItemForcePurchaseExternal cannot be executed (line 15)"),
                                            HasSubstr("Could not find knot of name 'nowhere'")));
}

// Misspelt tags do nothing, so no line waits for a screen that does not exist.
TEST(StoryTest, TakesTagsThatNobodyKnowsAsNotWritten) {
    StoryConsole console({.Text = "-> start\n" + head + R"(
Mira: Tea? # choices-ui=gird # speaker=inisde
* [Yes]
* [No]
- Mira: Good.
-> END)"});
    const auto& tags = Model<DialogueConversationsModel>().Inside().Tags;
    const Connection hearing = Model<DialogueConversationsModel>().Inside().PendingDialogue.Subscribe(
        [&tags](bool) { EXPECT_EQ(tags.Count(), 0); });
    EXPECT_TRUE(console.Play(100));
    EXPECT_THAT(console.Errors, Contains(HasSubstr("Nobody knows choices-ui=gird (line 14)")));
    EXPECT_THAT(console.Errors, Contains(HasSubstr("Nobody knows speaker=inisde (line 14)")));
}

// A function that never ends locks nobody in, whoever calls it.
TEST(StoryTest, LetsThePlayerLeaveWhenNothingHappens) {
    const std::string calls[] = {"Mira: One.\n~ DeviceVibrateExternal()\nMira: Two.\n-> END\n",
                                 "Mira: One.\n~ AddListenerExternal(\"PreSpeak\", \"before\")\nMira: Two.\n-> END\n"
                                 "=== before(event)\n~ DeviceVibrateExternal()\n-> DONE\n"};
    for (const auto& call : calls) {
        StoryConsole console({.Text = "-> start\n" + head + call +
                                      "EXTERNAL AddListenerExternal(event, knot)\nEXTERNAL DeviceVibrateExternal()\n"});
        SceneFunction endless = *SceneFunctions::Find("DeviceVibrateExternal");
        endless.Execute = [](StoryValues, CancellationToken token) -> Task<StoryValue> {
            co_await WaitUntil([] { return false; }, token);
            co_return StoryValue();
        };
        SceneFunctions::Register(endless);
        const auto& isBusy = Locator::Get<RuntimeSceneService>()->IsBusy;
        EXPECT_FALSE(console.Play(9 * 60));
        EXPECT_TRUE(isBusy);
        EXPECT_FALSE(console.Play(2 * 60));
        EXPECT_FALSE(isBusy);
        EXPECT_THAT(console.Transcript, ElementsAre("Mira: One."));
    }
}

TEST(StoryTest, BeginsAnewWithTheSaveOfAnotherStory) {
    StoryConsole::Save saved;
    {
        StoryConsole other({.Text = "-> start\n" + head +
                                    "Mira: One.\nMira: Two.\n-> hall\n=== hall\nMira: Three.\n"
                                    "Mira: Four.\n-> END\n"});
        ASSERT_TRUE(other.Play(100));
        saved = other.Saved();
    }
    StoryConsole console({.Text = "-> start\n" + head + "Player: Hello.\n-> END\n", .From = saved});
    EXPECT_TRUE(console.Play(100));
    EXPECT_THAT(console.Transcript, ElementsAre("Player: Hello."));
}

TEST(StoryTest, TellsThePlayerWhenItCannotGoOn) {
    const std::pair<const char*, const char*> stories[] = {
        {"Mira: Hello.\n-> nowhere", "nowhere"},
        {"Mira: Hello.\n{1 / 0}\n-> END", "line"},
        {"Mira: Hello.\n-> round\n=== round\n-> round", "endless loop"},
        {"Mira: Hello.\n-> round\n=== round\n~ DbSaveExternal(\"n\", \"1\")\n-> round\n"
         "EXTERNAL DbSaveExternal(key, value)",
         "line 16: The story goes on and on"},
        {"Mira: Hello.\n-> round\n=== round\nNobody says this.\n-> round", "without a word"},
        {"Mira: Hello.\n* {playerName == \"Nobody\"} [Hello]\n- Mira: Bye.\n-> END",
         "No answer is left to choose (line 13)"},
    };
    for (const auto& [story, problem] : stories) {
        StoryConsole console({.Text = "-> start\n" + head + story + "\n"});
        EXPECT_FALSE(console.Play(1000)) << story;
        EXPECT_TRUE(console.IsOver);
        EXPECT_THAT(console.Errors, Contains(HasSubstr(problem)));
        EXPECT_THAT(console.Transcript.end()[-2], HasSubstr(problem));
        const std::string& saved = Model<GameStateModel>().CurrentStoryState;
        EXPECT_THAT(saved, Not(HasSubstr("problem"))) << "the player's own story stays as it was";
    }
}

TEST(StoryTest, RemembersWhoSaidWhat) {
    StoryConsole console({.Text = "-> start\n" + head + "Mira: No.\nPlayer: No.\nPlayer: No.\n-> END\n"});
    EXPECT_TRUE(console.Play(100));
    std::vector<std::string> speakers;
    for (const auto& line : Model<GameStateModel>().DialogueHistoryList) speakers.push_back(line.Key);
    EXPECT_THAT(speakers, ElementsAre("Mira", "Player"));
}

// What the old ending did counts once, and what it was told is nothing to the new chapter.
TEST(StoryTest, GoesOnWhereAnUpdateContinuesIt) {
    const std::string count = "~ temp n = DbLoadIntExternal(\"n\", 0)\n~ DbSaveExternal(\"n\", \"{n + 1}\")\n";
    const std::string ask = "~ temp old = DbLoadIntExternal(\"old\", 5)\n";
    const std::string chapter =
        "=== chapter\n~ temp new = DbLoadIntExternal(\"new\", 7)\n~ DbSaveExternal(\"n\", "
        "\"{DbLoadIntExternal(\"n\", 0) + 10}\")\nMira: {new}\n-> END\n";
    const std::string soon = "~ ReachedComingSoonContentExternal()\n-> END";
    const std::string functions =
        "EXTERNAL DbLoadIntExternal(key, otherwise)\nEXTERNAL DbSaveExternal(key, value)\n"
        "EXTERNAL ReachedComingSoonContentExternal()\n";
    const struct {
        std::string What, Before, After;
        std::vector<std::string> Lines;
    } endings[] = {
        {"calls", count + ask + "-> END", count + "-> chapter", {"Mira: 7", "n = 11"}},
        {"nothing", "-> END", count + "-> chapter", {"Mira: Bye.", "Mira: 7", "n = 11"}},
        {"a line more", count + "-> END", count + "Mira: Oh.\n-> chapter", {"Mira: Oh.", "Mira: 7", "n = 11"}},
        {"an answer", "* [Yes]\n" + count + "-> END", "* [Yes]\n" + count + "-> chapter", {"Mira: 7", "n = 11"}},
        {"another knot",
         "-> hand\n=== hand\n" + count + "-> END",
         "-> hand\n=== hand\n" + count + "-> chapter",
         {"Mira: 7", "n = 11"}},
        {"\"coming soon\" again", soon, "Mira: Oh.\n" + soon, {"Mira: Oh.", "n = "}},
        {"the end of a reply",
         "* [Yes]\nMira: Good.\n* [Maybe]\nMira: Good.\n- " + soon,
         "* [Yes]\nMira: Good.\n-> chapter\n* [Maybe]\nMira: Good.\n-> chapter\n- " + soon,
         {"Mira: 7", "n = 10"}},
        {"no way on", count + "-> END", count + "-> END", {"n = 1"}},
    };
    for (const auto& [what, before, after, lines] : endings) {
        StoryConsole::Save saved;
        const auto play = [&](const std::string& ending) {
            StoryConsole console(
                {.Text = "-> start\n" + functions + head + "Mira: Hello.\nMira: Bye.\n" + ending + "\n" + chapter,
                 .From = saved});
            EXPECT_TRUE(console.Play(100)) << what;
            saved = console.Saved();
            console.Transcript.push_back("n = " + Locator::Get<IDbService>()->Load<std::string>("n"));
            return console.Transcript;
        };
        play(before);
        EXPECT_EQ(play(after), lines) << what;
    }
}

TEST(StoryTest, ComingBackToTheEndKeepsTheSaveAsItIs) {
    StoryConsole::Save saved;
    std::vector<std::string> states;
    while (states.size() < 3) {
        StoryConsole console({.Text = "-> start\n" + head +
                                      "Mira: Bye.\n~ ReachedComingSoonContentExternal()\n-> END\n"
                                      "EXTERNAL ReachedComingSoonContentExternal()\n",
                              .From = saved});
        EXPECT_TRUE(console.Play(100));
        saved = console.Saved();
        states.push_back(ToJson(*Model<GameStateModel>().CalledFunctions));
    }
    EXPECT_EQ(states[2], states[1]);
}

TEST(StoryTest, EndsForNowWhereAWriterSaysSo) {
    const std::string scene = "// Robin's\n=== function a(b) ===\n~ return b\n=== b ===\nRobin: Hi.\n";
    const std::string soon = "Narrator: Soon.\n-> END";
    const std::string added = InkUtils::AddComingSoonContent(scene, soon);
    EXPECT_EQ(added, "// Robin's\n=== function a(b) ===\n~ return b\n=== b ===\n\n" + soon + "\n\nRobin: Hi.");
    EXPECT_EQ(InkUtils::AddComingSoonContent(added, soon), added);
    EXPECT_EQ(InkUtils::RemoveComingSoonContent(added, soon), scene.substr(0, scene.size() - 1));
    EXPECT_EQ(InkUtils::RemoveComingSoonContent(scene, soon), scene);
    EXPECT_EQ(InkUtils::RemoveComingSoonContent(scene, "\n"), scene) << "an empty block is none";
    EXPECT_EQ(InkUtils::AddComingSoonContent("", soon), soon);
    EXPECT_EQ(InkUtils::GetAssetsPath("a.b/c.json"), "a.b/c-assets.json");
}

TEST(StoryTest, TakesNamesAsTheyAre) { EXPECT_EQ(InkUtils::PlainText("(sad) <b>\nAnn"), "\u2060(sad) <\u2060b> Ann"); }
