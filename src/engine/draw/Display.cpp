#include "engine/draw/Display.h"

#include <GLES3/gl3.h>

#include <stdexcept>

#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/draw/GpuAccess.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

constexpr bool IS_PAGE =
#ifdef __EMSCRIPTEN__
    true;
#else
    false;
#endif

Display* current = nullptr;
int opened = 0;

/**
 * Draws a colour through a mask, which pages show in the middle of the game. Drivers compile it now; some do that anew
 * for pictures and masks whose sides are powers of two, so no side is.
 */
void Rehearse(Renderer& renderer) {
    constexpr DrawList::Corners everywhere = {Vec2{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    Texture stage(9, 9);
    const Texture picture(Picture(3, 3, Color32()));
    DrawList list;
    list.BeginMask();
    list.AddQuad({.Texture = &picture}, everywhere, DrawList::WholeTexture, {});
    list.BeginMasked();
    list.AddQuad({}, everywhere, DrawList::WholeTexture, {});
    list.End();
    const Renderer::Into into(stage);
    renderer.Draw(list, {{}, stage.Width(), stage.Height()});
}

const FrameStep holding(FramePhase::Input, [] { HoldPool(current && Display::DrawsOnProcessor()); });
const FrameStep step(FramePhase::Drawing, [] {
    if (current) current->Show();
});
const FrameStep releasing(FramePhase::Drawing, [] { HoldPool(false); });

}  // namespace

Display::Display() {
    if (current) throw std::logic_error("There is a Display already");
    current = this;
    ++opened;
}

Display::~Display() { current = nullptr; }

Display* Display::Get() { return current; }
int Display::Number() { return current ? opened : 0; }

bool Display::DrawsOnProcessor() {
    // Pages never count: browsers offer none of the ways in which the game spares a slow driver.
    static const bool does =
        !IS_PAGE &&
        std::string_view(reinterpret_cast<const char*>(glGetString(GL_RENDERER))).find("llvmpipe") != std::string::npos;
    return does;
}

bool Display::IsShortOfTime() { return !Time::IsStepped() && DrawsOnProcessor() && CountProcessors() == 1; }

bool Display::LosesMemory = IS_PAGE;

void Display::OnMemoryLost() {
    const auto pause = GpuAccess::Pause();
    ++opened;
    StopRenderer();
    StartRenderer();
    MemoryLost().Notify();
}

Event<>& Display::MemoryLost() {
    static Event<> event;
    return event;
}

void Display::StartRenderer() {
    GpuAccess::Open();
    renderer_ = std::make_unique<Renderer>();
    Rehearse(*renderer_);
}
void Display::StopRenderer() {
    renderer_.reset();
    GpuAccess::Close();
}

void Display::Hold(bool lying) {
    if ((Width() > Height()) != lying && Width() != Height()) Resize(Height(), Width());
}

Picture Display::Capture() {
    Texture picture(Width(), Height());
    const Renderer::Into into(picture);
    renderer_->Clear({0, 0, 0, 1});
    renderer_->DrawScreen();
    return picture.Read();
}

}  // namespace engine
