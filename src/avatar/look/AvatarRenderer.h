#pragma once

#include "engine/draw/Still.h"
#include "engine/skeletal/SkeletonRenderer.h"
#include "framework/Game.h"

namespace game {

/** Draws a part of an avatar, with more care where it is small on the picture. */
class AvatarRenderer : public SkeletonRenderer {
  public:
    Ref<engine::Material> Material;

    /** From now on the other part is seen together with this one, as one picture where that saves time. */
    void DrawWith(const Ref<AvatarRenderer>& other);
    void Draw(DrawList& list, const View& view) override;

  private:
    void DrawAlone(DrawList& list, const View& view);

    Ref<AvatarRenderer> first_, second_;
    std::optional<engine::Still> both_;
};

}  // namespace game
