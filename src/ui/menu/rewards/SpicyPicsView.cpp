#include "ui/menu/rewards/SpicyPicsView.h"

#include "content/assets/ContentPicture.h"
#include "engine/core/Until.h"
#include "framework/models/Store.h"
#include "story/models/SpicyPicsModel.h"

namespace game {

REGISTER_COMPONENT(SpicyPicsView)

void SpicyPicsView::OnCreate() {
    selectedBefore_ = Selectable::Current();
    connections_ +=
        closeButton->Clicked.Subscribe([] { Locator::Get<IScreenManager>()->Leave(ScreenId::SPICY_PICS_POPUP); });
    SetImage(Lifetime()).Forget();
}

void SpicyPicsView::OnDestroy() {
    connections_.Clear();
    if (selectedBefore_) selectedBefore_->Select();
}

Task<> SpicyPicsView::Show(CancellationToken token) {
    closeButton->Select();
    return tweener->Appear(token);
}

/** Fades the picture in, like a print that develops. */
Task<> SpicyPicsView::SetImage(CancellationToken token) {
    loadingObject->SetActive(true);
    co_await Until(ShowPicture(backgroundImage, Model<SpicyPicsModel>().SpicyPicTrn), token);
    loadingObject->SetActive(false);
    TweenTo(backgroundImage->Object(), "Alpha", {1}, 0.6);
}

}  // namespace game
