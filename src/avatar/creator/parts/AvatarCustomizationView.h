#pragma once

#include "avatar/creator/ChangingScreen.h"
#include "avatar/creator/parts/AvatarCreatorPartsPanel.h"
#include "avatar/creator/parts/AvatarCreatorSlotsPanel.h"
#include "avatar/creator/parts/AvatarCreatorSubcategoryPanel.h"

namespace game {

class AvatarCustomizationPresenter;

/** Where the player dresses the avatar: categories, tabs, colours and tiles. */
class AvatarCustomizationView : public Component {
  public:
    Required<AvatarCreatorSlotsPanel> avatarCreatorSlotsPanel;
    Required<AvatarCreatorSubcategoryPanel> avatarCreatorSubcategoryPanel;
    Required<AvatarCreatorPartsPanel> avatarCreatorPartsPanel;
    /** Before the mirror, somewhere else on the screen. */
    Ref<ChangingScreen> changingScreen;
    /** Of everything that can be pressed here. */
    Required<CanvasGroup> canvasGroup;
    /** Above the colours of the skin, which stand below the bodies. */
    Required<SceneObject> skinTitle;

    Task<> OpenChangingScreen(CancellationToken token);
    void CloseChangingScreen();
    /** Asleep, everything stays as it is and cannot be pressed. */
    void SetAwake(bool isAwake);
    void ArrangeForBodies(bool isForBodies);

    void OnStart() override;
    void OnDestroy() override;

  private:
    std::shared_ptr<AvatarCustomizationPresenter> presenter_;
};
BOOST_DESCRIBE_STRUCT(AvatarCustomizationView, (Component),
                      (avatarCreatorSlotsPanel, avatarCreatorSubcategoryPanel, avatarCreatorPartsPanel, changingScreen,
                       canvasGroup, skinTitle))

}  // namespace game
