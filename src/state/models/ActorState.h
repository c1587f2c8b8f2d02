#pragma once

#include "content/data/SerializedVector3.h"
#include "engine/core/Json.h"

namespace game {

/** What is kept of an actor on the stage. */
struct ActorState {
    /** Empty for actors that the scene itself holds. */
    std::string TemplateId;
    bool CreatedWithTemplate = false, IsVisible = false, IsActive = false;
    std::string ParentUID;
    /** As the story writes it, where that is not the key under which this is kept. */
    std::optional<std::string> UID;
    SerializedVector3 Position, RelativePosition, Scale;
    /** Whether the story has put it there, and not its template, which may know another place on another screen. */
    std::optional<bool> IsMoved;
    /** What the actor's signal handlers keep, in their own form, by key in lower case. */
    OrderedMap<std::string, std::string> SignalHandlersData;
};
BOOST_DESCRIBE_STRUCT(ActorState, (),
                      (TemplateId, CreatedWithTemplate, IsVisible, IsActive, ParentUID, UID, Position, RelativePosition,
                       Scale, IsMoved, SignalHandlersData))

}  // namespace game
