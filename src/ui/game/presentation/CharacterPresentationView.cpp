/*
 * Fills the cards that introduce one or two characters and plays the timed sequences that show
 * them. A name goes through PlayName, which fades a centre band and then a lower one; the facts go
 * through PlayData, which slides cards in, waits for a tap and slides them out again. The tap
 * reaches PlayData through continuePresentation_, which the button's subscription sets and the
 * waiting loop polls each frame. The tasks check their token after waits and return quietly on
 * cancellation, leaving on the screen what was there.
 */
#include "ui/game/presentation/CharacterPresentationView.h"

#include "avatar/model/FindRecord.h"
#include "content/records/DialogueSettings.h"
#include "engine/core/Time.h"
#include "framework/IsBlank.h"
#include "framework/localization/ToLocalized.h"
#include "stage/characters/CharacterUtils.h"
#include "ui/game/presentation/CharacterPresentationPresenter.h"

namespace game {

REGISTER_COMPONENT(CharacterDataCard)
REGISTER_COMPONENT(CharacterPresentationView)

static constexpr auto CONTINUE_TWEEN = "CharacterPresentationContinueText";

// ---- CharacterDataCard

void CharacterDataCard::Show(const Character& character) {
    // An empty text hides its label, and a label that isn't assigned is skipped.
    const auto show = [](const Ref<Label>& label, const std::string& text) {
        if (!label) return;
        label->Text = text;
        label->Object().SetActive(!text.empty());
    };
    show(nameText, CharacterUtils::GetLocalizedName(character));
    // Somebody in the story, or just a name.
    const auto partner = FindRecord<Character>(character.Partner);
    const std::string name = partner ? CharacterUtils::GetLocalizedName(*partner) : character.Partner;
    // An empty name stays empty instead of getting the caption, so the label is hidden rather than
    // left with "Partner: " and nothing behind it.
    show(partnerText, name.empty() ? name : ToLocalized("Partner") + ": " + name);
    show(ageText, character.Age);
    show(occupationText, IsBlank(character.OccupationLocKey) ? "" : ToLocalized(character.OccupationLocKey));
    if (agePanel) agePanel->SetActive(!character.Age.empty());
}

// ---- CharacterPresentationView

void CharacterPresentationView::OnCreate() {
    presenter_ = std::make_shared<CharacterPresentationPresenter>();
    presenter_->Init(*this);
    try {
        const auto settings = Locator::Get<IDataManager>()->GetFirstOrDefault<DialogueSettings>();
        if (settings) {
            // The setting is in milliseconds: 200 becomes 0.2 seconds. Without settings, or when
            // reading them throws, the field keeps its default.
            continueClickBlockDuration_ = settings->PresentationContinueTapBlockTimeMilliseconds / 1000.0f;
        }
    } catch (const std::exception& e) {
        Debug::LogWarning("There are no dialogue settings; cards can be tapped away after the default time",
                          "GameScreen");
    }
    // The button goes away with the tap, so one showing of it gives one tap; PlayData turns it on
    // again for the next cards.
    continuing_ = continueButton->Clicked.Subscribe([this] {
        continueButton->Object().SetActive(false);
        continuePresentation_ = true;
    });
}

void CharacterPresentationView::OnDestroy() { presenter_->Shutdown(); }

Task<> CharacterPresentationView::TriggerCharacterPresentation(std::shared_ptr<Character> character,
                                                               CancellationToken token, Ref<Sprite>) {
    co_await PlayName(CharacterUtils::GetLocalizedName(*character), token);
}

Task<> CharacterPresentationView::TriggerCouplePresentation(std::shared_ptr<Character> character,
                                                            std::shared_ptr<Character> couple,
                                                            CancellationToken token) {
    const std::string names =
        CharacterUtils::GetLocalizedName(*character) + " & " + CharacterUtils::GetLocalizedName(*couple);
    co_await PlayName(names, token);
}

// With the default durations this takes 1 s for the centre band and 0.5 + 2 + 0.5 s for the lower
// one, 4 s together. Without a lower band it ends after the first second.
Task<> CharacterPresentationView::PlayName(std::string name, CancellationToken token) {
    characterPresentationCenterName->Text = name;
    if (characterPresentationLowerName) characterPresentationLowerName->Text = name;
    const auto center = characterPresentationCenterGroup, lower = characterPresentationLowerGroup;
    center->Alpha = 1;
    center->Object().SetActive(true);
    // The fade isn't awaited itself; the delay after it has the same length and stands for its
    // end.
    TweenTo(center->Object(), "Alpha", {0}, characterMiddleNameFadeDuration, {.Ease = Ease::InQuad});
    co_await WaitDelay(characterMiddleNameFadeDuration, token);
    if (token.IsCancelled() || !center) co_return;
    if (!lower) co_return center->Object().SetActive(false);
    // Made transparent before it is activated, or the band would show at its old alpha before the
    // fade begins.
    lower->Alpha = 0;
    lower->Object().SetActive(true);
    co_await TweenTo(lower->Object(), "Alpha", {1}, characterLowerNameSpeed).End(token);
    if (token.IsCancelled()) co_return;
    co_await WaitDelay(characterLowerNameDuration, token);
    if (token.IsCancelled() || !lower) co_return;
    co_await TweenTo(lower->Object(), "Alpha", {0}, characterLowerNameSpeed).End(token);
    if (token.IsCancelled() || !lower) co_return;
    center->Object().SetActive(false);
    lower->Object().SetActive(false);
}

Task<> CharacterPresentationView::TriggerCharacterData(std::shared_ptr<Character> character, bool isAutoTapEnabled,
                                                       CancellationToken token) {
    characterData->Show(*character);
    co_await PlayData({characterData}, isAutoTapEnabled, token);
}

Task<> CharacterPresentationView::TriggerCoupleData(std::shared_ptr<Character> character,
                                                    std::shared_ptr<Character> couple, bool isAutoTapEnabled,
                                                    CancellationToken token) {
    firstData->Show(*character);
    coupleData->Show(*couple);
    if (coupleMark) coupleMark->SetActive(true);
    co_await PlayData({firstData, coupleData}, isAutoTapEnabled, token);
}

Task<> CharacterPresentationView::PlayData(std::vector<Ref<CharacterDataCard>> shown, bool isAutoTapEnabled,
                                           CancellationToken token) {
    // Cleared before the button can be clicked; a tap left over from the former cards would
    // otherwise end the loop below at once.
    continuePresentation_ = false;
    continueText->SetActive(false);
    Tweens::Rewind(CONTINUE_TWEEN);

    const auto slide = [this](const Ref<CharacterDataCard>& card, float from, float to, const EaseCurve& ease) {
        const Ref<Element> place = Element::On(card->Object());
        const auto move = [place](float x) { place->Position = {x, place->Position->Y}; };
        // Puts the card at its start right away, without waiting for the tween's first step, so
        // that it isn't seen where it stood last.
        move(from);
        TweenValue(from, to, characterDataSpeed, move, {.Ease = ease, .Target = place});
    };
    for (const auto& card : shown) {
        card->Object().SetActive(true);
        slide(card, card->outside, 0, StatusAnimationCurveIn);
    }
    co_await WaitDelay(characterDataSpeed, token);
    if (token.IsCancelled()) co_return;
    co_await WaitDelay(continueClickBlockDuration_, token);
    if (token.IsCancelled() || !continueButton) co_return;
    // The button comes up after the slide and the block time, 0.5 + 0.2 s by default, so an
    // earlier tap finds no button.
    continueButton->Object().SetActive(true);
    continueButton->Select();
    // Takes the same way as a tap, through the subscription in OnCreate, so the loop below has
    // nothing to wait for and the hint stays hidden.
    if (isAutoTapEnabled) continueButton->Click();

    const double hint = Time::Now() + characterDataDuration;
    while (!continuePresentation_ && !token.IsCancelled()) {
        // The active check starts the hint's tween once, instead of again in each frame after the
        // time is up.
        if (Time::Now() > hint && !continueText->IsActiveSelf()) {
            continueText->SetActive(true);
            Tweens::Restart(CONTINUE_TWEEN);
        }
        co_await WaitFrame(token);
        if (!continueText) co_return;
    }
    for (const auto& card : shown) slide(card, 0, card->outside, StatusAnimationCurveOut);
    co_await WaitDelay(characterDataSpeed, token);
    if (token.IsCancelled() || !continueText) co_return;
    co_await FinishCharacterDataPresentation(token);
}

Task<> CharacterPresentationView::FinishCharacterDataPresentation(CancellationToken) {
    // Turns off all three cards, whichever were shown, so the same call ends an introduction of
    // one person or of two. The cards must all be assigned, while coupleMark may be missing.
    for (const auto& card : {characterData, firstData, coupleData}) card->Object().SetActive(false);
    continueText->SetActive(false);
    if (coupleMark) coupleMark->SetActive(false);
    co_return;
}

}  // namespace game
