#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** As saved games hold pairs: {"Key": ..., "Value": ...}. */
template <class TKey, class TValue>
struct KeyValuePair {
    TKey Key;
    TValue Value;
    BOOST_DESCRIBE_CLASS(KeyValuePair, (), (Key, Value), (), ())
};

}  // namespace game
