/*
 * Checks the sound code from reading clips to playing and recording them. The fixture gives each
 * test an engine with fixed steps of game time and a temporary folder as its assets, and keeps the
 * output off, so most tests count frames instead of listening. The two that need devices point the
 * audio libraries at files through environment variables, then compare the samples. Mixer
 * parameters and the time scale outlive a test, so tests that change them put them back.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <cstring>
#include <thread>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Engine.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Microphone.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct SoundTest : testing::Test {
    SoundTest() {
        SetDirectories({.Assets = folder});
        AudioOutput::SetOn(false);
    }
    // The output and the engine go before the folder, so nothing is using its files when they are
    // deleted.
    ~SoundTest() override {
        AudioOutput::SetOn(false);
        running.reset();
        std::filesystem::remove_all(folder);
    }

    void Run(int frames) {
        for (int i = 0; i < frames; ++i) running->RunFrame();
    }
    // Frames keep running while the task works, so game time passes here too. A failed task throws
    // from Result. Callers copy what they get, because the task is often a temporary that ends
    // with the statement.
    template <class T>
    const T& Wait(const Task<T>& task) {
        while (!task.IsDone()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            running->RunFrame();
        }
        return task.Result();
    }
    // The fields are JSON text for the component, so the source is built through a template and
    // its names are resolved as in loaded data.
    AudioSource* Make(const std::string& fields) {
        return Instantiate<AudioSource>(Assets::Add(std::make_unique<Template>(
            ParseJson("{\"name\": \"Radio\", \"components\": {\"AudioSource\": " + fields + "}}", "test"))));
    }

    // The process number keeps test programs that run at once out of each other's folders.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("sound-" + std::to_string(getpid()));
    // Four frames make a second. A quarter is exact in binary, so positions can be compared
    // without a tolerance.
    std::unique_ptr<Engine> running = std::make_unique<Engine>(0.25);
    /** Half a second of 440 Hz. */
    const std::string tone = *ReadFile("tests/engine/sound/data/tone.mp3");
    std::vector<std::string> log;
    Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

std::unique_ptr<AudioClip> Silence(double seconds) {
    return std::make_unique<AudioClip>(std::vector<int16_t>(seconds * 8000), 1, 8000);
}

// Root mean square, where 1 is full scale. Empty input gives 0, as the divisor is at least 1.
double Loudness(std::span<const int16_t> samples) {
    double sum = 0;
    for (const double sample : samples) sum += sample * sample;
    return std::sqrt(sum / std::max<size_t>(1, samples.size())) / 32768;
}
// Expects the plain 44-byte header with nothing between it and the samples, and at least that many
// bytes.
std::vector<int16_t> SamplesOf(const std::string& wav) {
    constexpr size_t head = 44;
    std::vector<int16_t> samples((wav.size() - head) / 2);
    std::memcpy(samples.data(), wav.data() + head, samples.size() * 2);
    return samples;
}

TEST_F(SoundTest, ReadsMp3AndWav) {
    std::string longTone;
    for (int i = 0; i < 30; ++i) longTone += tone;
    const struct {
        std::string Bytes;
        double Seconds;
    } cases[] = {{tone, 0.55}, {longTone, 16.5}, {Silence(2)->ToWav(), 2}};
    for (const auto& [bytes, seconds] : cases) {
        for (const auto storage : {AudioStorage::Packed, AudioStorage::Decoded}) {
            const auto clip = Wait(AudioClip::Read(bytes, "some", storage));
            EXPECT_NEAR(clip->Length(), seconds, seconds * 0.1);
            const std::string wav = clip->ToWav();
            EXPECT_EQ(AudioClip(clip->Data()).ToWav(), wav);
            // The length of 2 seconds marks the silent case. The tone's 0.35 is a sine that peaks
            // at about half of full scale.
            EXPECT_NEAR(Loudness(SamplesOf(wav)), seconds == 2 ? 0 : 0.35, 0.05);
            EXPECT_EQ(Wait(AudioClip::Read(wav, "copy"))->ToWav(), wav);
        }
    }
}

