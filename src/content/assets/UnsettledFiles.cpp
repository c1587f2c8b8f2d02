/*
 * Keeps a list of files whose data may not have reached the disk, so that a start after a power
 * cut can delete them. Expect puts paths on the list before they are written, and Settle takes
 * them off once the file system is synced. The list names the system's run in which it was saved,
 * by which the constructor tells a power cut from a mere end of the game. The set in memory and
 * the list on the disk change together in Save.
 */
#include "content/assets/UnsettledFiles.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include "content/assets/AssetData.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace game {
namespace {

/** The system's present run: what was written in it is not lost, however the game ended. Empty when unknown. */
std::string RunOfTheSystem() {
    std::string id;
    std::getline(std::ifstream("/proc/sys/kernel/random/boot_id"), id);
    return id;
}

}  // namespace

UnsettledFiles::UnsettledFiles(std::filesystem::path folder)
    : folder_(std::move(folder)), list_(folder_.string() + "-unsettled.txt") {
    try {
        std::istringstream list(ReadFile(list_).value_or(""));
        std::string run, path;
        std::getline(list, run);
        while (std::getline(list, path)) {
            // Lines that are no content path are dropped, as each path kept here may be handed to
            // MakeRoomFor for deletion.
            if (IsContentPath(path)) paths_.insert(path);
        }
        // In the same run the files are left alone, but their paths stay listed until Settle. An
        // unknown run counts as another one, so in doubt the files are downloaded again.
        if (paths_.empty() || (!run.empty() && run == RunOfTheSystem())) return;

        LogWarning("The device went off during a download. What that may have damaged is downloaded again.");
        MakeOwnFolder(GetDirectories().Persistent, folder_);
        // Collected instead of thrown, so that one file which cannot be removed does not save the
        // others from deletion.
        std::set<std::string> left;
        for (const auto& damaged : paths_) {
            try {
                MakeRoomFor(damaged, folder_);
            } catch (const std::exception&) {
                left.insert(damaged);
            }
        }
        if (!left.empty()) LogError(std::to_string(left.size()) + " of them cannot be removed, like " + *left.begin());
        Save(std::move(left));
    } catch (const std::exception& error) {
        LogError(std::string("What a power cut may have damaged cannot be told. ") + error.what());
    }
}

// Callers hold the mutex, except the constructor, which nobody can share yet. The first line is
// the run and each further line a path. The set in memory changes last, so if writing throws it
// stays as it was.
void UnsettledFiles::Save(std::set<std::string> paths) {
    if (paths.empty()) {
        std::filesystem::remove(list_);
    } else {
        std::string list = RunOfTheSystem();
        for (const auto& path : paths) list += "\n" + path;
        MakeOwnFolder(GetDirectories().Persistent, list_.parent_path());
        WriteFile(list_, list);
    }
    paths_ = std::move(paths);
}

void UnsettledFiles::Expect(const std::vector<std::string>& paths) {
    const std::lock_guard lock(mutex_);
    std::set<std::string> all = paths_;
    all.insert(paths.begin(), paths.end());
    // `all` contains the old set, so an equal size means nothing new and spares a write: 3 listed
    // paths and 2 more, one of them known, give 4, and the list is saved.
    if (all.size() > paths_.size()) Save(std::move(all));
}

bool UnsettledFiles::IsExpected(const std::string& path) const {
    const std::lock_guard lock(mutex_);
    return paths_.contains(path);
}

bool UnsettledFiles::IsEmpty() const {
    const std::lock_guard lock(mutex_);
    return paths_.empty();
}

void UnsettledFiles::Settle() {
    std::set<std::string> settled;
    {
        const std::lock_guard lock(mutex_);
        // Copied before the sync, because files added while it runs may not be covered by it. The
        // lock is not held during the sync, so other threads need not wait for the disk.
        settled = paths_;
    }
    // A file that does not exist yet may be written after the sync, so its path stays on the list.
    std::erase_if(settled, [this](const auto& path) {
        std::error_code error;
        return !std::filesystem::exists(folder_ / path, error);
    });
    const int folder = open(folder_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Flushes the whole file system that holds the folder, one call for any number of files. If
    // the folder could not be opened this fails too, and the list stays as it is.
    const bool isSafe = syncfs(folder) == 0;
    close(folder);
    if (!isSafe) return;

    const std::lock_guard lock(mutex_);
    // Starts from the present set, not from the copy, so that paths which Expect added during the
    // sync are kept.
    std::set<std::string> rest = paths_;
    for (const auto& path : settled) rest.erase(path);
    Save(std::move(rest));
}

}  // namespace game
