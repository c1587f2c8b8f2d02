#include "content/data/DataManagerInitializer.h"

#include "avatar/creator/AvatarZoomLevel.h"
#include "avatar/model/Avatar.h"
#include "content/data/ContentModule.h"
#include "content/data/StoryRecords.h"
#include "state/Character.h"
#include "stage/EntityDefinitions.h"
#include "stage/Location.h"
#include "state/Rewards.h"

namespace game {

REGISTER_COMPONENT(DataFilePathsInitializer)
REGISTER_COMPONENT(DataManagerInitializer)

namespace {

template <IData T>
Task<> LoadRecords(std::shared_ptr<IDataManager> store, std::string path, CancellationToken token) {
    const auto records = co_await LoadDataFile<Records<T>>(path, token);
    if (!token.IsCancelled()) store->UpdateData<T>(*records);
}

/** Records and where their files are named. */
template <IData T, auto Path>
struct Catalogue {
    using Record = T;
    static constexpr auto File = Path;
};
using Paths = DataFilePaths;
using Catalogues = boost::mp11::mp_list<
    Catalogue<SpineAsset, &Paths::SpineAssetFilePath>, Catalogue<AvatarZoomLevel, &Paths::AvatarZoomLevelFilePath>,
    Catalogue<EntityDefinition, &Paths::EntityDefinitionFilePath>,
    Catalogue<TraitDefinition, &Paths::TraitDefinitionFilePath>,
    Catalogue<FlagDefinition, &Paths::FlagDefinitionFilePath>,
    Catalogue<TraitModifierDefinition, &Paths::TraitModifierDefinitionFilePath>,
    Catalogue<Season, &Paths::SeasonFilePath>, Catalogue<Episode, &Paths::EpisodeFilePath>,
    Catalogue<Chapter, &Paths::ChapterFilePath>, Catalogue<Location, &Paths::LocationFilePath>,
    Catalogue<Character, &Paths::CharacterFilePath>, Catalogue<Avatar, &Paths::AvatarDataFilePath>,
    Catalogue<BodyType, &Paths::BodyTypeFilePath>, Catalogue<EquipmentSlot, &Paths::EquipmentSlotFilePath>,
    Catalogue<EquipmentType, &Paths::EquipmentTypeFilePath>, Catalogue<Equipment, &Paths::EquipmentFilePath>,
    Catalogue<EquipmentSet, &Paths::EquipmentSetFilePath>, Catalogue<TexturePaint, &Paths::TexturePaintFilePath>,
    Catalogue<FloatParametersPaint, &Paths::FloatParametersPaintFilePath>,
    Catalogue<TexturesFloatParametersPaint, &Paths::TextureFloatParametersPaintFilePath>,
    Catalogue<Category, &Paths::CategoryFilePath>, Catalogue<SubCategory, &Paths::SubcategoryFilePath>,
    Catalogue<RelationshipType, &Paths::RelationshipTypeFilePath>,
    Catalogue<WelcomeInterstitialData, &Paths::WelcomeInterstitialFilePath>,
    Catalogue<DialogueSettings, &Paths::DialogueSettingsFilePath>, Catalogue<Achievement, &Paths::AchievementFilePath>,
    Catalogue<Item, &Paths::ItemFilePath>, Catalogue<MorphTargetDefinition, &Paths::MorphDefinitionsFilePath>,
    Catalogue<MorphTargetGroup, &Paths::MorphGroupFilePath>, Catalogue<AudioConfig, &Paths::AudioConfigFilePath>,
    Catalogue<Scene, &Paths::SceneFilePath>>;

/** A missing avatar becomes a copy of the default one, under the name that was asked for. */
std::shared_ptr<Avatar> CopyDefaultAvatar(IDataManager& store, const std::string& identifier,
                                          const std::string& defaultTRN) {
    const auto original = store.GetByTRN<Avatar>(defaultTRN);
    if (identifier.empty()) return original;
    const auto copy = std::make_shared<Avatar>(*original);
    copy->TRN = identifier;
    store.AddOrUpdateData(copy);
    return copy;
}

std::shared_ptr<DataManager> MakeDataManager(const InteractiveFictionConfig& story) {
    // The store owns these functions, so they must not own the store.
    const auto store = std::make_shared<std::weak_ptr<IDataManager>>();
    DataManagerConfig config;
    config.DefaultTRNs = {{typeid(Character), story.DefaultCharacterTRN},
                          {typeid(Avatar), story.DefaultAvatarTRN},
                          {typeid(Location), story.DefaultLocationTRN}};
    config.DefaultBehaviourOverrides[typeid(Avatar)] = [store](const auto& identifier, const auto& defaultTRN) {
        return CopyDefaultAvatar(*store->lock(), identifier, defaultTRN);
    };
    config.Fallbacks[typeid(Character)] = [avatar = story.DefaultAvatarTRN](const std::string&) {
        const auto character = std::make_shared<Character>();
        character->TRN = "character-fallback";
        character->NameLocKey = "Fallback";
        character->AvatarTRN = avatar;
        character->ObjectPronoun = "Them";
        character->SubjectPronoun = "They";
        return character;
    };
    config.Fallbacks[typeid(Avatar)] = [store](const std::string& identifier) {
        const auto avatar = std::make_shared<Avatar>();
        avatar->TRN = identifier.empty() ? "avatar:fallback" : identifier;
        store->lock()->AddOrUpdateData(avatar);
        return avatar;
    };
    config.Fallbacks[typeid(Location)] = [](const std::string&) {
        const auto location = std::make_shared<Location>();
        location->TRN = "location-fallback";
        location->NameLocKey = "Fallback Location";
        return location;
    };
    const auto manager = std::make_shared<DataManager>(std::move(config));
    *store = manager;
    return manager;
}

}  // namespace

Task<> DataFilePathsInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto paths = co_await LoadDataFile<DataFilePaths>(DataFilePaths::PATH, token);
    if (!token.IsCancelled()) Locator::Register(std::make_shared<DataFilePaths>(*paths));
}

void DataFilePathsInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<DataFilePaths>();
}

Task<> DataManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const std::shared_ptr<IDataManager> store = MakeDataManager(*Locator::Get<InteractiveFictionConfig>());
    const auto paths = Locator::Get<DataFilePaths>();
    std::vector<Task<>> loads;
    boost::mp11::mp_for_each<boost::mp11::mp_transform<boost::mp11::mp_identity, Catalogues>>([&](auto catalogue) {
        using Entry = typename decltype(catalogue)::type;
        loads.push_back(LoadRecords<typename Entry::Record>(store, (*paths).*Entry::File, token));
    });
    co_await AwaitAll(loads);
    if (!token.IsCancelled()) Locator::Register(store);
}

void DataManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<IDataManager>();
}

}  // namespace game
