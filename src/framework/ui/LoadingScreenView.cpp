/*
 * Switches the object on and leaves the rest to the fader, if there is one; closing never switches
 * it off.
 */
#include "framework/ui/LoadingScreenView.h"

namespace game {

REGISTER_COMPONENT(LoadingScreenView)

Task<> LoadingScreenView::Show(CancellationToken token) {
    Object().SetActive(true);
    if (!fader_) co_return;
    canvasGroup->Alpha = 0;
    co_await fader_->FadeIn(token);
}

Task<> LoadingScreenView::Close(CancellationToken token) {
    if (fader_) co_await fader_->FadeOut(token);
}

}  // namespace game
