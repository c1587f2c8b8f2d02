#pragma once

#include "framework/files/Protocol.h"

namespace game {

/**
 * Files on the disk. A file is replaced as a whole: even when the process ends in the middle of it, the old or the new
 * one is there. Without a base path, URIs carry a full path into the game's own directories.
 */
class LocalFileSystem : public IFileSystem {
  public:
    explicit LocalFileSystem(std::filesystem::path basePath = {}) : basePath_(std::move(basePath)) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;
    Task<> Write(std::string uri, Bytes bytes, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;
    Task<> Rename(std::string uri, std::string newUri, CancellationToken token) override;

  protected:
    const std::filesystem::path basePath_;
};

}  // namespace game
