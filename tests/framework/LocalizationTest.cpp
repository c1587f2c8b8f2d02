/*
 * Checks how keys turn into texts, how labels react to a change of language, and how translation
 * files are read. The fixture puts one manager into the global Locator, where ToLocalized and the
 * label components find it, and backs it with a file system in memory. Warnings are collected in a
 * list, because much of the behaviour on missing keys, languages and files can be seen there
 * alone.
 */
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/scene/Engine.h"
#include "framework/files/MemoryFileSystem.h"
#include "framework/files/TextSerializers.h"
#include "framework/localization/LocalizedText.h"
#include "framework/localization/ToLocalized.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct LocalizationTest : testing::Test {
    LocalizationTest() {
        Debug::Configure({.LogType = LogType::Warning});
        Debug::AddOutput(std::make_shared<PlatformLogOutput>());
        Locator::Register<ILocalizationManager>(texts);
        // "Bed" occurs in two English tables with different texts, and "Tea" only in the second,
        // to show how tables of one language are combined.
        texts->AddFile(Languages::en_US, {{{"Chapter", "Chapter {0}"}, {"Bed", "Bed"}}});
        texts->AddFile(Languages::en_US, {{{"Bed", "Bunk"}, {"Tea", "Tea"}}});
        texts->AddFile(Languages::de_DE, {{{"Bed", "Bett"}}});
    }
    // The Locator outlives the fixture, so its entries have to be removed for the next test.
    ~LocalizationTest() { Locator::Clear(); }

    Engine engine{0.02};
    const std::shared_ptr<MemoryFileSystem> memory = std::make_shared<MemoryFileSystem>();
    const std::shared_ptr<ILocalizationManager> texts =
        std::make_shared<LocalizationManager>(std::make_shared<FileManagerFilesLoader>(std::make_shared<FileManager>(
                                                  std::make_shared<JsonSerializer>(), memory)),
                                              Languages::en_US, true, Languages::en_US);
    std::vector<std::string> log;
    // Declared after log, so it disconnects first and no message can arrive at a destroyed list.
    const Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(LocalizationTest, KeysBecomeTexts) {
    EXPECT_EQ(ToLocalized("Bed"), "Bed") << "the first text counts";
    EXPECT_EQ(ToLocalized("Tea"), "Tea");
    EXPECT_EQ(ToLocalized("Chapter", 5), "Chapter 5");
    EXPECT_EQ(ToLocalized("bed"), "MISSING:bed");
    // Asked a second time on purpose: the placeholder is returned again, but the warning is logged
    // once. Keys are case sensitive, so "Bed" does not answer for "bed".
    EXPECT_EQ(ToLocalized("bed"), "MISSING:bed");
    EXPECT_THAT(log, ElementsAre(HasSubstr("Missing localized text for key: bed")));
}

TEST(SortKeyTest, TextsStandAsReadersLookForThem) {
    std::vector<std::string> texts{"Zebra", "Über uns", "zum Zug", "Uhr", "カメラ", "かばん", "Ticket"};
    // Sorts by the computed key and not by the strings. By bytes "Über uns" would follow "zum
    // Zug"; here it counts as a U and precedes "Uhr", since b comes before h.
    std::ranges::sort(texts, {}, SortKey);
    EXPECT_THAT(texts, ElementsAre("Ticket", "Über uns", "Uhr", "Zebra", "zum Zug", "かばん", "カメラ"));
}

TEST_F(LocalizationTest, LabelsFollowTheLanguage) {
    const auto add = [](const char* key, bool unsafe) {
        SceneObject* const object = SceneObject::Create(key);
        // Kept inactive until the key is set, so LocalizedText does not look up an empty entry
        // when it is added.
        object->SetActive(false);
        Label* const label = object->Add<Label>();
        LocalizedText* const text = object->Add<LocalizedText>();
        text->entryName = key;
        text->useUnsafeLoc = unsafe;
        object->SetActive(true);
        return label;
    };
    const Label* const bed = add("Bed", false);
    const Label* const tea = add("Tea", true);
    EXPECT_EQ(*bed->Text, "Bed");
    // Labels change at once, without a frame. The German table has no "Tea", so that label shows a
    // placeholder and the warning names both language and key.
    texts->SetLanguage(Languages::de_DE);
    EXPECT_EQ(*bed->Text, "Bett");
    EXPECT_EQ(*tea->Text, "ENTRY_NOT_FOUND");
    EXPECT_THAT(log, ElementsAre(HasSubstr("The file for de_DE does not contain an entry for Tea")));
    texts->SetLanguage(Languages::fr_FR);
    EXPECT_THAT(log.back(), HasSubstr("No localization file loaded for language: fr_FR"));
}

TEST_F(LocalizationTest, ADamagedTableNamesItsFile) {
    // Runs frames until the load has ended and turns its outcome into text. The return type is
    // spelled out so that the message is copied before the exception that owns it is gone.
    const auto load = [&](const char* uri) -> std::string {
        const auto loading = texts->LoadFile(Languages::ja_JP, uri);
        while (!loading.IsDone()) engine.RunFrame();
        try {
            loading.Result();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "none";
    };
    memory->Write("good.json", std::make_shared<std::string>(R"({"entries": {"Tea": "お茶"}})"), {}).Forget();
    // The value is an array where a string belongs, and the error must name the file and the path
    // to the entry.
    memory->Write("bad.json", std::make_shared<std::string>(R"({"entries": {"Tea": ["お茶"]}})"), {}).Forget();
    EXPECT_EQ(load("good.json"), "none");
    EXPECT_EQ(texts->GetLocalizedTextForLanguage("Tea", Languages::ja_JP), "お茶");
    EXPECT_THAT(load("bad.json"), HasSubstr("bad.json: entries.Tea"));
    // A file that does not exist is no error for the caller: the task ends normally and a warning
    // tells of it.
    EXPECT_EQ(load("none.json"), "none");
    EXPECT_THAT(log.back(), HasSubstr("Cannot load file none.json because it does not exist"));
}

}  // namespace
