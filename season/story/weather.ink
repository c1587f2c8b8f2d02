// Late weather: a bonus scene under the glass roof, half past two. It stands alone.

=== late_weather ===
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ Place(observation_car, (Player, Oksana))
~ CharacterOutfitSetExternal(Oksana, "Default")
~ CharacterOutfitSetExternal(Rafael, "Default")
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: Half past two. Under the glass roof, somebody is telling tomorrow what to do.
Oksana: (happy) In the north sunshine, in the south sunshine, and in between there's a mountain, which I'm ignoring!
Rafael: (thinking) It'll rain. Not yet, but...
Oksana: (surprised) How do you know?
Rafael: My knee. And a bee I know went to bed with her hat on.
Oksana: (embarrassed) I have four satellites and they all said sunshine, what does your knee say about Thursday?
* [Ask the knee about love]
	Rafael: (embarrassed) It's a knee. It only does water.
	Oksana: (happy) That's more honest than any of my maps!
* [Vote for sunshine]
	Oksana: (happy) Two against one, that's how weather works, everybody knows that!
	Rafael: (happy) Then I'll bring the umbrella, in case the minority...
- Narrator: Nobody says anything for a while. A cloud arrives early and looks for its seat.
Oksana: (sad) I've never said it on air, "I don't know", I think they'd switch me off.
Rafael: Say it here. It's only us and a cloud, and the cloud won't...
Oksana: (thinking) Tomorrow ... I don't know.
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2
Oksana: (surprised) Oh! That was lovely!
* [Say it again]
	Oksana: (happy) I don't know! I have NO idea! Good night, everybody!
* [Applaud quietly]
	Oksana: (embarrassed) Stop it. You'll wake the weather.
- Narrator: At ten to three it begins to rain. For the first time in eleven years, she had not promised anything.
-> END
