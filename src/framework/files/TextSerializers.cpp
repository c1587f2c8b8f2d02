#include "framework/files/TextSerializers.h"

#include "engine/core/Loop.h"

namespace game {
namespace {

/** To read or copy a longer document here would be felt as a pause, so another thread does it. */
constexpr size_t LONG_DOCUMENT = 256 * 1024;

}  // namespace

Task<Bytes> JsonSerializer::Serialize(DataView value, CancellationToken) {
    co_return std::make_shared<std::string>(value.ToJson(style_));
}

Task<std::any> JsonSerializer::Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) {
    if (!type.FromJson) throw std::invalid_argument("This type of value cannot be read from JSON: " + uri);
    if (bytes->size() < LONG_DOCUMENT) co_return type.FromJson(*bytes, uri);
    const auto reading = RunOnPool([type, bytes, uri] { return type.FromJson(*bytes, uri); });
    std::any value = co_await std::move(reading);
    token.ThrowIfCancelled();
    co_return value;
}

Task<Bytes> StringSerializer::Serialize(DataView value, CancellationToken) {
    co_return std::make_shared<std::string>(value.As<std::string>());
}
Task<std::any> StringSerializer::Deserialize(DataType, Bytes bytes, std::string, CancellationToken token) {
    if (bytes->size() < LONG_DOCUMENT) co_return std::any(*bytes);
    const auto copying = RunOnPool([bytes] { return std::any(*bytes); });
    std::any value = co_await std::move(copying);
    token.ThrowIfCancelled();
    co_return value;
}

Task<Bytes> PassthroughSerializer::Serialize(DataView value, CancellationToken) { co_return value.As<Bytes>(); }
Task<std::any> PassthroughSerializer::Deserialize(DataType, Bytes bytes, std::string, CancellationToken) {
    co_return std::any(bytes);
}

}  // namespace game
