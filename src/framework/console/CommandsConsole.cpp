#include "framework/console/CommandsConsole.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/split.hpp>

#include "engine/input/Input.h"
#include "framework/Debug.h"

namespace game {

REGISTER_COMPONENT(CommandsConsole)

void CommandsConsole::OnCreate() {
    std::string message = "Debug Commands Console initialized. Commands:\n";
    for (const ConsoleCommand* const command : ConsoleCommand::All()) {
        const std::string name = boost::algorithm::to_lower_copy(command->CommandName);
        if (!commands_.emplace(name, command).second) {
            throw std::invalid_argument("There are two console commands of the name " + name);
        }
        message += "  - " + name + "\n";
    }
    Debug::Log(message, DebugChannels::COMMANDS);
}

void CommandsConsole::OnLateUpdate() {
    for (const InputEvent& event : std::vector(Input::Events())) {
        const bool isOurs = IsShown() || !Input::KeysAreKept();
        if (event.What != InputEvent::Kind::KeyDown || event.Repeats || !isOurs) continue;
        if (event.Key == Key::BackQuote) SetShown(!IsShown());
        if (event.Key == Key::Return && IsShown()) HandleInput();
    }
    if (!IsShown()) return;
    // The key that opened it may arrive as a letter, too.
    if (input_->Text == "`") input_->Text = "";
    input_->Select();
}

void CommandsConsole::SetShown(bool shown) {
    if (!overlay_) {
        overlay_ = Instantiate("ui/console", &Object());
        input_ = overlay_->GetInChildren<InputField>();
    }
    if (shown) {
        selectedBefore_ = Selectable::Current();
        input_->Text = "";
    }
    overlay_->SetActive(shown);
    if (!shown && selectedBefore_) selectedBefore_->Select();
}

void CommandsConsole::HandleInput() {
    ConsoleCommand::Arguments words;
    boost::algorithm::split(words, *input_->Text, [](char c) { return c == ' '; });
    SetShown(false);
    const auto command = commands_.find(boost::algorithm::to_lower_copy(words.front()));
    words.erase(words.begin());
    if (command != commands_.end()) command->second->Execute(words);
}

}  // namespace game
