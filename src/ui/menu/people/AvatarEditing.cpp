#include "ui/menu/people/AvatarEditing.h"

#include "avatar/model/AvatarCreatorConfigurationModel.h"
#include "avatar/model/Tags.h"
#include "content/data/ContentModule.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenManager.h"
#include "stage/characters/CharacterUtils.h"
#include "state/Character.h"
#include "state/flow/GameStates.h"
#include "state/models/AvatarCreatorServiceModel.h"
#include "state/models/GameStateModel.h"
#include "ui/menu/people/CharacterBioView.h"

namespace game {

OrderedMap<std::string, std::shared_ptr<Equipment>> ClosetFor(const Avatar& avatar, const Texts& includeTags,
                                                              const Texts& excludeTags,
                                                              const Texts& outfitExcludeTags) {
    const auto& all = Locator::Get<IDataManager>()->GetByType<Equipment>();
    auto closet = TaggableExtensions::FilterByTags(all, includeTags, excludeTags);
    for (const auto& [name, outfit] : avatar.Outfits) {
        for (const auto& [slot, worn] : outfit) {
            const auto* const piece = all.Find(worn.EquipmentTRN);
            if (piece && !closet.Contains(worn.EquipmentTRN) &&
                TaggableExtensions::PassTagValidation(**piece, {}, outfitExcludeTags))
                closet.Set(worn.EquipmentTRN, *piece);
        }
    }
    return closet;
}

Task<> EditAvatarFromMenu(std::string characterTRN) {
    // Looked up first, because the screen that called this is closed on the way.
    const auto fsm = Locator::Get<IGameFSM>();
    const auto screens = Locator::Get<IScreenManager>();
    const auto data = Locator::Get<IDataManager>();
    const auto config = Locator::Get<AvatarCreatorConfig>();
    const auto avatar = data->GetByTRN<Avatar>(data->GetByTRN<Character>(characterTRN)->AvatarTRN);
    const auto body = data->GetByTRN<BodyType>(avatar->BodyTypeTRN);

    auto& service = Model<AvatarCreatorServiceModel>();
    service.CharacterTrn = characterTRN;
    service.CreatorType = AvatarCreatorServiceType::MenuAvatarEdition;
    // Who went home from the story's mirror still wears what they tried on there.
    const auto& waiting = Model<AvatarCreatorServiceModelGameCache>();
    const bool isAtMirror = waiting.IsInterrupted && Model<GameStateModel>().IsInAvatarCreatorFromGame &&
                            waiting.CharacterTrn == characterTRN;
    service.OutfitName = isAtMirror ? waiting.OutfitName : CharacterUtils::GetCharacterCurrentOutfit(characterTRN);
    service.IncludeEquipmentTags = config->ClosetIncludeTags;
    service.IncludeEquipmentTags.insert(service.IncludeEquipmentTags.end(),
                                        {config->UnderwearGarmentsTag, body->BodyTypeTag});
    service.ExcludeEquipmentTags = config->ClosetExcludeTags;
    service.ExcludeEquipmentTags.insert(service.ExcludeEquipmentTags.end(), body->ExcludeBodyTypeTags.begin(),
                                        body->ExcludeBodyTypeTags.end());
    service.IsInAvatarEditorMode = true;
    Model<AvatarCreatorConfigurationModel>().AvailableEquipments =
        std::make_shared<AvatarCreatorConfigurationModel::Equipments>(ClosetFor(
            *avatar, service.IncludeEquipmentTags, service.ExcludeEquipmentTags, config->ClosetOutfitExcludeTags));

    if (screens->IsScreenOpened(ScreenId::CHARACTER_BIO)) co_await screens->CloseScreen(ScreenId::CHARACTER_BIO);
    fsm->SetTrigger(GameTriggers::GoToAvatarCreator);
}

}  // namespace game
