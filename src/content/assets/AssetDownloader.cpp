#include "content/assets/AssetDownloader.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/net/FileUrl.h"
#include "framework/files/Protocol.h"

namespace game {
namespace {

/** How much of a long download a power cut can undo. */
constexpr auto SETTLING_INTERVAL = std::chrono::seconds(10);
/** After LONGEST_SILENCE the network counts as gone. From then on, nobody waits longer than LAST_HOPE. */
constexpr std::chrono::milliseconds LONGEST_SILENCE(4000), LAST_HOPE(500);
/** How long the long queue rests after somebody got a file: they often need the next one as soon as it is read. */
constexpr std::chrono::milliseconds REST_AFTER_WAIT(500);
/** A file is given up when less of it comes in a minute: it would take hours, and others wait for its place. */
constexpr uint64_t LEAST_SIZE = 12'000;

/** A song is as long as fifty pictures, and nobody has to wait for what is only heard. */
bool CanWait(const AssetData& asset) {
    return asset.Type == AssetManagerConstants::MUSIC_TYPE || asset.Type == AssetManagerConstants::SFX_TYPE;
}

}  // namespace

AssetDownloader::AssetDownloader(Config config)
    : config_(std::move(config)), unsettledFiles_(std::make_shared<UnsettledFiles>(config_.LocalStoragePath)) {
    if (!unsettledFiles_->IsEmpty()) SettleFiles();
}

void AssetDownloader::Shutdown() {
    {
        const std::lock_guard lock(mutex_);
        stopping_.Cancel();
    }
    work_.notify_all();
    stop_.notify_all();
    for (auto& thread : threads_) thread.join();
    threads_.clear();
    // Clearing waits_ cancels the tasks of those who wait.
    highPriorityQueue_.clear();
    lowPriorityQueue_.clear();
    requests_.clear();
    waits_.clear();
}

// ---- On the main thread

Task<> AssetDownloader::AddAssetsToDownloadQueue(std::vector<Entry> assets) {
    const auto expecting = RunOnPool([files = unsettledFiles_, assets] {
        std::vector<std::string> paths;
        for (const auto& asset : assets) paths.push_back(asset->Path);
        files->Expect(paths);
    });
    co_await expecting.End();
    if (expecting.Failed()) LogWarning("What is being downloaded cannot be noted, so each file waits for the disk.");
    if (stopping_.IsCancelled()) co_return;

    nextSettling_ = std::chrono::steady_clock::now() + SETTLING_INTERVAL;
    for (const auto& asset : assets) {
        auto& request = requests_[asset->TRN];
        if (!request) {
            request = std::make_shared<Request>(Request{.Asset = asset});
            Push(lowPriorityQueue_, request);
        }
        request->IsInQueue = true;
    }
}

Task<> AssetDownloader::WaitToDownloadAsset(Entry asset, CancellationToken token) {
    auto& request = requests_[asset->TRN];
    if (!request) request = std::make_shared<Request>(Request{.Asset = asset});
    if (const std::lock_guard lock(mutex_); !request->IsTaken) request->Token = token;
    Hurry(request);
    Wait& wait =
        waits_.try_emplace(asset->TRN, Wait{.Asset = asset, .Since = std::chrono::steady_clock::now()}).first->second;
    wait.Token = token;
    const Task<> ending = wait.Source.Task();
    if (listening_.IsDone()) listening_ = Listen();
    return ending;
}

void AssetDownloader::Hurry(const RequestPointer& request) {
    if (CanWait(*request->Asset)) return Push(lowPriorityQueue_, request, true);
    LetQueueRest(std::chrono::steady_clock::time_point::max());
    Push(highPriorityQueue_, request);
}

void AssetDownloader::LetQueueRest(std::chrono::steady_clock::time_point until) {
    {
        const std::lock_guard lock(mutex_);
        queueRests_ = until;
    }
    work_.notify_all();
}

std::optional<TaskSource<>> AssetDownloader::EndWait(const std::string& trn) {
    const auto wait = waits_.extract(trn);
    if (!wait) return std::nullopt;
    const bool isAnyLeft =
        std::any_of(waits_.begin(), waits_.end(), [](const auto& each) { return !CanWait(*each.second.Asset); });
    if (!isAnyLeft) LetQueueRest(std::chrono::steady_clock::now() + REST_AFTER_WAIT);
    return wait.mapped().Source;
}

bool AssetDownloader::HearsAnything() {
    bool isHeard = answers_ != std::exchange(heardAnswers_, answers_);
    for (const auto& [trn, request] : requests_) {
        const uint64_t received = request->Progress->Received;
        isHeard |= received > std::exchange(request->Received, received);
    }
    return isHeard;
}

Task<> AssetDownloader::Listen() {
    using Clock = std::chrono::steady_clock;
    for (auto heard = Clock::now(); !requests_.empty() && !stopping_.IsCancelled();) {
        co_await WaitUntil([next = Clock::now() + std::chrono::milliseconds(100)] { return Clock::now() > next; });
        const auto now = Clock::now();
        // As many failures in a row as when each thread has given up a file.
        const bool isUseless = failures_ >= config_.ThreadsCount * config_.RetryCount;
        if (HearsAnything() && !isUseless) {
            heard = now;
            isAway_ = false;
        }
        isAway_ |= isUseless || now - heard > LONGEST_SILENCE;
        if (!isAway_) continue;
        std::vector<TaskSource<>> disappointed;
        for (const auto& [trn, request] : requests_) {
            const auto wait = waits_.find(trn);
            if (wait == waits_.end() || now - wait->second.Since < LAST_HOPE) continue;
            disappointed.push_back(*EndWait(trn));
            request->IsInQueue = true;
        }
        for (const auto& waiting : disappointed) {
            waiting.Fail(std::make_exception_ptr(HttpError("The content network does not answer")));
        }
    }
}

void AssetDownloader::Push(Queue& queue, const RequestPointer& request, bool isFirst) {
    {
        const std::lock_guard lock(mutex_);
        isFirst ? queue.push_front(request) : queue.push_back(request);
    }
    work_.notify_one();
    if (static_cast<int>(threads_.size()) < config_.ThreadsCount) {
        threads_.emplace_back([this, self = weak_from_this()] { Work(self); });
    }
}

void AssetDownloader::Finish(const RequestPointer& request, std::exception_ptr error) {
    const Entry asset = request->Asset;
    requests_.erase(asset->TRN);
    if (!error) {
        if (unsettledFiles_->IsExpected(asset->Path)) SettleFiles();
        OnAssetDownloaded.Notify(asset);
        if (const auto waiting = EndWait(asset->TRN)) waiting->Complete();
        return;
    }
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelled& cancelled) {
        const auto wait = waits_.find(asset->TRN);
        if (wait != waits_.end() && !wait->second.Token.IsCancelled()) {
            // Somebody else has asked for the file while its download was being cancelled.
            const auto again = std::make_shared<Request>(
                Request{.Asset = asset, .Token = wait->second.Token, .IsInQueue = request->IsInQueue});
            requests_[asset->TRN] = again;
            return Hurry(again);
        }
        if (request->IsInQueue) {
            PutBack(request);
        } else {
            LogWarning("Download was canceled for: " + asset->TRN);
            OnAssetDownloadFailed.Notify({asset, cancelled.what()});
        }
    } catch (const std::exception& failure) {
        LogError("Download failed for: " + asset->TRN + ". Error: " + failure.what());
        OnAssetDownloadFailed.Notify({asset, failure.what()});
    }
    if (const auto waiting = EndWait(asset->TRN)) waiting->Fail(error);
}

