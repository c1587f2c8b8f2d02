#pragma once

#include "content/assets/ContentPicture.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/Screens.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

class EndPresenter;

class IEndView {
  public:
    Event<> OnClickHomeButton, OnClickRestartButton;
};

/** After the last line of the story: home, or all of it once more. */
class EndView : public Component, public IScreen, public IView, public IEndView {
  public:
    Ref<Button> restartButton, homeButton;
    Ref<IFader> fader;
    Ref<CanvasGroup> canvasGroup;
    /** Do at once what one of the buttons does, without showing anything. */
    bool goStraightToHome = false, goStraightToRestart = false;

    std::string Name() const override { return ScreenId::END; }
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override { return fader->FadeOut(std::move(token)); }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Task<> GoStraight();

    std::shared_ptr<EndPresenter> presenter_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(EndView, (Component),
                      (restartButton, homeButton, fader, canvasGroup, goStraightToHome, goStraightToRestart))

/**
 * The photograph that ended the ride: the player and with whom they were, in front of the picture that the story keeps
 * under `pictureKey`. Who has none sees the stand-in.
 */
class LastPhoto : public Component {
  public:
    std::string pictureKey, companionKey;
    Ref<SceneObject> standIn;
    Ref<ContentPicture> picture;
    Ref<CharacterPicture> player, companion;

    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(LastPhoto, (Component), (pictureKey, companionKey, standIn, picture, player, companion))

class EndPresenter : public IPresenter<IEndView>, public std::enable_shared_from_this<EndPresenter> {
  public:
    void Init(IEndView& view) override;
    void Shutdown() override;

  private:
    Task<> ReplayStory(CancellationToken token);

    CancellationSource cancellationTokenSource_;
    Connections connections_;
    /** The first answer counts. */
    bool isLeaving_ = false;
};

}  // namespace game
