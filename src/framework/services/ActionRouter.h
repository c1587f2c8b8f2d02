#pragma once

#include <any>

#include "framework/services/ServiceModule.h"

namespace game {

/** Ids of named events. */
struct ActionRouterEvents {
    static constexpr auto ON_CONTEXT_INIT = "OnContextInit", ON_CONTEXT_SHUTDOWN = "OnContextShutdown";
};

/** Carries named events with one argument of any type, or none, to whoever subscribed to the name. */
class IActionRouter {
  public:
    using Subscriber = std::function<void(const std::any& actionObject)>;

    virtual ~IActionRouter() = default;
    /** The subscription ends with the connection. */
    [[nodiscard]] virtual Connection Subscribe(const std::string& actionId, Subscriber subscriber) = 0;
    /** Whether anybody ever subscribed, also when all have left since. */
    virtual bool IsActionSubscribed(const std::string& actionId) const = 0;
    /**
     * The latest subscriber is called first. Who leaves during the call is not called any more, who comes is not yet
     * called. What a subscriber throws ends the call.
     */
    virtual void Invoke(const std::string& actionId, const std::any& actionObject = {}) = 0;
};

class ActionRouter : public IActionRouter {
  public:
    Connection Subscribe(const std::string& actionId, Subscriber subscriber) override;
    bool IsActionSubscribed(const std::string& actionId) const override;
    void Invoke(const std::string& actionId, const std::any& actionObject) override;

  private:
    OrderedMap<std::string, std::vector<std::weak_ptr<Subscriber>>> groups_;
};

using ActionRouterInitializer = ServiceModule<IActionRouter, ActionRouter>;

/**
 * Escape, a phone's back key and a controller's second button close what opened last. When nothing is open, they
 * raise "BackEvent" where devices have a back key.
 */
class BackEventInitializer : public Component, public IInitializable {
  public:
    void Init() override;
    void OnUpdate() override;

  private:
    std::shared_ptr<IActionRouter> actionRouter_;
};

}  // namespace game
