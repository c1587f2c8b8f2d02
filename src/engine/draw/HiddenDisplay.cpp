#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <stdexcept>

#include "engine/draw/Display.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

/** Draws into textures only: EGL without any surface, which Mesa's software driver offers where there is no GPU. */
class HiddenDisplay : public Display {
  public:
    HiddenDisplay(int width, int height) : width_(width), height_(height) {
        display_ = ConnectWithoutScreen();
        if (!display_) Fail("there is no EGL without a screen");
        OpenContext();
        StartRenderer();
    }
    ~HiddenDisplay() override {
        StopRenderer();
        CloseContext();
    }

    int Width() const override { return width_; }
    int Height() const override { return height_; }
    void Resize(int width, int height) override { width_ = width, height_ = height; }
    void LoseMemory() override {
        Texture::KeepAll();
        CloseContext();
        OpenContext();
        OnMemoryLost();
    }

  private:
    void OpenContext() {
        eglBindAPI(EGL_OPENGL_ES_API);
        const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        eglChooseConfig(display_, wanted, &config, 1, &count);
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        context_ = count ? eglCreateContext(display_, config, EGL_NO_CONTEXT, version) : EGL_NO_CONTEXT;
        if (!context_ || !eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_)) {
            Fail("OpenGL ES 3 is missing");
        }
    }
    [[noreturn]] void Fail(const char* reason) {
        CloseContext();
        throw std::runtime_error(std::string("Cannot draw: ") + reason);
    }
    void CloseContext() {
        if (!display_) return;
        eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (context_) eglDestroyContext(display_, context_);
        // The connection itself belongs to the whole process and stays.
    }

    int width_, height_;
    EGLDisplay display_ = EGL_NO_DISPLAY;
    EGLContext context_ = EGL_NO_CONTEXT;
};

}  // namespace

void* Display::ConnectWithoutScreen() {
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!getDisplay) return EGL_NO_DISPLAY;
    const EGLDisplay display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    return display && eglInitialize(display, nullptr, nullptr) ? display : EGL_NO_DISPLAY;
}

std::unique_ptr<Display> Display::OpenHidden(int width, int height) {
    return std::make_unique<HiddenDisplay>(width, height);
}

}  // namespace engine
