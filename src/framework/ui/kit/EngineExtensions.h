#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ScrollView.h"
#include "framework/Game.h"

/** What many screens do with the engine's objects. */
namespace game {

/** The texture or a part of it, held in its middle: one sprite for all who ask. None, and an error in the log, without
 * texture. */
Ref<Sprite> ConvertToSprite(const Ref<Texture>& texture, std::optional<SpriteArea> area = {});

/** What the camera sees now, named after the time of day. */
Ref<Texture> TakeScreenShot(Camera& camera, int width, int height);

void DestroyAllChildren(SceneObject& object);

/** The first T on each child, of those that have one. */
template <class T>
std::vector<T*> GetComponentsInFirstDepthChildren(const SceneObject& object) {
    std::vector<T*> found;
    for (const auto& child : object.Children()) {
        if (T* const component = child->Get<T>()) found.push_back(component);
    }
    return found;
}

/**
 * Scrolls up or down at once: the first child of `content` is shown at the very top, the last one at the very bottom,
 * the others in between, in proportion to their places.
 */
void ScrollTo(ScrollView& scrollRect, const Element& content, const Element& target);

}  // namespace game
