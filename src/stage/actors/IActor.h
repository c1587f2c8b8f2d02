#pragma once

#include "engine/core/Task.h"
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

struct ActorState;

/** Under which object an actor comes that is made from a template. */
enum class ActorParentId { None = 0, Default = 1, FullScreenActor = 2 };
BOOST_DESCRIBE_ENUM(ActorParentId, None, Default, FullScreenActor)

/** A prop of the story, which addresses it by its UID. */
class IActor {
  public:
    virtual ~IActor() = default;

    virtual const std::string& UID() const = 0;
    virtual const std::string& SceneObjectName() const = 0;
    virtual ActorParentId ParentId() const = 0;
    virtual void SetUID(const std::string& uid) = 0;
    virtual void SetTemplateId(const std::string& templateId) = 0;

    virtual void ApplyState(const ActorState& state) = 0;
    virtual ActorState GetState() const = 0;

    virtual void SetActive(bool isActive) = 0;
    virtual bool GetActive() const = 0;
    virtual Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) = 0;
    virtual bool GetVisible() const = 0;
    /** Ends when the prop has done what the signal asks for. */
    virtual Task<> ProcessSignal(std::string key, std::string data, CancellationToken cancellationToken) = 0;
    virtual void Destroy() = 0;

    /** It keeps its place relative to the parent, so it moves with it. */
    virtual void SetParent(IActor& actor) = 0;
    virtual void SetParent(const std::string& uid) = 0;
    virtual Ref<IActor> GetParent() const = 0;

    virtual void SetPosition(Vec3 newPosition) = 0;
    virtual Vec3 GetPosition() const = 0;
    virtual void SetRelativePosition(Vec3 newPosition) = 0;
    virtual Vec3 GetRelativePosition() const = 0;
    virtual void SetPositionTo(const IActor& actor) = 0;
    virtual void SetScale(Vec3 scale) = 0;
    virtual Vec3 GetScale() const = 0;
    /** The object to put other things under. */
    virtual SceneObject& GetSceneNode() const = 0;
};

}  // namespace game
