#include "stage/actors/ActorVisibility.h"

namespace game {

REGISTER_COMPONENT(CanvasFaderActorVisibility)
REGISTER_COMPONENT(CanvasGroupActorVisibility)
REGISTER_COMPONENT(SpriteActorVisibility)
REGISTER_COMPONENT(DummyActorVisibility)

Task<> CanvasFaderActorVisibility::SetVisible(bool isVisible, CancellationToken cancellationToken) {
    if (isVisible && *canvasGroup->Alpha == 0) return canvasFader->FadeIn(cancellationToken);
    if (!isVisible && *canvasGroup->Alpha == 1) return canvasFader->FadeOut(cancellationToken);
    return {};
}

Task<> CanvasGroupActorVisibility::SetVisible(bool isVisible, CancellationToken) {
    canvasGroup->Alpha = isVisible ? 1 : 0;
    canvasGroup->Interactable = isVisible;
    return {};
}

Task<> SpriteActorVisibility::SetVisible(bool isVisible, CancellationToken) {
    SpriteRenderer->SetEnabled(isVisible);
    return {};
}

Task<> DummyActorVisibility::SetVisible(bool isVisible, CancellationToken) {
    isVisible_ = isVisible;
    return {};
}

}  // namespace game
