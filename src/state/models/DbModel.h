#pragma once

#include "framework/models/BaseModel.h"

namespace game {

/** What IDbService works on, and how it is saved. */
struct DbModel : BaseModel<DbModel> {
    static constexpr int MODEL_VERSION = 1;

    OrderedMap<std::string, std::string> Database;

    /** Reset and Overwrite add what the content's initial state has and the player's lacks. */
    void Reset();
    void Overwrite(DbModel model);
    /** What is owned, and which rewards were taken. The coins follow from that. */
    std::string JourneyPlace() const;
};
BOOST_DESCRIBE_STRUCT(DbModel, (BaseModel<DbModel>), (Database))

}  // namespace game
