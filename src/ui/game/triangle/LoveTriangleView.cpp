/*
 * Compares the love points of the partner and of another character, and plays a scene that raises
 * the one with more. OnCreate makes the view transparent and starts Run, which waits while Play
 * fills in the faces, lines and episode, fades in and moves the higher side. Unless it was
 * cancelled, Run then offers the button, and Leave, called by the button or by the auto tap
 * toggle, fades out and closes the screen. The source playing_ ties the scene both to the view's
 * lifetime and to Leave.
 */
#include "ui/game/triangle/LoveTriangleView.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

#include "content/data/DataManager.h"
#include "content/data/FeatureToggles.h"
#include "content/records/Season.h"
#include "engine/core/Until.h"
#include "engine/motion/TweenPlayer.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenManager.h"
#include "framework/ui/navigation/NavigationService.h"
#include "stage/characters/CharacterUtils.h"
#include "state/models/ProgressModel.h"
#include "state/models/UserModel.h"
#include "story/models/LoveTriangleModel.h"
#include "ui/game/dialogue/DialogueView.h"

namespace game {

REGISTER_COMPONENT(LoveTriangleSide)
REGISTER_COMPONENT(LoveTriangleView)

static std::string NameOf(const std::string& characterTRN) {
    return CharacterUtils::GetLocalizedName(*Locator::Get<IDataManager>()->GetByTRN<Character>(characterTRN));
}

/** A name to call out, in capitals as the player's language writes them. */
static std::string Exclaimed(const std::string& name) {
    // The language's enum name serves as the ICU locale, because capitals differ by language: in
    // Turkish a small i keeps its dot.
    const std::string language = EnumName(Locator::Get<ILocalizationManager>()->CurrentLanguage());
    std::string capitals;
    icu::UnicodeString::fromUTF8(name).toUpper(icu::Locale(language.c_str())).toUTF8String(capitals);
    return capitals + "!";
}

static Task<> ShowFace(RelationshipAvatar& avatar, const RelationshipAvatarItemValues& values, bool isHigher,
                       CancellationToken token) {
    // The higher side gets the icon of its love type's highest tier and the other side that of the
    // lowest; without a tier the icon's TRN is empty.
    const RelationshipTier* const tier = isHigher
                                             ? RelationshipTypeExtension::GetRelationshipHighestTier(values.LoveType)
                                             : RelationshipTypeExtension::GetRelationshipLowestTier(values.LoveType);
    return avatar.Show(values.CharacterTRN, tier ? tier->EmojiIconTRN : std::string(), std::move(token));
}

Task<> LoveTriangleSide::Setup(RelationshipAvatarItemValues values, bool isHigher, CancellationToken token) {
    const float points = values.NewLovePoints;
    const float lowest = RelationshipTypeExtension::GetRelationshipTypeLowestValue(values.LoveType);
    const float highest = RelationshipTypeExtension::GetRelationshipTypeHighestValue(values.LoveType);
    // Where the points lie within their love type, from 0 to 1; an empty range gives 0 instead of
    // a division by zero. In a range from 0 to 50, 25 points give 0.5, and with the default
    // thicknesses a line of 5 + 0.5 * 8 = 9.
    const float weight = highest > lowest ? std::clamp((points - lowest) / (highest - lowest), 0.0f, 1.0f) : 0;
    const Color color = points > 0 ? positiveColor : negativeColor;
    // Colour and pattern change at different points: -10 has the negative colour but still the
    // solid line, while -25 and below get the tiled one. Zero already counts as negative for the
    // colour.
    const bool isSolid = points > -25;
    line->SetupLine(color, isSolid ? positiveLine : negativeLine, isSolid ? ImageMode::Sliced : ImageMode::Tiled,
                    minLineThickness + weight * (maxLineThickness - minLineThickness));
    frame->Color = color;
    namePlate->Color = color;
    characterName->Text = NameOf(values.CharacterTRN);
    fire->SetActive(false);
    co_await ShowFace(*relationshipAvatar, values, isHigher, token);
}

void LoveTriangleView::OnCreate() {
    nextButton->Object().SetActive(false);
    leaving_ = nextButton->Clicked.Subscribe([this] { Leave().Forget(); });
    fader->SetAlpha(0);
    // Linked to the lifetime, so that destroying the view stops the scene as Leave does.
    playing_ = CancellationSource::Linked(Lifetime());
    Run(playing_.Token()).Forget();
}

void LoveTriangleView::OnDestroy() {
    const auto service = Locator::Get<NavigationService<>>();
    // The dialogue's button gets the selection back, if it is registered at that moment.
    if (const auto next = service->GetNavItem(SelectableIds::NextDialogueButton)) next->Select();
}

Task<> LoveTriangleView::Run(CancellationToken token) {
    const Task<> playing = Play(token);
    co_await playing.End();
    // After a cancellation the view is leaving or gone, so its controls are not touched.
    if (token.IsCancelled()) co_return;
    // Also when something was missing: the player can go on.
    fader->SetAlpha(1);
    nextButton->Object().SetActive(true);
    nextButton->Select();
    // The outcome is asked for only once the button is there, so a failure in Play cannot keep the
    // player on this screen.
    playing.Result();
    if (Locator::Get<IFeatureTogglesService>()->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_AUTO_TAP))
        Leave().Forget();
}

