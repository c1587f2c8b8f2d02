#pragma once

#include <map>

#include "framework/ui/navigation/NavItem.h"

namespace game {

/**
 * Lets screens find each other's items, and remembers where the player was. Each item has its name beside the view that
 * leaves it here, in the namespace SelectableIds; templates use the names as well.
 */
template <class T = std::string>
class NavigationService {
  public:
    /** Replaces the one that was there. */
    void RegisterNavItem(const T& key, std::shared_ptr<INavItem> navItem) { navItems_[key] = std::move(navItem); }
    void UnregisterNavItem(const T& key) { navItems_.erase(key); }
    /** Null when there is none. */
    std::shared_ptr<INavItem> GetNavItem(const T& key) const {
        const auto found = navItems_.find(key);
        return found == navItems_.end() ? nullptr : found->second;
    }

    void AddSelectionRecord(const T& key, int index) { selectionRecords_[key] = index; }
    /** 0 when there is none. */
    int GetSelectionRecord(const T& key) const {
        const auto found = selectionRecords_.find(key);
        return found == selectionRecords_.end() ? 0 : found->second;
    }

  private:
    std::map<T, std::shared_ptr<INavItem>> navItems_;
    std::map<T, int> selectionRecords_;
};

}  // namespace game
