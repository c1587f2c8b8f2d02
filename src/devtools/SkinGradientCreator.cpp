#include "devtools/SkinGradientCreator.h"

#include "engine/core/Files.h"
#include "framework/Debug.h"

namespace game {

REGISTER_COMPONENT(SkinGradientCreator)

static constexpr int TEXTURE_WIDTH = 256, TEXTURE_HEIGHT = 1;
static constexpr auto GRADIENT_TEXTURE = "_GradientTex", GRADIENT_PATH = "Gradients", CHANNEL = "AvatarPainting";

Color ColorGradient::At(float place) const {
    if (Keys.empty()) return {};
    size_t next = 0;
    while (next < Keys.size() && Keys[next].Place <= place) ++next;
    if (next == 0) return Keys.front().Color;
    if (next == Keys.size()) return Keys.back().Color;
    const Key &from = Keys[next - 1], &to = Keys[next];
    const float part = (place - from.Place) / (to.Place - from.Place);
    const auto mix = [part](float a, float b) { return a + (b - a) * part; };
    return {mix(from.Color.R, to.Color.R), mix(from.Color.G, to.Color.G), mix(from.Color.B, to.Color.B),
            mix(from.Color.A, to.Color.A)};
}

void SkinGradientCreator::OnUpdate() {
    const bool isSeen = std::any_of(characterMaterials.begin(), characterMaterials.end(),
                                    [](const auto& material) { return material.operator bool(); });
    if (!isSeen) return;
    Picture picture(TEXTURE_WIDTH, TEXTURE_HEIGHT);
    for (int x = 0; x < TEXTURE_WIDTH; ++x) {
        picture.At(x, 0) = Color32(characterGradient.At(static_cast<float>(x) / TEXTURE_WIDTH));
    }
    const auto before = std::as_const(picture_).Pixels(), now = std::as_const(picture).Pixels();
    if (gradientTexture_ && std::equal(before.begin(), before.end(), now.begin(), now.end())) return;
    if (!gradientTexture_) gradientTexture_ = std::make_unique<Texture>(TEXTURE_WIDTH, TEXTURE_HEIGHT);
    gradientTexture_->Update(0, 0, picture);
    picture_ = std::move(picture);
    for (const auto& material : characterMaterials) {
        if (material) material->SetTexture(GRADIENT_TEXTURE, gradientTexture_.get());
    }
}

void SkinGradientCreator::SaveTexture() {
    if (fileName.empty()) return Debug::LogWarning("There is no name set for the gradient", CHANNEL);
    if (std::filesystem::path(fileName).filename() != fileName || fileName.starts_with('.')) {
        return Debug::LogError("This is no name of a file: " + fileName, CHANNEL);
    }
    if (!gradientTexture_) return;
    const auto file = GetDirectories().Persistent / GRADIENT_PATH / (fileName + ".png");
    if (std::filesystem::exists(file)) {
        Debug::LogWarning("You have overwritten the file: " + file.string(), CHANNEL);
    }
    WriteFile(file, picture_.ToPng());
    Debug::Log("File created at path: " + file.string(), CHANNEL);
}

}  // namespace game
