#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** A call that ran after the story's step, or was to. */
struct QueuedCall {
    std::string Id;
    /** False when the call was cut off; then it runs again. */
    bool IsDone = false;
    /** Whom and what the call is about, if its arguments name people or things. */
    std::string Subject;
};
BOOST_DESCRIBE_STRUCT(QueuedCall, (), (Id, IsDone, Subject))

/** A call within the story's step, and what the story got. */
struct AnsweredCall {
    std::string Id;
    json::value Result;
    /** As of a queued one. */
    std::string Subject;
};
BOOST_DESCRIBE_STRUCT(AnsweredCall, (), (Id, Result, Subject))

/**
 * The functions that the story called since its state was saved, in their order. What they did is in the saved models,
 * so when the story goes on from that state, and calls them again, they do nothing and answer as before.
 */
struct CalledFunctions {
    /** Fingerprint of the state that the calls belong to. With any other one they mean nothing. */
    std::string StoryState;
    std::vector<QueuedCall> Queued;
    std::vector<AnsweredCall> Answered;
    /** Those that the story has come through meanwhile. */
    std::vector<std::string> Knots;
    /** These calls may come again after other lines, so they count only until the story comes to another knot. */
    bool EndsWithKnots = false;

    /** The same text for the same state on every device; the empty state of a fresh start has one too. */
    static std::string FingerprintOf(std::string_view storyState);
    bool BelongTo(std::string_view storyState) const { return StoryState == FingerprintOf(storyState); }
};
BOOST_DESCRIBE_STRUCT(CalledFunctions, (), (StoryState, Queued, Answered, Knots, EndsWithKnots))

}  // namespace game
