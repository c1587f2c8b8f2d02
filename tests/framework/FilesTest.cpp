/*
 * Checks reading and writing of records through protocols, each a serializer joined to a file
 * system: disk, memory, web and package. FilesTest gives every test a folder of its own process, a
 * FileManager whose default is JSON in memory, and a log. Tasks need engine frames to move on, so
 * Wait runs frames until a task is done, and Error turns its exception into text to compare. The
 * last two tests build their own engines, because they check what remains on disk when an engine
 * ends or its process is killed.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>

#include "engine/core/Random.h"
#include "engine/draw/Display.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Engine.h"
#include "framework/files/FileManager.h"
#include "framework/files/FileUtils.h"
#include "framework/files/HttpsFileSystem.h"
#include "framework/files/MediaSerializers.h"
#include "framework/files/PackageFileSystems.h"
#include "framework/files/SafeJson.h"
#include "framework/files/TextSerializers.h"
#include "server/WebServer.h"

using namespace game;
using testing::HasSubstr;

namespace {

struct Season {
    std::string TRN;
    int Number = 1;
    std::vector<std::string> Episodes;
    bool operator==(const Season&) const = default;
};
// Describes the fields to the JSON code; a field left out here would not be written or read.
BOOST_DESCRIBE_STRUCT(Season, (), (TRN, Number, Episodes))

struct Hat {
    int Size = 0;
};
BOOST_DESCRIBE_STRUCT(Hat, (), (Size))

}  // namespace

// Stands outside the unnamed namespace, because a specialization must be declared in a namespace
// that encloses the template. It also has to come before the first use of this form.
template <>
struct engine::JsonForm<std::shared_ptr<Hat>> : SafeObjectConverter<Hat> {};

namespace {

struct FilesTest : testing::Test {
    FilesTest() {
        Debug::Configure({.LogType = LogType::Warning, .UnsupportedPlatforms = {}});
        Debug::AddOutput(std::make_shared<PlatformLogOutput>());
        // Both directories lie below the test's folder, so removing that one folder clears up
        // after them.
        SetDirectories({.Streaming = folder / "shipped", .Persistent = folder / "data"});
    }
    ~FilesTest() override {
        Locator::Clear();
        std::filesystem::remove_all(folder);
    }

    template <class T>
    T Wait(Task<T> task) {
        // The short sleep gives background work a chance to run between frames.
        while (!task.IsDone()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine.RunFrame();
        }
        if constexpr (!std::is_void_v<T>) return task.Result();
        // A void task has no value, but asking for its result still throws what it failed with.
        task.Result();
    }
    /** What the task fails with. */
    template <class T>
    std::string Error(Task<T> task) {
        try {
            Wait(std::move(task));
        } catch (const std::exception& error) {
            return error.what();
        }
        return "none";
    }
    /** Reads and writes records on this file system. */
    std::shared_ptr<IProtocol> On(const std::shared_ptr<IFileSystem>& fileSystem) const {
        return std::make_shared<Protocol>(json, fileSystem);
    }
    std::string Disk(const std::string& path) const { return "disk://" + (folder / "data" / path).string(); }
    std::string Shipped(const std::string& path) const { return "package://" + (folder / "shipped" / path).string(); }

    // The process number keeps test runs at the same time out of each other's files.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("files-" + std::to_string(getpid()));
    Engine engine{0.02};
    const std::shared_ptr<ISerializer> json = std::make_shared<JsonSerializer>();
    // An address without a registered header ends up in this memory, as JSON.
    const std::shared_ptr<IFileManager> files =
        std::make_shared<FileManager>(json, std::make_shared<MemoryFileSystem>());
    std::vector<std::string> log;
    const Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(FilesTest, RecordsGoToDiskMemoryAndBack) {
    files->RegisterProtocol("disk://", json, std::make_shared<LocalFileSystem>());
    files->RegisterProtocol("memory://", json, std::make_shared<MemoryFileSystem>());
    const Season season{.TRN = "a", .Number = 3, .Episodes = {"x", "y"}};
    // The same steps run on both file systems, so they must agree even in the wording of their
    // errors. The disk path also lies in folders that do not exist yet.
    for (const std::string& uri : {Disk("new/folder/season.json"), std::string("memory://season")}) {
        EXPECT_FALSE(Wait(files->Exists(uri)));
        const auto written = Wait(files->Write(uri, season));
        // Records are written indented, by two spaces.
        EXPECT_THAT(*written.Bytes, HasSubstr("{\n  \"TRN\": \"a\""));
        EXPECT_TRUE(Wait(files->Exists(uri)));
        const auto read = Wait(files->Read<Season>(uri));
        EXPECT_EQ(read.Uri, uri);
        EXPECT_EQ(read.Data, season);
        EXPECT_EQ(*read.Bytes, *written.Bytes);
        Wait(files->Delete(uri));
        EXPECT_EQ(Error(files->Delete(uri)), "Cannot delete file because it does not exists: " + uri);
        EXPECT_EQ(Error(files->Read<Season>(uri)), "Could not find file. Uri " + uri);
    }
    // The failures above came out of the tasks and were not logged as well.
    EXPECT_TRUE(log.empty());
}

