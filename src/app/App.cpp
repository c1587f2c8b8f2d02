#include "app/App.h"

#include <pwd.h>
#include <unistd.h>

#include <charconv>
#include <cstdlib>
#include <thread>

#include "content/ApplicationSettings.h"
#include "content/data/GameManifest.h"
#include "engine/core/Files.h"
#include "engine/core/Memory.h"
#include "engine/core/Project.h"
#include "engine/core/Screen.h"
#include "engine/device/Device.h"
#include "engine/draw/HeadStart.h"
#include "engine/input/Input.h"
#include "engine/input/WindowEvents.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/AudioOutput.h"
#include "framework/services/Bootstrapper.h"
#include "platform/CrashReporter.h"
#include "platform/android/AndroidSdk.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {
namespace {

constexpr double CLOCK_STEP = 1.0 / 60;

/** Never where the game was started from: started from elsewhere, it would not find the player's journey. */
std::filesystem::path UsersPlace() {
    const auto isPlace = [](const char* path) { return path && *path == '/'; };
    const char* const data = std::getenv("XDG_DATA_HOME");
    if (isPlace(data)) return std::filesystem::path(data) / Project::Get().Name;
    const char* home = std::getenv("HOME");
    const passwd* const user = isPlace(home) ? nullptr : getpwuid(getuid());
    if (user) home = user->pw_dir;
    return std::filesystem::path(home ? home : ".") / ".local/share" / Project::Get().Name;
}

/** Looks beside the program, above it, and where we are: a build finds the sources, an installed game its own. */
std::filesystem::path FindFolder(const char* name) {
    std::error_code error;
    for (auto place = std::filesystem::read_symlink("/proc/self/exe", error).parent_path(); place.has_relative_path();
         place = place.parent_path()) {
        if (std::filesystem::exists(place / name / "game.json") || std::filesystem::exists(place / name / "cdn")) {
            return place / name;
        }
    }
    return name;
}

double ParseNumber(std::string_view option, std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < 0) {
        throw std::invalid_argument(std::string(option) + " needs a number, not \"" + std::string(text) + "\"");
    }
    return number;
}

}  // namespace

std::string Usage() {
    return "Usage: game [options]\n"
           "  --headless          without a window\n"
           "  --stepped           the clock goes as fast as the processor\n"
           "  --scene NAME        begin with this scene\n"
           "  --seconds N         quit after so much game time\n"
           "  --screenshot FILE   save the last picture as PNG\n"
           "  --size WxH          pixels; 720x1280, or what the desktop has room for, if not given\n"
           "  --orientation WAY   Portrait or Landscape, as the size says if not given\n"
           "  --language CODE     of the device: en, de, ja ...\n"
           "  --platform NAME     play by the rules of Android, IPhonePlayer, WebGLPlayer, LinuxPlayer ...\n"
           "  --page ADDRESS      of the web page, with --platform WebGLPlayer: ?sceneFile=...&automationConfig=...\n"
           "  --data DIR          keep saved games and downloads there\n"
#ifdef DEVELOPMENT
           "  --development       with the development menu: K, or two circles with a finger\n"
#endif
           "  --content DIR       play this instead of the baked season\n"
           "  --help              show this\n";
}

AppOptions ParseOptions(int count, const char* const* arguments) {
    AppOptions options;
    bool hasSize = false;
    for (int i = 1; i < count; ++i) {
        const std::string option = arguments[i];
        const auto value = [&]() -> std::string {
            if (i + 1 >= count) throw std::invalid_argument(option + " needs a value");
            return arguments[++i];
        };
        if (option == "--headless") {
            options.Headless = true;
        } else if (option == "--stepped") {
            options.Stepped = true;
        } else if (option == "--scene") {
            options.Scene = value();
        } else if (option == "--seconds") {
            options.Seconds = ParseNumber(option, value());
        } else if (option == "--screenshot") {
            options.Screenshot = value();
        } else if (option == "--size") {
            const std::string size = value();
            hasSize = true;
            const size_t cross = size.find('x');
            if (cross == std::string::npos) throw std::invalid_argument("--size needs two numbers, as in 720x1280");
            options.Width = static_cast<int>(ParseNumber(option, size.substr(0, cross)));
            options.Height = static_cast<int>(ParseNumber(option, size.substr(cross + 1)));
            if (std::min(options.Width, options.Height) < 16 || std::max(options.Width, options.Height) > 8192) {
                throw std::invalid_argument("--size must lie between 16 and 8192 pixels");
            }
        } else if (option == "--orientation") {
            const std::string way = value();
            const auto orientation = EnumFromName<OrlundScreenOrientation>(way);
            if (!orientation)
                throw std::invalid_argument("--orientation is Portrait or Landscape, not \"" + way + "\"");
            options.Orientation = *orientation;
        } else if (option == "--language") {
            options.Language = value();
        } else if (option == "--platform") {
            options.Platform = value();
            if (!EnumFromName<Platform>(options.Platform)) {
                throw std::invalid_argument("--platform: there is no platform \"" + options.Platform + "\"");
            }
        } else if (option == "--page") {
            options.Page = value();
        } else if (option == "--data") {
            options.Data = value();
#ifdef DEVELOPMENT
        } else if (option == "--development") {
            options.Development = true;
#endif
        } else if (option == "--content") {
            options.Content = value();
        } else if (option == "--help") {
            options.Help = true;
        } else {
            throw std::invalid_argument("Unknown option " + option);
        }
    }
    options.FitsDesktop = !hasSize;
    if (!hasSize) {
        if (options.Orientation == OrlundScreenOrientation::Landscape) std::swap(options.Width, options.Height);
    } else if (options.Orientation == OrlundScreenOrientation::Default && options.Width > options.Height) {
        options.Orientation = OrlundScreenOrientation::Landscape;
    }
    return options;
}

