#include "devtools/SaveStatesHelper.h"

#include <algorithm>

#include "state/files/ISavePoints.h"
#include "state/models/ProgressSnapshotsModel.h"

namespace game {
namespace {

constexpr std::string_view BEGINNINGS = "Orlund.ProgressSnapshotsModel";
/** The saved models, in the order in which they are written and applied. */
constexpr std::string_view MODELS[] = {"Orlund.GameStateModel",
                                       "Orlund.EntitiesModel",
                                       "Orlund.ProgressModel",
                                       "Orlund.UserModel",
                                       "Orlund.DbModel",
                                       "Orlund.GameTransitionModel",
                                       "Orlund.AvatarCreator.AvatarsModel",
                                       "Orlund.BadgeModel",
                                       "Orlund.AvatarCreator.AvatarCreatorServiceModel",
                                       BEGINNINGS,
                                       "Orlund.LoginModel",
                                       "Orlund.SettingsModel"};

const SavedModel& Find(std::string_view name) {
    name.remove_prefix(name.rfind('.') + 1);
    const auto& all = SavedModel::All();
    // For the avatar creator, the saved model is the one that the story opened it with.
    const auto found = std::find_if(all.begin(), all.end(), [&](const auto& model) {
        return model->Type == name || model->Type == std::string(name) + "GameCache";
    });
    if (found == all.end()) throw std::logic_error("There is no saved " + std::string(name));
    return **found;
}

OrderedMap<std::string, std::string> Read(const std::string& text) {
    return FromJson<OrderedMap<std::string, std::string>>(ParseJson(text, "save states"));
}

}  // namespace

Task<std::string> SaveStatesHelper::GetSerializedSaveStates(CancellationToken token) {
    OrderedMap<std::string, std::string> states;
    for (const auto name : MODELS) states.Set(name, Find(name).ToJson());
    // The files in which chapters' beginnings lie stay on this device.
    auto beginnings = FromJsonText<ProgressSnapshotsModel>(states.At(BEGINNINGS), "The chapters' beginnings");
    for (auto& [chapter, beginning] : beginnings.Snapshots) {
        beginning = co_await ProgressSnapshot::Read(beginning, token);
    }
    states.Set(BEGINNINGS, ToJson(beginnings));
    co_return ToJson(states);
}

bool SaveStatesHelper::IsValid(const std::string& textData) {
    const auto states = Read(textData);
    return std::all_of(states.begin(), states.end(), [](const auto& state) {
        return std::find(std::begin(MODELS), std::end(MODELS), state.first) != std::end(MODELS);
    });
}

Task<> SaveStatesHelper::DeserializerAndApplySaveStates(std::string data, CancellationToken token) {
    const auto states = Read(data);
    for (const auto name : MODELS) {
        if (const auto* const state = states.Find(name)) Find(name).Check(*state);
    }
    for (const auto name : MODELS) {
        if (const auto* const state = states.Find(name)) Find(name).Overwrite(*state);
    }
    co_await Locator::Get<ISavePoints>()->Save(token);
}

}  // namespace game
