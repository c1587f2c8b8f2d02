#include "avatar/motion/PartAnimation.h"

#include <algorithm>

#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/TextCase.h"

namespace game {

float PartAnimation::CurrentTime() const {
    const auto track = skeleton_ ? skeleton_->Animations().Current(0) : nullptr;
    return track ? static_cast<float>(track->TrackTime()) : 0;
}

const skeleton::Animation* PartAnimation::Find(const std::string& name) const {
    if (!skeleton_) return nullptr;
    const skeleton::SkeletonData& data = skeleton_->Skeleton().Data();
    if (const auto* const exact = data.FindAnimation(name)) return exact;
    const auto found = std::find_if(data.Animations.begin(), data.Animations.end(),
                                    [&](const auto& animation) { return EqualsIgnoringCase(animation.Name, name); });
    return found == data.Animations.end() ? nullptr : &*found;
}

OrderedMap<std::string, float> PartAnimation::DurationsOf(const std::string& name, const std::string& plainName) const {
    OrderedMap<std::string, float> durations;
    for (const char* phase : {"-start", "-loop", "-end"}) {
        const auto* const animation = Find(name + phase);
        durations.Set(plainName + phase, animation ? static_cast<float>(animation->Duration) : 0);
    }
    return durations;
}

Task<> PartAnimation::Play(const skeleton::Animation* animation, bool loop, float leastDuration,
                           CancellationToken token) {
    if (!animation || !skeleton_) co_return;
    skeleton_->Animations().Play(0, *animation, loop);
    if (loop) co_return;
    const double end = Time::Now() + std::max(animation->Duration, static_cast<double>(leastDuration));
    co_await WaitUntil([end] { return Time::Now() > end; }, token);
}

void PartAnimation::JumpToEnd(const std::string& name, std::initializer_list<const char*> phases) {
    for (const char* phase : phases) {
        const auto* const animation = Find(name + phase);
        if (!animation) continue;
        const auto track = skeleton_->Animations().Play(0, *animation, false);
        track->MixDuration = 0;
        track->SetTrackTime(animation->Duration);
        return;
    }
}

void PartAnimation::SetTalking(bool isTalking) {
    isTalking_ = isTalking;
    if (!skeleton_) return;
    skeleton::AnimationState& state = skeleton_->Animations();
    const auto* const talk = isTalking ? Find(active_.Name + "-talk") : nullptr;
    talk ? void(state.Play(1, *talk, true)) : state.Clear(1);
}

Task<> PartAnimation::Change(std::string name, PlaybackParameters parameters, CancellationToken token) {
    next_ = {name, parameters};
    const int wish = ++wishes_;
    if (parameters.OverridePreviousAnimation) {
        playback_.Renew();
        active_ = {};
    } else if (isChanging_) {
        co_return;
    }
    isChanging_ = true;
    const CancellationToken playback = playback_.Token();
    while (next_) {
        if (const auto* const end = Find(active_.Name + "-end"); end && !active_.Name.empty()) {
            const float least = active_.Parameters.GetMinimumDurationForAnim(end->Name);
            co_await Play(end, false, least, CancellationSource::Linked(playback, token).Token());
            if (playback.IsCancelled()) co_return;
            // A newer wish is somebody else's.
            if (token.IsCancelled() && wish == wishes_) {
                next_.reset();
                co_await Play(Find(active_.Name + "-loop"), true, 0, playback);
                break;
            }
        }
        if (parameters.StartFromNeutral) JumpToEnd(default_, {"-end", "-loop", "-start"});
        active_ = *std::exchange(next_, std::nullopt);
        if (isTalking_) SetTalking(true);
        const bool isAtOnce = active_.Parameters.BeginAtLoop;
        if (isAtOnce) {
            JumpToEnd(active_.Name, {"-start"});
        } else {
            co_await Play(Find(active_.Name + "-start"), false, 0, playback);
        }
        if (playback.IsCancelled()) co_return;
        if (!next_ || next_->Name == active_.Name) co_await Play(Find(active_.Name + "-loop"), true, 0, playback);
        if (const auto track = isAtOnce && skeleton_ ? skeleton_->Animations().Current(0) : nullptr) {
            track->MixDuration = 0;
        }
    }
    isChanging_ = false;
}

}  // namespace game
