#pragma once

#include "avatar/model/Avatar.h"
#include "avatar/model/AvatarElement.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"

namespace game {

/** What the creator's screens ask of the game. In the locator while the player is in the creator. */
class IAvatarCreatorService {
  public:
    virtual ~IAvatarCreatorService() = default;

    Event<const Avatar&> OnResetAvatarRequested, OnPasteAvatarRequested;
    Event<const AvatarSeed&> OnPasteAvatarSeedRequested;
    /** The look is safe, and the player is about to leave. */
    Event<const Avatar&> OnAvatarDataSaved;

    /** Ends when there is something to see. */
    virtual Task<> OpenAvatarCreator(Avatar avatar, CancellationToken token) = 0;
    virtual Task<> OpenAvatarNameCreator(CancellationToken token) = 0;
    virtual Task<> ConfirmAvatarNameCreation(CancellationToken token) = 0;

    /** Asks whether the look is finished, saves it and leaves. */
    virtual void ConfirmAvatarCreation(bool skipConfirmationDialogue) = 0;
    /** Says where a piece is to be had that is still in the shop. */
    virtual void SelectPurchasableElement(AvatarElement avatarElement) = 0;
    virtual void ConfirmResetAvatarToInitial() = 0;
    /** Brings back the look from before the dice; after that, the one that they have led to. */
    virtual void ShowOtherLook() = 0;
    virtual void ConfirmGoToMenu() = 0;
    virtual void GoToPlayScene() = 0;

    /** Opens the outfit creator in place of the creator, and goes back. */
    virtual Task<> OpenOutfitCreator() = 0;
    virtual Task<> CloseOutfitCreator() = 0;
    /** Replaces all outfits of the person in the mirror. Ends when they are saved. */
    virtual Task<> SaveOutfits(OrderedMap<std::string, Equipments> outfits) = 0;

    virtual Task<> OpenInfoPanelScreen(CancellationToken token) = 0;
    virtual Task<> CloseInfoPanelScreen(CancellationToken token) = 0;
    virtual void RefreshAvatarForInfoPanel() = 0;
    virtual void CopyToClipboard(const std::string& text) = 0;
    virtual void PasteAvatarFromClipboard() = 0;
    virtual void PasteAvatarSeedFromClipboard() = 0;
    /** Not available in this game: only says so in the log. */
    virtual Task<> GenerateLora(CancellationToken token) = 0;
};

}  // namespace game
