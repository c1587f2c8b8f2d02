#include "avatar/creator/parts/AvatarCustomizationPresenter.h"

#include "avatar/creator/parts/Elements.h"
#include "avatar/model/FindRecord.h"
#include "avatar/model/Paints.h"
#include "engine/core/Random.h"
#include "framework/Debug.h"
#include "framework/localization/ToLocalized.h"

namespace game {

namespace {

constexpr auto CHANNEL = "AvatarCreatorUI";

ElementFilters FiltersOf(const AvatarCreatorConfigurationModel& configuration) {
    return {*configuration.IncludeEquipmentTags, *configuration.ExcludeEquipmentTags};
}

}  // namespace

void AvatarCustomizationPresenter::Init(AvatarCustomizationView& view) {
    view_ = &view;
    slotsPanel_ = view.avatarCreatorSlotsPanel;
    subcategoryPanel_ = view.avatarCreatorSubcategoryPanel;
    partsPanel_ = view.avatarCreatorPartsPanel;
    subcategoryHandler_ = std::make_shared<AvatarCustomizationSubcategoryHandler>(subcategoryPanel_);
    subcategoryPanel_->SetTagsToFilter(*configuration_.IncludeEquipmentTags, *configuration_.ExcludeEquipmentTags);

    connections_ += model_.CurrentBodyType.Subscribe([this](const auto& body) {
        if (body && isBodyTypeFollowed_) OnCurrentBodyTypeChanged(body, Renew(Body)).Forget();
    });
    connections_ += model_.SelectedEquipmentIndex.Subscribe([this](int index) {
        partsPanel_->SetPrevIndexArrowButtonInteractable(index > 0);
        partsPanel_->SetNextIndexArrowButtonInteractable(index < static_cast<int>(model_.CurrentEquipment.size()) - 1);
    });
    connections_ += model_.WaitingForAvatar.Subscribe(
        [this](bool isWaiting) { OnWaitingForAvatar(isWaiting, Renew(Curtain)).Forget(); });
    connections_ += randomizer_->OnRandomize.Subscribe([this] { RefreshSelections(); });

    connections_ += service_->OnResetAvatarRequested.Subscribe(
        [this](const Avatar& avatar) { ResetAvatarTo(avatar, Renew(Look)).Forget(); });
    connections_ += service_->OnPasteAvatarRequested.Subscribe([this](const Avatar& avatar) {
        Avatar pasted = avatar;
        // The look takes the place of this one, under its name.
        pasted.TRN = model_.InitialAvatar->TRN;
        pasted.IsDefault = model_.InitialAvatar->IsDefault;
        ResetAvatarTo(std::move(pasted), Renew(Look)).Forget();
    });
    connections_ += service_->OnPasteAvatarSeedRequested.Subscribe(
        [this](const AvatarSeed& seed) { PasteSeed(seed, Renew(Look)).Forget(); });

    connections_ += slotsPanel_->OnSelectCategory.Subscribe([this](const auto& category) {
        model_.CurrentCategory = category;
        view_->ArrangeForBodies(category->CategoryType == CategoryType::Body);
    });
    connections_ += slotsPanel_->OnSelectBodySlot.Subscribe([this] { SelectBodySlot(true, Renew(Tab)).Forget(); });
    connections_ +=
        slotsPanel_->OnSelectEquipmentSlot.Subscribe([this](const auto& category) { SelectEquipmentSlot(*category); });
    connections_ += slotsPanel_->OnSelectComingSoon.Subscribe([this](const auto&) { SelectComingSoon(); });
    connections_ += subcategoryPanel_->OnSelectSubcategory.Subscribe(
        [this](const auto& subcategory) { OnSelectSubcategory(subcategory, Renew(Tab)).Forget(); });
    connections_ += subcategoryPanel_->OnSelectPaint.Subscribe([this](const Paint& paint, CategoryType categoryType) {
        OnSelectPaint(paint, categoryType, Renew(Color)).Forget();
    });
    connections_ += partsPanel_->OnSelectValidAvatarElement.Subscribe(
        [this](const AvatarElement& element) { SelectAvatarPart(element, true, Renew(Piece)).Forget(); });
    connections_ += partsPanel_->OnSelectPurchasableAvatarElement.Subscribe(
        [this](const AvatarElement& element) { service_->SelectPurchasableElement(element); });
    connections_ += partsPanel_->OnPrevIndexArrowClick.Subscribe([this] { ChangeEquipmentIndex(-1); });
    connections_ += partsPanel_->OnNextIndexArrowClick.Subscribe([this] { ChangeEquipmentIndex(1); });

    Start(Renew(Begin)).Forget();
}

Task<> AvatarCustomizationPresenter::Start(CancellationToken token) {
    RefreshCategories(model_.InitialAvatar->BodyTypeTRN);
    co_await avatarHandler_->InstantiateInitialAvatar(token);
    if (token.IsCancelled()) co_return;
    co_await SelectFirstCategory(true, token);
    if (!token.IsCancelled()) model_.ReadyToShow = true;
}

void AvatarCustomizationPresenter::Shutdown() {
    for (auto& wish : wishes_) wish.Cancel();
    connections_.Clear();
    model_.OpeningChangingScreen = false;
    model_.RuntimeAvatar = nullptr;
    model_.ReadyToShow = false;
}

// ---- Categories

void AvatarCustomizationPresenter::RefreshCategories(const std::string& bodyTypeTRN) {
    const auto catalogue = Locator::Get<IDataManager>();
    const auto body = catalogue->GetByTRN<BodyType>(bodyTypeTRN);
    slotsPanel_->CreateSlots(
        catalogue->GetByType<Category>(),
        FiltersOf(configuration_)
            .Categories(configuration_.IsInAvatarEditorMode, *body, *configuration_.AvailableEquipments),
        configuration_.OverrideCategoriesOrder);
}

Task<> AvatarCustomizationPresenter::SelectFirstCategory(bool refreshThumbnails, CancellationToken token) {
    if (configuration_.IsInAvatarEditorMode) {
        slotsPanel_->SelectFirstCategory();
        co_return;
    }
    slotsPanel_->SelectBodySlot(false);
    co_await SelectBodySlot(refreshThumbnails, token);
}

void AvatarCustomizationPresenter::SelectEquipmentSlot(const Category& category) {
    const auto body = model_.CurrentBodyType.Value();
    if (!model_.RuntimeAvatar.Value() || !body) return;
    const bool isOfSets = category.CategoryType == CategoryType::EquipmentSet;
    partsPanel_->SetTitleText(isOfSets ? ToLocalized(category.NameLocKey) : std::string());
    subcategoryPanel_->CreateSubcategories(
        FiltersOf(configuration_)
            .Subcategories(category, configuration_.IsInAvatarEditorMode, *body, *configuration_.AvailableEquipments),
        *body);
}

void AvatarCustomizationPresenter::SelectComingSoon() {
    Renew(Tab);
    partsPanel_->SetTitleText({});
    subcategoryPanel_->UnselectCurrentCategory();
    subcategoryPanel_->ClearColorTrays();
    subcategoryPanel_->ClearSubcategories();
    partsPanel_->ClearItems();
    partsPanel_->SetComingSoonActiveState(true);
}

Task<> AvatarCustomizationPresenter::SelectBodySlot(bool createThumbnails, CancellationToken token) {
    const auto avatar = model_.RuntimeAvatar.Value();
    if (!avatar) co_return;
    const auto& bodies = Locator::Get<IDataManager>()->GetByType<BodyType>();
    const auto offered = TaggableExtensions::FilterByTags(bodies, *configuration_.IncludeEquipmentTags,
                                                          *configuration_.ExcludeEquipmentTags);
    auto body = model_.CurrentBodyType.Value();
    if (!body || (!offered.IsEmpty() && !offered.Contains(body->TRN))) {
        body = (offered.IsEmpty() ? bodies : offered).EntryAt(0).second;
        model_.CurrentBodyType = body;
    }
    model_.CurrentEquipmentSlot = nullptr;
    // The arrows know every body, also those without a tile.
    model_.CurrentEquipment = ElementsOf(bodies);
    model_.SelectedEquipmentIndex.ForceValueChange(IndexOf(model_.CurrentEquipment, body->TRN));
    partsPanel_->SetTitleText(ToLocalized("BodyType"));

    const TagFilter filter(*configuration_.IncludeEquipmentTags, *configuration_.ExcludeEquipmentTags);
    AvatarCreatorSubcategoryPanel::Paints skins;
    for (const auto& [trn, paint] : PaintUtils::GetPaintsFromTRN(body->SkinPaintsTRN, body->Painter)) {
        if (filter.Passes(paint.Tags())) skins.Set(trn, paint);
    }
    subcategoryPanel_->UnselectCurrentCategory();
    subcategoryPanel_->ClearSubcategories();
    subcategoryPanel_->CreateColorTrays(skins, CategoryType::Body);
    view_->skinTitle->SetActive(!skins.IsEmpty());
    subcategoryPanel_->RefreshPaintSelection(avatar->Data().SkinColorTRN);
    zoom_->SetZoomLevel(config_->BodySlotZoomTRN);
    if (createThumbnails) {
        co_await partsPanel_->CreateItems(randomizer_->GetSortedAvatarElements(ElementsOf(offered)), body->TRN, token);
    }
}

Task<> AvatarCustomizationPresenter::OnSelectSubcategory(std::shared_ptr<const SubCategory> subcategory,
                                                         CancellationToken token) {
    auto elements = subcategoryHandler_->SelectSubcategory(*subcategory, token);
    if (!elements) co_return;
    co_await partsPanel_->CreateItems(std::move(*elements), model_.CurrentSubcategoryEquippedAvatarElementTrn, token);
    if (token.IsCancelled()) co_return;
    const int index = model_.SelectedEquipmentIndex;
    if (model_.hasToEquipFirstEquipment && index >= 0 && index < static_cast<int>(model_.CurrentEquipment.size())) {
        co_await SelectAvatarPart(model_.CurrentEquipment[index], false, token);
    }
    if (!token.IsCancelled()) co_await PlayRandomAnimationOnAvatar(token);
}

// ---- What is worn

Task<> AvatarCustomizationPresenter::SelectAvatarPart(AvatarElement element, bool setEquipmentIndex,
                                                      CancellationToken token) {
    const auto avatar = model_.RuntimeAvatar.Value();
    if (setEquipmentIndex) {
        model_.SelectedEquipmentIndex.ForceValueChange(IndexOf(model_.CurrentEquipment, TrnOf(element)));
    }
    if (const auto* const body = std::get_if<std::shared_ptr<const BodyType>>(&element)) {
        model_.CurrentBodyType = *body;
        co_return;
    }
    if (!avatar) co_return;
    // Marked at once: of quick presses the last one stays, however long each takes.
    partsPanel_->RefreshSelection(TrnOf(element));
    if (const auto* const piece = std::get_if<std::shared_ptr<const Equipment>>(&element)) {
        co_await avatar->Equip(*piece, token);
        if (!token.IsCancelled()) subcategoryPanel_->RefreshPaintSelectionForAvatar(avatar->Data());
    } else if (const auto* const paint = std::get_if<std::shared_ptr<const FloatParametersPaint>>(&element)) {
        co_await avatar->PaintParameter(*paint, (*paint)->PainterTRN, token, true);
    } else {
        co_await avatar->EquipSet(std::get<std::shared_ptr<const EquipmentSet>>(element), token);
    }
}

void AvatarCustomizationPresenter::ChangeEquipmentIndex(int amountToChange) {
    const int index = model_.SelectedEquipmentIndex + amountToChange;
    if (index < 0 || index >= static_cast<int>(model_.CurrentEquipment.size())) return;
    const AvatarElement element = model_.CurrentEquipment[index];
    const auto state = Locator::Get<IAvatarElementStateService>()->GetStateOfAvatarElement(element);
    if (state == AvatarElementState::Purchasable || state == AvatarElementState::PurchasableMark) {
        return service_->SelectPurchasableElement(element);
    }
    SelectAvatarPart(element, true, Renew(Piece)).Forget();
}

Task<> AvatarCustomizationPresenter::OnSelectPaint(Paint paint, CategoryType categoryType, CancellationToken token) {
    const auto avatar = model_.RuntimeAvatar.Value();
    const auto slot = model_.CurrentEquipmentSlot.Value();
    if (!avatar) co_return;
    subcategoryPanel_->RefreshPaintSelection(paint.TRN());
    if (categoryType == CategoryType::Body) {
        co_await avatar->PaintSkin(paint, token, true);
    } else if (categoryType == CategoryType::Equipment && slot) {
        co_await avatar->PaintSlot(paint, slot, token);
    } else {
        throw std::logic_error(
            Format("Tried to paint an invalid type: {0}. Paint trn {1}", EnumName(categoryType), paint.TRN()));
    }
    if (!token.IsCancelled()) partsPanel_->RefreshThumbnails();
}

Task<> AvatarCustomizationPresenter::OnCurrentBodyTypeChanged(std::shared_ptr<const BodyType> body,
                                                              CancellationToken token) {
    RefreshCategories(body->TRN);
    co_await avatarHandler_->ChangeAvatarBodyType(body, token);
    if (token.IsCancelled()) co_return;
    RefreshSelections();
    co_await SelectFirstCategory(false, token);
}

void AvatarCustomizationPresenter::RefreshSelections() {
    const auto avatar = model_.RuntimeAvatar.Value();
    if (!avatar || !view_) return;
    partsPanel_->RefreshSelectionForAvatar(avatar->Data());
    subcategoryPanel_->RefreshPaintSelectionForAvatar(avatar->Data());
    partsPanel_->RefreshThumbnails();
}

// ---- Whole looks

Task<> AvatarCustomizationPresenter::ResetAvatarTo(Avatar avatar, CancellationToken token) {
    model_.InitialAvatar = avatar;
    // The record brings its own shape: nothing has to follow the body as if it had been chosen.
    isBodyTypeFollowed_ = false;
    model_.CurrentBodyType = FindRecord<BodyType>(avatar.BodyTypeTRN);
    isBodyTypeFollowed_ = true;
    RefreshCategories(avatar.BodyTypeTRN);
    co_await avatarHandler_->SetAvatarTo(avatar, token, false);
    if (token.IsCancelled()) co_return;
    co_await SelectFirstCategory(true, token);
}

Task<> AvatarCustomizationPresenter::PasteSeed(AvatarSeed seed, CancellationToken token) {
    const auto avatar = model_.RuntimeAvatar.Value();
    if (!avatar) co_return;
    co_await avatar->EquipAvatarSeed(std::move(seed), token);
    if (!token.IsCancelled()) RefreshSelections();
}

Task<> AvatarCustomizationPresenter::OnWaitingForAvatar(bool isWaiting, CancellationToken token) {
    view_->SetAwake(!isWaiting);
    model_.OpeningChangingScreen = isWaiting;
    if (!isWaiting) co_return view_->CloseChangingScreen();
    // Whoever makes the avatar waits for the curtain, so that must not hang on how this ends.
    const auto opening = view_->OpenChangingScreen(token);
    co_await opening.End();
    if (!token.IsCancelled()) model_.OpeningChangingScreen = false;
    opening.Result();
}

Task<> AvatarCustomizationPresenter::PlayRandomAnimationOnAvatar(CancellationToken token) {
    const Texts& animations = config_->AvailableAnimations;
    const auto avatar = model_.RuntimeAvatar.Value();
    if (animations.empty()) {
        Debug::LogWarning("Failed to play random animation on AC avatar. Animations config is null or empty", CHANNEL);
        co_return;
    }
    const int index = Random::Between(0, static_cast<int>(animations.size()) - 1);
    if (animations[index].find_first_not_of(" \t") == std::string::npos) {
        Debug::LogWarning(
            Format("Failed to play random animation on AC avatar. Animation string is empty for index {0}", index),
            CHANNEL);
        co_return;
    }
    if (avatar) co_await avatar->ChangeAnimation(animations[index], PlaybackParameters(false, false), token);
}

}  // namespace game
