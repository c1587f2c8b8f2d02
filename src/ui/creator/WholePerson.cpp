#include "ui/creator/WholePerson.h"

#include <utility>

#include "framework/models/Store.h"
#include "ui/creator/IAvatarZoomService.h"
#include "ui/creator/models/AvatarCreatorModel.h"
#include "ui/creator/parts/AvatarCreatorSubcategoryPanel.h"

namespace game {

void WholePerson::Show(const std::string& zoomTRN) {
    const auto avatar = Model<AvatarCreatorModel>().RuntimeAvatar.Value();
    if (!avatar || !zoomBefore_.empty()) return;
    const auto zoom = Locator::Get<IAvatarZoomService>();
    zoomBefore_ = zoom->CurrentZoomLevelTRN();
    zoom->SetZoomLevel(zoomTRN);
    wasUndressed_ = avatar->Data().IsStripped;
    AvatarCreatorSubcategoryPanel::DressAgain(*avatar).Forget();
}

void WholePerson::GoBack() {
    if (zoomBefore_.empty()) return;
    Locator::Get<IAvatarZoomService>()->SetZoomLevel(std::exchange(zoomBefore_, {}));
    const auto& model = Model<AvatarCreatorModel>();
    const auto avatar = model.RuntimeAvatar.Value();
    if (avatar && wasUndressed_) AvatarCreatorSubcategoryPanel::DressFor(*model.CurrentSubCategory, *avatar).Forget();
}

}  // namespace game
