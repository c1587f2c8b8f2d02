#include <gmock/gmock.h>

#include "content/EnvironmentVars.h"
#include "content/data/GameManifest.h"
#include "engine/core/Files.h"
#include "engine/scene/Engine.h"
#include "ui/menu/ScreenManagerInitializer.h"

using namespace game;
using testing::Contains;
using testing::HasSubstr;

namespace {

class Page : public Component, public IScreen {
  public:
    Task<> Show(CancellationToken) override { co_return; }
    Task<> Close(CancellationToken) override { co_return; }
};
REGISTER_COMPONENT(Page)

struct ScreenManagerInitializerTest : testing::Test {
    ScreenManagerInitializerTest() {
        SetDirectories({.Assets = folder});
        WriteFile(folder / "templates/page.json", R"({"name": "Page", "components": {"Page": {}}})");
        WriteFile(folder / "templates/picture.json", R"({"name": "Picture"})");
        WriteFile(folder / "screens/upright.json",
                  R"({"screens": {"Menu": "page", "Picture": "picture", "Lost": "nowhere"}})");
        Locator::Register(std::make_shared<EnvironmentVarsService>());
        manifest->ScreenOrientations.Set(Device().Platform, OrlundScreenOrientation::Portrait);
        manifest->ScreenConfigs.Set(OrlundScreenOrientation::Portrait,
                                    {OrlundScreenOrientation::Portrait, Vec2(600, 900)});
        Locator::Register(manifest);
        SceneObject* const canvas = SceneObject::Create("Canvas");
        canvas->Add<Element>();
        module->mainCanvas = canvas->Add<Canvas>();
        module->screenDatabasePaths.Set(OrlundScreenOrientation::Portrait, "screens/upright");
    }
    ~ScreenManagerInitializerTest() {
        Assets::DestroyAll();
        Locator::Clear();
        std::filesystem::remove_all(folder);
    }
    static std::string Error(const std::function<void()>& call) {
        try {
            call();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "none";
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("screens-" + std::to_string(getpid()));
    Engine engine{0.02};
    const std::shared_ptr<GameManifest> manifest = std::make_shared<GameManifest>();
    ScreenManagerInitializer* const module = SceneObject::Create("Module")->Add<ScreenManagerInitializer>();
    std::vector<std::string> log;
    const Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(ScreenManagerInitializerTest, ScreensComeFromTheDatabaseOfTheOrientation) {
    module->Init();
    EXPECT_EQ(*module->mainCanvas->ReferenceResolution, Vec2(600, 900));
    const auto screens = Locator::Get<IScreenManager>();
    const auto& onCanvas = module->mainCanvas->Object();
    screens->ShowScreen("Menu").Forget();
    EXPECT_EQ(onCanvas.Children().size(), 1u);
    screens->CloseScreen("Menu").Forget();
    EXPECT_EQ(onCanvas.Children().size(), 0u);

    for (const char* const id : {"Unknown", "Lost", "Picture"}) {
        EXPECT_TRUE(screens->ShowScreen(id).Failed());
        EXPECT_THAT(log, Contains(testing::AllOf(HasSubstr("[Error] [Screen]"), HasSubstr(id)))) << id;
        EXPECT_EQ(onCanvas.Children().size(), 0u);
    }
    module->Shutdown();
    EXPECT_THROW(Locator::Get<IScreenManager>(), std::runtime_error);
}

TEST_F(ScreenManagerInitializerTest, WhatIsMissingIsNamed) {
    manifest->ScreenConfigs.Set(OrlundScreenOrientation::Portrait, {OrlundScreenOrientation::Landscape, {}});
    EXPECT_EQ(Error([&] { module->Init(); }), "Failed to get screen database for orientation: Landscape");
    module->screenDatabasePaths.Set(OrlundScreenOrientation::Landscape, "screens/sideways");
    EXPECT_THAT(Error([&] { module->Init(); }), HasSubstr("screens/sideways.json"));
    WriteFile(folder / "screens/sideways.json", R"({"screens": {"Menu": [1]}})");
    EXPECT_THAT(Error([&] { module->Init(); }), HasSubstr("screens/sideways.json: screens.Menu"));

    module->mainCanvas = {};
    module->Init();
    EXPECT_THAT(log, Contains(HasSubstr("Cannot Initialize, canvas is not set")));
    module->Shutdown();
}

}  // namespace
