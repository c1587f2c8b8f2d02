#include "ui/menu/ScreenManagerInitializer.h"

#include "content/data/GameManifest.h"
#include "engine/core/Format.h"
#include "framework/ui/navigation/NavigationService.h"
#include "ui/menu/ObjectScreenHandler.h"
#include "content/ScreenIds.h"

namespace game {

REGISTER_COMPONENT(ScreenManagerInitializer)

static constexpr auto CHANNEL = "Screen";

void ScreenManagerInitializer::Init() {
    if (!mainCanvas) return Debug::LogError("Cannot Initialize, canvas is not set", CHANNEL);
    Debug::Log("Initialized Screen Manager", DebugChannels::APP_LIFE_CYCLE);
    const ScreenConfig config = Locator::Get<GameManifest>()->GetScreenConfig();
    mainCanvas->ReferenceResolution = config.CanvasResolution;

    const std::string orientation = EnumName(config.Orientation);
    const std::string* const path = screenDatabasePaths.Find(config.Orientation);
    if (!path) {
        throw std::invalid_argument(Format("Failed to get screen database for orientation: {0}", orientation));
    }
    Debug::Log("Loading screens database at path: " + *path, CHANNEL);
    const auto screenManager = std::make_shared<ScreenManager>();
    screenManager->Init(std::make_shared<ObjectScreenHandler>(ScreenDatabase::Load(*path)), mainCanvas);
    Debug::Log(Format("Screen setup with config: Orientation: {0}. CanvasResolution: ({1}, {2})", orientation,
                      config.CanvasResolution.X, config.CanvasResolution.Y),
               CHANNEL);
    Locator::Register<IScreenManager>(screenManager);
    Locator::Register(std::make_shared<NavigationService<SelectableIds>>());
    isRegistered_ = true;
}

void ScreenManagerInitializer::Shutdown() {
    Debug::Log("Shutdown Screen Manager", DebugChannels::APP_LIFE_CYCLE);
    if (!std::exchange(isRegistered_, false)) return;
    Locator::Unregister<IScreenManager>();
    Locator::Unregister<NavigationService<SelectableIds>>();
}

}  // namespace game
