#pragma once

#include "engine/skeletal/SkeletonRenderer.h"
#include "framework/Game.h"

namespace game {

/** Draws a part of an avatar, with more care where it is small on the picture. */
class AvatarRenderer : public SkeletonRenderer {
  public:
    Ref<engine::Material> Material;

    void Draw(DrawList& list, const View& view) override;
};

}  // namespace game
