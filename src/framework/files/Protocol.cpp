#include "framework/files/Protocol.h"

#include "engine/core/MustFinish.h"

namespace game {
namespace {

void Check(const std::string& uri) {
    if (uri.empty()) throw std::invalid_argument("The provided uri is null or empty");
}

}  // namespace

Task<> IFileSystem::WriteTogether(Files files, CancellationToken token) {
    for (auto& [uri, bytes] : files) co_await Write(uri, bytes, token);
}

Task<> IFileSystem::Rename(std::string uri, std::string, CancellationToken) {
    throw FileError("Its name cannot be changed: " + uri);
    co_return;
}

Task<bool> Protocol::Exists(std::string uri, CancellationToken token) {
    Check(uri);
    co_return co_await fileSystem_->Exists(uri, token);
}

Task<File<std::any>> Protocol::ReadAny(DataType type, std::string uri, CancellationToken token, std::string version) {
    Check(uri);
    const Bytes bytes = co_await fileSystem_->Read(uri, token, version);
    std::any data = co_await serializer_->Deserialize(type, bytes, uri, token);
    co_return File<std::any>(uri, std::move(data), bytes);
}

Task<Bytes> Protocol::WriteAny(DataView value, std::string uri, CancellationToken token) {
    const MustFinish untilWritten;
    Check(uri);
    const Bytes bytes = co_await serializer_->Serialize(value, token);
    co_await fileSystem_->Write(uri, bytes, token);
    co_return bytes;
}

Task<> Protocol::Delete(std::string uri, CancellationToken token) {
    Check(uri);
    const bool exists = co_await fileSystem_->Exists(uri, token);
    if (!exists) throw FileNotFound("Cannot delete file because it does not exists: " + uri);
    co_await fileSystem_->Delete(uri, token);
}

}  // namespace game
