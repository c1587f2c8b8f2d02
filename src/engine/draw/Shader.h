#pragma once

#include <memory>
#include <unordered_map>

#include "engine/core/Assets.h"
#include "engine/draw/ShaderValues.h"

namespace engine {

/**
 * How pictures are turned into colours. assets/shaders/NAME.glsl is a program for each pixel:
 *
 *     vec4 Shade() {
 *         vec4 texel = texture(_MainTex, uv);
 *         #ifdef INVERT
 *         texel.rgb = texel.a - texel.rgb;
 *         #endif
 *         return Tinted(texel);
 *     }
 *
 * and assets/shaders/NAME.json, if there is one, lists what it can be told, with defaults:
 *
 *     { "floats": { "_Amount": 1 }, "colors": { "_Light": "#FFE0A0" }, "textures": { "_GradientTex": "" },
 *       "keywords": ["INVERT"], "blend": "Normal" }
 *
 * Textures and results have alpha multiplied into their colours; the colours in "colors" do not. Every shader also has
 * "_MainTex", "_OverlayColor", which is mixed over the picture by its alpha, and "_Color", by which all is multiplied.
 * `Tinted` applies these and the colours of the vertices; `colorAsGiven` is the vertex's own, for other uses.
 *
 * A mistake is logged once, with file and line or field, and what uses the shader shows in magenta.
 */
class Shader : public Asset {
  public:
    static std::unique_ptr<Shader> Load(const std::string& name);
    /** The picture as it is. */
    static Ref<Shader> Plain();
    /** All magenta. */
    static Ref<Shader> Broken();

    /** `file` is for messages. */
    Shader(ShaderValues values, std::string code, std::string file);
    ~Shader();

    const ShaderValues& Values() const { return values_; }

    /**
     * Inside the engine: what the GPU knows, with some of the keywords on. Made when first asked for.
     *
     * Mesa's software driver compiles a program anew for each form of what it draws, and keeps that for the next start,
     * but finds it only if nothing had been compiled for this program before. So the next form gets a program of its own.
     */
    struct Program;
    static constexpr uint32_t Masked = 1u << 31;
    const Program& ProgramWith(uint32_t keywords, uint64_t form) const;
    /** A bit for each keyword that the shader knows. */
    uint32_t BitsOf(const std::vector<std::string>& keywords) const;

  private:
    /** Logs the problem, unless it is empty or this shader has complained already. */
    void Complain(const std::string& problem) const;
    std::string CodeWith(uint32_t keywords) const;
    std::unique_ptr<Program> Compile(uint32_t keywords, std::string& problem) const;

    ShaderValues values_;
    std::string code_, file_;
    /** By keywords and form. Forms share a program where they can. */
    mutable std::unordered_map<uint32_t, std::unordered_map<uint64_t, std::shared_ptr<Program>>> programs_;
    mutable bool hasComplained_ = false;
};

}  // namespace engine