TEST_F(SoundTest, DamagedSoundsAreErrorsWithAName) {
    const std::string wav = Silence(1)->ToWav();
    std::string noise;
    // A fixed generator that wraps at 32 bits, so the noise is the same in each run.
    for (unsigned i = 1; noise.size() < 5000; i = i * 1103515245 + 12345) noise += static_cast<char>(i >> 16);
    std::string racing = wav;
    const uint32_t rate = 3'000'000'000;
    // Byte 24 of a WAV header holds the sample rate. This one fits 32 bits unsigned but is too
    // large for a signed int.
    std::memcpy(racing.data() + 24, &rate, sizeof rate);
    for (const std::string& bytes : {racing, std::string(), std::string("<html>Not found</html>"), noise,
                                     wav.substr(0, 30), std::string(10'000, '\0'), std::string("RIFF")}) {
        const auto task = AudioClip::Read(bytes, "music/theme");
        while (!task.IsDone()) running->RunFrame();
        try {
            task.Result();
            ADD_FAILURE() << bytes.substr(0, 20) << " is a sound";
        } catch (const AudioError& error) {
            EXPECT_THAT(error.what(), HasSubstr("music/theme"));
        }
    }
}

TEST_F(SoundTest, TheEndFollowsGameTime) {
    auto* const source = Make("{}");
    source->Clip = Assets::Add(Silence(2.5));
    int ends = 0;
    const auto connection = source->Ended.Subscribe([&](AudioSource& ended) {
        EXPECT_EQ(&ended, source);
        EXPECT_FALSE(ended.IsPlaying());
        ++ends;
    });
    // Returns how many frames pass until the next end, or 100 if none comes.
    const auto framesToTheEnd = [&] {
        const int before = ends;
        int frames = 0;
        for (; ends == before && frames < 100; ++frames) Run(1);
        return frames;
    };
    source->Play();
    EXPECT_EQ(framesToTheEnd(), 10);

    source->Play();
    Time::SetScale(0.5);
    // At half speed a frame is worth 0.125 seconds, so 2.5 seconds take 20.
    EXPECT_EQ(framesToTheEnd(), 20);
    Time::SetScale(1);

    source->Play();
    Run(4);
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    Run(50);
    // Four frames are one second, and the 50 paused ones add nothing. The 1.5 seconds left take 6
    // more.
    EXPECT_EQ(source->Position(), 1);
    source->Resume();
    EXPECT_EQ(framesToTheEnd(), 6);

    source->Loop = true;
    source->Play();
    // 100 frames are 25 seconds, exactly ten rounds, so the source is back at the start of a
    // round. One more frame leaves 9 of its 10.
    EXPECT_EQ(framesToTheEnd(), 100);
    EXPECT_TRUE(source->IsPlaying());
    source->Loop = false;
    Run(1);
    EXPECT_TRUE(source->IsPlaying()) << "the last round is played to its end";
    EXPECT_EQ(framesToTheEnd(), 9);

    source->Play();
    source->Stop();
    source->Play();
    Assets::Destroy(source->Clip);
    EXPECT_EQ(framesToTheEnd(), 10) << "the clip is heard to its end";

    source->Clip = Assets::Add(Silence(1));
    source->Play();
    source->Object().SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    // Being switched off stops the sound without announcing an end.
    EXPECT_EQ(framesToTheEnd(), 100);
}

TEST_F(SoundTest, GroupsFollowTheMixersParameters) {
    WriteFile(folder / "mixer.json",
              R"({"Music": {"Parameter": "MusicVolume"}, "Interface": {"Volume": -20, "Parameter": "SoundsVolume"}})");
    WriteFile(folder / "sounds/theme.mp3", tone);
    auto* const source = Make(R"({"Clip": "theme", "Group": "Music", "Loop": true, "PlayOnEnable": true})");
    EXPECT_TRUE(source->IsPlaying());
    const auto sounds = Assets::Find<AudioGroup>("Interface");

    AudioMixer::Set("MusicVolume", -80);
    // Volumes are decibels: -20 is a gain of 0.1, and the lowest, -80, is complete silence, not
    // 0.0001. A group's own volume and its parameter add up, so -20 and -20 give 0.01.
    EXPECT_EQ(source->Group->Gain(), 0);
    EXPECT_FLOAT_EQ(sounds->Gain(), 0.1f);
    AudioMixer::Set("MusicVolume", 0);
    AudioMixer::Set("SoundsVolume", -20);
    EXPECT_EQ(source->Group->Gain(), 1);
    EXPECT_FLOAT_EQ(sounds->Gain(), 0.01f);
    AudioMixer::Set("SoundsVolume", 0);

    EXPECT_FALSE(Assets::Find<AudioGroup>("Voices"));
    EXPECT_THROW(Make(R"({"Group": "Voices"})"), JsonError);
}

TEST_F(SoundTest, WhatPlaysCanBeHeard) {
    // The library's own device that writes a file as fast as a real one plays.
    const auto heard = folder / "heard.wav";
    WriteFile(
        folder / "alsoft.conf",
        "[general]\nchannels = mono\nsample-type = int16\nfrequency = 44100\n[wave]\nfile = " + heard.string() + "\n");
    // Both variables have to be in place before the output is switched on and opens the device.
    setenv("ALSOFT_CONF", (folder / "alsoft.conf").c_str(), 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    AudioOutput::SetOn(true);

    std::string longTone;
    for (int i = 0; i < 30; ++i) longTone += tone;
    auto* const source = Make("{}");
    source->Clip = Wait(AudioClip::Read(longTone, "long"));
    // One frame passes the volume on, then the sound plays in real time while no frames run. 400
    // milliseconds leave at least three whole tenths at each level.
    const auto listen = [&](float volume, int milliseconds = 400) {
        source->Volume = volume;
        Run(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    };
    const auto start = std::chrono::steady_clock::now();
    source->Play();
    // Nothing should be written during this pause. The last check finds it as the gap between the
    // file's length and the time spent.
    Engine::SetPaused(true);
    std::this_thread::sleep_for(std::chrono::milliseconds(600));
    Engine::SetPaused(false);
    listen(1);
    listen(0);
    listen(0.5);
    source->Clip = Wait(AudioClip::Read(tone, "short"));
    // The clip lasts about 0.55 seconds, so 800 milliseconds go over the seam of the loop, which
    // must not be heard as silence.
    source->Loop = true;
    source->Play();
    listen(1, 800);
    source->Stop();
    listen(1);
    // Closing the device finishes the file before it is read.
    AudioOutput::SetOn(false);
    const std::chrono::duration<double> spent = std::chrono::steady_clock::now() - start;

    // The level in each tenth of a second. It counts when two in a row have it, which leaves out the changes.
    const auto samples = SamplesOf(*ReadFile(heard));
    constexpr size_t tenth = 4410;
    std::vector<std::string> levels;
    std::string last;
    for (size_t i = 0; i + tenth <= samples.size(); i += tenth) {
        const double loudness = Loudness(std::span(samples).subspan(i, tenth));
        // Full volume measures about 0.35 and half about 0.175. Values between the bands get no
        // name and break a run.
        const std::string level = loudness < 0.01                     ? "silent"
                                  : loudness > 0.3                    ? "loud"
                                  : loudness > 0.14 && loudness < 0.2 ? "half"
                                                                      : "";
        if (!level.empty() && level == last && (levels.empty() || levels.back() != level)) levels.push_back(level);
        last = level;
    }
    EXPECT_THAT(levels, ElementsAre("loud", "silent", "half", "loud", "silent"));
    EXPECT_LT(samples.size() / 44100.0, spent.count() - 0.5) << "the speakers rest in the background";
}

TEST_F(SoundTest, TheMicrophoneKeepsTenSeconds) {
    // A rising ramp up to 22049, which fits 16 bits, so each sample differs and a lost or shifted
    // one shows.
    std::vector<int16_t> said(44100 / 2);
    for (size_t i = 0; i < said.size(); ++i) said[i] = static_cast<int16_t>(i);
    WriteFile(folder / "said", {reinterpret_cast<const char*>(said.data()), said.size() * 2});
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILEIN", (folder / "said").c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);

    EXPECT_FALSE(Microphone::Stop());
    ASSERT_TRUE(Microphone::Start());
    EXPECT_TRUE(Microphone::IsRecording());
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    const auto clip = Microphone::Stop();
    EXPECT_FALSE(Microphone::IsRecording());
    // The clip is ten seconds long however short the recording was, so only the half second that
    // was fed in is compared.
    EXPECT_EQ(clip->Length(), 10);
    auto samples = SamplesOf(clip->ToWav());
    samples.resize(said.size());
    EXPECT_EQ(samples, said);

    setenv("SDL_AUDIODRIVER", "none such", 1);
    EXPECT_FALSE(Microphone::Start());
    EXPECT_THAT(log, testing::Contains(HasSubstr("Cannot record")));
}

}  // namespace
