// The bonus scene in German: the same, line for line, as encore.ink.

=== encore ===
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ Place(corridor, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: Drei Uhr früh. Das Fundbüro. Vierzig Schirme, eine Trompete, ein linker Schuh mit einem Liebesbrief darin.
Jun: (surprised) Es ist nicht das, wonach es aussieht.
Narrator: Es sieht aus wie ein Mann, der eine Geige hält, als ob sie schliefe.
Jun: (embarrassed) Ich wollte nur sehen, ob man sie weggeworfen hat. Da steht mein Name drin. Mit Wachsmalstift.
* [Ihm die Lampe halten]
	Narrator: Sie halten die Lampe. Er dreht an einem Wirbel. Dann an noch einem. Die Trompete tut so, als sähe sie nicht hin.
* [Auf die Schirme setzen]
	Narrator: Sie setzen sich. Es knarrt. Er hält es für Applaus und wäre beinahe gegangen.
- Jun: (thinking) Takt einundneunzig ist eine Pause. Man muss sie zählen. Man kann nicht einfach zu spät zu ihr kommen.
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=3
Jun: (happy) Da. Das war sie. Das war die Pause.
Narrator: Und dann spielt er Takt zweiundneunzig.
Narrator: Ich würde es beschreiben, aber ich hatte etwas in beiden Augen. Vermutlich Suppe.
~ CharacterAnimationPlayExternal(Jun, "happy")
Jun: (flirty) Du hast gar nicht auf die Uhr gesehen.
* [Ich hab keine]
	Jun: (happy) Gut. Bleib so.
* [Ich hab was anderes gezählt]
	Jun: (embarrassed) Und, wie viele?
	Player: (flirty) Ich hab mich verzählt.
- Narrator: Er legt sie zurück. Dann nimmt er sie doch mit nach Hause. Es sind drei Türen. Er braucht dafür vierzehn Jahre.
-> END
