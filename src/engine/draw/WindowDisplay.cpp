#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <future>
#include <stdexcept>
#include <vector>

#include "engine/draw/Display.h"
#include "engine/draw/DrawPlan.h"
#include "engine/draw/HeadStart.h"
#include "engine/draw/Renderer.h"

namespace engine {
namespace {

class WindowDisplay : public Display {
  public:
    explicit WindowDisplay(const WindowOptions& options) {
#ifndef __EMSCRIPTEN__  // where the browser has one already
        // To load the driver takes as long as all else that a window needs.
        const auto loading = std::async(std::launch::async, ConnectWithoutScreen);
#endif
        // Everywhere the same way to the GPU, also on desktops that know another.
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
        SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail();
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        const Uint32 fullscreen = options.Fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0;
        const SDL_Rect place = options.FitsDesktop ? FindRoom(options.Width, options.Height)
                                                   : SDL_Rect{CENTERED, CENTERED, options.Width, options.Height};
        window_ = SDL_CreateWindow(options.Title.c_str(), place.x, place.y, place.w, place.h,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | fullscreen);
        context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
        if (!context_) Fail();
        SetIcon(options.Icon);
        SDL_GL_SetSwapInterval(1);
        FindBufferHabits();
        if (SharedMemory()) DropOwnPicture();
        SDL_AddEventWatch(&WindowDisplay::Watch, this);
        StartRenderer();
    }
    ~WindowDisplay() override {
        SDL_DelEventWatch(&WindowDisplay::Watch, this);
        picture_.reset();
        StopRenderer();
        Close();
    }

    int Width() const override { return Size().Width; }
    int Height() const override { return Size().Height; }
    void Resize(int width, int height) override { SDL_SetWindowSize(window_, width, height); }
    void Hold(bool lying) override {
        SDL_SetHint(SDL_HINT_ORIENTATIONS, lying ? "LandscapeLeft LandscapeRight" : "Portrait");
        // Phones read the orientation hint again when the window becomes resizable or not.
        if (IsPage()) {
            // Whoever looks at a web page turns it.
        } else if (IsPhone()) {
            SDL_SetWindowResizable(window_, SDL_FALSE);
            SDL_SetWindowResizable(window_, SDL_TRUE);
        } else if (!(SDL_GetWindowFlags(window_) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN))) {
            Display::Hold(lying);
        }
    }
    void SetFullscreen(bool on) override { SDL_SetWindowFullscreen(window_, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0); }
    SDL_Window* Window() const override { return window_; }

    void Show() override {
        if (Width() == 0 || Height() == 0) return;  // minimized
        const bool everything = isUncovered_.exchange(false);
        if (SDL_Surface* const memory = SharedMemory()) return ShowFrom(*memory, everything);
        if (eglGetCurrentSurface(EGL_DRAW) == EGL_NO_SURFACE) {
            // While the window gets another size, there is nothing to draw on for a moment.
            isUncovered_ = true;
            return;
        }
        if (GetRenderer().DrawChanges(BufferAge(), everything)) SDL_GL_SwapWindow(window_);
    }
    int RefreshRate() const override {
        SDL_DisplayMode mode;
        const bool isKnown = SDL_GetWindowDisplayMode(window_, &mode) == 0 && mode.refresh_rate > 0;
        const int rate = isKnown ? mode.refresh_rate : Display::RefreshRate();
        constexpr int calm = 40;
        return IsShortOfTime() ? std::min(rate, calm) : rate;
    }

  private:
    /** Without the icon's file, the window keeps the system's icon. */
    void SetIcon(const std::string& name) {
        std::optional<Picture> icon = name.empty() ? std::nullopt : ReadTextureFile(name);
        if (!icon) return;
        SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
            icon->Pixels().data(), icon->Width(), icon->Height(), 32, icon->Width() * 4, SDL_PIXELFORMAT_RGBA32);
        SDL_SetWindowIcon(window_, surface);
        SDL_FreeSurface(surface);
    }
    static constexpr int CENTERED = SDL_WINDOWPOS_CENTERED;

