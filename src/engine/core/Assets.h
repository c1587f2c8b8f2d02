#pragma once

#include <memory>
#include <string>
#include <typeindex>

#include "engine/core/Ref.h"

namespace engine {

/**
 * Something loaded or made at run time that many may share: textures, materials, templates, sounds. The engine owns it
 * until it is destroyed by hand or released because nobody refers to it.
 */
class Asset : public Mortal {
  public:
    /** The name under assets/, without folder of its kind and extension; free text for what was made at run time. */
    std::string Name;
};

class Assets {
  public:
    /**
     * The named asset of this type, loaded at the first call; none when there is none. T::Load(name) answers
     * std::unique_ptr<T>, null when absent, and throws with file and reason when the file is damaged.
     */
    template <class T>
    static Ref<T> Find(const std::string& name) {
        if (Asset* known = Known(typeid(T), name)) return static_cast<T*>(known);
        std::unique_ptr<T> loaded = T::Load(name);
        if (!loaded) return {};
        loaded->Name = name;
        return static_cast<T*>(Keep(std::move(loaded), typeid(T), name));
    }

    template <class T>
    static bool IsLoaded(const std::string& name) {
        return Known(typeid(T), name);
    }

    /** The one that was made under this name, or what `make` makes now; the name is for this purpose alone. */
    template <class T, class Make>
    static Ref<T> FindOrMake(const std::string& name, Make make) {
        if (Asset* known = Known(typeid(T), name)) return static_cast<T*>(known);
        return static_cast<T*>(Keep(make(), typeid(T), name));
    }

    /** Takes over what was made at run time. */
    template <class T>
    static Ref<T> Add(std::unique_ptr<T> made) {
        return static_cast<T*>(Keep(std::move(made), typeid(void), {}));
    }

    /** At once: every reference reads as none from now on. None is fine. */
    static void Destroy(const Ref<Asset>& asset);
    /** Destroys all that nobody refers to. */
    static void ReleaseUnused();
    /** The engine's end. */
    static void DestroyAll();

  private:
    static Asset* Known(std::type_index type, const std::string& name);
    static Asset* Keep(std::unique_ptr<Asset> asset, std::type_index type, const std::string& name);
};

}  // namespace engine
