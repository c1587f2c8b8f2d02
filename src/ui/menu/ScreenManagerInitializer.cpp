#include "ui/menu/ScreenManagerInitializer.h"

#include "content/data/GameManifest.h"
#include "engine/core/Format.h"
#include "engine/draw/Display.h"
#include "framework/ui/navigation/NavigationService.h"

namespace game {

REGISTER_COMPONENT(ScreenManagerInitializer)

static constexpr auto CHANNEL = "Screen";

void ScreenManagerInitializer::Init() {
    if (!mainCanvas) return Debug::LogError("Cannot Initialize, canvas is not set", CHANNEL);
    Debug::Log("Initialized Screen Manager", DebugChannels::APP_LIFE_CYCLE);
    const auto manifest = Locator::Get<GameManifest>();
    if (Display* const display = Display::Get()) {
        display->Hold(manifest->GetScreenOrientation() == OrlundScreenOrientation::Landscape);
    }
    const ScreenConfig config = manifest->GetScreenConfig();
    mainCanvas->ReferenceResolution = config.CanvasResolution;

    const auto handler = std::make_shared<ObjectScreenHandler>(LoadDatabase(config.Orientation));
    const auto screenManager = std::make_shared<ScreenManager>();
    screenManager->Init(handler, mainCanvas);
    Debug::Log(Format("Screen setup with config: Orientation: {0}. CanvasResolution: ({1}, {2})",
                      EnumName(config.Orientation), config.CanvasResolution.X, config.CanvasResolution.Y),
               CHANNEL);
    turning_ = OnTurn([this, handler, manifest] {
        const ScreenConfig turned = manifest->GetScreenConfig();
        mainCanvas->ReferenceResolution = turned.CanvasResolution;
        handler->Use(LoadDatabase(turned.Orientation));
    });
    Locator::Register<IScreenManager>(screenManager);
    Locator::Register(std::make_shared<NavigationService<>>());
    isRegistered_ = true;
}

ScreenDatabase ScreenManagerInitializer::LoadDatabase(OrlundScreenOrientation orientation) const {
    const std::string* const path = screenDatabasePaths.Find(orientation);
    if (!path) {
        throw std::invalid_argument(
            Format("Failed to get screen database for orientation: {0}", EnumName(orientation)));
    }
    Debug::Log("Loading screens database at path: " + *path, CHANNEL);
    return ScreenDatabase::Load(*path);
}

void ScreenManagerInitializer::Shutdown() {
    Debug::Log("Shutdown Screen Manager", DebugChannels::APP_LIFE_CYCLE);
    turning_.Disconnect();
    if (!std::exchange(isRegistered_, false)) return;
    Locator::Unregister<IScreenManager>();
    Locator::Unregister<NavigationService<>>();
}

}  // namespace game
