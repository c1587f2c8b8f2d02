// Chapter 2 in German: the same story, line for line, as chapter-2.ink.

=== second_sitting ===
~ Place(corridor, Player)
~ OpenChapter(chapter_2)
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: Zweiundzwanzig Uhr fünfzig. Zur zweiten Essenszeit trägt man Abendgarderobe.
Narrator: Am Ende des Gangs hängt welche. Man lässt sie hier gern zurück. Man geht hier gern in Eile.
* [Umziehen]
	Narrator: Ärmel für Ärmel, bitte. Wer es zuletzt eilig hatte, steckt noch drin.
	~ Mirror("Outfit", "Evening")
	~ dressed_up = true
	~ ModifierAddExternal(entity_player, good_coat)
	Narrator: Die Scheibe sieht Sie zweimal an. Das werden die anderen auch tun.
* [So gehen, wie ich bin]
	Narrator: Wie Sie wünschen. Ich werde es als Entscheidung ankündigen.
- -> tables

= tables
~ Place(dining_car, (Player, Oksana, Jun, Rafael))
~ CharacterOutfitSetExternal(Robin, "Evening")
~ CharacterOutfitSetExternal(Mira, "Evening")
~ CharacterOutfitSetExternal(Rafael, "Evening")
~ CharacterOutfitSetExternal(Zola, "Evening")
~ RosterAddListExternal((Robin, Rafael), "")
~ RosterShowExternal()
Narrator: Sieben Leute studieren eine Karte, auf der ein einziges Gericht steht. Eigentlich studieren sie einander.
Zola: Zwei Ausgänge. Neunzehn Gabeln. Wenn es brennt, mir nach, und nicht schreien, das verbraucht Luft.
~ Seat(Zola)
Oksana: (happy) Heute Abend siebzig Prozent Romantik! Bei Romantik liege ich immer daneben. Und am Fenster eine Kaltfront.
~ Seat(Oksana)
Tomas: Die Kaltfront bin ich.
~ Seat(Tomas)
Jun: Das Brot ist in neun Minuten alle. Acht. Ich bin nicht gestresst, ich bin informiert.
~ Seat(Jun)
Oksana: (surprised) Er stoppt das BROT.
Jun: (happy) Irgendwer muss es ja lieben.
~ Know(Rafael)
Rafael: ...
Zola: (thinking) Schläft er?
Rafael: (happy) Ich bin früh dran.
~ MusicClipPlayExternal(music_tense, 0.3)
~ Seat(Mira)
~ Gerald()
Narrator: Dann kommt Mira herein, zieht den achten Stuhl zurück und hilft einem Holzpferd beim Hinsetzen.
Jun: Nein. Der isst nicht mal.
Mira: Du auch nicht, du inhalierst. Er hat reserviert.
Zola: (angry) Wegen eines Stuhls muss in Sorrel jemand von uns raus. Für so was.
Mira: (neutral) Er hat reserviert.
Rafael: (thinking) Was macht er denn so?
Mira: Er dreht seine Runden.
Rafael: (happy) Das ist mehr, als ich mache.
Narrator: Sie wird nicht laut. Sie legt dem Pferd eine Serviette um. Aus irgendeinem Grund sehen alle Sie an.
* [Sie wird einen Grund haben]
	~ horse_sits = "yes"
	~ Love(Mira, 8)
	~ Love(Zola, -5)
	Mira: (surprised) ... Hab ich auch.
	Zola: (angry) Schön. Dann kriegt er deinen Stuhl.
* [Kann er nicht stehen? Er hat vier Beine.]
	~ horse_sits = "no"
	~ Love(Zola, 6)
	~ Love(Jun, 4)
	~ Love(Mira, -3)
	Zola: (happy) Danke! Endlich denkt hier mal jemand technisch.
	Mira: (sad) Er steht seit neunzig Jahren.
* [Egal, wer geht: Heute isst niemand allein]
	~ Love(Oksana, 5)
	~ Love(Tomas, 5)
	~ Dare()
	Oksana: (happy) Oh, das ist ein Hoch. Ein richtiges, ausgewachsenes Hoch.
- ~ RosterHideExternal()
-> toast

