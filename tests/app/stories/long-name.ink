// Everywhere that a chapter shows the player's name.
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ EpisodeSetExternal(episode_1)
~ ChapterSetExternal(chapter_2)
~ Know(Robin)
~ Place(dining_car, Player)
~ Mirror("PlayerCreation", "Default")
Player: (happy) My name again.
Mira: (happy) {playerName}? What a name.
Player: (thinking) I think so, too. # thought=true # dialogue-ui=Thought
Player: (happy) I said it from afar. # speaker=outside
~ DramaMeterShowExternal(Player, true)
Robin: (happy) I saw it from afar.
~ DramaMeterShowExternal(Player, false)
~ PresentationShowExternal(Player, dining_car, Default)
~ PresentationShowExternal(Robin, dining_car, Player)
Narrator: Who was that? # choices-ui=grid # grid-tab=faces
+ [{playerName} #character=Player]
+ [Robin #character=Robin]
- Narrator: It was.
-> END
