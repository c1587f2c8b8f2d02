#pragma once

#include <atomic>
#include <chrono>
#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/** A real HTTP server on the loopback address. It serves a folder, and behaves as badly as it is told to. */
class WebServer {
  public:
    struct Request {
        std::string Method, Path, Query, Body;
        /** Names in small letters. */
        std::map<std::string, std::string> Headers;
    };
    struct Answer {
        int Status = 200;
        std::map<std::string, std::string> Headers;
        std::string Body;

        /** Seconds before anything is sent. */
        double Delay = 0;
        /** The speed of the line, which all answers share that come at the same time; 0 is as fast as it goes. */
        double BytesPerSecond = 0;
        /** The connection ends after so much of the body. */
        size_t CutAfter = SIZE_MAX;
        /** Does not tell the body's length: it just ends with the connection. */
        bool HidesLength = false;
    };
    /** Sees each request with the answer that the folder gives, 200 or 404, and may change it. */
    using Change = std::function<void(const Request&, Answer&)>;

    /** Listens at any free port, unless one is given: a server that was gone comes back to where it was. */
    explicit WebServer(std::filesystem::path folder = {}, Change change = {}, int port = 0);
    /** Ends all connections. */
    ~WebServer();

    /** "http://127.0.0.1:PORT/" and the path. */
    std::string Url(const std::string& path = {}) const;
    int Port() const { return port_; }
    void SetChange(Change change);
    /** All that came so far, in their order. */
    std::vector<Request> Requests() const;

  private:
    using Clock = std::chrono::steady_clock;

    void Accept();
    void Serve(int connection);
    bool Send(int connection, const Answer& answer);
    /** Waits until the line has carried so many more bytes. */
    void WaitForLine(size_t bytes, double bytesPerSecond);
    void SleepUntil(Clock::time_point end) const;

    const std::filesystem::path folder_;
    const int listener_;
    int port_ = 0;
    std::atomic<bool> stopping_ = false;
    mutable std::mutex mutex_;
    Change change_;
    std::vector<Request> requests_;
    std::list<int> connections_;
    Clock::time_point lineIsFree_;
    /** One for each connection that there was. */
    std::vector<std::thread> threads_;
    std::thread accepting_;
};

/** Keeps a port for the server that comes back to it; who connects meanwhile is refused. */
class KeptPort {
  public:
    explicit KeptPort(int port);
    KeptPort(const KeptPort&) = delete;
    ~KeptPort();

  private:
    const int socket_;
};
