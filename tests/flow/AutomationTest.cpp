/*
 * Checks that automated play picks choices from a configured list and undoes its settings when the
 * story reaches the configured path. The test shares the switches, game state and delays with the
 * controller, so it sees each change through its own pointers.
 */
#include <gtest/gtest.h>

#include "flow/automation/AutomationController.h"
#include "state/models/GameStateModel.h"

namespace game {
namespace {

struct Toggles : IFeatureTogglesService {
    OrderedMap<std::string, bool> All{{ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS, true},
                                      {ProjectConstants::FEATURE_TOGGLE_DIALOGUE_TAP_DELAY, true}};
    const OrderedMap<std::string, bool>& Features() const override { return All; }
    // Automation may change switches only for now; a call here fails the test.
    void SetFeature(const std::string& name, bool) override { ADD_FAILURE() << name << " is kept for the next start"; }
    void SetFeatureForNow(const std::string& name, bool enabled) override { All.Set(name, enabled); }
    bool IsFeatureEnabled(const std::string& name) const override {
        const bool* const found = All.Find(name);
        // A name not in the list counts as off, which is how auto-select starts out.
        return found && *found;
    }
};

TEST(AutomationTest, PicksByTheListAndLeavesTheSwitchesAsTheyWere) {
    const auto toggles = std::make_shared<Toggles>();
    const auto state = std::make_shared<GameStateModel>();
    const auto delays = std::make_shared<AutoPlayConfigs>(AutoPlayConfigs{{3, 4}});
    AutomationController automation(toggles, state, delays);
    bool isComplete = false;
    const Connection listening = automation.OnCompleteAutomation.Subscribe([&] { isComplete = true; });
    DialogueModel line;
    line.Choices.Overwrite({{.Index = 0, .Text = "Stay"}, {.Index = 1, .Text = "Go"}});

    automation.EnableAutomation({.InkPathConfig = {{-1, 5, 0}, "the.end"}, .TapDelayOn = true, .TapDelay = {1, 2}});
    EXPECT_TRUE(toggles->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT));
    EXPECT_FALSE(toggles->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS));
    EXPECT_EQ(delays->DefaultInputDelay, (MinMax{1, 2}));
    // The list's -1 picks the last of the two choices.
    EXPECT_EQ(automation.GetNextChoice(line)->Text, "Go");
    // The next entry, 5, is out of range for two choices, so nothing is picked.
    EXPECT_FALSE(automation.GetNextChoice(line));
    // Six equal choices make index 5 valid. Two more picks succeed, and then no choice has to be
    // selected any more.
    line.Choices.Overwrite({6, {.Text = "Many"}});
    EXPECT_TRUE(automation.GetNextChoice(line));
    EXPECT_TRUE(automation.GetNextChoice(line));
    EXPECT_FALSE(automation.MustSelectChoice());

    // A path other than the configured one must not end the automation.
    state->CurrentPathString = "somewhere";
    EXPECT_FALSE(isComplete);
    state->CurrentPathString = "the.end";
    // Completion is expected within the assignment itself, as nothing runs in between.
    EXPECT_TRUE(isComplete);
    EXPECT_FALSE(toggles->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT));
    EXPECT_TRUE(toggles->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS));
    // The delays must return to the values from before the start, not stay at the configured {1,
    // 2}.
    EXPECT_EQ(delays->DefaultInputDelay, (MinMax{3, 4}));
}

}  // namespace
}  // namespace game
