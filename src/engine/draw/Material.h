#pragma once

#include "engine/draw/Shader.h"

namespace engine {

/**
 * A shader with values for what it can be told: assets/materials/NAME.json,
 *
 *     { "shader": "gradient", "colors": { "_OverlayColor": "#00000080" }, "keywords": ["INVERT"], "blend": "Additive" }
 *
 * All are optional. A mistake is logged once, with file and field, and the material shows in magenta.
 *
 * Two things drawn with one material always look alike: for a look of its own, a thing needs a copy.
 */
class Material : public Asset {
  public:
    static std::unique_ptr<Material> Load(const std::string& name);
    /** The material of everything that has none of its own. */
    static Ref<const Material> Plain();
    explicit Material(Ref<Shader> shader = Shader::Plain()) : shader_(std::move(shader)) {}
    /** With all its values and keywords. */
    static Ref<Material> CopyOf(const Material& source);

    /** None when it was destroyed; then this shows in magenta. */
    const Ref<Shader>& GetShader() const { return shader_; }
    /** Takes over all values and keywords of the other, and keeps the shader. */
    void CopyValues(const Material& source) { values_ = source.values_; }

    // A value that the shader does not know is kept, and has no effect.
    void SetFloat(std::string_view name, float value) { values_.Floats.Set(name, value); }
    void SetColor(std::string_view name, const Color& value) { values_.Colors.Set(name, value); }
    void SetTexture(std::string_view name, const Ref<Texture>& value) { values_.Textures.Set(name, value); }
    void SetKeyword(std::string_view name, bool on);
    void SetBlend(BlendMode blend) { values_.Blend = blend; }

    // The shader's own value where the material has none; 0, white and none for what neither has.
    float GetFloat(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Ref<Texture> GetTexture(std::string_view name) const;
    bool HasKeyword(std::string_view name) const;
    const std::vector<std::string>& Keywords() const { return values_.Keywords; }
    BlendMode GetBlend() const;

  private:
    template <class Map>
    auto Get(Map ShaderValues::*kind, std::string_view name) const;

    Ref<Shader> shader_;
    ShaderValues values_;
};

}  // namespace engine
