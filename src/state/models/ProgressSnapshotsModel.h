#pragma once

#include <set>

#include "framework/models/BaseModel.h"

namespace game {

/**
 * The player's way through the game, frozen: every saved model that is marked for it, as its JSON text. The database,
 * with what the player owns and has achieved, is not part of it.
 */
struct ProgressSnapshot {
    /** The models' texts by type. Empty when they lie in a file of their own. */
    OrderedMap<std::string, std::string> Models;
    /** The name of the models' file; empty when they are in here. */
    std::string File;

    /** Whether it can be the name of such a file. Others' saved games may say anything. */
    static bool IsFile(std::string_view name);
    /** The store's models as they are now. */
    static ProgressSnapshot Take();
    /** The snapshot with its models, wherever they lie. Fails when their file cannot be had. */
    static Task<ProgressSnapshot> Read(ProgressSnapshot snapshot, CancellationToken token = {});
    /** Puts the models back. Saving is the caller's. Throws when one cannot be taken, and then all are as they were. */
    void Restore() const;
};

/**
 * The moments at which the player can start again, by checkpoint, which is the chapter's TRN. Years of play are many of
 * them, so each is written once, into its own file, and read when somebody begins there.
 */
struct ProgressSnapshotsModel : BaseModel<ProgressSnapshotsModel> {
    static constexpr int MODEL_VERSION = 1;

    OrderedMap<std::string, ProgressSnapshot> Snapshots;

    std::map<std::string, std::string> TakeParts();
    std::set<std::string> PartNames() const;
};
BOOST_DESCRIBE_STRUCT(ProgressSnapshotsModel, (BaseModel<ProgressSnapshotsModel>), (Snapshots))

}  // namespace game

namespace engine {
/** {"ProgressModelJson": "{...}", ...}, or {"File": "..."} for the file that holds that. */
template <>
struct JsonForm<game::ProgressSnapshot> {
    static void Read(const json::value& from, game::ProgressSnapshot& into);
    static void Write(JsonWriter& writer, const game::ProgressSnapshot& value);
};
}  // namespace engine
