#include "engine/net/Http.h"

#include <boost/describe.hpp>
#include <future>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Loop.h"
#include "engine/net/FileUrl.h"
#ifdef __EMSCRIPTEN__
#include "engine/net/PageTransfer.h"
#else
#include "engine/net/NetworkThread.h"
#endif

namespace engine {
namespace {

enum class Status {
    OK = 200,
    Created = 201,
    Accepted = 202,
    NoContent = 204,
    PartialContent = 206,
    MultipleChoices = 300,
    MovedPermanently = 301,
    Found = 302,
    SeeOther = 303,
    NotModified = 304,
    BadRequest = 400,
    Unauthorized = 401,
    PaymentRequired = 402,
    Forbidden = 403,
    NotFound = 404,
    MethodNotAllowed = 405,
    RequestTimeout = 408,
    Conflict = 409,
    Gone = 410,
    TooManyRequests = 429,
    InternalServerError = 500,
    NotImplemented = 501,
    BadGateway = 502,
    ServiceUnavailable = 503,
    GatewayTimeout = 504
};
BOOST_DESCRIBE_ENUM(Status, OK, Created, Accepted, NoContent, PartialContent, MultipleChoices, MovedPermanently, Found,
                    SeeOther, NotModified, BadRequest, Unauthorized, PaymentRequired, Forbidden, NotFound,
                    MethodNotAllowed, RequestTimeout, Conflict, Gone, TooManyRequests, InternalServerError,
                    NotImplemented, BadGateway, ServiceUnavailable, GatewayTimeout)

}  // namespace

std::string HttpResponse::StatusName() const { return EnumName(static_cast<engine::Status>(Status)); }

Task<HttpResponse> SendHttp(HttpRequest request, CancellationToken token) {
    token.ThrowIfCancelled();
    if (IsFileUrl(request.Url)) {
        const auto answer = RunOnPool([request] { return AnswerFromFile(request); });
        co_return co_await answer;
    }

    const bool isSaved = !request.SaveTo.empty();
    const auto transfer = std::make_shared<Transfer>(std::move(request), std::move(token));
    const TaskSource<> ended;
    NetworkThread::Get().Start(transfer, [ended] { ended.Complete(); });
    co_await ended.Task();
    if (!isSaved) co_return transfer->Take();
    const auto saved = RunOnPool([transfer] { return transfer->Take(); });
    co_return co_await saved;
}

HttpResponse SendHttpAndWait(const HttpRequest& request, const CancellationToken& token) {
    token.ThrowIfCancelled();
    if (IsFileUrl(request.Url)) return AnswerFromFile(request);

    const auto transfer = std::make_shared<Transfer>(request, token);
    const auto ended = std::make_shared<std::promise<void>>();
    NetworkThread::Get().Start(transfer, [ended] { ended->set_value(); });
    ended->get_future().wait();
    return transfer->Take();
}

}  // namespace engine
