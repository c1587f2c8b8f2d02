#include "framework/Guid.h"

#include "engine/core/Random.h"

namespace game {

std::string NewGuid() {
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& digit : guid) {
        if (digit == 'x') digit = "0123456789abcdef"[Random::Between(0, 15)];
        if (digit == 'y') digit = "89ab"[Random::Between(0, 3)];
    }
    return guid;
}

}  // namespace game
