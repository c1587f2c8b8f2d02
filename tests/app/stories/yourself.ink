// An evening with two mirrors, a change of clothes, and a bonus scene in between.
-> aboard

=== aboard
~ Place(dining_car, Player)
~ SeasonSetExternal(season_1)
~ EpisodeSetExternal(episode_1)
~ OpenChapter(chapter_1)
~ Know(Robin)
~ ItemForcePurchaseExternal(item_encore)
Narrator: Everybody here has met before.
~ Mirror("PlayerCreation", "Default")
Robin: (angry) I had somebody else in mind.
~ CharacterOutfitSetExternal(Player, "Evening")
~ Mirror("Outfit", "Evening")
Robin: (surprised) Now I see it.
~ CharacterOutfitSetExternal(Robin, "Evening")
~ CharacterOutfitSetExternal(Player, "Default")
~ Know(Mira)
~ Know(Jun)
~ Love(Mira, 10)
~ Love(Mira, 10)
~ Love(Jun, 30)
Player: (happy) That was yesterday.
-> END
