/*
 * Owns kept assets in one map by address and finds named ones through a second map by type and
 * name. Keep enters an asset, and every way to destroy one goes through Remove, which keeps the
 * two maps in step.
 */
#include "engine/core/Assets.h"

#include <map>
#include <unordered_map>
#include <vector>

namespace engine {
namespace {

using Key = std::pair<std::type_index, std::string>;
struct Kept {
    std::unique_ptr<Asset> Owner;
    Key Name;
};
std::unordered_map<const Asset*, Kept> all;
std::map<Key, Asset*> named;

void Remove(const Asset* asset) {
    const auto found = all.find(asset);
    if (found == all.end()) return;
    // Moved out before the erase, so the asset dies only at the end of this function, when neither
    // map refers to it any more.
    const Kept kept = std::move(found->second);
    all.erase(found);
    const auto name = named.find(kept.Name);
    // Keep may have given the name to a newer asset since, whose entry has to stay.
    if (name != named.end() && name->second == asset) named.erase(name);
}

}  // namespace

Asset* Assets::Known(std::type_index type, const std::string& name) {
    const auto found = named.find({type, name});
    return found == named.end() ? nullptr : found->second;
}

Asset* Assets::Keep(std::unique_ptr<Asset> asset, std::type_index type, const std::string& name) {
    Asset* const kept = asset.get();
    Key key{type, name};
    // The type void marks an asset without a name: it is owned, but Known cannot find it.
    if (type != typeid(void)) named[key] = kept;
    all.emplace(kept, Kept{std::move(asset), std::move(key)});
    return kept;
}

void Assets::Destroy(const Ref<Asset>& asset) { Remove(asset.Get()); }

void Assets::ReleaseUnused() {
    // A material that goes may have been the last to refer to its textures.
    for (bool again = true; again;) {
        again = false;
        // Collected first, as Remove erases from the map that the loop walks.
        std::vector<const Asset*> unused;
        for (const auto& [asset, kept] : all) {
            if (asset->RefCount() == 0) unused.push_back(asset);
        }
        for (const Asset* asset : unused) Remove(asset), again = true;
    }
}

void Assets::DestroyAll() {
    while (!all.empty()) Remove(all.begin()->first);
}

}  // namespace engine
