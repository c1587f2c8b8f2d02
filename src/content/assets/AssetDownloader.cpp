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
/** With less room than this, the disk counts as full. */
constexpr uintmax_t LEAST_SPACE = 8 << 20;
/** Without a single byte from anywhere the network counts as gone. From then on, who comes waits only so long. */
constexpr std::chrono::milliseconds LONGEST_SILENCE(4000), LAST_HOPE(500);

bool IsFull(const std::filesystem::path& folder) {
    std::error_code error;
    return std::filesystem::space(folder, error).available < LEAST_SPACE;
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
    // Who waits for one is told by that.
    highPriorityQueue_.clear();
    lowPriorityQueue_.clear();
    requests_.clear();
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
    if (!request || request->Token.IsCancelled()) {
        const bool isInQueue = request && request->IsInQueue;
        request = std::make_shared<Request>(Request{.Asset = asset, .Token = token, .IsInQueue = isInQueue});
    }
    Push(highPriorityQueue_, request);
    if (!request->Waiting) {
        request->Waiting.emplace();
        request->WaitingSince = std::chrono::steady_clock::now();
    }
    request->WaitingToken = token;
    if (listening_.IsDone()) listening_ = Listen();
    return request->Waiting->Task();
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
        if (HearsAnything()) {
            heard = now;
            isSilent_ = false;
        }
        isSilent_ |= now - heard > LONGEST_SILENCE;
        if (!isSilent_) continue;
        std::vector<TaskSource<>> disappointed;
        for (const auto& [trn, request] : requests_) {
            if (!request->Waiting || now - request->WaitingSince < LAST_HOPE) continue;
            disappointed.push_back(*std::exchange(request->Waiting, std::nullopt));
            request->IsInQueue = true;
        }
        for (const auto& waiting : disappointed) {
            waiting.Fail(std::make_exception_ptr(HttpError("The content network does not answer")));
        }
    }
}

void AssetDownloader::Push(Queue& queue, const RequestPointer& request) {
    {
        const std::lock_guard lock(mutex_);
        queue.push_back(request);
    }
    work_.notify_one();
    if (static_cast<int>(threads_.size()) < config_.ThreadsCount) {
        threads_.emplace_back([this, self = weak_from_this()] { Work(self); });
    }
}

void AssetDownloader::Finish(const RequestPointer& request, std::exception_ptr error) {
    const Entry asset = request->Asset;
    const auto current = requests_.find(asset->TRN);
    // After a cancelled one, there may be another for the same asset.
    const bool isCurrent = current != requests_.end() && current->second == request;
    if (isCurrent) requests_.erase(current);
    if (!error) {
        if (unsettledFiles_->IsExpected(asset->Path)) SettleFiles();
        OnAssetDownloaded.Notify(asset);
        if (request->Waiting) request->Waiting->Complete();
        return;
    }
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelled& cancelled) {
        LogWarning("Download was canceled for: " + asset->TRN);
        if (isCurrent && request->Waiting && !request->WaitingToken.IsCancelled()) {
            // Somebody else came before this one had stopped.
            const auto again = std::make_shared<Request>(
                Request{.Asset = asset, .Token = request->WaitingToken, .IsInQueue = request->IsInQueue});
            again->Waiting = std::exchange(request->Waiting, std::nullopt);
            again->WaitingSince = request->WaitingSince;
            again->WaitingToken = request->WaitingToken;
            requests_[asset->TRN] = again;
            Push(highPriorityQueue_, again);
        } else if (isCurrent && request->IsInQueue) {
            AddAssetsToDownloadQueue({asset}).Forget();
        } else {
            OnAssetDownloadFailed.Notify({asset, cancelled.what()});
        }
    } catch (const std::exception& failure) {
        LogError("Download failed for: " + asset->TRN + ". Error: " + failure.what());
        OnAssetDownloadFailed.Notify({asset, failure.what()});
        if (dynamic_cast<const FileError*>(&failure) && IsFull(config_.LocalStoragePath)) GiveUpQueue(failure.what());
    }
    if (request->Waiting) request->Waiting->Fail(error);
}

void AssetDownloader::GiveUpQueue(const std::string& reason) {
    std::vector<Entry> left;
    {
        const std::lock_guard lock(mutex_);
        for (const auto& request : std::exchange(lowPriorityQueue_, {})) {
            const bool isUrgent = std::count(highPriorityQueue_.begin(), highPriorityQueue_.end(), request) > 0;
            if (!request->IsTaken && !isUrgent) left.push_back(request->Asset);
        }
    }
    if (left.empty()) return;
    LogError(
        Format("There is no room for more content on this device. Assets left for another start: {0}.", left.size()));
    for (const auto& asset : left) {
        requests_.erase(asset->TRN);
        OnAssetDownloadFailed.Notify({asset, reason});
    }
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
    while (true) {
        work_.wait(lock, [this] {
            return stopping_.IsCancelled() || !highPriorityQueue_.empty() || !lowPriorityQueue_.empty();
        });
        if (stopping_.IsCancelled()) return nullptr;
        Queue& queue = highPriorityQueue_.empty() ? lowPriorityQueue_ : highPriorityQueue_;
        const RequestPointer request = queue.front();
        queue.pop_front();
        // One that became urgent is in both.
        if (!std::exchange(request->IsTaken, true)) return request;
    }
}

void AssetDownloader::Download(const Request& request) {
    const auto& asset = *request.Asset;
    const CancellationToken token = CancellationSource::Linked(stopping_.Token(), request.Token).Token();
    const char* const slash = config_.BaseUrl.ends_with('/') ? "" : "/";
    HttpRequest http(config_.BaseUrl + slash + std::to_string(asset.Version) + "/" + EncodePath(asset.Path));
    http.Timeout = config_.RequestTimeoutInSeconds;
    http.StallTimeout = config_.StallTimeoutInSeconds;
    http.SaveTo = config_.LocalStoragePath / asset.Path;
    http.Crc32 = ChecksumOf(asset);
    http.WaitForDisk = !unsettledFiles_->IsExpected(asset.Path);
    http.Progress = request.Progress;

    MakeOwnFolder(GetDirectories().Persistent, http.SaveTo.parent_path());
    for (int attempt = 1; attempt <= config_.RetryCount; ++attempt) {
        std::string problem;
        try {
            const HttpResponse response = SendHttpAndWait(http, token);
            ++answers_;
            if (response.IsSuccess()) return;
            if (response.Status == 404) throw FileNotFound("File not found: " + http.Url + ". Skipping retry.");
            problem = "Failed to get content from " + http.Url + ". Response: " + response.StatusName();
        } catch (const HttpError& error) {
            problem = "Unexpected error for " + http.Url + ". Error: " + error.what();
        }
        LogError(Format("Retry {0}/{1}: {2}", attempt, config_.RetryCount, problem));
        std::unique_lock lock(mutex_);
        stop_.wait_for(lock, std::chrono::duration<double>(config_.RetryDelayInSeconds),
                       [&] { return token.IsCancelled(); });
    }
    throw HttpError("Failed to get content from " + http.Url + ". Max retries reached.");
}

}  // namespace game
