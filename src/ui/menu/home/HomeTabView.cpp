#include "ui/menu/home/HomeTabView.h"

#include "content/assets/ContentPicture.h"
#include "ui/menu/main/TabRow.h"

namespace game {

REGISTER_COMPONENT(HomeTabViewNavigationHandler)
REGISTER_COMPONENT(HomeTabView)

void HomeTabViewNavigationHandler::SetupNavigation(const Ref<Button>& mainButton) {
    const auto item = std::make_shared<SelectableNavItem>(mainButton);
    Locator::Get<NavigationService<>>()->RegisterNavItem(SelectableIds::HomeTabMainButton, item);
    LinkToTabs(*item);
}

void HomeTabView::OnCreate() {
    presenter_->Init(*this);
    connections_ += characterCastPanel->OnSelectCharacter.Subscribe(
        [this](const Character& character) { OnSelectCharacterCast.Notify(character); });
    for (const auto& button : {playButton, continueButton}) {
        connections_ += button->Clicked.Subscribe([this] {
            playButtonAnimation_ = true;
            OnSelectContinue.Notify();
        });
    }
}

void HomeTabView::OnDestroy() {
    connections_.Clear();
    presenter_->Shutdown();
}

Task<> HomeTabView::Close(CancellationToken token) {
    for (const auto& tweener : {startButtonTweener, continueButtonTweener}) {
        if (playButtonAnimation_ && tweener && tweener->Object().IsActive())
            co_await tweener->FadeOutButtonAnimation(token);
    }
    if (!token.IsCancelled()) co_await fader->FadeOut(token);
}

void HomeTabView::SetCharactersCast(const std::vector<Character>& characters, CancellationToken token) {
    characterCastPanel->Setup(characters, token);
}

void HomeTabView::ToggleChapterText(bool isActive) {
    if (chapterPanel) chapterPanel->SetActive(isActive);
    for (const auto& text : {chapterIndexText, chapterTitleText, chapterDescriptionText})
        text->Object().SetActive(isActive);
}

void HomeTabView::SetChapterText(const std::string& index, const std::string& title, const std::string& description) {
    chapterIndexText->Text = index;
    chapterTitleText->Text = title;
    chapterDescriptionText->Text = description;
}

void HomeTabView::SetChapterImage(const std::string& trn) { ShowPicture(chapterImage, trn).Forget(); }

void HomeTabView::RefreshStartAndContinueButtons(bool canContinue, bool comingSoon, bool isFinished) {
    playButtonText->Show(isFinished ? "RideAgain" : "StartStory");
    playButton->Object().SetActive(!comingSoon && !canContinue);
    continueButton->Object().SetActive(!comingSoon && canContinue);
    disabledButton->SetActive(comingSoon);
    if (auto* const handler = Object().Get<HomeTabViewNavigationHandler>())
        handler->SetupNavigation(canContinue ? continueButton : playButton);
}

}  // namespace game
