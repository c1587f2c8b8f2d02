/*
 * Counts the holders of cancel states and answers whether a state or one of its parents is
 * cancelled. Links lead only from child to parent, so cancelling a child leaves its parents as
 * they are.
 */
#include "engine/core/Cancellation.h"

#include <algorithm>

namespace engine {
namespace detail {

void intrusive_ptr_add_ref(const Counted* object) noexcept { object->holders_.fetch_add(1, std::memory_order_relaxed); }
void intrusive_ptr_release(const Counted* object) noexcept {
    // The last holder deletes; the memory order lets the destructor see what other threads wrote
    // before they let go.
    if (object->holders_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete object;
}

bool CancelState::IsCancelled() const {
    return Cancelled.load(std::memory_order_relaxed) ||
           std::any_of(Parents.begin(), Parents.end(), [](const auto& parent) { return parent->IsCancelled(); });
}

}  // namespace detail

void CancellationToken::ThrowIfCancelled() const {
    if (IsCancelled()) throw OperationCancelled();
}

CancellationSource::CancellationSource() : state_(new detail::CancelState) {}

CancellationToken CancellationSource::Renew() {
    Cancel();
    // Older tokens keep the old, cancelled state.
    state_ = new detail::CancelState;
    return Token();
}

void CancellationSource::Link(const CancellationToken& token) {
    // A default token has no state, and IsCancelled follows parents without a null check.
    if (token.state_) state_->Parents.push_back(token.state_);
}

}  // namespace engine
