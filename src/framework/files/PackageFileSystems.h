#pragma once

#include "framework/files/LocalFileSystem.h"
#include "framework/files/MemoryFileSystem.h"

namespace game {

/**
 * The content inside the installed package, which can only be asked for by address. `webRequestProtocol` stands before
 * paths that name no scheme themselves. Writing and deleting reach the disk.
 */
class AndroidFileSystem : public LocalFileSystem {
  public:
    explicit AndroidFileSystem(std::string webRequestProtocol, std::filesystem::path basePath = {})
        : LocalFileSystem(std::move(basePath)), webRequestProtocol_(std::move(webRequestProtocol)) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;

  private:
    const std::string webRequestProtocol_;
};

/** On a web page: what was written stays in memory, everything else comes from the page's server. */
class WebGLFileSystem : public MemoryFileSystem {
  public:
    explicit WebGLFileSystem(std::string webRequestProtocol)
        : server_(std::make_shared<AndroidFileSystem>(std::move(webRequestProtocol))) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;

  private:
    const std::shared_ptr<IFileSystem> server_;
};

}  // namespace game
