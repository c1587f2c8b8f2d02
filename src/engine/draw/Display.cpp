#include "engine/draw/Display.h"

#include <stdexcept>

#include "engine/draw/Renderer.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

Display* current = nullptr;
int opened = 0;

const FrameStep step(FramePhase::Drawing, [] {
    if (current) current->Show();
});

}  // namespace

Display::Display() {
    if (current) throw std::logic_error("There is a Display already");
    current = this;
    ++opened;
}

Display::~Display() { current = nullptr; }

Display* Display::Get() { return current; }
int Display::Number() { return current ? opened : 0; }

void Display::StartRenderer() { renderer_ = std::make_unique<Renderer>(); }
void Display::StopRenderer() { renderer_.reset(); }

Picture Display::Capture() {
    Texture picture(Width(), Height());
    const Renderer::Into into(picture);
    renderer_->Clear({0, 0, 0, 1});
    renderer_->DrawScreen();
    return picture.Read();
}

}  // namespace engine
