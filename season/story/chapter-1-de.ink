// Chapter 1 in German: the same story, line for line, as chapter-1.ink.

=== aboard ===
~ Place(corridor, (Player, Oksana))
~ SeasonSetExternal(season_1)
~ EpisodeSetExternal(episode_1)
~ OpenChapter(chapter_1)
~ MusicClipPlayExternal(music_warm, 0.3)
~ AudioClipPlayExternal(sound_doors)
Narrator: Einundzwanzig Uhr vierzig. Gleis zwei. Hinter Ihnen schließen sich seufzend die Türen der Aurelia.
Narrator: Eine Tasche, eine Fahrkarte und das Gesicht von jemandem, der das letzte Stück gerannt ist.
~ AudioClipPlayExternal(sound_train_horn)
Narrator: Achtung, bitte. Hier spricht Ihr Schaffner. Wir fahren pünktlich ab. # dialogue-ui=MeridianVoice
Narrator: An Bord sind acht Fahrgäste. Ich rechne nicht damit, dass eins von beidem so bleibt. # dialogue-ui=MeridianVoice
~ temp journeys = DbLoadIntExternal("story.journeys", 0)
{ journeys > 0:
	Narrator: Sie waren schon einmal hier. Sie werden es abstreiten. Das tun alle, und dann verlangen sie dasselbe Kissen.
}
~ temp ticket = GetScreenOrientationExternal()
{ ticket == "Landscape":
	Narrator: Sie halten Ihre Fahrkarte quer. Ich erwähne es nur.
- else:
	Narrator: Sie halten Ihre Fahrkarte hochkant. Ein vielversprechender Anfang.
}
Narrator: In der Passagierliste steht: Person, eine, mittel. Das möchte ich gern genauer haben.
~ temp described = DbExistsExternal("story.aboard")
{ described:
	Narrator: Vom letzten Mal habe ich noch eine Beschreibung. Stimmt sie?
	+ [Sie stimmt] -> names
	+ [Ich sehe lieber noch mal nach] -> mirror
- else:
	-> mirror
}

= mirror
Narrator: Neben der Tür hängt ein Spiegel. Lassen Sie sich Zeit. Ich sehe solange an die Decke.
~ Mirror("PlayerCreation", "Default")
Narrator: Da sind Sie ja. Doch. Das steht Ihnen.
-> names

= names
~ DbSaveExternal("story.aboard", "true")
Narrator: {Named("Fahrgast vierzehn")}. Wenn man im Gang über Sie flüstert, und das wird man: Wie fängt der Satz an?
+ [„Sie kommt zu spät.“]
	~ Pronouns("She", "Her")
+ [„Er kommt zu spät.“]
	~ Pronouns("He", "Him")
+ [„Da kommt jemand zu spät.“]
	~ Pronouns("They", "Them")
- Narrator: {S("Er kommt", "Sie kommt", "Da kommt jemand")} nicht zu spät. {S("Er hat", "Sie hat", "Da hat jemand")} einen Auftritt. Das ist im Fahrplan vorgesehen.
Narrator: Sie haben Abteil vierzehn. Früher war es die Dreizehn. Es gab Beschwerden. Wir haben die Nummer geändert.
-> neighbours

= neighbours
~ Know(Zola)
~ Know(Oksana)
Zola: (thinking) Du bist in der Vierzehn? Ich bin nebenan. Ich hab die Fenster geprüft. Gehen nach außen auf. Anständig.
* [Meins auch?]
	~ Love(Zola, 4)
	Zola: (happy) Deins zuerst. Wenn du in Panik gerätst, wohne ich daneben.
* [Willst du durch eins davon gehen?]
	~ Love(Zola, 5)
	Zola: (happy) Das plane ich nie. Ich will mich nur gut mit ihnen stellen.
- Zola: Wie bist du eigentlich auf den Bahnsteig gekommen? Da gibt es doch nur dieses... Ding.
Player: (thinking) Die Rolltreppe?
Zola: (neutral) Ich hab die Fassade genommen.
Oksana: (happy) Hallo! Du bist also die Verspätung! Ich hatte dich als Schauer angesagt, gegen halb zehn.
Player: (thinking) Kennen wir uns?
Oksana: (happy) Mich kennen alle. Ich stehe in der Ecke deiner Küche, neben einer Landkarte.
* [Du hast gesagt, Sonntag bleibt es trocken]
	~ Love(Oksana, 4)
	Oksana: (embarrassed) Im Osten! Ich habe nach Osten gezeigt!
