#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/PopUpTweener.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"

namespace game {

namespace ScreenId {
inline constexpr auto SPICY_PICS_POPUP = "SpicyPicsPopup";
}

/** A photograph, as if held in the hand: the one that SpicyPicsModel names when this opens. */
class SpicyPicsView : public Component, public IScreen, public IView {
  public:
    Required<PopUpTweener> tweener;
    Required<Image> backgroundImage;
    Required<SceneObject> loadingObject;
    Required<Button> closeButton;

    std::string Name() const override { return ScreenId::SPICY_PICS_POPUP; }
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override { return tweener->Leave(token); }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Task<> SetImage(CancellationToken token);

    /** Selected again when this closes. */
    Ref<Selectable> selectedBefore_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(SpicyPicsView, (Component), (tweener, backgroundImage, loadingObject, closeButton))

}  // namespace game
