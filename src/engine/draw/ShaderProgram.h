#pragma once

#include "engine/draw/GpuName.h"
#include "engine/draw/Shader.h"

namespace engine {

/** Inside the engine. Places are those of uniforms; floats, colours and textures stand as in the shader's values. */
struct Shader::Program {
    GpuName Name{GpuName::Kind::Program};
    int ToPicture = -1, Tint = -1, MaskShift = -1;
    std::vector<int> Floats, Colors;

    static constexpr int MaskUnit = 15;
};

}  // namespace engine
