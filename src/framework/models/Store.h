#pragma once

#include <typeindex>
#include <unordered_map>

#include "framework/services/Locator.h"

namespace game {

/**
 * All models of the game, by their type. Each is made when it is first asked for, lives as long as the store, and is
 * only ever changed in place, so a reference to one can be kept. A model is declared where it has its meaning; the
 * store knows none of them.
 */
class Store {
  public:
    template <class T>
    T& Get() {
        return *Share<T>();
    }
    template <class T>
    std::shared_ptr<T> Share() {
        std::shared_ptr<void>& model = models_[typeid(T)];
        if (!model) {
            // Its constructor may ask for other models.
            const auto made = std::make_shared<T>();
            models_[typeid(T)] = made;
            return made;
        }
        return std::static_pointer_cast<T>(model);
    }

    /** A copy from another device replaced a model while the game was loading. */
    bool HasDirtyModels = false;

  private:
    std::unordered_map<std::type_index, std::shared_ptr<void>> models_;
};

/** The game's one model of this type: `Model<ProgressModel>().CurrentChapterTRN`. */
template <class T>
T& Model() {
    return Locator::Get<Store>()->Get<T>();
}

}  // namespace game
