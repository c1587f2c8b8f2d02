#pragma once

#include "engine/scene/Template.h"
#include "stage/actors/IActor.h"
#include "state/models/ActorState.h"

namespace game {

using ActorTemplates = OrderedMap<std::string, Ref<Template>>;
using ActorStates = OrderedMap<std::string, ActorState>;

/** All actors by UID, in any case. Whatever is asked of an unknown one is logged and skipped. */
class ActorsManager {
  public:
    explicit ActorsManager(ActorTemplates templates) : templates_(std::move(templates)) {}

    bool ActorExists(const std::string& uid) const;
    /** The first one under its UID gets the state that a restored game has for it. Whoever comes after it is new. */
    void RegisterActor(IActor& actor);
    void UnregisterActor(const IActor& actor);
    /** None when there is none. */
    Ref<IActor> GetActor(const std::string& uid) const;
    /** What the restored game knows of one that has not come yet; null when nothing. */
    const ActorState* GetActorData(const std::string& uid) const;

    void RegisterActorParent(ActorParentId actorParentId, IActor& actor);
    /** Unless another one has taken its place since. */
    void RemoveActorParent(ActorParentId actorParentId, const IActor& actor);
    void CreateDefaultParentActor(const Ref<Template>& actorTemplate);

    /** Replaces whoever has the UID. None when there is no such template. */
    Ref<IActor> CreateActor(const std::string& uid, const std::string& templateId);
    Ref<IActor> CreateActorRandom(const std::string& templateId);
    void DestroyActor(const std::string& uid);
    void SetAllActorsActive(bool isActive);
    /** While something else is shown, nothing of what was made from templates is seen. The actors don't know of it. */
    void SetAside(bool isAside);

    /** The whole of it, for saves, and back again. */
    ActorStates GetActorsState() const;
    void SetActorsState(const ActorStates& states);

    /** Forgets all of them. */
    void Shutdown();

  private:
    IActor& CreateActorObject(const Ref<Template>& actorTemplate);
    void Restore(IActor& actor);

    ActorTemplates templates_;
    OrderedMap<std::string, Ref<IActor>> actors_;
    /** Of actors that are still to come. */
    ActorStates restoring_;
    std::map<ActorParentId, Ref<IActor>> parents_;
    Ref<IActor> defaultParent_;
    bool isCreating_ = false;
};

}  // namespace game
