#pragma once

#include "content/data/ContentModule.h"
#include "content/data/DataManager.h"
#include "content/data/StoryRecords.h"

namespace game {

/** What stands in for records that are missing. */
struct RecordSubstitutes {
    using Make = std::shared_ptr<void> (*)(IDataManager& store, const InteractiveFictionConfig& story,
                                           const std::string& identifier);
    /** The story's default record of this type. */
    std::string InteractiveFictionConfig::*DefaultTRN = nullptr;
    /** In place of handing out the default record, when there is one. */
    Make FromDefault = nullptr;
    /** When there is no record at all. */
    Make Fallback = nullptr;
};

/** A type of records that the catalogue loads at the start. */
struct RecordType {
    std::type_index Type;
    std::string RecordFilePaths::*File;
    Task<> (*Load)(std::shared_ptr<IDataManager> store, std::string path, CancellationToken token);
    RecordSubstitutes Substitutes;

    static std::vector<RecordType>& All();

    template <IData T>
    static bool Register(std::string RecordFilePaths::*file, RecordSubstitutes substitutes = {}) {
        All().push_back({typeid(T), file, &LoadRecords<T>, substitutes});
        return true;
    }

  private:
    /** A file that cannot be had or read is logged, and the game goes on with an empty collection. */
    template <IData T>
    static Task<> LoadRecords(std::shared_ptr<IDataManager> store, std::string path, CancellationToken token) {
        Records<T> records;
        try {
            const auto loaded = co_await LoadDataFile<Records<T>>(path, token);
            if (loaded) records = *loaded;
        } catch (const std::exception& error) {
            if (!token.IsCancelled()) LogMissing(typeid(T), error);
        }
        if (!token.IsCancelled()) store->UpdateData<T>(std::move(records));
    }
    static void LogMissing(std::type_index type, const std::exception& error);
};

/**
 * Puts a type of records into the catalogue, from a .cpp beside the type and inside namespace game. The second argument
 * is the member of RecordFilePaths that names its file; what may follow are its RecordSubstitutes:
 *
 *     REGISTER_RECORDS(Equipment, EquipmentFilePath)
 *     REGISTER_RECORDS(Location, LocationFilePath, {.DefaultTRN = &InteractiveFictionConfig::DefaultLocationTRN})
 */
#define REGISTER_RECORDS(Type, File, ...)                    \
    [[maybe_unused]] static const bool Type##IsInCatalogue = \
        ::game::RecordType::Register<Type>(&::game::RecordFilePaths::File __VA_OPT__(, ) __VA_ARGS__);

}  // namespace game
