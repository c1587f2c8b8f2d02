/*
 * Sets up a curl handle for one HTTP request and passes what comes back to the Receiver it derives
 * from. The constructor does all the preparation and throws if the address, a header or an option
 * is refused. While curl runs the handle, its write callback gives body bytes to Receive; End then
 * records the status and turns curl's result into an error if need be. The handle keeps plain
 * pointers into this object, which must therefore stay in place until curl is done with it.
 */
#ifndef __EMSCRIPTEN__
#include "engine/net/Transfer.h"

#include <algorithm>

namespace engine {
namespace {

constexpr long MOST_REDIRECTS = 8;
constexpr long BUFFER_SIZE = 100 << 10;

long Milliseconds(double seconds) { return static_cast<long>(seconds * 1000); }

}  // namespace

Transfer::Transfer(HttpRequest request, CancellationToken token)
    : Receiver(std::move(request)), token_(std::move(token)), easy_(curl_easy_init()) {
    if (!easy_) throw std::bad_alloc();
    const bool isSecure = curl_strnequal(request_.Url.c_str(), "https://", 8);
    if (!isSecure && !curl_strnequal(request_.Url.c_str(), "http://", 7)) throw Error("this is no web address");
    Set(CURLOPT_URL, request_.Url.c_str());
    Set(CURLOPT_ERRORBUFFER, reason_);
    Set(CURLOPT_NOSIGNAL, 1L);
    // A name that no resolver answers holds up nobody else.
    Set(CURLOPT_QUICK_EXIT, 1L);
    Set(CURLOPT_ACCEPT_ENCODING, "");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, MOST_REDIRECTS);
    // A request that began with https must not be led on to plain http; one that began with http
    // may go to either.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");
    SetBody();
    SetHeaders();
    SetLimits();

    Set(CURLOPT_BUFFERSIZE, BUFFER_SIZE);
    Set(CURLOPT_WRITEDATA, this);
    // curl is C code, through which no exception may pass. It is kept with Fail, and the returned
    // error value makes curl stop the transfer. The length is -1 when the server names none, which
    // Receive takes as unknown.
    Set(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t size, Transfer* self) -> size_t {
            try {
                long status = 0;
                curl_off_t length = 0;
                curl_easy_getinfo(self->Handle(), CURLINFO_RESPONSE_CODE, &status);
                curl_easy_getinfo(self->Handle(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
                self->Receive(static_cast<int>(status), length, {bytes, size});
                return size;
            } catch (...) {
                self->Fail(std::current_exception());
                return CURL_WRITEFUNC_ERROR;
            }
        });
    if (request_.Progress) {
        Set(CURLOPT_NOPROGRESS, 0L);
        Set(CURLOPT_XFERINFODATA, request_.Progress.get());
        Set(
            CURLOPT_XFERINFOFUNCTION,
            +[](HttpProgress* progress, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t) {
                progress->Total = total;
                progress->Received = received;
                return 0;
            });
    }
}

template <class Value>
void Transfer::Set(CURLoption option, Value value) {
    // curl reads the value as a variadic argument, with no conversion: callers must pass exactly
    // the type that the option expects, hence 1L and the casts to curl_off_t.
    const CURLcode result = curl_easy_setopt(easy_.get(), option, value);
    if (result != CURLE_OK) throw Error(curl_easy_strerror(result));
}

void Transfer::SetBody() {
    if (request_.Method == HttpMethod::Delete) Set(CURLOPT_CUSTOMREQUEST, MethodName(request_.Method));
    if (request_.Method != HttpMethod::Post) return;
    if (request_.Form.empty()) {
        Set(CURLOPT_POST, 1L);
        // curl keeps this pointer without copying the body; request_ lives as long as the handle.
        // With the size given, the body may contain zero bytes.
        Set(CURLOPT_POSTFIELDS, request_.Body.data());
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.Body.size()));
        return;
    }
    form_.reset(curl_mime_init(easy_.get()));
    for (const auto& part : request_.Form) {
        curl_mimepart* const piece = curl_mime_addpart(form_.get());
        curl_mime_name(piece, part.Name.c_str());
        curl_mime_data(piece, part.Content.data(), part.Content.size());
        if (!part.FileName.empty()) curl_mime_filename(piece, part.FileName.c_str());
        if (!part.ContentType.empty()) curl_mime_type(piece, part.ContentType.c_str());
    }
    Set(CURLOPT_MIMEPOST, form_.get());
}

void Transfer::SetHeaders() {
    // Without this, curl asks before a body whether it may come. Many servers do not answer, which costs a second.
    AddHeader("Expect:");
    // Without a type of the caller's, curl would claim one.
    if (request_.Form.empty()) AddHeader("Content-Type:");
    for (const auto& [name, value] : request_.Headers) {
        // In curl's notation "Name;" sends a header without a value, while "Name:" would leave the
        // header out.
        const std::string line = name + (value.empty() ? ";" : ": " + value);
        if (line.find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) {
            throw Error("the header " + name + " has more than one line");
        }
        AddHeader(line);
    }
    Set(CURLOPT_HTTPHEADER, headers_.get());
}

void Transfer::AddHeader(const std::string& line) {
    headers_.reset(curl_slist_append(headers_.release(), line.c_str()));
}

void Transfer::SetLimits() {
    Set(CURLOPT_TIMEOUT_MS, Milliseconds(request_.Timeout));
    if (request_.StallTimeout > 0) {
        Set(CURLOPT_CONNECTTIMEOUT_MS, Milliseconds(request_.StallTimeout));
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        // Less than one byte a second for this long ends the transfer. curl takes whole seconds:
        // 2.7 becomes 2, and 0.4 becomes 1, since 0 would switch the check off.
        Set(CURLOPT_LOW_SPEED_TIME, std::max(1L, static_cast<long>(request_.StallTimeout)));
    }
    Set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(request_.SizeLimit));
}

void Transfer::End(CURLcode result) {
    long status = 0;
    curl_easy_getinfo(easy_.get(), CURLINFO_RESPONSE_CODE, &status);
    response_.Status = static_cast<int>(status);
    // A status such as 404 is no failure for curl and arrives here with CURLE_OK.
    if (result != CURLE_OK) Fail(std::make_exception_ptr(Error(*reason_ ? reason_ : curl_easy_strerror(result))));
}

}  // namespace engine
#endif
