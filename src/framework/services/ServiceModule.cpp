/*
 * Joins a module's type name and an operation with a dot and logs it.
 */
#include "framework/services/ServiceModule.h"

namespace game {

void LogLifeCycle(const Component& module, const char* operation) {
    const std::string name = std::string(module.Type().Name) + "." + operation;
    Debug::LogFor(name, name, DebugChannels::APP_LIFE_CYCLE);
}

}  // namespace game