TEST_F(FilesTest, NothingIsNoRecord) {
    const auto memory = std::make_shared<MemoryFileSystem>();
    const auto records = On(memory);
    // Empty, blank and null contents mean the same: a pointer reads as null, while a plain record
    // has no way to say "nothing" and fails.
    for (const char* nothing : {"", " \n", "null"}) {
        Wait(memory->Write("save", std::make_shared<std::string>(nothing), {}));
        EXPECT_EQ(Wait(records->Read<std::shared_ptr<Season>>("save")).Data, nullptr);
        EXPECT_EQ(Error(records->Read<Season>("save")), "save: there is nothing in it");
    }
}

TEST_F(FilesTest, DamagedRecordsLeaveTheRestOfTheirFile) {
    using Hats = OrderedMap<std::string, std::shared_ptr<Hat>>;
    // Four entries, three ways of being empty: a has a wrong field and c is no object, so both
    // become null with a message. d is null already and gives none, which leaves two messages.
    const auto hats = FromJsonText<Hats>(R"({"a": {"Size": "big"}, "b": {"Size": 5}, "c": 1, "d": null})", "hats");
    EXPECT_EQ(ToJson(hats), R"({"a":null,"b":{"Size":5},"c":null,"d":null})");
    EXPECT_THAT(
        log, testing::ElementsAre(HasSubstr("Error deserializing object: Size: expected a whole number, found \"big\""),
                                  HasSubstr("Error deserializing object: expected an object, found 1")));
}

