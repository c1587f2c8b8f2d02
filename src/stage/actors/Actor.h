#pragma once

#include "stage/actors/ActorSignals.h"
#include "stage/actors/ActorVisibility.h"
#include "stage/actors/ActorsManager.h"

namespace game {

/**
 * A prop, on the root of its template or anywhere in a scene. Beside it can stand an IActorVisibility, and on it and
 * all below handlers of its signals.
 */
class Actor : public Component, public IActor {
  public:
    /** Empty in templates: each copy gets its own. */
    std::string id;
    bool startInactive = false;
    /** For actors that are there before the ActorsManager: they register as soon as it is. */
    bool delayRegistration = false;
    ActorParentId parentId = ActorParentId::Default;

    void OnCreate() override;
    void OnDestroy() override;
    /** Registers the actor, so that the story finds it. */
    void Initialize();

    const std::string& UID() const override { return id; }
    const std::string& SceneObjectName() const override { return Object().Name; }
    ActorParentId ParentId() const override { return parentId; }
    void SetUID(const std::string& uid) override;
    void SetTemplateId(const std::string& templateId) override;

    void ApplyState(const ActorState& state) override;
    ActorState GetState() const override;

    void SetActive(bool isActive) override;
    bool GetActive() const override { return isActive_; }
    Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) override;
    bool GetVisible() const override;
    Task<> ProcessSignal(std::string key, std::string data, CancellationToken cancellationToken) override;
    void Destroy() override;

    void SetParent(IActor& actor) override;
    void SetParent(const std::string& uid) override;
    Ref<IActor> GetParent() const override { return parent_; }

    void SetPosition(Vec3 newPosition) override { Object().SetPosition(newPosition), isMoved_ = true; }
    Vec3 GetPosition() const override { return Object().Position(); }
    void SetRelativePosition(Vec3 newPosition) override { Object().SetLocalPosition(newPosition), isMoved_ = true; }
    Vec3 GetRelativePosition() const override { return Object().LocalPosition(); }
    void SetPositionTo(const IActor& actor) override { SetPosition(actor.GetPosition()); }
    void SetScale(Vec3 scale) override { Object().SetLocalScale(scale.XY()), isMoved_ = true; }
    Vec3 GetScale() const override { return {Object().LocalScale(), 1}; }
    SceneObject& GetSceneNode() const override { return Object(); }

  private:
    IActorVisibility* Visibility() const;

    std::shared_ptr<ActorsManager> manager_;
    ActorSignals signals_;
    Ref<IActor> parent_;
    std::string templateId_;
    bool isActive_ = false, isMoved_ = false;
    CancellationSource cancellationSource_;
};
BOOST_DESCRIBE_STRUCT(Actor, (Component), (id, startInactive, delayRegistration, parentId))

}  // namespace game
