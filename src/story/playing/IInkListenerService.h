#pragma once

#include <any>

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"
#include "ink/Value.h"

namespace game {

/** What an event carries that the story listens to. */
struct InkListenerData {
    std::string EventId;
    /** Passed to the knot that listens. */
    std::vector<ink::Value> Arguments;
};

/**
 * Named events of the action router that the story listens to: each runs the first line of a knot beside the story. Of
 * two in quick succession, the second cuts the first short.
 */
class IInkListenerService {
  public:
    virtual ~IInkListenerService() = default;

    /** Knots, by the events that they listen to. */
    virtual void SetListeners(const OrderedMap<std::string, std::string>& listeners) = 0;
    virtual OrderedMap<std::string, std::string> GetListeners() const = 0;
    virtual void AddListener(const std::string& eventId, const std::string& knot) = 0;
    virtual void RemoveListener(const std::string& eventId) = 0;
    virtual void RemoveAllListeners() = 0;
    virtual bool ContainsListener(const std::string& eventId) const = 0;
};

}  // namespace game
