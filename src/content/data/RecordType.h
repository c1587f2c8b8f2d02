#pragma once

#include "content/assets/AnyAsset.h"
#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"

namespace game {

/** File: one that can be read, and may be empty. */
enum class RecordNeed { Nothing, File, Records };

/** What stands in for records that are missing. */
struct RecordSubstitutes {
    using Make = std::shared_ptr<void> (*)(IDataManager& store, const InteractiveFictionConfig& story,
                                           const std::string& identifier);
    /** The story's default record of this type. */
    std::string InteractiveFictionConfig::*DefaultTRN = nullptr;
    /** Makes a substitute out of the default record, in place of handing that out. */
    Make FromDefault = nullptr;
    /** Makes a substitute when there is no record at all. */
    Make Fallback = nullptr;
    /** Without it the game does not start. */
    RecordNeed Need = RecordNeed::Nothing;
};

/** A type of records that the catalogue loads at the start. */
struct RecordType {
    std::type_index Type;
    /** Its name in DataFilePaths. */
    const char* File;
    AssetType Collection;
    /** Puts the collection into the store; an empty one when nothing could be loaded. */
    void (*Put)(IDataManager& store, const AnyAsset& collection);
    bool (*IsEmpty)(const AnyAsset& collection);
    RecordSubstitutes Substitutes;

    static const std::vector<RecordType>& All();
    static bool Register(RecordType type);

    template <IData T>
    static RecordType Of(const char* file, RecordSubstitutes substitutes = {}) {
        const auto put = [](IDataManager& store, const AnyAsset& collection) {
            const auto records = collection.As<Records<T>>();
            store.UpdateData<T>(records ? *records : Records<T>());
        };
        const auto isEmpty = [](const AnyAsset& collection) { return collection.As<Records<T>>()->IsEmpty(); };
        return {typeid(T), file, AssetType::Of<Records<T>>(), put, isEmpty, substitutes};
    }
};

/**
 * Puts a type of records into the catalogue, from a .cpp beside the type and inside namespace game. The second argument
 * is what the season's data-filepaths call its file; what may follow are its RecordSubstitutes:
 *
 *     REGISTER_RECORDS(Equipment, "EquipmentFilePath")
 *     REGISTER_RECORDS(Location, "LocationFilePath", {.DefaultTRN = &InteractiveFictionConfig::DefaultLocationTRN})
 */
#define REGISTER_RECORDS(Type, File, ...)                    \
    [[maybe_unused]] static const bool Type##IsInCatalogue = \
        ::game::RecordType::Register(::game::RecordType::Of<Type>(File __VA_OPT__(, ) __VA_ARGS__));

}  // namespace game
