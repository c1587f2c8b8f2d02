#pragma once

#include "engine/draw/Material.h"
#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/** Colours at places from 0 to 1, in their order, and what lies between them. */
struct ColorGradient {
    struct Key {
        float Place = 0;
        engine::Color Color;
    };
    std::vector<Key> Keys;
    /** White without keys. */
    Color At(float place) const;
};
BOOST_DESCRIBE_STRUCT(ColorGradient::Key, (), (Place, Color))
BOOST_DESCRIBE_STRUCT(ColorGradient, (), (Keys))

/** For who draws skins: a gradient, seen at once on the materials that use it, and kept as a picture. */
class SkinGradientCreator : public Component {
  public:
    ColorGradient characterGradient;
    std::vector<Ref<Material>> characterMaterials;
    /** A file of this name is replaced. */
    std::string fileName = "GradientTextureTest";

    void OnUpdate() override;
    /** Writes the picture into the folder "Gradients" of what the game writes. */
    void SaveTexture();

  private:
    /** One for all materials; made when the first one needs it. */
    std::unique_ptr<Texture> gradientTexture_;
    Picture picture_;
};
BOOST_DESCRIBE_STRUCT(SkinGradientCreator, (Component), (characterGradient, characterMaterials, fileName, SaveTexture))

}  // namespace game
