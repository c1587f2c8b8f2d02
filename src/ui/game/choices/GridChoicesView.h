#pragma once

#include "engine/ui/Layout.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/navigation/NavItem.h"
#include "ui/game/choices/ChoiceButton.h"
#include "ui/game/common/PlainScreen.h"

namespace game {

class GridChoicesPresenter;

/** One arrangement of pictures to choose from. */
class GridChoicesTab : public Component {
  public:
    /** Seen when the line says something. */
    Ref<SceneObject> titlePanel;
    Ref<Label> titleText;
    /** Room above the question: half of what a tall screen has to spare. */
    Ref<LayoutItem> above;
    Ref<LayoutGroup> verticalLayoutGroup;
    Ref<CanvasGroup> choicesPanel;
    Ref<Template> choiceButtonTemplate;
    Ref<Button> nextButton;
    /** Seconds from the tap until the story hears of it. */
    float finishDelay = 0;
    /** It appears; something was tapped. */
    Calls OnStart, OnSelect;

    Event<> OnNextButtonClick;
    Event<const SceneChoice&> OnChoiceSelected;

    void ToggleNextButton(bool state) { nextButton->Object().SetActive(state); }
    void ToggleDialoguePanel(bool state) { titlePanel->SetActive(state); }
    void SetDialogue(const std::string& text) { titleText->Text = text; }
    void SetChoicesInteraction(bool isInteractable) { choicesPanel->BlocksPointer = isInteractable; }
    /** `characterName` is an item of the story's list of people, whose face is shown when there is no sprite. */
    Ref<ChoiceButton> DisplayChoice(SceneChoice choice, const Ref<Sprite>& sprite, const std::string& characterName,
                                    int index, CancellationToken cancellationToken);
    void ClearChoices();
    void ForceRebuildLayoutGroup();

    void OnCreate() override;
    void OnDestroy() override { cancellationTokenSource_.Cancel(); }

  private:
    Task<> Select(Ref<ChoiceButton> button);
    Task<> Next();
    Task<> SetCharacterGridButton(Ref<ChoiceButton> button, SceneChoice choice, std::string characterName, int index,
                                  CancellationToken cancellationToken);

    /** A turned screen has other cells, and room for others. */
    Task<> FollowScreen(CancellationToken token);
    void FitInto(const Element& place, Grid& grid);

    std::vector<Ref<ChoiceButton>> currentButtonChoices_;
    /** Size and columns of the cells, as the template has them. */
    struct Cells {
        Vec2 Size;
        int Columns;
        bool operator==(const Cells&) const = default;
    };
    std::optional<Cells> cells_, fitted_;
    CancellationSource cancellationTokenSource_;
    Connections choosing_;
    Connection going_, turning_;
};
BOOST_DESCRIBE_STRUCT(GridChoicesTab, (Component),
                      (titlePanel, titleText, above, verticalLayoutGroup, choicesPanel, choiceButtonTemplate,
                       nextButton, finishDelay, OnStart, OnSelect))

/** Moves keys and controllers about the grid. */
class GridChoicesViewNavigationHandler : public Component {
  public:
    Ref<Grid> layoutGroup;
    void OnGridChoicesInstantiated(std::vector<INavItem::Control> selectables);

  private:
    std::shared_ptr<GridNavItem> grid_;
};
BOOST_DESCRIBE_STRUCT(GridChoicesViewNavigationHandler, (Component), (layoutGroup))

/**
 * Lines whose choices are pictures. It is there during the whole chapter, unseen between such lines.
 */
class GridChoicesView : public PlainScreen {
  public:
    OrderedMap<std::string, Ref<GridChoicesTab>> gridChoiceTabs;
    Ref<GridChoicesTab> defaultTab;
    Ref<CanvasGroup> mainCanvasGroup;
    float dialogueFadeDuration = 0.25f;
    Ease dialogueFadeEase = Ease::OutQuad;

    Event<> OnNextButtonClick;
    Event<const SceneChoice&> OnChoiceSelected;

    std::string Name() const override { return ScreenId::GRID_CHOICE; }
    /** Selects the tab of this name, or the default one. */
    void SetChoiceTab(const std::string& name);
    GridChoicesTab& SelectedTab() const { return *selectedTab_; }
    Task<> FadeIn(CancellationToken token);
    Task<> FadeOut(CancellationToken token);
    void RefreshNavigation(std::vector<INavItem::Control> selectables);

    void OnCreate() override;
    void OnDestroy() override;

  private:
    void EnableMainCanvasGroup(bool enable);
    Task<> FadeMainCanvasGroup(float start, float end, CancellationToken token);

    Ref<GridChoicesTab> selectedTab_;
    std::shared_ptr<GridChoicesPresenter> presenter_;
    Tween currentTween_;
    bool fading_ = false;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(GridChoicesView, (PlainScreen),
                      (gridChoiceTabs, defaultTab, mainCanvasGroup, dialogueFadeDuration, dialogueFadeEase))

}  // namespace game
