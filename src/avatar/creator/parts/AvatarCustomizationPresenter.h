/*
 * Declares what stands between the creator's view and the model and services behind it. The view
 * makes one in OnStart, hands itself to Init and calls Shutdown when it is destroyed. Longer work
 * runs as a Task with a CancellationToken, and wishes_ keeps one source per kind of wish, so that
 * a newer wish ends its forerunner without touching work of another kind.
 */
#pragma once

#include <array>

#include "avatar/creator/AvatarCreatorRandomizerService.h"
#include "avatar/creator/AvatarCreatorRuntimeAvatarHandlerService.h"
#include "avatar/creator/IAvatarCreatorService.h"
#include "avatar/creator/parts/AvatarCustomizationSubcategoryHandler.h"
#include "avatar/creator/parts/AvatarCustomizationView.h"

namespace game {

/**
 * Turns what is pressed in the creator's panels into what the avatar wears. A newer wish of the same kind takes the
 * place of the one before. AvatarCreatorModel::ReadyToShow is true from when the first tiles are there until Shutdown.
 */
class AvatarCustomizationPresenter : public std::enable_shared_from_this<AvatarCustomizationPresenter> {
  public:
    void Init(AvatarCustomizationView& view);
    void Shutdown();

  private:
    // WishCount is no wish but the size of wishes_, so new kinds go before it. The enum is
    // unscoped because its values serve directly as array indices.
    enum Wish { Begin, Body, Color, Curtain, Piece, Tab, Look, WishCount };
    /** Ends the last wish of this kind. */
    CancellationToken Renew(Wish wish) { return wishes_[wish].Renew(); }

    Task<> Start(CancellationToken token);
    void RefreshCategories(const std::string& bodyTypeTRN);
    Task<> SelectFirstCategory(bool refreshThumbnails, CancellationToken token);

    void SelectEquipmentSlot(const Category& category);
    void SelectComingSoon();
    Task<> SelectBodySlot(bool createThumbnails, CancellationToken token);
    // Coroutines here take pointers, records and tokens by value: their parameters are then kept
    // with the coroutine, while a reference could dangle once the caller has gone on.
    Task<> OnSelectSubcategory(std::shared_ptr<const SubCategory> subcategory, CancellationToken token);

    Task<> SelectAvatarPart(AvatarElement element, bool setEquipmentIndex, CancellationToken token);
    void ChangeEquipmentIndex(int amountToChange);
    Task<> OnSelectPaint(Paint paint, CategoryType categoryType, CancellationToken token);
    Task<> OnCurrentBodyTypeChanged(std::shared_ptr<const BodyType> body, CancellationToken token);

    Task<> ResetAvatarTo(Avatar avatar, CancellationToken token);
    Task<> PasteSeed(AvatarSeed seed, CancellationToken token);
    Task<> OnWaitingForAvatar(bool isWaiting, CancellationToken token);
    Task<> PlayRandomAnimationOnAvatar(CancellationToken token);
    void RefreshSelections();

    Ref<AvatarCustomizationView> view_;
    Ref<AvatarCreatorSlotsPanel> slotsPanel_;
    Ref<AvatarCreatorSubcategoryPanel> subcategoryPanel_;
    Ref<AvatarCreatorPartsPanel> partsPanel_;
    std::shared_ptr<AvatarCustomizationSubcategoryHandler> subcategoryHandler_;

    // The members from here to avatarHandler_ are looked up during construction, before Init runs,
    // and stay the same for the presenter's whole life.
    AvatarCreatorModel& model_ = Model<AvatarCreatorModel>();
    const AvatarCreatorConfigurationModel& configuration_ = Model<AvatarCreatorConfigurationModel>();
    const std::shared_ptr<AvatarCreatorConfig> config_ = Locator::Get<AvatarCreatorConfig>();
    const std::shared_ptr<IAvatarCreatorService> service_ = Locator::Get<IAvatarCreatorService>();
    const std::shared_ptr<IAvatarZoomService> zoom_ = Locator::Get<IAvatarZoomService>();
    const std::shared_ptr<AvatarRandomizer> randomizer_ = Locator::Get<AvatarRandomizer>();
    const std::shared_ptr<AvatarCreatorRuntimeAvatarHandlerService> avatarHandler_ =
        Locator::Get<AvatarCreatorRuntimeAvatarHandlerService>();

    // Indexed by Wish: Renew(Color) renews wishes_[2] and leaves wishes_[1], that of Body, alone.
    std::array<CancellationSource, WishCount> wishes_;
    bool isBodyTypeFollowed_ = true;
    Connections connections_;
};

}  // namespace game
