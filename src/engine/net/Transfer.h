#pragma once

#include <curl/curl.h>

#include "engine/net/Receiver.h"

namespace engine {

/** One request on its way. The network thread owns it from its start to its end, the one who asked afterwards. */
class Transfer : public Receiver {
  public:
    /** HttpError when the request makes no sense. */
    Transfer(HttpRequest request, CancellationToken token);

    CURL* Handle() const { return easy_.get(); }
    bool IsCancelled() const { return token_.IsCancelled(); }
    void End(CURLcode result);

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

    const CancellationToken token_;
    std::unique_ptr<curl_slist, Release<curl_slist_free_all>> headers_;
    std::unique_ptr<curl_mime, Release<curl_mime_free>> form_;
    const std::unique_ptr<CURL, Release<curl_easy_cleanup>> easy_;
    char reason_[CURL_ERROR_SIZE] = "";
};

}  // namespace engine
