#pragma once

#include "avatar/PlaybackParameters.h"
#include "engine/core/Task.h"
#include "engine/skeletal/SkeletonRenderer.h"

namespace game {

/**
 * Plays the animations of one skeleton. "body-happy" is up to three of them: "body-happy-start" once, "body-happy-loop"
 * as long as it lasts, and "body-happy-end" before the next one begins. Names count in any case.
 */
class PartAnimation : public std::enable_shared_from_this<PartAnimation> {
  public:
    PartAnimation(Ref<SkeletonRenderer> skeleton, std::string defaultAnimation)
        : skeleton_(std::move(skeleton)), default_(std::move(defaultAnimation)) {}

    /** Seconds into what is played. */
    float CurrentTime() const;
    /** Whether it plays this, and nothing else waits to begin. */
    bool StaysAt(const std::string& name) const { return active_.Name == name && !next_; }
    bool Has(const std::string& name) const { return Find(name + "-start") || Find(name + "-loop"); }
    /** Seconds of the animation's phases, by `plainName` and phase; 0 for one that is missing. */
    OrderedMap<std::string, float> DurationsOf(const std::string& name, const std::string& plainName) const;

    /**
     * Plays the animation after what plays now, or at once if the parameters say so. Of those that wait, the newest
     * counts. Ends when the loop has begun, when another call has taken over, or when the token is cancelled while an
     * end is played; then what was there goes on.
     */
    Task<> Change(std::string name, PlaybackParameters parameters, CancellationToken token);
    void Stop() { playback_.Cancel(); }
    /** "head-happy-talk" goes on over whatever part of "head-happy" plays. */
    void SetTalking(bool isTalking);

  private:
    struct Request {
        std::string Name;
        PlaybackParameters Parameters{false, false};
    };
    const skeleton::Animation* Find(const std::string& name) const;
    /** Plays a phase. Waits for its end, unless it loops. */
    Task<> Play(const skeleton::Animation* animation, bool loop, float leastDuration, CancellationToken token);
    /** Jumps to the end of the first of these phases that there is. */
    void JumpToEnd(const std::string& name, std::initializer_list<const char*> phases);

    const Ref<SkeletonRenderer> skeleton_;
    const std::string default_;
    Request active_;
    std::optional<Request> next_;
    /** How many there have been. */
    int wishes_ = 0;
    CancellationSource playback_;
    bool isChanging_ = false, isTalking_ = false;
};

}  // namespace game
