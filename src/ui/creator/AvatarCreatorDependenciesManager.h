#pragma once

#include <unordered_set>

#include "avatar/model/Avatar.h"
#include "content/assets/IAssetManager.h"

namespace game {

/**
 * Keeps the creator small on weak devices: it sees what is loaded while the creator is open, loads what a list shows,
 * and unloads what neither that nor the person in the mirror needs. To be used only if
 * AvatarCreatorConfigurationModel::IsDependenciesManagerEnabled.
 */
class AvatarCreatorDependenciesManager : public std::enable_shared_from_this<AvatarCreatorDependenciesManager> {
  public:
    using EquipmentMap = OrderedMap<std::string, std::shared_ptr<Equipment>>;
    using EquipmentSetMap = OrderedMap<std::string, std::shared_ptr<EquipmentSet>>;

    AvatarCreatorDependenciesManager();

    /** Loads the pictures of the list that is shown next, one after the other. Ends quietly when cancelled. */
    Task<> LoadEquipmentDependencies(std::shared_ptr<const BodyType> bodyType, EquipmentMap equipments,
                                     CancellationToken token);
    Task<> LoadEquipmentSetDependencies(std::shared_ptr<const BodyType> bodyType, EquipmentSetMap equipmentSets,
                                        CancellationToken token);
    /** Unloads all pictures of this stay but those of the person in the mirror. */
    void UnloadAllLoadedDependencies();
    /** Unloads the pictures of this stay that neither a list nor the person in the mirror needs. */
    void UnloadNotTrackedDependencies();

  private:
    /** TRNs in the order in which they came. */
    struct Loaded {
        std::vector<std::string> List;
        std::unordered_set<std::string> Known;
        void Add(const std::string& trn);
        void Remove(const std::string& trn);
    };
    using Requested = std::unordered_set<std::string>;

    Task<> Load(Requested& requested, std::vector<std::string> trns, CancellationToken token);
    void Unload(Loaded& loaded, bool keepsRequested);

    const std::shared_ptr<IAssetManager> assets_;
    Loaded all_, notTracked_;
    Requested equipmentPictures_, setPictures_;
    Connection loading_;
};

}  // namespace game
