/*
 * Keeps handlers as weak pointers and walks them by position during a call.
 */
#include "engine/core/Event.h"

#include <algorithm>

namespace engine::detail {

void Slots::Add(const std::shared_ptr<void>& handler) {
    // Erasing would shift the positions that a running call counts by.
    if (Running == 0) std::erase_if(List, [](const auto& slot) { return slot.expired(); });
    List.push_back(handler);
}

bool Slots::IsEmpty() const {
    return std::all_of(List.begin(), List.end(), [](const auto& slot) { return slot.expired(); });
}

// The count is fixed here, so later subscribers are left out.
EventRun::EventRun(std::shared_ptr<Slots> slots) : slots_(std::move(slots)), count_(slots_->List.size()) {
    ++slots_->Running;
}

std::shared_ptr<void> EventRun::NextHandler() {
    while (next_ < count_) {
        // The lock keeps a handler alive while it runs, even if it disconnects itself.
        if (auto handler = slots_->List[next_++].lock()) return handler;
    }
    return nullptr;
}

}  // namespace engine::detail
