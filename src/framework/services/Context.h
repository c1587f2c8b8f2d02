#pragma once

#include "engine/scene/Template.h"
#include "framework/services/Modules.h"

namespace game {

/** Modules that start together: in their order, each running to its first real wait. */
class InitializationStage {
  public:
    std::vector<Ref<SceneObject>> modules;

    /** Waits for all, then fails with the first failure in their order. Adds a line for each to the report. */
    Task<> Init(std::shared_ptr<std::string> report, CancellationToken token);
    /** Shuts down all that was started, once each and in reverse order, then fails with the first failure. */
    void Shutdown();
    bool ModuleIsInitialized(const SceneObject& module) const;

  private:
    Task<> InitModule(size_t place, std::shared_ptr<std::string> report, CancellationToken token);
    /** What shuts modules down, by their place. Kept alive: objects below a destroyed context go before it. */
    std::map<size_t, std::shared_ptr<IShutdowneable>> initializedModules_;
};
BOOST_DESCRIBE_STRUCT(InitializationStage, (), (modules))

/**
 * Starts the services of a scene, stage by stage, and shuts them down in reverse. Services of earlier stages are there
 * for later ones. Shutting a context down cancels what still starts: no further module begins. A module that is
 * interrupted leaves nothing behind, for nobody shuts it down.
 */
class Context : public Component {
  public:
    bool initializeOnCreate = true;
    /** Under the name of its scene. */
    bool registerOnLocator = true;
    std::vector<InitializationStage> initializationStages;

    Event<int64_t> OnInitializationFinish;
    Event<float> OnInitializationStageFinished;

    bool IsInitialized() const { return isInitialized_; }
    /** Completed stages as a part of all. */
    float InitializationPercentage() const { return initializationPercentage_; }

    /** Throws when it is initialized already. */
    Task<> Init();
    void Shutdown();

    void OnCreate() override;
    void OnDestroy() override;

  private:
    std::string sceneName_;
    CancellationSource cancellationTokenSource_;
    bool isInitialized_ = false;
    float initializationPercentage_ = 0;
};
BOOST_DESCRIBE_STRUCT(Context, (Component), (initializeOnCreate, registerOnLocator, initializationStages))

/** Beside a context: keeps the scene's other roots switched off until the context is ready. */
class SceneHierarchyManager : public Component {
  public:
    /** Roots that are left alone. */
    std::vector<Ref<SceneObject>> exceptions;

    void OnCreate() override;

  private:
    void SetActive(bool active);
    std::vector<Ref<SceneObject>> sceneRootObjects_;
    Connection waiting_;
};
BOOST_DESCRIBE_STRUCT(SceneHierarchyManager, (Component), (exceptions))

}  // namespace game
