/*
 * Records the default microphone into a ring of ten seconds and turns that into a clip. Start
 * opens the device and keeps the recording, and from then on SDL's audio thread hands each block
 * to Add. Stop closes the device before it touches the samples: closing ends the callbacks, so the
 * ring needs no lock.
 */
#include "engine/sound/Microphone.h"

#include <SDL.h>

#include <algorithm>
#include <span>

#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr int RATE = 44100;
constexpr size_t length = 10 * RATE;

/** Written by the system's thread while the device is open. */
struct Recording {
    SDL_AudioDeviceID Device = 0;
    std::vector<int16_t> Samples = std::vector<int16_t>(length);
    size_t Count = 0;

    // Count is not wrapped, only the index is, so that Stop can tell a ring that has gone round
    // from one filled in part.
    void Add(std::span<const int16_t> samples) {
        for (const int16_t sample : samples) Samples[Count++ % length] = sample;
    }
};
std::unique_ptr<Recording> recording;

}  // namespace

bool Microphone::Start() {
    Stop();
    auto started = std::make_unique<Recording>();
    SDL_AudioSpec wanted{.freq = RATE, .format = AUDIO_S16SYS, .channels = 1, .samples = 1024};
    wanted.userdata = started.get();
    wanted.callback = [](void* self, Uint8* bytes, int size) {
        static_cast<Recording*>(self)->Add({reinterpret_cast<const int16_t*>(bytes), size / sizeof(int16_t)});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        started->Device = SDL_OpenAudioDevice(nullptr, true, &wanted, nullptr, 0);
        if (started->Device == 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (started->Device == 0) {
        LogError(std::string("Cannot record: ") + SDL_GetError());
        return false;
    }
    recording = std::move(started);
    SDL_PauseAudioDevice(recording->Device, false);
    return true;
}

bool Microphone::IsRecording() { return recording != nullptr; }

Ref<AudioClip> Microphone::Stop() {
    if (!recording) return {};
    SDL_CloseAudioDevice(recording->Device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    const auto ended = std::exchange(recording, nullptr);
    auto& samples = ended->Samples;
    // Once the ring has gone round, the oldest sample lies where the next would be written: with
    // Count 500000 that is 500000 % 441000 = 59000, and the rotation brings it to the front.
    if (ended->Count > length) std::rotate(samples.begin(), samples.begin() + ended->Count % length, samples.end());
    return Assets::Add(std::make_unique<AudioClip>(std::move(samples), 1, RATE));
}

}  // namespace engine
