#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/draw/Picture.h"

struct SDL_Window;

namespace engine {

class Renderer;

/**
 * Where the game is seen: a window, or nowhere. Both give the same pictures. There is one at a time; textures, shaders
 * and all drawing need it, so it is made before the Engine and outlives it. When a frame ends, a window shows the
 * scene; without one, nothing is drawn until somebody looks, so that a run takes no longer than it must.
 */
class Display {
  public:
    struct WindowOptions {
        std::string Title;
        /** assets/textures/NAME.png. None: the system's own. */
        std::string Icon;
        int Width = 720, Height = 1280;
        bool Fullscreen = false;
        /** Smaller, in the same form, where the desktop has less room than that. */
        bool FitsDesktop = false;
    };
    /** std::runtime_error with the reason when there can be none. */
    static std::unique_ptr<Display> OpenWindow(const WindowOptions& options);
    static std::unique_ptr<Display> OpenHidden(int width, int height);
    /** None when there is none. */
    static Display* Get();
    virtual ~Display();

    /** Pixels, which on dense screens are more than the units of window positions and pointer events. */
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    /** Gives the display another size, as if a phone were turned. Where the system sizes the window, only a wish. */
    virtual void Resize(int width, int height) = 0;
    /** Keeps a phone's picture lying or upright, however it is turned; any other display gets a size like that. */
    virtual void Hold(bool lying);
    virtual void SetFullscreen(bool) {}
    /** How many pictures a second it can show. */
    virtual int RefreshRate() const { return 60; }

    /** The scene as it is now. */
    Picture Capture();

    /** For the input's events; none when hidden. */
    virtual SDL_Window* Window() const { return nullptr; }
    Renderer& GetRenderer() const { return *renderer_; }

    /** The engine's side: ends the frame. */
    virtual void Show() {}
    /** Whether there is no GPU and the processor does its work. For any thread that can talk to the GPU. */
    static bool DrawsOnProcessor();
    /**
     * Whether the only processor draws and does all else, too. What fills the screen is best shown at once there, for a
     * fade would hold up what the player waits for.
     */
    static bool IsShortOfTime();
    /** Counts displays from 1, and one more each time that the GPU loses its memory; 0 when there is none. */
    static int Number();

    /**
     * Whether the GPU can lose its memory: phones and browsers take it from games in the background. Then textures keep
     * what they can be made of anew.
     */
    static bool LosesMemory;
    /** To be called before the next frame when the GPU has lost its memory. What was there comes back as needed. */
    void OnMemoryLost();
    /** Raised by OnMemoryLost, before anything is drawn again. */
    static Event<>& MemoryLost();
    /** Loses the GPU's memory now, as if the game had gone into the background, for tests. Only hidden displays can. */
    virtual void LoseMemory() {}

  protected:
    Display();
    /** EGL's display that needs no screen, which loads the driver; none where there is no such thing. From any thread. */
    static void* ConnectWithoutScreen();
    /** To be called once there is a GPU to talk to, and before it goes. */
    void StartRenderer();
    void StopRenderer();

  private:
    std::unique_ptr<Renderer> renderer_;
};

}  // namespace engine
