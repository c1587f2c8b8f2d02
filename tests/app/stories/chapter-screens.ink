// One moment for each screen of a chapter.
VAR basket = ()
LIST BASKET = cake, blanket
-> talk

=== talk
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ LocationSetExternal(dining_car)
~ on_left = (Player, Robin)
Robin: (embarrassed) It's daylight. I look like this in daylight. I thought you should know before you sit down.
Player: (thinking) Half a city falls asleep to that voice. I'm the only one who has seen it sleep. # thought=true # dialogue-ui=Thought
Mira: (flirty) Well? Ask.
* [Does it make you dizzy?]
	Mira: (happy) Every single day.
* [So what colour was Gerald?]
	Mira: (happy) Pink. Then grey. Then pink again, and that one was me.
* [Unlock the wall #requires=trn:game:1:data:item:key]
- Narrator: She puts a napkin on the horse. Everybody looks at you, for some reason.
Narrator: Attention, please. This is your Conductor. We are departing on time. # dialogue-ui=MeridianVoice
~ Learn(Robin, robin_bad_jokes)
Robin: (happy) Because the walls are thin and I've forgotten the ending.
Robin: (happy) Robin here. This is a cupboard, I think. With a microphone in it. # speaker=outside
Robin: (happy) There's an island in mine. # speaker=outside
Narrator: Four chairs are free, each across from somebody. # choices-ui=grid # grid-tab=faces
+ [Robin #character=Robin]
+ [Mira #character=Mira]
+ [Tomas #character=Tomas]
+ [Zola #character=Zola]
- -> pack

= pack
Narrator: Take what you can carry without being seen. # choices-ui=list-selector
+ [BASKET_SOUP #selected={basket ? cake:true|false}]
	~ Pack(cake)
	-> pack
+ [BASKET_BLANKET #selected={basket ? blanket:true|false}]
	~ Pack(blanket)
	Narrator: It is the only good one.
	-> pack
+ { basket } [That is all #close-active=true]
	-> packed

= packed
Narrator: You carry {basket}.
~ DbSaveExternal("story.aboard", "true")
~ ClearStage()
Narrator: Nothing hangs over a picture.
~ Enter(Mira)
Narrator: That is an achievement.
~ Meet(Mira, dining_car)
Mira: (happy) So this is us.
~ DbSaveExternal("story.supper", "true")
~ LoveTriangleOpenExternal(Tomas, dining_car)
Mira: (happy) And Tomas.
* [All three of us]
- Mira: (happy) At one table.
Narrator: There are two stamps for this.
* [Together]
- ~ PresentationShowExternal(Mira, dining_car, Robin)
~ DbSaveExternal("story.companion", GetTRN(Mira))
~ DbSaveExternal("story.photo", GetTRN(image_film_breakfast))
Mira: (happy) Both of us.
-> END

=== function Pack(thing)
{ basket ? thing:
	~ basket -= thing
- else:
	~ basket += thing
}
