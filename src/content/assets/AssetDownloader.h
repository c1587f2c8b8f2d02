#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "content/assets/AssetData.h"
#include "content/assets/UnsettledFiles.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/net/Http.h"

namespace game {

/**
 * Brings files from the content network into the content folder, on threads of its own. What somebody waits for goes
 * first, then the long queue, in its order. A file is there when it is complete.
 *
 * Made with std::make_shared, on the main thread, where also the events are raised.
 */
class AssetDownloader : public std::enable_shared_from_this<AssetDownloader> {
  public:
    using Entry = std::shared_ptr<const AssetData>;

    struct Config {
        std::string BaseUrl;
        std::filesystem::path LocalStoragePath;
        int ThreadsCount = 4;
        double RequestTimeoutInSeconds = 60, StallTimeoutInSeconds = 10;
        /** The first attempt counts. */
        int RetryCount = 4;
        double RetryDelayInSeconds = 0.6;
    };
    explicit AssetDownloader(Config config);
    ~AssetDownloader() { Shutdown(); }
    /** Cancels whatever is not done. */
    void Shutdown();

    /** Before those who wait for the asset go on. */
    Event<const Entry&> OnAssetDownloaded;
    Event<const DownloadRequest&> OnAssetDownloadFailed;

    /** Ends when they are queued. */
    Task<> AddAssetsToDownloadQueue(std::vector<Entry> assets);
    /**
     * For one caller at a time. Fails with the reason, and soon while nothing answers: then the queue has it from there
     * on. The token ends the download, unless the queue has it too.
     */
    Task<> WaitToDownloadAsset(Entry asset, CancellationToken token);

  private:
    struct Request {
        Entry Asset;
        CancellationToken Token;
        /** Wanted whether or not somebody waits for it. */
        bool IsInQueue = false;
        /** When somebody does. */
        std::optional<TaskSource<>> Waiting;
        std::chrono::steady_clock::time_point WaitingSince;
        /** Of the latest who waits. */
        CancellationToken WaitingToken;
        const std::shared_ptr<HttpProgress> Progress = std::make_shared<HttpProgress>();
        /** What of it was known when the network was last listened to. */
        uint64_t Received = 0;
        /** By a thread. Guarded. */
        bool IsTaken = false;
    };
    using RequestPointer = std::shared_ptr<Request>;
    using Queue = std::deque<RequestPointer>;

    void Push(Queue& queue, const RequestPointer& request);
    void Finish(const RequestPointer& request, std::exception_ptr error);
    /** While there is something to hear: tells those who wait when nothing is heard. */
    Task<> Listen();
    bool HearsAnything();
    /** Fails the long queue: trying would only cost the player's data volume. */
    void GiveUpQueue(const std::string& reason);
    /** Now and then during a long download, and at its end. */
    void SettleFiles();

    // On the threads.
    void Work(const std::weak_ptr<AssetDownloader>& self);
    /** None when it is time to end. */
    RequestPointer Next();
    void Download(const Request& request);

    const Config config_;
    const std::shared_ptr<UnsettledFiles> unsettledFiles_;
    std::chrono::steady_clock::time_point nextSettling_;
    /** By TRN, whatever is not done. */
    std::unordered_map<std::string, RequestPointer> requests_;
    Task<> listening_;
    /** Nothing has answered for a while, nor since. */
    bool isSilent_ = false;
    int heardAnswers_ = 0;
    std::atomic<int> answers_ = 0;

    CancellationSource stopping_;
    std::mutex mutex_;
    std::condition_variable work_, stop_;
    Queue highPriorityQueue_, lowPriorityQueue_;
    std::vector<std::thread> threads_;
};

}  // namespace game
