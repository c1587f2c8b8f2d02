#pragma once

#include "engine/core/Format.h"
#include "framework/services/TickManager.h"

namespace game {

/** A base value with modifiers that are added at every reading. */
template <class TValue>
class ModifiableValue {
  public:
    explicit ModifiableValue(TValue initialValue = {}) : baseValue_(initialValue) {}

    using Modifier = std::shared_ptr<const TValue>;
    /** The same modifier counts once. */
    void AddModifier(const Modifier& modifier) {
        if (std::find(modifiers_.begin(), modifiers_.end(), modifier) == modifiers_.end())
            modifiers_.push_back(modifier);
    }
    void RemoveModifier(const Modifier& modifier) { std::erase(modifiers_, modifier); }
    TValue Value() const {
        TValue value = baseValue_;
        for (const auto& modifier : modifiers_) value = value + *modifier;
        return value;
    }

  private:
    TValue baseValue_;
    std::vector<Modifier> modifiers_;
};

/** Counts game time down. Make it with std::make_shared; when it is gone, it has stopped. */
class Countdown : public ITickable, public std::enable_shared_from_this<Countdown> {
  public:
    explicit Countdown(float startTime) : startTime_(startTime), tickManager_(Locator::Get<ITickManager>()) {}

    Event<float> OnTimeChanged;
    /** It stops itself right afterwards: a start from a handler has no effect. */
    Event<> OnCountdownEnded;

    void Start();
    void Stop();
    void Tick(float deltaTime) override;

  private:
    const float startTime_;
    const std::shared_ptr<ITickManager> tickManager_;
    float currentTime_ = 0;
};

/** Calls back whenever the interval has passed, at most once a frame, with the frame's time. */
class Timer : public ITickable, public std::enable_shared_from_this<Timer> {
  public:
    Timer(ModifiableValue<float> tickInterval, std::function<void(float)> callback)
        : tickInterval_(std::move(tickInterval)),
          callback_(std::move(callback)),
          tickManager_(Locator::Get<ITickManager>()) {}
    Timer(float tickInterval, std::function<void(float)> callback)
        : Timer(ModifiableValue<float>(tickInterval), std::move(callback)) {}

    void Start();
    void Stop() { tickManager_->Unregister(this); }
    void Tick(float deltaTime) override;

  private:
    ModifiableValue<float> tickInterval_;
    const std::function<void(float)> callback_;
    const std::shared_ptr<ITickManager> tickManager_;
    double lastTickTime_ = 0;
};

struct MinMax {
    int Min = 0, Max = 0;

    /** Both ends included. */
    int GetRandomValue() const;
    std::string ToText() const { return Format("Min: {0} | Max {1}", Min, Max); }
    bool operator==(const MinMax&) const = default;
};
BOOST_DESCRIBE_STRUCT(MinMax, (), (Min, Max))

}  // namespace game
