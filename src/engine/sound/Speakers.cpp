/*
 * Plays voices through OpenAL by streaming small pieces into each one's queue. Add makes a
 * Playback for a voice; each Speakers::Update then lets every Playback take back the buffers that
 * were heard, refill them and set gain and pause, and drops those that are over or failed. The
 * other owners of a Voice steer it through its fields and end it by letting go of it. Updates must
 * come well within the half second that is queued, or the sound has gaps.
 */
#include "engine/sound/Speakers.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <array>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/sound/AudioData.h"
#include "engine/sound/AudioOutput.h"

namespace engine {

/** One voice: keeps half a second of its samples waiting in the device's queue. */
class Playback {
  public:
    // A piece is a tenth of a second: at 44100 Hz in stereo 44100 / 10 * 2 = 8820 samples, and
    // five buffers make the half second. When there is no source left, the throw reaches
    // Speakers::Add, which logs it and goes on without the voice.
    explicit Playback(std::shared_ptr<Voice> voice)
        : voice_(std::move(voice)), reader_(voice_->Data), piece_(voice_->Data->Rate / 10 * voice_->Data->Channels) {
        alGetError();
        alGenSources(1, &source_);
        if (alGetError() != AL_NO_ERROR) throw AudioError("Too many sounds at the same time");
        alGenBuffers(buffers_.size(), buffers_.data());
        free_.assign(buffers_.begin(), buffers_.end());
    }
    ~Playback() {
        // The source goes first, because OpenAL does not delete buffers that are still in a queue.
        alDeleteSources(1, &source_);
        alDeleteBuffers(buffers_.size(), buffers_.data());
    }
    Playback(const Playback&) = delete;

    /** False when it is over. */
    bool Update() {
        // Only this Playback still holds the voice, so nobody can steer it any more and it ends.
        if (voice_.use_count() == 1) return false;
        alSourcef(source_, AL_GAIN, voice_->Gain);

        // The state is read before the count: when it is "stopped", all old buffers are counted, and none plays again.
        ALint state = 0, count = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        alGetSourcei(source_, AL_BUFFERS_PROCESSED, &count);
        for (; count > 0; --count) alSourceUnqueueBuffers(source_, 1, &free_.emplace_back());
        while (!free_.empty() && Fill(free_.back())) free_.pop_back();

        if (voice_->Paused) {
            if (state == AL_PLAYING) alSourcePause(source_);
        } else if (state != AL_PLAYING) {
            // With every buffer free, nothing is queued and nothing was left to read: the sound is
            // over. A source that merely ran dry has new buffers by now and is started again.
            if (free_.size() == buffers_.size()) return false;
            alSourcePlay(source_);
        }
        return true;
    }

  private:
    bool Fill(ALuint buffer) {
        size_t count = reader_.Read(piece_);
        // A short clip may go round several times in one piece: 1000 samples fill a piece of 4410
        // with four rewinds. A clip that gives nothing after a rewind would loop forever without
        // the break.
        while (count < piece_.size() && voice_->Loop) {
            reader_.Rewind();
            const size_t more = reader_.Read(std::span(piece_).subspan(count));
            if (more == 0) break;
            count += more;
        }
        if (count == 0) return false;
        alBufferData(buffer, voice_->Data->Channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, piece_.data(),
                     count * sizeof(int16_t), voice_->Data->Rate);
        alSourceQueueBuffers(source_, 1, &buffer);
        return true;
    }

    const std::shared_ptr<Voice> voice_;
    AudioReader reader_;
    std::vector<int16_t> piece_;
    ALuint source_ = 0;
    std::array<ALuint, 5> buffers_;
    std::vector<ALuint> free_;
};

Speakers::Speakers() : device_(alcOpenDevice(nullptr)) {
    if (!device_) throw std::runtime_error("there is no sound device");
    context_ = alcCreateContext(device_, nullptr);
    if (!alcMakeContextCurrent(context_)) {
        alcCloseDevice(device_);
        throw std::runtime_error("the sound device does not work");
    }
}

Speakers::~Speakers() {
    // The playbacks delete their sources and buffers, which needs the context to be current still.
    playing_.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context_);
    alcCloseDevice(device_);
}

void Speakers::Add(std::shared_ptr<Voice> voice) {
    try {
        playing_.push_back(std::make_unique<Playback>(std::move(voice)));
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
}

void Speakers::Update() {
    std::erase_if(playing_, [](const auto& playback) {
        try {
            return !playback->Update();
        } catch (const std::exception& error) {
            LogError(error.what());
            return true;
        }
    });
}

void Speakers::SetPaused(bool paused) {
    if (paused == std::exchange(paused_, paused)) return;
    const char* const name = paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    // Not every library has a name for its type.
    using Call = void (*)(ALCdevice*);
    // The functions belong to an extension; where it is missing, the pointer is null and the
    // device plays on.
    if (const auto call = reinterpret_cast<Call>(alcGetProcAddress(device_, name))) call(device_);
}

}  // namespace engine
