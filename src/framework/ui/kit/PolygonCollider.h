#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "framework/Game.h"

namespace game {

/** The ground that something covers, for whoever asks what lies at a point. Nothing bumps into it. */
class PolygonCollider : public Component {
  public:
    /** Closed outlines, in units of its object. One inside another is a hole. */
    std::vector<std::vector<Vec2>> Paths;

    /** A point of the world. */
    bool Contains(Vec2 point) const;

    /** The running ones, oldest first. */
    static const std::vector<PolygonCollider*>& All();
    void OnEnable() override;
    void OnDisable() override;
};
BOOST_DESCRIBE_STRUCT(PolygonCollider, (Component), (Paths))

/** Gives the collider the sprite's rectangle. */
void UpdateShapeToSprite(const Ref<PolygonCollider>& collider, const Ref<Sprite>& sprite);

struct CursorUtils {
    static bool Locked();
    /** The cursor stays where it is, unseen, until Unlock. */
    static void Lock();
    static void Unlock();

    // Where in the world the cursor is, as the given camera sees it, or else the main one.
    static Vec2 GetWorldPos2D(Ref<Camera> camera = {});
    /** GetWorldPos2D when that point lies on a collider, else {0, 0}. */
    static Vec2 GetWorldPos3D(Ref<Camera> camera = {});
};

}  // namespace game
