#pragma once
#include <functional>
#include <unordered_set>

#include "engine/core/Event.h"
#include "engine/core/OrderedMap.h"
#include "framework/Game.h"

namespace game {

/** Dependencies that outlive their context until they are removed. */
class PersistentDependencies {
  public:
    /** Raised when the dependency has left the list. */
    Event<const std::string& /* trn */, const std::string& /* type */> OnDependencyRemoved;

    bool Contains(const std::string& trn) const { return dependencies_.Contains(trn); }
    void Add(const std::string& trn, const std::string& type) { dependencies_.Set(trn, type); }
    void Remove(const std::string& trn);
    void RemoveAll();

  private:
    OrderedMap<std::string, std::string> dependencies_;
};

/**
 * The last few of each type. In a full list a new one takes the place of what matters least: something in use matters
 * most, then what belongs to the current context; of equals, the oldest leaves.
 */
class QueueablePersistentDependencies {
  public:
    using Importance = std::function<int(const std::string& trn, const std::string& type)>;
    static constexpr int IMPORTANCE_FOR_BEING_USED = 2, IMPORTANCE_FOR_BEING_PART_OF_CURRENT_CONTEXT = 1;

    QueueablePersistentDependencies(int defaultQueueSize, OrderedMap<std::string, int> listSizePerType,
                                    Importance importance)
        : defaultQueueSize_(defaultQueueSize),
          listSizePerType_(std::move(listSizePerType)),
          importance_(std::move(importance)) {}

    /** Raised when the dependency has left the list. */
    Event<const std::string& /* trn */, const std::string& /* type */> OnDependencyRemoved;

    bool Contains(const std::string& trn) const;
    /** False when it was in the list already, or matters less than all others there. */
    bool Add(const std::string& trn, const std::string& type);
    /** Removes the newest ones first. */
    void RemoveAll();

  private:
    const int defaultQueueSize_;
    const OrderedMap<std::string, int> listSizePerType_;
    const Importance importance_;
    OrderedMap<std::string, std::vector<std::string>> lists_;
};

}  // namespace game
