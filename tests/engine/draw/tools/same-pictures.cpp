// Shows one scene in a window and in a hidden display, and fails unless both give the same picture. With a file name it
// writes what the window shows there, to look at.
#include <EGL/egl.h>
#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdio>

#include "engine/core/Files.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Engine.h"

using namespace engine;

namespace {

constexpr int width = 300, height = 200;

/** A square seen through a diamond, which lies over everything. */
class Badge : public Drawable {
  public:
    Badge() : Drawable(Space::Screen) {}
    void Draw(DrawList& list, const View&) override {
        list.BeginMask();
        list.AddQuad({}, {Vec2{20, 50}, {50, 80}, {80, 50}, {50, 20}}, {}, {});
        list.BeginMasked();
        list.AddQuad({}, {Vec2{20, 20}, {20, 80}, {65, 80}, {65, 20}}, {}, {255, 92, 122});
        list.End();
    }
};

void BuildScene() {
    SceneObject::Create("camera")->Add<Camera>()->Background = {0.1f, 0.15f, 0.3f, 1};
    Picture picture(100, 100);
    for (int y = 0; y < 100; ++y) {
        for (int x = 0; x < 100; ++x)
            picture.At(x, y) = Color32(255, static_cast<uint8_t>(y * 2), 90, static_cast<uint8_t>(155 + x));
    }
    const auto sprite = Assets::Add(std::make_unique<Sprite>(Assets::Add(std::make_unique<Texture>(picture))));
    for (int i = 0; i < 5; ++i) {
        auto* object = SceneObject::Create("sprite");
        object->SetPosition({static_cast<float>(i) * 1.5f - 2, static_cast<float>(i) - 2, 0});
        object->SetRotation(static_cast<float>(i) * 20);
        object->SetLocalScale({2, 2});
        const auto shown = object->Add<SpriteRenderer>();
        shown->Sprite = sprite;
        shown->Order = i;
    }
    SceneObject::Create("badge")->Add<Badge>();
}

/** Where the processor draws, a window has no framebuffer, so another surface stands in for it. */
void FindFramebuffer() {
    if (eglGetCurrentSurface(EGL_DRAW) != EGL_NO_SURFACE) return;
    const EGLDisplay display = eglGetCurrentDisplay();
    const EGLContext context = eglGetCurrentContext();
    EGLint id = 0, found = 0;
    eglQueryContext(display, context, EGL_CONFIG_ID, &id);
    const EGLint same[] = {EGL_CONFIG_ID, id, EGL_NONE}, size[] = {EGL_WIDTH, width, EGL_HEIGHT, height, EGL_NONE};
    EGLConfig config = nullptr;
    eglChooseConfig(display, same, &config, 1, &found);
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    eglMakeCurrent(display, surface, surface, context);
}

Picture ReadWindow(const Display& display) {
    FindFramebuffer();
    display.GetRenderer().Clear({0, 0, 0, 1});
    display.GetRenderer().DrawScreen();
    Picture picture(display.Width(), display.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    for (int y = 0; y < picture.Height(); ++y) {
        glReadPixels(0, picture.Height() - 1 - y, picture.Width(), 1, GL_RGBA, GL_UNSIGNED_BYTE, &picture.At(0, y));
    }
    return picture;
}

}  // namespace

int main(int count, char** arguments) {
    Picture shown, captured, hidden;
    {
        const auto display = Display::OpenWindow({.Title = "Same pictures", .Width = width, .Height = height});
        Engine engine;
        BuildScene();
        for (int i = 0; i < 5; ++i) engine.RunFrame();
        shown = ReadWindow(*display);
        captured = display->Capture();
    }
    {
        const auto display = Display::OpenHidden(width, height);
        Engine engine;
        BuildScene();
        hidden = display->Capture();
    }
    if (count > 1) WriteFile(arguments[1], shown.ToPng());
    const bool same =
        std::ranges::equal(shown.Pixels(), captured.Pixels()) && std::ranges::equal(captured.Pixels(), hidden.Pixels());
    std::puts(same ? "The pictures are the same" : "The pictures differ");
    return same ? 0 : 1;
}
