#pragma once
#include "content/data/FeatureToggles.h"
#include "framework/services/Timers.h"
#include "story/models/DialogueModel.h"

namespace game {

struct GameStateModel;

struct InkPathConfig {
    /** One number for each decision, counted from 0; negative ones also close a list. */
    std::vector<int> Choices;
    /** Where in the story the run ends. Empty: right after the last choice. */
    std::string TargetPathString;
};
BOOST_DESCRIBE_STRUCT(InkPathConfig, (), (Choices, TargetPathString))

/** A run through the story without a person. */
struct AutomationConfig {
    std::string Id;
    game::InkPathConfig InkPathConfig;
    bool DialogueAnimationsOn = false;
    /** Whether TapDelay counts. */
    bool TapDelayOn = false;
    MinMax TapDelay;
    std::string CallbackUrl;
};
BOOST_DESCRIBE_STRUCT(AutomationConfig, (),
                      (Id, InkPathConfig, DialogueAnimationsOn, TapDelayOn, TapDelay, CallbackUrl))

/** What an automated run leaves for whoever started it. */
struct AutomationOutput {
    std::string Id, Logs;
    /** A PNG file; none when empty. */
    std::string Screenshot;
    std::vector<std::string> ChoicesTimestamps;
};
BOOST_DESCRIBE_STRUCT(AutomationOutput, (), (Id, Logs, Screenshot, ChoicesTimestamps))

/** How the creator plays itself: seconds and counts. */
struct AvatarCreatorAutoPlayConfigs {
    int initialDelay = 0;
    MinMax skinSelectionIterations, bodyTypeSelectionIterations, confirmButtonDelay, bodyTypeChangeDelay,
        equipmentsPerSubcategoryToSelect, randomizeIterations, randomizeDelay;
};
BOOST_DESCRIBE_STRUCT(AvatarCreatorAutoPlayConfigs, (),
                      (initialDelay, skinSelectionIterations, bodyTypeSelectionIterations, confirmButtonDelay,
                       bodyTypeChangeDelay, equipmentsPerSubcategoryToSelect, randomizeIterations, randomizeDelay))

/** How the game plays by itself. In the locator. */
struct AutoPlayConfigs {
    /** Seconds before each tap and choice. */
    MinMax DefaultInputDelay;
    AvatarCreatorAutoPlayConfigs avatarCreatorAutoPlayConfigs;
};
BOOST_DESCRIBE_STRUCT(AutoPlayConfigs, (), (DefaultInputDelay, avatarCreatorAutoPlayConfigs))

/**
 * Plays the story by a list of choices: while it is on, the screens tap by themselves and ask here what to choose. In
 * the locator.
 */
class AutomationController {
  public:
    AutomationController(std::shared_ptr<IFeatureTogglesService> featureTogglesService,
                         std::shared_ptr<GameStateModel> gameStateModel,
                         std::shared_ptr<AutoPlayConfigs> autoPlayConfigs);

    Event<const SceneChoice&> OnNextChoiceSelected;
    Event<> OnCompleteAutomation;

    bool IsAutomationEnabled() const { return isAutomationEnabled_; }
    void EnableAutomation(AutomationConfig config);
    /** Sets the switches back to what they were before the run. */
    void DisableAutomation();
    void Shutdown() { DisableAutomation(); }

    /** It is on, and has a choice left. */
    bool MustSelectChoice() const { return isAutomationEnabled_ && GetNextChoiceNumber(); }
    std::optional<int> GetNextChoiceNumber() const;
    /** Uses the next number up. None, with an error in the log, when there is none or it fits no choice of the line. */
    std::optional<SceneChoice> GetNextChoice(const DialogueModel& dialogueModel);

  private:
    void OnCurrentPathStringChanged(const std::string& path);

    /** Settings that a run changes, as they were before it. */
    struct Before {
        bool DialogueAnimationsOn, TapDelayOn;
        MinMax InputDelay;
    };

    const std::shared_ptr<IFeatureTogglesService> featureTogglesService_;
    const std::shared_ptr<GameStateModel> gameStateModel_;
    const std::shared_ptr<AutoPlayConfigs> autoPlayConfigs_;
    AutomationConfig config_;
    bool isAutomationEnabled_ = false;
    size_t currentChoiceIndex_ = 0;
    std::optional<Before> before_;
    Connection followingPath_;
};

}  // namespace game
