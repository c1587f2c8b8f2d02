/*
 * Runs countdowns and repeating timers on the ticks of the tick manager, from Start until Stop.
 */
#include "framework/services/Timers.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace game {

void Countdown::Start() {
    Debug::Log(Format("Countdown started. Time: {0}", startTime_), DebugChannels::TIME);
    currentTime_ = startTime_;
    tickManager_->Register(shared_from_this());
}

void Countdown::Stop() {
    Debug::Log("Countdown stopped", DebugChannels::TIME);
    tickManager_->Unregister(this);
}

void Countdown::Tick(float deltaTime) {
    if (currentTime_ <= 0) return;
    currentTime_ -= deltaTime;
    // Can report a value below zero: 0.01 left and a frame of 0.03 give -0.02.
    OnTimeChanged.Notify(currentTime_);
    if (currentTime_ > 0) return;
    OnCountdownEnded.Notify();
    Stop();
}

void Timer::Start() {
    lastTickTime_ = Time::Now();
    tickManager_->Register(shared_from_this());
}

void Timer::Tick(float deltaTime) {
    if (Time::Now() - lastTickTime_ < tickInterval_.Value()) return;
    // Counts anew from this frame: with an interval of 1, a call at 1.2 makes the next due at 2.2.
    lastTickTime_ = Time::Now();
    callback_(deltaTime);
}

int MinMax::GetRandomValue() const { return Random::Between(Min, Max); }

}  // namespace game
