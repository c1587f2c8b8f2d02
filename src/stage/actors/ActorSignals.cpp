#include "stage/actors/ActorSignals.h"

#include "framework/Debug.h"
#include "framework/TextCase.h"

namespace game {

static constexpr auto ACTOR_SYSTEM = "ActorSystem";

void ActorSignals::Init(const SceneObject& actor) {
    Debug::Log("Search for signal handlers", ACTOR_SYSTEM);
    handlers_.Clear();
    for (auto* const handler : actor.GetAllInChildren<IActorSignalHandler>(true)) {
        const std::string key = ToLower(handler->Key());
        if (handlers_.Contains(key)) {
            Debug::LogError("The signal key '" + key + "' is already registered", ACTOR_SYSTEM);
        } else {
            handlers_.Set(key, handler);
        }
    }
}

Task<> ActorSignals::Process(const std::string& key, const std::string& data,
                             CancellationToken cancellationToken) const {
    Debug::Log("Process signal " + key + "/" + data + "'", ACTOR_SYSTEM);
    const auto* const handler = handlers_.Find(ToLower(key));
    if (handler && *handler) return (*handler)->ProcessSignal(data, cancellationToken);
    Debug::LogError("Could not find any signal handler with the id '" + key + "'", ACTOR_SYSTEM);
    return {};
}

OrderedMap<std::string, std::string> ActorSignals::GetStates() const {
    OrderedMap<std::string, std::string> states;
    for (const auto& [key, handler] : handlers_) {
        if (handler) states.Set(key, handler->GetSignalState());
    }
    return states;
}

Task<> ActorSignals::Replay(const OrderedMap<std::string, std::string>& states,
                            CancellationToken cancellationToken) const {
    std::vector<Task<>> signals;
    for (const auto& [key, state] : states) signals.push_back(Process(key, state, cancellationToken));
    return AwaitAll(std::move(signals));
}

}  // namespace game
