#include "engine/draw/GpuName.h"

#include <GLES3/gl3.h>

#include <stdexcept>

#include "engine/draw/Display.h"

namespace engine {

GpuName::GpuName(Kind kind) : kind_(kind), display_(Display::Number()) {
    if (!display_) throw std::logic_error("Drawing needs a Display");
    switch (kind) {
        case Kind::Texture:
            glGenTextures(1, &value_);
            break;
        case Kind::Buffer:
            glGenBuffers(1, &value_);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &value_);
            break;
        case Kind::Framebuffer:
            glGenFramebuffers(1, &value_);
            break;
        case Kind::Program:
            value_ = glCreateProgram();
            break;
    }
}

bool GpuName::IsLost() const { return value_ && display_ != Display::Number(); }

GpuName::~GpuName() {
    if (!value_ || IsLost()) return;
    switch (kind_) {
        case Kind::Texture:
            glDeleteTextures(1, &value_);
            break;
        case Kind::Buffer:
            glDeleteBuffers(1, &value_);
            break;
        case Kind::VertexArray:
            glDeleteVertexArrays(1, &value_);
            break;
        case Kind::Framebuffer:
            glDeleteFramebuffers(1, &value_);
            break;
        case Kind::Program:
            glDeleteProgram(value_);
            break;
    }
}

}  // namespace engine
