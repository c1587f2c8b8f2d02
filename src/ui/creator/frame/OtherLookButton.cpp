#include "ui/creator/frame/OtherLookButton.h"

#include "avatar/model/AvatarCreatorConfigurationModel.h"
#include "framework/models/Store.h"
#include "ui/creator/IAvatarCreatorService.h"
#include "ui/creator/models/AvatarCreatorModel.h"
#include "ui/creator/models/OtherLooksModel.h"

namespace game {

REGISTER_COMPONENT(OtherLookButton)

void OtherLookButton::OnCreate() {
    auto& others = Model<OtherLooksModel>();
    connections_ += button->Clicked.Subscribe([] { Locator::Get<IAvatarCreatorService>()->ShowOtherLook(); });
    connections_ += Model<AvatarCreatorModel>().WaitingForAvatar.SubscribeAndInvoke(
        [this](bool isWaiting) { button->Interactable = !isWaiting; });
    connections_ += others.Looks.SubscribeAndInvoke([this, &others](const auto& looks) {
        icon->SetLocalScale({others.IsBack ? -1.0f : 1.0f, 1});
        Object().SetActive(!looks.empty() && !Model<AvatarCreatorConfigurationModel>().IsInAvatarEditorMode);
    });
}

}  // namespace game
