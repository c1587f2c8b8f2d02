/*
 * Loads the catalogue of file paths and then, through it, the records of each registered type into
 * one DataManager. DataFilePathsInitializer has to finish first, for the loads find their paths in
 * what it registers, and the InteractiveFictionConfig has to be in the locator too. Types enter
 * the list through RecordType::Register, and each brings its file, its way into the store and its
 * substitutes. The store reaches the locator only after all loads have ended.
 */
#include "content/data/DataManagerInitializer.h"

#include "content/data/ContentModule.h"
#include "content/data/RecordType.h"
#include "content/records/InteractiveFictionConfig.h"

namespace game {

REGISTER_COMPONENT(DataFilePathsInitializer)
REGISTER_COMPONENT(DataManagerInitializer)

namespace {

// Translates what each record type says about substitutes into the tables by type that DataManager
// looks into. The functions share a box with a weak pointer, which they lock only when a record is
// missing.
std::shared_ptr<IDataManager> MakeDataManager(std::shared_ptr<const InteractiveFictionConfig> story) {
    // The store owns these functions, so they must not own the store.
    const auto store = std::make_shared<std::weak_ptr<IDataManager>>();
    DataManagerConfig config;
    for (const auto& [type, file, collection, put, isEmpty, substitutes] : RecordType::All()) {
        if (substitutes.DefaultTRN) config.DefaultTRNs[type] = (*story).*substitutes.DefaultTRN;
        if (const auto make = substitutes.FromDefault) {
            config.DefaultBehaviourOverrides[type] = [store, story, make](const auto& identifier, const auto&) {
                return make(*store->lock(), *story, identifier);
            };
        }
        if (const auto make = substitutes.Fallback) {
            config.Fallbacks[type] = [store, story, make](const auto& identifier) {
                return make(*store->lock(), *story, identifier);
            };
        }
    }
    // The manager keeps its config const, so the tables must be complete by now. The box is filled
    // right afterwards, before anybody can ask the store for a record.
    const auto manager = std::make_shared<DataManager>(std::move(config));
    *store = manager;
    return manager;
}

// Reads a type's file and insists on content where the type needs records. If the file turns out
// empty and TakeOlderAsset answers true, it is read once more; if it is still empty, the load
// fails with the path in the message.
Task<AnyAsset> LoadCollection(RecordType type, CancellationToken token) {
    const std::string path = DataFilePaths::PathOf(type.File);
    AnyAsset records = co_await LoadDataFile(type.Collection, path, token);
    // Looks at `records` by reference, so the second call judges what the second reading brought.
    // A cancelled load never counts as useless, for its records may be empty for that reason
    // alone.
    const auto isUseless = [&] {
        return !token.IsCancelled() && type.Substitutes.Need == RecordNeed::Records && type.IsEmpty(records);
    };
    const auto assets = Locator::Get<IAssetManager>();
    if (isUseless() && assets->TakeOlderAsset(assets->GetAssetDataTRNByPath(path))) {
        records = co_await LoadDataFile(type.Collection, path, token);
    }
    if (isUseless()) throw std::runtime_error("There is nothing in the content's data file \"" + path + "\"");
    co_return records;
}

/** A file that cannot be had or read is logged, and the game goes on with an empty collection if it can. */
Task<> LoadRecords(RecordType type, std::shared_ptr<IDataManager> store, CancellationToken token) {
    AnyAsset records;
    try {
        records = co_await LoadCollection(type, token);
    } catch (const std::exception& error) {
        // Only a type that needs nothing may fail quietly; for the others the error goes on to
        // whoever awaits the load.
        if (type.Substitutes.Need != RecordNeed::Nothing) throw;
        if (!token.IsCancelled()) {
            Debug::LogException(
                "The game goes on without its records of type " + boost::core::demangle(type.Type.name()),
                DebugChannels::RUNTIME_DATA, error);
        }
    }
    // After an error that was only logged, this passes on an asset that is still empty.
    if (!token.IsCancelled()) type.Put(*store, records);
}

// Made at first use, so that types can be registered while globals are still being initialised.
std::vector<RecordType>& AllTypes() {
    static std::vector<RecordType> all;
    return all;
}

}  // namespace

const std::vector<RecordType>& RecordType::All() { return AllTypes(); }

bool RecordType::Register(RecordType type) {
    AllTypes().push_back(type);
    // Makes the file's name known without a data type, since it holds a collection of records.
    return DataFilePaths::Know(type.File);
}

Task<> DataFilePathsInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    // The path is a constant because names can be looked up only once this very list is
    // registered.
    const auto paths = co_await LoadDataFile<OrderedMap<std::string, std::string>>(DataFilePaths::PATH, token);
    if (!token.IsCancelled()) Locator::Register(std::make_shared<DataFilePaths>(DataFilePaths{*paths}));
}

void DataFilePathsInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<DataFilePaths>();
}

Task<> DataManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto store = MakeDataManager(Locator::Get<InteractiveFictionConfig>());
    std::vector<Task<>> loads;
    // The loads run side by side and share the store, and each takes its own copy of the type. A
    // type registered after this loop is not loaded.
    for (const RecordType& type : RecordType::All()) loads.push_back(LoadRecords(type, store, token));
    co_await AwaitAll(loads);
    // Registering last keeps a half-filled store out of the locator; after a cancellation nothing
    // is registered.
    if (!token.IsCancelled()) Locator::Register(store);
}

void DataManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<IDataManager>();
}

}  // namespace game
