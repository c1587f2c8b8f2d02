#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Task.h"

namespace engine {

enum class HttpMethod { Get, Post, Delete };

/** A named piece of a form. With a file name it arrives as an uploaded file. */
struct HttpFormPart {
    std::string Name, Content, FileName, ContentType;
};

/** Counts the body's bytes as they come; any thread may look. */
struct HttpProgress {
    std::atomic<uint64_t> Received = 0;
    /** 0 as long as the server has not said. */
    std::atomic<uint64_t> Total = 0;
};

/** The address begins with http://, https:// or file://; anything else is an error. */
struct HttpRequest {
    HttpRequest(std::string url, HttpMethod method = HttpMethod::Get) : Url(std::move(url)), Method(method) {}

    std::string Url;
    HttpMethod Method;
    std::vector<std::pair<std::string, std::string>> Headers;
    /** For a post: either of these. */
    std::string Body;
    std::vector<HttpFormPart> Form;

    /** Limits in seconds: for the whole request, and for a time without a single byte. 0 is no limit. */
    double Timeout = 60;
    double StallTimeout = 20;
    /** A body that only drips is given up, too: when less than so many bytes come within so many seconds. */
    uint64_t DripSize = 0;
    double DripTimeout = 60;
    /** A longer body, unpacked, is an error. */
    uint64_t SizeLimit = 256 << 20;

    /**
     * Where the body of a success (200 to 299) goes instead of into memory. The file appears, or replaces an older one,
     * when it is complete; after a failure it is as before. When the process is killed meanwhile, a sibling stays
     * behind: the same name, then ".part", the process and a number.
     */
    std::filesystem::path SaveTo;
    /** The checksum that the saved body must have; another one is an error. */
    std::optional<uint32_t> Crc32;
    /**
     * Whether the answer waits until that file is safe on the disk. Without it, many small files come much faster, but
     * a power cut within the next half minute can damage the file or take it away.
     */
    bool WaitForDisk = true;
    std::shared_ptr<HttpProgress> Progress;
};

struct HttpResponse {
    int Status = 0;
    std::string Body;

    bool IsSuccess() const { return Status >= 200 && Status < 300; }
    /** "NotFound"; the number when it has no name. */
    std::string StatusName() const;
};

/** There is no complete answer. The text says why, and names the address without what may be secret in it. */
class HttpError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

/**
 * Any number of requests go on at the same time, on a thread of their own; connections are reused. An answer with any
 * status is a result. HttpError when there is none, FileError when SaveTo cannot be written, OperationCancelled within
 * a moment after the token was cancelled.
 *
 * Packed bodies are unpacked. Certificates are checked. Redirects are followed a few times, never from https to http
 * and never to a file. A file answers with 200, a missing one with 404.
 */
Task<HttpResponse> SendHttp(HttpRequest request, CancellationToken token = {});

/** SendHttp for other threads than the main one: blocks until the end. */
HttpResponse SendHttpAndWait(const HttpRequest& request, const CancellationToken& token = {});

}  // namespace engine
