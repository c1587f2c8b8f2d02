#pragma once

#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/**
 * A sound of the interface, by the TRN of its AudioConfig; without one, that of any button. Templates bind Play;
 * nothing waits for it.
 */
class ScreenSound : public Component {
  public:
    std::string audio;
    bool playOnEnable = false;

    void Play();
    void OnEnable() override {
        if (playOnEnable) Play();
    }

    /** For code; a missing sound is logged and not heard. */
    static void Play(const std::string& audioTRN);
};
BOOST_DESCRIBE_STRUCT(ScreenSound, (Component), (audio, playOnEnable, (void())Play))

}  // namespace game
