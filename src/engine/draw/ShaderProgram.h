#pragma once

#include "engine/draw/GpuName.h"
#include "engine/draw/Shader.h"

namespace engine {

/** Inside the engine. Places are those of uniforms; floats, colours and textures stand as in the shader's values. */
struct Shader::Program {
    GpuName Name{GpuName::Kind::Program};
    int ToPicture = -1, Tint = -1, MaskPlace = -1;
    std::vector<int> Floats, Colors;
    /** Whether the next draw is the first of its form, and whether the driver has had to compile for any. */
    mutable bool HasNewForm = true, HasCompiled = false;

    static constexpr int MaskUnit = 15;
    /** Set for short programs of the plain material: the picture in the vertices' colours, or these alone. */
    static constexpr uint32_t JustPicture = 1u << 30, JustColor = 1u << 29;
    /** For materials that only show their picture in one colour, as many do most of the time. */
    static constexpr uint32_t Untinted = 1u << 28;
    /** For vertices and a tint that are all white. */
    static constexpr uint32_t White = 1u << 27;
};

}  // namespace engine
