#include "framework/files/LocalFileSystem.h"

#include "engine/core/Loop.h"
#include "engine/core/MustFinish.h"
#include "framework/files/FileUtils.h"

namespace game {
namespace {

/** Up to this size, reading takes less time than asking another thread to do it. */
constexpr uintmax_t SMALL_FILE = 64 * 1024;

}  // namespace

Task<bool> LocalFileSystem::Exists(std::string uri, CancellationToken) {
    std::error_code error;
    co_return std::filesystem::is_regular_file(FileUtils::FullPath(basePath_, uri), error);
}

Task<Bytes> LocalFileSystem::Read(std::string uri, CancellationToken token, std::string) {
    token.ThrowIfCancelled();
    const auto path = FileUtils::FullPath(basePath_, uri);
    const auto read = [path, uri]() -> Bytes {
        auto bytes = ReadFile(path);
        if (!bytes) throw FileNotFound("Could not find file. Uri " + uri);
        return std::make_shared<std::string>(std::move(*bytes));
    };
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(path, error);
    if (error || size <= SMALL_FILE) co_return read();
    const auto reading = RunOnPool(read);
    Bytes bytes = co_await reading;
    token.ThrowIfCancelled();
    co_return bytes;
}

Task<> LocalFileSystem::Write(std::string uri, Bytes bytes, CancellationToken token) {
    const MustFinish untilWritten;
    token.ThrowIfCancelled();
    const auto writing = RunOnPool([path = FileUtils::FullPath(basePath_, uri), isOwn = basePath_.empty(), bytes] {
        if (isOwn) MakeOwnFolder(GetDirectories().Persistent, path.parent_path());
        WriteFile(path, *bytes);
    });
    co_await writing;
}

Task<> LocalFileSystem::Delete(std::string uri, CancellationToken) {
    const auto path = FileUtils::FullPath(basePath_, uri);
    if (!std::filesystem::remove(path)) throw FileNotFound("Could not find file. Uri " + uri);
    co_return;
}

Task<> LocalFileSystem::Rename(std::string uri, std::string newUri, CancellationToken) {
    std::filesystem::rename(FileUtils::FullPath(basePath_, uri), FileUtils::FullPath(basePath_, newUri));
    co_return;
}

}  // namespace game
