#pragma once

#include "framework/models/BaseModel.h"

namespace game {

/**
 * The player's way through the game, frozen: every saved model that is marked for it, as its JSON text. The database,
 * with what the player owns and has achieved, is not part of it.
 */
struct ProgressSnapshot {
    /** By the model's type. */
    OrderedMap<std::string, std::string> Models;

    /** The store's models as they are now. */
    static ProgressSnapshot Take();
    /** Puts them back. Saving is the caller's. Throws when one cannot be taken, and then all are as they were. */
    void Restore() const;
};

/** The moments at which the player can start again, by checkpoint, which is the chapter's TRN. */
struct ProgressSnapshotsModel : BaseModel<ProgressSnapshotsModel> {
    static constexpr int MODEL_VERSION = 1;

    OrderedMap<std::string, ProgressSnapshot> Snapshots;
};
BOOST_DESCRIBE_STRUCT(ProgressSnapshotsModel, (BaseModel<ProgressSnapshotsModel>), (Snapshots))

}  // namespace game

namespace engine {
/** {"ProgressModelJson": "{...}", ...}. */
template <>
struct JsonForm<game::ProgressSnapshot> {
    static void Read(const json::value& from, game::ProgressSnapshot& into);
    static void Write(JsonWriter& writer, const game::ProgressSnapshot& value);
};
}  // namespace engine
