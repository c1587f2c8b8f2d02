#include "ui/creator/WholePerson.h"

#include <utility>

#include "framework/models/Store.h"
#include "ui/creator/IAvatarZoomService.h"
#include "ui/creator/models/AvatarCreatorModel.h"
#include "ui/creator/parts/AvatarCreatorSubcategoryPanel.h"

namespace game {

void WholePerson::Show(const std::string& zoomTRN) {
    const auto avatar = Model<AvatarCreatorModel>().RuntimeAvatar.Value();
    if (!avatar || !zoom_.empty()) return;
    zoom_ = zoomTRN;
    Locator::Get<IAvatarZoomService>()->StepBack(zoom_);
    isTabOpen_ = !avatar->Data().SlotInView.empty();
    AvatarCreatorSubcategoryPanel::DressAgain(*avatar).Forget();
}

void WholePerson::GoBack() {
    if (zoom_.empty()) return;
    Leave();
    const auto& model = Model<AvatarCreatorModel>();
    const auto avatar = model.RuntimeAvatar.Value();
    if (avatar && isTabOpen_) AvatarCreatorSubcategoryPanel::DressFor(*model.CurrentSubCategory, *avatar).Forget();
}

void WholePerson::Leave() {
    const auto service = Locator::Find<IAvatarZoomService>();
    const std::string zoom = std::exchange(zoom_, {});
    if (service && !zoom.empty()) service->ComeCloser(zoom);
}

}  // namespace game
