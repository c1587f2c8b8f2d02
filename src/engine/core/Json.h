#pragma once

#include <array>
#include <boost/describe.hpp>
#include <boost/json/monotonic_resource.hpp>
#include <boost/json/value.hpp>
#include <charconv>
#include <concepts>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/JsonWriter.h"
#include "engine/core/OrderedMap.h"

/**
 * Records and JSON. A type lists its members once,
 *
 *     struct Item { std::string NameLocKey; int Cost = 0; };
 *     BOOST_DESCRIBE_STRUCT(Item, (), (NameLocKey, Cost))
 *
 * and can be read, written, compared and shown. Reading looks for a member's exact name first, then for the name in any
 * case; unknown members are ignored, absent ones keep the value they have. Writing keeps the listed order and gives
 * identical text for identical content. A member that is forgotten in the list stops the build, unless the record has
 * constructors. Those that are not for files are counted: `static constexpr int NOT_IN_FILES = 2;`
 */
namespace engine {

namespace json = boost::json;

/** Names the place in the document: "Traits[2].Amount: expected a number, found a text". */
class JsonError : public std::runtime_error {
  public:
    explicit JsonError(std::string problem);
    ~JsonError() override;
    JsonError In(std::string_view place) const;

  private:
    JsonError(std::string place, std::string problem);
    std::string place_, problem_;
};

/** `name` is for the error, which also says line and column. */
json::value ParseJson(std::string_view text, std::string_view name, json::storage_ptr storage = {});

/** Specialize this for types whose form in files is special: Read(const json::value&, T&), Write(JsonWriter&, const
 * T&). */
template <class T>
struct JsonForm;

template <class T>
void ReadJson(const json::value& from, T& into);
template <class T>
void WriteJson(JsonWriter& writer, const T& value);

template <class T>
T FromJson(const json::value& from) {
    T value{};
    ReadJson(from, value);
    return value;
}
/**
 * `name` stands in front of the error. An empty text, or null, is nothing: a std::optional or std::shared_ptr can hold
 * that, for other types it is an error.
 */
template <class T>
T FromJsonText(std::string_view text, std::string_view name);
template <class T>
std::string ToJson(const T& value, JsonStyle style = JsonStyle::Compact) {
    JsonWriter writer(style);
    WriteJson(writer, value);
    return writer.Take();
}

/** Collects members whose exact names no record has, while a check reads on this thread; else null. */
inline thread_local std::vector<std::string>* strangeMembers = nullptr;

/** The declared name of an enumerator; its number when it has none. */
template <class E>
std::string EnumName(E value) {
    const char* name = boost::describe::enum_to_string(value, "");
    return *name ? name : std::to_string(static_cast<std::underlying_type_t<E>>(value));
}
/** Finds an enumerator by its name, in upper or lower case, or by its number. */
template <class E>
std::optional<E> EnumFromName(std::string_view name);

// ---------------------------------------------------------------------------------------------------------------------

namespace detail {

[[noreturn]] void FailJson(std::string_view expected, const json::value& found);
bool SameIgnoringCase(std::string_view a, std::string_view b);
int64_t ReadInteger(const json::value& from, int64_t least, uint64_t most);
double ReadDouble(const json::value& from);
void ReadText(const json::value& from, std::string& into);

template <class T>
concept Described = boost::describe::has_describe_members<T>::value;
template <class T>
concept HasForm = requires(const json::value& from, T& into) {
    JsonForm<T>::Read(from, into);
};

template <class T>
using MembersOf = boost::describe::describe_members<T, boost::describe::mod_public | boost::describe::mod_inherited>;

/** Stands for a value of any type, except for the records that this one is built on: their members count one by one. */
template <class Record, size_t Place>
struct AnyMember {
    template <class T>
    requires(!std::is_base_of_v<T, Record>) operator T() const;
};
template <class Record, size_t... Places>
constexpr bool HasRoomFor(std::index_sequence<Places...>) {
    return requires { Record{AnyMember<Record, Places>()...}; };
}
/** Whether a record lists and counts just the members that it has. With constructors it can have any. */
template <class T>
constexpr bool ListsAllMembers() {
    constexpr size_t unlisted = [] {
        if constexpr (requires { T::NOT_IN_FILES; }) return T::NOT_IN_FILES;
        return 0;
    }();
    constexpr size_t count = boost::mp11::mp_size<MembersOf<T>>() + unlisted;
    return !std::is_aggregate_v<T> ||
           (HasRoomFor<T>(std::make_index_sequence<count>()) && !HasRoomFor<T>(std::make_index_sequence<count + 1>()));
}
template <class T>
concept WhollyDescribed = Described<T> && ListsAllMembers<T>();

/** How a record's member is read. */
struct MemberReader {
    std::string_view Name;
    void (*Read)(const json::value& from, void* record);
};
/** None when there is no such member. */
const MemberReader* FindMember(std::span<const MemberReader> members, std::string_view name);
/** Errors name the member. */
void ReadMember(const MemberReader& member, const json::value& from, void* record);
void ReadMembers(std::span<const MemberReader> members, const json::object& from, void* record);

template <class T, class Member>
void ReadInto(const json::value& from, void* record) {
    ReadJson(from, static_cast<T*>(record)->*Member::pointer);
}
template <class T, template <class...> class List, class... Members>
constexpr std::array<MemberReader, sizeof...(Members)> ReadersOf(List<Members...>) {
    return {{{Members::name, &ReadInto<T, Members>}...}};
}
template <class T>
constexpr auto readersOf = ReadersOf<T>(MembersOf<T>());

template <class List>
void ReadList(const json::value& from, List& into) {
    into.clear();
    if (from.is_null()) return;
    if (!from.is_array()) FailJson("a list", from);
    const auto& array = from.get_array();
    into.reserve(array.size());
    for (size_t i = 0; i < array.size(); ++i) {
        try {
            into.emplace_back(FromJson<typename List::value_type>(array[i]));
        } catch (const JsonError& error) {
            throw error.In("[" + std::to_string(i) + "]");
        }
    }
}

template <class Key>
Key KeyFromText(std::string_view text) {
    if constexpr (std::is_enum_v<Key>) {
        if (const auto key = EnumFromName<Key>(text)) return *key;
        throw JsonError("unknown name \"" + std::string(text) + "\"");
    } else if constexpr (std::is_integral_v<Key>) {
        Key key{};
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), key);
        if (error != std::errc() || end != text.data() + text.size()) throw JsonError("expected a number as the name");
        return key;
    } else {
        return Key(text);
    }
}
template <class Key>
decltype(auto) KeyToText(const Key& key) {
    if constexpr (std::is_enum_v<Key>) {
        return EnumName(key);
    } else if constexpr (std::is_integral_v<Key>) {
        return std::to_string(key);
    } else {
        return (key);
    }
}