App::App(const AppOptions& options) {
    PrepareMemory();
    SetDirectories({.Assets = FindFolder("build/assets"),
                    .Streaming = options.Content.empty() ? FindFolder("build/content") : options.Content,
                    .Persistent = options.Data});
    if (options.Data.empty()) {
        Directories directories = GetDirectories();
        directories.Persistent = UsersPlace();
        SetDirectories(directories);
    }
    KnowDevice();
    if (!options.Platform.empty()) Device().Platform = *EnumFromName<Platform>(options.Platform);
    if (!options.Language.empty()) Device().Language = options.Language;
    GameManifest::Wish = options.Orientation;
#ifdef DEVELOPMENT
    ApplicationSettingsInitializer::IsForDevelopment = options.Development ? std::optional(true) : std::nullopt;
#else
    ApplicationSettingsInitializer::IsForDevelopment = false;
#endif
    Device().PageAddress = options.Page;
    VarnetGamesSdk::Instance().CrashReportingApi = CrashReporter::Start(GetDirectories().Persistent / "backtrace");
    if (const auto& phone = ForeignWorld::Phone()) ConnectAndroid(VarnetGamesSdk::Instance(), phone);
    Input::Reset();
    AudioOutput::SetOn(!options.Headless);

    // Read while the display opens: the interface's pictures, which every screen needs, and those of the first one.
    if (!options.Headless) ReadTextureAhead("icon");
    for (const char* const picture : {"ui", "glow", "hills-far", "hills-near", "neon-heart"}) ReadTextureAhead(picture);
    display_ = options.Headless ? Display::OpenHidden(options.Width, options.Height)
                                : Display::OpenWindow({.Title = Project::Get().Name,
                                                       .Icon = "icon",
                                                       .Width = options.Width,
                                                       .Height = options.Height,
                                                       .FitsDesktop = options.FitsDesktop});
    Screen::Set({static_cast<float>(display_->Width()), static_cast<float>(display_->Height())});
    // Whoever pulled the window into another form keeps it when the game starts over. Phones turn by themselves.
    turning_ = OnTurn([] {
        const Platform platform = Device().Platform;
        const bool isPhone = platform == Platform::Android || platform == Platform::IPhonePlayer;
        if (!isPhone) GameManifest::Wish = CurrentOrientation();
    });
    engine_ = std::make_unique<Engine>(options.Stepped ? CLOCK_STEP : 0);
#ifndef __EMSCRIPTEN__  // where the browser calls for each frame
    if (!options.Stepped) {
        // Not every window waits for the screen, and none does while there is nothing new to show.
        const double seconds = options.Headless ? CLOCK_STEP : 0.95 / display_->RefreshRate();
        frameLength_ =
            std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds));
    }
#endif
    reporting_ = Scenes::Creating().Subscribe([](const std::string& scene) {
        VarnetGamesSdk::Instance().CrashReportingApi->LeaveBreadcrumb("Scene " + scene);
    });
    starting_ = Scenes::Creating().Subscribe([this](const std::string&) {
        starting_.Disconnect();
        ApplicationBootstrapper::StartApplication();
    });
    options.Scene.empty() ? Scenes::Load(0) : Scenes::Load(options.Scene);
}

App::~App() {
    engine_.reset();
    Locator::Clear();
}

bool App::RunFrame() {
    if (display_->Window()) ReadWindowEvents(display_->Window());
    const Vec2 size(static_cast<float>(display_->Width()), static_cast<float>(display_->Height()));
    // A window that is hidden may have no size.
    if (size.X > 0 && size.Y > 0) Screen::Set(size);
    engine_->RunFrame();
    if (Scenes::Active().empty()) throw std::runtime_error("there is no first scene that could be shown");
    if (frameLength_.count() > 0) {
        nextFrame_ = std::max(nextFrame_ + frameLength_, std::chrono::steady_clock::now() - frameLength_);
        engine_->RestUntil(nextFrame_);
    }
    return !Engine::IsQuitting();
}

}  // namespace game
