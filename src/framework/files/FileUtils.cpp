#include "framework/files/FileUtils.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "framework/Game.h"

namespace game {
namespace {

bool IsInside(const std::filesystem::path& directory, const std::filesystem::path& path) {
    const auto way = path.lexically_normal().lexically_relative(directory.lexically_normal());
    return !directory.empty() && !way.empty() && *way.begin() != "..";
}

}  // namespace

std::string FileUtils::PathFromUri(const std::string& uri) {
    const size_t header = uri.find("://");
    return header == std::string::npos ? uri : uri.substr(header + 3);
}

std::string FileUtils::PathFileNameUri(const std::string& uri, bool includeExtension) {
    const std::filesystem::path path = PathFromUri(uri);
    return includeExtension ? path.filename() : path.stem();
}

std::string FileUtils::ValidatedFileName(std::string filePath) {
    filePath = DirectoryUtility::NormalizePath(std::move(filePath));
    std::replace(filePath.begin(), filePath.end(), '\0', '_');
    return filePath;
}

std::filesystem::path FileUtils::PathInside(const std::filesystem::path& directory, const std::string& path) {
    auto inside = directory / std::filesystem::path(ValidatedFileName(path)).lexically_normal();
    if (!IsInside(directory, inside)) throw FileError("The path leads out of its directory: " + path);
    return inside;
}

std::filesystem::path FileUtils::FullPath(const std::filesystem::path& basePath, const std::string& uri) {
    if (!basePath.empty()) return PathInside(basePath, PathFromUri(uri));
    std::filesystem::path path = ValidatedFileName(PathFromUri(uri));
    if (!IsInside(GetDirectories().Persistent, path) && !IsInside(GetDirectories().Streaming, path)) {
        throw FileError("The path leads out of the game's directories: " + uri);
    }
    return path;
}

std::string DirectoryUtility::NormalizePath(std::string path) {
    std::replace(path.begin(), path.end(), '\\', '/');
    return path;
}

void DirectoryUtility::CreateDirectoryIfNotExists(const std::filesystem::path& directoryPath) {
    if (std::filesystem::create_directories(directoryPath)) LogInfo("Create directory: " + directoryPath.string());
}

}  // namespace game
