#pragma once

#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "skeleton/Skeleton.h"

namespace skeleton {

/** An animation that plays on a track. Held by whoever wants to read or steer it; harmless once it is over. */
class TrackEntry {
  public:
    TrackEntry(std::shared_ptr<const Animation> animation, bool loop, float mixDuration)
        : Loop(loop), MixDuration(mixDuration), animation_(std::move(animation)) {}

    bool Loop;
    float TimeScale = 1;
    /** How strongly it changes what lies under it, from 0 to 1. */
    float Alpha = 1;
    /** Seconds that it takes to replace what played on the track before. Counts from the moment it was set. */
    float MixDuration;

    const Animation& Playing() const { return *animation_; }
    /** Seconds played, also beyond the animation's end. */
    double TrackTime() const { return time_; }
    /** Jumps there. Events in between are not raised. */
    void SetTrackTime(double seconds);

  private:
    friend class AnimationState;

    /** A moment of a looping animation: how often it has ended, and the time since. */
    struct Moment {
        double Round = -1;
        float Time = 0;
        auto operator<=>(const Moment&) const = default;
    };
    Moment Now() const;
    float MixShare() const;

    std::shared_ptr<const Animation> animation_;
    double time_ = 0, mixTime_ = 0;
    Moment lastEvent_;
    bool counts_ = false;  // was applied or sent to a time, so the next animation mixes from it
    bool turned_ = false;
    /** Full turns, in degrees, that make rotations go the shorter way; once chosen, they stay. */
    std::vector<float> alphaTurns_, mixTurns_;
};

/**
 * Plays animations on numbered tracks. A higher track overrides what it keys; on each track a new animation replaces
 * the former one gradually. Made for one skeleton data, which it keeps alive.
 */
class AnimationState {
  public:
    explicit AnimationState(std::shared_ptr<const SkeletonData> data);

    /** Multiplies all time; 0 pauses. */
    float TimeScale = 1;
    /** Seconds from one animation to the next, unless the entry says otherwise. */
    float DefaultMix = 0;

    /** Tracks count from 0. The animation must be one of the data's. The entry's fields can still be set before the
     * next Apply(). */
    std::shared_ptr<TrackEntry> Play(int track, const Animation& animation, bool loop);
    /** What was set on the track last; none when it is empty. */
    std::shared_ptr<TrackEntry> Current(int track) const;
    /** Whether nothing plays but a loop on track 0, or an animation that has ended there. */
    bool JustLoops() const;
    /** Stops the track and leaves the pose as it is. */
    void Clear(int track);

    void Advance(double seconds);
    /**
     * Writes the pose of the present moment into the skeleton: only what one of the animations keys. Answers the events
     * since the last call, in order; they hold until the next one. Calling it again changes nothing and raises none.
     */
    std::span<const Event* const> Apply(Skeleton& skeleton);

  private:
    using Track = std::vector<std::shared_ptr<TrackEntry>>;  // the oldest first; more than one while mixing

    /** What the stepped keys of all tracks come to, by bone, slot or constraint. Null: no keys. */
    struct Choices {
        std::vector<const std::string*> Attachments;
        std::vector<const Inherit*> Inherits;
        std::vector<const IkSwitches*> Switches;
        const std::vector<int>* DrawOrder = nullptr;
    };

    void MixNumbers(const Track& track);
    void TakeShorterWays(TrackEntry& entry, bool isFirst);
    void ChooseSteps(const Track& track);
    void WriteSteps(Skeleton& skeleton) const;
    template <class Take>
    static void ForEachVertexKeys(const Track& track, const Skeleton& skeleton, Take take);
    void MixVertices(const Track& track, Skeleton& skeleton);
    void ChooseFrames(const Track& track, Skeleton& skeleton);
    void RaiseEvents(TrackEntry& entry);
    static void DropReplaced(Track& track);

    std::shared_ptr<const SkeletonData> data_;
    std::vector<Track> tracks_;
    std::vector<const Event*> events_;

    // Work space, by number of the pose: the result so far, whether it is written, what the present entry and the
    // present track add to it.
    std::vector<float> numbers_, own_, change_;
    std::vector<std::uint8_t> keyed_;
    Choices choices_;
    // By slot: the share of its vertex offsets that the present track leaves, and what was already written.
    std::vector<float> kept_;
    std::vector<std::uint8_t> verticesKeyed_, framesKeyed_;
};

}  // namespace skeleton
