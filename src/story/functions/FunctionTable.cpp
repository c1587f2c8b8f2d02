#include "story/functions/FunctionTable.h"

#include "engine/core/Format.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

Trn ReadTrn(const StoryValue& value, const ArgumentName& argument) {
    const ink::List list = detail::Argument<ink::List>::Read(value, argument);
    if (list.Count() != 1)
        throw std::invalid_argument(Format("The {0} argument should have only one key.", argument.Name));
    return Locator::Get<RuntimeSceneService>()->GetTRNFromInkHelper(list.Items().front());
}

namespace detail {

namespace {

/** `problem` is a format for the argument's name. */
[[noreturn]] void Refuse(const ArgumentName& argument, const char* problem) {
    throw std::invalid_argument(argument.Message ? argument.Message : Format(problem, argument.Name));
}

}  // namespace

std::string Argument<std::string>::Read(const StoryValue& value, const ArgumentName& argument) {
    if (!value.Is(StoryValue::Type::String) || value.AsString().empty())
        Refuse(argument, "The {0} argument is empty or null.");
    return value.AsString();
}

Text Argument<Text>::Read(const StoryValue& value, const ArgumentName&) { return value.ToText(); }

bool Argument<bool>::Read(const StoryValue& value, const ArgumentName& argument) {
    if (!value.Is(StoryValue::Type::Boolean)) Refuse(argument, "The {0} argument is not a boolean.");
    return value.AsBoolean();
}

float Argument<float>::Read(const StoryValue& value, const ArgumentName& argument) {
    if (!value.Is(StoryValue::Type::Float)) Refuse(argument, "The {0} argument is not a float value.");
    return value.AsFloat();
}

int Argument<int>::Read(const StoryValue& value, const ArgumentName& argument) {
    if (!value.Is(StoryValue::Type::Integer)) Refuse(argument, "The {0} argument is not an int.");
    return value.AsInteger();
}

ink::List Argument<ink::List>::Read(const StoryValue& value, const ArgumentName& argument) {
    if (!value.Is(StoryValue::Type::List)) Refuse(argument, "The {0} argument is not a List.");
    return value.AsList();
}

Trn Argument<Trn>::Read(const StoryValue& value, const ArgumentName& argument) { return ReadTrn(value, argument); }

StoryValue Argument<StoryValue>::Read(const StoryValue& value, const ArgumentName&) { return value; }

}  // namespace detail

}  // namespace game
