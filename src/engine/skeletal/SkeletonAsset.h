#pragma once

#include "engine/core/Task.h"
#include "engine/draw/Material.h"
#include "skeleton/Atlas.h"
#include "skeleton/SkeletonData.h"

namespace engine {

/**
 * A skeleton with its pictures, built at run time from files that may come from anywhere, and shared by all who are
 * made of it. Every page of the atlas has one material, a copy of the given one.
 */
class SkeletonAsset : public Asset {
  public:
    struct Files {
        /** For messages. */
        std::string Name;
        std::shared_ptr<const std::string> Skeleton, Atlas;
        /** The atlas's pages, in its order. */
        std::vector<Ref<Texture>> Pages;
    };
    /**
     * Reads the files on another thread. `scale` is the length of one of their units. Throws with file, place and reason
     * when they do not fit.
     */
    static Task<Ref<SkeletonAsset>> Make(Files files, Ref<Material> material, float scale = 0.01f);

    const std::shared_ptr<const skeleton::SkeletonData>& Data() const { return data_; }
    const std::vector<Ref<Material>>& PageMaterials() const { return materials_; }

    /** The form in which the skeleton library carries a material. */
    static skeleton::Material Wrap(const Ref<Material>& material) { return std::make_shared<Ref<Material>>(material); }
    static Ref<Material>& Unwrap(void* material) { return *static_cast<Ref<Material>*>(material); }

  private:
    std::vector<skeleton::PageMaterial> AddPages(const Files& files, const Material& material);

    std::shared_ptr<const skeleton::SkeletonData> data_;
    std::vector<Ref<Material>> materials_;
};

}  // namespace engine
