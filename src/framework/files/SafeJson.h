#pragma once

#include "engine/core/Json.h"
#include "framework/Debug.h"

namespace game {

/**
 * The form of records that may be damaged without harm to the rest of their file: they are logged and read as none.
 *
 *     template <>
 *     struct engine::JsonForm<std::shared_ptr<game::Hat>> : game::SafeObjectConverter<game::Hat> {};
 */
template <class T>
struct SafeObjectConverter {
    static void Read(const json::value& from, std::shared_ptr<T>& into) {
        into.reset();
        if (from.is_null()) return;
        try {
            into = std::make_shared<T>(FromJson<T>(from));
        } catch (const JsonError& e) {
            Debug::LogError(std::string("Error deserializing object: ") + e.what(), DebugChannels::FILES);
        }
    }
    static void Write(JsonWriter& writer, const std::shared_ptr<T>& value) {
        value ? WriteJson(writer, *value) : writer.Null();
    }
};

/** The form of lists that do without their damaged entries. */
template <class T>
struct SafeArrayConverter {
    static void Read(const json::value& from, std::vector<T>& into) {
        if (!from.is_array()) engine::detail::FailJson("a list", from);
        into.clear();
        std::string report;
        for (const auto& entry : from.get_array()) {
            try {
                into.push_back(FromJson<T>(entry));
            } catch (const JsonError& e) {
                report += std::string(e.what()) + "\n";
            }
        }
        if (!report.empty()) Debug::LogError("Error deserializing object: \n" + report, DebugChannels::FILES);
    }
    static void Write(JsonWriter& writer, const std::vector<T>& value) { WriteJson(writer, value); }
};

/** A map by names of which a newer file may know more: those that we do not know are left out, and damaged entries. */
template <class Key, class Value>
struct KnownKeys : OrderedMap<Key, Value> {
    using OrderedMap<Key, Value>::OrderedMap;
};

}  // namespace game

// Inside of the namespace: clang does not find partial specializations in precompiled headers otherwise.
namespace engine {

template <class Key, class Value>
struct JsonForm<game::KnownKeys<Key, Value>> {
    static void Read(const json::value& from, game::KnownKeys<Key, Value>& into) {
        if (from.is_null()) return into.Clear();
        if (!from.is_object()) detail::FailJson("an object", from);
        for (const auto& [key, value] : from.get_object()) {
            const auto known = EnumFromName<Key>(key);
            if (!known && strangeMembers) strangeMembers->emplace_back(key);
            if (!known) continue;
            try {
                into.Set(*known, FromJson<Value>(value));
            } catch (const JsonError& error) {
                game::Debug::LogError(std::string("Error deserializing object: ") + error.In(key).what(),
                                      game::DebugChannels::FILES);
            }
        }
    }
    static void Write(JsonWriter& writer, const game::KnownKeys<Key, Value>& value) {
        WriteJson(writer, static_cast<const OrderedMap<Key, Value>&>(value));
    }
};

}  // namespace engine
