#pragma once

#include <map>

#include "engine/ui/InputField.h"
#include "framework/console/ConsoleCommand.h"

namespace game {

/**
 * The developers' console: a line at the top of the screen. The back-quote key opens and closes it, return runs the
 * command that was typed; what is no command does nothing.
 */
class CommandsConsole : public Component {
  public:
    /** Throws when two commands have the same name. */
    void OnCreate() override;
    void OnLateUpdate() override;

  private:
    bool IsShown() const { return input_ && input_->IsRunning(); }
    void SetShown(bool shown);
    void HandleInput();

    std::map<std::string, const ConsoleCommand*> commands_;
    /** The line with its canvas, made when it is first shown. */
    Ref<SceneObject> overlay_;
    Ref<InputField> input_;
    Ref<Selectable> selectedBefore_;
};

}  // namespace game
