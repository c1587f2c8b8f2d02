#include "engine/net/Receiver.h"

namespace engine {

using Clock = std::chrono::steady_clock;

const char* MethodName(HttpMethod method) {
    switch (method) {
        case HttpMethod::Get:
            return "GET";
        case HttpMethod::Post:
            return "POST";
        case HttpMethod::Delete:
            return "DELETE";
    }
    return "";
}

void Receiver::Receive(int status, int64_t length, std::string_view bytes) {
    if (size_ == 0) {
        response_.Status = status;
        if (!request_.SaveTo.empty() && response_.IsSuccess()) {
            file_.emplace(request_.SaveTo);
        } else if (length > 0) {
            response_.Body.reserve(std::min<uint64_t>(length, request_.SizeLimit));
        }
        checked_ = Clock::now();
    }
    size_ += bytes.size();
    CheckFlow();
    if (size_ > request_.SizeLimit)
        throw Error("the body is longer than " + std::to_string(request_.SizeLimit) + " bytes");
    if (file_ && request_.Crc32) checksum_.process_bytes(bytes.data(), bytes.size());
    file_ ? file_->Write(bytes) : void(response_.Body.append(bytes));
}

void Receiver::CheckFlow() {
    const auto now = Clock::now();
    if (now - checked_ < std::chrono::duration<double>(request_.DripTimeout)) return;
    if (size_ - checkedSize_ < request_.DripSize) throw Error("it only drips");
    checked_ = now;
    checkedSize_ = size_;
}

void Receiver::Fail(std::exception_ptr error) {
    if (!error_) error_ = std::move(error);
}

HttpResponse Receiver::Take() {
    if (error_) std::rethrow_exception(error_);
    if (!request_.SaveTo.empty() && response_.IsSuccess()) {
        constexpr int partialContent = 206;
        if (response_.Status == partialContent) throw Error("the server sent a part, where all was asked for");
        if (request_.Crc32 && checksum_.checksum() != *request_.Crc32) throw Error("what came is damaged");
        if (!file_) file_.emplace(request_.SaveTo);
        file_->Commit(request_.WaitForDisk);
    }
    return std::move(response_);
}

HttpError Receiver::Error(const std::string& reason) const {
    std::string address = request_.Url.substr(0, request_.Url.find_first_of("?#"));
    const size_t host = address.find("//") + 2, end = address.find('@');
    if (end < address.find('/', host)) address.erase(host, end + 1 - host);
    return HttpError(std::string(MethodName(request_.Method)) + " " + address + ": " + reason);
}

}  // namespace engine