= toast
{ dressed_up:
	Robin: (embarrassed) Du siehst... Ich hatte ein Wort. Es war ein gutes.
}
Narrator: Es ist üblich, vor der Suppe ein paar Worte zu sagen. Nach der Suppe mag niemand mehr.
Robin: (embarrassed) Ich nicht. Ich hab eine Stimme fürs Radio und ein Gesicht fürs Radio.
Zola: (happy) Du da neben dem Pferd! Sag was!
Narrator: Neben dem Pferd, das sind Sie. Sie halten ein Glas. Sie sind aufgestanden. Wann sind Sie aufgestanden?
* [Auf unser Gegenüber]
	~ Love(Robin, 4)
	~ Love(Tomas, 3)
	Narrator: Alle blicken auf und sofort wieder weg. Zwei davon einen Moment zu spät.
	Tomas: (thinking) Kurz. Klar. Ein langer Abgang.
* [Auf Gerald, der die Fassung wahrt]
	~ Love(Mira, 5)
	~ Love(Zola, 3)
	~ AudioClipPlayExternal(sound_clink)
	Narrator: „Auf Gerald!“, sagen sieben Menschen und, Sie könnten schwören, ein Lautsprecher.
	Mira: (embarrassed) Davon wird er immer unausstehlich.
* [Darauf, dass niemand aussteigt]
	~ Love(Oksana, 4)
	~ Love(Jun, 3)
	~ Dare()
	Narrator: Es wird still. Dann legt Jun seine Uhr hin. Mit dem Zifferblatt nach unten. Wer ihn kennt, schnappt nach Luft.
	Oksana: (sad) Ich sage voraus, dass das hält. Das ist also schlecht.
- Narrator: Danke, {LastSpeaker("inside", Tomas)}. Die Suppe der zweiten Essenszeit ist eine Velouté von allem, was übrig war. # dialogue-ui=MeridianVoice
Tomas: Es ist dieselbe Suppe.
-> choose_table

