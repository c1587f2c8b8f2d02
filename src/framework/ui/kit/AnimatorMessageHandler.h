#pragma once

#include <map>

#include "engine/core/Event.h"
#include "engine/scene/Template.h"
#include "framework/Game.h"

namespace game {

/** Knows calls by name, in any case, for figures whose animations only say words. */
class AnimatorMessageHandler : public Component {
  public:
    /** What the scene binds. */
    OrderedMap<std::string, Calls> events;

    /** The event that a call of this name raises, for code. */
    Event<>& GetEvent(const std::string& name);
    void TriggerEvent(const std::string& name);
    void ClearEvents();

  private:
    std::map<std::string, Event<>> listeners_;
};
BOOST_DESCRIBE_STRUCT(AnimatorMessageHandler, (Component), (events))

}  // namespace game
