#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "framework/ui/CanvasFader.h"

namespace game {

/** How an actor is shown and hidden. It stands beside the actor. */
class IActorVisibility {
  public:
    virtual ~IActorVisibility() = default;
    virtual Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) = 0;
    virtual bool GetVisible() const = 0;
};

/** Fades the actor in and out. While a fade is under way, other calls do nothing. */
class CanvasFaderActorVisibility : public Component, public IActorVisibility {
  public:
    Ref<CanvasGroup> canvasGroup;
    Ref<CanvasFader> canvasFader;

    Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) override;
    bool GetVisible() const override { return *canvasGroup->Alpha == 1; }
};
BOOST_DESCRIBE_STRUCT(CanvasFaderActorVisibility, (Component), (canvasGroup, canvasFader))

class CanvasGroupActorVisibility : public Component, public IActorVisibility {
  public:
    Ref<CanvasGroup> canvasGroup;

    Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) override;
    bool GetVisible() const override { return *canvasGroup->Alpha == 1; }
};
BOOST_DESCRIBE_STRUCT(CanvasGroupActorVisibility, (Component), (canvasGroup))

class SpriteActorVisibility : public Component, public IActorVisibility {
  public:
    Ref<engine::SpriteRenderer> SpriteRenderer;

    Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) override;
    bool GetVisible() const override { return SpriteRenderer->IsEnabled(); }
};
BOOST_DESCRIBE_STRUCT(SpriteActorVisibility, (Component), (SpriteRenderer))

/** For an actor that is always seen: only remembers whether it should be. */
class DummyActorVisibility : public Component, public IActorVisibility {
  public:
    Task<> SetVisible(bool isVisible, CancellationToken cancellationToken) override;
    bool GetVisible() const override { return isVisible_; }

  private:
    bool isVisible_ = false;
};
BOOST_DESCRIBE_STRUCT(DummyActorVisibility, (Component), ())

}  // namespace game
