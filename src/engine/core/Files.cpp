#include "engine/core/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>

namespace engine {
namespace {

Directories directories;

struct Descriptor {
    int Value;
    ~Descriptor() {
        if (Value >= 0) close(Value);
    }
};

[[noreturn]] void Fail(const char* what, const std::filesystem::path& path) {
    throw FileError(std::string("Cannot ") + what + " " + path.string() + ": " + std::strerror(errno));
}

}  // namespace

const Directories& GetDirectories() { return directories; }
void SetDirectories(Directories value) { directories = std::move(value); }

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    // Without O_NONBLOCK, a pipe would be waited for.
    const Descriptor file{open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC)};
    if (file.Value < 0) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("open", path);
    }
    struct stat info;
    if (fstat(file.Value, &info) != 0) Fail("read", path);
    if (!S_ISREG(info.st_mode)) throw FileError("Cannot read " + path.string() + ": this is no file");
    std::string bytes(info.st_size, '\0');
    size_t size = 0;
    while (true) {
        if (size == bytes.size()) bytes.resize(size + 4096);
        const ssize_t count = read(file.Value, bytes.data() + size, bytes.size() - size);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("read", path);
        if (count == 0) break;
        size += count;
    }
    bytes.resize(size);
    return bytes;
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes, bool flush) {
    std::error_code error;
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);

    static std::atomic<int> counter = 0;
    const std::filesystem::path sibling =
        path.string() + ".new" + std::to_string(getpid()) + "-" + std::to_string(++counter);
    try {
        const Descriptor file{open(sibling.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644)};
        if (file.Value < 0) Fail("write", path);
        while (!bytes.empty()) {
            const ssize_t count = write(file.Value, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) Fail("write", path);
            bytes.remove_prefix(count);
        }
        if (flush && fsync(file.Value) != 0) Fail("write", path);
        if (rename(sibling.c_str(), path.c_str()) != 0) Fail("write", path);
    } catch (...) {
        unlink(sibling.c_str());
        throw;
    }
}

}  // namespace engine
