#pragma once

#include <filesystem>
#include <string_view>

namespace engine {

/**
 * A file that is written piece by piece beside the one that it will replace. Without Commit it vanishes, and the old
 * one stays as it was.
 */
class PartialFile {
  public:
    /** Makes the folders as needed. FileError here and below when the disk refuses. */
    explicit PartialFile(std::filesystem::path target);
    ~PartialFile();
    PartialFile(const PartialFile&) = delete;

    void Write(std::string_view bytes);
    /** Replaces the target, if wanted not before all is safe on the disk. */
    void Commit(bool waitForDisk);

  private:
    [[noreturn]] void Fail() const;

    const std::filesystem::path target_, sibling_;
    int descriptor_;
};

}  // namespace engine
