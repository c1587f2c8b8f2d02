// The last picture: the photograph that ended the last ride, once more. It stands alone.

=== last_picture ===
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ Place(compartment, Player)
~ Dress()
~ MusicClipPlayExternal(music_accordion, 0.3)
Narrator: Compartment fourteen. Under your pillow it is still ten past seven.
~ temp last = DbLoadStringExternal("story.last-breakfast", "nobody")
{ last:
- "Robin":
	~ LastPicture(image_film_breakfast, Robin)
	Narrator: Robin would like a copy, to show on the radio. I have not pointed it out.
- "Mira":
	~ LastPicture(image_film_breakfast, Mira)
	Narrator: Mira has made a frame for it. It wobbles. She says that it has to.
- "Tomas":
	~ LastPicture(image_film_breakfast, Tomas)
	Narrator: Tomas has held it under his nose. Butter, sunlight, a very long finish.
- "Zola":
	~ LastPicture(image_film_breakfast, Zola)
	Narrator: Zola always knows where the exits are. On this one she is not looking.
- "Jun":
	~ CharacterOutfitSetExternal(Jun, "Concert")
	~ LastPicture(image_film_breakfast, Jun)
	Narrator: It took a sixtieth of a second. Jun would like it back.
- "Oksana":
	~ LastPicture(image_film_breakfast, Oksana)
	Narrator: Oksana is quite sure that it will fade. I have bought a frame at once.
- "Rafael":
	~ LastPicture(image_film_breakfast, Rafael)
	Narrator: Rafael is still smiling. Nobody has told him that it is over.
- "Sorrel":
	~ CharacterOutfitSetExternal(Mira, "Coat")
	~ LastPicture(image_film_carousel, Mira)
	Narrator: I looked out on the left, as agreed. You were going round. I waited until you came past again.
- "Conductor":
	~ LastPicture(image_film_newspaper, Narrator)
	Narrator: It is the best picture of me that there is. One can almost see the cap.
- else:
	Narrator: There is one picture left on the film. I am keeping it for breakfast.
}
-> END
