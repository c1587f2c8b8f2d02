#pragma once

#include <atomic>
#include <chrono>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/net/Transfer.h"

namespace engine {

/**
 * Carries all transfers. A limited number goes on at the same time; the others wait in the order in which they came,
 * and their time-outs begin with them. Starts with the first transfer, ends with the process.
 */
class NetworkThread {
  public:
    static NetworkThread& Get();

    /** `ended` is called on this thread; the transfer belongs to the caller again from then on. */
    void Start(std::shared_ptr<Transfer> transfer, std::function<void()> ended);

  private:
    struct Job {
        std::shared_ptr<Transfer> Work;
        std::function<void()> Ended;
        /** Lets go of the transfer before it calls `Ended`, so that the transfer's last owner is the one who asked. */
        void Finish();
    };
    NetworkThread();
    void Stop();
    void Run();
    void StartWaiting();
    /** Answers whether any transfer had ended. */
    bool FinishEnded();
    void DropCancelled();

    CURLM* const multi_;
    std::vector<Job> running_;
    std::chrono::steady_clock::time_point nextCheck_;
    std::mutex mutex_;
    std::deque<Job> waiting_;
    std::atomic<bool> stopping_ = false;
    std::thread thread_;
};

}  // namespace engine
