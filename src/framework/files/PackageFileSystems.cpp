#include "framework/files/PackageFileSystems.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/net/FileUrl.h"
#include "framework/files/FileUtils.h"

namespace game {
namespace {

std::string RequestUri(const std::string& path, const std::string& webRequestProtocol) {
    const size_t scheme = path.find("://");
    const bool hasScheme = scheme != std::string::npos && path.find('/') == scheme + 1;
    // The content's place may be an address already, and a web page's files are asked for with their version behind.
    const std::string content = GetDirectories().Streaming.string();
    const size_t name = hasScheme && path.starts_with(content) ? content.size() : 0;
    const size_t query = std::min(path.find("?version="), path.size());
    return (hasScheme ? "" : webRequestProtocol) + path.substr(0, name) + EncodePath(path.substr(name, query - name)) +
           path.substr(query);
}

}  // namespace

Task<bool> AndroidFileSystem::Exists(std::string uri, CancellationToken token) {
    const std::string address = RequestUri(FileUtils::FullPath(basePath_, uri), webRequestProtocol_);
    try {
        const HttpResponse response = co_await SendHttp(address, token);
        co_return response.IsSuccess();
    } catch (const HttpError&) {
        co_return false;
    }
}

Task<Bytes> AndroidFileSystem::Read(std::string uri, CancellationToken token, std::string) {
    const std::string address = RequestUri(FileUtils::FullPath(basePath_, uri), webRequestProtocol_);
    HttpResponse response = co_await SendHttp(address, token);
    if (response.IsSuccess()) co_return std::make_shared<std::string>(std::move(response.Body));
    throw FileNotFound("Could not read file at path '" + address + "'. Error: " + response.StatusName());
}

Task<bool> WebGLFileSystem::Exists(std::string uri, CancellationToken token) {
    if (files_.Contains(uri)) return true;
    return server_->Exists(uri, token);
}

Task<Bytes> WebGLFileSystem::Read(std::string uri, CancellationToken token, std::string version) {
    if (const Bytes* const written = files_.Find(uri)) return *written;
    return server_->Read(uri + "?version=" + version, token, version);
}

}  // namespace game