* [In meiner Küche bist du kleiner]
	~ Love(Oksana, 5)
	Oksana: (flirty) Und du bist viel netter als eine Kamera von hinten.
- Oksana: (happy) Und du machst was mit Zähnen! Nicht verraten. So etwas sehe ich immer sofort.
* [Ich backe Brot, wenn die Stadt schläft]
	~ playerJob = "PLAYER_JOB_BAKER"
	Zola: (happy) Auf um zwei, im Bett am Mittag? Passt. Schlafen kann hier sowieso keiner.
* [Ich stimme Klaviere]
	~ playerJob = "PLAYER_JOB_TUNER"
	Narrator: Dann entschuldige ich mich für das im Speisewagen. Und für den Mann daran. Er gibt sich Mühe. Der bin ich.
* [Ich zeichne Landkarten]
	~ playerJob = "PLAYER_JOB_MAPS"
	Narrator: Ausgezeichnet. Sollten wir uns verfahren, gebe ich Ihnen schriftlich die Schuld.
- Oksana: (surprised) Knapp daneben!
Narrator: Das habe ich notiert. Ich notiere alles. Eine Zeile ist noch leer.
Narrator: Jemand hat einmal zu Ihnen gesagt: das oder ich. Oder Sie zu jemandem. Was von beidem?
* [Ich habe es gehört]
	~ playerUltimatumValue = "got"
	Narrator: Und dann sind Sie in einen Zug gestiegen. Auch eine Antwort, wenn auch keine höfliche.
* [Ich habe es gesagt]
	~ playerUltimatumValue = "gave"
	Narrator: Und dann haben Sie auf die Antwort gewartet. Und dann sind Sie in einen Zug gestiegen.
- Narrator: Ein Ultimatum haben hier alle hinter sich. Absender sitzen bei Empfängern. Sonst ginge es nach Körpergröße.
Zola: (neutral) Ich war für Körpergröße.
Narrator: Ihr Tisch steht im Speisewagen. Der Weg zum Speisewagen ist durch ein Pferd versperrt.
-> horse

= horse
~ ClearStage()
~ Gerald()
~ DeviceVibrateExternal()
Narrator: Der Zug legt sich in eine Kurve. Das Pferd legt sich auf Sie.
Mira: Er ist aus Holz. Du kannst aufhören, dich bei ihm zu entschuldigen.
* [Ich meinte dich]
	~ Love(Mira, 6)
	~ Learn(Player, player_mischief)
	Mira: (surprised) Oh. Fass hinten an und sag das noch mal.
* [Er ist wunderschön]
	~ Love(Mira, 6)
	~ Learn(Player, player_kindness)
	Mira: (happy) Er hat den Holzwurm und Allüren. Aber danke. Von uns beiden.
* [Hat er eine Fahrkarte?]
	~ Love(Mira, 4)
	Mira: Er hat eine Platzreservierung. Ich hab einen Klappstuhl.
- Mira: Gerald, das ist der Mensch, der uns im Weg steht. Mensch, Gerald.
~ DeviceVibrateExternal()
Mira: (surprised) Tür. Die Tür! Nicht in die Zwölf, das ist die Hochzeitssuite.
* [Schieben]
	Narrator: Sie schieben. Zum ersten Mal seit neunzig Jahren bewegt sich Gerald geradeaus.
	Mira: (happy) Sieh ihn dir an. Er findet es furchtbar.
* [Ziehen]
	Narrator: Sie ziehen. Gerald kommt plötzlich und im Ganzen, wie schlechte Nachrichten. Sie halten jetzt ein Pferd im Arm.
	Mira: (happy) Macht nichts. Er liegt früher oder später allen in den Armen.
* [Zur Seite gehen]
	~ Love(Mira, 2)
	Narrator: Sie treten beide zur Seite. Gerald gleitet den Gang hinunter und räumt einen Schirmständer ab.
	Mira: (thinking) Einen besseren Abgang macht heute niemand mehr.
