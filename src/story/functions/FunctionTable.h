#pragma once

#include <tuple>

#include "framework/services/Locator.h"
#include "story/functions/SceneFunction.h"

/**
 * How functions are written: name, arguments, and what it does. The types that the effect takes say what the story has
 * to give. It only runs when all of them fit; otherwise the function fails with a message that names the argument.
 *
 *     static const FunctionTable actors{
 *         Queued("ActorDestroyExternal", {"uid"}, [](std::string uid) { Actors().DestroyActor(uid); }),
 *         Instant("ActorExistsExternal", {"uid"}, [](std::string uid) { return Actors().ActorExists(uid); }),
 *     };
 *
 * An effect that waits returns a Task<>; one that has to know when to stop takes a CancellationToken last.
 */
namespace game {

/** TRN of the record that the story names by a list with one item. Empty when there is no such record. */
struct Trn : std::string {
    using std::string::string;
    Trn(std::string trn) : std::string(std::move(trn)) {}
};
/** A text that may be empty; a std::string never is. */
struct Text : std::string {
    using std::string::string;
    Text(std::string text) : std::string(std::move(text)) {}
};

struct ArgumentName {
    ArgumentName(const char* name, const char* message = nullptr, std::string texts = {})
        : Name(name), Message(message), Texts(std::move(texts)) {}
    const char* Name;
    /** The error when the argument does not fit; null for a sentence with its name. */
    const char* Message;
    /** See SceneFunction::ParameterTexts. */
    std::string Texts;
};

/**
 * For functions that also take other values than a list: the TRN that its one item stands for. Throws for anything
 * else.
 */
Trn ReadTrn(const StoryValue& value, const ArgumentName& argument);

namespace detail {

struct Signature {
    std::vector<ArgumentName> Names;
    /** How many arguments a call needs. */
    size_t Required = 0;
    /** The error when a call has fewer. */
    std::string TooFew;
};

/** A call that is being read, from left to right. */
struct CallReader {
    const Signature& Expected;
    const StoryValues& Values;
    const CancellationToken& Token;
    size_t Next = 0;
};

/** Each kind of argument: what ink converts to, and what it becomes. Reading throws when the value does not fit. */
template <class T>
struct Argument;

#define STORY_ARGUMENT(Type, Kind)                                               \
    template <>                                                                  \
    struct Argument<Type> {                                                      \
        static constexpr auto PARAMETER = ink::Story::Parameter::Kind;           \
        static Type Read(const StoryValue& value, const ArgumentName& argument); \
    };
STORY_ARGUMENT(std::string, String)
STORY_ARGUMENT(Text, String)
STORY_ARGUMENT(bool, Boolean)
STORY_ARGUMENT(float, Float)
STORY_ARGUMENT(int, Integer)
STORY_ARGUMENT(Trn, List)
STORY_ARGUMENT(ink::List, List)
STORY_ARGUMENT(StoryValue, Any)
#undef STORY_ARGUMENT

template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};

template <class T>
T ReadNext(CallReader& call) {
    if constexpr (std::is_same_v<T, CancellationToken>) {
        return call.Token;
    } else {
        const size_t place = call.Next++;
        const ArgumentName& name = call.Expected.Names[place];
        if constexpr (IsOptional<T>::value) {
            return place < call.Values.size() ? T(Argument<typename T::value_type>::Read(call.Values[place], name))
                                              : T();
        } else {
            return Argument<T>::Read(call.Values[place], name);
        }
    }
}

template <class T>
void AddParameter(std::vector<ink::Story::Parameter>& parameters, size_t& required) {
    if constexpr (IsOptional<T>::value) {
        parameters.push_back(Argument<typename T::value_type>::PARAMETER);
    } else if constexpr (!std::is_same_v<T, CancellationToken>) {
        parameters.push_back(Argument<T>::PARAMETER);
        required = parameters.size();
    }
}

template <class Result, class... Taken>
Task<StoryValue> Run(std::shared_ptr<const Signature> expected, Result (*effect)(Taken...), StoryValues values,
                     CancellationToken token) {
    if (values.size() < expected->Required) throw std::invalid_argument(expected->TooFew);
    [[maybe_unused]] CallReader call{*expected, values, token};
    std::tuple<Taken...> taken{ReadNext<Taken>(call)...};
    if constexpr (std::is_void_v<Result>) {
        std::apply(effect, std::move(taken));
        co_return StoryValue();
    } else if constexpr (std::is_same_v<Result, Task<>>) {
        co_await std::apply(effect, std::move(taken));
        co_return StoryValue();
    } else {
        co_return StoryValue(std::apply(effect, std::move(taken)));
    }
}

template <class Result, class... Taken>
SceneFunction MakeFunction(SceneFunction::Mode when, const char* id, std::vector<ArgumentName> names,
                           Result (*effect)(Taken...), const char* tooFew) {
    SceneFunction function{.Id = id, .When = when};
    size_t required = 0;
    (AddParameter<Taken>(function.Parameters, required), ...);
    if (names.size() != function.Parameters.size()) throw std::logic_error(function.Id + ": an argument has no name");
    for (const ArgumentName& name : names) {
        function.ParameterNames.push_back(name.Name);
        function.ParameterTexts.push_back(name.Texts);
    }
    const char* const usual = required == 1 ? "No arguments have been assigned." : "One or more arguments are missing.";
    const auto expected =
        std::make_shared<const Signature>(Signature{std::move(names), required, tooFew ? tooFew : usual});
    function.Execute = [expected, effect](StoryValues values, CancellationToken token) {
        return Run(expected, effect, std::move(values), std::move(token));
    };
    return function;
}

}  // namespace detail

/** Runs when its turn comes, after the story's step. `tooFew` is the message when arguments are missing. */
template <class Effect>
SceneFunction Queued(const char* id, std::vector<ArgumentName> names, Effect effect, const char* tooFew = nullptr) {
    return detail::MakeFunction(SceneFunction::Mode::Queued, id, std::move(names), +effect, tooFew);
}
/** Runs inside of the story and answers it. */
template <class Effect>
SceneFunction Instant(const char* id, std::vector<ArgumentName> names, Effect effect, const char* tooFew = nullptr) {
    return detail::MakeFunction(SceneFunction::Mode::Instant, id, std::move(names), +effect, tooFew);
}
template <class Effect>
SceneFunction InstantWithoutValue(const char* id, std::vector<ArgumentName> names, Effect effect,
                                  const char* tooFew = nullptr) {
    return detail::MakeFunction(SceneFunction::Mode::InstantWithoutValue, id, std::move(names), +effect, tooFew);
}
/** See SceneFunction::IsRepeatable. */
inline SceneFunction Repeatable(SceneFunction function) {
    function.IsRepeatable = true;
    return function;
}
/** See SceneFunction::IsCounted. */
inline SceneFunction Counted(SceneFunction function) {
    function.IsCounted = true;
    return function;
}

/** See SceneFunction::Restore; `restore` is a function like the first. */
inline SceneFunction WithRestore(SceneFunction function, SceneFunction restore) {
    function.Restore = std::move(restore.Execute);
    return function;
}

struct FunctionTable {
    FunctionTable(std::initializer_list<SceneFunction> functions) {
        for (const auto& function : functions) SceneFunctions::Register(function);
    }
};

}  // namespace game