TEST_F(FilesTest, HeadersChooseTheProtocol) {
    const auto error = [&](const std::string& header) -> std::string {
        try {
            files->RegisterProtocol(header, json, std::make_shared<MemoryFileSystem>());
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_EQ(error("localJson://"), "none");
    EXPECT_EQ(error("localJson://"), "Cannot register protocol localJson://, it is already registered");
    // A header is one or more word characters followed by :// and nothing else. Each of these
    // breaks that in its own way, from the missing name to the second header.
    for (const char* wrong : {"", "://", "local-json://", "local:/", "local://x", "a://b://"}) {
        EXPECT_EQ(error(wrong), "Invalid protocol '" + std::string(wrong) + "'. Only word characters allowed.");
    }
    Wait(files->Write("localJson://a", 1));
    // Headers are compared with their case. LocalJson is therefore unknown and falls back to the
    // default protocol, which does not have the file, and leaves one warning.
    EXPECT_FALSE(Wait(files->Exists("LocalJson://a")));
    EXPECT_THAT(log, testing::ElementsAre(HasSubstr(
                         "There is not protocol registered for the uri : LocalJson://a. Returning default protocol")));
    EXPECT_EQ(Error(files->Read<int>("")), "The provided uri is null or empty");
    EXPECT_TRUE(files->UnregisterProtocol("localJson://"));
    // The second removal finds nothing and says so by its result, without throwing.
    EXPECT_FALSE(files->UnregisterProtocol("localJson://"));
}

TEST_F(FilesTest, NoPathLeavesItsDirectory) {
    WriteFile(folder / "secret", "1");
    WriteFile(folder / "data/sub/mine", "2");
    // Without a directory of its own, this file system is bound by the persistent one,
    // folder/data. The other may not leave folder/data/sub.
    const auto everywhere = On(std::make_shared<LocalFileSystem>());
    const auto below = On(std::make_shared<LocalFileSystem>(folder / "data/sub"));
    EXPECT_EQ(Wait(below->Read<int>("a://mine")).Data, 2);
    // Backslashes separate too: x and .. cancel out, which leaves mine.
    EXPECT_EQ(Wait(below->Read<int>("a://x\\..\\mine")).Data, 2);
    const std::string secret = folder / "secret";
    // Three ways to the same file outside. The second climbs from sub to data, enters x and leaves
    // it, then climbs to the folder itself; the third is an absolute path.
    for (const auto& path : {std::string("../../secret"), std::string("..\\x\\..\\..\\secret"), secret}) {
        // Reading, writing and deleting must refuse alike, whether or not the target exists.
        EXPECT_THAT(Error(below->Read<int>("a://" + path)), HasSubstr("leads out of")) << path;
        EXPECT_THAT(Error(below->Write("a://" + path, 3)), HasSubstr("leads out of")) << path;
        EXPECT_THAT(Error(below->Delete("a://" + path)), HasSubstr("leads out of")) << path;
    }
    EXPECT_THAT(Error(everywhere->Read<int>(Disk("../secret"))), HasSubstr("leads out of"));
    EXPECT_EQ(Wait(everywhere->Read<int>(Disk("sub/mine"))).Data, 2);
}

TEST_F(FilesTest, WebServersAreAskedAgain) {
    WebServer server(folder / "shipped");
    WriteFile(folder / "shipped/12/root.json", "7");
    // The last argument is the number of attempts for a read, as the counts below show.
    const auto web = On(std::make_shared<HttpsFileSystem>(server.Url(), 5, 4));
    int failures = 1;
    server.SetChange([&](const auto&, auto& answer) {
        // Counts down with each request, so exactly the first `failures` answers are errors.
        if (failures-- > 0) answer = {.Status = 500};
    });
    // The first answer is an error and the second succeeds, which makes 2 requests. The version
    // "12" becomes the first folder of the path.
    EXPECT_EQ(Wait(web->Read<int>("https://root.json", {}, "12")).Data, 7);
    EXPECT_EQ(server.Requests().size(), 2u);
    EXPECT_EQ(server.Requests().back().Path, "/12/root.json");

    failures = 100;
    EXPECT_EQ(Error(web->Read<int>("https://root.json")),
              "Could not read file at path '" + server.Url("root.json") + "'. Error code: InternalServerError");
    // Four more attempts, all failed: 2 + 4 = 6.
    EXPECT_EQ(server.Requests().size(), 6u);
    EXPECT_FALSE(Wait(web->Exists("https://root.json")));
    EXPECT_EQ(Error(web->Write("https://root.json", 1)),
              "Could not write file at path '" + server.Url("root.json") + "'. Error code: InternalServerError");
    // Exists and Write together add two, 6 + 2 = 8, so neither is repeated after an error.
    EXPECT_EQ(server.Requests().size(), 8u);

    // The answer is held back so that the reading is still under way when it is cancelled.
    server.SetChange([](const auto&, auto& answer) { answer.Delay = 20; });
    CancellationSource source;
    const auto reading = web->Read<int>("https://root.json", source.Token());
    while (server.Requests().size() < 9) engine.RunFrame();
    // The ninth request has arrived by now. The count must stay at 9, as a cancelled reading is
    // not tried again.
    source.Cancel();
    EXPECT_EQ(Error(reading), OperationCancelled().what());
    EXPECT_EQ(server.Requests().size(), 9u);
}

TEST_F(FilesTest, ThePackageIsReadByAddress) {
    WriteFile(folder / "shipped/a.json", "5");
    // The argument is put before the path, so a file on disk can play the package.
    files->RegisterProtocol("package://", json, std::make_shared<AndroidFileSystem>("file://"));
    EXPECT_TRUE(Wait(files->Exists(Shipped("a.json"))));
    EXPECT_FALSE(Wait(files->Exists(Shipped("b.json"))));
    EXPECT_EQ(Wait(files->Read<int>(Shipped("a.json"))).Data, 5);
    EXPECT_EQ(Error(files->Read<int>(Shipped("b.json"))),
              "Could not read file at path 'file://" + (folder / "shipped/b.json").string() + "'. Error: NotFound");

    files->RegisterProtocol("page://", json, std::make_shared<WebGLFileSystem>("file://"));
    const std::string onPage = "page://" + (folder / "shipped/a.json").string();
    EXPECT_EQ(Wait(files->Read<int>(onPage, {}, "3")).Data, 5);
    // In a URL, %25 stands for a percent sign, # starts a fragment and ? starts a query. The path
    // has to be escaped, or another file would be asked for.
    WriteFile(folder / "shipped/100%25 #1?.json", "7");
    EXPECT_EQ(Wait(files->Read<int>("page://" + (folder / "shipped/100%25 #1?.json").string(), {}, "3")).Data, 7);
    // The write is kept apart from the shipped file: the page reads back 6, while the package
    // still gives 5.
    Wait(files->Write(onPage, 6));
    EXPECT_EQ(Wait(files->Read<int>(onPage)).Data, 6);
    EXPECT_EQ(Wait(files->Read<int>(Shipped("a.json"))).Data, 5) << "nothing reaches the server";
}

TEST_F(FilesTest, PicturesBecomeTextures) {
    // Opened before the first texture is made and kept until the end of the test.
    const auto display = Display::OpenHidden(10, 10);
    const auto disk = std::make_shared<LocalFileSystem>();
    files->RegisterProtocol("disk://", std::make_shared<SpriteSerializer>(TextureImportSettings()), disk);
    WriteFile(folder / "data/lamp.png", Picture(64, 128, {9, 8, 7, 255}).ToPng());
    const auto lamp = Wait(files->Read<Ref<Sprite>>(Disk("lamp.png"))).Data;
    EXPECT_EQ(lamp->Texture->Name, "lamp");
    // One pixel of the picture is one unit of the sprite.
    EXPECT_EQ(lamp->Size(), Vec2(64, 128));
    Wait(files->Write(Disk("copy.png"), lamp));
    // PNG loses nothing, so the color must match exactly. The last corner also shows that the full
    // size was written.
    EXPECT_EQ(Picture::Decode(*ReadFile(folder / "data/copy.png"), "copy").At(63, 127), Color32(9, 8, 7, 255));
    EXPECT_TRUE(log.empty());

    // Begins like a PNG but holds no picture, so the reading must fail and name the file.
    WriteFile(folder / "data/broken.png", "\x89PNG and no more");
    EXPECT_THAT(Error(files->Read<Ref<Sprite>>(Disk("broken.png"))), HasSubstr("Cannot use the picture broken"));
    // Runs while the display is still open, so the textures go before it does.
    Assets::DestroyAll();
}

TEST_F(FilesTest, TheDefaultManagerKeepsItsFilesTogether) {
    LocalFileManagerInitializer* const module = SceneObject::Create("files")->Add<LocalFileManagerInitializer>();
    module->Init();
    const auto manager = Locator::Get<IFileManager>();
    Wait(manager->Write("localJson://a.json", 4));
    EXPECT_EQ(ReadFile(folder / "data/Files/a.json"), "4");
    EXPECT_EQ(Wait(manager->Read<int>("a.json")).Data, 4);
    module->Shutdown();
    // Shutdown takes the manager back out of the Locator.
    EXPECT_THROW(Locator::Get<IFileManager>(), std::runtime_error);
}

/** Writes one of two files again and again, until somebody ends the process. */
[[noreturn]] void WriteForEver(const std::string& uri) {
    // Made here, in the child process: a fork carries over just the calling thread, so whatever
    // runs on threads has to start after it.
    Engine engine(0.02);
    const auto disk =
        std::make_shared<Protocol>(std::make_shared<StringSerializer>(), std::make_shared<LocalFileSystem>());
    for (char letter = 'a';; letter = letter == 'a' ? 'b' : 'a') {
        // The two texts differ in letter and in length, so a mixture of them or a cut one can be
        // told from both.
        const auto writing = disk->Write(uri, std::string(letter == 'a' ? 300'000 : 500'000, letter));
        while (!writing.IsDone()) engine.RunFrame();
    }
}

TEST(QuitTest, WhatWasAskedToBeWrittenIsWritten) {
    const auto folder = std::filesystem::temp_directory_path() / ("quit-" + std::to_string(getpid()));
    SetDirectories({.Persistent = folder});
    constexpr int count = 160;
    {
        // Declared before the manager, so it is destroyed after it. No frame is run here: the
        // writes still open at the end of this block must be completed on the way out.
        const Engine engine;
        FileManager files(std::make_shared<JsonSerializer>(), std::make_shared<LocalFileSystem>());
        // 3000 texts of 17 characters come to more than 51,000 bytes a file, and 160 such files
        // are asked for at once.
        const std::vector<std::string> text(3000, "as much as a save");
        // Nobody waits for these tasks, so their completion depends on the shutdown.
        for (int i = 0; i < count; ++i) files.Write((folder / std::to_string(i)).string(), text).Forget();
    }
    int found = 0;
    for (int i = 0; i < count; ++i) found += std::filesystem::exists(folder / std::to_string(i));
    EXPECT_EQ(found, count);
    std::filesystem::remove_all(folder);
}

TEST(KilledWriterTest, LeavesAWholeFile) {
    const auto folder = std::filesystem::temp_directory_path() / ("killed-" + std::to_string(getpid()));
    SetDirectories({.Persistent = folder});
    const auto file = folder / "model.save";
    // The moment of the kill is random, so many rounds are needed to hit different points of a
    // write.
    for (int round = 0; round < 25; ++round) {
        const pid_t writer = fork();
        // Does not return, so the child never reaches the code below.
        if (writer == 0) WriteForEver("disk://" + file.string());
        while (!std::filesystem::exists(file)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // Up to 20 milliseconds. From the second round on the file is already there, so the kill
        // may even come before the child has written anything; the file of an earlier round must
        // then still be whole.
        std::this_thread::sleep_for(std::chrono::microseconds(Random::Between(0, 20'000)));
        kill(writer, SIGKILL);
        // Waits until the writer is really gone, so that nobody changes the file while it is read.
        waitpid(writer, nullptr, 0);

        const std::string found = *ReadFile(file);
        // Whole means one complete text, old or new. An empty, shortened or mixed file ends the
        // test at once.
        ASSERT_TRUE(found == std::string(300'000, 'a') || found == std::string(500'000, 'b'))
            << found.size() << " bytes that begin with " << found.substr(0, 1);
    }
    std::filesystem::remove_all(folder);
}

}  // namespace
