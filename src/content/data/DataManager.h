#pragma once

#include <any>
#include <typeindex>

#include "engine/core/Format.h"
#include "framework/Data.h"
#include "framework/Debug.h"

namespace game {

/**
 * Records by TRN, in the order of their file. The file's key is the record's TRN, whatever the record says itself.
 * Records are shared: a change is seen by everybody.
 */
template <IData T>
using Records = OrderedMap<std::string, std::shared_ptr<T>>;

/** How missing records are replaced, by type. */
struct DataManagerConfig {
    using Substitute = std::function<std::shared_ptr<void>(const std::string& identifier)>;
    /** A new record, when nothing else can be found. */
    std::map<std::type_index, Substitute> Fallbacks;
    /** What makes a substitute out of the default record, in place of handing that out. */
    std::map<std::type_index,
             std::function<std::shared_ptr<void>(const std::string& identifier, const std::string& defaultTRN)>>
        DefaultBehaviourOverrides;
    std::map<std::type_index, std::string> DefaultTRNs;
};

/** There is no collection of this type: its file was never loaded. */
class MissingCollectionError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

/** All records of the content, by type and TRN. */
class IDataManager {
  public:
    virtual ~IDataManager() = default;

    /** Replaces the collection. Empty entries are dropped. */
    template <IData T>
    void UpdateData(Records<T> dataDictionary) {
        auto collection = std::make_unique<CollectionOf<T>>();
        for (auto& [trn, record] : dataDictionary) {
            if (!record) continue;
            record->TRN = trn;
            collection->All.Set(trn, std::move(record));
        }
        Store(typeid(T), std::move(collection));
    }
    template <IData T>
    void AddOrUpdateData(std::shared_ptr<T> data) {
        if (!data) return LogNull("update");
        if (!Find(typeid(T))) Store(typeid(T), std::make_unique<CollectionOf<T>>());
        const std::string trn = data->TRN;
        RecordsOf<T>()->Set(trn, std::move(data));
    }
    template <IData T>
    void RemoveData(const std::shared_ptr<T>& data) {
        if (!data) return LogNull("remove");
        if (auto* const records = RecordsOf<T>()) records->Remove(data->TRN);
    }

    /** The living collection. */
    template <IData T>
    const Records<T>& GetByType() {
        const auto* const records = RecordsOf<T>();
        if (!records) throw MissingCollectionError("There is no data collection for type " + NameOf(typeid(T)));
        return *records;
    }
    /** In the file's order; none when there is no record. */
    template <IData T>
    std::shared_ptr<T> GetFirstOrDefault() {
        const auto& records = GetByType<T>();
        return records.IsEmpty() ? nullptr : records.EntryAt(0).second;
    }
    template <IData T>
    bool ContainsTRN(const std::string& trn) {
        return GetByType<T>().Contains(trn);
    }

    /**
     * Never throws. A missing record is logged and replaced by the type's default one, the first one, or a new one;
     * none when the type has nothing of the kind.
     */
    template <IData T>
    std::shared_ptr<T> GetByTRN(const std::string& trn) {
        const auto* const records = RecordsOf<T>();
        const auto* const found = records ? records->Find(trn) : nullptr;
        return found ? *found : std::static_pointer_cast<T>(FindMissingDataSubstitute(typeid(T), trn));
    }

    virtual void Reset() = 0;

  protected:
    struct Collection {
        virtual ~Collection() = default;
        /** None when there is none. */
        virtual std::shared_ptr<void> Find(const std::string& trn) const = 0;
        virtual std::shared_ptr<void> First() const = 0;
    };
    static std::string NameOf(std::type_index type) { return boost::core::demangle(type.name()); }
    static void LogNull(const char* what);

    virtual Collection* Find(std::type_index type) = 0;
    virtual void Store(std::type_index type, std::unique_ptr<Collection> collection) = 0;
    virtual std::shared_ptr<void> FindMissingDataSubstitute(std::type_index type, const std::string& identifier) = 0;

  private:
    template <class T>
    struct CollectionOf : Collection {
        Records<T> All;
        std::shared_ptr<void> Find(const std::string& trn) const override {
            const auto* const record = All.Find(trn);
            return record ? *record : nullptr;
        }
        std::shared_ptr<void> First() const override { return All.IsEmpty() ? nullptr : All.EntryAt(0).second; }
    };
    template <class T>
    Records<T>* RecordsOf() {
        Collection* const collection = Find(typeid(T));
        return collection ? &static_cast<CollectionOf<T>*>(collection)->All : nullptr;
    }
};

class DataManager : public IDataManager {
  public:
    explicit DataManager(DataManagerConfig config) : config_(std::move(config)) {}
    void Reset() override { collections_.clear(); }

  protected:
    Collection* Find(std::type_index type) override;
    void Store(std::type_index type, std::unique_ptr<Collection> collection) override;
    std::shared_ptr<void> FindMissingDataSubstitute(std::type_index type, const std::string& identifier) override;

  private:
    /** Throws when there is nothing. */
    std::shared_ptr<void> GetFirstOrDefaultData(std::type_index type, const std::string& identifier);

    std::map<std::type_index, std::unique_ptr<Collection>> collections_;
    const DataManagerConfig config_;
};

}  // namespace game
