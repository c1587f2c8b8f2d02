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
        return *static_cast<T*>(Find(typeid(T), &Make<T>).get());
    }
    template <class T>
    std::shared_ptr<T> Share() {
        return std::static_pointer_cast<T>(Find(typeid(T), &Make<T>));
    }
    /** The game's one. */
    static Store& Current();

    /** A copy from another device replaced a model while the game was loading. */
    bool HasDirtyModels = false;

  private:
    template <class T>
    static std::shared_ptr<void> Make() {
        return std::make_shared<T>();
    }
    const std::shared_ptr<void>& Find(std::type_index type, std::shared_ptr<void> (*make)());

    std::unordered_map<std::type_index, std::shared_ptr<void>> models_;
};

/** The game's one model of this type: `Model<ProgressModel>().CurrentChapterTRN`. */
template <class T>
T& Model() {
    return Store::Current().Get<T>();
}

}  // namespace game
