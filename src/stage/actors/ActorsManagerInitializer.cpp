#include "framework/services/ServiceModule.h"
#include "stage/actors/ActorsManager.h"

namespace game {

class ActorsManagerInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    /** By the ids that the story uses. */
    ActorTemplates actorTemplates;
    Ref<Template> defaultParentActorTemplate;
    /** With actors on them: they register as they are switched on. */
    std::vector<Ref<SceneObject>> objectsToActivate;

    void Init() override {
        LogLifeCycle(*this, "Init");
        manager_ = std::make_shared<ActorsManager>(actorTemplates);
        Locator::Register(manager_);
        manager_->CreateDefaultParentActor(defaultParentActorTemplate);
        for (const auto& object : objectsToActivate) object->SetActive(true);
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        manager_->Shutdown();
        Locator::Unregister<ActorsManager>();
    }

  private:
    std::shared_ptr<ActorsManager> manager_;
};
BOOST_DESCRIBE_STRUCT(ActorsManagerInitializer, (Component),
                      (actorTemplates, defaultParentActorTemplate, objectsToActivate))

REGISTER_COMPONENT(ActorsManagerInitializer)

}  // namespace game
