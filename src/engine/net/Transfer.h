#pragma once

#include <curl/curl.h>

#include <boost/crc.hpp>
#include <optional>

#include "engine/net/Http.h"
#include "engine/net/PartialFile.h"

namespace engine {

/** One request on its way. The network thread owns it from its start to its end, the one who asked afterwards. */
class Transfer {
  public:
    /** HttpError when the request makes no sense. */
    Transfer(HttpRequest request, CancellationToken token);
    Transfer(const Transfer&) = delete;

    CURL* Handle() const { return easy_.get(); }
    bool IsCancelled() const { return token_.IsCancelled(); }
    void End(CURLcode result);
    void Cancel();

    /** After the end: the answer, with its file in place, or the error. May wait for the disk. */
    HttpResponse Take();

  private:
    template <auto release>
    struct Release {
        void operator()(auto* what) const { release(what); }
    };
    template <class Value>
    void Set(CURLoption option, Value value);
    void SetHeaders();
    void AddHeader(const std::string& line);
    void SetBody();
    void SetLimits();
    void Receive(std::string_view bytes);
    HttpError Error(const std::string& reason) const;

    const HttpRequest request_;
    const CancellationToken token_;
    std::unique_ptr<curl_slist, Release<curl_slist_free_all>> headers_;
    std::unique_ptr<curl_mime, Release<curl_mime_free>> form_;
    const std::unique_ptr<CURL, Release<curl_easy_cleanup>> easy_;
    char reason_[CURL_ERROR_SIZE] = "";

    HttpResponse response_;
    std::optional<PartialFile> file_;
    uint64_t size_ = 0;
    boost::crc_32_type checksum_;
    std::exception_ptr error_;
};

}  // namespace engine
