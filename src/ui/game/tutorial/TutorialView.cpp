/*
 * Leads the player through the tutorial's pages on a single card that is filled anew for each
 * page. OnCreate copies the pages from the model and starts Run, which for each page loads the
 * card, waits a while and then needs a tap, or goes on alone with auto tap. After the last page
 * Run empties the model and closes the screen. The dots and the loop share pages_ and current_.
 */
#include "ui/game/tutorial/TutorialView.h"

#include "content/assets/ContentPicture.h"
#include "content/data/DataManager.h"
#include "content/data/FeatureToggles.h"
#include "content/records/DialogueSettings.h"
#include "engine/core/Until.h"
#include "engine/motion/Tween.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenManager.h"
#include "framework/ui/navigation/NavigationService.h"
#include "platform/IProfileManager.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

REGISTER_COMPONENT(TutorialCard)
REGISTER_COMPONENT(TutorialProgressDot)
REGISTER_COMPONENT(TutorialView)

Task<> TutorialCard::Setup(TutorialData page, CancellationToken token) {
    titleText->Text = page.Title;
    messageText->Text = page.Message;
    std::string picture = page.ImageTRN;
    // A TRN given directly comes first; otherwise the key is looked up as a text, so the picture
    // can differ by language.
    if (picture.empty() && !page.ImageKey.empty()) picture = ToLocalized(page.ImageKey);
    if (picture.empty()) Debug::LogError("Could not find the texture TRN for the tutorial image", "Tutorials");
    // Hides the previous page's picture, which would otherwise stand beside the new text while
    // loading.
    image->SetEnabled(false);
    if (waiting) waiting->SetActive(true);
    if (!picture.empty()) co_await Until(pictures_.Borrow({picture}), token);
    co_await Until(ShowPicture(image, picture), token);
    if (waiting) waiting->SetActive(false);
}

void TutorialView::OnCreate() {
    auto& list = Model<TutorialModel>().TutorialDataList;
    pages_ = list.ToList();
    // Pages added while the screen is open join the end. Other events are ignored, so emptying the
    // model does not take away the pages being shown.
    connections_ += list.Subscribe([this](CollectionEvent event, const TutorialData& page) {
        if (event != CollectionEvent::ElementAdded) return;
        pages_.push_back(page);
        ShowDots(current_);
    });
    const auto profile = Locator::Get<IProfileManager>();
    // Remembered so that OnDestroy brings the button back only if it was hidden here.
    hidesProfileButton_ = profile->IsProfileButtonVisible();
    if (hidesProfileButton_) profile->HideProfileButton();
    if (presenterImage) ShowPresenter(Lifetime()).Forget();
    Run(Lifetime()).Forget();
}

void TutorialView::OnDestroy() {
    connections_.Clear();
    Model<TutorialModel>().Reset();
    if (hidesProfileButton_) Locator::Get<IProfileManager>()->ShowProfileButton();
}

Task<> TutorialView::ShowPresenter(CancellationToken token) {
    presenterImage->SetEnabled(false);
    const auto loading = LoadEmotePicture(presenterTRN, "happy", token);
    presenterImage->Sprite = co_await Until(loading, token);
    presenterImage->SetEnabled(static_cast<bool>(*presenterImage->Sprite));
}

Task<> TutorialView::Run(CancellationToken token) {
    const auto settings = Locator::Get<IDataManager>()->GetFirstOrDefault<DialogueSettings>();
    const int milliseconds = settings ? settings->TutorialTapDelayMilliseconds : 0;
    // 1500 milliseconds become 1.5 seconds; missing settings, zero or a negative value give one
    // second.
    const double delay = milliseconds > 0 ? milliseconds / 1000.0 : 1;
    const bool tapsItself =
        Locator::Get<IFeatureTogglesService>()->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_AUTO_TAP);

    // A screen without pages closes at once, but cannot do so while it is being opened.
    if (pages_.empty()) co_await Until(WaitDelay(0), token);
    // The size is read again on each turn, so pages added meanwhile are reached too.
    for (; current_ < static_cast<int>(pages_.size()); ++current_) {
        tapHint->SetActive(false);
        ShowDots(current_);
        // The first page comes with the screen's own fade, so only later ones play the motion.
        if (current_ > 0) Tweens::Restart("TutorialPage", &tutorialCard->Object());
        co_await Until(tutorialCard->Setup(pages_[current_], token), token);
        co_await Until(WaitDelay(delay, token), token);
        if (tapsItself) continue;
        tapHint->SetActive(true);
        // Waiting for the tap starts only here, after picture and delay, so that a hasty tap does
        // not skip a page.
        co_await Until(tapButton->Clicked, token);
    }
    // An empty model tells others that the tutorial is over, though it can still be seen for a moment.
    Model<TutorialModel>().Reset();
    co_await Locator::Get<IScreenManager>()->CloseScreen(ScreenId::TUTORIAL);
}

void TutorialView::ShowDots(int current) {
    tutorialProgressDotGroup->SetActive(pages_.size() > 1);
    if (pages_.size() < 2) return;
    dots_.Show(*tutorialProgressDotGroup, tutorialProgressDotTemplate, pages_,
               [current](TutorialProgressDot& dot, const TutorialData&, int page) { dot.Select(page == current); });
}

Task<> TutorialView::Show(CancellationToken token) {
    co_await Until(fader->FadeIn(token), Lifetime());
    tapButton->Select();
}

Task<> TutorialView::Close(CancellationToken token) {
    co_await fader->FadeOut(token);
    const auto service = Locator::Get<NavigationService<>>();
    // Hands the selection back to the list of tutorials, if that is registered.
    if (const auto list = service->GetNavItem(SelectableIds::TutorialsTabList)) list->Select();
}

}  // namespace game
