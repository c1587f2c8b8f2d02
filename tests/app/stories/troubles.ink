// Mistakes that writers make. None of them may keep the player waiting.
-> wrong
=== wrong
~ EpisodeSetExternal(episode_1)
~ ChapterSetExternal(chapter_1)
Narrator: Nobody has said where we are.
Somebody: (happy) Nobody knows who says this.
~ LocationSetExternal(dining_car)
~ CharacterHideExternal(Jun, false)
~ CharacterAnimationPlayExternal(Jun, "dance")
~ ActorDestroyExternal("nobody")
~ EmojiBombStopExternal()
~ RosterRemoveExternal(Jun)
~ TutorialShowExternal()
~ DramaMeterShowExternal(Robin, false)
Robin: (purple) Such a feeling is unknown.
~ LoadingScreenToggleExternal(true)
Robin: (happy) Nobody has taken the cover away.
~ LoadingScreenToggleExternal(false)
Robin: (happy) Or it was never there.
Robin: (neutral) A list that nobody can close. # choices-ui=list-selector
+ [One] Robin: One.
+ [Two] Robin: Two.
- Robin: (neutral) A box that does not exist. # dialogue-ui=Nowhere
~ MainMenuTransitionExternal()
Robin: Nobody will read this.
-> END
