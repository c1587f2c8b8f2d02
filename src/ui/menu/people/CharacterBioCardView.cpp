#include "ui/menu/people/CharacterBioCardView.h"

#include <algorithm>

#include "avatar/model/AvatarPronoun.h"
#include "content/data/DataManager.h"
#include "engine/core/Until.h"
#include "engine/ui/ScrollView.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/SavedModels.h"
#include "stage/characters/CharacterBioModel.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/entities/Entity.h"
#include "state/models/BadgeModel.h"
#include "state/models/UserModel.h"
#include "story/models/LoveLeaderboardModel.h"
#include "ui/game/common/CharacterPicture.h"
#include "ui/game/leaderboard/LoveLeaderboardView.h"
#include "ui/menu/people/AvatarEditing.h"

namespace game {

REGISTER_COMPONENT(CharacterBioTabButton)
REGISTER_COMPONENT(CharacterDetailText)
REGISTER_COMPONENT(CharacterBioCardView)

static CharacterBioTraitType TraitsOn(CharacterBioTabs tab) {
    return static_cast<CharacterBioTraitType>(static_cast<int>(tab) - static_cast<int>(CharacterBioTabs::Values));
}

// ---- CharacterBioTabButton

void CharacterBioTabButton::ToggleContent(bool isOpen) {
    tabContent->SetActive(isOpen);
    nameObject->SetActive(isOpen);
    size->PreferredSize = isOpen ? activeSize : inactiveSize;
    // Scrolls to the top, since the page may have been scrolled for another character.
    if (auto* const page = tabContent->Get<ScrollView>()) page->SetNormalizedPosition({0, 1});
}

// ---- CharacterDetailText

std::string CharacterDetailText::Of(const Character& character, CharacterDetail detail) {
    const auto say = [](const std::string& key) { return key.empty() ? UNKNOWN : ToLocalized(key); };
    switch (detail) {
        case CharacterDetail::Name:
            return CharacterUtils::GetLocalizedName(character);
        case CharacterDetail::Pronouns:
            if (character.SubjectPronoun.empty()) return UNKNOWN;
            // Those that players choose from have a text for both words.
            if (const auto pronoun = FindPronoun(character.SubjectPronoun);
                pronoun && pronoun == FindPronoun(character.ObjectPronoun)) {
                return GetLocalizedPronoun(*pronoun);
            }
            return say(character.SubjectPronoun) + "/" + say(character.ObjectPronoun);
        case CharacterDetail::Description:
            return say(character.DescriptionLocKey);
        case CharacterDetail::Partner:
            return character.Partner.empty() || !CharacterUtils::IsKnownByPlayer(character.Partner)
                       ? UNKNOWN
                       : CharacterUtils::GetLocalizedName(
                             *Locator::Get<IDataManager>()->GetByTRN<Character>(character.Partner));
        case CharacterDetail::Ultimatum:
            return say(character.UltimatumLocKey);
        case CharacterDetail::Job:
            return say(character.OccupationLocKey);
        case CharacterDetail::Residence:
            return say(character.CurrentResidenceLocKey);
        case CharacterDetail::Born:
            return say(character.CountryLocKey);
        case CharacterDetail::Age:
            return character.Age.empty() ? UNKNOWN : character.Age;
        case CharacterDetail::Sexuality:
            return say(character.SexualityLocKey);
    }
    return UNKNOWN;
}

// ---- CharacterBioCardView

void CharacterBioCardView::OnCreate() {
    std::vector<std::string> trns;
    for (const auto& character : CharacterUtils::GetCharactersWithBio()) {
        if (!CharacterUtils::IsPlayer(character->TRN)) trns.push_back(character->TRN);
    }
    orderedCharacterLovePoints_ = LoveLeaderboardUtils::GetOrderedCharacterLovePoints(trns);
    Model<LoveLeaderboardModel>().OrderedCharacterLovePoints = orderedCharacterLovePoints_;

    traits_.resize(characterBioTabButtons.size());
    for (const auto& button : characterBioTabButtons)
        connections_ += button->tabButton->Clicked.Subscribe([this, tab = button->tab] { ShowTab(tab); });
    connections_ += avatarEditorButton->Clicked.Subscribe([this] {
        avatarEditorButton->Interactable = false;
        EditAvatarFromMenu(character_.TRN).Forget();
    });
    connections_ += Model<CharacterBioModel>().CurrentCharacterTrn.SubscribeAndInvoke(
        [this](const std::string& trn) { Show(trn); });
}

void CharacterBioCardView::Show(const std::string& characterTRN) {
    isPlayer_ = CharacterUtils::IsPlayer(characterTRN);
    const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(characterTRN);
    const auto entity = CharacterUtils::GetEntityOfCharacter(characterTRN);
    if (!character || !entity)
        return Debug::LogError("Failed to refresh bio. Entity for " + characterTRN + " is null.", "Menu");
    character_ = isPlayer_ ? *Model<UserModel>().PlayerCharacter : *character;

    for (CharacterDetailText* const text : Object().GetAllInChildren<CharacterDetailText>(true)) {
        const std::string detail = CharacterDetailText::Of(character_, text->detail);
        text->Object().Need<Label>().Text = detail;
        // Some languages name nobody's pronouns; their text is empty.
        if (text->detail == CharacterDetail::Pronouns) text->Object().SetActive(!detail.empty());
        if (text->row) text->row->SetActive(detail != CharacterDetailText::UNKNOWN);
    }
    for (const auto& sign : faceless) sign->SetActive(!character_.HasAvatar());
    if (occupation) occupation->SetActive(!isPlayer_);
    avatarEditorButton->Object().SetActive(isPlayer_);
    loveLeaderboardItem->Object().SetActive(false);
    ShowTabButtons(*entity);
    ShowTab(isPlayer_ ? CharacterBioTabs::Bio : CharacterBioTabs::Secrets);

    pictures_.Cancel();
    pictures_ = CancellationSource::Linked(Lifetime());
    ShowPicture(characterProfileImage, frontSideScreenshotType, pictures_.Token()).Forget();
    ShowPicture(characterIconImage, backSideScreenshotType, pictures_.Token()).Forget();
    if (!isPlayer_) ShowLove(pictures_.Token()).Forget();
}

bool CharacterBioCardView::HasTab(const CharacterBioTabButton& button) const {
    switch (button.tab) {
        case CharacterBioTabs::Bio:
            return true;
        case CharacterBioTabs::Values:
            return !isPlayer_ || showValuesInPlayer;
        case CharacterBioTabs::Interests:
            return !isPlayer_ || showInterestsInPlayer;
        case CharacterBioTabs::Secrets:
            return !isPlayer_ || showSecretsInPlayer;
    }
    return false;
}

void CharacterBioCardView::ShowTabButtons(const Entity& entity) {
    struct Trait {
        /** None for one that is still to be found. */
        std::shared_ptr<const FlagDefinition> Known;
        FlagCharacterBioMetadata Metadata;
    };
    std::map<CharacterBioTraitType, std::vector<Trait>> traits;
    for (const auto& [trn, flag] : entity.Flags) {
        const auto metadata =
            flag->Definition ? CharacterBioFlagExtensions::GetBioMetadata(*flag->Definition) : std::nullopt;
        if (metadata && (flag->CurrentValue || !isPlayer_)) {
            traits[metadata->CharacterBioTraitType].push_back(
                {flag->CurrentValue ? flag->Definition : nullptr, *metadata});
        }
    }
    for (const auto& [type, list] : traits) {
        if (type < CharacterBioTraitType::Value || type > CharacterBioTraitType::Secret) {
            Debug::LogWarning(Format("Flag type {0} not supported for bio card, skipping.", static_cast<int>(type)),
                              "Menu");
        }
    }
    for (size_t i = 0; i < characterBioTabButtons.size(); ++i) {
        CharacterBioTabButton& button = *characterBioTabButtons[i];
        button.Object().SetActive(HasTab(button));
        button.badgeObject->SetActive(Model<BadgeModel>().IsBadgeReady(BadgeOf(button.tab)));
        if (!button.traitsContainer || !HasTab(button)) continue;
        auto& list = traits[TraitsOn(button.tab)];
        std::stable_partition(list.begin(), list.end(), [](const Trait& trait) { return trait.Known != nullptr; });
        if (isPlayer_) list.resize(std::max(list.size(), static_cast<size_t>(playerValuesAmount)));
        traits_[i].Show(*button.traitsContainer, characterBioTraitItemTemplate, list,
                        [](CharacterBioTraitItem& item, const Trait& trait) {
                            trait.Known ? item.Setup(*trait.Known, trait.Metadata) : item.SetupEmpty();
                        });
    }
}

void CharacterBioCardView::ShowTab(CharacterBioTabs tab) {
    openTab_ = tab;
    for (const auto& button : characterBioTabButtons) button->ToggleContent(button->tab == tab);
    SeeOpenTab();
}

void CharacterBioCardView::SeeOpenTab() {
    for (const auto& button : characterBioTabButtons) {
        if (button->tab != openTab_ || !button->Object().IsActive()) continue;
        button->badgeObject->SetActive(false);
        auto& badges = Model<BadgeModel>();
        if (!badges.IsBadgeReady(BadgeOf(openTab_))) continue;
        badges.SetBadge(BadgeOf(openTab_), false);
        Locator::Get<IModelFileHandler<BadgeModel>>()->SaveModel().Forget();
    }
}

std::string CharacterBioCardView::BadgeOf(CharacterBioTabs tab) const {
    return tab == CharacterBioTabs::Bio ? "" : CharacterBioFlagExtensions::BadgeOf(TraitsOn(tab), character_.EntityTRN);
}

Task<> CharacterBioCardView::ShowPicture(Ref<Image> image, CameraType cameraType, CancellationToken token) {
    image->SetEnabled(false);
    const auto loading = LoadCharacterPicture(character_.TRN, cameraType, token);
    image->Sprite = co_await Until(loading, token);
    image->SetEnabled(static_cast<bool>(*image->Sprite));
}

Task<> CharacterBioCardView::ShowLove(CancellationToken token) {
    const auto values = std::find_if(orderedCharacterLovePoints_.begin(), orderedCharacterLovePoints_.end(),
                                     [this](const auto& row) { return row.CharacterTRN == character_.TRN; });
    if (values == orderedCharacterLovePoints_.end()) co_return;
    const auto* const tier = RelationshipTypeExtension::GetRelationshipTierByPoints(
        values->LoveType, static_cast<int>(values->NewLovePoints));
    LoveLeaderboardItem& row = *loveLeaderboardItem;
    co_await Until(row.relationshipAvatar->Show(character_.TRN, tier ? tier->EmojiIconTRN : "", token), token);
    for (const LeaderboardRankedItem& place : RankByLovePoints(orderedCharacterLovePoints_).Items()) {
        if (place.CharacterTRN == character_.TRN) row.SetPositionNumber(place.Rank);
    }
    row.loveBar->SetValue(LoveBar::PartOf(
        values->NewLovePoints, RelationshipTypeExtension::GetRelationshipTypeLowestValue(values->LoveType),
        RelationshipTypeExtension::GetRelationshipTypeHighestValue(values->LoveType)));
    if (tier) {
        row.loveBar->SetColors(*tier);
        row.SetItemBackgroundColor(tier->RelationshipBackgroundColor);
        row.relationshipDetails->Text = ToLocalized(tier->NameLocKey);
    }
    row.ToggleRelationshipDetails();
    row.TogglePartnerHighlight(Model<UserModel>().PartnerCharacter->TRN == character_.TRN);
    row.Object().SetActive(true);
}

}  // namespace game
