#include "content/OrientationSpriteLoader.h"

#include "content/data/GameManifest.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/services/Locator.h"

namespace game {

REGISTER_COMPONENT(OrientationSpriteLoader)

void OrientationSpriteLoader::OnCreate() {
    const auto* const sprite = sprites.Find(Locator::Get<GameManifest>()->GetScreenConfig().Orientation);
    if (sprite) Object().Get<SpriteRenderer>()->Sprite = *sprite;
}

}  // namespace game
