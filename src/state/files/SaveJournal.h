#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <vector>

#include "engine/core/Files.h"
#include "framework/files/File.h"

namespace game {

/** Two games on the same folder would mix their saves: only the first one writes. */
class AnotherGameSaves : public FileError {
  public:
    using FileError::FileError;
};

/** Somebody has deleted the saves while the game runs. Thrown once; the next write begins anew, with nothing there. */
class SavesVanished : public FileError {
  public:
    using FileError::FileError;
};

/**
 * Replaces several files of a folder as one. What they are to hold goes into a journal beside them first, and is safe
 * when that is; then the files follow. Whatever happens in between, a kill or a power cut, the next start brings all of
 * them to where the journal says, or leaves all as they were. Any thread; calls wait for each other.
 *
 * One running game at a time has the folder. A second one reads what is there and can write nothing, until the first
 * one has ended and has left the files as the second one found them.
 */
class SaveJournal {
  public:
    /** Finishes what was begun before the last end. Without a folder that can be written, files are read as they are.
     */
    explicit SaveJournal(std::filesystem::path directory);
    /** Everything is in the files then, and the journal is gone. */
    ~SaveJournal();
    SaveJournal(const SaveJournal&) = delete;

    using Files = std::vector<std::pair<std::filesystem::path, Bytes>>;
    /** Paths are relative to the folder. FileError when it failed, and then nothing has changed. */
    void Write(const Files& files);
    /** What the file is to hold, if that is still in the journal only. */
    Bytes Pending(const std::filesystem::path& file);
    /** False when there is no such file. */
    bool Delete(const std::filesystem::path& file);

  private:
    struct File {
        /** What the file is to hold. */
        Bytes Content;
        /** The file holds it already. */
        bool IsWritten = false;
    };
    /** When each file was written, and its size. */
    using Looks = std::map<std::filesystem::path, std::pair<std::filesystem::file_time_type, uintmax_t>>;

    void Begin();
    void Forget();
    bool HasVanished() const;
    bool TakeFolder();
    void TakeOver();
    Looks Look() const;
    void Recover();
    /** Reads a record's files. False when that takes more than the journal. */
    bool TakeFiles(std::string_view record);
    std::string MakeRecord(const Files& files) const;
    void AppendRecord(std::string bytes);
    /**
     * Writes the files that do not hold their content yet. A journal of more than `mostJournal` bytes is begun anew,
     * with what could not be written.
     */
    void Settle(size_t mostJournal);
    /** Files that the disk does not take count as not written. */
    void FlushFiles();

    const std::filesystem::path directory_, journal_;
    std::mutex mutex_;
    int folder_ = -1, descriptor_ = -1;
    bool isOurs_ = false;
    size_t size_ = 0;
    /** The journal's size if it held no differences: so much work it is to read. */
    size_t wholeSize_ = 0;
    /** The last record's number. */
    uint32_t number_ = 0;
    /** The files as a second game has found them. */
    Looks seen_;
    /** Every file that the journal names, except what a damaged record leaves open. */
    std::map<std::filesystem::path, File> files_;
};

}  // namespace game
