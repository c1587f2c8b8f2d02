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
 * Brings files from the content network into the content folder, on threads of its own. While somebody waits for files,
 * nothing else begins; then the long queue goes on, in its order, music that is wanted now at its front. A file is
 * there when it is complete, however long that takes: only what is silent or drips is given up.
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
        double StallTimeoutInSeconds = 10;
        /** The first attempt counts. */
        int RetryCount = 4;
        double RetryDelayInSeconds = 0.6;
    };
    explicit AssetDownloader(Config config);
    ~AssetDownloader() { Shutdown(); }
    /** Cancels whatever is not done. */
    void Shutdown();

    /** Raised before those who wait for the asset go on. */
    Event<const Entry&> OnAssetDownloaded;
    Event<const DownloadRequest&> OnAssetDownloadFailed;

    /** Ends when they are queued. */
    Task<> AddAssetsToDownloadQueue(std::vector<Entry> assets);
    /**
     * Ends when the file is there. One caller at a time may wait for an asset. Fails with the reason; while the network
     * is away it fails soon, and the file joins the long queue. A cancelled token keeps the download from beginning, or
     * lets it wait for its turn when the long queue wants the file too.
     */
    Task<> WaitToDownloadAsset(Entry asset, CancellationToken token);

  private:
    struct Request {
        Entry Asset;
        /** When cancelled, the download need not begin. Guarded by mutex_ until a thread takes the request. */
        CancellationToken Token;
        /** Wanted whether or not somebody waits for it. */
        bool IsInQueue = false;
        const std::shared_ptr<HttpProgress> Progress = std::make_shared<HttpProgress>();
        /** Bytes that had come when HearsAnything() last looked. */
        uint64_t Received = 0;
        /** A thread has begun the download. Guarded by mutex_. */
        bool IsTaken = false;
    };
    using RequestPointer = std::shared_ptr<Request>;
    /** Somebody who waits for a file. */
    struct Wait {
        Entry Asset;
        TaskSource<> Source;
        std::chrono::steady_clock::time_point Since;
        CancellationToken Token;
    };
    using Queue = std::deque<RequestPointer>;

    void Push(Queue& queue, const RequestPointer& request, bool isFirst = false);
    /** Puts the request before the long queue, since somebody waits for it. */
    void Hurry(const RequestPointer& request);
    /** Nobody waits for the file any more: it keeps the place that it had in the long queue. */
    void PutBack(const RequestPointer& request);
    void LetQueueRest(std::chrono::steady_clock::time_point until);
    /** Gives back who waited for the asset, if anybody did. */
    std::optional<TaskSource<>> EndWait(const std::string& trn);
    void Finish(const RequestPointer& request, std::exception_ptr error);
    /** Watches the network while there are requests, and fails those who wait when nothing useful comes. */
    Task<> Listen();
    bool HearsAnything();
    /** Waits for the disk to hold all downloaded files: now and then during a long download, and at its end. */
    void SettleFiles();

    // These run on the download threads.
    void Work(const std::weak_ptr<AssetDownloader>& self);
    /** None when it is time to end. */
    RequestPointer Next();
    void Download(const Request& request);

    const Config config_;
    const std::shared_ptr<UnsettledFiles> unsettledFiles_;
    std::chrono::steady_clock::time_point nextSettling_;
    /** By TRN, whatever is not done. */
    std::unordered_map<std::string, RequestPointer> requests_;
    std::unordered_map<std::string, Wait> waits_;
    Task<> listening_;
    /** Nothing useful has come from the network for a while. */
    bool isAway_ = false;
    int heardAnswers_ = 0;
    std::atomic<int> answers_ = 0;
    /** Attempts since the last good answer. */
    std::atomic<int> failures_ = 0;

    CancellationSource stopping_;
    std::mutex mutex_;
    /** Before this time nothing of the long queue begins. Guarded by mutex_. */
    std::chrono::steady_clock::time_point queueRests_;
    std::condition_variable work_, stop_;
    Queue highPriorityQueue_, lowPriorityQueue_;
    std::vector<std::thread> threads_;
};

}  // namespace game