Task<> LoveTriangleView::Play(CancellationToken token) {
    ShowEpisode();
    const LoveTriangleModel& model = Model<LoveTriangleModel>();
    const UserModel& user = Model<UserModel>();
    const auto player = LoveLeaderboardUtils::GetCharacterLovePoints(user.PlayerCharacter->TRN);
    const auto partnerValues = LoveLeaderboardUtils::GetCharacterLovePoints(user.PartnerCharacter->TRN);
    const auto otherValues = LoveLeaderboardUtils::GetCharacterLovePoints(model.OtherCharacterTRN);
    // Strictly more is needed, so with equal points the other character counts as the higher one.
    const bool isPartnerHigher = partnerValues.NewLovePoints > otherValues.NewLovePoints;
    LoveTriangleSide& higher = isPartnerHigher ? *partner : *other;

    footerText->Text = ToLocalized("LoveTriangleFooterText");
    footerName->Text = Exclaimed(NameOf(isPartnerHigher ? partnerValues.CharacterTRN : otherValues.CharacterTRN));
    footerText->Object().SetActive(false);
    footerName->Object().SetActive(false);
    // The thumbnail and all three faces load side by side while the view is still transparent, and
    // the fade waits for them.
    co_await Until(AwaitAll({episodeThumbnail->Show(model.BackgroundTRN, token),
                             ShowFace(*playerRelationshipAvatar, player, true, token),
                             partner->Setup(partnerValues, isPartnerHigher, token),
                             other->Setup(otherValues, !isPartnerHigher, token)}),
                   token);
    higher.relationshipAvatar->ToggleSpecialFrame(true);

    Tweens::Restart("LoveTriangleStart");
    co_await Until(fader->FadeIn(token), token);
    co_await Until(WaitDelay(startDelay, token), token);

    // The target is relative to the place set in the layout: with the default distance, a Y of 100
    // goes to 140. Neither tween is awaited; they run together while distanceDelay passes, which
    // by default is as long as they are.
    const Vec2 place = Element::On(higher.Object())->Offset;
    TweenTo(higher.Object(), "Offset", {place.X, place.Y + avatarPositionAnimationDistance},
            avatarPositionAnimationTime, {.Ease = Ease::OutBack});
    TweenTo(higher.Object(), "Scale", {1.12f, 1.12f}, avatarPositionAnimationTime, {.Ease = Ease::OutBack});
    co_await Until(WaitDelay(distanceDelay, token), token);
    // The larger value is the higher side's own. 45 points light no fire and 46 do, and only then
    // is fireDelay added before the footer appears.
    if (std::max(partnerValues.NewLovePoints, otherValues.NewLovePoints) > 45) {
        higher.fire->SetActive(true);
        co_await Until(WaitDelay(fireDelay, token), token);
    }
    footerText->Object().SetActive(true);
    footerName->Object().SetActive(true);
    Tweens::Restart("LoveTriangleResult");
}

Task<> LoveTriangleView::Leave() {
    // Disconnected first, so that another click during the fade does not start a second Leave. The
    // fade uses the lifetime's token because that of playing_ has just been cancelled.
    leaving_.Disconnect();
    playing_.Cancel();
    co_await Until(fader->FadeOut(Lifetime()), Lifetime());
    co_await Locator::Get<IScreenManager>()->CloseScreen(ScreenId::LOVE_TRIANGLE);
}

void LoveTriangleView::ShowEpisode() {
    const std::string current = Model<ProgressModel>().CurrentEpisodeTRN;
    episodeDataContainer->SetActive(!current.empty());
    int number = 0;
    for (const auto& [trn, episode] : Locator::Get<IDataManager>()->GetByType<Episode>()) {
        // Counted before the comparison, so the number is the episode's position in the data,
        // starting at 1: if two others come before it, it is shown as 3.
        ++number;
        if (trn != current) continue;
        episodeName->Text = ToLocalized(episode->NameLocKey);
        episodeNumber->Text = ToLocalized("Episode") + " " + std::to_string(number);
        episodeDescription->Text = ToLocalized(episode->SynopsisLocKey);
    }
}

}  // namespace game
