#include "state/models/ProgressSnapshotsModel.h"

#include "framework/models/SavedModels.h"

namespace game {

SAVED_MODEL(ProgressSnapshotsModel, "progress-snapshots")

ProgressSnapshot ProgressSnapshot::Take() {
    ProgressSnapshot snapshot;
    for (const auto& model : SavedModel::All()) {
        if (model->Options.IsInSnapshots) snapshot.Models.Set(model->Type, model->ToJson());
    }
    return snapshot;
}

void ProgressSnapshot::Restore() const {
    const ProgressSnapshot before = Take();
    const auto put = [](const ProgressSnapshot& snapshot) {
        for (const auto& model : SavedModel::All()) {
            if (const auto* const json = snapshot.Models.Find(model->Type)) model->Overwrite(*json);
        }
    };
    try {
        put(*this);
    } catch (...) {
        put(before);
        throw;
    }
}

}  // namespace game

namespace engine {

static constexpr std::string_view SUFFIX = "Json";

void JsonForm<game::ProgressSnapshot>::Read(const json::value& from, game::ProgressSnapshot& into) {
    into.Models.Clear();
    for (const auto& [key, text] : FromJson<OrderedMap<std::string, std::string>>(from)) {
        if (key.ends_with(SUFFIX)) into.Models.Set(key.substr(0, key.size() - SUFFIX.size()), text);
    }
}

void JsonForm<game::ProgressSnapshot>::Write(JsonWriter& writer, const game::ProgressSnapshot& value) {
    writer.BeginObject();
    for (const auto& [type, text] : value.Models) {
        writer.Key(type + std::string(SUFFIX));
        writer.Text(text);
    }
    writer.EndObject();
}

}  // namespace engine
