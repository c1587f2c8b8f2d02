/*
 * Holds tickables weakly and ticks the living ones in list order, dropping expired entries before
 * each walk.
 */
#include "framework/services/TickManager.h"

#include <algorithm>

#include "engine/core/Time.h"

namespace game {

REGISTER_COMPONENT(TickManager)

void TickManager::Register(const std::shared_ptr<ITickable>& tickable) {
    const auto isSame = [&](const Entry& entry) { return entry.Identity == tickable.get(); };
    // A new object may get the address of a dead one, whose stale entry would make it look
    // registered already.
    std::erase_if(tickables_, [&](const Entry& entry) { return isSame(entry) && entry.Tickable.expired(); });
    if (std::none_of(tickables_.begin(), tickables_.end(), isSame)) tickables_.push_back({tickable.get(), tickable});
}

void TickManager::Unregister(const ITickable* tickable) {
    std::erase_if(tickables_, [&](const Entry& entry) { return entry.Identity == tickable; });
}

void TickManager::OnUpdate() {
    std::erase_if(tickables_, [](const Entry& entry) { return entry.Tickable.expired(); });
    const float deltaTime = static_cast<float>(Time::Delta());
    // Goes by index, since a tick may add or remove entries, which would invalidate iterators.
    for (size_t i = 0; i < tickables_.size(); ++i) {
        if (const auto tickable = tickables_[i].Tickable.lock()) tickable->Tick(deltaTime);
    }
}

}  // namespace game
