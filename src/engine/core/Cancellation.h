#pragma once

#include <atomic>
#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <stdexcept>
#include <vector>

namespace engine {

/** The error of work that was cancelled. Nobody needs to handle it: unhandled, it vanishes without a word. */
class OperationCancelled : public std::runtime_error {
  public:
    OperationCancelled() : std::runtime_error("The operation was cancelled") {}
};

namespace detail {

/** Lives as long as a boost::intrusive_ptr on any thread holds it. Counting is not inline, as it happens all over. */
class Counted {
  public:
    Counted() = default;
    Counted(const Counted&) = delete;
    virtual ~Counted() = default;

  private:
    friend void intrusive_ptr_add_ref(const Counted* object) noexcept;
    friend void intrusive_ptr_release(const Counted* object) noexcept;
    mutable std::atomic<int> holders_ = 0;
};

struct CancelState : Counted {
    std::atomic<bool> Cancelled = false;
    std::vector<boost::intrusive_ptr<CancelState>> Parents;
    bool IsCancelled() const;
};

}  // namespace detail

/** Tells running work that it is no longer wanted. A token made by default never does. Readable on any thread. */
class CancellationToken {
  public:
    CancellationToken() = default;
    bool IsCancelled() const { return state_ && state_->IsCancelled(); }
    void ThrowIfCancelled() const;

  private:
    friend class CancellationSource;
    boost::intrusive_ptr<detail::CancelState> state_;
};

/**
 * Cancelling runs no other code by itself: waits notice it at their next check, once a frame. Destroying or replacing
 * a source does not cancel; Renew does both.
 */
class CancellationSource {
  public:
    CancellationSource();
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
    CancellationToken Renew();
    CancellationToken Token() const {
        CancellationToken token;
        token.state_ = state_;
        return token;
    }

  private:
    void Link(const CancellationToken& token);
    boost::intrusive_ptr<detail::CancelState> state_;
};

}  // namespace engine
