#include "devtools/overlays/DebugVisualHider.h"

#include <boost/algorithm/string/erase.hpp>
#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/split.hpp>
#include <boost/algorithm/string/trim.hpp>

#include "content/ApplicationSettings.h"
#include "engine/core/Files.h"
#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "state/models/DebugModel.h"

namespace game {

REGISTER_COMPONENT(DebugVisualHider)
REGISTER_COMPONENT(DebugConsole)
REGISTER_COMPONENT(DebugConsoleInitializer)

static constexpr size_t MOST_LINES = 40, MOST_LETTERS = 300;

void DebugVisualHider::OnStart() {
    const float alpha = canvasGroup->Alpha;
    const bool blocksPointer = canvasGroup->BlocksPointer;
    following_ = Model<DebugModel>().ShowDebug.SubscribeAndInvoke([this, alpha, blocksPointer](bool isShown) {
        canvasGroup->Alpha = isShown ? alpha : 0;
        canvasGroup->BlocksPointer = isShown && blocksPointer;
        canvasGroup->Interactable = isShown;
    });
}

void DebugConsole::OnCreate() {
    countButton->Object().SetActive(false);
    panel->SetActive(false);
    connections_ += countButton->Clicked.Subscribe([this] { panel->SetActive(!panel->IsActiveSelf()); });
    connections_ += OnLogMessage([news = news_](const LogMessage& message) {
        if (message.Kind == LogKind::Info || message.Kind == LogKind::Warning) return;
        std::string line = message.Text.substr(0, MOST_LETTERS);
        // Logs that know markup have the head of a line in bold.
        for (const char* const mark : {"<b>", "</b>"}) boost::erase_first(line, mark);
        const std::lock_guard lock(news->Mutex);
        news->Lines.push_back(std::move(line));
    });
    // What the bake has found in the season, at once and on top.
    const auto mistakes = ReadFile(GetDirectories().Streaming / ".bake/mistakes");
    if (!mistakes || mistakes->empty()) return;
    boost::split(news_->Lines, boost::trim_copy(*mistakes), boost::is_any_of("\n"));
    std::reverse(news_->Lines.begin(), news_->Lines.end());
    panel->SetActive(true);
}

void DebugConsole::OnUpdate() {
    std::vector<std::string> news;
    {
        const std::lock_guard lock(news_->Mutex);
        news.swap(news_->Lines);
    }
    if (news.empty()) return;
    count_ += news.size();
    for (auto& line : news) lines_.push_front(std::move(line));
    lines_.resize(std::min(lines_.size(), MOST_LINES));
    countButton->Object().SetActive(true);
    countText->Text = std::to_string(count_);
    linesText->Text = boost::join(lines_, "\n\n");
}

void DebugConsoleInitializer::Init() {
    LogLifeCycle(*this, "Init");
    if (!Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled) return;
    const SceneObject* const console = Instantiate(consoleTemplate, &Object());
    Debug::Log("Console instantiated: " + console->Name, DebugChannels::APP_LIFE_CYCLE);
}

}  // namespace game
