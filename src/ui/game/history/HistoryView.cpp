#include "ui/game/history/HistoryView.h"

#include <boost/algorithm/string/trim.hpp>

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "engine/core/Loop.h"
#include "engine/core/Screen.h"
#include "engine/core/Time.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "state/models/GameStateModel.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

/** Among the tags of a line from before a change of language. */
static constexpr auto KEPT_NAME = "kept-name";

REGISTER_COMPONENT(HistoryItem)
REGISTER_COMPONENT(HistoryView)

void HistoryItem::Setup(const std::string& characterLocalizedName, std::string dialogueText) {
    boost::trim(dialogueText);
    characterName->Text = characterLocalizedName;
    text->Text = std::move(dialogueText);
}

void HistoryView::OnCreate() {
    connections_ += historyButton->Clicked.Subscribe([this] { Open().Forget(); });
    connections_ += historyButtonClose->Clicked.Subscribe([this] {
        // It lies where the other one was: a second tap would close what the first has opened.
        constexpr double doubleTap = 0.3;
        if (Time::Real() - openedAt_ > doubleTap) Close().Forget();
    });
    // On a screen of another form, lines break elsewhere.
    connections_ += Screen::Changed().Subscribe([this] {
        if (historyContent->IsActive()) StayAt(position_, Lifetime()).Forget();
    });
    connections_ += Locator::Get<RuntimeSceneService>()->IsBusy.Subscribe(
        [this](bool isBusy) { historyButton->Interactable = !isBusy; });
}

void HistoryView::OnUpdate() {
    if (historyContent->IsActive()) position_ = scrollView->NormalizedPosition();
}

void HistoryView::OnDestroy() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
}

std::string HistoryView::NameOf(const std::string& characterTRN, const OrderedMap<std::string, std::string>& tags) {
    if (const std::string* const kept = tags.Find(KEPT_NAME)) return *kept;
    const std::string* const panel = tags.Find("dialogue-ui");
    if (panel && *panel == "Hidden") return "";
    if (panel && *panel == "MeridianVoice") return ToLocalized("MeridianVoice");
    if (tags.Contains("character-incognito")) return ToLocalized("incognito-name");
    const bool isNarrator = panel && *panel == "Narrator";
    const std::string trn = isNarrator ? Locator::Get<InteractiveFictionConfig>()->NarratorTRN : characterTRN;
    const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(trn);
    return character ? CharacterUtils::GetLocalizedName(*character) : ToLocalized("incognito-name");
}

void HistoryView::KeepNames() {
    auto& state = Model<GameStateModel>();
    state.TagsHistory.resize(state.DialogueHistoryList.size());
    for (size_t i = 0; i < state.TagsHistory.size(); ++i) {
        auto& tags = state.TagsHistory[i];
        tags.Set(KEPT_NAME, NameOf(state.DialogueHistoryList[i].Key, tags));
    }
}

Task<> HistoryView::Open() {
    const CancellationToken token = cancellationTokenSource_.Renew();
    for (const auto& item : std::exchange(historyItems_, {})) {
        if (item) item->Object().Destroy();
    }
    const auto& state = Model<GameStateModel>();
    for (size_t i = 0; i < state.DialogueHistoryList.size(); ++i) {
        const auto& [speaker, text] = state.DialogueHistoryList[i];
        static const OrderedMap<std::string, std::string> none;
        const std::string name = NameOf(speaker, i < state.TagsHistory.size() ? state.TagsHistory[i] : none);
        if (name.empty()) continue;
        const Ref<HistoryItem> item = Instantiate<HistoryItem>(historyItemTemplate, historyItemContainer.Get());
        item->Setup(name, text);
        historyItems_.push_back(item);
    }
    if (!historyItems_.empty() && historyItems_.back()->lastMark) historyItems_.back()->lastMark->SetActive(true);
    selectedBefore_ = Selectable::Current();
    historyContent->SetActive(true);
    openedAt_ = Time::Real();
    historyButtonClose->Select();
    FillWindow();
    scrollView->SetNormalizedPosition({0, 0});
    co_await WaitFrame(token);
    if (!token.IsCancelled()) scrollView->SetNormalizedPosition({0, 0});
}

Task<> HistoryView::StayAt(Vec2 position, CancellationToken token) {
    co_await WaitFrames(2, token);
    if (token.IsCancelled()) co_return;
    FillWindow();
    scrollView->SetNormalizedPosition(position);
}

void HistoryView::FillWindow() {
    Element& lines = *Element::On(*historyItemContainer);
    if (auto* const item = historyItemContainer->Get<LayoutItem>())
        item->MinSize = {-1, lines.ParentElement()->Height()};
    Layout::RebuildNow(lines);
}

Task<> HistoryView::Close() {
    const CancellationToken token = cancellationTokenSource_.Renew();
    if (auto* const animator = historyContent->Get<Animator>()) {
        animator->SetTrigger("Out");
        co_await WaitDelay(0.2, token);
        if (token.IsCancelled() || !historyContent) co_return;
    }
    historyContent->SetActive(false);
    for (const auto& item : std::exchange(historyItems_, {})) {
        if (item) item->Object().Destroy();
    }
    if (selectedBefore_) selectedBefore_->Select();
}

}  // namespace game
