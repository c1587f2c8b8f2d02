#include "avatar/look/AvatarRenderer.h"

#include "engine/draw/Display.h"
#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace game {

void AvatarRenderer::DrawWith(const Ref<AvatarRenderer>& other) {
    second_ = other;
    other->first_ = this;
    const auto draw = [this](DrawList& list, const View& view) {
        DrawAlone(list, view);
        if (second_ && second_->IsRunning()) second_->DrawAlone(list, view);
    };
    both_.emplace([this] { return Object().ToWorld(); }, draw);
}

void AvatarRenderer::Draw(DrawList& list, const View& view) {
    if (!Display::Get()->GetRenderer().SavesTime()) return DrawAlone(list, view);
    if (first_ && first_->IsRunning()) return;
    both_ ? both_->Draw(list, view) : DrawAlone(list, view);
}

void AvatarRenderer::DrawAlone(DrawList& list, const View& view) {
    // Pixels to a unit. Sheets have about 160; drawn at half of that, smooth filtering leaves some of them out.
    constexpr float manyPixels = 110;
    const float halfPicture = std::sqrt(static_cast<float>(view.Width) * static_cast<float>(view.Height)) / 2;
    const bool isSmall = view.ToPicture.Scale() * Object().ToWorld().Scale() * halfPicture < manyPixels;
    // Changing the material for each view is safe: a camera draws what it sees before the next one begins.
    if (Material && Material->HasKeyword("SMALL") != isSmall) Material->SetKeyword("SMALL", isSmall);
    SkeletonRenderer::Draw(list, view);
}

}  // namespace game
