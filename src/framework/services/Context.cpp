/*
 * Brings a context's modules up stage by stage and takes them down in the opposite order.
 * Context::Init awaits one stage before it begins the next, while the modules within a stage are
 * awaited together, so a module that needs another to be finished belongs in a later stage.
 * Finished modules are recorded by their place, and Shutdown works through these records. Scene
 * roots stay inactive until the context reports that it has finished.
 */
#include "framework/services/Context.h"

#include <algorithm>
#include <chrono>

#include "engine/core/Format.h"
#include "engine/scene/Scenes.h"
#include "framework/services/ActionRouter.h"

namespace game {

// The manager has to subscribe and hide the roots before Context::OnCreate may start Init, so the
// two orders must stay distinct.
REGISTER_COMPONENT(SceneHierarchyManager, -2001)
REGISTER_COMPONENT(Context, -2000)

namespace {

class Stopwatch {
  public:
    int64_t Milliseconds() const {
        const auto passed = std::chrono::steady_clock::now() - start_;
        return std::chrono::duration_cast<std::chrono::milliseconds>(passed).count();
    }

  private:
    const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
};

/** Lets everything happen, and fails afterwards. Later failures are logged. */
class FirstFailure {
  public:
    template <class Action>
    void Watch(Action action) {
        try {
            action();
        } catch (...) {
            error_ ? LogException(std::current_exception()) : void(error_ = std::current_exception());
        }
    }
    void Rethrow() const {
        if (error_) std::rethrow_exception(error_);
    }

