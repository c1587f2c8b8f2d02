#include "framework/files/MemoryFileSystem.h"

namespace game {

Task<bool> MemoryFileSystem::Exists(std::string uri, CancellationToken) { return files_.Contains(uri); }

Task<Bytes> MemoryFileSystem::Read(std::string uri, CancellationToken, std::string) {
    const Bytes* const bytes = files_.Find(uri);
    if (!bytes) throw FileNotFound("Could not find file. Uri " + uri);
    co_return *bytes;
}

Task<> MemoryFileSystem::Write(std::string uri, Bytes bytes, CancellationToken) {
    files_.Set(uri, std::move(bytes));
    return {};
}

Task<> MemoryFileSystem::Delete(std::string uri, CancellationToken) {
    if (!files_.Remove(uri)) throw FileNotFound("Could not find file. Uri " + uri);
    co_return;
}

}  // namespace game
