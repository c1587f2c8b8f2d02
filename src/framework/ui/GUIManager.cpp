/*
 * Draws the registered elements in the order of registration, in front by a high drawing order.
 */
#include "framework/ui/GUIManager.h"

#include <algorithm>

namespace game {

REGISTER_COMPONENT(GUIManager)

static constexpr int IN_FRONT = 1000;

GUIManager::GUIManager() : Drawable(Space::Screen) { Order = IN_FRONT; }

void GUIManager::Register(std::shared_ptr<IGUIElement> guiElement) {
    if (std::count(elements_.begin(), elements_.end(), guiElement) == 0) elements_.push_back(std::move(guiElement));
}

void GUIManager::Unregister(const std::shared_ptr<IGUIElement>& guiElement) { std::erase(elements_, guiElement); }

void GUIManager::Draw(DrawList& list, const View& view) {
    // Walks a copy, so an element may register or unregister while drawing; the change counts from
    // the next call.
    for (const auto& element : std::vector(elements_)) element->DrawElement(list, view);
}

}  // namespace game
