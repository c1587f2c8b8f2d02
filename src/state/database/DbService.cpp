/*
 * Implements the text database: parsing, change events and the content's initial state. The
 * initializer reads that state from an asset, registers it as InitialDb and builds DbService on
 * the map inside DbModel, so service and model work on the same data. DbModel fills in absent keys
 * from InitialDb after each reset or overwrite, and values already there win.
 */
#include "state/database/DbService.h"

#include <algorithm>

#include "content/assets/IAssetManager.h"
#include "content/data/DataFilePaths.h"
#include "engine/core/Pattern.h"
#include "framework/TextCase.h"
#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "state/models/DbModel.h"

namespace game {

REGISTER_COMPONENT(DbServiceInitializer)

namespace {

// The whole text has to be the number. "12" passes, while "12a", " 12", an empty text and a number
// out of range fail. After "12a" `value` holds 12 all the same, so it counts only when true is
// returned.
template <class Number>
bool ParseNumber(const std::string& text, Number& value) {
    const char* const end = text.data() + text.size();
    const auto parsed = std::from_chars(text.data(), end, value);
    return parsed.ec == std::errc() && parsed.ptr == end;
}

// Does nothing while no InitialDb is registered, as when a model is reset before the initializer
// has run. It writes to the map directly, so no listener hears of these values.
void AddInitialState(IDbService::State& database) {
    const auto initial = Locator::Find<InitialDb>();
    if (!initial) return;
    for (const auto& [key, value] : initial->State) {
        if (!database.Contains(key)) database.Set(key, value);
    }
}

}  // namespace

bool IDbService::Parse(const std::string& text, bool& value) {
    // `value` is false for "false" and for a text that is no bool, such as "0"; only the returned
    // value tells them apart.
    value = EqualsIgnoringCase(text, "true");
    return value || EqualsIgnoringCase(text, "false");
}
bool IDbService::Parse(const std::string& text, int& value) { return ParseNumber(text, value); }
bool IDbService::Parse(const std::string& text, int64_t& value) { return ParseNumber(text, value); }
bool IDbService::Parse(const std::string& text, float& value) { return ParseNumber(text, value); }
bool IDbService::Parse(const std::string& text, std::string& value) {
    value = text;
    return true;
}

void IDbService::LogMissing(const std::string& key, const std::string& defaultValue) {
    Debug::LogWarning(Format("Could not find the key '{0}'. Returning default value: {1}.", key, defaultValue),
                      DebugChannels::APP_LIFE_CYCLE);
}
void IDbService::LogMismatch(const std::string& key, const std::string& text, const std::string& defaultValue) {
    Debug::LogError(Format("The value of the key '{0}' is of another type. Could not cast the value {1}. Returning "
                           "default value: {2}",
                           key, text, defaultValue),
                    DebugChannels::APP_LIFE_CYCLE);
}

Connection DbService::RegisterListenerWithFilter(const std::string& regexPattern, DbValueUpdatedEvent callback) {
    // The pattern is built once and travels with the listener, instead of being built again at
    // every save.
    return RegisterListener([pattern = Pattern(regexPattern), callback = std::move(callback)](
                                const std::string& key, const std::string& oldValue, const std::string& newValue) {
        if (!pattern.Find(key).empty()) callback(key, oldValue, newValue);
    });
}

std::vector<std::string> DbService::FilterKeys(const std::string& pattern) const {
    const Pattern wanted(pattern);
    std::vector<std::string> keys;
    for (const auto& [key, value] : database_) {
        if (!wanted.Find(key).empty()) keys.push_back(key);
    }
    return keys;
}

void DbService::SetDbState(State state) {
    // Fills the map the service refers to, so its owner sees the new state as well. Initial values
    // are not added here: a key absent from `state` is absent afterwards.
    database_ = std::move(state);
    OnStateReplaced.Notify();
}

void DbService::Save(const std::string& key, const std::string& value) {
    // Listeners may change the database, and the caller's texts may lie in it.
    const std::string writtenKey = key, newValue = value;
    // A new key is first created with an empty text, hence the empty old value. The map is up to
    // date before anyone is told, so a listener that loads the key gets the new value.
    const std::string oldValue = std::exchange(database_[key], newValue);
    onDbValueUpdated_.Notify(writtenKey, oldValue, newValue);
}

// ---- DbModel

void DbModel::Reset() {
    BaseModel::Reset();
    AddInitialState(Database);
}
void DbModel::Overwrite(DbModel model) {
    BaseModel::Overwrite(std::move(model));
    AddInitialState(Database);
}

// Sums up what is owned or claimed as one text that does not depend on the order of the map. With
// "inventory.key" at "2" and "achievements.status.first" at "claimed" it is a list of
// "achievements.status.first claimed" and "inventory.key 2". An item at "0" counts like one that
// was never there.
std::string DbModel::JourneyPlace() const {
    // Newer content adds what nobody has yet, and each device in an order of its own.
    std::vector<std::string> own;
    for (const auto& [key, value] : Database) {
        const bool isOwned = key.starts_with("inventory.") && value != "0";
        const bool isTaken = key.starts_with("achievements.") && value == "claimed";
        if (isOwned || isTaken) own.push_back(key + " " + value);
    }
    std::ranges::sort(own);
    return ToJson(own);
}

// ---- DbServiceInitializer

Task<> DbServiceInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto assets = Locator::Get<IAssetManager>();
    const std::string path = DataFilePath<"DbStoreFilePath">();
    const auto content =
        co_await assets->GetAsset<OrderedMap<std::string, json::value>>(assets->GetAssetDataTRNByPath(path), token);
    if (token.IsCancelled()) co_return;

    const auto initial = std::make_shared<InitialDb>();
    // Without content the initial state is empty, but it is registered all the same.
    if (content) {
        for (const auto& [key, value] : *content) {
            // Strings are taken bare because ToJson would put quotes around them. A number such as
            // 5 becomes "5", which Parse can read.
            initial->State.Set(key, value.is_string() ? std::string(value.get_string())
                                    : value.is_bool() ? ToText(value.get_bool())
                                                      : ToJson(value));
        }
    }
    // Has to come before AddInitialState, which looks the initial state up in the locator.
    Locator::Register(initial);
    auto& database = Model<DbModel>().Database;
    AddInitialState(database);
    Locator::Register<IDbService>(std::make_shared<DbService>(database));
}

void DbServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    // Others may still hold the service after it has left the locator; from here on their saves
    // reach none of the earlier listeners.
    Locator::Get<IDbService>()->ClearAllListeners();
    Locator::Unregister<InitialDb>();
    Locator::Unregister<IDbService>();
}

}  // namespace game
