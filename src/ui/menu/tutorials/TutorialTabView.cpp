#include "ui/menu/tutorials/TutorialTabView.h"

#include "content/assets/ContentPicture.h"
#include "content/data/ContentModule.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "ui/game/tutorial/TutorialView.h"
#include "ui/menu/settings/SettingsTabView.h"

namespace game {

REGISTER_COMPONENT(TutorialOptionButton)
REGISTER_COMPONENT(TutorialTabView)

static TutorialData InPlayersLanguage(const TutorialPageDefinition& page) {
    return {ToLocalized(page.TitleLocKey), ToLocalized(page.MessageLocKey), page.ImageTRN, page.ImageKey};
}

void TutorialOptionButton::Setup(const TutorialDefinition& definition, int index) {
    titleText->Text = ToLocalized(definition.NameLocKey);
    background->Color = index % 2 == 0 ? darkColor : lightColor;
    const std::string trn = definition.Pages.empty() ? "" : definition.Pages.front().ImageTRN;
    if (!trn.empty()) loan_.Borrow({trn}).Forget();
    ShowPicture(picture, trn).Forget();
}

void TutorialTabView::OnCreate() {
    connections_ += tutorialBackButton->Clicked.Subscribe([] { Leave(); });
    emptyText->SetActive(false);
    Load(Lifetime()).Forget();
}

void TutorialTabView::OnDestroy() {
    connections_.Clear();
    const auto service = Locator::Get<NavigationService<>>();
    service->UnregisterNavItem(SelectableIds::TutorialsTabList);
    if (const auto settings = service->GetNavItem(SelectableIds::SettingsTab)) settings->Select();
}

void TutorialTabView::Leave() {
    const auto screens = Locator::Get<IScreenManager>();
    if (!screens->IsScreenOpened(ScreenId::TUTORIAL)) screens->Leave(ScreenId::TUTORIAL_TAB);
}

Task<> TutorialTabView::Load(CancellationToken token) {
    const auto loading = LoadDataFile<std::vector<TutorialDefinition>, "HomeScreenTutorialFilePath">(token);
    co_await loading.End();
    if (token.IsCancelled()) co_return;
    try {
        tutorialDefinitions_ = *loading.Result();
    } catch (const std::exception& error) {
        Debug::LogWarning(Format("Could not load home screen tutorials model:\n{0}", error.what()), "Tutorials");
        co_return Leave();
    }
    Populate();
}

void TutorialTabView::Populate() {
    selecting_.Clear();
    std::vector<TutorialData> pages;
    std::vector<Ref<Selectable>> controls;
    if (showsPages) {
        buttonInstances_.Clear();
        for (const auto& definition : tutorialDefinitions_) {
            for (const auto& page : definition.Pages) pages.push_back(InPlayersLanguage(page));
        }
        cards_.Show(*tutorialOptionsContainer, tutorialCardTemplate, pages,
                    [&](TutorialCard& card, const TutorialData& page) {
                        card.Setup(page, card.Lifetime()).Forget();
                        controls.push_back(card.selectable);
                    });
    } else {
        cards_.Clear();
        buttonInstances_.Show(*tutorialOptionsContainer, tutorialOptionButtonTemplate, tutorialDefinitions_,
                              [&](TutorialOptionButton& option, const TutorialDefinition& definition, int index) {
                                  option.Setup(definition, index);
                                  selecting_ +=
                                      option.button->Clicked.Subscribe([this, definition] { Open(definition); });
                                  controls.push_back(option.button);
                              });
    }
    emptyText->SetActive(controls.empty());
    LinkControls(controls);
}

void TutorialTabView::Open(const TutorialDefinition& definition) {
    if (definition.Pages.empty()) return;
    for (const auto& page : definition.Pages) Model<TutorialModel>().TutorialDataList.Add(InPlayersLanguage(page));
    const auto screens = Locator::Get<IScreenManager>();
    if (!screens->IsScreenOpened(ScreenId::TUTORIAL)) screens->ShowScreen(ScreenId::TUTORIAL).Forget();
}

void TutorialTabView::LinkControls(const std::vector<Ref<Selectable>>& controls) {
    if (controls.empty()) return tutorialBackButton->Select();
    std::shared_ptr<INavItem> list;
    if (showsPages) {
        list = std::make_shared<HorizontalGroupNavItem>(controls, 0);
    } else {
        list = std::make_shared<VerticalGroupNavItem>(controls, 0);
    }
    list->SetNavigation({}, {}, tutorialBackButton, {}, false);
    SelectableNavItem(tutorialBackButton).SetNavigation({}, {}, {}, list->Selectable(), true);
    Locator::Get<NavigationService<>>()->RegisterNavItem(SelectableIds::TutorialsTabList, list);
    list->Select();
}

}  // namespace game
