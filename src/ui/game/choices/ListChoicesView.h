#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/navigation/NavItem.h"
#include "story/models/DialogueModel.h"
#include "ui/game/common/PlainScreen.h"

namespace game {

namespace SelectableIds {
inline constexpr auto ListChoicesGroup = "ListChoicesGroup";
}

class ListChoicesPresenter;

/** A thing that can be taken, and put back. */
class ListButton : public Component {
  public:
    Ref<SceneObject> selectedObject, unselectedObject;
    Ref<Button> button;
    Ref<Label> choiceText;

    Event<const SceneChoice&> OnSelectChoice;

    const SceneChoice& CurrentChoice() const { return currentChoice_; }
    void Setup(SceneChoice choice, bool selected);
    /** Also tells the animator beside it, by the parameter "isOn". */
    void SetButtonEnabledState(bool selected);
    void OnCreate() override;

  private:
    SceneChoice currentChoice_;
    bool selected_ = false;
    Connection pressing_;
};
BOOST_DESCRIBE_STRUCT(ListButton, (Component), (selectedObject, unselectedObject, button, choiceText))

/** Moves keys and controllers through the list and on to the button below it. */
class ListChoicesViewNavigationHandler : public Component {
  public:
    void OnChoicesCreated(std::vector<INavItem::Control> selectables, INavItem::Control continueButton);
};

/** Lines that let the player take several things before they go on. Opened by the first such line. */
class ListChoicesView : public PlainScreen {
  public:
    Ref<SceneObject> titlePanel;
    Ref<Label> titleText;
    Ref<LayoutGroup> verticalLayoutGroup;
    Ref<SceneObject> choicesPanel;
    Required<ScrollView> scrollView;
    /** Below the window, when there is more than it shows. */
    Required<SceneObject> edge;
    Ref<Template> listButtonTemplate;
    /** Ends the list. */
    Ref<Button> nextButton;
    Ref<IFader> fader;

    Event<> OnNextButtonClick;

    std::string Name() const override { return ScreenId::LIST_CHOICE; }
    void ToggleNextButton(bool state) { nextButton->Interactable = state; }
    void ToggleDialoguePanel(bool state) { titlePanel->SetActive(state); }
    Task<> FadeIn(CancellationToken token) { return fader->FadeIn(token); }
    Task<> FadeOut(CancellationToken token) { return fader->FadeOut(token); }
    void SetTitle(const std::string& text) { titleText->Text = text; }
    Ref<ListButton> CreateChoice();
    void OnChoicesCreated(std::vector<INavItem::Control> selectables);
    void ForceRebuildLayout();

    void OnCreate() override;
    void OnDestroy() override;

  private:
    std::shared_ptr<ListChoicesPresenter> presenter_;
    Connection going_;
};
BOOST_DESCRIBE_STRUCT(ListChoicesView, (PlainScreen),
                      (titlePanel, titleText, verticalLayoutGroup, choicesPanel, scrollView, edge, listButtonTemplate,
                       nextButton, fader))

}  // namespace game
