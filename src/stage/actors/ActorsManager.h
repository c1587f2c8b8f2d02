#pragma once

#include "engine/scene/Template.h"
#include "stage/actors/IActor.h"
#include "state/models/ActorState.h"

namespace game {

using ActorTemplates = OrderedMap<std::string, Ref<Template>>;
using ActorStates = OrderedMap<std::string, ActorState>;

/** All actors by UID, which ignores case. Calls with an unknown UID are logged and skipped. */
class ActorsManager {
  public:
    explicit ActorsManager(ActorTemplates templates) : templates_(std::move(templates)) {}

    bool ActorExists(const std::string& uid) const;
    /** The first actor under a UID gets the state that a restored game has for it; a later one begins anew. */
    void RegisterActor(IActor& actor);
    void UnregisterActor(const IActor& actor);
    /** None when there is none. */
    Ref<IActor> GetActor(const std::string& uid) const;
    /** The saved state of an actor that has not come yet; null when there is none. */
    const ActorState* GetActorData(const std::string& uid) const;

    void RegisterActorParent(ActorParentId actorParentId, IActor& actor);
    /** Does nothing when another actor has become this parent. */
    void RemoveActorParent(ActorParentId actorParentId, const IActor& actor);
    void CreateDefaultParentActor(const Ref<Template>& actorTemplate);

    /** Replaces whoever has the UID. None when there is no such template. */
    Ref<IActor> CreateActor(const std::string& uid, const std::string& templateId);
    Ref<IActor> CreateActorRandom(const std::string& templateId);
    void DestroyActor(const std::string& uid);
    void SetAllActorsActive(bool isActive);
    /** Hides all actors that were made from templates, without changing their own states. */
    void SetAside(bool isAside);

    /** The states of all actors, to save and to restore them. */
    ActorStates GetActorsState() const;
    void SetActorsState(const ActorStates& states);

    /** Forgets all of them. */
    void Shutdown();

  private:
    IActor& CreateActorObject(const Ref<Template>& actorTemplate);
    void Restore(IActor& actor);

    ActorTemplates templates_;
    OrderedMap<std::string, Ref<IActor>> actors_;
    /** Saved states of actors that have not come yet. */
    ActorStates restoring_;
    std::map<ActorParentId, Ref<IActor>> parents_;
    Ref<IActor> defaultParent_;
    bool isCreating_ = false;
};

}  // namespace game
