#include "flow/automation/AutomationController.h"

#include <cstdlib>

#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "state/models/GameStateModel.h"

namespace game {
namespace {
constexpr auto CHANNEL = "Automation";
}

AutomationController::AutomationController(std::shared_ptr<IFeatureTogglesService> featureTogglesService,
                                           std::shared_ptr<GameStateModel> gameStateModel,
                                           std::shared_ptr<AutoPlayConfigs> autoPlayConfigs)
    : featureTogglesService_(std::move(featureTogglesService)),
      gameStateModel_(std::move(gameStateModel)),
      autoPlayConfigs_(std::move(autoPlayConfigs)) {}

void AutomationController::EnableAutomation(AutomationConfig config) {
    Debug::Log("Automation enabled. Config: " + ToJson(config), CHANNEL);
    // A run may begin before another one has ended: what that one has set is not what the player had.
    if (!before_) {
        before_ = {featureTogglesService_->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS),
                   featureTogglesService_->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_TAP_DELAY),
                   autoPlayConfigs_->DefaultInputDelay};
    }
    config_ = std::move(config);
    isAutomationEnabled_ = true;
    currentChoiceIndex_ = 0;
    followingPath_.Disconnect();
    for (const auto& [toggle, isOn] :
         {std::pair(ProjectConstants::FEATURE_TOGGLE_AUTO_TAP, true),
          std::pair(ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT, true),
          std::pair(ProjectConstants::FEATURE_TOGGLE_AUTO_SKIP_AC, true),
          std::pair(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS, config_.DialogueAnimationsOn),
          std::pair(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_TAP_DELAY, config_.TapDelayOn)}) {
        featureTogglesService_->SetFeatureForNow(toggle, isOn);
    }
    autoPlayConfigs_->DefaultInputDelay = config_.TapDelayOn ? config_.TapDelay : before_->InputDelay;
}

void AutomationController::DisableAutomation() {
    Debug::Log("Automation disabled", CHANNEL);
    followingPath_.Disconnect();
    for (const auto toggle : {ProjectConstants::FEATURE_TOGGLE_AUTO_TAP, ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT,
                              ProjectConstants::FEATURE_TOGGLE_AUTO_SKIP_AC}) {
        featureTogglesService_->SetFeatureForNow(toggle, false);
    }
    if (before_) {
        featureTogglesService_->SetFeatureForNow(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_ANIMATIONS,
                                                 before_->DialogueAnimationsOn);
        featureTogglesService_->SetFeatureForNow(ProjectConstants::FEATURE_TOGGLE_DIALOGUE_TAP_DELAY,
                                                 before_->TapDelayOn);
        autoPlayConfigs_->DefaultInputDelay = before_->InputDelay;
    }
    before_.reset();
    isAutomationEnabled_ = false;
}

std::optional<int> AutomationController::GetNextChoiceNumber() const {
    const auto& choices = config_.InkPathConfig.Choices;
    if (currentChoiceIndex_ >= choices.size()) return std::nullopt;
    return choices[currentChoiceIndex_];
}

std::optional<SceneChoice> AutomationController::GetNextChoice(const DialogueModel& dialogueModel) {
    const auto number = GetNextChoiceNumber();
    if (!number) {
        Debug::LogError("Next Choice number is out of bounds.", CHANNEL);
        return std::nullopt;
    }
    const int64_t index = std::abs(static_cast<int64_t>(*number));
    if (index >= dialogueModel.Choices.Count()) {
        Debug::LogError(Format("Choice number {0} is out of bounds. Model Choices count: {1}", *number,
                               dialogueModel.Choices.Count()),
                        CHANNEL);
        return std::nullopt;
    }
    const SceneChoice choice = dialogueModel.Choices[static_cast<int>(index)];
    if (++currentChoiceIndex_ == config_.InkPathConfig.Choices.size()) {
        followingPath_ = gameStateModel_->CurrentPathString.Subscribe(
            [this](const std::string& path) { OnCurrentPathStringChanged(path); });
    }
    OnNextChoiceSelected.Notify(choice);
    return choice;
}

void AutomationController::OnCurrentPathStringChanged(const std::string& path) {
    const std::string& target = config_.InkPathConfig.TargetPathString;
    if (!target.empty() && path != target) return;
    Debug::Log("Automation completed", CHANNEL);
    DisableAutomation();
    OnCompleteAutomation.Notify();
}

class AutoPlayConfigsInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    AutoPlayConfigs autoPlayConfigs;

    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register(std::make_shared<AutoPlayConfigs>(autoPlayConfigs));
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<AutoPlayConfigs>();
    }
};
BOOST_DESCRIBE_STRUCT(AutoPlayConfigsInitializer, (Component), (autoPlayConfigs))
REGISTER_COMPONENT(AutoPlayConfigsInitializer)

class AutomationControllerInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register(std::make_shared<AutomationController>(Locator::Get<IFeatureTogglesService>(),
                                                                 Locator::Get<Store>()->Share<GameStateModel>(),
                                                                 Locator::Get<AutoPlayConfigs>()));
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Get<AutomationController>()->Shutdown();
        Locator::Unregister<AutomationController>();
    }
};
REGISTER_COMPONENT(AutomationControllerInitializer)

}  // namespace game
