/*
 * Checks the audio manager, the playing of sounds by scene objects, and the reading of clips from
 * files. The fixture switches audio output off and registers one manager in the Locator, where
 * sources can find it. Time moves only through Frames, a quarter of a second per frame, so a
 * one-second clip fills four frames. Finish notices are counted in `finished`, and logged messages
 * gather in `log`.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/core/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/AudioOutput.h"
#include "framework/Debug.h"
#include "framework/audio/ZephrinAudioSource.h"
#include "framework/files/LocalFileSystem.h"
#include "framework/files/MediaSerializers.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct AudioTest : testing::Test {
    AudioTest() {
        AudioOutput::SetOn(false);
        Debug::Configure(
            {.StacktraceLogType = LogType::Exception, .LogType = LogType::Warning, .UnsupportedPlatforms = {}});
        Debug::AddOutput(std::make_shared<PlatformLogOutput>());
        Locator::Register<IAudioManager>(manager);
    }
    ~AudioTest() override {
        Locator::Clear();
        AudioOutput::SetOn(false);
    }

    void Frames(int count) {
        while (count-- > 0) engine.RunFrame();
    }
    std::shared_ptr<AudioFile> Add(const std::string& id, double seconds) {
        auto file = std::make_shared<AudioFile>();
        // One channel at 8000 samples per second, so 1 second makes 8000 samples.
        file->Clip = Assets::Add(std::make_unique<AudioClip>(std::vector<int16_t>(seconds * 8000), 1, 8000));
        manager->AddAudioFile(id, file);
        return file;
    }
    ZephrinAudioSource& Make(const std::string& id) {
        SceneObject* const object = SceneObject::Create("Radio");
        // The object sleeps while it is set up. The id and the listener must be in place before it
        // is switched on, as a file with PlayOnAwake starts right then.
        object->SetActive(false);
        ZephrinAudioSource& source = *object->Add<ZephrinAudioSource>();
        source.fileId = id;
        finishing += source.OnAudioFinish.Subscribe([this](ZephrinAudioSource&) { ++finished; });
        object->SetActive(true);
        return source;
    }
    // Finds the first root object named AudioSource; null means that no such object is in the
    // scene.
    static AudioSource* Heard() {
        for (SceneObject* const root : Scenes::Roots()) {
            if (root->Name == "AudioSource") return root->Get<AudioSource>();
        }
        return nullptr;
    }
    std::string Error(auto&& call) {
        try {
            call();
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "none";
    }

    Engine engine{0.25};
    const std::shared_ptr<IAudioManager> manager = std::make_shared<AudioManager>();
    int finished = 0;
    Connections finishing;
    std::vector<std::string> log;
    // Declared after `log`, so it is destroyed first and cannot write to a dead vector.
    const Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(AudioTest, TheManagerKeepsFilesWhileTheirClipsLive) {
    const auto song = Add("song", 1), bell = Add("bell", 1);
    EXPECT_EQ(Error([&] { Add("song", 1); }), "Database already contains an audio file with id song");
    EXPECT_FALSE(manager->TryAddAudioFile("song", bell));
    EXPECT_EQ(manager->GetAudioFile("song"), song);
    // The cleanup drops song because its clip is gone. bell keeps its clip and stays, or removing
    // it below would throw.
    Assets::Destroy(song->Clip);
    manager->ClenupAudioClips();
    EXPECT_EQ(Error([&] { manager->GetAudioFile("song"); }), "Invalid key song");
    EXPECT_EQ(Error([&] { manager->RemoveAudioFile("song"); }), "Invalid key song");
    EXPECT_FALSE(manager->TryRemoveAudioFile("song"));
    manager->RemoveAudioFile("bell");

    const Ref<AudioSource> source = manager->GetAudioSource();
    // The first source is still out, so a second request must give another.
    EXPECT_NE(manager->GetAudioSource(), source);
    manager->ReturnAudioSource(source);
    // After a frame the returned source counts as null, hence the error on returning it twice.
    Frames(1);
    EXPECT_EQ(Error([&] { manager->ReturnAudioSource(source); }), "Could not return a null audio source");
}

TEST_F(AudioTest, SoundsFinishAfterTheirLength) {
    const auto file = Add("bell", 1);
    file->PlayOnAwake = true;
    file->Volume = 0.5f;
    ZephrinAudioSource& bell = Make("bell");
    // Four frames make the full second, yet the end is noticed on the fifth.
    Frames(4);
    EXPECT_TRUE(Heard()->IsPlaying());
    EXPECT_EQ(Heard()->Volume, 0.5f);
    // A second Play while the sound runs changes nothing but the log.
    bell.Play();
    EXPECT_THAT(log, ElementsAre(HasSubstr("[ZephrinAudio]: Audio is already playing")));
    EXPECT_EQ(finished, 0);
    Frames(1);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Heard(), nullptr);

    file->Loop = true;
    // Switching off gives a notice at once, even though this sound had already finished: the count
    // goes from 1 to 2.
    bell.Object().SetActive(false);
    EXPECT_EQ(finished, 2);
    bell.Object().SetActive(true);
    // Nine frames are 2.25 seconds, more than two passes of the clip. The passes give no notice of
    // their own, so the count reaches 3 through the switching off alone.
    Frames(9);
    EXPECT_TRUE(Heard()->IsPlaying());
    bell.Object().SetActive(false);
    Frames(1);
    EXPECT_EQ(finished, 3);
    EXPECT_EQ(Heard(), nullptr);
}

TEST_F(AudioTest, WhatCannotBePlayedIsLogged) {
    Make("nothing").Play();
    EXPECT_THAT(log, ElementsAre(HasSubstr("Failed to initialize Audio File. Invalid key nothing"),
                                 HasSubstr("Null audio file")));
    log.clear();
    const auto file = Add("bell", 1);
    ZephrinAudioSource& bell = Make("bell");
    file->Disabled = true;
    bell.Play();
    // The file is still disabled here, but the missing clip is what gets reported, so the clip is
    // checked first.
    Assets::Destroy(file->Clip);
    bell.Play();
    EXPECT_THAT(log, ElementsAre(HasSubstr("disabled audio"), HasSubstr("Null audio clip")));
}

TEST_F(AudioTest, ClipsAreReadByAddress) {
    const auto folder = std::filesystem::temp_directory_path() / ("audio-" + std::to_string(getpid()));
    SetDirectories({.Persistent = folder});
    // The source path is relative, so the test has to run from the directory that holds `tests`.
    WriteFile(folder / "tone.mp3", *ReadFile("tests/engine/sound/data/tone.mp3"));
    const auto music =
        std::make_shared<Protocol>(std::make_shared<AudioClipSerializer>(), std::make_shared<LocalFileSystem>());
    const auto reading = music->Read<Ref<AudioClip>>("localMusic://" + (folder / "tone.mp3").string());
    while (!reading.IsDone()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // Reading needs frames to complete, so waiting alone would not be enough.
        Frames(1);
    }
    EXPECT_EQ(reading.Result().Data->Name, "tone");
    // MP3 stores sound in blocks of fixed size and often pads the ends, so the length is compared
    // loosely.
    EXPECT_NEAR(reading.Result().Data->Length(), 0.5, 0.1);
    std::filesystem::remove_all(folder);
}

}  // namespace
