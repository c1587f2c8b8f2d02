#include "flow/loading/ContextObserverService.h"

#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "state/flow/LoadingModel.h"

namespace game {

ContextObserverService::ContextObserverService(Ref<Context> projectContext) : projectContext_(projectContext) {
    projectStages_ =
        projectContext->OnInitializationStageFinished.Subscribe([this](float progress) { Show(progress); });
    contexts_ =
        Locator::Get<IActionRouter>()->Subscribe(ActionRouterEvents::ON_CONTEXT_INIT, [this](const std::any& context) {
            if (const auto* const next = std::any_cast<Ref<Context>>(&context)) Follow(*next);
        });
}

void ContextObserverService::Follow(Ref<Context> context) {
    Model<LoadingModel>().LoadingPercentage = 0;
    activeContext_ = context;
    activeStages_ = context->OnInitializationStageFinished.Subscribe([this](float progress) { Show(progress); });
}

void ContextObserverService::Show(float progress) {
    if (!firstContextLoaded_) {
        const float active = activeContext_ ? activeContext_->InitializationPercentage() : 0;
        progress = (projectContext_->InitializationPercentage() + active) / 2;
        firstContextLoaded_ = progress >= 1;
        if (firstContextLoaded_) projectStages_.Disconnect();
    }
    Model<LoadingModel>().LoadingPercentage = progress;
}

/** Sits below the project context. */
class ContextObserverServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register(std::make_shared<ContextObserverService>(Object().GetInParents<Context>()));
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<ContextObserverService>();
    }
};
REGISTER_COMPONENT(ContextObserverServiceInitializer)

}  // namespace game
