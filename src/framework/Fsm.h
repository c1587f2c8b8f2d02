#pragma once

#include <algorithm>

#include "engine/core/Format.h"
#include "framework/services/TickManager.h"

namespace game {

/** A state's events, in the order of their subscribers. */
class State {
  public:
    explicit State(std::string stateName) : stateName_(std::move(stateName)) {}

    Event<> OnStateEnterEvent, OnStateUpdateEvent, OnStateExitEvent;

    void OnStateEnter() {
        Debug::Log(stateName_, DebugChannels::FSM);
        OnStateEnterEvent.Notify();
    }
    void OnStateUpdate() { OnStateUpdateEvent.Notify(); }
    void OnStateExit() {
        Debug::Log(stateName_, DebugChannels::FSM);
        OnStateExitEvent.Notify();
    }

  private:
    const std::string stateName_;
};

/** Wants all three events of one state while the machine runs. */
class StateCallbacksReceiver {
  public:
    virtual ~StateCallbacksReceiver() = default;
    virtual void OnStateExit() = 0;
    virtual void OnStateUpdate() = 0;
    virtual void OnStateEnter() = 0;

    void Setup(State& state) {
        connections_ += state.OnStateEnterEvent.Subscribe([this] { OnStateEnter(); });
        connections_ += state.OnStateUpdateEvent.Subscribe([this] { OnStateUpdate(); });
        connections_ += state.OnStateExitEvent.Subscribe([this] { OnStateExit(); });
    }
    void Shutdown() { connections_.Clear(); }

  private:
    Connections connections_;
};

template <class TState, class TTrigger>
class IFSM;

/** For who only drives a state machine. Without a machine, or when it has gone, nothing happens. */
template <class TState, class TTrigger>
class IFSMProxy {
  public:
    virtual ~IFSMProxy() = default;
    virtual void Setup(std::weak_ptr<IFSM<TState, TTrigger>> fsm) = 0;
    virtual void SetTrigger(TTrigger trigger) = 0;
    virtual void SetState(TState stateId) = 0;
};

template <class TState, class TTrigger>
class FSMProxy : public IFSMProxy<TState, TTrigger> {
  public:
    explicit FSMProxy(std::weak_ptr<IFSM<TState, TTrigger>> fsm = {}) : fsm_(std::move(fsm)) {}
    void Setup(std::weak_ptr<IFSM<TState, TTrigger>> fsm) override { fsm_ = std::move(fsm); }
    void SetTrigger(TTrigger trigger) override {
        if (const auto fsm = fsm_.lock()) fsm->SetTrigger(trigger);
    }
    void SetState(TState stateId) override {
        if (const auto fsm = fsm_.lock()) fsm->SetState(stateId);
    }

