#pragma once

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

namespace detail {

/** Those who listen to an event, whatever it tells. */
struct Slots {
    std::vector<std::weak_ptr<void>> List;
    int Running = 0;

    void Add(const std::shared_ptr<void>& handler);
    bool IsEmpty() const;
};

/** One call of an event. */
class EventRun {
  public:
    explicit EventRun(std::shared_ptr<Slots> slots);
    ~EventRun() { --slots_->Running; }
    EventRun(const EventRun&) = delete;
    /** None after the last one. */
    std::shared_ptr<void> NextHandler();

  private:
    const std::shared_ptr<Slots> slots_;
    const size_t count_;
    size_t next_ = 0;
};

}  // namespace detail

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
        if (!slots_) slots_ = std::make_shared<detail::Slots>();
        auto slot = std::make_shared<Handler>(std::move(handler));
        slots_->Add(slot);
        return Connection(std::move(slot));
    }

    void Notify(const Args&... args) const {
        if (!slots_) return;
        detail::EventRun run(slots_);
        while (const auto handler = run.NextHandler()) (*static_cast<const Handler*>(handler.get()))(args...);
    }

    bool HasSubscribers() const { return slots_ && !slots_->IsEmpty(); }

  private:
    std::shared_ptr<detail::Slots> slots_;
};

}  // namespace engine
