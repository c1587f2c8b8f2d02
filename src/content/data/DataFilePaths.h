#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** Files with records by TRN. */
struct RecordFilePaths {
    std::string BodyTypeFilePath, EquipmentSlotFilePath, SubcategoryFilePath, EquipmentTypeFilePath, EquipmentFilePath,
        TexturePaintFilePath, FloatParametersPaintFilePath, TextureFloatParametersPaintFilePath,
        MorphDefinitionsFilePath, MorphGroupFilePath, CategoryFilePath, CharacterFilePath, AvatarDataFilePath,
        LocationFilePath, SeasonFilePath, EpisodeFilePath, ChapterFilePath, SceneFilePath, EntityDefinitionFilePath,
        TraitDefinitionFilePath, FlagDefinitionFilePath, TraitModifierDefinitionFilePath, AvatarZoomLevelFilePath,
        AudioConfigFilePath, RelationshipTypeFilePath, WelcomeInterstitialFilePath, DialogueSettingsFilePath,
        AchievementFilePath, ItemFilePath, SpineAssetFilePath, EquipmentSetFilePath;
};
BOOST_DESCRIBE_STRUCT(RecordFilePaths, (),
                      (BodyTypeFilePath, EquipmentSlotFilePath, SubcategoryFilePath, EquipmentTypeFilePath,
                       EquipmentFilePath, TexturePaintFilePath, FloatParametersPaintFilePath,
                       TextureFloatParametersPaintFilePath, MorphDefinitionsFilePath, MorphGroupFilePath,
                       CategoryFilePath, CharacterFilePath, AvatarDataFilePath, LocationFilePath, SeasonFilePath,
                       EpisodeFilePath, ChapterFilePath, SceneFilePath, EntityDefinitionFilePath,
                       TraitDefinitionFilePath, FlagDefinitionFilePath, TraitModifierDefinitionFilePath,
                       AvatarZoomLevelFilePath, AudioConfigFilePath, RelationshipTypeFilePath,
                       WelcomeInterstitialFilePath, DialogueSettingsFilePath, AchievementFilePath, ItemFilePath,
                       SpineAssetFilePath, EquipmentSetFilePath))

/** Where each of the content's data files lies: data/data-filepaths.json. Registered in the locator. */
struct DataFilePaths : RecordFilePaths {
    static constexpr auto PATH = "data/data-filepaths.json";

    std::string GameManifestFilePath, DbStoreFilePath, FeatureTogglesFilePath, RandomizerConfigFilePath,
        HomeScreenTutorialFilePath, AvatarCreatorConfigFilePath, ProfanitiesConfigFilePath, AudioTrnConfigFilePath,
        AnalyticsConfigFilePath, InteractiveFictionConfigFilePath, AvatarThumbnailSettingsFilePath,
        AvatarRelationshipsFilePath, InkDependenciesFilePath, GlobalKnotAndStitchesListFilePath,
        InitialScreenshotsJsonFilePath, LoadingScreenConfigFilePath, AvatarAnimationSettingsFilePath,
        PerformanceConfigFilePath, LocalizationFilePath, AvatarScreenshotConfigFilePath, ErrorHandlerConfigFilePath,
        LocalNotificationsConfigFilePath;
};
BOOST_DESCRIBE_STRUCT(DataFilePaths, (RecordFilePaths),
                      (GameManifestFilePath, DbStoreFilePath, FeatureTogglesFilePath, RandomizerConfigFilePath,
                       HomeScreenTutorialFilePath, AvatarCreatorConfigFilePath, ProfanitiesConfigFilePath,
                       AudioTrnConfigFilePath, AnalyticsConfigFilePath, InteractiveFictionConfigFilePath,
                       AvatarThumbnailSettingsFilePath, AvatarRelationshipsFilePath, InkDependenciesFilePath,
                       GlobalKnotAndStitchesListFilePath, InitialScreenshotsJsonFilePath, LoadingScreenConfigFilePath,
                       AvatarAnimationSettingsFilePath, PerformanceConfigFilePath, LocalizationFilePath,
                       AvatarScreenshotConfigFilePath, ErrorHandlerConfigFilePath, LocalNotificationsConfigFilePath))

}  // namespace game
