/*
 * Owns the presenter from OnStart to OnDestroy and carries out the changes in the scene that the
 * dressing screen needs: the changing screen, the fading and the order of colours and tiles.
 */
#include "avatar/creator/parts/AvatarCustomizationView.h"

#include "avatar/creator/parts/AvatarCustomizationPresenter.h"

namespace game {

REGISTER_COMPONENT(AvatarCustomizationView)

void AvatarCustomizationView::OnStart() {
    presenter_ = std::make_shared<AvatarCustomizationPresenter>();
    presenter_->Init(*this);
}

void AvatarCustomizationView::OnDestroy() {
    // The member is emptied before Shutdown runs, while the temporary pointer keeps the presenter
    // alive until the call returns. There is none if OnStart never ran.
    if (presenter_) std::exchange(presenter_, nullptr)->Shutdown();
}

Task<> AvatarCustomizationView::OpenChangingScreen(CancellationToken token) {
    return changingScreen ? changingScreen->Open(token) : Task<>();
}

void AvatarCustomizationView::CloseChangingScreen() {
    if (changingScreen) changingScreen->Close();
}

void AvatarCustomizationView::SetAwake(bool isAwake) {
    canvasGroup->Interactable = isAwake;
    TweenTo(canvasGroup->Object(), "Alpha", {isAwake ? 1 : 0.55f}, 0.2, {.Target = &canvasGroup->Object()});
}

void AvatarCustomizationView::ArrangeForBodies(bool isForBodies) {
    SceneObject& colors = avatarCreatorSubcategoryPanel->colorScrollView->Object();
    SceneObject& tiles = avatarCreatorPartsPanel->scrollView->Object();
    if (!isForBodies) skinTitle->SetActive(false);
    // One row of bodies, and the colours follow; everything else takes what room there is.
    if (isForBodies == (colors.SiblingIndex() < tiles.SiblingIndex())) {
        // Reached only when the order is wrong. With colours at 1 and tiles at 2, bodies send the
        // colours behind the tiles; otherwise colours at 3 take the tiles' place at 2.
        colors.SetSiblingIndex(isForBodies ? 100 : tiles.SiblingIndex());
    }
    auto& room = tiles.Need<LayoutItem>();
    room.Flexible = {0, isForBodies ? 0.0f : 1.0f};
    room.PreferredSize = {-1, isForBodies ? avatarCreatorPartsPanel->bodyCellSize->Y + 36 : 0};
}

}  // namespace game
