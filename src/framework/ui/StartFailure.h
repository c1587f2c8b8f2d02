#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/**
 * Tells the player that the game could not start, and why, and tries again. It brings its own texts: nothing else may
 * be there by then.
 */
class StartFailure : public Component {
  public:
    struct Texts {
        std::string Title, Text, Button;
    };

    Required<SceneObject> Panel;
    Required<Label> Title, Text, Reason;
    Required<Button> Retry;
    Required<Label> RetryText;
    /** By the device's language, "de" or "pt_BR"; the first one serves all others. */
    OrderedMap<std::string, Texts> Languages;

    void OnCreate() override;

  private:
    void Show(const std::string& reason);
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(StartFailure::Texts, (), (Title, Text, Button))
BOOST_DESCRIBE_STRUCT(StartFailure, (Component), (Panel, Title, Text, Reason, Retry, RetryText, Languages))

}  // namespace game