  private:
    std::exception_ptr error_;
};

/** The router may not be there yet, or any more. */
void RaiseContextEvent(const char* actionId, Context& context) {
    try {
        // A std::exception from a subscriber is swallowed as well, so it cannot stop the context
        // from starting or shutting down.
        Locator::Get<IActionRouter>()->Invoke(actionId, Ref(&context));
    } catch (const std::exception&) {
    }
}

}  // namespace

// ---- InitializationStage

Task<> InitializationStage::InitModule(size_t place, std::shared_ptr<std::string> report, CancellationToken token) {
    const Stopwatch stopwatch;
    const Ref<SceneObject> module = modules[place];
    // Copied, for the module may be destroyed while its Init is awaited, and the report still
    // needs the name.
    const std::string name = module->Name;
    if (auto* const initializable = module->Get<IInitializable>()) {
        initializable->Init();
    } else if (auto* const async = module->Get<IInitializableAsync>()) {
        co_await async->Init(token);
    }
    if (token.IsCancelled()) {
        *report += Format("Module {0} initialization interrupted. Elapsed time: {1}\n", name, stopwatch.Milliseconds());
    } else {
        // The entry is made even for a module without a shutdown, because ModuleIsInitialized()
        // looks at the entries. The key is the place, not the time of finishing: if places 2, 0, 1
        // finish in this order, they still shut down as 2, 1, 0.
        auto& shutdowneable = initializedModules_[place];
        if (auto* const found = module ? module->Get<IShutdowneable>() : nullptr) {
            // Shares ownership of the component but points at its shutdown interface, so the
            // component stays alive until its turn in Shutdown().
            shutdowneable = {dynamic_cast<Component&>(*found).shared_from_this(), found};
        }
        *report += Format("Module {0} initialization time: {1}\n", name, stopwatch.Milliseconds());
    }
}

Task<> InitializationStage::Init(std::shared_ptr<std::string> report, CancellationToken token) {
    std::vector<Task<>> initializationTasks;
    for (size_t place = 0; place < modules.size() && !token.IsCancelled(); ++place) {
        initializationTasks.push_back(InitModule(place, report, token));
    }
    co_await AwaitAll(initializationTasks);
}

bool InitializationStage::ModuleIsInitialized(const SceneObject& module) const {
    return std::any_of(initializedModules_.begin(), initializedModules_.end(),
                       [&](const auto& initialized) { return modules[initialized.first] == &module; });
}

void InitializationStage::Shutdown() {
    FirstFailure failure;
    while (!initializedModules_.empty()) {
        // Taken out before the call, so a module that throws is not shut down a second time.
        const auto module = initializedModules_.extract(std::prev(initializedModules_.end())).mapped();
        if (module) failure.Watch([&] { module->Shutdown(); });
    }
    failure.Rethrow();
}

// ---- Context

void Context::OnCreate() {
    sceneName_ = Scenes::Of(Object());
    if (registerOnLocator) {
        Debug::Log("Context registered with tag '" + sceneName_ + "'", DebugChannels::INIT);
        Locator::Register<Context>(this, sceneName_);
    }
    if (initializeOnCreate) Init().Forget();
}

Task<> Context::Init() {
    if (isInitialized_) throw std::runtime_error("Trying to initialize context more than once");
    RaiseContextEvent(ActionRouterEvents::ON_CONTEXT_INIT, *this);

    const Stopwatch stopwatch;
    const CancellationToken token = cancellationTokenSource_.Token();
    const auto report =
        std::make_shared<std::string>("Context " + Object().Name + " initialization finished. Report:\n");
    const size_t count = initializationStages.size();
    for (size_t i = 0; i < count; ++i) {
        co_await initializationStages[i].Init(report, token);
        if (token.IsCancelled()) co_return;
        // A fraction of 1: with four stages, the second one gives 2 / 4 = 0.5.
        initializationPercentage_ = static_cast<float>(i + 1) / count;
        OnInitializationStageFinished.Notify(initializationPercentage_);
    }
    const int64_t milliseconds = stopwatch.Milliseconds();
    *report += Format("Total initialization time: {0}. ", milliseconds);
    *report += "Keep in mind some modules might be initialized in parallel";
    Debug::Log(*report, DebugChannels::INIT, &Object());
    isInitialized_ = true;
    OnInitializationFinish.Notify(milliseconds);
}

void Context::Shutdown() {
    // Has to precede the stages' shutdown: an Init that is still waiting must stop on its old
    // token, or it would record modules in a stage that was already emptied.
    cancellationTokenSource_.Renew();
    FirstFailure failure;
    for (auto stage = initializationStages.rbegin(); stage != initializationStages.rend(); ++stage) {
        failure.Watch([&] { stage->Shutdown(); });
    }
    RaiseContextEvent(ActionRouterEvents::ON_CONTEXT_SHUTDOWN, *this);
    isInitialized_ = false;
    Debug::Log("Context shutdown: " + Object().Name, DebugChannels::INIT, &Object());
    failure.Rethrow();
}

void Context::OnDestroy() {
    if (registerOnLocator) {
        const auto contexts = Locator::GetAll<Context>();
        // A relaunch unregisters the project context before it is destroyed, so the tag may be
        // free or belong to another context by now. Comparing addresses leaves that one
        // registered.
        const bool isRegistered =
            std::any_of(contexts.begin(), contexts.end(), [&](auto& other) { return other.get() == this; });
        if (isRegistered) Locator::Unregister<Context>(sceneName_);
    }
    Shutdown();
}

// ---- SceneHierarchyManager

void SceneHierarchyManager::OnCreate() {
    Context* const context = Object().Get<Context>();
    for (SceneObject* const root : Scenes::Roots()) {
        const bool isException = std::find(exceptions.begin(), exceptions.end(), Ref(root)) != exceptions.end();
        if (root != &Object() && !isException) sceneRootObjects_.push_back(root);
    }
    SetActive(false);
    waiting_ = context->OnInitializationFinish.Subscribe([this](int64_t) {
        // Works once: the roots are not activated again when the context is initialized anew.
        waiting_.Disconnect();
        SetActive(true);
    });
}

void SceneHierarchyManager::SetActive(bool active) {
    // Activating an object can run code that destroys roots or changes the list, so the loop walks
    // a copy and skips roots that are gone.
    for (const auto& root : std::vector(sceneRootObjects_)) {
        if (root) root->SetActive(active);
    }
}

}  // namespace game
