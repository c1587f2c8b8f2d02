#pragma once

#include "engine/core/Color.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/LayerMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/View.h"
#include "engine/scene/Component.h"

namespace engine {

/** Shows a part of the world from straight above, centred on its object and turned with it. */
class Camera : public Component {
  public:
    /** Half the height of what it sees, in world units. */
    float Size = 5;
    Color Background{0, 0, 0, 1};
    /** Whether the background covers what cameras before it have drawn. */
    bool Clears = true;
    LayerMask Layers;
    /** Running cameras draw the screen one after the other, the lowest first. */
    float Depth = 0;
    /**
     * What it sees ends at the edges of this sprite, if there is one, as the camera above the sprite has it. The sprite
     * itself may be switched off.
     */
    Ref<SpriteRenderer> Window;

    /** The running one with the greatest depth, of several the oldest; none when none runs. */
    static Ref<Camera> Main();

    /** Width by height of the screen. */
    float Aspect() const;
    /** Width and height of what it sees on the screen, in world units. */
    Vec2 ViewSize() const { return {2 * Size * Aspect(), 2 * Size}; }
    /** Screen: pixels from the bottom left. Viewport: parts of the screen's size. */
    Vec2 ScreenToWorld(Vec2 point) const;
    Vec2 WorldToScreen(Vec2 point) const;
    Vec2 ViewportToWorld(Vec2 point) const;
    Vec2 WorldToViewport(Vec2 point) const;

    /** A picture of what it sees now, also when it is switched off. A transparent background stays so. */
    Ref<Texture> Render(int width, int height);
    /** Like Render, but draws into a transparent texture, in place of what that shows. */
    void RenderInto(Texture& texture);

    Camera();
    ~Camera();
    /** Inside the engine: what the running ones see, to where the renderer draws now. */
    static void DrawAll();

  private:
    View ViewOf(int width, int height) const;
    void Draw(int width, int height);

    DrawList list_, framed_;
};
BOOST_DESCRIBE_STRUCT(Camera, (Component), (Size, Background, Clears, Layers, Depth, Window))

}  // namespace engine
