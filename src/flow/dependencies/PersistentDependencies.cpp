/*
 * Keeps the lists of dependencies that outlive their context. Each removal takes the entry out
 * first and notifies afterwards, so a listener that asks Contains no longer finds it.
 */
#include "flow/dependencies/PersistentDependencies.h"

#include <algorithm>

#include "framework/Debug.h"
#include "framework/IsBlank.h"

namespace game {

void PersistentDependencies::Remove(const std::string& trn) {
    const std::string* const found = dependencies_.Find(trn);
    if (!found) return;
    // Copied because the pointer leads into the map, whose entry is gone before the listeners are
    // told.
    const std::string type = *found;
    dependencies_.Remove(trn);
    OnDependencyRemoved.Notify(trn, type);
}

void PersistentDependencies::RemoveAll() {
    // The list is emptied before the first call, so listeners may add to it without disturbing
    // this loop.
    const auto removed = std::exchange(dependencies_, {});
    for (const auto& [trn, type] : removed) OnDependencyRemoved.Notify(trn, type);
}

bool QueueablePersistentDependencies::Contains(const std::string& trn) const {
    return std::any_of(lists_.begin(), lists_.end(),
                       [&](const auto& list) { return std::count(list.second.begin(), list.second.end(), trn) > 0; });
}

bool QueueablePersistentDependencies::Add(const std::string& trn, const std::string& type) {
    if (IsBlank(trn) || IsBlank(type)) {
        Debug::LogError("Trying to add a dependency with an empty TRN or type", DebugChannels::APP_LIFE_CYCLE);
        return false;
    }
    auto& list = lists_[type];
    if (std::count(list.begin(), list.end(), trn) > 0) return false;
    const int* const ownSize = listSizePerType_.Find(type);
    const int size = ownSize ? *ownSize : defaultQueueSize_;
    if (size <= 0) return false;
    if (static_cast<int>(list.size()) >= size) {
        const auto least = std::min_element(list.begin(), list.end(), [&](const auto& a, const auto& b) {
            return importance_(a, type) < importance_(b, type);
        });
        // Equals let the newcomer in. With importances 2, 1, 1 in a full list, a newcomer of 0 is
        // refused, while one of 1 replaces the first 1.
        if (importance_(trn, type) < importance_(*least, type)) return false;
        const std::string removed = *least;
        list.erase(least);
        OnDependencyRemoved.Notify(removed, type);
    }
    // Looked up again, since a listener may have changed the lists during the notification.
    lists_[type].push_back(trn);
    return true;
}

void QueueablePersistentDependencies::RemoveAll() {
    const auto lists = std::exchange(lists_, {});
    for (const auto& [type, list] : lists) {
        for (auto trn = list.rbegin(); trn != list.rend(); ++trn) OnDependencyRemoved.Notify(*trn, type);
    }
}

}  // namespace game
