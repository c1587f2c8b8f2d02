/*
 * Keeps one list of existing drawables for each space: the constructor appends, the destructor
 * erases through the stored iterator, and DrawAll walks a list in that order.
 */
#include "engine/draw/Drawable.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

std::list<Drawable*> all[2];

}  // namespace

Drawable::Drawable(Space space)
    : space_(space), entry_(all[static_cast<int>(space)].insert(all[static_cast<int>(space)].end(), this)) {}
Drawable::~Drawable() { all[static_cast<int>(space_)].erase(entry_); }

void Drawable::DrawAll(Space space, LayerMask layers, DrawList& list, const View& view) {
    for (Drawable* drawable : all[static_cast<int>(space)]) {
        if (!drawable->IsRunning() || !layers.Has(drawable->Object().Layer())) continue;
        // Set anew each time, since the Draw before may have changed it.
        list.SetPlace({drawable->SortingLayer, drawable->Order, drawable->Object().Position().Z});
        try {
            // What was added before an exception stays in the list, and the others are still
            // drawn.
            drawable->Draw(list, view);
        } catch (...) {
            LogException(std::current_exception(), drawable->Object().Path());
        }
    }
}

}  // namespace engine
