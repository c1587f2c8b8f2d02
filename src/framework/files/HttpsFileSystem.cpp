#include "framework/files/HttpsFileSystem.h"

#include "engine/core/Format.h"
#include "engine/net/FileUrl.h"
#include "framework/files/FileUtils.h"

namespace game {

HttpRequest HttpsFileSystem::RequestFor(const std::string& path, HttpMethod method) const {
    // A web page's files are asked for with their version behind.
    const size_t query = std::min(path.find("?version="), path.size());
    const std::string inside = FileUtils::PathInside(basePath_, path.substr(0, query));
    const size_t base = std::min(std::string(basePath_).size(), inside.size());
    HttpRequest request(inside.substr(0, base) + EncodePath(inside.substr(base)) + path.substr(query), method);
    request.Timeout = requestTimeoutInSeconds_;
    return request;
}

Task<bool> HttpsFileSystem::Exists(std::string uri, CancellationToken token) {
    const HttpResponse response = co_await SendHttp(RequestFor(FileUtils::PathFromUri(uri)), token);
    co_return response.IsSuccess();
}

Task<Bytes> HttpsFileSystem::Read(std::string uri, CancellationToken token, std::string version) {
    const std::string folder = version.empty() ? "" : version + "/";
    const HttpRequest request = RequestFor(folder + FileUtils::PathFromUri(uri));
    for (int attempt = 1;; ++attempt) {
        const bool isLast = attempt >= maxDownloadRetries_;
        try {
            HttpResponse response = co_await SendHttp(request, token);
            if (response.IsSuccess()) co_return std::make_shared<std::string>(std::move(response.Body));
            if (isLast) {
                throw FileNotFound(
                    Format("Could not read file at path '{0}'. Error code: {1}", request.Url, response.StatusName()));
            }
        } catch (const HttpError&) {
            if (isLast) throw;
        }
    }
}

Task<> HttpsFileSystem::Write(std::string uri, Bytes bytes, CancellationToken token) {
    HttpRequest request = RequestFor(FileUtils::PathFromUri(uri), HttpMethod::Post);
    request.Body = *bytes;
    const HttpResponse response = co_await SendHttp(request, token);
    if (response.IsSuccess()) co_return;
    throw FileError(Format("Could not write file at path '{0}'. Error code: {1}", request.Url, response.StatusName()));
}

Task<> HttpsFileSystem::Delete(std::string uri, CancellationToken token) {
    const HttpResponse response = co_await SendHttp(RequestFor(FileUtils::PathFromUri(uri), HttpMethod::Delete), token);
    if (response.IsSuccess()) co_return;
    throw FileNotFound(Format("Could not find file. Uri {0}. Error code: {1}", uri, response.StatusName()));
}

}  // namespace game
