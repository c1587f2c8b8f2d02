#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** A sound or a piece of music, and how it is played. */
struct AudioConfig {
    std::string TRN, ClipTRN, MixerId;
    float Volume = 0;
    bool IsPlayOnAwake = false, IsLoopEnabled = false;
};
BOOST_DESCRIBE_STRUCT(AudioConfig, (), (TRN, ClipTRN, MixerId, Volume, IsPlayOnAwake, IsLoopEnabled))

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
