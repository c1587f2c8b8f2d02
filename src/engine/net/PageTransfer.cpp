#ifdef __EMSCRIPTEN__
#include "engine/net/PageTransfer.h"

#include <emscripten/emscripten.h>
#include <emscripten/threading.h>

#include <algorithm>
#include <random>

#include "engine/core/Json.h"
#include "engine/core/Loop.h"

namespace engine {
namespace {

/** No browser asks one server for more at once. The time-outs of those behind would begin before anybody asks for them.
 */
constexpr size_t MOST_RUNNING = 6;

}  // namespace

// clang-format off
EM_JS_DEPS(fetch, "$UTF8ToString,$stringToNewUTF8");
EM_JS(void, BeginFetch, (Transfer* self, const char* method, const char* url, const char* headers, const char* body,
                    size_t size, double timeout, double stallTimeout), {
    const request = {method: UTF8ToString(method), headers: JSON.parse(UTF8ToString(headers))};
    // Browsers have an option for this header, for which they need no other server's permission.
    if (request.headers['Cache-Control'] === 'no-cache') {
        request.cache = 'no-store';
        delete request.headers['Cache-Control'];
    }
    // A copy, since browsers do not send memory that threads share.
    if (request.method === 'POST') request.body = HEAPU8.slice(body, body + size);
    const abort = new AbortController();
    request.signal = abort.signal;
    let reason = "";
    const stop = why => { reason = reason || why; abort.abort(); };
    const watch = setInterval(() => { if (_IsTransferCancelled(self)) stop('cancelled'); }, 20);
    const whole = timeout > 0 && setTimeout(stop, timeout * 1000, 'it took longer than ' + timeout + ' seconds');
    let silence = 0;
    const hear = () => {
        clearTimeout(silence);
        if (stallTimeout > 0) silence = setTimeout(stop, stallTimeout * 1000, 'nothing came for ' + stallTimeout + ' seconds');
    };
    const carry = async () => {
        hear();
        const answer = await fetch(UTF8ToString(url), request);
        // Of a packed body, only the packed length is known.
        const total = answer.headers.get('Content-Encoding') ? 0 : Number(answer.headers.get('Content-Length'));
        const reader = answer.body && answer.body.getReader();
        while (reader) {
            hear();
            const {done, value} = await reader.read();
            if (done) break;
            const place = _malloc(value.length);
            HEAPU8.set(value, place);
            const goesOn = _ReceiveTransfer(self, answer.status, total, place, value.length);
            _free(place);
            if (!goesOn) stop('not wanted');
        }
        return answer.status;
    };
    carry().catch(error => { reason = reason || String(error.message || error); return 0; }).then(status => {
        clearInterval(watch);
        clearTimeout(whole);
        clearTimeout(silence);
        const text = stringToNewUTF8(reason);
        _EndTransfer(self, status, text);
        _free(text);
    });
});
// clang-format on

extern "C" {
EMSCRIPTEN_KEEPALIVE bool IsTransferCancelled(const Transfer* self) {
    NetworkThread::Get().DropCancelled();
    return self->IsCancelled();
}
EMSCRIPTEN_KEEPALIVE bool ReceiveTransfer(Transfer* self, int status, double total, const char* bytes, size_t size) {
    return self->Receive(status, static_cast<int64_t>(total), {bytes, size});
}
EMSCRIPTEN_KEEPALIVE void EndTransfer(Transfer* self, int status, const char* error) { self->End(status, error); }
}

Transfer::Transfer(HttpRequest request, CancellationToken token)
    : Receiver(std::move(request)), token_(std::move(token)), body_(request_.Body) {
    if (!request_.Url.starts_with("http://") && !request_.Url.starts_with("https://")) {
        throw Error("this is no web address");
    }
    json::object headers;
    for (const auto& [name, value] : request_.Headers) {
        if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) {
            throw Error("the header " + name + " has more than one line");
        }
        headers[name] = value;
    }
    if (!request_.Form.empty()) headers["Content-Type"] = "multipart/form-data; boundary=" + SetForm();
    headers_ = ToJson(json::value(headers));
}

std::string Transfer::SetForm() {
    std::random_device random;
    const std::string boundary = "part-" + std::to_string(random()) + std::to_string(random());
    const auto quoted = [](const std::string& text) {
        std::string safe = "\"";
        for (const char c : text) {
            safe += c == '"' ? "%22" : c == '\r' ? "%0D" : c == '\n' ? "%0A" : std::string(1, c);
        }
        return safe + '"';
    };
    body_.clear();
    for (const HttpFormPart& part : request_.Form) {
        body_ += "--" + boundary + "\r\nContent-Disposition: form-data; name=" + quoted(part.Name);
        if (!part.FileName.empty()) body_ += "; filename=" + quoted(part.FileName);
        if (!part.ContentType.empty()) body_ += "\r\nContent-Type: " + part.ContentType;
        body_ += "\r\n\r\n" + part.Content + "\r\n";
    }
    body_ += "--" + boundary + "--\r\n";
    return boundary;
}

bool Transfer::Receive(int status, int64_t length, std::string_view bytes) {
    try {
        if (request_.Progress) {
            request_.Progress->Total = length;
            request_.Progress->Received += bytes.size();
        }
        Receiver::Receive(status, length, bytes);
        return true;
    } catch (...) {
        Fail(std::current_exception());
        return false;
    }
}

void Transfer::End(int status, const std::string& error) {
    response_.Status = status;
    if (IsCancelled()) Fail(std::make_exception_ptr(OperationCancelled()));
    if (!error.empty()) Fail(std::make_exception_ptr(Error(error)));
    NetworkThread::Get().FinishEnded(this);
}

NetworkThread& NetworkThread::Get() {
    static auto* const network = new NetworkThread;
    return *network;
}

void NetworkThread::Start(std::shared_ptr<Transfer> transfer, std::function<void()> ended) {
    if (!emscripten_is_main_browser_thread()) {
        PostToMainThread([this, transfer, ended] { Start(transfer, ended); });
        return;
    }
    transfer->ended_ = std::move(ended);
    waiting_.push_back(std::move(transfer));
    StartWaiting();
}

void NetworkThread::StartWaiting() {
    for (; !waiting_.empty() && running_.size() < MOST_RUNNING; waiting_.pop_front()) {
        Transfer& next = *running_.emplace_back(std::move(waiting_.front()));
        const HttpRequest& request = next.request_;
        BeginFetch(&next, MethodName(request.Method), request.Url.c_str(), next.headers_.c_str(), next.body_.data(),
                   next.body_.size(), request.Timeout, request.StallTimeout);
    }
}

void NetworkThread::DropCancelled() {
    std::erase_if(waiting_, [](const auto& transfer) {
        if (!transfer->IsCancelled()) return false;
        transfer->Fail(std::make_exception_ptr(OperationCancelled()));
        PostToMainThread(std::move(transfer->ended_));
        return true;
    });
}

void NetworkThread::FinishEnded(const Transfer* transfer) {
    const auto place = std::ranges::find(running_, transfer, &std::shared_ptr<Transfer>::get);
    // The call comes after the transfer was removed here, so that its last owner is the one who asked.
    PostToMainThread(std::move((*place)->ended_));
    running_.erase(place);
    StartWaiting();
}

}  // namespace engine
#endif
