// What stories ask of the game, with the real stage, people, sounds and screens.
-> ride
=== ride
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ EpisodeSetExternal(episode_1)
~ ChapterSetExternal(chapter_1)
~ MusicClipPlayExternal(music_warm, 1.0)
~ LocationSetExternal(dining_car)
~ on_left = Player
~ Know(Mira)
~ Meet(Robin, dining_car)
Robin: (happy) One.
~ CameraZoomExternal(0.4, 0.5, "outquad")
~ CameraPanExternal(0.3, 0.6, 0.5, "Linear")
~ AudioClipPlayExternal(sound_clink)
~ DeviceVibrateExternal()
~ ToggleCharacterDarkenExternal(Robin, true)
Player: (neutral) Two.
~ BackgroundFadeExternal(1.0, 0.2, 0.4, "black")
~ BackgroundFadeExternal(0.2, 1.0, 0.4, "white")
~ CharacterOutfitSetExternal(Robin, "Evening")
~ CharacterHideExternal(Player, false)
~ DramaMeterShowExternal(Robin, true)
~ DramaMeterEmojiSetExternal(emoji_blush, "Is that so?")
Robin: (sad) Three.
~ Love(Robin, 12)
Robin: (embarrassed) Four.
~ DramaMeterShowExternal(Robin, false)
~ RosterAddListExternal((Mira, Jun, Player), "")
~ RosterShowExternal()
Robin: (neutral) Five.
~ RosterHideExternal()
~ EmojiBombPlayWithTimerExternal(emoji_love, 1.5)
~ OffscreenCharacterShowExternal(Zola, "right")
Robin: (neutral) Six.
~ temp filter = BlobCreateExternal()
~ BlobSetExternal(filter, "include.0", "wardrobe")
~ CharacterOutfitSetByTagsExternal(Mira, filter)
~ MusicFadeOutExternal(1.0)
~ MusicClipPlayExternal(music_tense, 0.0)
~ TriggerNextFunctionInstantExternal()
~ CharacterShowExternal(Mira, "left", true)
Mira: (happy) Seven.
~ Learn(Robin, robin_caller)
~ LoadingScreenToggleExternal(true)
~ LocationSetExternal(platform)
~ LoadingScreenToggleExternal(false)
~ UnloadAllAssets(false)
Mira: (happy) Eight.
~ TutorialAddExternal("AchievementTutorialTitle", "AchievementTutorialDescription", image_tutorial_love)
~ TutorialShowExternal()
Mira: (happy) Nine.
~ LoveLeaderboardOpenWithBackgroundExternal((Robin, Mira, Jun), dining_car, "ranking")
Mira: (happy) Ten.
~ LoveTriangleOpenExternal(Zola, observation_car)
Mira: (happy) {BlobGetStringFromListByIndexExternal("ranking", "Ink_ShortName_ranking", 0)} leads.
~ PresentationShowExternal(Mira, dining_car, Default)
Mira: (happy) Eleven.
~ PresentationShowExternal(Robin, dining_car, Default)
Mira: (happy) Twelve.
-> END
