/*
 * Plays a clip and keeps track of its position by game time, without asking the speakers. The
 * voice is shared with the output: each late update writes volume, loop and pause into it, and
 * Stop ends the sound by letting go of it.
 */
#include "engine/sound/AudioSource.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/sound/AudioOutput.h"

namespace engine {

REGISTER_COMPONENT(AudioSource)

void AudioSource::Play() {
    Stop();
    if (!Clip || !IsRunning()) {
        LogWarning(Object().Path() + (Clip ? " is switched off and cannot play" : " has no sound to play"));
        return;
    }
    isPlaying_ = true;
    length_ = Clip->Length();
    startedAt_ = Time::Now();
    voice_ = std::make_shared<Voice>(Clip->Data());
    UpdateVoice();
    AudioOutput::Play(voice_);
}

void AudioSource::Stop() {
    isPlaying_ = false;
    pausedAt_.reset();
    voice_.reset();
}

void AudioSource::Pause() {
    if (!IsPlaying()) return;
    pausedAt_ = Time::Now();
    UpdateVoice();
}

void AudioSource::Resume() {
    if (!pausedAt_) return;
    // Started at 10, paused at 12 and resumed at 15, the start moves to 13 and the position is 2
    // again.
    startedAt_ += Time::Now() - *pausedAt_;
    pausedAt_.reset();
    UpdateVoice();
}

double AudioSource::Position() const { return isPlaying_ ? pausedAt_.value_or(Time::Now()) - startedAt_ : 0; }

void AudioSource::OnEnable() {
    if (PlayOnEnable) Play();
}

void AudioSource::OnLateUpdate() {
    if (!IsPlaying()) return;
    UpdateVoice();
    if (Position() < length_) return;
    if (Loop) {
        // Adding the length keeps the overshoot: 2.01 in a clip of 2 seconds becomes 0.01.
        startedAt_ += length_;
    } else {
        // Stopping comes first, so that a handler of Ended can call Play again.
        Stop();
        Ended.Notify(*this);
    }
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::OnPause(bool paused) { AudioOutput::SetPaused(paused); }

void AudioSource::UpdateVoice() {
    voice_->Gain = Volume * (Group ? Group->Gain() : 1);
    voice_->Loop = Loop;
    voice_->Paused = pausedAt_.has_value();
}

}  // namespace engine
