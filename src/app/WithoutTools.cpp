#ifndef DEVELOPMENT
#include "framework/services/Modules.h"

/** What players get has no tools. Their places in the project's context stay empty. */
namespace game {
namespace {

struct LogDownloaderInitializer : Component {};
REGISTER_COMPONENT(LogDownloaderInitializer)

struct DevelopmentScreenInitializer : Component {};
REGISTER_COMPONENT(DevelopmentScreenInitializer)

struct DebugConsoleInitializer : Component {
    std::string consoleTemplate;
};
BOOST_DESCRIBE_STRUCT(DebugConsoleInitializer, (Component), (consoleTemplate))
REGISTER_COMPONENT(DebugConsoleInitializer)

}  // namespace
}  // namespace game
#endif
