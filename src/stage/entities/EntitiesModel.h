#pragma once

#include "framework/models/BaseModel.h"
#include "stage/entities/Entity.h"

namespace game {

/** All entities of the story, by TRN. Saved. */
struct EntitiesModel : BaseModel<EntitiesModel> {
    static constexpr int MODEL_VERSION = 1;
    OrderedMap<std::string, std::shared_ptr<game::Entity>> Entities;

    /** None for an unknown id. */
    std::shared_ptr<Entity> GetEntity(const std::string& entityId) const {
        const auto* const found = Entities.Find(entityId);
        return found ? *found : nullptr;
    }
};
BOOST_DESCRIBE_STRUCT(EntitiesModel, (BaseModel<EntitiesModel>), (Entities))

struct EntitiesModelExtensions {
    /** All entities as in a new game. Saving them is the caller's. */
    static void CreateEntitiesBasedOnDefinitions(EntitiesModel& entitiesModel);
    /**
     * For entities that were loaded: finds their definitions again, and adds entities, traits and flags that have come
     * with newer content since. What the content lacks is logged, and stays without a definition.
     */
    static void SetEntityDefinitions(EntitiesModel& entitiesModel);
};

}  // namespace game
