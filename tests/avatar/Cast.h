/*
 * Boots a cut-down game for avatar tests: a hidden display and the folders first, then the engine,
 * then the project's context with the chosen modules alone. The caller turns the frames: tasks get
 * on while Wait or Run calls the engine, which was given its clock step by the constructor.
 * Services are fetched from the global Locator, so the destructor shuts the context down and
 * empties the Locator before another test builds a Cast of its own.
 */
#pragma once

#include <algorithm>

#include "avatar/IAvatarManager.h"
#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "engine/core/Files.h"
#include "engine/core/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"
#include "framework/Debug.h"
#include "framework/services/Context.h"

/** The season's people and all that they can wear: the game as far as avatars need it, with a hidden screen. */
class Cast {
  public:
    /** `more` are modules of the project's context that are wanted besides. */
    explicit Cast(int width = 300, int height = 600, double clockStep = 1.0 / 60,
                  const std::vector<std::string_view>& more = {})
        : display_(game::Display::OpenHidden(width, height)), engine_((PrepareFolders(), clockStep)) {
        using namespace game;
        /* Before `::` the compiler looks for types and namespaces only, so this finds game::Screen
           although the class has a method Screen() too. */
        Screen::Set({static_cast<float>(width), static_cast<float>(height)});
        Debug::Configure({.LogType = LogType::Error});
        Debug::AddOutput(std::make_shared<PlatformLogOutput>());
        context_ = Instantiate<Context>(Assets::Add(std::make_unique<Template>(ReadContext(more))));
        /* Start-up needs frames to get to its end, and the avatar manager is fetched from the
           Locator only after that. */
        Wait(context_->Init());
        Avatars = Locator::Get<IAvatarManager>();
        Eye = SceneObject::Create("eye")->Add<Camera>();
        Eye->Background = *Color::Parse("#6B4A9E");
        Look({0, 5.1f}, 5.4f);
    }
    ~Cast() {
        /* The context shuts down while the Locator is still filled. The folder goes last, so that
           files written during Shutdown are removed with it. */
        if (context_) context_->Shutdown();
        game::Locator::Clear();
        std::filesystem::remove_all(game::GetDirectories().Persistent);
    }

    /* Turns frames until the task is done. There is no limit on their number, so a task that can
       never finish keeps the test here for good. */
    template <class T>
    T Wait(game::Task<T> task) {
        while (!task.IsDone()) engine_.RunFrame();
        if constexpr (std::is_void_v<T>) {
            task.Result();
        } else {
            return task.Result();
        }
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) engine_.RunFrame();
    }
    void Look(game::Vec2 middle, float size) {
        Eye->Object().SetPosition(middle);
        Eye->Size = size;
    }
    /** Shows one of the people, with the feet at `place`. */
    std::shared_ptr<game::IRuntimeAvatar> Show(const std::string& name, game::Vec2 place = {}) {
        /* The frames for loading are turned here, so there is a scene object to place by the time
           of the next line. */
        const auto avatar = Wait(Avatars->DisplayAvatar(TRN(name), {}, false, false, true));
        avatar->AvatarSceneObject()->SetPosition(place);
        return avatar;
    }
    /* "ana" becomes "trn:game:1:data:avatar:ana". */
    static std::string TRN(const std::string& name) { return "trn:game:1:data:avatar:" + name; }
    game::Display& Screen() { return *display_; }

    std::shared_ptr<game::IAvatarManager> Avatars;
    game::Ref<game::Camera> Eye;

  private:
    /* Called in the initialiser of engine_, by way of the comma operator, so that the folders are
       set before the engine is constructed. The process id keeps test programs that run side by
       side out of each other's saved files; two Casts in one process would share the folder. */
    static void PrepareFolders() {
        game::SetDirectories(
            {.Assets = "build/assets",
             .Streaming = "build/content",
             .Persistent = std::filesystem::temp_directory_path() / ("cast-" + std::to_string(getpid()))});
    }
    /** The project's own context, without what has nothing to do with people. */
    static game::json::value ReadContext(const std::vector<std::string_view>& more) {
        using namespace game;
        /* These are compared as whole names, both with the children of the context and with the
           modules of its stages. Their order here means nothing, as the file's own order is kept. */
        static constexpr std::string_view needed[] = {"ActionRouter",
                                                      "TickManager",
                                                      "ApplicationSettings",
                                                      "EnvironmentVars",
                                                      "Store",
                                                      "PlatformService",
                                                      "FileManager",
                                                      "Assets",
                                                      "DataFilePaths",
                                                      "InteractiveFictionConfig",
                                                      "DataManager",
                                                      "AvatarManager"};
        const auto isNeeded = [&more](const json::value& name) {
            const std::string_view text = name.as_string();
            return std::find(std::begin(needed), std::end(needed), text) != std::end(needed) ||
                   std::find(more.begin(), more.end(), text) != more.end();
        };
        const auto file = GetDirectories().Assets / "templates/ProjectContext.json";
        json::value node = ParseJson(*ReadFile(file), file.string());
        json::array children;
        for (const auto& child : node.at("children").as_array()) {
            if (isNeeded(child.at("name"))) children.push_back(child);
        }
        node.as_object()["children"] = children;
        /* A stage that loses all its modules stays in the list with an empty one, so the sequence
           of stages is that of the file. */
        for (auto& stage : node.at("components").at("Context").at("initializationStages").as_array()) {
            json::array modules;
            for (const auto& module : stage.at("modules").as_array()) {
                if (isNeeded(module)) modules.push_back(module);
            }
            stage.as_object()["modules"] = modules;
        }
        return node;
    }

    /* Members are built in this order and destroyed in reverse: the display is open before the
       engine starts and closes after it is gone. */
    std::unique_ptr<game::Display> display_;
    game::Engine engine_;
    game::Ref<game::Context> context_;
};