template <class T>
constexpr bool isList = false;
template <class T>
constexpr bool isList<std::vector<T>> = true;
template <class T>
constexpr bool isOptional = false;
template <class T>
constexpr bool isOptional<std::optional<T>> = true;
template <class T>
constexpr bool isOptional<std::shared_ptr<T>> = true;
template <class T>
T& Make(std::optional<T>& value) {
    return value.emplace();
}
template <class T>
T& Make(std::shared_ptr<T>& value) {
    return *(value = std::make_shared<T>());
}
template <class T>
constexpr bool isMap = false;
template <class K, class V>
constexpr bool isMap<OrderedMap<K, V>> = true;

}  // namespace detail

/** Whether values of this type can be both read and written. For a record this only says that it is described. */
template <class T>
constexpr bool HasJson = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
                         std::is_same_v<T, json::value> || detail::Described<T> ||
                         (detail::HasForm<T> &&
                          requires(JsonWriter & writer, const T& value) { JsonForm<T>::Write(writer, value); });
template <class T>
constexpr bool HasJson<std::vector<T>> = HasJson<T>;
template <class T>
constexpr bool HasJson<std::optional<T>> = HasJson<T>;
template <class T>
constexpr bool HasJson<std::shared_ptr<T>> = HasJson<T>;
template <class K, class V>
constexpr bool HasJson<OrderedMap<K, V>> = HasJson<V>;

template <class T>
T FromJsonText(std::string_view text, std::string_view name) {
    const bool isEmpty = text.find_first_not_of(" \t\r\n") == std::string_view::npos;
    json::monotonic_resource storage;
    const json::value document = isEmpty ? json::value() : ParseJson(text, name, &storage);
    try {
        if (!detail::isOptional<T> && document.is_null()) throw JsonError("there is nothing in it");
        return FromJson<T>(document);
    } catch (const JsonError& error) {
        throw JsonError(std::string(name) + ": " + error.what());
    }
}

