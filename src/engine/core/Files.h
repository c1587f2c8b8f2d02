#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

/** Says what could not be done with which file, and why. */
class FileError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

/**
 * The directories that the engine knows: `Assets` is what an editor would hold, `Streaming` the content that the game
 * ships with (both read-only), `Persistent` what the game writes.
 */
struct Directories {
    std::filesystem::path Assets = "assets";
    std::filesystem::path Streaming = "build/content";
    std::filesystem::path Persistent;
};
const Directories& GetDirectories();
void SetDirectories(Directories directories);

/** None when there is no such file; FileError when it cannot be read. On any thread. */
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/**
 * Replaces the file as a whole, its folders made as needed. Whatever happens, a full disk or the end of the process,
 * the file holds afterwards either all of the old bytes or all of the new. FileError when it could not be written.
 * Without `flush`, a power cut can take the file away: only for what can be had again.
 */
void WriteFile(const std::filesystem::path& path, std::string_view bytes, bool flush = true);

/**
 * Whether the file is what a killed process has left of a write or a download. To be asked before this process writes
 * in the same place.
 */
bool IsUnfinished(const std::filesystem::path& path);

/**
 * Whether so little room is left that saved games may need it: then nothing is written there that can be had again. On
 * any thread.
 */
bool IsDiskFull(const std::filesystem::path& folder);

/**
 * Makes a folder below `root`, and sees to it that everything between them is a folder too. A link there may lead to
 * files that are the player's: it is put aside. FileError when the folder cannot be had.
 */
void MakeOwnFolder(const std::filesystem::path& root, const std::filesystem::path& folder);

}  // namespace engine
