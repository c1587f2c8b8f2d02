#include "avatar/creator/AvatarCreatorRuntimeAvatarHandlerService.h"
#include "avatar/creator/IAvatarZoomService.h"
#include "engine/core/Until.h"
#include "framework/models/Store.h"

namespace game {

/** In the place of the panels that dress people: brings somebody to the mirror. */
class AvatarWithoutPanels : public Component {
  public:
    void OnCreate() override { Begin(Lifetime()).Forget(); }

  private:
    static Task<> Begin(CancellationToken token) {
        Locator::Get<IAvatarZoomService>()->SetZoomLevel(Locator::Get<AvatarCreatorConfig>()->BodySlotZoomTRN);
        co_await Until(Locator::Get<AvatarCreatorRuntimeAvatarHandlerService>()->InstantiateInitialAvatar(token),
                       token);
        Model<AvatarCreatorModel>().ReadyToShow = true;
    }
};
REGISTER_COMPONENT(AvatarWithoutPanels)

}  // namespace game