    static bool IsPage() {
        const char* const system = SDL_GetCurrentVideoDriver();
        return system && std::strcmp(system, "emscripten") == 0;
    }
    static bool IsPhone() {
        const char* const system = SDL_GetCurrentVideoDriver();
        return system && (std::strcmp(system, "Android") == 0 || std::strcmp(system, "uikit") == 0);
    }
    /** A place for a window: in the middle of what bars and docks leave free, with its title above it. */
    static SDL_Rect FindRoom(int width, int height) {
        constexpr int title = 40;
        SDL_Rect room;
        if (SDL_GetDisplayUsableBounds(0, &room) != 0) return {CENTERED, CENTERED, width, height};
        room.y += title, room.h -= title;
        const double part = std::min({1.0, double(room.w) / width, double(room.h) / height});
        const int w = static_cast<int>(width * part), h = static_cast<int>(height * part);
        return {room.x + (room.w - w) / 2, room.y + (room.h - h) / 2, w, h};
    }
    /** Called for each event: after a change of the window, all of it is drawn anew. */
    static int Watch(void* self, SDL_Event* event) {
        if (event->type != SDL_WINDOWEVENT) return 0;
        static_cast<WindowDisplay*>(self)->isUncovered_ = true;
        if (event->window.event == SDL_WINDOWEVENT_HIDDEN) Texture::KeepAll();
        return 0;
    }
    /** Finds out whether the buffer still holds an older picture after it was shown. */
    void FindBufferHabits() {
        const EGLDisplay display = eglGetCurrentDisplay();
        const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
        if (!display || !surface) return;
        const char* const extensions = eglQueryString(display, EGL_EXTENSIONS);
        tellsAge_ = extensions && std::strstr(extensions, "EGL_EXT_buffer_age");
        EGLint behaviour = 0;
        isPreserved_ = !tellsAge_ && eglSurfaceAttrib(display, surface, EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED) &&
                       eglQuerySurface(display, surface, EGL_SWAP_BEHAVIOR, &behaviour) &&
                       behaviour == EGL_BUFFER_PRESERVED;
    }
    int BufferAge() const {
        EGLint age = 0;
        if (!tellsAge_) return isPreserved_;
        const bool isKnown =
            eglQuerySurface(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW), EGL_BUFFER_AGE_EXT, &age);
        return isKnown ? age : 0;
    }

    /**
     * Memory that the desktop reads, too, for where the processor draws: there, the driver would send each whole
     * picture through a socket, which takes as long as a frame. Our own copy then tells what has changed.
     */
    SDL_Surface* SharedMemory() const {
        const char* const system = SDL_GetCurrentVideoDriver();
        if (!DrawsOnProcessor() || !system || std::strcmp(system, "x11") != 0) return nullptr;
        SDL_Surface* const memory = SDL_GetWindowSurface(window_);
        const bool fits = memory && memory->w == Width() && memory->h == Height() &&
                          memory->format->BytesPerPixel == 4 && memory->format->Bmask == 0xFF;
        return fits ? memory : nullptr;
    }
    /** Frees the driver's own picture, which is as large as the window. SDL finds it gone at the end, and goes on. */
    static void DropOwnPicture() {
        const EGLDisplay display = eglGetCurrentDisplay();
        const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
        if (eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, eglGetCurrentContext())) {
            eglDestroySurface(display, surface);
        }
    }
    void ShowFrom(SDL_Surface& memory, bool everything) {
        if (!picture_ || picture_->Width() != memory.w || picture_->Height() != memory.h) {
            picture_ = std::make_unique<Texture>(memory.w, memory.h);
            everything = true;
        }
        const Renderer::Into into(*picture_);
        if (!GetRenderer().DrawChanges(1, everything)) return;
        std::vector<SDL_Rect> changes;
        for (const PixelArea& area : GetRenderer().Changes()) {
            GetRenderer().CopyTarget(area, memory.pitch, memory.pixels);
            changes.push_back({area.Left, area.Bottom, area.Right - area.Left, area.Top - area.Bottom});
        }
        SDL_UpdateWindowSurfaceRects(window_, changes.data(), static_cast<int>(changes.size()));
    }

    struct Pixels {
        int Width = 0, Height = 0;
    };
    Pixels Size() const {
        Pixels size;
        SDL_GL_GetDrawableSize(window_, &size.Width, &size.Height);
        return size;
    }
    [[noreturn]] void Fail() {
        const std::string reason = SDL_GetError();
        Close();
        throw std::runtime_error("Cannot open a window: " + reason);
    }
    void Close() {
        if (context_) SDL_GL_DeleteContext(context_);
        if (window_) SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    std::unique_ptr<Texture> picture_;
    bool tellsAge_ = false, isPreserved_ = false;
    std::atomic<bool> isUncovered_ = true;
};

}  // namespace

std::unique_ptr<Display> Display::OpenWindow(const WindowOptions& options) {
    return std::make_unique<WindowDisplay>(options);
}

}  // namespace engine
