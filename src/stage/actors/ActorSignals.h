#pragma once

#include "engine/core/Task.h"
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

/** What a prop can be told by the story. A component on the actor's object or anywhere below. */
class IActorSignalHandler {
  public:
    virtual ~IActorSignalHandler() = default;
    virtual const std::string& Key() const = 0;
    virtual Task<> ProcessSignal(std::string data, CancellationToken cancellationToken) = 0;
    /** Saved with the actor. Given back as data, it shows the same again. */
    virtual std::string GetSignalState() const = 0;
};

/** An actor's handlers by their keys, which ignore case. */
class ActorSignals {
  public:
    /** Finds them. Of several with one key, the first counts. */
    void Init(const SceneObject& actor);
    Task<> Process(const std::string& key, const std::string& data, CancellationToken cancellationToken) const;

    OrderedMap<std::string, std::string> GetStates() const;
    /** Sends every handler its saved state, all at the same time. */
    Task<> Replay(const OrderedMap<std::string, std::string>& states, CancellationToken cancellationToken) const;

  private:
    OrderedMap<std::string, Ref<IActorSignalHandler>> handlers_;
};

}  // namespace game
