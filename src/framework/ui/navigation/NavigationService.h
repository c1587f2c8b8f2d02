#pragma once

#include <map>

#include "framework/ui/navigation/NavItem.h"

namespace game {

/** Lets the parts of a screen find each other's items, and remembers where the player was. */
template <class T>
class NavigationService {
  public:
    /** Replaces the one that was there. */
    void RegisterNavItem(T key, std::shared_ptr<INavItem> navItem) { navItems_[key] = std::move(navItem); }
    void UnregisterNavItem(T key) { navItems_.erase(key); }
    /** Null when there is none. */
    std::shared_ptr<INavItem> GetNavItem(T key) const {
        const auto found = navItems_.find(key);
        return found == navItems_.end() ? nullptr : found->second;
    }

    void AddSelectionRecord(T key, int index) { selectionRecords_[key] = index; }
    /** 0 when there is none. */
    int GetSelectionRecord(T key) const {
        const auto found = selectionRecords_.find(key);
        return found == selectionRecords_.end() ? 0 : found->second;
    }

  private:
    std::map<T, std::shared_ptr<INavItem>> navItems_;
    std::map<T, int> selectionRecords_;
};

}  // namespace game
