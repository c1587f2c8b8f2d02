#include "ink/Value.h"

#include <charconv>
#include <sstream>

namespace ink {
namespace {

std::string FloatText(float value) {
    char buffer[64];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr;
    return {buffer, end};
}

}  // namespace

void Value::Drop() {
    if (type_ == Type::String) {
        if (--At<std::string>()->Owners == 0) delete At<std::string>();
    } else {
        if (--At<List>()->Owners == 0) delete At<List>();
    }
}

size_t Value::Append(std::string_view text) {
    if (At<std::string>()->Owners == 1) {
        At<std::string>()->Content += text;
        return text.size();
    }
    std::string joined;
    joined.reserve(AsString().size() + text.size() + 32);  // more often follows
    joined.append(AsString()).append(text);
    *this = Value(std::move(joined));
    return AsString().size();
}

bool Value::operator==(const Value& other) const {
    if (type_ != other.type_) return false;
    switch (type_) {
        case Type::Nothing:
            return true;
        case Type::Boolean:
        case Type::Integer:
        case Type::Target:
        case Type::Reference:
            return payload_ == other.payload_;
        case Type::Float:
            return AsFloat() == other.AsFloat();
        case Type::String:
            return AsString() == other.AsString();
        case Type::List:
            return AsList() == other.AsList();
    }
    return false;
}

std::string Value::ToText() const {
    switch (type_) {
        case Type::Boolean:
            return AsBoolean() ? "true" : "false";
        case Type::Integer:
            return std::to_string(AsInteger());
        case Type::Float:
            return FloatText(AsFloat());
        case Type::String:
            return AsString();
        case Type::List:
            return AsList().ToText();
        default:
            return {};
    }
}

Value Value::Detached() const {
    if (type_ == Type::String) return Value(AsString());
    if (type_ == Type::List) return Value(AsList());
    return *this;
}

TextForm::TextForm(const Value& value) {
    if (value.Is(Value::Type::String)) {
        view_ = value.AsString();
    } else if (value.Is(Value::Type::Integer)) {
        view_ = {number_, std::to_chars(number_, number_ + sizeof number_, value.AsInteger()).ptr};
    } else {
        text_ = value.ToText();
        view_ = text_;
    }
}

std::optional<float> ParseFloat(std::string_view text) {
    std::istringstream stream{std::string(text)};
    stream.imbue(std::locale::classic());
    float number = 0;
    stream >> number;
    if (stream.fail() || stream.peek() != std::istringstream::traits_type::eof()) return {};
    return number;
}

std::string_view NameOf(Value::Type type) {
    switch (type) {
        case Value::Type::Nothing:
            return "nothing";
        case Value::Type::Boolean:
            return "a boolean";
        case Value::Type::Integer:
            return "an integer";
        case Value::Type::Float:
            return "a float";
        case Value::Type::Target:
            return "a divert target";
        case Value::Type::Reference:
            return "a reference";
        case Value::Type::String:
            return "a string";
        case Value::Type::List:
            return "a list";
    }
    return "";
}

}  // namespace ink
