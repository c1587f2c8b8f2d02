#include "avatar/look/AvatarRenderer.h"

#include "engine/draw/Material.h"
#include "engine/scene/SceneObject.h"

namespace game {

void AvatarRenderer::Draw(DrawList& list, const View& view) {
    // Sheets have about 160 pixels to a unit. From half of that on, smooth filtering leaves some of them out.
    constexpr float manyPixels = 110;
    const float halfPicture = std::sqrt(static_cast<float>(view.Width) * static_cast<float>(view.Height)) / 2;
    const bool isSmall = view.ToPicture.Scale() * Object().ToWorld().Scale() * halfPicture < manyPixels;
    leavesOutHidden_ = !isSmall;
    // The camera draws what it sees before the next one begins.
    if (Material && Material->HasKeyword("SMALL") != isSmall) Material->SetKeyword("SMALL", isSmall);
    SkeletonRenderer::Draw(list, view);
}

}  // namespace game
