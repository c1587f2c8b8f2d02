#ifndef __EMSCRIPTEN__
#include "engine/net/NetworkThread.h"

#include <algorithm>
#include <cstdlib>

namespace engine {
namespace {

constexpr size_t MOST_RUNNING = 64;
// How long a cancelled transfer may go on.
constexpr int CHECK_MILLISECONDS = 20;
constexpr int IDLE_MILLISECONDS = 60'000;

}  // namespace

NetworkThread& NetworkThread::Get() {
    // Others may still wait for an answer when the process ends in the middle, so the object stays.
    static auto* const thread = [] {
        auto* const made = new NetworkThread;
        // Stops before the libraries clean up what it uses: they have registered that earlier, in its constructor.
        std::atexit([] { Get().Stop(); });
        return made;
    }();
    return *thread;
}

NetworkThread::NetworkThread() : multi_((curl_global_init(CURL_GLOBAL_ALL), curl_multi_init())) {
    thread_ = std::thread([this] { Run(); });
}

void NetworkThread::Stop() {
    stopping_ = true;
    curl_multi_wakeup(multi_);
    thread_.join();
}

void NetworkThread::Start(std::shared_ptr<Transfer> transfer, std::function<void()> ended) {
    {
        std::lock_guard lock(mutex_);
        waiting_.push_back({std::move(transfer), std::move(ended)});
    }
    curl_multi_wakeup(multi_);
}

void NetworkThread::Run() {
    while (!stopping_) {
        StartWaiting();
        int running = 0;
        curl_multi_perform(multi_, &running);
        DropCancelled();
        if (FinishEnded()) continue;
        curl_multi_poll(multi_, nullptr, 0, running_.empty() ? IDLE_MILLISECONDS : CHECK_MILLISECONDS, nullptr);
    }
    DropCancelled();
}

void NetworkThread::StartWaiting() {
    std::lock_guard lock(mutex_);
    for (; !waiting_.empty() && running_.size() < MOST_RUNNING; waiting_.pop_front()) {
        curl_multi_add_handle(multi_, waiting_.front().Work->Handle());
        running_.push_back(std::move(waiting_.front()));
    }
}

bool NetworkThread::FinishEnded() {
    bool any = false;
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
        const auto [easy, result] = std::pair(message->easy_handle, message->data.result);
        curl_multi_remove_handle(multi_, easy);
        const auto place =
            std::find_if(running_.begin(), running_.end(), [&](const Job& job) { return job.Work->Handle() == easy; });
        Job job = std::move(*place);
        running_.erase(place);
        job.Work->End(result);
        job.Finish();
        any = true;
    }
    return any;
}

void NetworkThread::DropCancelled() {
    const auto now = std::chrono::steady_clock::now();
    if (!stopping_ && now < nextCheck_) return;
    nextCheck_ = now + std::chrono::milliseconds(CHECK_MILLISECONDS);

    const auto drop = [this](Job& job) {
        if (!stopping_ && !job.Work->IsCancelled()) return false;
        curl_multi_remove_handle(multi_, job.Work->Handle());
        job.Work->Fail(std::make_exception_ptr(OperationCancelled()));
        job.Finish();
        return true;
    };
    std::erase_if(running_, drop);
    std::lock_guard lock(mutex_);
    std::erase_if(waiting_, drop);
}

void NetworkThread::Job::Finish() {
    Work.reset();
    Ended();
}

}  // namespace engine
#endif