template <class E>
std::optional<E> EnumFromName(std::string_view name) {
    std::optional<E> found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto enumerator) {
        if (!found && detail::SameIgnoringCase(name, enumerator.name)) found = enumerator.value;
    });
    if (found) return found;
    std::underlying_type_t<E> number{};
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    if (error == std::errc() && end == name.data() + name.size()) return static_cast<E>(number);
    return std::nullopt;
}

template <class T>
void ReadJson(const json::value& from, T& into) {
    if constexpr (detail::HasForm<T>) {
        JsonForm<T>::Read(from, into);
    } else if constexpr (std::is_same_v<T, json::value>) {
        into = from;
    } else if constexpr (detail::isOptional<T>) {
        if (from.is_null()) {
            into.reset();
        } else {
            ReadJson(from, into ? *into : detail::Make(into));
        }
    } else if constexpr (std::is_same_v<T, std::string>) {
        detail::ReadText(from, into);
    } else if constexpr (detail::isList<T>) {
        detail::ReadList(from, into);
    } else if constexpr (detail::isMap<T>) {
        if (from.is_null()) return into.Clear();
        if (!from.is_object()) detail::FailJson("an object", from);
        for (const auto& [key, value] : from.get_object()) {
            try {
                ReadJson(value, into[detail::KeyFromText<typename T::Lookup>(key)]);
            } catch (const JsonError& error) {
                throw error.In(key);
            }
        }
    } else if (from.is_null()) {
        return;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (!from.is_bool()) detail::FailJson("true or false", from);
        into = from.get_bool();
    } else if constexpr (std::is_enum_v<T>) {
        if (from.is_string()) {
            const auto value = EnumFromName<T>(from.get_string());
            if (!value) detail::FailJson("one of the known names", from);
            into = *value;
        } else {
            into = static_cast<T>(detail::ReadInteger(from, INT64_MIN, INT64_MAX));
        }
    } else if constexpr (std::is_integral_v<T>) {
        using Limits = std::numeric_limits<T>;
        into = static_cast<T>(detail::ReadInteger(from, Limits::min(), Limits::max()));
    } else if constexpr (std::is_floating_point_v<T>) {
        into = static_cast<T>(detail::ReadDouble(from));
    } else {
        static_assert(detail::WhollyDescribed<T>,
                      "Describe all members (BOOST_DESCRIBE_STRUCT, NOT_IN_FILES), or give the type a JsonForm");
        if (!from.is_object()) detail::FailJson("an object", from);
        detail::ReadMembers(detail::readersOf<T>, from.get_object(), &into);
    }
}

template <class T>
void WriteJson(JsonWriter& writer, const T& value) {
    if constexpr (requires { JsonForm<T>::Write(writer, value); }) {
        JsonForm<T>::Write(writer, value);
    } else if constexpr (detail::isOptional<T>) {
        value ? WriteJson(writer, *value) : writer.Null();
    } else if constexpr (std::is_same_v<T, bool>) {
        writer.Bool(value);
    } else if constexpr (std::is_enum_v<T>) {
        writer.Integer(static_cast<int64_t>(value));
    } else if constexpr (std::is_integral_v<T>) {
        writer.Integer(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        writer.Float(value);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        writer.Text(value);
    } else if constexpr (std::is_same_v<T, json::value>) {
        writer.Value(value);
    } else if constexpr (detail::isList<T>) {
        writer.BeginList();
        for (const auto& element : value) WriteJson(writer, element);
        writer.EndList();
    } else if constexpr (detail::isMap<T>) {
        writer.BeginObject();
        for (const auto& [key, element] : value) {
            writer.Key(detail::KeyToText(key));
            WriteJson(writer, element);
        }
        writer.EndObject();
    } else {
        static_assert(detail::WhollyDescribed<T>,
                      "Describe all members (BOOST_DESCRIBE_STRUCT, NOT_IN_FILES), or give the type a JsonForm");
        writer.BeginObject();
        boost::mp11::mp_for_each<detail::MembersOf<T>>([&](auto member) {
            writer.Key(member.name);
            WriteJson(writer, value.*member.pointer);
        });
        writer.EndObject();
    }
}

}  // namespace engine