- Mira: Mira. Ich repariere Karussells. Alle fragen immer, ob mir davon schwindlig wird.
~ Meet(Mira, corridor)
Mira: Na? Frag schon.
* [Wird dir davon schwindlig?]
	Mira: (thinking) Nur beim Absteigen.
	~ Learn(Mira, mira_horses)
	Narrator: Sie sagt es zu dem Pferd. Sie merken es sich für später.
* [Wo bringst du ihn hin?]
	Mira: (thinking) Um die nächste Kurve. Dann sehen wir weiter.
	~ Learn(Mira, mira_mending)
	Mira: Und nein, mir wird davon nicht schwindlig. Nur beim Absteigen.
	Narrator: Sie hat das Schild so an den Sattel gebunden, dass die Adresse innen liegt.
- Mira: Geh schon. Du kommst zu spät zu deiner Stimme.
Player: (thinking) Zu meiner was?
Mira: Du wirst schon sehen. Na ja. Eben nicht.
~ ActorDestroyExternal("gerald")
~ CharacterHideExternal(Mira, false)
Narrator: Mira und Gerald gehen seitwärts ab. Ein Löscheimer fällt um. Man hört sie streiten, wer schuld war.
-> back_to_back

= back_to_back
~ LoadingScreenToggleExternal(true)
~ Place(dining_car, Player)
~ offstage = Robin
~ MusicClipPlayExternal(music_tender, 0.3)
~ CameraZoomExternal(0.15, 0.0, "OutQuad")
~ LoadingScreenToggleExternal(false)
Narrator: Der Speisewagen. Leinen, Lampen, ein Geruch. Der Geruch ist Suppe.
~ TutorialAddLocalizedExternal("STORY_SEAT_TITLE", "STORY_SEAT_MESSAGE", "LogoImage")
~ TutorialShowExternal()
Narrator: Sie sitzen mit dem Rücken zur Fahrt. Der Platz hinter Ihnen auch, nur andersherum.
Narrator: Hausregel: Das erste Gespräch hat keine Gesichter. Umdrehen dürfen Sie sich, wenn ich läute.
Robin: Guten Abend. Es heißt, ich darf nicht gucken. # character-incognito=true
Robin: Ganz gut so. Mit Leuten, die ich nicht sehe, kann ich es am besten. # character-incognito=true
Robin: (thinking) Red bloß weiter. Nach elf Sekunden Stille springt im Sender ein Band an. Mit Akkordeon. Ich hör es überall. # character-incognito=true
* [Was machst du beruflich, spuken?]
	~ Love(Robin, 5)
	Robin: (happy) Radio. Nachts. Wird schlechter bezahlt, und durch Wände kommt man auch nicht. # character-incognito=true
	~ Learn(Robin, robin_small_hours)
* [Gut so. Ich hab Suppe am Ärmel.]
	~ Love(Robin, 5)
	Robin: (happy) Es gab noch gar keine. # character-incognito=true
	Player: (embarrassed) Ich weiß.
* [Nichts sagen]
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2.5
	Robin: (embarrassed) Hallo? Das waren acht Sekunden. # character-incognito=true
	Robin: Neun. Bitte. Du kennst dieses Akkordeon nicht. # character-incognito=true
	Player: (happy) Ich wollte das Akkordeon hören.
	~ Love(Robin, 7)
- Robin: (thinking) Hier liegt eine Karte. „Beschreiben Sie sich ohne Ihr Gesicht.“ Wessen Idee war das? # character-incognito=true
Narrator: Meine. Ich fand sie recht gut. # dialogue-ui=MeridianVoice
Narrator: ... Das sollte in meinem Kopf bleiben. Wo geht dieses Ding denn aus? # dialogue-ui=MeridianVoice
* [Ich sage eine Stunde lang Tschüs und bleibe]
	~ Learn(Player, player_honesty)
	Robin: (happy) Auf Partys oder überhaupt? # character-incognito=true
	Player: (thinking) Ich sitze in einem Zug, oder?
* [Ich trage immer das Sofa]
	~ Learn(Player, player_kindness)
	Robin: Treppauf oder treppab? # character-incognito=true
	Player: Treppauf. Treppab kommen die Leute klar.
	Robin: (thinking) Dafür brauch ich jetzt einen Moment. # character-incognito=true
