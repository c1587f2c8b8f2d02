#pragma once

#include "engine/core/Task.h"
#include "framework/Game.h"
#include "ink/Story.h"

namespace game {

using StoryValue = ink::Value;
using StoryValues = std::vector<StoryValue>;

/** Something that the story can ask the game to do: an EXTERNAL of its source. */
struct SceneFunction {
    enum class Mode {
        /** After the line is made, one after the other. */
        Queued,
        /** In the middle of the story, which goes on with the result. Never waits. */
        Instant,
        /** In the middle of the story, without a result. What goes wrong does not stop the story. */
        InstantWithoutValue
    };

    std::string Id;
    Mode When = Mode::Queued;
    /** What the story's values are converted to. */
    std::vector<ink::Story::Parameter> Parameters;
    /**
     * Names of the parameters in messages and in the story's declarations. One that ends in "key" takes a key of the
     * text tables.
     */
    std::vector<std::string> ParameterNames;
    /** The only texts that make sense, "left|right", for the season's check; empty where any may. */
    std::vector<std::string> ParameterTexts;
    /** Fails, and has changed nothing, when the arguments do not fit. */
    std::function<Task<StoryValue>(StoryValues, CancellationToken)> Execute;
    /**
     * Leaves nothing behind that is saved by itself, and answers the same when it is asked again: so it just runs again
     * when a step of the story is repeated.
     */
    bool IsRepeatable = false;
    /**
     * Adds to what is saved by itself. When an update has put lines in front of the call since, it still counts only
     * once.
     */
    bool IsCounted = false;
    /**
     * Brings back what a queued function has left in blobs, which are not saved with it. Runs in place of the function
     * when the story's step is repeated, with the same arguments.
     */
    std::function<Task<StoryValue>(StoryValues, CancellationToken)> Restore;
};

/** All functions of the story. The tables in story/functions put theirs here before the game starts. */
class SceneFunctions {
  public:
    /** Replaces the one with this id. */
    static void Register(SceneFunction function);
    /** Ignores case; null when there is no such function. */
    static const SceneFunction* Find(std::string_view id);
    /** In the order of their ids. */
    static std::vector<const SceneFunction*> All();
};

}  // namespace game
