#pragma once

#include <boost/crc.hpp>
#include <chrono>
#include <optional>

#include "engine/net/Http.h"
#include "engine/net/PartialFile.h"

namespace engine {

/** What comes back for a request: keeps its limits, and puts the body where it was asked for. */
class Receiver {
  public:
    explicit Receiver(HttpRequest request) : request_(std::move(request)) {}
    Receiver(const Receiver&) = delete;

    /** The body's next bytes. `length` is all of it, or 0 or less. Throws when there is no use in going on. */
    void Receive(int status, int64_t length, std::string_view bytes);
    /** What went wrong first counts. */
    void Fail(std::exception_ptr error);

    /** After the end: the answer, with its file in place, or the error. May wait for the disk. */
    HttpResponse Take();

  protected:
    HttpError Error(const std::string& reason) const;

    const HttpRequest request_;
    HttpResponse response_;

  private:
    void CheckFlow();

    std::optional<PartialFile> file_;
    uint64_t size_ = 0;
    /** When the body last came fast enough, and its size by then. */
    std::chrono::steady_clock::time_point checked_;
    uint64_t checkedSize_ = 0;
    boost::crc_32_type checksum_;
    std::exception_ptr error_;
};

const char* MethodName(HttpMethod method);

}  // namespace engine
