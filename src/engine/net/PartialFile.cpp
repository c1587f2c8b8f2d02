#include "engine/net/PartialFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>

#include "engine/core/Files.h"

namespace engine {

static std::atomic<int> counter = 0;

PartialFile::PartialFile(std::filesystem::path target)
    : target_(std::move(target)),
      sibling_(target_.string() + ".part" + std::to_string(getpid()) + "-" + std::to_string(++counter)) {
    std::error_code error;
    if (target_.has_parent_path()) std::filesystem::create_directories(target_.parent_path(), error);
    descriptor_ = open(sibling_.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (descriptor_ < 0) Fail();
}

PartialFile::~PartialFile() {
    close(descriptor_);
    unlink(sibling_.c_str());
}

void PartialFile::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = write(descriptor_, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail();
        bytes.remove_prefix(count);
    }
}

void PartialFile::Commit(bool waitForDisk) {
    if ((waitForDisk && fsync(descriptor_) != 0) || rename(sibling_.c_str(), target_.c_str()) != 0) Fail();
}

void PartialFile::Fail() const { throw FileError("Cannot write " + target_.string() + ": " + std::strerror(errno)); }

}  // namespace engine
