#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "framework/ui/kit/SpriteStretch.h"
#include "stage/places/ILocationControllersManager.h"
#include "stage/places/Scenery.h"

namespace game {

/**
 * Stands on the root of the template of backgrounds. Behind people the picture is out of focus; when nobody stands
 * there, the drawing itself comes into sight.
 */
class LocationController : public Component, public ILocationController {
  public:
    Ref<SpriteRenderer> spriteRenderer;
    Ref<SpriteStretch> spriteStretch;
    /** Shows the drawing in focus. */
    Ref<SpriteRenderer> sharpRenderer;
    Ref<game::Scenery> scenery;

    void Setup(std::shared_ptr<const game::Location> location, const Ref<Texture>& picture);
    void Show(const Ref<Texture>& picture);
    /** Fades the place out within so many seconds, in front of the one that comes next, and destroys it. */
    Task<> Leave(float seconds);

    void OnUpdate() override;
    void OnDestroy() override;

    const std::shared_ptr<const game::Location>& Location() const override { return location_; }
    Rect Bounds() const override;
    void Stretch(Vec2 size) override;
    float Alpha() const override { return spriteRenderer->Color.A; }
    Task<> Fade(float startValue, float endValue, float time, CancellationToken cancellationToken) override;
    void SetAlpha(float alpha) override;

  private:
    void Focus();
    Task<> LoadSharp();
    void CoverWithDrawing();

    std::shared_ptr<const game::Location> location_;
    bool hasFaded_ = false, isLeaving_ = false, isLoading_ = false;
    float sharpness_ = 0;
    Vec2 room_;
};
BOOST_DESCRIBE_STRUCT(LocationController, (Component), (spriteRenderer, spriteStretch, sharpRenderer, scenery))

}  // namespace game
