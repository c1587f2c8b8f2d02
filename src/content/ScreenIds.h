#pragma once

#include "framework/ui/Screens.h"

namespace game {

/** The screens that the game knows by name. What stands behind a name is in assets/screens. */
struct ScreenId {
    static constexpr auto FATAL_ERROR = "FatalError", WELCOME_INTERSTITIAL = "WelcomeInterstitial",
                          MAIN_MENU = "MainMenu", HOME_TAB = "HomeTab", SCENES_TAB = "ScenesTab",
                          REWARDS_TAB = "RewardsTab", ACHIEVEMENTS_TAB = "AchievementsTab",
                          SETTINGS_POPUP = "SettingsPopup", SPICY_PICS_POPUP = "SpicyPicsPopup",
                          SETTINGS_TAB = "SettingsTab", TUTORIAL_TAB = "TutorialTab", EMOJI_BOMB = "EmojiBomb",
                          LANGUAGE_POPUP = "LanguagePopUp", GAME = "Game",
                          CHARACTER_PRESENTATION = "CharacterPresentation", DIALOGUE = "Dialogue",
                          GRID_CHOICE = "GridChoice", LIST_CHOICE = "ListChoice", TUTORIAL = "Tutorial",
                          DEVELOPMENT = "Development", END = "End", ROSTER = "Roster",
                          LOVE_LEADERBOARD = "LoveLeaderboard", LOVE_TRIANGLE = "LoveTriangle",
                          ACHIEVEMENT_TOASTER = "AchievementToaster", CHARACTER_BIO = "CharacterBio",
                          OUTSIDE_SPEAKER_DIALOGUE = "OutsideSpeakerDialogue",
                          LOADING_SCREEN_ID = UIConstants::LOADING_SCREEN_ID,
                          PERFORMANCE_TRACKER = "PerformanceTracker", FULL_SCREEN_ACTORS = "FullScreenActors",
                          UPDATE_GAME_SCREEN = "UpdateGameScreenView", END_INTERSTITIAL = "EndInterstitial";
};

/** Under these, screens leave what a controller can select there, for the screens beside them. */
enum class SelectableIds {
    MainMenuButton = 0,
    NextDialogueButton = 1,
    ChoicesGroup = 2,
    ListChoicesGroup = 3,
    MainMenuNavBar = 1000,
    HomeTabMainButton = 1001,
    HomeTabCastPanel = 1002,
    TutorialsTabList = 1004,
    SettingsTab = 1005,
    SeasonsTabItems = 1006
};
BOOST_DESCRIBE_ENUM(SelectableIds, MainMenuButton, NextDialogueButton, ChoicesGroup, ListChoicesGroup, MainMenuNavBar,
                    HomeTabMainButton, HomeTabCastPanel, TutorialsTabList, SettingsTab, SeasonsTabItems)

}  // namespace game
