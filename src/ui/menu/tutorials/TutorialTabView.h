#pragma once

#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "framework/ui/ViewList.h"
#include "framework/ui/navigation/NavigationService.h"
#include "ui/game/tutorial/TutorialView.h"

namespace game {

namespace ScreenId {
inline constexpr auto TUTORIAL_TAB = "TutorialTab";
}

/** A tutorial, by its name and its first picture. */
class TutorialOptionButton : public Component {
  public:
    Required<Button> button;
    Required<Label> titleText;
    Required<Image> background, picture;
    /** Tickets are dark and light in turn. */
    Color darkColor, lightColor{1, 1, 1, 1};

    void Setup(const TutorialDefinition& definition, int index);

  private:
    /** Cards that a turned screen replaces by this one give it back. */
    Loans loan_;
};
BOOST_DESCRIBE_STRUCT(TutorialOptionButton, (Component),
                      (button, titleText, background, picture, darkColor, lightColor))

/**
 * What can be read again: one ticket for each tutorial, which opens its pages; or, where there is room, all pages side
 * by side.
 */
class TutorialTabView : public Component, public IScreen, public IView {
  public:
    Required<Button> tutorialBackButton;
    Required<CanvasFader> fader;
    Required<SceneObject> tutorialOptionsContainer;
    Ref<Template> tutorialOptionButtonTemplate, tutorialCardTemplate;
    /** Seen when there are no tutorials. */
    Required<SceneObject> emptyText;
    Field<bool> showsPages{this, false};

    std::string Name() const override { return ScreenId::TUTORIAL_TAB; }
    Task<> Show(CancellationToken token) override { return fader->FadeIn(token); }
    Task<> Close(CancellationToken token) override { return fader->FadeOut(token); }

    void OnCreate() override;
    void OnDestroy() override;
    void OnFieldChange() override {
        if (IsRunning()) Populate();
    }

  private:
    Task<> Load(CancellationToken token);
    void Populate();
    void Open(const TutorialDefinition& definition);
    void LinkControls(const std::vector<Ref<Selectable>>& controls);
    static void Leave();

    std::vector<TutorialDefinition> tutorialDefinitions_;
    ViewList<TutorialOptionButton> buttonInstances_;
    ViewList<TutorialCard> cards_;
    Connections connections_, selecting_;
};
BOOST_DESCRIBE_STRUCT(TutorialTabView, (Component),
                      (tutorialBackButton, fader, tutorialOptionsContainer, tutorialOptionButtonTemplate,
                       tutorialCardTemplate, emptyText, showsPages))

}  // namespace game
