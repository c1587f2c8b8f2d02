/*
 * Loads materials from JSON and answers which value a material has for a name. Load reads the file
 * into one record, checks its names against the shader's own values, and then moves the values
 * into a new material. The getters look into the material first, then into the shader, and end
 * with a default, so a material needs to hold only what differs from its shader.
 */
#include "engine/draw/Material.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

struct MaterialFile : ShaderValues {
    std::string Shader;
};
BOOST_DESCRIBE_STRUCT(MaterialFile, (ShaderValues), (Shader))

namespace {

template <class Map>
void ExpectKnown(const char* kind, const Map& given, const Map& known, const std::string& place) {
    for (const auto& [name, value] : given) {
        if (!known.Contains(name)) throw JsonError(place + kind + "." + name + ": the shader has no such property");
    }
}

}  // namespace

std::unique_ptr<Material> Material::Load(const std::string& name) {
    const std::string file = (GetDirectories().Assets / "materials" / (name + ".json")).string();
    const auto text = ReadFile(file);
    // Null means that there was no text to read; a mistake found after this gives a material with
    // the broken shader instead.
    if (!text) return nullptr;
    try {
        MaterialFile content = ReadWholeRecord<MaterialFile>(*text, file);
        const Ref<engine::Shader> shader =
            content.Shader.empty() ? Shader::Plain() : Assets::Find<engine::Shader>(content.Shader);
        if (!shader) throw JsonError(file + ": Shader: there is no shader \"" + content.Shader + "\"");
        const ShaderValues& known = shader->Values();
        ExpectKnown("Floats", content.Floats, known.Floats, file + ": ");
        ExpectKnown("Colors", content.Colors, known.Colors, file + ": ");
        ExpectKnown("Textures", content.Textures, known.Textures, file + ": ");
        for (const std::string& keyword : content.Keywords) {
            if (std::find(known.Keywords.begin(), known.Keywords.end(), keyword) != known.Keywords.end()) continue;
            throw JsonError(file + ": Keywords: the shader does not know \"" + keyword + "\"");
        }
        auto material = std::make_unique<Material>(shader);
        // Takes the ShaderValues part of the record; the shader's name is left behind, as the
        // reference stands for it.
        material->values_ = std::move(content);
        return material;
    } catch (const std::exception& error) {
        LogError(error.what());
        return std::make_unique<Material>(Shader::Broken());
    }
}

Ref<const Material> Material::Plain() {
    static Ref<const Material> plain;
    // Tested at each call, so a new one is made if the reference has become empty.
    if (!plain) plain = Assets::Add(std::make_unique<Material>());
    return plain;
}

Ref<Material> Material::CopyOf(const Material& source) {
    auto copy = std::make_unique<Material>(source.shader_);
    copy->Name = source.Name;
    copy->values_ = source.values_;
    return Assets::Add(std::move(copy));
}

void Material::SetKeyword(std::string_view name, bool on) {
    // Removed in both cases, so switching a keyword on twice leaves one entry, which moves to the
    // end.
    std::erase(values_.Keywords, name);
    if (on) values_.Keywords.emplace_back(name);
}

bool Material::HasKeyword(std::string_view name) const {
    return std::find(values_.Keywords.begin(), values_.Keywords.end(), name) != values_.Keywords.end();
}

template <class Map>
auto Material::Get(Map ShaderValues::*kind, std::string_view name) const {
    // `kind` points to one of the maps in ShaderValues, and the same pointer works on the shader's
    // values.
    const auto* value = (values_.*kind).Find(name);
    if (!value && shader_) value = (shader_->Values().*kind).Find(name);
    return value ? *value : typename Map::Entry::second_type{};
}

float Material::GetFloat(std::string_view name) const { return Get(&ShaderValues::Floats, name); }
Color Material::GetColor(std::string_view name) const { return Get(&ShaderValues::Colors, name); }
Ref<Texture> Material::GetTexture(std::string_view name) const { return Get(&ShaderValues::Textures, name); }

BlendMode Material::GetBlend() const {
    // A material set to Normal stays Normal over an Additive shader; one without a blend of its
    // own becomes Additive.
    if (values_.Blend) return *values_.Blend;
    return shader_ ? shader_->Values().Blend.value_or(BlendMode::Normal) : BlendMode::Normal;
}

}  // namespace engine
