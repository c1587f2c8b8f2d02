#pragma once

#include "avatar/creator/IAvatarCreatorService.h"
#include "avatar/creator/models/AvatarCreatorModel.h"
#include "state/Character.h"

namespace game {

struct AvatarCreatorConstants {
    static constexpr auto AVATAR_CREATOR_SCREEN_ID = "AvatarCreator",
                          AVATAR_NAME_CREATOR_SCREEN_ID = "AvatarNameCreator",
                          AVATAR_OUTFIT_CREATOR_SCREEN_ID = "AvatarOutfitCreator",
                          AVATAR_INFO_PANEL_SCREEN_ID = "AvatarInfoPanel";
};

/**
 * One stay in the creator. It ends in one save point: look, outfit, name and the way back. Only then pictures are
 * taken, and the next start takes those that are missing.
 */
class AvatarCreatorService : public IAvatarCreatorService, public std::enable_shared_from_this<AvatarCreatorService> {
  public:
    /** Avatars stand below `avatarParent`. */
    explicit AvatarCreatorService(Ref<SceneObject> avatarParent);

    /** The look is safe, and the player is about to leave. */
    Event<const Avatar&> OnAvatarDataSaved;
    Event<const std::shared_ptr<const EquipmentSlot>&> OnCurrentSlotChanged;

    Task<> OpenAvatarCreator(Avatar avatar, CancellationToken token) override;
    Task<> OpenAvatarNameCreator(CancellationToken token) override;
    Task<> ConfirmAvatarNameCreation(CancellationToken token) override;

    void ConfirmAvatarCreation(CancellationToken token, bool skipConfirmationDialogue) override;
    void SelectPurchasableElement(AvatarElement avatarElement) override;
    void ConfirmResetAvatarToInitial() override;
    void ConfirmGoToMenu(CancellationToken token) override;
    void GoToPlayScene() override;

    Task<> OpenInfoPanelScreen(CancellationToken token) override;
    Task<> CloseInfoPanelScreen(CancellationToken token) override;
    void RefreshAvatarForInfoPanel() override;
    void CopyToClipboard(const std::string& text) override;
    void PasteAvatarFromClipboard() override;
    void PasteAvatarSeedFromClipboard() override;

    void Shutdown();

  private:
    void SetSwitches();
    /** What was begun goes on to its end, but leads nowhere any more once this is shut down. */
    CancellationToken WhileOpen(const CancellationToken& token) const;
    Task<> SaveAvatar(bool resetOutfits, CancellationToken token);
    Task<> SaveLook(std::shared_ptr<IRuntimeAvatar> avatar, bool resetOutfits, CancellationToken token);
    Task<> GoToMenu(CancellationToken token);
    Task<> DressAgain(std::shared_ptr<IRuntimeAvatar> avatar, CancellationToken token);
    /** Into the models, all in this frame. */
    void Store(Avatar& data, bool resetOutfits, bool isConfirmed);
    Task<> TakePictures(Avatar data, CancellationToken token);

    const Ref<SceneObject> avatarParent_;
    /** As it was loaded or saved last. */
    std::optional<Avatar> loadedAvatar_;
    /** One way out at a time. */
    bool isLeaving_ = false;
    CancellationSource open_;
    Connection slotChanging_;
};

}  // namespace game
