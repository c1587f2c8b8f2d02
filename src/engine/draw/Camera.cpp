/*
 * Turns the part of the world around an object into a picture: drawables are gathered in a list,
 * which the Renderer draws to the screen or into a texture. ViewOf underlies both the drawing and
 * the conversions between pixels, viewport and world, so that they agree. The constructor and
 * destructor keep a list of cameras in the order of their creation; Main and DrawAll go through it
 * and pass over those that are not running.
 */
#include "engine/draw/Camera.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/draw/Display.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/PictureMemory.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(Camera)

namespace {

std::vector<Camera*> all;

const Display& Screen() {
    if (const Display* display = Display::Get()) return *display;
    throw std::logic_error("A camera needs a Display");
}

Vec2 ScreenSize() { return Vec2(Screen().Width(), Screen().Height()); }

}  // namespace

Camera::Camera() { all.push_back(this); }
Camera::~Camera() { std::erase(all, this); }

Ref<Camera> Camera::Main() {
    Camera* main = nullptr;
    for (Camera* camera : all) {
        if (camera->IsRunning() && (!main || camera->Depth > main->Depth)) main = camera;
    }
    return main;
}

float Camera::Aspect() const { return static_cast<float>(Screen().Width()) / static_cast<float>(Screen().Height()); }

View Camera::ViewOf(int width, int height) const {
    // Half the width and height in world units: Size 5 on 720 by 1280 pixels gives 2.8125 and 5.
    // The inverse of this placement takes the camera's position to 0, 0 and the picture's edges to
    // -1 and 1.
    const Vec2 reach{Size * static_cast<float>(width) / static_cast<float>(height), Size};
    const Affine place = Affine::Of(Object().Position().XY(), Object().Rotation(), reach);
    return {place.Inverse(), width, height};
}

Vec2 Camera::ViewportToWorld(Vec2 point) const {
    // From 0..1 to the picture's -1..1: the middle, 0.5, 0.5, becomes 0, 0 and so the camera's
    // position.
    return ViewOf(Screen().Width(), Screen().Height()).ToPicture.Inverse() * (point * 2 - Vec2{1, 1});
}
Vec2 Camera::WorldToViewport(Vec2 point) const {
    return (ViewOf(Screen().Width(), Screen().Height()).ToPicture * point + Vec2{1, 1}) / 2;
}
Vec2 Camera::ScreenToWorld(Vec2 point) const { return ViewportToWorld(point / ScreenSize()); }
Vec2 Camera::WorldToScreen(Vec2 point) const { return WorldToViewport(point) * ScreenSize(); }

Ref<Texture> Camera::Render(int width, int height) {
    auto texture = std::make_unique<Texture>(width, height);
    RenderInto(*texture);
    return Assets::Add(std::move(texture));
}

void Camera::RenderInto(Texture& texture) {
    const Renderer::Into into(texture);
    Draw(texture.Width(), texture.Height());
    glFlush();  // it is being drawn while the game goes on
}

void Camera::Draw(int width, int height) {
    Renderer& renderer = Screen().GetRenderer();
    if (Clears) renderer.Clear(Background);
    const View view = ViewOf(width, height);
    Drawable::DrawAll(Drawable::Space::World, Layers, list_, view);
    if (Window) {
        const View around = Window->Object().GetInParents<Camera>()->ViewOf(width, height);
        framed_.BeginMask();
        Window->Draw(framed_, around);
        framed_.BeginMasked();
        // Drawing applies around once more, which cancels its inverse and leaves view: the content
        // lands where it would without a Window, while the mask follows the other camera. framed_
        // holds a pointer to list_, so list_ must not change until framed_ is drawn.
        framed_.Add(list_, around.ToPicture.Inverse() * view.ToPicture);
        framed_.End();
        renderer.Draw(framed_, around);
    } else {
        renderer.Draw(list_, view);
    }
    // So that they refer to nothing that could be released.
    list_.Clear();
    framed_.Clear();
}

void Camera::DrawAll() {
    PictureVector<Camera*> running;
    for (Camera* camera : all) {
        const auto isBefore = [](Camera* a, Camera* b) { return a->Depth < b->Depth; };
        // upper_bound puts a camera behind those of equal depth: with depths 1, 0, 1 the second is
        // drawn first and the third last.
        if (camera->IsRunning())
            running.insert(std::upper_bound(running.begin(), running.end(), camera, isBefore), camera);
    }
    for (Camera* camera : running) camera->Draw(Screen().Width(), Screen().Height());
}

}  // namespace engine
