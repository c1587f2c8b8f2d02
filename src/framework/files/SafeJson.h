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

}  // namespace game