* [Ich lese nie die Anleitung]
	~ Learn(Player, player_mischief)
	Robin: Und wie läuft das so? # character-incognito=true
	Player: (happy) Es sollte ein Regal werden. Jetzt ist es ein Boot.
- ~ Love(Robin, 5)
~ AudioClipPlayExternal(sound_heartbeat)
Robin: (thinking) Sag noch etwas. Irgendwas. Sag „Donnerstag“. # character-incognito=true
Player: Donnerstag.
Robin: (surprised) Nein. Das kann nicht sein. # character-incognito=true
Robin: (thinking) Du klingst wie jemand, der mich mal angerufen hat. Halb vier, Regen. Anruf neun. # character-incognito=true
Robin: Du wolltest ein Lied für jemanden, der gleich geht. Ich hab nie erfahren, wer da ging. # character-incognito=true
Player: (sad) Eine Telefonzelle, deren Tür nicht schloss. Ich hatte eine einzige Münze. # thought=true # dialogue-ui=Thought
* [Das war ich. Ich wollte gehen.]
	~ caller = "told"
	~ Dare()
	~ Love(Robin, 12)
	Narrator: Hinter Ihnen legt jemand sehr vorsichtig einen Löffel hin.
	Robin: (sad) Ich hab das lange Lied gespielt. Damit du Zeit hast, es dir anders zu überlegen. # character-incognito=true
	Player: (thinking) Deswegen hab ich meinen Zug verpasst.
	Robin: (surprised) Gut. Glaub ich? # character-incognito=true
* [Was hast du gespielt?]
	~ Love(Robin, 7)
	Robin: Das lange Lied. Damit noch Zeit ist, es sich anders zu überlegen. # character-incognito=true
	Player: (sad) Es hat gewirkt. Ungefähr ein Jahr. # thought=true # dialogue-ui=Thought
* [Ich hab eine sehr gewöhnliche Stimme]
	~ caller = "hidden"
	~ Love(Robin, 2)
	Robin: (thinking) Nein. Wirklich nicht. Für den Anruf hab ich das längste Lied gespielt, das es gibt. # character-incognito=true
- ~ AudioClipPlayExternal(sound_clink)
Narrator: Das war die Glocke. Sie dürfen sich umdrehen. Langsam, es gibt Suppe. # dialogue-ui=MeridianVoice
-> faces

= faces
~ offstage = ()
~ Meet(Robin, dining_car)
~ TutorialAddExternal("STORY_METER_TITLE", "STORY_METER_MESSAGE", image_tutorial_love)
~ TutorialShowExternal()
~ DramaMeterShowExternal(Robin, true)
~ DramaMeterEmojiSetExternal(emoji_blush, "Robin")
Robin: (embarrassed) Hi. Das ist der Teil, den ich nicht kann.
* [Du siehst aus, wie du klingst]
	~ Love(Robin, 8)
	Robin: (embarrassed) Müde?
	Player: (flirty) Warm.
* [Dreh dich wieder um, wenn es hilft]
	~ Love(Robin, 10)
	Narrator: Robin tut es. Robin tut es tatsächlich.
	Robin: (happy) Viel besser. Du hast freundliche Augen. Einer Wand kann ich das sagen.
* [Ich dachte, du bist größer]
	~ Love(Robin, 4)
	Robin: (happy) Im Radio bin ich zwei Meter.
- ~ DramaMeterShowExternal(Robin, false)
Robin: Robin. Ohne er, ohne sie, und sonntags „du schon wieder“.
Narrator: Die Suppe wird serviert. Heute Abend: Consommé des frühen Abends.
Robin: (thinking) Sie ist braun.
{ playerJob:
- "PLAYER_JOB_BAKER":
	Player: (thinking) Das Brot ist von gestern. Und es verschweigt etwas.
- "PLAYER_JOB_TUNER":
	Player: (thinking) Die Löffel sind in B. Sonst stimmt hier nichts.
- else:
	Player: (thinking) In meiner ist eine Insel. Ich beanspruche sie.
}
Robin: (happy) Ich mag dich. Oh. Das hab ich laut gesagt. Sonst hab ich dafür einen Knopf.
-> cards

