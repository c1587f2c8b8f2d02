#include "content/data/DataManagerInitializer.h"

#include "content/data/RecordType.h"

namespace game {

REGISTER_COMPONENT(DataFilePathsInitializer)
REGISTER_COMPONENT(DataManagerInitializer)

namespace {

std::shared_ptr<IDataManager> MakeDataManager(std::shared_ptr<const InteractiveFictionConfig> story) {
    // The store owns these functions, so they must not own the store.
    const auto store = std::make_shared<std::weak_ptr<IDataManager>>();
    DataManagerConfig config;
    for (const auto& [type, file, load, substitutes] : RecordType::All()) {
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
    const auto manager = std::make_shared<DataManager>(std::move(config));
    *store = manager;
    return manager;
}

}  // namespace

std::vector<RecordType>& RecordType::All() {
    static std::vector<RecordType> all;
    return all;
}

void RecordType::LogMissing(std::type_index type, const std::exception& error) {
    Debug::LogException("The game goes on without its records of type " + boost::core::demangle(type.name()),
                        DebugChannels::RUNTIME_DATA, error);
}

Task<> DataFilePathsInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto paths = co_await LoadDataFile<DataFilePaths>(DataFilePaths::PATH, token);
    if (!token.IsCancelled()) Locator::Register(std::make_shared<DataFilePaths>(*paths));
}

void DataFilePathsInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<DataFilePaths>();
}

Task<> DataManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto store = MakeDataManager(Locator::Get<InteractiveFictionConfig>());
    const auto paths = Locator::Get<DataFilePaths>();
    std::vector<Task<>> loads;
    for (const RecordType& type : RecordType::All()) loads.push_back(type.Load(store, (*paths).*type.File, token));
    co_await AwaitAll(loads);
    if (!token.IsCancelled()) Locator::Register(store);
}

void DataManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<IDataManager>();
}

}  // namespace game
