#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/draw/Display.h"
#include "engine/scene/Engine.h"
#include "framework/Game.h"
#include "framework/ScreenOrientation.h"

namespace game {

/** How the game is started. */
struct AppOptions {
    bool Headless = false;
    /** Each frame lasts exactly a sixtieth of a second, however long it takes. */
    bool Stepped = false;
    int Width = 720, Height = 1280;
    /** The window may be smaller than Width and Height, as the desktop has room. */
    bool FitsDesktop = false;
    /** The first one of assets/game.json when empty. */
    std::string Scene;
    /** As DeviceFacts names it; the real one when empty. */
    std::string Platform;
    /** The web page's address, for the platform WebGLPlayer. */
    std::string Page;
    /** The device's, as in "pt_BR"; the real one when empty. */
    std::string Language;
    /** Which way up the game is played; as the content says by default. */
    OrlundScreenOrientation Orientation = OrlundScreenOrientation::Default;
    /** Where the game writes; the user's own place when empty. */
    std::filesystem::path Data;
    /** With the tools of those who make the game. */
    bool Development = false;
    /** What the game ships with, on a web page its address; the baked season when empty. */
    std::filesystem::path Content;
    double Seconds = 0;
    std::filesystem::path Screenshot;
    bool Help = false;
};

/** Throws std::invalid_argument that names the option. */
AppOptions ParseOptions(int count, const char* const* arguments);
std::string Usage();

/** The running game. Throws std::runtime_error with the reason when it cannot start. */
class App {
  public:
    explicit App(const AppOptions& options);
    ~App();

    /** False once the game wants to end. */
    bool RunFrame();
    Display& GetDisplay() const { return *display_; }

  private:
    std::unique_ptr<Display> display_;
    std::unique_ptr<Engine> engine_;
    Connection starting_, reporting_, turning_;
    std::chrono::steady_clock::duration frameLength_{};
    std::chrono::steady_clock::time_point nextFrame_ = std::chrono::steady_clock::now();
};

}  // namespace game
