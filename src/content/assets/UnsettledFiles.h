#pragma once

#include <filesystem>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "framework/Game.h"

namespace game {

/**
 * Waiting for the disk takes longer than downloading a small file, so many files are written without it, and a power
 * cut may damage the latest. Their list, which lies beside the folder and is safe on the disk before the first of them
 * comes, tells the next start which ones not to trust. Any thread.
 */
class UnsettledFiles {
  public:
    /** Deletes what a power cut may have damaged. */
    explicit UnsettledFiles(std::filesystem::path folder);

    /** Adds files that may be written from now on, as paths in the folder. FileError when the list cannot be kept. */
    void Expect(const std::vector<std::string>& paths);
    bool IsExpected(const std::string& path) const;
    bool IsEmpty() const;
    /** Waits until all files of the list that exist are safe on the disk, and takes them off it. */
    void Settle();

  private:
    void Save(std::set<std::string> paths);

    const std::filesystem::path folder_, list_;
    mutable std::mutex mutex_;
    std::set<std::string> paths_;
};

}  // namespace game
