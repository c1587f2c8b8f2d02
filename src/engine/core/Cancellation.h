#pragma once

#include <atomic>
#include <memory>
#include <stdexcept>
#include <vector>

namespace engine {

/** The error of work that was cancelled. Nobody needs to handle it: unhandled, it vanishes without a word. */
class OperationCancelled : public std::runtime_error {
  public:
    OperationCancelled() : std::runtime_error("The operation was cancelled") {}
};

namespace detail {
struct CancelState {
    std::atomic<bool> Cancelled = false;
    std::vector<std::shared_ptr<CancelState>> Parents;
    bool IsCancelled() const {
        if (Cancelled.load(std::memory_order_relaxed)) return true;
        for (const auto& parent : Parents) {
            if (parent->IsCancelled()) return true;
        }
        return false;
    }
};
}  // namespace detail

/** Tells running work that it is no longer wanted. A token made by default never does. Readable on any thread. */
class CancellationToken {
  public:
    CancellationToken() = default;
    bool IsCancelled() const { return state_ && state_->IsCancelled(); }
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw OperationCancelled();
    }

  private:
    friend class CancellationSource;
    std::shared_ptr<detail::CancelState> state_;
};

/**
 * Cancelling runs no other code by itself: waits notice it at their next check, once a frame. Destroying or replacing
 * a source does not cancel; Renew does both.
 */
class CancellationSource {
  public:
    CancellationSource() : state_(std::make_shared<detail::CancelState>()) {}
    /** Cancelled by itself or when any of the others is. */
    template <class... Tokens>
    static CancellationSource Linked(const Tokens&... tokens) {
        CancellationSource source;
        (source.Link(tokens), ...);
        return source;
    }

    void Cancel() { state_->Cancelled = true; }
    bool IsCancelled() const { return state_->IsCancelled(); }
    /** Cancels what was started so far; tokens taken from now on are fresh. */
    CancellationToken Renew() {
        Cancel();
        state_ = std::make_shared<detail::CancelState>();
        return Token();
    }
    CancellationToken Token() const {
        CancellationToken token;
        token.state_ = state_;
        return token;
    }

  private:
    void Link(const CancellationToken& token) {
        if (token.state_) state_->Parents.push_back(token.state_);
    }
    std::shared_ptr<detail::CancelState> state_;
};

}  // namespace engine
