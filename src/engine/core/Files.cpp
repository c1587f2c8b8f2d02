/*
 * Reads and replaces whole files, makes folders and holds the engine's directories. A write goes
 * to a sibling file that is renamed over the target at the end, and IsUnfinished knows such
 * siblings by the name that WriteFile gives them. MakeOwnFolder replaces links on its way by real
 * folders.
 */
#include "engine/core/Files.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <mutex>

#include "engine/core/Log.h"

namespace engine {
namespace {

/** Threads may still ask while the process ends. */
Directories& directories = *new Directories;

constexpr uintmax_t LEAST_SPACE = 8 << 20;

/** A longer file was not made for this game. */
constexpr off_t MOST_BYTES = 512 << 20;

// Closes the file on each way out, a throw included. A negative value means that open failed and
// there is nothing to close.
struct Descriptor {
    int Value;
    ~Descriptor() {
        if (Value >= 0) close(Value);
    }
};

// Reads errno, so it has to be called right after the call that failed.
[[noreturn]] void Fail(const char* what, const std::filesystem::path& path) {
    throw FileError(std::string("Cannot ") + what + " " + path.string() + ": " + std::strerror(errno));
}

/** Puts a link aside, unless another thread has done it already. */
void PutLinkAside(const std::filesystem::path& link) {
    // Held from the check to the rename, or two threads could settle on the same free name.
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    if (!std::filesystem::is_symlink(link)) return;
    std::filesystem::path aside = link.string() + ".link";
    // Looks at the link itself, so that even one leading nowhere counts as a taken name; rename
    // would replace it. The names tried end in ".link", ".link2", ".link3".
    for (int i = 2; std::filesystem::exists(std::filesystem::symlink_status(aside)); ++i) {
        aside = link.string() + ".link" + std::to_string(i);
    }
    if (rename(link.c_str(), aside.c_str()) != 0) Fail("put aside the link", link);
    LogWarning("The game keeps its files in a folder of its own, not where the link " + link.string() +
               " leads. It is now called " + aside.filename().string());
}

}  // namespace

const Directories& GetDirectories() { return directories; }
void SetDirectories(Directories value) { directories = std::move(value); }

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    // Without O_NONBLOCK, a pipe would be waited for.
    const Descriptor file{open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC)};
    if (file.Value < 0) {
        // ENOTDIR means that a part of the path is a file, so there can be nothing below it.
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("open", path);
    }
    struct stat info;
    // Asks the open file and not the path, which could lead to another file by now.
    if (fstat(file.Value, &info) != 0) Fail("read", path);
    if (!S_ISREG(info.st_mode)) throw FileError("Cannot read " + path.string() + ": this is no file");
    if (info.st_size > MOST_BYTES) throw FileError("Cannot read " + path.string() + ": it is too long");
    std::string bytes(info.st_size + 1, '\0');  // one more than there should be, to find the end
    size_t size = 0;
    while (true) {
        // The size from fstat is a first guess, as the file may grow meanwhile. 100 bytes get a
        // buffer of 101, so the second read finds the end without growing it.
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
    // An error is not looked at here: without the folder, opening the sibling fails and throws.
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);

    static std::atomic<int> counter = 0;
    // In the same folder, since rename does not cross file systems. Process id and counter keep
    // writers apart, as in "a.json.new4711-3".
    const std::filesystem::path sibling =
        path.string() + ".new" + std::to_string(getpid()) + "-" + std::to_string(++counter);
    try {
        const Descriptor file{open(sibling.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644)};
        if (file.Value < 0) Fail("write", path);
        while (!bytes.empty()) {
            // One call may take only some of the bytes, so the loop goes on with the rest.
            const ssize_t count = write(file.Value, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) Fail("write", path);
            bytes.remove_prefix(count);
        }
        // Has to come before the rename, so that the name does not lead to bytes the disk has yet
        // to get.
        if (flush && fsync(file.Value) != 0) Fail("write", path);
        if (rename(sibling.c_str(), path.c_str()) != 0) Fail("write", path);
    } catch (...) {
        unlink(sibling.c_str());
        throw;
    }
}

bool IsUnfinished(const std::filesystem::path& path) {
    // The number must follow the word directly, at 5 after ".part" or 4 after ".new": ".new4711-3"
    // fits, ".news1" does not.
    const std::string extension = path.extension();
    const size_t number = extension.find_first_of("0123456789");
    if (!(extension.starts_with(".part") && number == 5) && !(extension.starts_with(".new") && number == 4))
        return false;
    // Another game may be writing it right now.
    const pid_t writer = std::atoi(extension.c_str() + number);
    // atoi stops at the '-', and signal 0 sends nothing but asks whether the process can be
    // reached. Our own id counts as left behind, since an earlier process may have had it and this
    // one has not written yet.
    return writer == getpid() || extension.find('-') == std::string::npos || kill(writer, 0) != 0;
}

bool IsDiskFull(const std::filesystem::path& folder) {
    std::error_code error;
    // On an error, space answers with the largest number, so an unknown disk does not count as
    // full.
    return std::filesystem::space(folder, error).available < LEAST_SPACE;
}

void MakeOwnFolder(const std::filesystem::path& root, const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(root, error);
    std::filesystem::path place = root;
    // The folder has to lie below the root: "a" and "a/b/c" give the steps "b" and "c". The root
    // itself may be a link, as only what comes after it is checked.
    for (const auto& part : folder.lexically_relative(root)) {
        place /= part;
        // Plain status would follow a link and take its target for a folder of our own.
        const auto status = std::filesystem::symlink_status(place, error);
        if (std::filesystem::is_directory(status)) continue;
        if (std::filesystem::is_symlink(status)) PutLinkAside(place);
        // Another thread may have made the folder since the check, hence EEXIST is fine.
        if (mkdir(place.c_str(), 0755) != 0 && errno != EEXIST) Fail("make the folder", place);
    }
}

}  // namespace engine
