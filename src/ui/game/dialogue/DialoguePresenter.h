#pragma once

#include "content/ApplicationSettings.h"
#include "content/data/DataManager.h"
#include "content/records/DialogueSettings.h"
#include "flow/automation/AutomationController.h"
#include "story/playing/RuntimeSceneService.h"
#include "ui/game/dialogue/DialogueView.h"

namespace game {

/**
 * Brings each line of the people on stage to its screen, and tells the story when the player is done with it. Lines
 * that ask for other choices than a plain list belong to other screens.
 */
class DialoguePresenter : public IPresenter<DialogueView>, public std::enable_shared_from_this<DialoguePresenter> {
  public:
    void Init(DialogueView& view) override;
    void Shutdown() override;

    /** An aid for developers, where there is something to skip. */
    bool ShouldDisplaySkipButton() const;

  private:
    Task<> DisplayDialogue(CancellationToken token);
    std::string PanelOf(const Character& character) const;
    void SelectPanel(const Character& character, const std::string& panel, CancellationToken token);
    /** Whether the line belongs to this screen, not to one for other choices. */
    bool IsLineOurs() const;
    void SetOrientation();
    Task<> FollowScreen(CancellationToken token);
    void ShowLineInformation();
    void Hide();
    void EndLineByTap();
    void FinishLine();
    Task<> LeaveUnlessNeeded(CancellationToken token);
    Task<> FinishLineByItself(CancellationToken token);
    void PrepareFace(const Character& character);
    Task<> Talk(std::string avatarTRN, Task<> typing);
    void SelectChoice(ChoiceButton& button);
    Task<> SelectChoiceByItself(CancellationToken token);
    void ApplyFeatureToggles();
    bool IsOn(const char* feature) const { return featureTogglesService_->IsFeatureEnabled(feature); }
    /** Empty without such a tag. */
    std::string Tag(const char* name) const;
    /** 0 without such a tag, or when it is no number. */
    float SecondsOf(const char* tag) const;

    Ref<DialogueView> view_;
    DialogueModel* model_ = nullptr;
    std::shared_ptr<RuntimeSceneService> runtimeSceneService_;
    std::shared_ptr<IDataManager> dataManager_;
    std::shared_ptr<IFeatureTogglesService> featureTogglesService_;
    std::shared_ptr<DialogueSettings> dialogueSettings_;
    std::string previousCharacterTRN_;
    std::string previousPanel_;
    double textAnimationFinishedTime_ = -1e9;
    /** Above the people, while there is a question. */
    std::shared_ptr<void> room_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};

}  // namespace game
