#include "story/blobs/BlobService.h"

#include <algorithm>
#include <charconv>

#include "content/assets/IAssetManager.h"
#include "engine/core/Format.h"
#include "framework/Guid.h"
#include "framework/TextCase.h"
#include "story/blobs/JsonPath.h"

namespace game {

REGISTER_COMPONENT(BlobServiceInitializer)

/** A blob lies some levels down in its save, and ParseJson could not read a deeper one back. */
static constexpr int MOST_LEVELS = 100;

static std::optional<double> ReadNumber(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::string BlobService::CreateBlob() {
    std::string id = NewGuid();
    while (Exists(id)) id = NewGuid();
    AddOrUpdateBlob(id, {});
    return id;
}

Task<> BlobService::LoadBlobFile(std::string id, std::string trn, CancellationToken cancellationToken) {
    const auto file = co_await Locator::Get<IAssetManager>()->GetAsset<json::value>(trn, cancellationToken);
    if (cancellationToken.IsCancelled() || !file) co_return;
    if (!file->is_object()) throw JsonError(trn + " is not an object");
    AddOrUpdateBlob(id, file->get_object());
}

const json::object* BlobService::GetBlob(const std::string& id) const {
    const json::value* const blob = blobs_.Find(id);
    return blob ? blob->if_object() : nullptr;
}

void BlobService::SetValueOfBlob(const std::string& id, const std::string& path, json::value value) {
    json::value* const blob = blobs_.Find(id);
    if (!blob) return Debug::LogError("Could not find a blob with the id '" + id + "'", "AppLifeCycle");
    if (const json::value* const found = Select(id, path)) {
        const_cast<json::value&>(*found) = std::move(value);
        return;
    }
    if (std::count(path.begin(), path.end(), '.') >= MOST_LEVELS) {
        return Debug::LogError("The path '" + path.substr(0, 40) + "...' is too deep for a blob", "AppLifeCycle");
    }
    json::object* object = &blob->get_object();
    size_t at = 0;
    for (size_t point; (point = path.find('.', at)) != path.npos; at = point + 1) {
        json::value& next = (*object)[std::string_view(path).substr(at, point - at)];
        if (!next.is_object()) next = json::object();
        object = &next.get_object();
    }
    (*object)[std::string_view(path).substr(at)] = std::move(value);
}

std::optional<std::string> BlobService::GetBlobKey(const std::string& id, const std::string& path, int index) const {
    const json::value* const blob = blobs_.Find(id);
    if (!blob) return "";
    const auto places = SelectJson(*blob, path);
    if (index < 0 || index >= static_cast<int>(places.size())) return std::nullopt;
    return places[index].Path;
}

int BlobService::GetBlobKeysCount(const std::string& id, const std::string& path) const {
    const json::value* const value = Select(id, path);
    if (!value) return 0;
    if (const auto* const object = value->if_object()) return static_cast<int>(object->size());
    const auto* const array = value->if_array();
    return array ? static_cast<int>(array->size()) : 0;
}

const json::value* BlobService::Select(const std::string& id, const std::string& path) const {
    const json::value* const blob = blobs_.Find(id);
    if (!blob) return nullptr;
    const auto places = SelectJson(*blob, path);
    if (places.size() > 1) throw JsonError("\"" + path + "\" selects more than one place");
    return places.empty() ? nullptr : places.front().Value;
}

void IBlobService::CheckListEntry(const std::string& id, const std::string& path, int index) const {
    const json::value* const list = Select(id, path);
    const int count = list && list->is_array() ? static_cast<int>(list->get_array().size()) : 0;
    if (count == 0) throw std::runtime_error("No associative list for id: " + id + " at path: " + path);
    if (index < 0 || index >= count) {
        throw std::out_of_range("Index " + std::to_string(index) + " out of range within list of count " +
                                std::to_string(count) + ".");
    }
}

bool IBlobService::ToBool(const json::value& value) {
    if (const auto* const text = value.if_string()) {
        if (EqualsIgnoringCase(*text, "true")) return true;
        if (EqualsIgnoringCase(*text, "false")) return false;
        throw JsonError("expected true or false, found \"" + std::string(*text) + "\"");
    }
    return value.is_bool() ? value.get_bool() : ToNumber(value) != 0;
}

double IBlobService::ToNumber(const json::value& value) {
    if (value.is_bool()) return value.get_bool();
    if (const auto* const text = value.if_string()) {
        const auto number = ReadNumber(*text);
        if (!number) throw JsonError("expected a number, found \"" + std::string(*text) + "\"");
        return *number;
    }
    return FromJson<double>(value);
}

std::string IBlobService::ToText(const json::value& value) {
    if (value.is_string()) return std::string(value.get_string());
    if (value.is_bool()) return value.get_bool() ? "True" : "False";
    if (value.is_structured()) throw JsonError("expected a text, found a list or an object");
    return value.is_double() ? engine::ToText(value.get_double()) : ToJson(value);
}

json::value ToBlobValue(const ink::Value& value) {
    switch (value.GetType()) {
        case ink::Value::Type::Nothing:
            return nullptr;
        case ink::Value::Type::Boolean:
            return value.AsBoolean();
        case ink::Value::Type::Integer:
            return value.AsInteger();
        case ink::Value::Type::Float:
            // Converted through its text, 0.1f stays 0.1. The double next to it has many more digits.
            return ReadNumber(value.ToText()).value();
        case ink::Value::Type::List: {
            json::object items;
            for (const auto& item : value.AsList().Items()) items[item.FullName()] = item.Number;
            return items;
        }
        default:
            return json::value(value.ToText());
    }
}

}  // namespace game
