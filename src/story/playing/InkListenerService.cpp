#include "story/playing/InkListenerService.h"

namespace game {

namespace {
constexpr auto CHANNEL = "Ink";
}

void InkListenerService::SetListeners(const OrderedMap<std::string, std::string>& listeners) {
    inkListeners_.Clear();
    for (const auto& [eventId, knot] : listeners) AddListener(eventId, knot);
}

OrderedMap<std::string, std::string> InkListenerService::GetListeners() const {
    OrderedMap<std::string, std::string> listeners;
    for (const auto& [eventId, listener] : inkListeners_) listeners.Set(eventId, listener.Knot);
    return listeners;
}

void InkListenerService::AddListener(const std::string& eventId, const std::string& knot) {
    Listener& listener = inkListeners_[eventId];
    listener.Knot = knot;
    if (!listener.Subscription) {
        listener.Subscription = actionRouter_->Subscribe(eventId, [this](const std::any& actionObject) {
            const auto* const data = std::any_cast<InkListenerData>(&actionObject);
            if (!data) return Debug::LogError("Could not cast listener data to InkListenerData", CHANNEL);
            Run(*data).Forget();
        });
    }
    Debug::Log("Subscribe ink listener '" + eventId + "'. Knot: " + knot, CHANNEL);
}

void InkListenerService::RemoveListener(const std::string& eventId) {
    if (inkListeners_.Remove(eventId)) Debug::Log("Unsubscribe ink listener '" + eventId + "'.", CHANNEL);
}

void InkListenerService::RemoveAllListeners() {
    inkListeners_.Clear();
    Debug::Log("Remove all listeners", CHANNEL);
}

Task<> InkListenerService::Run(InkListenerData data) {
    const Listener* const listener = inkListeners_.Find(data.EventId);
    if (!listener) {
        Debug::LogError("Could not find a listener registered with the event id '" + data.EventId + "'", CHANNEL);
        co_return;
    }
    const std::string knot = listener->Knot;
    const CancellationToken token = running_.Renew();
    try {
        co_await runtime_->ExecuteFlow(knot, token, true, std::move(data.Arguments));
    } catch (const std::exception& error) {
        Debug::LogException("Failed to switch flow to " + knot, CHANNEL, error);
    }
}

void InkListenerService::Shutdown() {
    running_.Cancel();
    RemoveAllListeners();
    runtime_ = nullptr;
}

}  // namespace game
