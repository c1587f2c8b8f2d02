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
 * Calls its subscribers in the order in which they came. Handlers may subscribe, unsubscribe, notify again and destroy
 * the event: who was unsubscribed meanwhile is not called any more, who came meanwhile is called from the next time on.
 * What a handler throws ends the call and reaches the caller.
 */
template <class... Args>
class Event {
  public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    /** Subscribers stay with their event. */
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    [[nodiscard]] Connection Subscribe(Handler handler) {
        if (!slots_) slots_ = std::make_shared<Slots>();
        if (slots_->Running == 0) std::erase_if(slots_->List, [](const auto& slot) { return slot.expired(); });
        auto slot = std::make_shared<Handler>(std::move(handler));
        slots_->List.push_back(slot);
        return Connection(std::move(slot));
    }

    void Notify(const Args&... args) const {
        if (!slots_) return;
        const Run run(slots_);
        for (size_t i = 0, count = run.Slots->List.size(); i < count; ++i) {
            if (const auto slot = run.Slots->List[i].lock()) (*slot)(args...);
        }
    }

    bool HasSubscribers() const {
        return slots_ &&
               std::any_of(slots_->List.begin(), slots_->List.end(), [](auto& slot) { return !slot.expired(); });
    }

  private:
    struct Slots {
        std::vector<std::weak_ptr<Handler>> List;
        int Running = 0;
    };
    struct Run {
        explicit Run(std::shared_ptr<Event::Slots> slots) : Slots(std::move(slots)) { ++Slots->Running; }
        ~Run() { --Slots->Running; }
        const std::shared_ptr<Event::Slots> Slots;
    };
    std::shared_ptr<Slots> slots_;
};

}  // namespace engine
