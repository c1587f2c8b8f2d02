/*
 * Runs what is bound to a name, first the scene's calls and then the listeners of code.
 */
#include "framework/ui/kit/AnimatorMessageHandler.h"

#include "framework/TextCase.h"

namespace game {

REGISTER_COMPONENT(AnimatorMessageHandler)

Event<>& AnimatorMessageHandler::GetEvent(const std::string& name) { return listeners_[ToLower(name)]; }

void AnimatorMessageHandler::TriggerEvent(const std::string& name) {
    // Copied before any call is made, since a call may itself change or clear `events`.
    std::vector<Calls> bound;
    for (const auto& [key, calls] : events) {
        if (EqualsIgnoringCase(key, name)) bound.push_back(calls);
    }
    for (const Calls& calls : bound) calls();
    GetEvent(name).Notify();
}

void AnimatorMessageHandler::ClearEvents() {
    events.Clear();
    listeners_.clear();
}

}  // namespace game