void AssetDownloader::PutBack(const RequestPointer& request) {
    requests_[request->Asset->TRN] = request;
    {
        const std::lock_guard lock(mutex_);
        request->Token = {};
        request->IsTaken = false;
        if (std::ranges::find(lowPriorityQueue_, request) != lowPriorityQueue_.end()) return;
    }
    Push(lowPriorityQueue_, request);
}

void AssetDownloader::SettleFiles() {
    const auto now = std::chrono::steady_clock::now();
    if (!requests_.empty() && now < nextSettling_) return;
    nextSettling_ = now + SETTLING_INTERVAL;
    RunOnPool([files = unsettledFiles_] { files->Settle(); }).Forget();
}

// ---- On the threads

void AssetDownloader::Work(const std::weak_ptr<AssetDownloader>& self) {
    while (const RequestPointer request = Next()) {
        std::exception_ptr error;
        try {
            Download(*request);
        } catch (...) {
            error = std::current_exception();
        }
        PostToMainThread([self, request, error] {
            const auto downloader = self.lock();
            if (downloader && !downloader->stopping_.IsCancelled()) downloader->Finish(request, error);
        });
    }
}

AssetDownloader::RequestPointer AssetDownloader::Next() {
    std::unique_lock lock(mutex_);
    using Clock = std::chrono::steady_clock;
    while (!stopping_.IsCancelled()) {
        const bool rests = Clock::now() < queueRests_;
        Queue& queue = highPriorityQueue_.empty() && !rests ? lowPriorityQueue_ : highPriorityQueue_;
        if (!queue.empty()) {
            const RequestPointer request = queue.front();
            queue.pop_front();
            // A request that became urgent is in both queues.
            if (!std::exchange(request->IsTaken, true)) return request;
        } else if (rests && queueRests_ != Clock::time_point::max()) {
            work_.wait_until(lock, queueRests_);
        } else {
            work_.wait(lock);
        }
    }
    return nullptr;
}

