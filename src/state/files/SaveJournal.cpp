#include "state/files/SaveJournal.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <boost/crc.hpp>
#include <cerrno>
#include <cstring>
#include <thread>

#include "engine/core/Files.h"
#include "framework/Debug.h"
#include "framework/files/FileUtils.h"

namespace game {
namespace {

constexpr size_t MOST_JOURNAL = 2 * 1024 * 1024;
/** For a game that is just ending. */
constexpr auto MOST_WAITING = std::chrono::seconds(2);

// A record is: its length and checksum, then for each file the lengths of name and content, and both. Numbers are
// little-endian, as on every machine that this runs on.
struct RecordHead {
    uint32_t Length = 0, Checksum = 0;
};
struct FileHead {
    uint32_t Name = 0, Content = 0;
};

uint32_t ChecksumOf(std::string_view bytes) {
    boost::crc_32_type checksum;
    checksum.process_bytes(bytes.data(), bytes.size());
    return checksum.checksum();
}

template <class Head>
void Append(std::string& record, const Head& head) {
    record.append(reinterpret_cast<const char*>(&head), sizeof head);
}
/** False when there is not so much left. */
template <class Head>
bool Take(std::string_view& bytes, Head& head) {
    if (bytes.size() < sizeof head) return false;
    std::memcpy(&head, bytes.data(), sizeof head);
    bytes.remove_prefix(sizeof head);
    return true;
}

void Flush(const std::filesystem::path& path) {
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0) return;
    fsync(descriptor);
    close(descriptor);
}

[[noreturn]] void Fail(const std::filesystem::path& path) {
    throw FileError("Cannot write " + path.string() + ": " + std::strerror(errno));
}

}  // namespace

SaveJournal::SaveJournal(std::filesystem::path directory)
    : directory_(std::move(directory)), journal_(directory_ / "%journal") {
    isOurs_ = TakeFolder();
    if (!isOurs_) {
        Debug::LogError("The game runs already, and only that one can save", "FileSystem");
        return;
    }
    try {
        Recover();
    } catch (const std::exception& error) {
        Debug::LogException("The journal of the saves could not be finished", "FileSystem", error);
    }
}

SaveJournal::~SaveJournal() {
    if (isOurs_) {
        Settle(0);
        if (descriptor_ >= 0) close(descriptor_);
        std::error_code error;
        if (size_ == 0) std::filesystem::remove(journal_, error);
    }
    if (folder_ >= 0) close(folder_);
}

bool SaveJournal::TakeFolder() {
    std::error_code error;
    std::filesystem::create_directories(directory_, error);
    folder_ = open(directory_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const auto end = std::chrono::steady_clock::now() + MOST_WAITING;
    while (folder_ >= 0 && flock(folder_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    // Some disks know no locks.
    return true;
}

void SaveJournal::Recover() {
    const auto journal = ReadFile(journal_);
    if (!journal) return;
    std::string_view rest = *journal;
    RecordHead record;
    bool isDamaged = false;
    while (Take(rest, record) && record.Length <= rest.size()) {
        std::string_view files = rest.substr(0, record.Length);
        rest.remove_prefix(record.Length);
        if (ChecksumOf(files) != record.Checksum) {
            // Mostly the last one, cut off in the middle.
            isDamaged = true;
            continue;
        }
        // What stood before the damage has long been written, and newer things after it.
        if (std::exchange(isDamaged, false)) files_.clear();
        size_ = journal->size() - rest.size();
        for (FileHead file; Take(files, file);) {
            const std::filesystem::path name = files.substr(0, file.Name);
            files_[name] = std::make_shared<std::string>(files.substr(file.Name, file.Content));
            files.remove_prefix(file.Name + file.Content);
        }
    }
    // Mostly the files were written as well.
    for (auto& [name, content] : files_) {
        if (ReadFile(FileUtils::PathInside(directory_, name)) == *content) content = nullptr;
    }
    Settle(MOST_JOURNAL);
}

void SaveJournal::Write(const Files& files) {
    std::string record;
    Append(record, RecordHead());
    for (const auto& [name, content] : files) {
        Append(record, FileHead{static_cast<uint32_t>(name.native().size()), static_cast<uint32_t>(content->size())});
        record += name.native();
        record += *content;
    }
    const std::string_view body = std::string_view(record).substr(sizeof(RecordHead));
    const RecordHead head{static_cast<uint32_t>(body.size()), ChecksumOf(body)};
    std::memcpy(record.data(), &head, sizeof head);

    const std::lock_guard lock(mutex_);
    AppendRecord(record);
    for (const auto& [name, content] : files) files_[name] = content;
    Settle(MOST_JOURNAL);
}

void SaveJournal::AppendRecord(std::string_view record) {
    if (!isOurs_) throw AnotherGameSaves("Cannot write " + journal_.string() + ": another running game does");
    if (descriptor_ < 0) {
        std::error_code error;
        std::filesystem::create_directories(directory_, error);
        descriptor_ = open(journal_.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644);
        if (descriptor_ < 0) Fail(journal_);
        Flush(directory_);
    }
    size_t end = size_;
    while (!record.empty()) {
        const ssize_t count = pwrite(descriptor_, record.data(), record.size(), end);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) break;
        record.remove_prefix(count);
        end += count;
    }
    if (!record.empty() || fdatasync(descriptor_) != 0) {
        const int reason = errno;
        // Nobody may find it whole after all.
        if (ftruncate(descriptor_, size_) == 0) fdatasync(descriptor_);
        errno = reason;
        Fail(journal_);
    }
    size_ = end;
}

Bytes SaveJournal::Pending(const std::filesystem::path& file) {
    const std::lock_guard lock(mutex_);
    const auto found = files_.find(file);
    return found == files_.end() ? nullptr : found->second;
}

bool SaveJournal::Delete(const std::filesystem::path& file) {
    const std::lock_guard lock(mutex_);
    if (!isOurs_) throw AnotherGameSaves("Cannot delete " + file.string() + ": it is another running game's");
    // Otherwise the journal would bring it back.
    Settle(0);
    if (files_.contains(file)) Fail(journal_);
    return std::filesystem::remove(FileUtils::PathInside(directory_, file));
}

void SaveJournal::Settle(size_t MOST_JOURNAL) {
    bool isSettled = true;
    for (auto& [name, content] : files_) {
        if (!content) continue;
        try {
            WriteFile(FileUtils::PathInside(directory_, name), *content, false);
            content = nullptr;
        } catch (const FileError& error) {
            isSettled = false;
            Debug::LogException("A save stays in the journal for now", "FileSystem", error);
        }
    }
    if (!isSettled || size_ <= MOST_JOURNAL) return;
    for (const auto& [name, content] : files_) Flush(directory_ / name);
    for (const auto& [name, content] : files_) Flush((directory_ / name).parent_path());
    if (truncate(journal_.c_str(), 0) != 0) return;
    size_ = 0;
    files_.clear();
}

}  // namespace game
