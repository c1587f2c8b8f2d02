#include "engine/motion/Tween.h"

#include <algorithm>

#include "engine/core/Ambience.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Engine.h"

namespace engine {

struct Tween::State {
    double Seconds;
    std::function<void(float)> Apply;
    TweenOptions Options;
    bool HasTarget;
    double Passed = 0;
    bool Active = true, Complete = false, Paused = false, Listed = false;

    bool IsGone() const { return HasTarget && !Options.Target; }
    double Length() const { return Options.Loops < 0 ? INFINITY : Seconds * std::max(1, Options.Loops); }

    void Show(double time) {
        const double loops = Seconds > 0 ? time / Seconds : std::max(1, Options.Loops);
        double whole;
        double part = std::modf(loops, &whole);
        if (part == 0 && whole > 0) part = 1, --whole;
        if (Options.PingPong && static_cast<int64_t>(whole) % 2 == 1) part = 1 - part;
        Apply(Options.Ease.At(static_cast<float>(part)));
    }
    double Delta() const {
        if (Options.Loops >= 0) return Options.Unscaled ? Time::UnscaledDelta() : Time::Delta();
        if (Options.Unscaled) return Ambience::PassAtWork();
        return Ambience::Pass(Passed - Options.Delay, Options.PingPong ? 2 * Seconds : Seconds);
    }
    void Advance(double delta) {
        if (Paused) return;
        if (IsGone()) {
            Active = false;
            return;
        }
        Passed += delta;
        const double time = Passed - Options.Delay;
        if (time < 0) {
            if (Options.WaitsAtBeginning) Apply(Options.Ease.At(0));
        } else if (time >= Length()) {
            Finish(Length());
        } else {
            Show(time);
        }
    }
    void Finish(double time) {
        Active = false;
        Complete = true;
        Show(time);
        if (Options.OnComplete) Options.OnComplete();
    }
};

namespace {

std::vector<std::shared_ptr<Tween::State>> running;
/** Tweens with an id, which can be restarted as long as somebody holds them. */
std::vector<std::weak_ptr<Tween::State>> named;

void List(const std::shared_ptr<Tween::State>& state) {
    // The latest to start comes last, and so wins.
    if (std::exchange(state->Listed, true)) std::replace(running.begin(), running.end(), state, {});
    running.push_back(state);
}

void RunTweens() {
    const size_t count = running.size();
    for (size_t i = 0; i < count; ++i) {
        const auto state = running[i];
        if (!state || !state->Active) continue;
        try {
            state->Advance(state->Delta());
        } catch (...) {
            state->Active = false;
            LogException(std::current_exception(), "Tween " + state->Options.Id);
        }
    }
    std::erase_if(running, [](const auto& state) {
        if (state && !state->Active) state->Listed = false;
        return !state || !state->Active;
    });
}
const FrameStep step(FramePhase::Motion, RunTweens);

template <class Action>
void ForNamed(const std::string& id, const Ref<Mortal>& target, Action&& action) {
    std::erase_if(named, [](const auto& state) { return state.expired(); });
    const auto snapshot = named;
    for (const auto& weak : snapshot) {
        const auto state = weak.lock();
        if (state && !state->IsGone() && state->Options.Id == id && (!target || state->Options.Target == target)) {
            action(state);
        }
    }
}

}  // namespace

Tween::Tween(double seconds, std::function<void(float)> apply, TweenOptions options)
    : state_(std::make_shared<State>(State{seconds, std::move(apply), std::move(options), false})) {
    state_->HasTarget = static_cast<bool>(state_->Options.Target);
    if (!state_->Options.Id.empty()) named.push_back(state_);
    state_->Active = false;
    if (state_->Options.Play) Restart();
}

bool Tween::IsActive() const { return state_ && state_->Active && !state_->IsGone(); }
bool Tween::IsComplete() const { return !state_ || state_->Complete; }

void Tween::Complete() {
    if (!IsActive()) return;
    state_->Finish(std::isinf(state_->Length()) ? state_->Seconds : state_->Length());
}

void Tween::Kill() {
    if (state_) state_->Active = false;
}

void Tween::Pause(bool paused) {
    if (state_) state_->Paused = paused;
}

void Tween::Rewind() {
    if (!state_ || state_->IsGone()) return;
    state_->Active = state_->Complete = false;
    state_->Show(0);
}

void Tween::Restart() {
    if (!state_ || state_->IsGone()) return;
    state_->Passed = 0;
    state_->Active = true;
    state_->Complete = state_->Paused = false;
    Ambience::Stir();
    state_->Advance(0);
    if (state_->Active) List(state_);
}

Wait Tween::End(CancellationToken token) const {
    return WaitUntil([tween = *this] { return !tween.IsActive(); }, std::move(token));
}

void Tweens::Restart(const std::string& id, Ref<Mortal> target) {
    ForNamed(id, target, [](const auto& state) { Tween(state).Restart(); });
}

void Tweens::Rewind(const std::string& id, Ref<Mortal> target) {
    ForNamed(id, target, [](const auto& state) { Tween(state).Rewind(); });
}

void Tweens::Pause(const std::string& id, Ref<Mortal> target) {
    ForNamed(id, target, [](const auto& state) { state->Paused = true; });
}

}  // namespace engine
