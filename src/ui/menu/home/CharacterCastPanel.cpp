#include "ui/menu/home/CharacterCastPanel.h"

#include "engine/core/Loop.h"
#include "engine/ui/ScrollView.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterBioModel.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/entities/Entity.h"
#include "state/models/BadgeModel.h"
#include "state/models/UserModel.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

REGISTER_COMPONENT(CharacterCastDisplay)
REGISTER_COMPONENT(CharacterCastPanel)
REGISTER_COMPONENT(LandscapeCharacterCastNavigationHandler)

// ---- CharacterCastDisplay

Task<> CharacterCastDisplay::Setup(game::Character character, CancellationToken token) {
    Character = character;
    connections_ += Locator::Get<ILocalizationManager>()->OnLanguageChanged.Subscribe([this](auto) { ShowName(); });
    ShowName();

    const bool isPlayer = CharacterUtils::IsPlayer(character.TRN);
    const bool isKnown =
        (isPlayer && Model<UserModel>().HasPlayerAvatarBeenCreated) || CharacterUtils::IsKnownByPlayer(character.TRN);
    characterNameText->Object().SetActive(isKnown);
    characterNameFadeImage->Object().SetActive(isKnown);
    unknownCharacterImage->Object().SetActive(!isKnown);
    if (badge) badge->SetActive(HasNews());
    connections_ += Model<CharacterBioModel>().CurrentCharacterTrn.Subscribe([this](const std::string& trn) {
        if (trn == Character.TRN && badge) badge->SetActive(false);
    });
    if (!isKnown) co_return;
    connections_ += button->Clicked.Subscribe([this] {
        if (badge) badge->SetActive(false);
        OnClickCharacter.Notify(*this);
    });

    const Ref<CharacterCastDisplay> self = this;
    // Waits until this face is nearly in sight: there can be many, and few are seen at a time. They get their places in
    // the next frame.
    co_await WaitFrame(token);
    co_await WaitUntil([self] { return !self || self->IsNearSight(); }, token);
    if (token.IsCancelled() || !self) co_return;
    const bool hasFace = bool(CharacterUtils::GetAvatarOfCharacter(character.TRN));
    faceless->SetActive(!hasFace);
    if (hasFace) co_await characterImage->Object().Need<CharacterPicture>().Show(character.TRN);
}

bool CharacterCastDisplay::IsNearSight() const {
    const auto* const row = Object().GetInParents<ScrollView>();
    const Element* const element = Element::On(Object());
    return !row || !element || row->IsInSight(*element, element->Width());
}

void CharacterCastDisplay::ShowName() {
    characterNameText->Text =
        CharacterUtils::IsPlayer(Character.TRN) ? ToLocalized(youLocKey) : CharacterUtils::GetLocalizedName(Character);
}

bool CharacterCastDisplay::HasNews() const {
    const auto& badges = Model<BadgeModel>();
    const auto isNew = [&](CharacterBioTraitType type) {
        return badges.IsBadgeReady(CharacterBioFlagExtensions::BadgeOf(type, Character.EntityTRN));
    };
    return isNew(CharacterBioTraitType::Interest) || isNew(CharacterBioTraitType::Value) ||
           isNew(CharacterBioTraitType::Secret);
}

// ---- CharacterCastPanel

void CharacterCastPanel::Setup(const std::vector<Character>& characters, CancellationToken token) {
    selecting_.Clear();
    for (const auto& display : characterCastDisplays_) {
        if (display) display->Object().Destroy();
    }
    characterCastDisplays_.clear();
    if (characterCastEmptyDisplay) characterCastEmptyDisplay->SetActive(characters.empty());
    for (const Character& character : characters) {
        const bool isComplete = CharacterUtils::DoesCharacterHaveFullBio(character.TRN);
        auto* const display = Instantiate<CharacterCastDisplay>(
            isComplete ? characterCastCompleteDisplayTemplate : characterCastDisplayTemplate,
            charactersContainer.Get());
        display->Setup(character, token).Forget();
        selecting_ += display->OnClickCharacter.Subscribe(
            [this](CharacterCastDisplay& clicked) { OnSelectCharacter.Notify(clicked.Character); });
        characterCastDisplays_.push_back(display);
    }
    auto* const handler = Object().Get<ICharacterCastNavigationHandler>();
    if (handler && !characters.empty()) handler->OnCharacterDisplaysInstantiated(characterCastDisplays_);
}

// ---- LandscapeCharacterCastNavigationHandler

void LandscapeCharacterCastNavigationHandler::OnCharacterDisplaysInstantiated(
    const std::vector<Ref<CharacterCastDisplay>>& displays) {
    const auto service = Locator::Get<NavigationService<>>();
    std::vector<Ref<Selectable>> selectables;
    for (const auto& display : displays) selectables.push_back(display->button);
    const auto grid = std::make_shared<GridNavItem>(selectables, gridLayout, 0);
    if (const auto mainButton = service->GetNavItem(SelectableIds::HomeTabMainButton)) {
        grid->SetNavigation({}, {}, mainButton->Selectable(), {}, false);
        mainButton->SetNavigation({}, {}, {}, grid->Selectable(), false);
    }
    service->RegisterNavItem(SelectableIds::HomeTabCastPanel, grid);
}

void LandscapeCharacterCastNavigationHandler::OnDestroy() {
    Locator::Get<NavigationService<>>()->UnregisterNavItem(SelectableIds::HomeTabCastPanel);
}

}  // namespace game
