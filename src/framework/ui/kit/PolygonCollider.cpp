/*
 * Tells whether a point of the world lies on the ground of a collider, and where the cursor is in
 * the world. Colliders enter the shared list `running` when they are enabled and leave it when
 * they are disabled, so the list holds plain pointers without owning them. GetWorldPos3D asks the
 * colliders in that list about the point that GetWorldPos2D finds.
 */
#include "framework/ui/kit/PolygonCollider.h"

#include "engine/input/Input.h"
#include "engine/input/WindowEvents.h"
#include "framework/Debug.h"

namespace game {

REGISTER_COMPONENT(PolygonCollider)

static std::vector<PolygonCollider*> running;

const std::vector<PolygonCollider*>& PolygonCollider::All() { return running; }
void PolygonCollider::OnEnable() { running.push_back(this); }
void PolygonCollider::OnDisable() { std::erase(running, this); }

bool PolygonCollider::Contains(Vec2 point) const {
    const Affine toWorld = Object().ToWorld();
    bool isInside = false;
    for (const auto& path : Paths) {
        for (size_t i = 0; i < path.size(); ++i) {
            const Vec2 a = toWorld * path[i], b = toWorld * path[(i + 1) % path.size()];
            // A corner exactly at the point's height counts as below, so it is not counted twice
            // where an outline passes through it. A level edge never crosses, which keeps the
            // division below from being by zero.
            const bool crosses = (a.Y > point.Y) != (b.Y > point.Y);
            // Counts the edges to the right of the point; an odd number means inside. In a square
            // from 0 to 4, {1, 2} has the edge at 4 to its right but not the one at 0: one flip,
            // inside. A hole around the point flips it once more.
            isInside ^= crosses && point.X < a.X + (point.Y - a.Y) / (b.Y - a.Y) * (b.X - a.X);
        }
    }
    return isInside;
}

void UpdateShapeToSprite(const Ref<PolygonCollider>& collider, const Ref<Sprite>& sprite) {
    if (!collider || !sprite) {
        return Debug::LogWarning("Could not update shape to sprite. The collider or the sprite is null.", "Conditions");
    }
    const Rect edge = sprite->Bounds();
    collider->Paths = {{edge.Min, {edge.Max.X, edge.Min.Y}, edge.Max, {edge.Min.X, edge.Max.Y}}};
}

bool CursorUtils::Locked() { return IsCursorLocked(); }
void CursorUtils::Lock() { LockCursor(true); }
void CursorUtils::Unlock() { LockCursor(false); }

Vec2 CursorUtils::GetWorldPos2D(Ref<Camera> camera) {
    if (!camera) camera = Camera::Main();
    return camera ? camera->ScreenToWorld(Input::PointerPosition()) : Vec2();
}

Vec2 CursorUtils::GetWorldPos3D(Ref<Camera> camera) {
    const Vec2 point = GetWorldPos2D(camera);
    const bool hits = std::any_of(running.begin(), running.end(), [&](auto* other) { return other->Contains(point); });
    return hits ? point : Vec2();
}

}  // namespace game
