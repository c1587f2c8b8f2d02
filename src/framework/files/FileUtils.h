#pragma once

#include <filesystem>
#include <string>

namespace game {

/** Paths in URIs. */
class FileUtils {
  public:
    /** What follows the first "://"; all of it when there is none. */
    static std::string PathFromUri(const std::string& uri);
    /** The last part of the path. */
    static std::string PathFileNameUri(const std::string& uri, bool includeExtension);
    /** With "/" between its parts, and without what no file name may hold. */
    static std::string ValidatedFileName(std::string filePath);

    /**
     * The path in `directory`. For every path that comes from outside, from a manifest for example: when it leads out
     * of the directory, this throws FileError.
     */
    static std::filesystem::path PathInside(const std::filesystem::path& directory, const std::string& path);
    /**
     * Where a URI leads: a place below `basePath` or, when that is empty, one in the game's own directories, which the
     * URI names in full. Anything else is a FileError.
     */
    static std::filesystem::path FullPath(const std::filesystem::path& basePath, const std::string& uri);
};

/** Folders of the device. */
struct DirectoryUtility {
    static std::string NormalizePath(std::string path);
    static void CreateDirectoryIfNotExists(const std::filesystem::path& directoryPath);
};

}  // namespace game
