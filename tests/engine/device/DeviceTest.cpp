#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>
#include <thread>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/device/Clipboard.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct DeviceTest : testing::Test {
    DeviceTest() { SetDirectories({.Persistent = folder}); }
    ~DeviceTest() override {
        Preferences::Get().Flush();
        std::filesystem::remove_all(folder);
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("device-" + std::to_string(getpid()));
};

TEST_F(DeviceTest, PreferencesOutliveTheProcess) {
    const auto file = folder / "some.json";
    {
        Preferences preferences(file);
        EXPECT_EQ(preferences.Integer("GameId", 337), 337);
        for (int i = 0; i <= 100'000; ++i) preferences.Set("GameId", i);
        preferences.Set("volume", 1.0);
        preferences.Set("name", "Ada \"the\" \xC3\x89");
        preferences.Set("gone", 1);
        preferences.Delete("gone");
    }
    const Preferences again(file);
    EXPECT_EQ(again.Integer("GameId"), 100'000);
    EXPECT_EQ(again.Number("GameId"), 100'000);
    EXPECT_EQ(again.Number("volume"), 1);
    EXPECT_EQ(again.Text("name"), "Ada \"the\" \xC3\x89");
    EXPECT_EQ(again.Integer("name", 5), 5);
    EXPECT_FALSE(again.Has("gone"));
}

TEST_F(DeviceTest, PreferencesReachTheDiskWithoutBeingAsked) {
    const auto file = folder / "some.json";
    Preferences preferences(file);
    preferences.Set("a", 1);
    for (int i = 0; i < 500 && !ReadFile(file); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(Preferences(file).Integer("a"), 1);

    preferences.Set("a", 2);
    preferences.Flush();
    EXPECT_EQ(Preferences(file).Integer("a"), 2);
}

TEST_F(DeviceTest, DamagedPreferencesArePutAside) {
    std::vector<std::string> log;
    const auto listening = OnLogMessage([&](const LogMessage& message) { log.push_back(message.Text); });
    const auto file = folder / "some.json";
    for (const std::string damaged : {"{\"a\": 1, ", "[1]"}) {
        WriteFile(file, damaged);
        Preferences preferences(file);
        EXPECT_FALSE(preferences.Has("a"));
        preferences.Set("b", 2);
        EXPECT_EQ(ReadFile(file.string() + ".damaged"), damaged);
    }
    EXPECT_THAT(log, ElementsAre(testing::HasSubstr("some.json"), testing::HasSubstr("some.json")));
}

TEST_F(DeviceTest, WhatCannotBeReadIsLeftAlone) {
    const auto file = folder / "pipe.json";
    std::filesystem::create_directories(folder);
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    {
        Preferences preferences(file);
        preferences.Set("a", 1);
        EXPECT_EQ(preferences.Integer("a"), 1);
    }
    EXPECT_TRUE(std::filesystem::is_fifo(file));
}

TEST_F(DeviceTest, FactsAndIdentity) {
    EXPECT_EQ(EnumName(Device().Platform), "LinuxPlayer");
    EXPECT_GT(Device().MemoryInMegabytes, 100);
    EXPECT_GT(UsedMemoryInMegabytes(), 1);
    EXPECT_GE(Device().Processors, 1);
    EXPECT_FALSE(Device().Name.empty());

    const std::string id = DeviceId();
    EXPECT_EQ(id.size(), 32);
    EXPECT_EQ(DeviceId(), id);
    SetDirectories({.Persistent = folder / "other"});
    EXPECT_NE(DeviceId(), id);
    SetDirectories({.Persistent = folder});
    EXPECT_EQ(DeviceId(), id) << "after a restart";
}

TEST_F(DeviceTest, AFolderThatIsCopiedToAnotherDeviceGetsAnIdOfItsOwn) {
    const struct {
        const char *Name, *Before, *After;
        bool IsCopied, IsOther;
    } cases[] = {
        {"the next start", "a", "a", false, false},
        {"another device", "a", "b", true, true},
        {"another phone", "", "", true, true},
        {"a backup that is put back", "a", "a", true, false},
        {"a system that is set up anew", "a", "b", false, false},
        {"a container", "", "", false, false},
    };
    const auto place = folder / "game", other = folder / "copy";
    for (const auto& [name, before, after, isCopied, isOther] : cases) {
        SetDirectories({.Persistent = place});
        Device().System = before;
        KnowDevice();
        const std::string id = DeviceId();
        Preferences::Get().Flush();
        SetDirectories({.Persistent = folder});
        Preferences::Get();
        if (isCopied) {
            std::filesystem::copy(place, other);
            std::filesystem::remove_all(place);
            std::filesystem::rename(other, place);
        }

        SetDirectories({.Persistent = place});
        Device().System = after;
        for (const char* const start : {"first", "second"}) {
            KnowDevice();
            EXPECT_EQ(DeviceId() != id, isOther) << name << ", " << start << " start";
        }
    }
}

TEST_F(DeviceTest, ClipboardKeepsText) {
    Clipboard::SetText("Gr\xC3\xBC\xC3\x9F");
    EXPECT_EQ(Clipboard::Text(), "Gr\xC3\xBC\xC3\x9F");
}

TEST_F(DeviceTest, OpensAddressesWithoutAShell) {
    // Stands in for the desktop's own opener and notes what it was given.
    WriteFile(folder / "xdg-open",
              "#!/bin/sh\nprintf '%s\\n' \"$#\" \"$1\" > \"$(dirname \"$0\")/new\"\n"
              "mv \"$(dirname \"$0\")/new\" \"$(dirname \"$0\")/opened\"\n");
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);

    for (const std::string refused : {"file:///etc/passwd", "javascript:alert(1)", "-h", "https", "", "calc.exe"}) {
        EXPECT_FALSE(OpenAddress(refused)) << refused;
    }
    EXPECT_TRUE(OpenAddress("mailto:help@example.com?subject=It's `id` $(id); \"yes\""));
    for (int i = 0; i < 500 && !ReadFile(folder / "opened"); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(ReadFile(folder / "opened"), "1\nmailto:help@example.com?subject=It's%20%60id%60%20$(id);%20%22yes%22\n");
    setenv("PATH", path.c_str(), 1);
}

}  // namespace
