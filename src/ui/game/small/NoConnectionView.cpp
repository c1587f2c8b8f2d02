/*
 * Chooses one of two panels by whether a localization service is registered, and lets that panel's
 * tweener, if it has one, play the opening and closing.
 */
#include "ui/game/small/NoConnectionView.h"

#include "engine/scene/SceneObject.h"
#include "framework/localization/LocalizationManager.h"

namespace game {

REGISTER_COMPONENT(NoConnectionView)

void NoConnectionView::OnCreate() {
    const bool hasTexts = Locator::Find<ILocalizationManager>() != nullptr;
    localizedPanel->SetActive(hasTexts);
    nonLocalizedPanel->SetActive(!hasTexts);
    popUpTweener_ = (hasTexts ? localizedPanel : nonLocalizedPanel)->Get<IPopupTweener>();
}

Task<> NoConnectionView::Show(CancellationToken token) {
    if (popUpTweener_) co_await popUpTweener_->Appear(token);
}

Task<> NoConnectionView::Close(CancellationToken token) {
    // Held before the wait and tested after it, since the object may be destroyed during the
    // motion.
    const Ref<SceneObject> object = &Object();
    if (popUpTweener_) co_await popUpTweener_->Leave(token);
    if (object) object->Destroy();
}

}  // namespace game