  private:
    std::weak_ptr<IFSM<TState, TTrigger>> fsm_;
};

template <class TState, class TTrigger>
class IFSM {
  public:
    virtual ~IFSM() = default;
    virtual TState CurrentStateId() const = 0;
    virtual TState PreviousStateId() const = 0;
    virtual bool IsActive() const = 0;
    virtual std::shared_ptr<IFSMProxy<TState, TTrigger>> Proxy() = 0;
    virtual void Start() = 0;
    virtual void Start(TState initialState) = 0;
    virtual void Stop() = 0;
    virtual void AddTransition(TState initialState, TState targetState, TTrigger trigger) = 0;
    virtual void AddStateCallbackReceiver(TState stateId, std::shared_ptr<StateCallbacksReceiver> receiver) = 0;
    virtual void SetTrigger(TTrigger trigger) = 0;
    virtual void SetState(TState stateId) = 0;
    virtual State& GetState(TState stateId) = 0;
};

/**
 * A state machine over two described enumerations. Setting a trigger walks the transitions once, in their order; each
 * that fits the state of that moment is taken, so a chain that stands in order runs in one call. Triggers and states
 * set by a handler are done before the outer change goes on. While an exit is raised, CurrentStateId is still the state
 * that is left.
 */
template <class TState, class TTrigger>
class FSM : public IFSM<TState, TTrigger>,
            public ITickable,
            public std::enable_shared_from_this<FSM<TState, TTrigger>> {
  public:
    /** A given proxy has to be bound to this machine by whoever made it. */
    explicit FSM(TState initialStateId, std::shared_ptr<IFSMProxy<TState, TTrigger>> proxy = nullptr)
        : initialStateId_(initialStateId), tickManager_(Locator::Get<ITickManager>()), proxy_(std::move(proxy)) {
        std::vector<TState> ids;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<TState>>(
            [&](auto id) { ids.push_back(id.value); });
        std::sort(ids.begin(), ids.end());
        std::string message = "Created FSM with states:";
        for (const TState id : ids) {
            states_.emplace(id, std::make_unique<State>(EnumName(id)));
            message += "\n " + EnumName(id);
        }
        Debug::Log(message, DebugChannels::FSM);
    }

    TState CurrentStateId() const override { return currentStateId_; }
    TState PreviousStateId() const override { return previousStateId_; }
    bool IsActive() const override { return isActive_; }
    std::shared_ptr<IFSMProxy<TState, TTrigger>> Proxy() override {
        if (!proxy_) proxy_ = std::make_shared<FSMProxy<TState, TTrigger>>(this->weak_from_this());
        return proxy_;
    }

    void Start() override { Start(initialStateId_); }
    void Start(TState initialState) override {
        if (isActive_) throw std::runtime_error("Could not start FSM, it is already active");
        for (auto& [id, receiver] : receivers_) receiver->Setup(GetState(id));
        previousStateId_ = initialState;
        ChangeState(initialState);
        isActive_ = true;
        tickManager_->Register(this->shared_from_this());
    }
    void Stop() override {
        if (!isActive_) throw std::runtime_error("Could not stop FSM, it is not active");
        if (currentState_) currentState_->OnStateExit();
        currentState_ = nullptr;
        isActive_ = false;
        tickManager_->Unregister(this);
        for (auto& [id, receiver] : receivers_) receiver->Shutdown();
    }
    void Tick(float) override {
        if (currentState_) currentState_->OnStateUpdate();
    }

    void AddTransition(TState initialState, TState targetState, TTrigger trigger) override {
        const Transition transition{initialState, targetState, trigger};
        if (std::find(transitions_.begin(), transitions_.end(), transition) != transitions_.end()) {
            throw std::runtime_error("Could not add transition, it was already registered");
        }
        Debug::Log(Format("Added transition from '{0}' to '{1}' upon '{2}'", EnumName(initialState),
                          EnumName(targetState), EnumName(trigger)),
                   DebugChannels::FSM);
        transitions_.push_back(transition);
    }
    /** One for each state, before the start. */
    void AddStateCallbackReceiver(TState stateId, std::shared_ptr<StateCallbacksReceiver> receiver) override {
        if (!receivers_.emplace(stateId, std::move(receiver)).second) {
            throw std::invalid_argument("The state " + EnumName(stateId) + " already has a receiver");
        }
    }

    void SetTrigger(TTrigger trigger) override {
        Debug::Log("Trigger set " + EnumName(trigger), DebugChannels::FSM);
        const size_t count = transitions_.size();
        for (size_t i = 0; i < count; ++i) {
            if (transitions_.size() != count)
                throw std::logic_error("A transition was added while a trigger was at work");
            const Transition transition = transitions_[i];
            if (transition.From == currentStateId_ && transition.Trigger == trigger) ChangeState(transition.To);
        }
    }
    void SetState(TState stateId) override {
        Debug::Log("State set " + EnumName(stateId), DebugChannels::FSM);
        ChangeState(stateId);
    }
    State& GetState(TState stateId) override {
        const auto found = states_.find(stateId);
        if (found == states_.end()) throw std::out_of_range("There is no state " + EnumName(stateId));
        return *found->second;
    }

  private:
    struct Transition {
        TState From, To;
        TTrigger Trigger;
        bool operator==(const Transition&) const = default;
    };

    void ChangeState(TState stateId) {
        if (currentState_) {
            previousStateId_ = currentStateId_;
            currentState_->OnStateExit();
        }
        currentState_ = &GetState(stateId);
        currentStateId_ = stateId;
        currentState_->OnStateEnter();
    }

    std::map<TState, std::unique_ptr<State>> states_;
    std::vector<Transition> transitions_;
    std::map<TState, std::shared_ptr<StateCallbacksReceiver>> receivers_;
    const TState initialStateId_;
    const std::shared_ptr<ITickManager> tickManager_;
    std::shared_ptr<IFSMProxy<TState, TTrigger>> proxy_;
    State* currentState_ = nullptr;
    TState currentStateId_{}, previousStateId_{};
    bool isActive_ = false;
};

}  // namespace game
