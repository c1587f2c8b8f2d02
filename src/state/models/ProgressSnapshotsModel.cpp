#include "state/models/ProgressSnapshotsModel.h"

#include "engine/core/Files.h"
#include "framework/models/SavedModels.h"
#include "state/files/ISavePoints.h"
#include "state/models/CalledFunctions.h"

namespace game {

SAVED_MODEL(ProgressSnapshotsModel, "progress-snapshots")

namespace {

constexpr std::string_view FILE_PREFIX = "progress-snapshot-";

std::string FileNameOf(const std::string& text) {
    return std::string(FILE_PREFIX) + CalledFunctions::FingerprintOf(text);
}

}  // namespace

bool ProgressSnapshot::IsFile(std::string_view name) {
    return name.starts_with(FILE_PREFIX) && name.find_first_of("/\\:") == name.npos;
}

ProgressSnapshot ProgressSnapshot::Take() {
    ProgressSnapshot snapshot;
    for (const auto& model : SavedModel::All()) {
        if (model->Options.IsInSnapshots) snapshot.Models.Set(model->Type, model->ToJson());
    }
    return snapshot;
}

Task<ProgressSnapshot> ProgressSnapshot::Read(ProgressSnapshot snapshot, CancellationToken token) {
    if (snapshot.File.empty()) co_return snapshot;
    const auto text = co_await Locator::Get<ISavePoints>()->ReadPart(snapshot.File, token);
    if (FileNameOf(*text) != snapshot.File) throw FileError("Another moment lies in " + snapshot.File);
    co_return FromJsonText<ProgressSnapshot>(*text, snapshot.File);
}

std::map<std::string, std::string> ProgressSnapshotsModel::TakeParts() {
    std::map<std::string, std::string> parts;
    for (auto& [checkpoint, snapshot] : Snapshots) {
        if (!snapshot.File.empty()) continue;
        std::string text = ToJson(snapshot);
        snapshot = {.File = FileNameOf(text)};
        parts.emplace(snapshot.File, std::move(text));
    }
    return parts;
}

std::set<std::string> ProgressSnapshotsModel::PartNames() const {
    std::set<std::string> names;
    for (const auto& [checkpoint, snapshot] : Snapshots) {
        if (!snapshot.File.empty()) names.insert(snapshot.File);
    }
    return names;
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

static constexpr std::string_view SUFFIX = "Json", FILE_KEY = "File";

void JsonForm<game::ProgressSnapshot>::Read(const json::value& from, game::ProgressSnapshot& into) {
    into = {};
    for (const auto& [key, text] : FromJson<OrderedMap<std::string, std::string>>(from)) {
        if (key.ends_with(SUFFIX)) into.Models.Set(key.substr(0, key.size() - SUFFIX.size()), text);
        if (key == FILE_KEY) into.File = text;
    }
    if (!into.File.empty() && !game::ProgressSnapshot::IsFile(into.File)) throw JsonError("a file's name is expected");
}

void JsonForm<game::ProgressSnapshot>::Write(JsonWriter& writer, const game::ProgressSnapshot& value) {
    writer.BeginObject();
    if (!value.File.empty()) {
        writer.Key(std::string(FILE_KEY));
        writer.Text(value.File);
    }
    for (const auto& [type, text] : value.Models) {
        writer.Key(type + std::string(SUFFIX));
        writer.Text(text);
    }
    writer.EndObject();
}

}  // namespace engine