= cards
{ cards == 1:
	Narrator: Beim Salz stehen Karten: „Fragen für zwei Personen“. Jemand hat „zwei“ gestrichen und wieder hingeschrieben.
- else:
	Robin: (thinking) Noch eine? Wir müssen schließlich eine Suppe vermeiden.
}
* [Was packst du zuerst ein?]
	Robin: (embarrassed) Batterien. Dann krieg ich Panik und pack noch mehr Batterien ein.
	Player: Und Kleidung?
	Robin: (surprised) ... Dafür ist der Mantel da. Oh nein.
	~ Love(Robin, 4)
	Narrator: Robin sieht unter dem Tisch nach der Tasche. Sie summt leise.
* [Wen rufst du nachts um drei an?]
	Robin: (sad) Niemanden. Um drei werde ich angerufen.
	Player: (thinking) Das ist eine einsame Art, beliebt zu sein.
	~ Love(Robin, 5)
	~ Learn(Robin, robin_listening)
	Robin: (thinking) Das klau ich. Ich sag dann: „ein Mensch, den ich kenne“.
* [Wofür kommst du zu spät?]
	Robin: (thinking) Fürs Frühstück. Seit ich neunzehn bin.
	Player: (happy) So ein Leben hab ich auch.
	~ Love(Robin, 5)
	Robin: (happy) Wir könnten zusammen zu spät kommen. Dann sieht es nach Absicht aus.
* [Was hast du nie gesagt?]
	Robin: (embarrassed) „Das nächste Lied ist für mich.“
	Narrator: Auf der Karte steht, dass auch die andere Person antworten muss.
	Player: (sad) „Warte.“ # thought=true # dialogue-ui=Thought
	~ Love(Robin, 6)
	Robin: (neutral) Musst du nicht. Ich hab es trotzdem gehört.
- { cards < 2:
	-> cards
}
-> eight_chairs

= eight_chairs
~ MusicClipPlayExternal(music_tense, 0.3)
~ AudioClipPlayExternal(sound_clink)
Narrator: Achtung, bitte. Morgen Nacht überqueren wir das Gebirge. Im Morgengrauen halten wir in Sorrel. # dialogue-ui=MeridianVoice
Narrator: Die Aurelia hat dort elf Minuten Aufenthalt. Das Frühstück ist für acht gedeckt. # dialogue-ui=MeridianVoice
Robin: (happy) Passt doch. Wir sind acht.
Narrator: Einer dieser acht Plätze ist reserviert. Für ein Pferd. # dialogue-ui=MeridianVoice
Narrator: Wer beim Frühstück keinen Platz hat, steigt in Sorrel aus. Guten Appetit. # dialogue-ui=MeridianVoice
~ EmojiBombPlayWithTimerExternal(emoji_shock, 2.0)
Narrator: Zwölf Wagen. Man hört jeden einzelnen Löffel innehalten.
Robin: (surprised) Er hat Gerald einen Stuhl reserviert?
* [Ich setze mich auf den Boden]
	~ Love(Robin, 4)
	Robin: (happy) Du würdest mit mir auf dem Boden sitzen? Etwas Netteres hat in diesem Zug noch niemand gesagt.
* [Dann muss jemand mit dem Pferd reden]
	~ Love(Robin, 4)
	Robin: (thinking) Ich hatte schon schlimmere Interviews.
* [Dann sollten wir Leute sein, die man behält]
	~ Dare()
	~ Love(Robin, 5)
	Robin: (thinking) So etwas sagst du, und dann isst du Suppe. Wie machst du das?
- Narrator: Draußen geben die letzten Lichter der Stadt auf.
Narrator: Seltsam. Von diesen acht hat jemand eine Rückfahrkarte ab Sorrel. Älter als die Hinfahrkarte. Ich habe sie gelocht. # dialogue-ui=MeridianVoice
Narrator: ... Ah. Es war der andere Schalter. # dialogue-ui=MeridianVoice
Robin: (thinking) Hier wollte also jemand nie bleiben. Gib mir mal das Salz. Ich will mir alle ansehen.
~ MusicFadeOutExternal(1.0)
~ UnloadAllAssets(false)
-> second_sitting
