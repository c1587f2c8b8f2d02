#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"

namespace game {
namespace {

/** The one module of a scene that is no more than a screen. */
template <const char* const* Screen>
class ScreenModule : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        return Locator::Get<IScreenManager>()->ShowScreen(*Screen, token);
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        const auto screens = Locator::Get<IScreenManager>();
        if (screens->IsScreenOpened(*Screen)) screens->CloseScreenImmediately(*Screen);
    }
};

}  // namespace

using EndSceneInitializer = ScreenModule<&ScreenId::END>;
using FatalErrorScreenInitializer = ScreenModule<&ScreenId::FATAL_ERROR>;
REGISTER_COMPONENT(EndSceneInitializer)
REGISTER_COMPONENT(FatalErrorScreenInitializer)

}  // namespace game