= choose_table
~ ActorDestroyExternal("gerald")
Narrator: Vier Stühle sind frei, und jedem sitzt jemand gegenüber. # choices-ui=grid # grid-tab=faces
+ [Robin #character=Robin]
	~ supper_with = Robin
	~ supper_name = "Robin"
	-> with_robin
+ [Mira #character=Mira]
	~ supper_with = Mira
	~ supper_name = "Mira"
	-> with_mira
+ [Tomas #character=Tomas]
	~ supper_with = Tomas
	~ supper_name = "Tomas"
	-> with_tomas
+ [Zola #character=Zola]
	~ supper_with = Zola
	~ supper_name = "Zola"
	-> with_zola

= with_robin
~ Sit()
Robin: (surprised) Du bist wiedergekommen. Nach dem Lied macht das sonst kaum jemand.
Robin: (embarrassed) Ich hab mir Notizen gemacht. Falls doch. Drei Themen und ein Witz.
* [Den Witz]
	Robin: Warum können Nachtzüge kein Geheimnis behalten?
	Player: (thinking) Warum?
	Robin: (embarrassed) Weil die Wände dünn sind und ich die Pointe vergessen hab.
	~ Love(Robin, 8)
	~ Learn(Robin, robin_bad_jokes)
	Narrator: Sie lachen ziemlich lange. Am Witz liegt es nicht.
* [Thema drei]
	Robin: (thinking) Bei Thema drei steht nur: „Nach dem Gegenüber fragen“.
	Player: (happy) Das bin ich.
	~ Love(Robin, 8)
	~ Learn(Robin, robin_listening)
	Robin: (happy) Ich weiß. Ich frage.
- { playerUltimatumValue == "got":
	Robin: (sad) Mein Ultimatum hab ich selbst gestellt. Ich hab gesagt: Ruf an, wenn du es ernst meinst.
	Robin: (neutral) Es hat niemand angerufen. Meine Sendung besteht aus Anrufen.
- else:
	Robin: (sad) Mein Ultimatum kam beim Frühstück. „Ich oder die Nachtschicht.“
	Robin: (neutral) Und ich hab auf die Uhr gesehen. Das war anscheinend die Antwort.
}
* [Robins Hand nehmen]
	~ Love(Robin, 12)
	~ Dare()
	Narrator: Es ist eine warme Hand. Eine Telefonnummer steht darauf. Es ist, wie Sie bemerken, die vom Sender.
	Robin: (embarrassed) Falls ich verloren gehe. Vielleicht will mich jemand zurück auf Sendung.
	Player: (flirty) Ich würde anrufen. Münzen hab ich jetzt.
* [Das Brot weiterreichen]
	~ Love(Robin, 8)
	Narrator: Es ist das letzte Stück. Sie wissen beide, was das in diesem Wagen bedeutet.
	Robin: (surprised) Jun hat das gesehen. Er schreibt es in ein kleines Buch.
* { caller == "hidden" } [Das war ich, damals nachts. Anruf neun.]
	~ caller = "told"
	~ Love(Robin, 14)
	~ Dare()
	Robin: (surprised) Ich weiß. Ich weiß es seit „Donnerstag“. Ich war nur höflich.
- Narrator: Sie reden, bis die Kerze eine Pfütze ist und der Kellner ein hochgestellter Stuhl.
Robin: (flirty) Das war Suppe mit Robin. Bleib dran.
-> standings

= with_mira
~ Sit()
~ Gerald()
Mira: Setz dich. Nicht da, das ist sein Heu.
Narrator: Da ist kein Heu. Sie setzen sich trotzdem um.
Mira: (thinking) Dein Stuhl wackelt. Gib mir einen Löffel.
* (spoon) [Ihr einen Löffel geben]
	Narrator: Sie macht etwas mit dem Stuhlbein. Der Stuhl hört auf zu wackeln. Der Löffel wird nie wieder ein Löffel sein.
	~ Love(Mira, 6)
	~ Learn(Mira, mira_mending)
* [Ich mag das Wackeln]
	~ Love(Mira, 8)
	Mira: (surprised) Niemand mag das Wackeln.
	Player: (happy) Es hält mich wach.
- Mira: Alles, was ich kriege, hat sieben Schichten Farbe. Alle streichen drüber. Keiner schleift.
Mira: Ich hab mal zu einem Mann gesagt: Komm mit, oder bleib, wo du bist. Er ist geblieben.
Mira: (neutral) Da ist er immer noch. Ich hab nachgesehen. Auf seine Art sehr zuverlässig.
* [Wolltest du, dass er mitkommt?]
	~ Love(Mira, 10)
	~ Dare()
	Mira: (sad) Ich wollte, dass er dem Zug nachrennt. Das ist nicht viel verlangt. Es ist ein langsamer Zug.
* [Und seitdem drehst du dich im Kreis]
	~ Love(Mira, 6)
	Mira: (thinking) Vorsicht. Ich hab einen Löffel.
* { playerJob == "PLAYER_JOB_TUNER" } [Du summst da übrigens einen Walzer]
	~ Love(Mira, 12)
	~ Learn(Mira, mira_organ_music)
	Mira: (embarrassed) Tu ich nicht. Ich hasse diese Musik. Das war ein Viervierteltakt.
	Player: (happy) Dreiviertel.
- Narrator: Gerald sagt nichts. Im hohen Alter hat man Takt.
Player: (thinking) Woher weißt du, welche Farbschicht die echte ist?
Mira: (thinking) Gar nicht. Man hört auf, wenn einem gefällt, was man sieht. Dann sagt man sehr bestimmt: Das ist das Original.
* [Und bei Menschen? Wo hörst du da auf?]
	~ Love(Mira, 8)
	Mira: (embarrassed) Meistens an der Tür.
	Narrator: Sie malt mit Suppe einen kleinen Kreis auf die Tischdecke, und dann noch einen darum herum.
* [Und welche Farbe hatte Gerald?]
	~ Love(Mira, 6)
	Mira: (happy) Rot. Knallrot, mit goldenen Ohren. Er würde gern seltener danach gefragt.
- Narrator: Die Kerze zwischen Ihnen ist ein Stummel. Die Ersatzkerze erwähnt keiner von Ihnen beiden.
Mira: (flirty) Er mag dich. Er hat eine miserable Menschenkenntnis. Also mal sehen.
~ ActorDestroyExternal("gerald")
-> standings

= with_tomas
~ Meet(Tomas, dining_car)
~ Sit()
Narrator: Tomas hat drei Gläser Wasser aufgereiht. Alle drei sehen aus wie ein Glas Wasser.
Tomas: Von links nach rechts: eine Quelle, ein Hahn und ein Mann namens Anton, der den Hahn als Quelle verkauft.
* [Das linke probieren]
	Player: (thinking) Kalt. Steine. Ein bisschen selbstgefällig.
	~ Love(Tomas, 9)
	Tomas: (surprised) Selbstgefällig. Ja. Zwanzig Jahre lang ist niemand auf dieses Wort gekommen.
* [Anton probieren]
	~ Love(Tomas, 7)
	Player: (happy) Er hat Charme. Ich würde bei ihm kaufen.
	Tomas: (happy) Das tun alle. Ich war auf der Hochzeit.
- ~ Learn(Tomas, tomas_water)
Tomas: Ich war die beste Nase meiner Stadt. Ich schmeckte den Hang, das Jahr, den Streit in der Familie.
Tomas: (neutral) Dann sagte jemand: die Flasche oder ich. Ich dachte so lange nach, dass beide gingen.
* [Wie lange ist das her?]
	~ Love(Tomas, 8)
	Tomas: Drei Jahre und zwei Monate. Ich zähle die Tage nicht. Die Tage zählen.
	~ Learn(Tomas, tomas_plain_answers)
* [Was ist in der Tasche unter deinem Stuhl?]
	~ Love(Tomas, 10)
	~ Dare()
	Narrator: Es ist ein Schweigen mit Korken.
	Tomas: (sad) Die letzte. Ungeöffnet. Andere tragen ein Foto bei sich.
	~ Secret(Tomas, tomas_last_bottle)
* [Und ich? Wonach schmecke ich?]
	~ Love(Tomas, 12)
	Tomas: (thinking) Regen auf einer warmen Straße. Etwas Pfeffer. Eine Tür, die jemand mit Absicht offen ließ.
	Narrator: Der Schnurrbart scheint damit zufrieden zu sein. Er bewegt sich früher als Tomas.
- Tomas: (thinking) In diesem Zug beschreiben sich alle als Flut oder als Wüste. Du hast weder das eine noch das andere gesagt.
Player: (happy) Ich bin eher eine Pfütze.
Tomas: (happy) Kinder lieben Pfützen. Der ganze Himmel passt hinein. Sei nicht so bescheiden.
* [Ist das ein Spruch?]
	~ Love(Tomas, 5)
	Tomas: (embarrassed) Es war ein Spruch über einen Riesling. Er hat auf jemanden gewartet.
* [Sag etwas über die Suppe]
	~ Love(Tomas, 6)
	Tomas: (neutral) Nein. Ich habe einen Ruf, und der Ruf hat Familie.
- Tomas: (embarrassed) Sonst rede ich weniger. Es liegt am Wasser.
-> standings

= with_zola
~ Meet(Zola, dining_car)
~ Sit()
Zola: Setz dich so, dass ich die Tür sehe. Nein, setz dich so, dass du mich siehst. Gut. Das ist besser als die Tür.
Zola: (thinking) Schon mal das Tischtuch von einem vollen Tisch gezogen?
* [Einmal. Wir reden nicht darüber.]
	~ Love(Zola, 7)
	Zola: (happy) Dann kennst du den Fehler schon. Hervorragend. Mehr ist Können meistens nicht.
* [Nein, und Suppe hab ich schon am Ärmel]
	~ Love(Zola, 6)
	Zola: (happy) Dann hast du nichts zu verlieren. Mit solchen Leuten arbeite ich am liebsten.
- Zola: Auf drei. Schnell, nach unten, und fest dran glauben. Eins.
~ AudioClipPlayExternal(sound_heartbeat)
Zola: Zwei.
* (on_two) [Bei zwei ziehen]
	~ Learn(Player, player_mischief)
	~ Love(Zola, 10)
	~ AudioClipPlayExternal(sound_whoosh)
	Narrator: Das Tuch fliegt. Zwei Teller, zwei Löffel und eine Kerze stehen genau da, wo sie standen, wenn auch erschüttert.
	Zola: (surprised) Das war zwei!
	Player: (happy) Ich hab schon bei zwei dran geglaubt.
* [Bei drei ziehen]
	~ Learn(Player, player_courage)
	~ Love(Zola, 9)
	~ AudioClipPlayExternal(sound_whoosh)
	Narrator: Das Tuch fliegt. Die Suppe blickt nicht einmal auf.
	Zola: (happy) Heirate mich. Sagt man so. Vermutlich.
* [Lieber ihre Hand halten]
	~ Dare()
	~ Love(Zola, 12)
	Narrator: Niemand zieht an irgendetwas. Die Suppe wird kalt. Beschwerden gehen keine ein.
	Zola: (embarrassed) Das ist... nicht der Stunt.
- ~ Learn(Zola, zola_falling)
Narrator: Am Nebentisch applaudiert Jun mit einer Hand. In der anderen hält er Brot.
~ Learn(Zola, zola_nerve)
Zola: (happy) Alle denken, es geht darum, keine Angst zu haben. Es geht darum, sie nach Drehplan zu haben.
* [Hast du jetzt gerade Angst?]
	~ Love(Zola, 7)
	Zola: (thinking) Hier sind ein Pferd, eine Kerze und du. Zwei davon hab ich geprobt.
* [Bring mir das Fallen bei]
	~ Love(Zola, 8)
	Zola: (happy) Kinn an die Brust, ausatmen, und such dir die Stelle vorher aus. Das hilft bei fast allem.
- Narrator: Sie hebt eine Gabel hoch, sucht darunter nach ihrem Strickzeug und findet es. Es ist ein sehr kleiner Helm.
Player: (surprised) Ist der für Gerald?
~ Learn(Zola, zola_knitting)
Zola: (embarrassed) Er war verdammt nah an diesem Löscheimer.
Zola: (neutral) Mein Ultimatum kam am Filmset. „Hör auf, irgendwo runterzufallen, oder ich höre auf, dich aufzufangen.“
Player: (thinking) Und?
Zola: (sad) Ich bin irgendwo runtergefallen. Das ist mein Beruf. Er war gerade ein Brötchen holen.
Zola: (thinking) Wovor ich wirklich Angst hab? Treppen, die sich bewegen. Sag es weiter, und ich streite es ab. Aus großer Höhe.
~ Secret(Zola, zola_escalators)
-> standings

= standings
~ DramaMeterShowExternal(supper_with, false)
~ DbSaveExternal("story.supper", "true")
~ DbSaveExternal("story.last-seat", "{supper_with}")
~ ModifierAddExternal(EntityOf(supper_with), butterflies)
{ supper_with != Robin:
	~ ModifierAddExternal(entity_robin, cold_soup)
}
Narrator: Im Sinne der Transparenz führe ich eine kleine Tabelle, wessen Herz wie schnell schlägt. # dialogue-ui=MeridianVoice
Zola: (angry) Eine kleine WAS?
~ LoveLeaderboardOpenWithBackgroundExternal((Robin, Mira, Tomas, Jun, Oksana, Rafael, Zola), dining_car, "standings")
Narrator: Dass sie vertraulich ist, habe ich nie gesagt. # dialogue-ui=MeridianVoice
~ temp first = BlobGetStringFromListByIndexExternal("standings", "Ink_ShortName_ranking", 0)
{ first == "NULL_DATA" or first == "Soup":
	Narrator: Plötzlich interessieren sich alle sehr für die Decke.
- else:
	Narrator: {first} interessiert sich plötzlich sehr für die Decke.
}
Jun: (surprised) Da steht was hinter dem Komma. Warum steht da was hinter dem Komma?
Narrator: Weil es nur sieben Stühle gibt. # dialogue-ui=MeridianVoice
Tomas: (thinking) Ein Herz kann man nicht zusammenzählen. Wie viel hat meins?
Zola: (angry) Ich sage nicht, dass es mich juckt, wo ich stehe. Ich sage, ich will, dass neu ausgezählt wird.
* [Aus der Liste ein Boot falten]
	~ Love(Zola, 4)
	~ Love(Tomas, 3)
	Narrator: Es schwimmt den Rest des Abends in der Suppe. Ab und zu lenkt es jemand an jemandem vorbei.
* [Fragen, wo der Schaffner auf der Liste steht]
	~ Dare()
	~ Love(Robin, 3)
	~ Love(Jun, 3)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2
	Narrator: Es liegt offenbar eine Störung in der Leitung vor. # dialogue-ui=MeridianVoice
* [Die Liste behalten]
	~ Love(supper_with, 4)
	Narrator: Sie stecken die Liste ein. {supper_with} sieht es und vergisst, an die Decke zu schauen.
- -> goodnight

= goodnight
~ Place(corridor, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: Halb eins. Der Gang ist anderthalb Menschen breit. {supper_with} und Sie sind zwei.
{ supper_with:
- Robin:
	Robin: (embarrassed) An dieser Stelle spiele ich sonst einen Jingle.
	* [Dann summ ihn]
		~ Love(Robin, 7)
		Narrator: Robin summt ihn. Er hat vier Töne, und das Wort „Stau“ kommt darin vor.
		-> night
	* [Gute Nacht. Du bist durchgekommen.]
		~ Love(Robin, 8)
		Robin: (surprised) Ich komm sonst nie durch. Was gewinne ich?
		Player: (flirty) Die nächste Runde.
		-> night
- Mira:
	Mira: Das ist meine Tür. Sie klemmt. Ich hab sie zweimal repariert, und ich glaube, sie macht das mit Absicht.
	* [Vielleicht will sie, dass du noch draußen bleibst]
		~ Love(Mira, 8)
		Mira: (embarrassed) Dann soll sie es sagen. Wie eine erwachsene Tür.
		-> night
	* [Sich mit ihr dagegenlehnen]
		~ Love(Mira, 8)
		Narrator: Sie lehnen beide. Die Tür geht auf. Sie lehnen beide noch einen Moment weiter, an nichts Bestimmtem.
		-> night
- Tomas:
	Tomas: (thinking) An dieser Stelle sagt man etwas über den Abgang. Ob er lang war.
	* [Und, war er lang?]
		~ Love(Tomas, 8)
		Tomas: (flirty) Er hat noch nicht aufgehört.
		-> night
	* [Ihm ein Glas Wasser geben]
		~ Love(Tomas, 9)
		Tomas: (surprised) Aus dem Hahn in der Vierzehn. Eisen, Nacht, ein wenig Zahnpasta. Das Glas behalte ich.
		-> night
- else:
	Zola: (thinking) Also. Türen. Deine, meine, dazwischen vier Zentimeter Wand. Hab ich gemessen. Zur Sicherheit.
	* [Klopf, wenn du aus dem Bett fällst]
		~ Love(Zola, 8)
		Zola: (happy) Ich schlafe auf dem Boden. Das spart Zeit.
		-> night
	* [Klopf, wenn du nicht schlafen kannst]
		~ Love(Zola, 9)
		Narrator: Sie geht hinein. Es folgt eine Pause von genau einer Sekunde. Es folgt ein Klopfen.
		-> night
}

= night
~ Place(corridor, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: Halb zwei. Abteil vierzehn. Die Schienen sagen immer wieder dasselbe, und Sie verstehen es beinahe.
Narrator: Über Ihrem Bett hängt ein kleines Radio. Es hat noch nie funktioniert. Es räuspert sich.
Robin: Guten Morgen, Aurelia. Hier ist... eine Besenkammer, glaube ich. Mit einem Mikrofon drin. # speaker=outside # uuid=night-radio
Robin: Der Schaffner sucht eine Kuh auf dem Gleis, und er hat den Schalter angelassen. # speaker=outside
Robin: Das ist also eine Sendung für alle, die nicht schlafen können. Das seid ihr alle. Die Wände sind dünn. # speaker=outside
Narrator: Unter Ihrer Tür schiebt sich ein Zettel durch. „Musikwünsche?“
-> request

= request
Narrator: Außerdem gibt es am Ende des Gangs eine Tür, die offiziell eine Wand ist.
* [Ein Lied für jemanden, der geht]
	~ song_for = "leaving"
	~ Love(Robin, 6)
	Robin: Jemand in Wagen vier hat eine wunderschöne Handschrift und ein furchtbares Timing. # speaker=outside
	Robin: Das hier ist das lange Lied. # speaker=outside
* [Ein Lied für die Radiostimme]
	~ song_for = "robin"
	~ Love(Robin, 10)
	~ ModifierRemoveExternal(entity_robin, cold_soup)
	Robin: Da steht... es ist für mich. Das hat noch nie jemand... # speaker=outside
	Narrator: Vier Sekunden Sendeloch. Sie zählen mit.
	Robin: Gut. Ja. Musik. # speaker=outside
	{ supper_with != Robin:
		~ Love(supper_with, -5)
		Narrator: Ganz in der Nähe macht jemand das Radio aus.
	}
* { supper_with != Robin } [Ein Lied für {supper_name}]
	~ song_for = "supper"
	~ Love(supper_with, 8)
	~ Love(Robin, -2)
	Robin: Für {supper_name}. Unterschrift: „Du weißt schon, wer.“ Tja. {supper_name} hat es gut. # speaker=outside
	Narrator: Ganz in der Nähe dreht jemand das Radio lauter.
* [„Schlaf gut“ zurückschreiben]
	~ song_for = "nobody"
	~ Love(Robin, 4)
	Robin: „Schlaf gut.“ Das lese ich jetzt jede Nacht vor, bis mich jemand daran hindert. # speaker=outside
* [Die Wand aufschließen #requires=trn:game:1:data:item:key]
	~ song_for = "robin"
	~ Dare()
	~ Love(Robin, 14)
	~ DeviceVibrateExternal()
	Narrator: Der Schlüssel dreht sich. Hinter der Wand: Besen, ein Mikrofon und Robin, mit Lampenschirm gegen den Zug.
	Robin: (surprised) Du darfst hier nicht rein! Komm rein, schnell, du lässt die Stille raus.
	Narrator: Zwei Menschen passen da hinein, wenn es beide nicht stört. Sie wünschen ein Lied für Robin. Es stört beide nicht.
	Narrator: Eine Stunde später liegen Sie in Ihrem Bett. Den Lampenschirm haben Sie noch auf.
- -> lights_out

= lights_out
~ TriggerNextFunctionInstantExternal()
~ AudioClipPlayExternal(sound_train_horn)
Narrator: Irgendwo da vorn überlegt es sich eine Kuh anders. Der Zug fährt weiter.
Narrator: Sieben Menschen liegen wach und hören dasselbe Radio, und alle sind sicher, dass sie gemeint sind.
~ temp notes = BlobCreateExternal()
~ BlobSetExternal(notes, "Soup", 2)
~ BlobSetExternal(notes, "delay", 11.5)
~ BlobSetExternal(notes, "snores", false)
~ BlobSetExternal(notes, "asked.zola", true)
~ BlobSetExternal(notes, "asked.oksana", true)
~ BlobSetExternal(notes, "asked.horse", true)
~ DbSaveBlobExternal("story.notebook", notes)
~ DbSaveExternal("story.delay", "11.5")
~ ScheduleLocalNotificationExternal(720, "Der Schaffner", "Guten Morgen. Sie reden im Schlaf. Zum Frühstück gibt es Suppe.")
Narrator: Gute Nacht. Hier sprach Ihr Schaffner. Ich war nie weg. # dialogue-ui=MeridianVoice
~ MusicFadeOutExternal(1.0)
~ AudioClipPlayExternal(sound_pop)
Narrator: Das Radio über Ihrem Bett klickt noch einmal. Jemand hat den falschen Knopf gedrückt.
Narrator: Regen. Sehr viel Regen. Eine Tür, die nicht schließt. Dann eine Stimme, außer Atem und ohne Münzen. Es ist Ihre.
~ AudioClipPlayExternal(sound_heartbeat)
Robin: (surprised) Entschuldigung. Falsches Band. # speaker=outside
~ BackgroundFadeExternal(1.0, 0.0, 1.5, "black")
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=1.5
-> under_glass

// One more face at the tables, and in the strip above them.
=== function Seat(who)
~ Know(who)
~ RosterAddExternal(who, "")

// Sitting down across from somebody: a little closer, and the meter where one can see it.
=== function Sit()
~ CameraZoomExternal(0.25, 0.8, "InOutQuad")
~ DramaMeterShowExternal(supper_with, true)
~ DramaMeterEmojiSetExternal(emoji_sparkles, "{supper_name}")
