#pragma once

#include "engine/core/Json.h"
#include "engine/core/Task.h"
#include "framework/Game.h"
#include "ink/Value.h"

namespace game {

/**
 * Named JSON objects, through which the story keeps structured notes and exchanges them with the game. A path is a
 * JSONPath from the object's root, without "$": "inside.currentSpeaker", "soups[2]"; GetBlobKey also takes "*".
 */
class IBlobService {
  public:
    virtual ~IBlobService() = default;

    virtual bool Exists(const std::string& id) const = 0;
    /** A new empty blob; its id is unique. */
    virtual std::string CreateBlob() = 0;
    /** Whether there was one. */
    virtual bool DeleteBlob(const std::string& id) = 0;
    virtual void AddOrUpdateBlob(const std::string& id, json::object object) = 0;
    /** Fails when the file cannot be had. */
    virtual Task<> LoadBlobFile(std::string id, std::string trn, CancellationToken cancellationToken) = 0;
    /** None when there is no such blob. Valid until a blob comes or goes. */
    virtual const json::object* GetBlob(const std::string& id) const = 0;

    /** Replaces what is there, or makes the objects that lead there. Without such a blob, an error in the log. */
    virtual void SetValueOfBlob(const std::string& id, const std::string& path, json::value value) = 0;
    /** Path of the place that a path with "*" selects, by its number in order; none beyond the last. */
    virtual std::optional<std::string> GetBlobKey(const std::string& id, const std::string& path, int index) const = 0;
    /** Members or elements at the path; 0 when there is nothing. */
    virtual int GetBlobKeysCount(const std::string& id, const std::string& path) const = 0;

    /** The default when there is nothing, or null. Throws JsonError when it is something else than a T. */
    template <class T>
    T LoadValueOfBlob(const std::string& id, const std::string& path, T defaultValue = {}) const {
        const json::value* const value = Select(id, path);
        return value && !value->is_null() ? Convert<T>(*value) : std::move(defaultValue);
    }
    /** The members "0", "1", ... of the object at the path. */
    template <class T>
    std::vector<T> GetAssociativeList(const std::string& id, const std::string& path) const {
        std::vector<T> list;
        for (int i = 0; i < GetBlobKeysCount(id, path); ++i)
            list.push_back(LoadValueOfBlob<T>(id, path + "." + std::to_string(i)));
        return list;
    }
    /** An element of the array at the path. Throws when there is no array, or no such element. */
    template <class T>
    T BlobGetListEntry(const std::string& id, const std::string& path, int index) const {
        CheckListEntry(id, path, index);
        return LoadValueOfBlob<T>(id, path + "[" + std::to_string(index) + "]");
    }

    /** Everything, for saves. */
    virtual const OrderedMap<std::string, json::value>& GetAllBlobs() const = 0;
    virtual void SetAllBlobs(OrderedMap<std::string, json::value> blobs) = 0;

  protected:
    /** The value at the path. Throws JsonError when that is no path, or selects several places. */
    virtual const json::value* Select(const std::string& id, const std::string& path) const = 0;

  private:
    /** As readers of JSON do: numbers from texts, texts from numbers. */
    static bool ToBool(const json::value& value);
    static double ToNumber(const json::value& value);
    static std::string ToText(const json::value& value);
    void CheckListEntry(const std::string& id, const std::string& path, int index) const;

    template <class T>
    static T Convert(const json::value& value) {
        if constexpr (std::is_same_v<T, bool>) {
            return ToBool(value);
        } else if constexpr (std::is_integral_v<T>) {
            return static_cast<T>(std::llrint(ToNumber(value)));
        } else if constexpr (std::is_floating_point_v<T>) {
            return static_cast<T>(ToNumber(value));
        } else if constexpr (std::is_same_v<T, std::string>) {
            return ToText(value);
        } else {
            return FromJson<T>(value);
        }
    }
};

/** What a value of the story looks like in a blob: a list is an object with a member for each item. */
json::value ToBlobValue(const ink::Value& value);

}  // namespace game
