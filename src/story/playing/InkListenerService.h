#pragma once

#include "framework/services/ActionRouter.h"
#include "story/playing/IInkListenerService.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

class InkListenerService : public IInkListenerService, public std::enable_shared_from_this<InkListenerService> {
  public:
    InkListenerService(std::shared_ptr<IActionRouter> actionRouter, std::shared_ptr<RuntimeSceneService> runtime)
        : actionRouter_(std::move(actionRouter)), runtime_(std::move(runtime)) {}

    void SetListeners(const OrderedMap<std::string, std::string>& listeners) override;
    OrderedMap<std::string, std::string> GetListeners() const override;
    void AddListener(const std::string& eventId, const std::string& knot) override;
    void RemoveListener(const std::string& eventId) override;
    void RemoveAllListeners() override;
    bool ContainsListener(const std::string& eventId) const override { return inkListeners_.Contains(eventId); }
    void Shutdown();

  private:
    struct Listener {
        std::string Knot;
        Connection Subscription;
    };
    Task<> Run(InkListenerData data);

    std::shared_ptr<IActionRouter> actionRouter_;
    std::shared_ptr<RuntimeSceneService> runtime_;
    OrderedMap<std::string, Listener> inkListeners_;
    CancellationSource running_;
};

}  // namespace game
