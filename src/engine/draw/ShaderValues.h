#pragma once

#include "engine/core/Color.h"
#include "engine/core/OrderedMap.h"
#include "engine/draw/BlendMode.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Template.h"

namespace engine {

/** What a shader can be told, by name. A shader's own are the defaults, a material's take their place. */
struct ShaderValues {
    OrderedMap<std::string, float> Floats;
    OrderedMap<std::string, Color> Colors;
    /** None is a white one. */
    OrderedMap<std::string, Ref<Texture>> Textures;
    /** A shader's: those that it knows. A material's: those that are on. */
    std::vector<std::string> Keywords;
    std::optional<BlendMode> Blend;
};
BOOST_DESCRIBE_STRUCT(ShaderValues, (), (Floats, Colors, Textures, Keywords, Blend))

/** Like FromJsonText, but what the record has no member for is an error too. */
template <class T>
T ReadWholeRecord(std::string_view text, const std::string& file) {
    const json::value document = ParseJson(text, file);
    if (document.is_object()) {
        for (const auto& [key, value] : document.get_object()) {
            bool known = false;
            boost::mp11::mp_for_each<detail::MembersOf<T>>(
                [&](auto member) { known = known || detail::SameIgnoringCase(key, member.name); });
            if (!known) throw JsonError(file + ": there is no field \"" + std::string(key) + "\"");
        }
    }
    try {
        return FromJson<T>(document);
    } catch (const JsonError& error) {
        throw JsonError(file + ": " + error.what());
    }
}

}  // namespace engine
