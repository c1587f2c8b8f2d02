#pragma once

#include "framework/ui/Screens.h"

/**
 * The screens that others than the interface open, close or ask for. Every other screen has its id beside its view, in
 * this namespace too. What stands behind an id is in assets/screens.
 */
namespace game::ScreenId {

inline constexpr auto LOADING_SCREEN_ID = UIConstants::LOADING_SCREEN_ID;
inline constexpr auto FATAL_ERROR = "FatalError", END = "End", HOME_TAB = "HomeTab",
                      WELCOME_INTERSTITIAL = "WelcomeInterstitial", PERFORMANCE_TRACKER = "PerformanceTracker";

// The screens of a chapter.
inline constexpr auto GAME = "Game", DIALOGUE = "Dialogue", OUTSIDE_SPEAKER_DIALOGUE = "OutsideSpeakerDialogue",
                      GRID_CHOICE = "GridChoice", LIST_CHOICE = "ListChoice", FULL_SCREEN_ACTORS = "FullScreenActors",
                      CHARACTER_PRESENTATION = "CharacterPresentation", ACHIEVEMENT_TOASTER = "AchievementToaster",
                      ROSTER = "Roster", EMOJI_BOMB = "EmojiBomb", TUTORIAL = "Tutorial",
                      LOVE_LEADERBOARD = "LoveLeaderboard", LOVE_TRIANGLE = "LoveTriangle";

}  // namespace game::ScreenId
