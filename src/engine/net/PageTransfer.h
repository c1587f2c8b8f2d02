#pragma once

#include <deque>
#include <functional>

#include "engine/net/Receiver.h"

namespace engine {

/** On a web page, the browser carries requests. Takes the place of the transfers and the thread that others have. */
class Transfer : public Receiver {
  public:
    /** HttpError when the request makes no sense. */
    Transfer(HttpRequest request, CancellationToken token);

    /** What the browser calls, on the main thread. Answers whether to go on. */
    bool Receive(int status, int64_t length, std::string_view bytes);
    bool IsCancelled() const { return token_.IsCancelled(); }
    void End(int status, const std::string& error);

  private:
    friend class NetworkThread;
    /** Writes the form into the body, and answers what stands between its parts. */
    std::string SetForm();

    const CancellationToken token_;
    std::string body_, headers_;
    std::function<void()> ended_;
};

class NetworkThread {
  public:
    static NetworkThread& Get();

    /** From any thread. `ended` is called on the main one, in a frame. */
    void Start(std::shared_ptr<Transfer> transfer, std::function<void()> ended);
    void FinishEnded(const Transfer* transfer);
    /** Ends cancelled transfers that still wait to begin. */
    void DropCancelled();

  private:
    void StartWaiting();

    std::vector<std::shared_ptr<Transfer>> running_;
    std::deque<std::shared_ptr<Transfer>> waiting_;
};

}  // namespace engine
