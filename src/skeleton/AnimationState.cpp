#include "skeleton/AnimationState.h"

#include <algorithm>
#include <cstddef>

#include "skeleton/Four.h"

namespace skeleton {

namespace {

constexpr std::size_t ROTATION = offsetof(BonePose, Rotation) / sizeof(float);

/** Stands for a number of full turns that is not chosen yet. */
constexpr float OPEN = 1;

/** What to add to a difference of angles to make it the shorter way round. */
float ShorterWay(float degrees) { return std::round((Wrap(degrees) - degrees) / 360) * 360; }

/** Notes the latest values. What only a former entry's keys have changed falls back to what lies under them. */
template <class Value, class Setup>
void Choose(const std::vector<SteppedKeys<Value>>& lists, bool isFormer, float time, Setup setup,
            std::vector<const Value*>& chosen) {
    for (const SteppedKeys<Value>& list : lists) {
        const Value*& choice = chosen[list.Target];
        if (const Value* value = isFormer ? nullptr : list.At(time)) {
            choice = value;
        } else if (!choice) {
            choice = &setup(list.Target);
        }
    }
}

/** Replaces a by combine(a, b) for all numbers of the pose. */
template <class Combine>
void ForEachFour(std::vector<float>& a, const std::vector<float>& b, Combine combine) {
    for (std::size_t i = 0; i < a.size(); i += 4) StoreFour(combine(LoadFour(&a[i]), LoadFour(&b[i])), &a[i]);
}

bool Moves(int attachmentId, const Attachment* shown) {
    return shown && (shown->Id == attachmentId || shown->FollowedId == attachmentId);
}

void AddOffsets(const VertexKeys::Key& key, float weight, std::vector<Point>& offsets, std::size_t count) {
    if (key.Offsets.empty() || weight == 0 || key.First + key.Offsets.size() > count) return;
    offsets.resize(count);
    Point* target = &offsets[key.First];
    for (std::size_t i = 0; i < key.Offsets.size(); ++i) target[i] = target[i] + key.Offsets[i] * weight;
}

}  // namespace

TrackEntry::Moment TrackEntry::Now() const {
    const double duration = animation_->Duration;
    if (!Loop) return {0, static_cast<float>(std::clamp(time_, 0.0, duration))};
    if (duration <= 0 || time_ <= 0) return {0, 0};
    const double round = std::floor(time_ / duration);
    return {round, static_cast<float>(std::clamp(time_ - round * duration, 0.0, duration))};
}

float TrackEntry::MixShare() const {
    return MixDuration > 0 ? std::clamp(static_cast<float>(mixTime_ / MixDuration), 0.0f, 1.0f) : 1;
}

void TrackEntry::SetTrackTime(double seconds) {
    time_ = seconds;
    lastEvent_ = seconds > 0 ? Now() : Moment{};
    counts_ = true;
}

AnimationState::AnimationState(std::shared_ptr<const SkeletonData> data)
    : data_(std::move(data)),
      own_(data_->Row.Size),
      change_(data_->Row.Size),
      keyed_(data_->Row.Size),
      kept_(data_->Slots.size(), -1.0f),
      verticesKeyed_(data_->Slots.size()),
      framesKeyed_(data_->Slots.size()) {}

std::shared_ptr<TrackEntry> AnimationState::Play(int track, const Animation& animation, bool loop) {
    if (track >= static_cast<int>(tracks_.size())) tracks_.resize(track + 1);
    Track& entries = tracks_[track];
    if (!entries.empty() && !entries.back()->counts_) entries.pop_back();
    const float mix = entries.empty() ? 0 : DefaultMix;
    auto entry = std::make_shared<TrackEntry>(std::shared_ptr<const Animation>(data_, &animation), loop, mix);
    entry->alphaTurns_.resize(data_->Bones.size(), OPEN);
    entry->mixTurns_.resize(data_->Bones.size());
    entries.push_back(entry);
    return entry;
}

std::shared_ptr<TrackEntry> AnimationState::Current(int track) const {
    const bool plays = track >= 0 && track < static_cast<int>(tracks_.size()) && !tracks_[track].empty();
    return plays ? tracks_[track].back() : nullptr;
}

bool AnimationState::JustLoops() const {
    for (size_t i = 0; i < tracks_.size(); ++i) {
        if (tracks_[i].size() > (i == 0 ? 1 : 0)) return false;
    }
    const auto entry = Current(0);
    return !entry || entry->Loop || entry->time_ > entry->Playing().Duration;
}

void AnimationState::Clear(int track) {
    if (track >= 0 && track < static_cast<int>(tracks_.size())) tracks_[track].clear();
}

void AnimationState::Advance(double seconds) {
    for (const Track& track : tracks_) {
        for (const auto& entry : track) {
            entry->mixTime_ += seconds * TimeScale;
            entry->time_ += seconds * TimeScale * entry->TimeScale;
        }
    }
}

std::span<const Event* const> AnimationState::Apply(Skeleton& skeleton) {
    events_.clear();
    numbers_ = data_->SetupNumbers;
    std::ranges::fill(keyed_, 0);
    std::ranges::fill(verticesKeyed_, 0);
    std::ranges::fill(framesKeyed_, 0);
    choices_.Attachments.assign(data_->Slots.size(), nullptr);
    choices_.Inherits.assign(data_->Bones.size(), nullptr);
    choices_.Switches.assign(data_->Constraints.size(), nullptr);
    choices_.DrawOrder = nullptr;

    for (const Track& track : tracks_) {
        MixNumbers(track);
        ChooseSteps(track);
    }
    data_->Row.Write(numbers_, keyed_, skeleton.Local());
    WriteSteps(skeleton);
    // Vertex keys depend on what the slots show, so they come last.
    for (Track& track : tracks_) {
        if (track.empty()) continue;
        MixVertices(track, skeleton);
        ChooseFrames(track, skeleton);
        RaiseEvents(*track.back());
        for (const auto& entry : track) entry->counts_ = true;
        DropReplaced(track);
    }
    return events_;
}

/** Drops entries that a later one has replaced completely. What only they moved has just been written back. */
void AnimationState::DropReplaced(Track& track) {
    const auto replaces = [](const auto& entry) { return entry->MixShare() == 1; };
    const auto last = std::find_if(track.rbegin(), track.rend(), replaces);
    if (last != track.rend()) track.erase(track.begin(), last.base() - 1);
}

void AnimationState::MixNumbers(const Track& track) {
    if (track.empty()) return;
    std::ranges::fill(change_, 0.0f);
    for (const auto& entry : track) {
        std::ranges::fill(own_, 0.0f);
        entry->Playing().ForEachNumber(entry->Now().Time, [&](std::uint32_t number, std::optional<float> value) {
            keyed_[number] = 1;
            if (!value) return;
            const bool isColor = number >= data_->Row.FirstSlot && number < data_->Row.FirstConstraint;
            own_[number] = (isColor ? std::clamp(*value, 0.0f, 1.0f) : *value) - numbers_[number];
        });
        const bool isFirst = entry == track.front();
        TakeShorterWays(*entry, isFirst);
        const float share = isFirst ? 1 : entry->MixShare();
        ForEachFour(change_, own_, [share](Four change, Four own) { return change + (own - change) * share; });
    }
    ForEachFour(numbers_, change_, [](Four number, Four change) { return number + change; });
}

/** Weakens the entry's own changes by its alpha and prepares its rotations for being mixed with the former ones. */
void AnimationState::TakeShorterWays(TrackEntry& entry, bool isFirst) {
    const std::size_t bones = data_->Bones.size();
    if (entry.Alpha != 1) {
        for (std::size_t bone = 0; bone < bones; ++bone) {
            const std::size_t number = bone * NumberRow::BONE + ROTATION;
            // Full turns count when weakened against the setup pose; against a lower track, it goes the shorter way.
            float& turns = entry.alphaTurns_[bone];
            if (own_[number] == 0 || (turns == OPEN && numbers_[number] == data_->SetupNumbers[number])) continue;
            if (turns == OPEN) turns = ShorterWay(own_[number]);
            own_[number] += turns;
        }
        for (float& change : own_) change *= entry.Alpha;
    }
    // The mix's turns stay when former entries are gone: what is mixed with this one has chosen its way by them.
    if (!isFirst || entry.turned_) {
        for (std::size_t bone = 0; bone < bones; ++bone) {
            const std::size_t number = bone * NumberRow::BONE + ROTATION;
            if (!entry.turned_) entry.mixTurns_[bone] = ShorterWay(own_[number] - change_[number]);
            own_[number] += entry.mixTurns_[bone];
        }
    }
    entry.turned_ = true;
}

void AnimationState::ChooseSteps(const Track& track) {
    for (const auto& entry : track) {
        const bool isFormer = entry != track.back();
        const float time = entry->Now().Time;
        const Animation& animation = entry->Playing();
        const auto attachment = [&](int slot) -> auto& { return data_->Slots[slot].Attachment; };
        const auto inherit = [&](int bone) -> auto& { return data_->Setup.Inherits[bone]; };
        const auto switches = [&](int constraint) -> auto& { return data_->Setup.Switches[constraint]; };
        Choose(animation.Attachments, isFormer, time, attachment, choices_.Attachments);
        Choose(animation.Inherits, isFormer, time, inherit, choices_.Inherits);
        Choose(animation.Switches, isFormer, time, switches, choices_.Switches);
        if (animation.DrawOrder.Times.empty()) continue;
        const std::vector<int>* order = isFormer ? nullptr : animation.DrawOrder.At(time);
        if (order && !order->empty()) {
            choices_.DrawOrder = order;
        } else if (order || !choices_.DrawOrder) {
            choices_.DrawOrder = &data_->Setup.DrawOrder;
        }
    }
}

void AnimationState::WriteSteps(Skeleton& skeleton) const {
    for (std::size_t i = 0; i < choices_.Attachments.size(); ++i) {
        if (choices_.Attachments[i]) skeleton.ShowKey(static_cast<int>(i), *choices_.Attachments[i]);
    }
    Pose& pose = skeleton.Local();
    for (std::size_t i = 0; i < pose.Inherits.size(); ++i) {
        if (choices_.Inherits[i]) pose.Inherits[i] = *choices_.Inherits[i];
    }
    for (std::size_t i = 0; i < pose.Switches.size(); ++i) {
        if (choices_.Switches[i]) pose.Switches[i] = *choices_.Switches[i];
    }
    if (choices_.DrawOrder) pose.DrawOrder = *choices_.DrawOrder;
}

/** Calls take for the keys that act on what their slots show, with each entry's share of the track's result. */
template <class Take>
void AnimationState::ForEachVertexKeys(const Track& track, const Skeleton& skeleton, Take take) {
    float left = 1;  // what the later entries leave of the present one
    for (std::size_t i = track.size(); i-- > 0;) {
        const TrackEntry& entry = *track[i];
        const float share = i == 0 ? 1 : entry.MixShare();
        for (const VertexKeys& keys : entry.Playing().Vertices) {
            if (Moves(keys.AttachmentId, skeleton.SlotAt(keys.Slot).Attachment.get())) {
                take(keys, entry.Now().Time, left * share * entry.Alpha);
            }
        }
        left *= 1 - share;
    }
}

void AnimationState::MixVertices(const Track& track, Skeleton& skeleton) {
    constexpr float UNTOUCHED = -1;
    ForEachVertexKeys(track, skeleton, [&](const VertexKeys& keys, float time, float share) {
        float& kept = kept_[keys.Slot];
        if (kept == UNTOUCHED) kept = 1;
        if (time >= keys.Times.front()) kept = std::max(kept - share, 0.0f);
    });
    ForEachVertexKeys(track, skeleton, [&](const VertexKeys& keys, float time, float share) {
        std::vector<Point>& offsets = skeleton.Offsets(keys.Slot);
        const std::size_t count = skeleton.SlotAt(keys.Slot).Attachment->Vertices()->KeyedCount();
        if (float& kept = kept_[keys.Slot]; kept != UNTOUCHED) {
            if (!verticesKeyed_[keys.Slot] || kept == 0) offsets.clear();
            for (Point& offset : offsets) offset = offset * kept;
            verticesKeyed_[keys.Slot] = true;
            kept = UNTOUCHED;
        }
        const KeyPlace place = FindKey(keys.Times, time);
        if (place.Key < 0) return;
        const VertexKeys::Key& key = keys.Keys[place.Key];
        const float way = place.Fraction == 0 || key.Next == STEPPED ? 0
                          : key.Next == STRAIGHT                     ? place.Fraction
                                                                     : keys.Beziers[key.Next].At(place.Fraction, 0, 1);
        AddOffsets(key, share * (1 - way), offsets, count);
        if (way != 0) AddOffsets(keys.Keys[place.Key + 1], share * way, offsets, count);
    });
}

void AnimationState::ChooseFrames(const Track& track, Skeleton& skeleton) {
    for (const auto& entry : track) {
        const float time = entry->Now().Time;
        for (const SequenceKeys& keys : entry->Playing().Sequences) {
            const int slot = keys.Keys.Target;
            const Attachment* shown = skeleton.SlotAt(slot).Attachment.get();
            if (!Moves(keys.AttachmentId, shown)) continue;
            if (const auto* key = entry == track.back() ? keys.Keys.At(time) : nullptr) {
                skeleton.SetFrame(slot, key->FrameAt(time, shown->FrameCount()));
            } else if (!framesKeyed_[slot]) {
                skeleton.SetFrame(slot, -1);
            }
            framesKeyed_[slot] = true;
        }
    }
}

void AnimationState::RaiseEvents(TrackEntry& entry) {
    constexpr std::size_t MOST_EVENTS = 10'000;  // more come only from a round too short to be meant
    const TrackEntry::Moment now = entry.Now();
    const SteppedKeys<Event>& events = entry.Playing().Events;
    if (!events.Times.empty()) {
        for (double round = std::max(entry.lastEvent_.Round, 0.0); round <= now.Round; ++round) {
            if (events_.size() >= MOST_EVENTS) break;
            for (std::size_t i = 0; i < events.Times.size(); ++i) {
                const TrackEntry::Moment moment{round, events.Times[i]};
                if (entry.lastEvent_ < moment && moment <= now) events_.push_back(&events.Values[i]);
            }
        }
    }
    entry.lastEvent_ = now;
}

}  // namespace skeleton
