#include "engine/core/Json.h"

#include <algorithm>
#include <boost/json/parser.hpp>
#include <cmath>

namespace engine {

JsonError::JsonError(std::string problem) : JsonError(std::string(), std::move(problem)) {}

JsonError::~JsonError() = default;

JsonError::JsonError(std::string place, std::string problem)
    : std::runtime_error(place.empty() ? problem : place + ": " + problem), place_(place), problem_(problem) {}

JsonError JsonError::In(std::string_view place) const {
    std::string full(place);
    if (!place_.empty()) full += (place_[0] == '[' || full.empty() ? "" : ".") + place_;
    return {full, problem_};
}

json::value ParseJson(std::string_view text, std::string_view name, json::storage_ptr storage) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    json::parse_options options;
    options.allow_comments = true;
    options.allow_trailing_commas = true;
    options.max_depth = 200;
    json::parser parser(std::move(storage), options);
    json::error_code error;
    const size_t end = parser.write_some(text.data(), text.size(), error);
    if (!error && text.find_first_not_of(" \t\r\n", end) == std::string_view::npos) return parser.release();
    const auto before = text.substr(0, end);
    throw JsonError(std::string(name) + ":" + std::to_string(1 + std::count(before.begin(), before.end(), '\n')) + ":" +
                    std::to_string(end - (before.rfind('\n') + 1) + 1) + ": " +
                    (error ? error.message() : "there is text after the end of the document"));
}

namespace detail {

void FailJson(std::string_view expected, const json::value& found) {
    JsonWriter writer;
    writer.Value(found);
    std::string text = writer.Take();
    if (text.size() > 40) text = text.substr(0, 40) + "...";
    throw JsonError("expected " + std::string(expected) + ", found " + text);
}

bool SameIgnoringCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

const MemberReader* FindMember(std::span<const MemberReader> members, std::string_view name) {
    const auto found =
        std::find_if(members.begin(), members.end(), [name](const auto& member) { return name == member.Name; });
    return found == members.end() ? nullptr : &*found;
}

void ReadMember(const MemberReader& member, const json::value& from, void* record) {
    try {
        member.Read(from, record);
    } catch (const JsonError& error) {
        throw error.In(member.Name);
    }
}

void ReadMembers(std::span<const MemberReader> members, const json::object& from, void* record) {
    size_t found = 0;
    // Files that we wrote hold the members in this order.
    const auto* next = from.begin();
    for (const MemberReader& member : members) {
        const bool isNext = next != from.end() && next->key() == member.Name;
        const json::value* const value = isNext ? &next->value() : from.if_contains(member.Name);
        if (!value) continue;
        if (isNext) ++next;
        ReadMember(member, *value, record);
        ++found;
    }
    if (found == from.size()) return;
    for (const auto& [key, value] : from) {
        if (FindMember(members, key)) continue;
        if (strangeMembers) strangeMembers->emplace_back(key);
        for (const MemberReader& member : members) {
            if (SameIgnoringCase(key, member.Name) && !from.contains(member.Name)) ReadMember(member, value, record);
        }
    }
}

int64_t ReadInteger(const json::value& from, int64_t least, uint64_t most) {
    if (from.is_int64() && from.get_int64() >= least &&
        (from.get_int64() < 0 || static_cast<uint64_t>(from.get_int64()) <= most)) {
        return from.get_int64();
    }
    if (from.is_uint64() && from.get_uint64() <= most) return static_cast<int64_t>(from.get_uint64());
    if (from.is_double() && std::abs(from.get_double()) < 1e15 && std::trunc(from.get_double()) == from.get_double()) {
        return ReadInteger(static_cast<int64_t>(from.get_double()), least, most);
    }
    FailJson("a whole number", from);
}

double ReadDouble(const json::value& from) {
    if (!from.is_number()) FailJson("a number", from);
    return from.to_number<double>();
}

void ReadText(const json::value& from, std::string& into) {
    if (from.is_null()) {
        into.clear();
    } else if (from.is_string()) {
        into = from.get_string();
    } else {
        FailJson("a text", from);
    }
}

}  // namespace detail
}  // namespace engine
