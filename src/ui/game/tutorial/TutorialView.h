#pragma once

#include "avatar/look/Loans.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ViewList.h"
#include "story/models/TutorialModel.h"

namespace game {

namespace SelectableIds {
inline constexpr auto TutorialsTabList = "TutorialsTabList";
}

/** A page: title, text and picture. */
class TutorialCard : public Component {
  public:
    Required<Label> titleText, messageText;
    Required<Image> image;
    Ref<Selectable> selectable;
    /** In the picture's place until it is there. */
    Ref<SceneObject> waiting;

    /** Ends when the picture is there. */
    Task<> Setup(TutorialData page, CancellationToken token);

  private:
    /** They take much room, and are seen once. */
    Loans pictures_;
};
BOOST_DESCRIBE_STRUCT(TutorialCard, (Component), (titleText, messageText, image, selectable, waiting))

class TutorialProgressDot : public Component {
  public:
    Required<SceneObject> selected, unselected;

    void Select(bool isSelected) {
        selected->SetActive(isSelected);
        unselected->SetActive(!isSelected);
    }
};
BOOST_DESCRIBE_STRUCT(TutorialProgressDot, (Component), (selected, unselected))

/** Shows the pages of TutorialModel one by one. A tap anywhere goes on, once there was time to look. */
class TutorialView : public Component, public IScreen, public IView {
  public:
    Required<CanvasFader> fader;
    Required<Button> tapButton;
    Required<TutorialCard> tutorialCard;
    /** One for each page, when there are several. */
    Required<SceneObject> tutorialProgressDotGroup;
    Ref<Template> tutorialProgressDotTemplate;
    /** Says that a tap goes on, while it does. */
    Required<SceneObject> tapHint;
    /** Somebody of the cast looks over the card. May be missing. */
    Ref<Image> presenterImage;
    std::string presenterTRN;

    std::string Name() const override { return ScreenId::TUTORIAL; }
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Task<> Run(CancellationToken token);
    Task<> ShowPresenter(CancellationToken token);
    void ShowDots(int current);

    /** A copy of the model's list, which others watch to know when the tutorial is over. */
    std::vector<TutorialData> pages_;
    ViewList<TutorialProgressDot> dots_;
    int current_ = 0;
    bool hidesProfileButton_ = false;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(TutorialView, (Component),
                      (fader, tapButton, tutorialCard, tutorialProgressDotGroup, tutorialProgressDotTemplate, tapHint,
                       presenterImage, presenterTRN))

}  // namespace game
