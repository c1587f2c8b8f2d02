#pragma once

#include <unordered_set>

#include "state/models/CalledFunctions.h"
#include "story/functions/ISceneFunctionsService.h"
#include "story/playing/IDialogueParserService.h"
#include "story/playing/InkHelper.h"
#include "story/playing/RuntimeScene.h"

namespace game {

struct GameStateModel;

/**
 * Plays a story, line by line: the story makes a line, the functions that it called run, the parser shows the line and
 * waits for the player. Between two lines the story's state can be saved.
 *
 * A story that goes on from a saved state repeats the step that led to the last line, so that the player sees it again.
 * What the step called the first time is in the saved models and is not done again: see CalledFunctions.
 */
class RuntimeSceneService : public std::enable_shared_from_this<RuntimeSceneService> {
  public:
    /** Stitches that are not in the list are not reported. */
    static std::shared_ptr<RuntimeSceneService> Create(std::shared_ptr<ISceneFunctionsService> sceneFunctionsService,
                                                       const std::vector<std::string>& knotsAndStitches);
    RuntimeSceneService(std::shared_ptr<ISceneFunctionsService> sceneFunctionsService,
                        const std::vector<std::string>& knotsAndStitches)
        : sceneFunctionsService_(std::move(sceneFunctionsService)),
          knotsAndStitches_(knotsAndStitches.begin(), knotsAndStitches.end()) {}

    /** The player is done with a line, and the story goes on from here: the time to StoreState, and save. */
    Event<const RuntimeScene&> OnContinueScene;
    /** A line is on screen: the time to save what the step has changed. */
    Event<> OnDialogueReady;
    /** The story is over, and stopped already. */
    Event<> OnCompleteScene;
    /** The story changed one of its variables: GetVariable tells the value. */
    Event<const std::string&> OnInkVariableUpdated;
    Event<int> OnSelectChoice;
    /** "knot" or "knot.stitch"; empty in between. */
    Event<const std::string&> OnCurrentStitchChanged;
    /** From the moment the player is done with a line until the next one is on screen. */
    SubscribableValue<bool> IsBusy;

    /** Stops a story that runs. */
    void StartScene(std::shared_ptr<RuntimeScene> scene);
    /** Nothing of it runs on: no line, no function, no choice. */
    void StopScene();
    /** Before StartScene: the story goes on from what GameStateModel holds, so what was called since is not repeated.
     */
    void ActivateCalledFunctionCheck() { calledFunctionCheck_ = true; }

    /** The story goes on with this choice as soon as the screen has set PendingDialogue to false. */
    void SelectChoice(int choiceIndex, bool isListCloseChoice = false);
    /** For development: leaves everything and goes on there. */
    void GoToKnot(const std::string& knot);
    /** The same, for a season that has a story of its own. */
    void GoToSeason(const std::string& seasonTRN);
    /** None, and an error in the log, when the story has no such variable. */
    std::optional<ink::Value> GetVariable(const std::string& name) const;
    /** Runs the first line of a knot beside the story, unseen, and what it calls. */
    Task<> ExecuteFlow(std::string knotName, CancellationToken cancellationToken, bool resetCallstack,
                       std::vector<ink::Value> arguments);

    /**
     * Puts the story's state into the model, with all that belongs to it: the choices that led there, the blobs, and
     * the record of what was called since, which begins empty. Call it in OnContinueScene, when the model is up to date
     * otherwise: as it is, it becomes PrevGameStateModel.
     */
    void StoreState(GameStateModel& model);
    /** Throws when the story cannot even begin anew. */
    void ResetSceneState(RuntimeScene& scene);
    /**
     * Takes up GameStateModel's state and its blobs. True when the stage is to come back as well. False for a new game,
     * and, with an error in the log, for a state that does not fit: then the story begins anew. (It may have been left
     * on its very first line, when it had no state yet but a stage.)
     */
    bool ConciliateSceneState(RuntimeScene& scene, const std::string& jsonState);

    /** What an item of the running story's lists stands for; empty when nobody knows. */
    std::string GetTRNFromInkHelper(const ink::ListItem& inkListItem);
    std::string GetTRNFromInkHelper(const std::string& inkListName, const std::string& inkListValue);

    bool SceneStarted() const { return sceneStarted_; }
    /** None when no story runs. */
    const std::shared_ptr<RuntimeScene>& CurrentRuntimeScene() const { return currentRuntimeScene_; }
    const std::string& CurrentStitch() const { return currentStitch_; }

    void Shutdown();

  private:
    Task<> Play(std::shared_ptr<RuntimeScene> scene, bool goesOn, CancellationToken token);
    void Prepare(ink::Story& story);
    Task<> ContinueScene(std::shared_ptr<RuntimeScene> scene, CancellationToken token);
    void Continue(ink::Story& story);
    Task<> RunQueue(CancellationToken token);
    void LeaveLine();
    void SetVariables(ink::Story& story);
    void SetNameOf(ink::Story& story, const std::string& base, const std::string& target);
    void SetupConversationLayerBlob(ink::Story& story);
    void BindFunctions(ink::Story& story);
    void RecallFunctions(const RuntimeScene& scene, bool goesOn);
    void PassKnot(const ink::Story& story);
    std::string FindStitch(const ink::Story& story) const;

    const std::shared_ptr<ISceneFunctionsService> sceneFunctionsService_;
    const std::unordered_set<std::string> knotsAndStitches_;
    std::shared_ptr<IDialogueParserService> dialogueParserService_;
    std::shared_ptr<RuntimeScene> currentRuntimeScene_;
    InkHelper inkHelper_;
    std::string currentStitch_;
    bool sceneStarted_ = false, calledFunctionCheck_ = false;
    /** Choices that are not in the model yet: a save must not have one that its story's state does not know. */
    std::vector<int> choices_;
    bool isStateStored_ = false, isContinuing_ = false;
    /** Number of the latest flow beside the story, see ExecuteFlow. */
    int lastFlow_ = 0;
    CancellationSource cancellationTokenSource_;
    Connection dialogueReady_;
};

}  // namespace game
