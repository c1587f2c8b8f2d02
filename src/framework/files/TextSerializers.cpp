#include "framework/files/TextSerializers.h"

#include "engine/core/Loop.h"

namespace game {
namespace {

/** To read or copy a longer document here would be felt as a pause, so another thread does it. */
constexpr size_t LONG_DOCUMENT = 256 * 1024;

Task<std::any> Read(size_t length, std::function<std::any()> read, CancellationToken token) {
    if (length < LONG_DOCUMENT) co_return read();
    const auto reading = RunOnPool(std::move(read));
    std::any value = co_await std::move(reading);
    token.ThrowIfCancelled();
    co_return value;
}

}  // namespace

Task<Bytes> JsonSerializer::Serialize(DataView value, CancellationToken) {
    co_return std::make_shared<std::string>(value.ToJson(style_));
}

Task<std::any> JsonSerializer::Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) {
    if (!type.FromJson) throw std::invalid_argument("This type of value cannot be read from JSON: " + uri);
    co_return co_await Read(
        bytes->size(), [type, bytes, uri] { return type.FromJson(*bytes, uri); }, token);
}

Task<Bytes> StringSerializer::Serialize(DataView value, CancellationToken) {
    co_return std::make_shared<std::string>(value.As<std::string>());
}
Task<std::any> StringSerializer::Deserialize(DataType, Bytes bytes, std::string, CancellationToken token) {
    co_return co_await Read(
        bytes->size(), [bytes] { return std::any(*bytes); }, token);
}

Task<Bytes> PassthroughSerializer::Serialize(DataView value, CancellationToken) { co_return value.As<Bytes>(); }
Task<std::any> PassthroughSerializer::Deserialize(DataType, Bytes bytes, std::string, CancellationToken) {
    co_return std::any(bytes);
}

}  // namespace game