void AssetDownloader::Download(const Request& request) {
    const auto& asset = *request.Asset;
    request.Token.ThrowIfCancelled();
    // A download that has begun is brought to its end: sooner or later the queue would ask for it again.
    const CancellationToken token = stopping_.Token();
    const char* const slash = config_.BaseUrl.ends_with('/') ? "" : "/";
    HttpRequest http(config_.BaseUrl + slash + std::to_string(asset.Version) + "/" + EncodePath(asset.Path));
    http.Timeout = 0;
    http.StallTimeout = config_.StallTimeoutInSeconds;
    http.DripSize = LEAST_SIZE;
    http.SaveTo = config_.LocalStoragePath / asset.Path;
    http.Crc32 = ChecksumOf(asset);
    http.WaitForDisk = !unsettledFiles_->IsExpected(asset.Path);
    http.Progress = request.Progress;

    MakeOwnFolder(GetDirectories().Persistent, http.SaveTo.parent_path());
    if (IsDiskFull(config_.LocalStoragePath)) throw FileError("There is no room for more content on this device");
    for (int attempt = 1; attempt <= config_.RetryCount; ++attempt) {
        std::string problem;
        try {
            const HttpResponse response = SendHttpAndWait(http, token);
            ++answers_;
            const bool isMissing = response.Status == 404;
            if (response.IsSuccess() || isMissing) failures_ = 0;
            if (response.IsSuccess()) return;
            if (isMissing) throw FileNotFound("File not found: " + http.Url + ". Skipping retry.");
            problem = "Failed to get content from " + http.Url + ". Response: " + response.StatusName();
        } catch (const HttpError& error) {
            problem = "Unexpected error for " + http.Url + ". Error: " + error.what();
        }
        ++failures_;
        LogError(Format("Retry {0}/{1}: {2}", attempt, config_.RetryCount, problem));
        std::unique_lock lock(mutex_);
        stop_.wait_for(lock, std::chrono::duration<double>(config_.RetryDelayInSeconds),
                       [&] { return token.IsCancelled(); });
    }
    throw HttpError("Failed to get content from " + http.Url + ". Max retries reached.");
}

}  // namespace game
