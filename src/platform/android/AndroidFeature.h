/*
 * Turns answers of the platform's objects on the phone into C++ values. Ask calls a method with a
 * callback, which passes the answer through ResultOf; that sorts out errors and hands the data to
 * Read. Read fills records, lists and optionals by calling itself, down to As for single values.
 * As is lenient and gives a default for what does not fit, while a missing record throws and fails
 * the task.
 */
#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cctype>
#include <functional>

#include "platform/android/ForeignObject.h"
#include "platform/sdk/VarnetResult.h"

/** How features of the platform talk to its objects on a phone. */
namespace game::android {

/** The value as a T. Null is an empty text, 0 or nothing. */
template <class T>
T As(const ForeignValue& value) {
    if constexpr (std::is_same_v<T, int64_t>) {
        // A number may arrive as an int where 64 bits are wanted, and get_if matches only the
        // exact type.
        if (const int* const number = std::get_if<int>(&value)) return *number;
    }
    const T* const found = std::get_if<T>(&value);
    return found ? *found : T{};
}
template <class T>
T FieldOf(const Foreign& object, const char* name) {
    return object ? As<T>(object->Field(name)) : T{};
}
/** A text itself, or an object's toString(). */
inline std::string TextOf(const ForeignValue& value) {
    const auto object = As<Foreign>(value);
    return As<std::string>(object ? object->Call("toString") : value);
}

inline void ForEach(const Foreign& list, const std::function<void(const ForeignValue& element)>& action) {
    // A null list counts as empty. The size is read once, so the action must not change the list.
    const int size = list ? As<int>(list->Call("size")) : 0;
    for (int i = 0; i < size; ++i) action(list->Call("get", {i}));
}
inline void ForEachEntry(const Foreign& map,
                         const std::function<void(const std::string& key, const Foreign& value)>& action) {
    // Unlike a null list in ForEach, a null map is an error.
    if (!map) throw std::invalid_argument("The platform's answer is no map");
    const auto iterator = As<Foreign>(As<Foreign>(map->Call("entrySet"))->Call("iterator"));
    while (As<bool>(iterator->Call("hasNext"))) {
        const auto entry = As<Foreign>(iterator->Call("next"));
        action(As<std::string>(entry->Call("getKey")), As<Foreign>(entry->Call("getValue")));
    }
}

inline std::optional<VarnetError> ErrorOf(const Foreign& result) {
    const auto error = FieldOf<Foreign>(result, "error");
    // A null result has no error either, which is why ResultOf checks for null first.
    if (!error) return std::nullopt;
    return VarnetError{FieldOf<int>(error, "code"), FieldOf<std::string>(error, "message")};
}

/** The phone's answer as a result. `read` makes the data of what it carries, which may be null. */
template <class T>
VarnetResult<T> ResultOf(const Foreign& result, const std::function<T(const ForeignValue& data)>& read) {
    if (!result) return VarnetError{VarnetError::Internal, "The platform has not answered"};
    if (const auto error = ErrorOf(result)) return *error;
    if constexpr (std::is_void_v<T>) {
        return {};
    } else {
        return read(result->Field("data"));
    }
}

/** The phone's value as a T. Its field "playerId" becomes a record's `PlayerID`; lists lose their null elements. */
template <class T>
T Read(const ForeignValue& from) {
    if constexpr (std::is_void_v<T>) {
        return;
    } else if constexpr (boost::describe::has_describe_members<T>::value) {
        const auto object = As<Foreign>(from);
        if (!object) throw std::invalid_argument("The platform's answer lacks a record");
        T record;
        using Members = boost::describe::describe_members<T, boost::describe::mod_public>;
        // Covers the public members that the record describes. A field of the wrong type gets its
        // default, but a null where a nested record is due throws.
        boost::mp11::mp_for_each<Members>([&](auto member) {
            std::string name = member.name;
            name[0] = static_cast<char>(std::tolower(name[0]));
            if (name.ends_with("ID")) name.back() = 'd';
            auto& value = record.*member.pointer;
            value = Read<std::decay_t<decltype(value)>>(object->Field(name));
        });
        return record;
    } else if constexpr (requires { typename T::value_type; } && !std::is_same_v<T, std::string>) {
        // Lists and optionals both have a value_type, and push_back tells them apart. A string has
        // both, which is why it is excluded above.
        T values;
        if constexpr (requires { values.push_back({}); }) {
            ForEach(As<Foreign>(from), [&](const ForeignValue& element) {
                const auto* const object = std::get_if<Foreign>(&element);
                // For texts and numbers `object` is a null pointer, and they are kept; a Foreign
                // that is itself null is dropped.
                if (!object || *object) values.push_back(Read<typename T::value_type>(element));
            });
        } else if (As<Foreign>(from)) {
            // A null leaves the optional empty, where a plain record would throw.
            values = Read<typename T::value_type>(from);
        }
        return values;
    } else {
        return As<T>(from);
    }
}

class AndroidFeature {
  protected:
    explicit AndroidFeature(Foreign sdk) : sdk_(std::move(sdk)) {}

    /** Calls a method that answers later. What cannot be understood of the answer fails the task. */
    template <class T>
    VarnetTask<T> Ask(const char* method, std::vector<ForeignValue> arguments,
                      std::type_identity_t<std::function<T(const ForeignValue& data)>> read = &Read<T>) const {
        const TaskSource<VarnetResult<T>> answered;
        // The callback goes last, so the phone's method has to take it there. It holds copies of
        // answered and read, as it may run after Ask has returned.
        arguments.push_back(std::make_shared<ForeignProxy>(
            ForeignProxy{"com.varnet.games.Callback", [answered, read](const std::string&, const ForeignValue& result) {
                             try {
                                 // An error reported by the platform completes the task with that
                                 // error; only an exception fails it.
                                 answered.Complete(ResultOf<T>(As<Foreign>(result), read));
                             } catch (...) {
                                 answered.Fail(std::current_exception());
                             }
                         }}));
        // If the call itself throws, the exception leaves Ask at once, and no task is returned.
        sdk_->Call(method, std::move(arguments));
        return answered.Task();
    }

    // Ask uses it unchecked, so it must not be null.
    const Foreign sdk_;
};

}  // namespace game::android
