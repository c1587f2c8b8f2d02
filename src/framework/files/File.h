#pragma once

#include <any>
#include <memory>
#include <string>
#include <typeindex>

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** A file's content. Shared, so that nobody copies it; never null. */
using Bytes = std::shared_ptr<const std::string>;

/** What was read or written: the address as it was given, the value, and the bytes that stand for it. */
template <class T>
struct File {
    File(std::string uri, T data, game::Bytes bytes)
        : Uri(std::move(uri)), Data(std::move(data)), Bytes(std::move(bytes)) {}

    std::string Uri;
    T Data;
    game::Bytes Bytes;
};

/** The type that a serializer is to make, and what it needs to know of it. */
struct DataType {
    std::type_index Id;
    /** Null when the type has no form in JSON. On any thread; `name` is for the error. */
    std::any (*FromJson)(std::string_view text, std::string_view name);

    template <class T>
    static DataType Of() {
        DataType type{typeid(T), nullptr};
        if constexpr (HasJson<T>) {
            type.FromJson = [](std::string_view text, std::string_view name) {
                return std::any(FromJsonText<T>(text, name));
            };
        }
        return type;
    }
};

/** A value that a serializer is to write; valid until its task ends. */
class DataView {
  public:
    template <class T>
    explicit DataView(const T& value) : value_(&value), type_(typeid(T)) {
        if constexpr (HasJson<T>) {
            toJson_ = [](const void* value, JsonStyle style) {
                return engine::ToJson(*static_cast<const T*>(value), style);
            };
        }
    }

    /** std::invalid_argument when the value has another type. */
    template <class T>
    const T& As() const {
        if (type_ != typeid(T)) Fail();
        return *static_cast<const T*>(value_);
    }
    /** std::invalid_argument when the type has no form in JSON. */
    std::string ToJson(JsonStyle style) const {
        if (!toJson_) Fail();
        return toJson_(value_, style);
    }

  private:
    [[noreturn]] void Fail() const;

    const void* value_;
    std::type_index type_;
    std::string (*toJson_)(const void* value, JsonStyle style) = nullptr;
};

}  // namespace game
