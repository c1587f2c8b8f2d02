#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

/** A subscription. It ends when this is destroyed or replaced; the event may be gone by then. */
class Connection {
  public:
    Connection() = default;
    explicit Connection(std::shared_ptr<void> slot) : slot_(std::move(slot)) {}
    void Disconnect() { slot_.reset(); }
    explicit operator bool() const { return slot_ != nullptr; }

  private:
    std::shared_ptr<void> slot_;
};

/** Subscriptions that end together, usually with their owner. */
class Connections {
  public:
    void operator+=(Connection connection) { all_.push_back(std::move(connection)); }
    void Clear() { all_.clear(); }

  private:
    std::vector<Connection> all_;
};

/**
 * Calls its subscribers in the order in which they came. Handlers may subscribe, unsubscribe and notify: who was
 * unsubscribed meanwhile is not called any more, who came meanwhile is called from the next time on.
 */
template <class... Args>
class Event {
  public:
    using Handler = std::function<void(Args...)>;

    [[nodiscard]] Connection Subscribe(Handler handler) {
        std::erase_if(slots_, [](const auto& slot) { return slot.expired(); });
        auto slot = std::make_shared<Handler>(std::move(handler));
        slots_.push_back(slot);
        return Connection(std::move(slot));
    }

    void Notify(const Args&... args) const {
        if (slots_.empty()) return;
        const auto snapshot = slots_;
        for (const auto& weak : snapshot) {
            if (const auto slot = weak.lock()) (*slot)(args...);
        }
    }

    bool HasSubscribers() const {
        return std::any_of(slots_.begin(), slots_.end(), [](const auto& slot) { return !slot.expired(); });
    }

  private:
    std::vector<std::weak_ptr<Handler>> slots_;
};

}  // namespace engine
