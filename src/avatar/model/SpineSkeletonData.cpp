#include "avatar/model/SpineSkeletonData.h"

namespace game {

void SpineSkeletonData::Deserialize(const SkeletonAsset& skeletonDataAsset) {
    NameLocKey = skeletonDataAsset.Name;
    MaterialNames.clear(), Skins.clear(), Slots.clear();
    for (const auto& material : skeletonDataAsset.PageMaterials()) MaterialNames.push_back(material->Name);
    const auto& data = *skeletonDataAsset.Data();
    for (const auto& skin : data.Skins) {
        SkinData& named = Skins.emplace_back(SkinData{skin->Name, {}});
        for (int slot = 0; slot < skin->SlotCount(); ++slot) {
            for (const auto& entry : skin->Entries(slot)) named.Attachments.push_back(entry.Key);
        }
    }
    for (const auto& slot : data.Slots) Slots.push_back(slot.Name);
}

}  // namespace game
