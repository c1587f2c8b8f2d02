#include "WebServer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <optional>
#include <sstream>
#include <system_error>

namespace {

/** Reads requests from a connection, which may carry several. */
class Reader {
  public:
    explicit Reader(int connection) : connection_(connection) {}

    std::optional<WebServer::Request> Next() {
        size_t end;
        while ((end = buffer_.find("\r\n\r\n")) == std::string::npos) {
            if (!Receive()) return std::nullopt;
        }
        std::istringstream head(buffer_.substr(0, end + 2));
        buffer_.erase(0, end + 4);

        WebServer::Request request;
        std::string line;
        head >> request.Method >> request.Path;
        std::getline(head, line);
        while (std::getline(head, line) && line.size() > 1) {
            std::string name = line.substr(0, line.find(':'));
            std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
            const size_t value = line.find_first_not_of(' ', name.size() + 1);
            request.Headers[name] = line.substr(value, line.size() - 1 - value);
        }
        if (const size_t query = request.Path.find('?'); query != std::string::npos) {
            request.Query = request.Path.substr(query + 1);
            request.Path.resize(query);
        }
        for (size_t i = 0; (i = request.Path.find('%', i)) != std::string::npos; ++i) {
            request.Path.replace(i, 3, 1, static_cast<char>(std::stoi(request.Path.substr(i + 1, 2), nullptr, 16)));
        }
        const size_t length =
            request.Headers.count("content-length") ? std::stoul(request.Headers["content-length"]) : 0;
        while (buffer_.size() < length) {
            if (!Receive()) return std::nullopt;
        }
        request.Body = buffer_.substr(0, length);
        buffer_.erase(0, length);
        return request;
    }

  private:
    bool Receive() {
        char bytes[16384];
        const ssize_t count = recv(connection_, bytes, sizeof bytes, 0);
        if (count > 0) buffer_.append(bytes, count);
        return count > 0;
    }

    const int connection_;
    std::string buffer_;
};

WebServer::Answer AnswerFrom(const std::filesystem::path& file) {
    WebServer::Answer answer;
    std::ifstream stream(file, std::ios::binary);
    if (!std::filesystem::is_regular_file(file) || !stream) return {.Status = 404, .Body = "There is no such file"};
    answer.Body.resize(std::filesystem::file_size(file));
    stream.read(answer.Body.data(), answer.Body.size());
    return answer;
}

std::chrono::nanoseconds Seconds(double seconds) {
    return std::chrono::nanoseconds(static_cast<int64_t>(seconds * 1e9));
}

bool SendAll(int connection, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0) return false;
        bytes.remove_prefix(count);
    }
    return true;
}

int SocketAt(int port) {
    const int made = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int again = 1;
    setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
    if (bind(made, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
        const int error = errno;
        close(made);
        throw std::system_error(error, std::generic_category(), "the test server has no port");
    }
    return made;
}

}  // namespace

KeptPort::KeptPort(int port) : socket_(SocketAt(port)) {}

KeptPort::~KeptPort() { close(socket_); }

WebServer::WebServer(std::filesystem::path folder, Change change, int port)
    : folder_(std::move(folder)), listener_(SocketAt(port)), change_(std::move(change)) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    if (listen(listener_, 1024) != 0 || getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        throw std::system_error(errno, std::generic_category(), "the test server cannot listen");
    }
    port_ = ntohs(address.sin_port);
    accepting_ = std::thread([this] { Accept(); });
}

WebServer::~WebServer() {
    stopping_ = true;
    shutdown(listener_, SHUT_RDWR);
    accepting_.join();
    {
        std::lock_guard lock(mutex_);
        for (const int connection : connections_) shutdown(connection, SHUT_RDWR);
    }
    for (auto& thread : threads_) thread.join();
    close(listener_);
}

std::string WebServer::Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port_) + "/" + path;
}

void WebServer::SetChange(Change change) {
    std::lock_guard lock(mutex_);
    change_ = std::move(change);
}

std::vector<WebServer::Request> WebServer::Requests() const {
    std::lock_guard lock(mutex_);
    return requests_;
}

void WebServer::Accept() {
    while (!stopping_) {
        const int connection = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0) continue;
        const int on = 1;
        setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        std::lock_guard lock(mutex_);
        const auto place = connections_.insert(connections_.end(), connection);
        threads_.emplace_back([this, place, connection] {
            Serve(connection);
            std::lock_guard lock(mutex_);
            connections_.erase(place);
            close(connection);
        });
    }
}

void WebServer::Serve(int connection) {
    Reader reader(connection);
    while (const auto request = reader.Next()) {
        Answer answer = AnswerFrom(folder_ / request->Path.substr(1));
        Change change;
        {
            std::lock_guard lock(mutex_);
            requests_.push_back(*request);
            change = change_;
        }
        if (change) change(*request, answer);
        if (!Send(connection, answer)) return;
    }
}

/** Answers whether the connection can carry another request. */
bool WebServer::Send(int connection, const Answer& answer) {
    SleepUntil(Clock::now() + Seconds(answer.Delay));
    std::string head = "HTTP/1.1 " + std::to_string(answer.Status) + " Answer\r\n";
    for (const auto& [name, value] : answer.Headers) head += name + ": " + value + "\r\n";
    head += answer.HidesLength ? "Connection: close" : "Content-Length: " + std::to_string(answer.Body.size());
    head += "\r\n\r\n";

    const std::string_view body = std::string_view(answer.Body).substr(0, answer.CutAfter);
    if (answer.BytesPerSecond == 0) {
        head += body;
        return SendAll(connection, head) && body.size() == answer.Body.size() && !answer.HidesLength;
    }
    if (!SendAll(connection, head)) return false;
    constexpr double pause = 0.02;
    const size_t piece = std::max<size_t>(1, answer.BytesPerSecond * pause);
    for (size_t sent = 0; sent < body.size(); sent += piece) {
        WaitForLine(std::min(piece, body.size() - sent), answer.BytesPerSecond);
        if (stopping_ || !SendAll(connection, body.substr(sent, piece))) return false;
    }
    return body.size() == answer.Body.size() && !answer.HidesLength;
}

void WebServer::WaitForLine(size_t bytes, double bytesPerSecond) {
    Clock::time_point carried;
    {
        std::lock_guard lock(mutex_);
        lineIsFree_ = std::max(lineIsFree_, Clock::now()) + Seconds(static_cast<double>(bytes) / bytesPerSecond);
        carried = lineIsFree_;
    }
    SleepUntil(carried);
}

void WebServer::SleepUntil(Clock::time_point end) const {
    while (!stopping_ && Clock::now() < end) {
        std::this_thread::sleep_until(std::min(end, Clock::now() + std::chrono::milliseconds(10)));
    }
}
