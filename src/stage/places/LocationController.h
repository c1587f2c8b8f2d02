#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "framework/ui/kit/SpriteStretch.h"
#include "stage/places/ILocationControllersManager.h"

namespace game {

/** Stands on the root of the template of backgrounds. */
class LocationController : public Component, public ILocationController {
  public:
    Ref<SpriteRenderer> spriteRenderer;
    Ref<SpriteStretch> spriteStretch;

    void Setup(std::shared_ptr<const game::Location> location, const Ref<Texture>& picture);

    const std::shared_ptr<const game::Location>& Location() const override { return location_; }
    Rect Bounds() const override { return spriteRenderer->Bounds(); }
    void Stretch(Vec2 size) override { spriteStretch->StretchSprite(size); }
    float Alpha() const override { return spriteRenderer->Color.A; }
    Task<> Fade(float startValue, float endValue, float time, CancellationToken cancellationToken) override;
    void SetAlpha(float alpha) override;

  private:
    std::shared_ptr<const game::Location> location_;
    bool hasFaded_ = false;
};
BOOST_DESCRIBE_STRUCT(LocationController, (Component), (spriteRenderer, spriteStretch))

}  // namespace game
