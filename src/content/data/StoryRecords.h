#pragma once

#include "framework/Debug.h"
#include "framework/files/SafeJson.h"
#include "framework/localization/Languages.h"

/** What a season is made of, and the screens' settings that come with it. Texts that end in "LocKey" are localized. */
namespace game {

struct Season {
    std::string TRN, NameLocKey, SynopsisLocKey;
    std::vector<std::string> EpisodeTRNs;
};
BOOST_DESCRIBE_STRUCT(Season, (), (TRN, NameLocKey, SynopsisLocKey, EpisodeTRNs))

struct Episode {
    std::string TRN, NameLocKey, SynopsisLocKey;
    /** As long as it is not released. */
    std::string DraftSynopsisLocKey;
    std::string ThumbnailTRN;
    std::vector<std::string> ChapterTRNs;
    bool Released = false;
};
BOOST_DESCRIBE_STRUCT(Episode, (),
                      (TRN, NameLocKey, SynopsisLocKey, DraftSynopsisLocKey, ThumbnailTRN, ChapterTRNs, Released))

struct Chapter {
    std::string TRN, NameLocKey, SynopsisLocKey;
};
BOOST_DESCRIBE_STRUCT(Chapter, (), (TRN, NameLocKey, SynopsisLocKey))

struct Scene {
    std::string TRN;
    /** The ink source for each language. */
    KnownKeys<Languages, std::string> InkFiles;
};
BOOST_DESCRIBE_STRUCT(Scene, (), (TRN, InkFiles))

struct SceneExtensions {
    static constexpr Languages DEFAULT_SCENE_LANGUAGE = Languages::en_US;
    /** The default language's when there is none for this one; empty when there is neither. */
    static std::string GetInkFileTRN(const Scene& scene, Languages language);
};

struct DialogueSettings {
    std::string TRN;
    int TapDelayMilliseconds = 0, TimeBetweenChoicesMilliseconds = 0, DelayAfterChoicesAreDisplayedMilliseconds = 0;
    bool EnableDialogContainerAnimation = true;
    int TutorialTapDelayMilliseconds = 0, PresentationContinueTapBlockTimeMilliseconds = 0;
};
BOOST_DESCRIBE_STRUCT(DialogueSettings, (),
                      (TRN, TapDelayMilliseconds, TimeBetweenChoicesMilliseconds,
                       DelayAfterChoicesAreDisplayedMilliseconds, EnableDialogContainerAnimation,
                       TutorialTapDelayMilliseconds, PresentationContinueTapBlockTimeMilliseconds))

struct WelcomeInterstitialData {
    std::string TRN;
    /** A localization key. */
    std::string Content;
    std::string ImageTRN, Date;
};
BOOST_DESCRIBE_STRUCT(WelcomeInterstitialData, (), (TRN, Content, ImageTRN, Date))

/** A sound or a piece of music, and how it is played. */
struct AudioConfig {
    std::string TRN, ClipTRN, MixerId;
    float Volume = 0;
    bool IsPlayOnAwake = false, IsLoopEnabled = false;
};
BOOST_DESCRIBE_STRUCT(AudioConfig, (), (TRN, ClipTRN, MixerId, Volume, IsPlayOnAwake, IsLoopEnabled))

/** Who and what the story begins with. Registered in the locator. */
struct InteractiveFictionConfig {
    std::string InitialStitch, DefaultCharacterTRN, DefaultAvatarTRN, DefaultLocationTRN, NarratorTRN, PlayerTRN,
        PlayerPartnerTRN, CharacterInBioFlagTRN, KnownByPlayerFlagTRN, ItemTutorialImageTRN,
        AchievementTutorialImageTRN;
    /** Ink variables that hold a character, and those that get the character's localized name. */
    OrderedMap<std::string, std::string> InkCharacterLocVariables;
    std::string EndInterstitialImageTRN;
};
BOOST_DESCRIBE_STRUCT(InteractiveFictionConfig, (),
                      (InitialStitch, DefaultCharacterTRN, DefaultAvatarTRN, DefaultLocationTRN, NarratorTRN, PlayerTRN,
                       PlayerPartnerTRN, CharacterInBioFlagTRN, KnownByPlayerFlagTRN, ItemTutorialImageTRN,
                       AchievementTutorialImageTRN, InkCharacterLocVariables, EndInterstitialImageTRN))

/** The sounds for fixed purposes, as AudioConfig TRNs. Registered in the locator. */
struct AudioTRNConfig {
    std::string DefaultAudioTRN, MenuMusicTRN, GenericButtonTapSfxTRN, AchievementUnlockSfxTRN,
        DramaMeterDecreaseSfxTRN, DramaMeterIncreaseSfxTRN, HotTipSfxTRN, LoveLeaderboardOpeningSfxTRN,
        AvatarCreatorDefaultMusicTrackTRN;
};
BOOST_DESCRIBE_STRUCT(AudioTRNConfig, (),
                      (DefaultAudioTRN, MenuMusicTRN, GenericButtonTapSfxTRN, AchievementUnlockSfxTRN,
                       DramaMeterDecreaseSfxTRN, DramaMeterIncreaseSfxTRN, HotTipSfxTRN, LoveLeaderboardOpeningSfxTRN,
                       AvatarCreatorDefaultMusicTrackTRN))

}  // namespace game
