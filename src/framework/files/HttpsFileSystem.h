#pragma once

#include "engine/net/Http.h"
#include "framework/files/Protocol.h"

namespace game {

/**
 * Files on a web server, below a base address. Reading tries several times; the version is the first folder. Everything
 * else is one request.
 */
class HttpsFileSystem : public IFileSystem {
  public:
    HttpsFileSystem(std::string basePath, double requestTimeoutInSeconds, int maxDownloadRetries)
        : basePath_(std::move(basePath)),
          requestTimeoutInSeconds_(requestTimeoutInSeconds),
          maxDownloadRetries_(maxDownloadRetries) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;
    Task<> Write(std::string uri, Bytes bytes, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;

  private:
    HttpRequest RequestFor(const std::string& path, HttpMethod method = HttpMethod::Get) const;

    const std::string basePath_;
    const double requestTimeoutInSeconds_;
    /** Attempts for each download, the first one included. */
    const int maxDownloadRetries_;
};

}  // namespace game
