// Chapter 4 in German: the same story, line for line, as chapter-4.ink.

=== sorrel_halt ===
~ Place(corridor, (Player, Oksana, Rafael))
~ OpenChapter(chapter_4)
~ courage = TraitGetExternal(entity_player, nerve)
~ MusicClipPlayExternal(music_tense, 0.3)
~ temp dark = BlobCreateExternal()
~ BlobSetExternal(dark, "include.0", "body-b")
~ BlobSetExternal(dark, "include.1", "wardrobe")
~ CharacterOutfitSetByTagsExternal(Jun, dark)
Narrator: Fünf Uhr einunddreißig. Acht Menschen stehen in Socken auf dem Gang und wecken einander nicht.
{ corridor_clock:
- "stopped":
	Jun: Die Uhr im Gang sagt drei. Seit gestern. Wir nehmen meine.
- "ticking":
	Rafael: Ich habe jede Sekunde dieser Nacht gehört. Es waren viele.
}
{ under_glass.miscounted.stayed:
	Narrator: {supper_name} steht direkt neben Ihnen. Der Gang ist schmal. Einen anderen Grund gibt es nicht.
}
Jun: Türen um fünf Uhr fünfzig. Pfiff um sechs Uhr eins. Und guckt nicht so, ich hab mich im Dunkeln angezogen.
Tomas: (thinking) Ich würde von einer kühnen Komposition sprechen.
Jun: Aufgaben. Oksana, Wetter. Tomas, Suppe. Rafael, harmlos aussehen. Robin, Mikrofon. Zola, Treppe.
Zola: (neutral) Hier steht, dass es keine Treppe gibt.
Jun: Stimmt. Dann eben Rolltreppe.
~ temp knows = FlagGetExternal(entity_zola, zola_escalators)
{ knows:
	Narrator: Sie sehen Zola an. Zola sieht einen Punkt an, der etwa drei Meter hinter der Wand liegt.
- else:
	Narrator: Zola, die dieses Jahr von zwei Brücken gesprungen ist, prüft ihre Schnürsenkel. Sie trägt Socken.
}
Mira: Jemand muss vorn anfassen. Vorn wird entschieden. # choices-ui=grid # grid-tab=pictures
+ [Zola: Seile, Tempo, keine Bremse #grid-ui=trn:game:1:asset:icons:item-gloves]
	~ driver = Zola
	Zola: (surprised) Ich. Da runter. Ja. Klar. Das ist ja nur eine Treppe mit Ambitionen.
+ [Jun: ein Lastenrad und eine Stoppuhr #grid-ui=trn:game:1:asset:icons:item-ticket]
	~ driver = Jun
	Jun: (happy) Ich hab schon mal ein Klavier ausgeliefert. Auf ein Boot. Bei Regen.
- { glass_with != Robin:
	Robin: (thinking) Du hast nie nach dem Band gefragt. Ich wollte die Stimme finden. Was danach kommt, hatte ich nicht geplant.
}
Robin: (embarrassed) Und wenn der Schaffner ohne dich losfährt?
* [Dann rede mit mir, bis ich wieder da bin]
	~ Love(Robin, 10)
	Robin: (flirty) Etwas anderes hab ich auch nicht gelernt.
* [Macht er nicht. Er mag uns.]
	~ Love(Robin, 5)
	Narrator: Ich weiß nicht, wie dieser Eindruck entstehen konnte.
* { courage >= 7 } [Robin auf die Wange küssen]
	~ Love(Robin, 16)
	Narrator: Robin sagt elf Sekunden lang nichts. Irgendwo macht sich ein Akkordeon bereit.
- ~ TraitValueSetExternal(entity_player, nerve, 10.0)
Narrator: Sie haben keine Angst. Ich habe nachgesehen. Sie sind nur wach.
-> six_minutes

= six_minutes
~ Place(observation_car, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
{ under_glass.miscounted.went:
	-> folded
}
Narrator: Fünf Uhr vierundvierzig. Sechs Minuten. Unter dem Glasdach faltet jemand die gute Decke. Sie war schon gefaltet.
{ glass_with:
- Robin:
	Robin: (embarrassed) Ich hab Sorrel nachgeschlagen. Zweihundert Leute. Ein Sendemast. Er zeigt auf uns.
	Robin: (sad) Falls du doch dableibst, erreiche ich dich. Nicht gut. Aber ich erreiche dich.
	* [Ich hör dich lieber Suppe schlürfen]
		~ Love(Robin, 9)
		Robin: (surprised) Etwas Romantischeres hat noch niemand über meine Tischmanieren gesagt.
		-> arrival
	* [Halt mir den Platz warm]
		~ Love(Robin, 9)
		Robin: (happy) Ich lege Batterien drauf.
		-> arrival
- Jun:
	Jun: (thinking) Wenn es elf Minuten dauert, ist alles gut. Wenn es zwölf dauert... Ich bin noch nie im Leben zu spät gekommen.
	Player: Und dann?
	Jun: (embarrassed) Dann soll es wenigstens hierfür sein.
	* [Stell deine Uhr falsch]
		~ Love(Jun, 12)
		Narrator: Er sieht Sie an, als wäre das ein Verbrechen. Dann dreht er am Rädchen. Eine Minute. Nur eine.
		-> arrival
	* [Wir zählen zusammen]
		~ Love(Jun, 11)
		Jun: (happy) Im Dreivierteltakt?
		Player: (happy) In Teigtaschen.
		-> arrival
- Oksana:
	Oksana: (sad) Ich muss dir etwas sagen, und du musst es dir bis zum Ende anhören. Ich glaube, es wird wunderbar.
	Player: (surprised) Oh nein.
	Oksana: (embarrassed) Ich weiß! Es tut mir so leid! Ich kann nichts dafür!
	* [Jetzt sag etwas über uns]
		~ Love(Oksana, 12)
		Oksana: (flirty) Hoffnungslos. Völlig. Da müsste man die ganze Strecke sperren.
		-> arrival
	* [Leih mir deinen Schirm]
		~ Love(Oksana, 11)
		Narrator: Es wird ein vollkommen klarer Morgen. Sie bekommen den Schirm trotzdem. Eine Weile halten Sie ihn zu zweit.
		-> arrival
- else:
	Rafael: (thinking) Ich habe über das Beeilen nachgedacht.
	Player: (surprised) Du?
	Rafael: (neutral) Ich verstehe nicht, was man daran findet. Aber einmal würde ich es machen. Wenn du am anderen Ende stehst.
	* [Ich winke dir]
		~ Love(Rafael, 12)
		Rafael: (happy) Langsam, bitte. Ich will es sehen.
		-> arrival
	* [Bring Ihre Majestät mit]
		~ Love(Rafael, 11)
		Narrator: Er klopft auf seine Brusttasche. Seine Brusttasche klopft zurück.
		-> arrival
}

= folded
Narrator: Fünf Uhr vierundvierzig. Sechs Minuten. Unter dem Glasdach faltet {glass_name} noch immer die gute Decke.
{ glass_with:
- Robin:
	Robin: (sad) Schon gut. Bei mir legen ständig Leute auf.
- Jun:
	Jun: (sad) Du bist um dreiundzwanzig Uhr zweiundfünfzig gegangen. Ich hab nicht gezählt. Ich weiß es nur.
- Oksana:
	Oksana: (sad) Ich hatte vorhergesagt, dass du bleibst. Ich weiß. Ich WEISS.
- else:
	Rafael: (neutral) Ich bin noch ein bisschen geblieben. Die Decke sollte es nicht persönlich nehmen.
}
* [Die anderen beiden Ecken nehmen]
	~ Dare()
	~ Love(glass_with, 14)
	Narrator: Wer zu zweit eine Decke faltet, muss aufeinander zugehen. Das bleibt unerwähnt.
* [Ich würde es wieder tun]
	~ Love(supper_with, 6)
	Narrator: {glass_name} nickt und faltet weiter. Es wird eine sehr kleine Decke.
- -> arrival

= arrival
~ Place(platform, (Player, Oksana, Rafael))
~ CameraPanExternal(0.2, 0.5, 0.0, "Linear")
~ ActorCreateExternal("clock", "sign")
~ ActorSignalExternal("clock", "text", "05:50")
~ AudioClipPlayExternal(sound_doors)
Narrator: Haltepunkt Sorrel. Wir haben elf Minuten Aufenthalt. Bitte nehmen Sie Ihr Gepäck mit. Das gesamte. # dialogue-ui=MeridianVoice
~ CameraPanExternal(0.64, 0.5, 2.0, "InOutQuad")
Narrator: Morgengrauen, dünn und rosa. Ein Bahnsteig, eine Uhr und eine Treppe, die von allein ins Dunkle hinunterfährt.
~ Ticks("05:51")
~ Gerald()
{ driver:
- Zola: -> zola_stops
- else: -> jun_goes
}

= zola_stops
Narrator: Gerald steht oben an der Rolltreppe. Zola auch. Aus Holz ist nur Gerald. Man sieht den Unterschied kaum.
Zola: (sad) Die frisst Schnürsenkel. Die hört nie auf. Und da ist keiner, der „Schnitt“ ruft.
* [Dann ist es keine Treppe. Dann ist es ein Stunt.]
	~ Love(Zola, 18)
	~ Dare()
	Zola: (thinking) ... Sag das noch mal. Mit Klappe.
	Player: Szene eins. Pferd. Die erste.
* { supper_with == Zola } [Auf drei. Eins. Zwei.]
	~ Love(Zola, 24)
	Zola: (surprised) {second_sitting.with_zola.on_two:Du gehst immer bei zwei los!|Das war zwei!}
	Player: (happy) Ich glaube eben früher dran.
* [Sieh mich an, nicht die Treppe]
	~ Love(Zola, 16)
	Zola: (embarrassed) Du bist besser als eine Tür.{supper_with == Zola: Das hab ich schon am ersten Tag gesagt.}
- ~ AudioClipPlayExternal(sound_whoosh)
~ DeviceVibrateExternal()
Narrator: Zola steigt auf das Pferd. Das Pferd steigt auf die Rolltreppe. In einer gerechten Welt liefen jetzt drei Kameras.
Zola: (happy) War das LANGSAM! So etwas Langsames hab ich noch nie überlebt!
-> hall

= jun_goes
Narrator: Jun bremst nicht. Vorn hat er ein Pferd, hinten hat er Sie. Vor der Rolltreppe klingelt er.
* [Nach links lehnen]
	~ Love(Jun, 14)
	Narrator: Sie lehnen sich nach links. Gerald lehnt sich nach links. Es ist Ihre erste Unternehmung als Familie.
* [Für ihn zählen]
	~ Love(Jun, 18)
	Player: (surprised) Vierzig! Neununddreißig! Warum zähle ich rückwärts?
	Jun: (happy) Weil es HILFT!
* [Schreien]
	~ Love(Jun, 12)
	Narrator: Sie schreien. Es gibt ein sehr schönes Echo. Jun sagt später, es sei die richtige Tonart gewesen.
- ~ AudioClipPlayExternal(sound_whoosh)
~ DeviceVibrateExternal()
Jun: (happy) Einundfünfzig Sekunden. Mit Fahrgast. Das hätte ich gern schriftlich.
-> hall

= hall
~ BackgroundFadeExternal(1.0, 0.15, 1.0, "black")
~ Ticks("05:54")
Narrator: Die Bahnhofshalle. Es ist dunkel und riecht nach Bohnerwachs und altem Zucker.
Mira: Da.
Narrator: Unter einem Tuch: sieben Pferde, Nase an Schweif. Nach dem dritten kommt eine Lücke in der Form von Gerald.
{ playerJob:
- "PLAYER_JOB_MAPS":
	Player: (happy) Der Lichtschalter ist hinter dem Fahrkartenschalter. Das steht auf jedem alten Plan. Lichtschalter ziehen nie um.
- "PLAYER_JOB_TUNER":
	Player: (thinking) In der Orgel da sitzt eine Maus, im Fis. Weckt sie noch nicht.
- else:
	Player: (thinking) Alter Zucker. Mandeln. Hier hat jemand jeden Sonntag gebacken und an einem davon mittendrin aufgehört.
}
Mira: (sad) Die haben das Loch überstrichen. Wer überstreicht denn ein Loch?
Player: (thinking) Was ist, wenn er nicht mehr passt?
Mira: (neutral) Dann ist er ein Pferd, das so weit gereist ist, um neben einem Loch zu stehen.
* [Er passt]
	~ Love(Mira, 4)
	Mira: (thinking) Das weißt du nicht.
	Player: Nein. Ich sage es sehr bestimmt.
* [Dann machen wir das Loch größer]
	~ Love(Mira, 6)
	Mira: (happy) Da spricht ein Profi.
- Narrator: Acht Bolzen. Sieben davon erinnern sich an ihn. Der achte nicht.
~ Ticks("05:57")
{ second_sitting.with_mira.spoon:
	Mira: (angry) Ich brauche etwas Flaches, Verbogenes, Ruiniertes.
	Player: (happy) Ich hab den Löffel aufgehoben.
	Narrator: Sie sieht den Löffel an. Sie sieht Sie an. Für einen Löffel ist das eine Menge.
	~ Love(Mira, 10)
- else:
	Narrator: Etwas kommt die Rolltreppe herunter, allein und ohne Eile. Ein Korkenzieher. Daran hängt ein Zettel: „Behalten.“
	Mira: (surprised) Der ist von Tomas. Ohne den geht er nirgendwohin.
	~ Love(Tomas, 6)
}
Narrator: Ein Klicken. Neunzig Jahre, und dann ein Klicken.
~ EmojiBombPlayExternal(emoji_sparkles)
~ BackgroundFadeExternal(0.15, 0.7, 2.0, "black")
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: Achthundert kleine Lampen denken darüber nach und gehen an.
Robin: Hier ist der Sender Sorrel, und ihr hört... oh. Oh, ich kann die Lichter von hier aus sehen. # speaker=outside
{ song_for:
- "leaving":
	Robin: Die Orgel ist kaputt, darum jetzt das lange Lied. Für jemanden, der gleich geht. Du weißt, wer gemeint ist. # speaker=outside
- "robin":
	Robin: Die Orgel ist kaputt. Hier ist ein Lied, das sich mal jemand für mich gewünscht hat. Ich verleihe es. # speaker=outside
- "supper":
	Robin: Die Orgel ist kaputt. Das hier ist das Lied für {supper_name}. Ich hab beschlossen, dass ich es mag. # speaker=outside
- else:
	Robin: Die Orgel ist kaputt. Ich hab nur einen Zettel, auf dem „Schlaf gut“ steht. Also: guten Morgen. # speaker=outside
}
~ EmojiBombStopExternal()
{ telegram_answer:
- "pocket":
	Narrator: In Ihrer Tasche steckt ein Telegramm. Sie legen es unter den achten Bolzen. Er hat geklappert. Jetzt nicht mehr.
- "hat":
	Narrator: Gerald trägt noch immer den Hut. Die anderen sieben tun so, als wollten sie keinen.
- "no":
	Narrator: Am Tor hängt ein Schild, darauf steht STOP. Sie gehen daran vorbei. Das haben Sie schon beantwortet.
- "thanks":
	Narrator: Inzwischen liest jemand Ihr Danke. Hoffentlich im Sitzen, denken Sie.
}
Mira: (happy) Der Vierte von links. Sieh ihn dir an. Als wäre er nie weg gewesen.
~ Ticks("05:59")
-> getting_off

= getting_off
Narrator: Mira steht zwischen den Pferden und fährt im Kreis. Alle neun Sekunden kommt sie vorbei.
Mira: (sad) Ich hab dir doch gesagt, dass mir davon nicht schwindlig wird.
Player: (thinking) Nur beim Absteigen.
~ AudioClipPlayExternal(sound_train_horn)
Mira: (embarrassed) Noch zwei Minuten. Du solltest rennen. Ich sehe mich schon hierbleiben. Ich hab die Fahrkarte und alles.
* { love_mira >= 25 } [Halt dich an mir fest, steig ab]
	~ ending = "aboard"
	~ Dare()
	~ Love(Mira, 20)
	Narrator: Sie kommt noch einmal vorbei. Beim nächsten Mal streckt sie die Hand aus.
	Mira: (surprised) Es ist der Boden. Der Boden dreht sich noch.
	Player: (happy) Das hört auf. Gib ihm eine Sekunde.
	-> run
* { love_mira >= 45 } [Rück mal. Ich bleibe auch.]
	~ ending = "stayed"
	~ Dare()
	~ Love(Mira, 30)
	Mira: (surprised) Hier gibt es kein Hotel. Hier gibt es ein Café, und das hat zu, und zwar für immer.
	Player: (happy) Gut. Dann haben wir es für uns.
	Mira: (thinking) Du hast eine einzige Tasche.
	Player: (flirty) Du hast acht Pferde.
	-> stay
* [Bleib. Jemand muss schleifen.]
	~ ending = "farewell"
	~ Love(Mira, 8)
	Mira: (happy) Andere hätten jetzt eine Rede gehalten.
	Player: (sad) Ich hatte eine. Sie bestand hauptsächlich aus „stop“. # thought=true # dialogue-ui=Thought
	Narrator: In der nächsten Runde wirft sie Ihnen etwas zu. Es ist ein Klappstuhl. Er ist fürs Frühstück.
	-> run
* [Komm mit zurück]
	{ love_mira >= 25:
		~ ending = "aboard"
		~ Love(Mira, 12)
		Mira: (thinking) ... Frag mich so, wie du das Pferd fragen würdest.
		Player: (happy) Du stehst seit neunzig Jahren. Da ist ein Stuhl.
		-> run
	- else:
		~ ending = "farewell"
		Mira: (sad) Frag mich, wenn ich wieder vorbeikomme. Ich komme immer wieder vorbei.
		-> run
	}
* [Ihr eine Ersatzfahrkarte zuwerfen #requires=trn:game:1:data:item:ticket]
	~ ending = "aboard"
	~ Love(Mira, 16)
	Narrator: In der dritten Runde fängt sie die Karte. In der vierten liest sie sie.
	Mira: (surprised) Die gilt ja immer. Ich könnte herkommen, wann ich will.
	Player: (happy) So ist das doch bei einem Karussell, oder?
	-> run

= run
~ ActorDestroyExternal("gerald")
~ BackgroundFadeExternal(0.7, 1.0, 0.5, "black")
~ MusicClipPlayExternal(music_tense, 0.3)
~ Ticks("06:00")
Narrator: Es gibt ein Problem. Die Rolltreppe fährt nur abwärts.
{ driver == Zola:
	Zola: (happy) Oh, aber das ist ja ein LAUFBAND. Ich liebe Laufbänder!
- else:
	Jun: (happy) Hinauf! Nur hinauf! Fallen kann jeder!
	~ Learn(Jun, jun_hills)
}
~ Ticks("06:01")
~ AudioClipPlayExternal(sound_heartbeat)
Narrator: Sechs Uhr eins. Es sind noch elf Stufen bis oben, und das schon eine ganze Weile.
Oksana: (surprised) Herr Schaffner! Furchtbarer Nebel! Bei so einem Nebel können Sie unmöglich abfahren!
{ errand == "oksana":
	Narrator: Sie sagt es in Ihr Gesicht, wie Sie beide es geübt haben.
}
Narrator: Ich sah zum Himmel. Keine einzige Wolke.
~ Ticks("06:02")
Narrator: Sehr geehrte Fahrgäste, wir haben eine Minute Verspätung. Grund dafür ist Nebel. # dialogue-ui=MeridianVoice
Narrator: Grund dafür bin ich. # dialogue-ui=MeridianVoice
~ ActorDestroyExternal("clock")
~ AudioClipPlayExternal(sound_doors)
{ ending == "farewell":
	Narrator: Hinter sieben atemlosen Menschen schließen sich die Türen. Unten zieht immer wieder ein Licht vorbei.
- else:
	Narrator: Hinter acht atemlosen Menschen schließen sich die Türen. Unten dreht sich ein Licht. Kein Pferd fehlt.
}
-> reports

= reports
~ Place(corridor, (Player, Oksana))
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: Sie sitzen im Gang auf dem Boden, den Rücken an der Vierzehn. Alle anderen auch. Die Tür ist überfüllt.
Player: (thinking) Wie habt ihr den Zug aufgehalten?
Oksana: (happy) Ich habe Nebel gemacht. Mit dem ganzen Körper.
Tomas: (neutral) Ich habe ihm Suppe gebracht. An die Tür der Lok. Ich habe ihm gesagt, wonach sie schmeckt.
Zola: (surprised) Und?
Tomas: (thinking) Dreißig Jahre dasselbe Rezept. Die Handschrift einer Mutter. Er musste sich setzen.
{ errand == "tomas":
	Tomas: (surprised) Auf seinem Tisch stand eine Flasche. Das ist mir erst hinterher aufgefallen.
}
Rafael: Ich habe mich auf die Schienen gelegt.
Zola: (angry) Du hast WAS?
Rafael: (happy) Hinter dem Zug. Ich bin ja nicht dumm. Es war sehr erholsam.
Robin: (embarrassed) Ich hab ihm den Fahrplan vorgelesen. Auf Sendung. Langsam, mit Gefühl. Die Südstrecke wollte er noch mal.
* [Ihr seid alle komplett verrückt]
	~ Love(Zola, 5)
	~ Love(Rafael, 5)
	Zola: (happy) Aber geprüft. Wir sind geprüft verrückt.
* [Für mich hat noch nie jemand einen Zug aufgehalten]
	~ Dare()
	~ Love(Tomas, 6)
	~ Love(Oksana, 6)
	~ Love(Robin, 6)
	Narrator: Es wird still. Jemand reicht Ihnen eine halbe Teigtasche. Sie fragen nicht, wo sie gewesen ist.
* [Elf Minuten. Wir haben zwölf gebraucht.]
	~ Love(Jun, 8)
	Jun: (thinking) Ich weiß. Ich warte die ganze Zeit darauf, dass es wehtut.
- Narrator: Ich möchte zu Protokoll geben, dass ich nicht geweint habe. Mir ist die Brille beschlagen. # dialogue-ui=MeridianVoice
Tomas: (surprised) Ist das immer noch an?
-> breakfast

= stay
~ BackgroundFadeExternal(0.7, 1.0, 1.0, "black")
~ ActorDestroyExternal("clock")
~ MusicClipPlayExternal(music_warm, 0.3)
{ driver == Zola:
	Zola: (happy) Abschied kann ich nicht! Ich kann nur HOCH!
- else:
	Jun: (happy) Sorry! Einer muss ja pünktlich sein!
}
Narrator: Sechs Uhr eins. Die Aurelia verlässt Sorrel pünktlich und ohne Sie.
Robin: Diesen Teil kann ich nicht gut. Also, das Wetter. Oksana sagt, ihr zwei habt keine Chance. # speaker=outside
Mira: (surprised) Das hat sie gesagt? Wirklich? Null Prozent?
Robin: Null. Sie weint. Wir finden es alle wunderbar. # speaker=outside
Narrator: Die Stimme wird kleiner, und dann ist da nur noch die Orgel, die beschlossen hat zu funktionieren.
Mira: (embarrassed) Dreiviertel.
* [Ich weiß. Tanz mit mir.]
	~ Love(Mira, 15)
	Narrator: Sie zählt leise mit. Ihr wird nicht schwindlig. Nicht einmal, als es aufhört.
* [Setz dich. Hier ist ein Stuhl, der wackelt.]
	~ Love(Mira, 15)
	Mira: (happy) Lass ihn. Ich fange an, das Wackeln zu mögen.
- ~ breakfast_with = Mira
~ DbSaveExternal("story.breakfast", "true")
Narrator: In einem Jahr fährt wieder ein Zug. Ich werde darin sitzen. Ich werde links hinaussehen.
-> last_page

= breakfast
~ Place(dining_car, Player)
~ CharacterOutfitSetExternal(Jun, "Default")
~ RosterShowExternal()
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: Sieben Uhr zehn. Das Frühstück ist für acht gedeckt.
{ ending == "farewell":
	~ RosterRemoveExternal(Mira)
	Narrator: Am achten Stuhl liegt eine Serviette. Niemand räumt sie weg. Der Platz ist noch immer reserviert.
- else:
	Jun: (happy) Acht Leute, acht Stühle. Ich zähle nicht noch mal nach.
}
Tomas: (surprised) Das ist keine Suppe.
Narrator: Das ist Toast. # dialogue-ui=MeridianVoice
{ playerJob == "PLAYER_JOB_BAKER":
	Narrator: In meiner Besenkammer fand ich Teig. Jemand ließ ihn dort um zwei Uhr früh gehen. Keine Ahnung, wer. Danke.
- else:
	Narrator: Es gibt Applaus. Ich arbeite seit dreißig Jahren in diesem Zug. Es hat noch nie Applaus gegeben.
}
{ ending == "aboard":
	Narrator: Eine Weile sagt niemand etwas. Es ist die gute Sorte Stille. Man hört die Butter.
}
Narrator: In meiner Passagierliste steht noch immer: Person, eine, mittel. Ich frage an den Tischen nach etwas Besserem.
{ FlagGetExternal(entity_player, player_honesty):
	Tomas: (thinking) Ehrlich. Trocken, mit klarer Kante.
}
{ FlagGetExternal(entity_player, player_kindness):
	Robin: (happy) Lieb. Schreiben Sie's ganz oben hin. Wir warten.
}
{ FlagGetExternal(entity_player, player_mischief):
	Zola: (happy) Macht Ärger. Das ist eine Empfehlung.
}
{ FlagGetExternal(entity_player, player_courage):
	Jun: (happy) Mutig. Und fast pünktlich.
}
{ gave_chair:
- "given":
	Narrator: Auf Ihrem Stuhl sitzt {without_name}. Genau die Hälfte davon ist frei geblieben.
- "kept":
	Narrator: {without_name} setzt sich zuletzt, ganz ans Ende, und sieht Sie einmal an.
}
~ temp seat = DbLoadStringExternal("story.last-seat", "einer Person")
~ temp delay = DbLoadFloatExternal("story.delay", 11.5)
~ temp dined = DbLoadBoolExternal("story.supper", false)
{ dined and (supper_with != Mira or ending == "aboard"):
	Narrator: Der Platz gegenüber von {seat} ist frei. Andere auch. Verspätung insgesamt: {INT(delay) + 1},5 Minuten. Ich bereue nichts.
- else:
	Narrator: Verspätung insgesamt: {INT(delay) + 1},5 Minuten. Ich bereue nichts.
}
Player: (thinking) Acht Stühle. Ich will nur den gegenüber. # thought=true # dialogue-ui=Thought
~ RosterHideExternal()
-> choose_chair

= choose_chair
Narrator: Da stehen Sie mit Ihrem Toast. Wem gegenüber?
* [Robin]
	~ breakfast_with = Robin
* { supper_with != Robin and (supper_with != Mira or ending == "aboard") } [{supper_name}]
	~ breakfast_with = supper_with
* { glass_with != Robin } [{glass_name}]
	~ breakfast_with = glass_with
* { ending == "aboard" and supper_with != Mira } [Mira]
	~ breakfast_with = Mira
* (nobody) [Der Platz, den niemand nahm]
	-> spare_chair
- { LoveOf(breakfast_with) >= Enough(breakfast_with):
	-> window_seat
}
-> spare_chair

= window_seat
~ DbSaveExternal("story.breakfast", "true")
~ CameraZoomExternal(0.3, 1.0, "InOutQuad")
~ DramaMeterShowExternal(breakfast_with, true)
~ EmojiBombPlayWithTimerExternal(emoji_love, 2.5)
Narrator: Auf dem Stuhl gegenüber von {breakfast_with} liegt ein Mantel. Als Sie näher kommen, ist der Mantel weg.
{ breakfast_with:
- Robin:
	Robin: (embarrassed) Es ist hell. Bei Licht sehe ich so aus. Ich dachte, das solltest du wissen, bevor du dich hinsetzt.
	~ Love(Robin, 12)
	Player: (flirty) Dreh dich um, wenn es hilft.
	Robin: (happy) Nein. Ich glaube, das lasse ich.
	Narrator: Dann sagt eine ganze Weile niemand etwas. Nach elf Sekunden setzt ein Akkordeon ein.
	Robin: (embarrassed) Das kommt aus der Besenkammer. Ich hab das Band drin gelassen.
	Narrator: Keiner von Ihnen beiden steht auf, um es abzustellen.
- Mira:
	Mira: Dieser Stuhl wackelt nicht. Das könnte ich reparieren.
	~ Love(Mira, 12)
	Player: (happy) Wie lange bleibst du noch?
	Mira: (flirty) Bis um die nächste Kurve. Dann sehen wir weiter.
	Narrator: Miras Rückfahrkarte steckt, klein gefaltet, unter dem einen Tischbein, das zu kurz ist.
- Tomas:
	Tomas: (happy) Ich habe etwas in Sorrel gelassen. In einem Mülleimer. Der Korken war noch drin.
	~ Love(Tomas, 14)
	Player: (surprised) Wie lange hattest du sie dabei?
	Tomas: (flirty) Drei Jahre, zwei Monate und einen Tag. Ab jetzt zähle ich von hier. Toast?
	Narrator: Er schenkt Ihnen ein Glas Wasser ein. Er tut es, als gäbe es einen Anlass. Es gibt einen.
- Zola:
	Zola: (happy) Du nimmst mir die Sicht auf die Tür.
	~ Love(Zola, 12)
	Player: (thinking) Soll ich ein Stück rücken?
	Zola: (flirty) Untersteh dich.
	Narrator: Unter dem Tisch hat sie Ihren Schnürsenkel an ihren gebunden. Doppelknoten. Der ist geprüft.
- Jun:
	Jun: (embarrassed) Ich war im Fundbüro. Ich wollte nur gucken. Sie liegt unter meinem Stuhl.
	~ Love(Jun, 12)
	Player: (thinking) Wann spielst du?
	Jun: (happy) Wenn es so weit ist. Ich hab keine Ahnung, wann das ist. Es ist fantastisch.
	Narrator: Seine Uhr liegt in der Zuckerdose. Sie ist stehen geblieben, oder er.
- Oksana:
	Oksana: (happy) Ich habe uns die Woche vorhergesagt! Grauenhaft. Stürme, Funkstille, ab Donnerstag reden wir nie wieder.
	~ Love(Oksana, 12)
	Player: (flirty) So schlimm?
	Oksana: (flirty) Ich habe mich noch nie so über ein Tief gefreut.
- Rafael:
	Rafael: (surprised) Ich bin früh aufgestanden. Für dich. Ich bin wach seit... wie spät ist es?
	~ Love(Rafael, 12)
	Player: (happy) Zehn nach sieben.
	Rafael: (flirty) Dann muss es etwas Ernstes sein.
	Narrator: Auf dem Rand Ihres Tellers umrundet eine Königin einen Tropfen Honig. Sie scheint eingezogen zu sein.
}
~ DramaMeterShowExternal(breakfast_with, false)
~ PresentationShowExternal(breakfast_with, dining_car, Player)
-> the_others

= the_others
{ breakfast_with != Tomas and breakfast_with != Oksana:
	Oksana: (happy) Du und ich, Tomas? Niemals! In hundert Jahren nicht!
	Tomas: (flirty) Danke. Noch etwas Wasser?
}
{ breakfast_with != Jun and breakfast_with != Zola:
	Jun: (surprised) Neun Sekunden! Für BUTTER!
	Zola: (happy) Helm auf. Noch mal.
}
{ breakfast_with != Rafael:
	Narrator: Rafael schläft mit offenen Augen. Auf seinem Teller frühstückt eine Königin.
}
{ breakfast_with != Robin:
	Robin: (happy) Hier ist das Frühstück. Ich hab seinen Schalter gefunden. Und jetzt das lange Lied. # speaker=outside
}
Narrator: Ich hatte eine Durchsage vorbereitet. Ich stelle fest, dass ich sie nicht brauche.
-> last_page

= spare_chair
{ choose_chair.nobody:
	Narrator: Er ist gleich neben der Küchentür. Man blickt auf. Sie könnten schwören, dass jemand einen Mantel wegräumt.
- else:
	Narrator: {breakfast_with} lächelt, und das ist ehrlich. Aber der Stuhl ist besetzt. Die Leute finden sich, während man woanders hinsieht.
}
~ TriggerNextFunctionInstantExternal()
~ CameraZoomExternal(0.0, 0.5, "OutQuad")
~ ClearStage()
~ ActorCreateExternal("newspaper", "prop")
~ ActorSignalExternal("newspaper", "picture", GetTRN(image_newspaper))
~ ActorSetScaleExternal("newspaper", 0.6, 0.6, 1.0)
~ ActorSetPositionExternal("newspaper", 0.0, -1.8, 0.0)
Narrator: Ein Stuhl ist noch übrig. Gegenüber ist eine Zeitung. Hinter der Zeitung ist eine Mütze.
Narrator: Ich habe mich nur hingesetzt, weil da ein Stuhl war. Machen Sie keine Durchsage daraus.
* [Ihm die Butter reichen]
	Narrator: Danke. In dreißig Jahren hat mir niemand etwas gereicht. Ich nehme sie mit Salz.
* [Sie haben also doch ein Gesicht]
	Narrator: So heißt es. Gefragt hat bisher niemand. Die meisten sehen immer nur die Mütze.
- Narrator: Ich hatte auch eins, müssen Sie wissen. Ein Ultimatum. Man landet nicht aus Versehen in einem Nachtzug.
Player: (thinking) Haben Sie es gehört, oder haben Sie es gesagt?
~ CharacterHideExternal(Player, false)
Narrator: Gehört. „Der Zug oder ich.“ Ich bat um Bedenkzeit. Ich bin von Natur aus pünktlich, und der Zug fuhr gerade ab.
* [Und seitdem hören Sie allen anderen zu]
	Narrator: Das übertönt eine ganze Menge. Man muss es nur laut genug stellen.
	Narrator: ... Das bleibt bitte unter uns. Ich habe einen Toast in der Hand und kein Mikrofon. Es ist recht angenehm.
* [Was würden Sie heute sagen?]
	Narrator: „Achtung, bitte.“ Und dann, glaube ich, nichts. Ich würde es anlassen, damit sie die Schienen hört.
	Narrator: Hinter der Küchentür schluchzt jemand. Es ist Oksana. Sie sagt, dass das nie etwas wird.
* [Möchten Sie morgen auch hier sitzen?]
	~ Learn(Player, player_kindness)
	Narrator: Da müsste ich im Fahrplan nachsehen.
	Narrator: Er sieht nach. Er hält ihn verkehrt herum. Im Fahrplan steht: Ja.
- Narrator: Die Strecke ist lang. Es kommen noch andere Stationen. Ich sorge dafür, dass Ihnen jemand gegenübersitzt.
Player: (happy) Es sitzt mir schon jemand gegenüber.
~ ActorDestroyExternal("newspaper")
-> last_page

= last_page
~ temp journeys = DbLoadIntExternal("story.journeys", 0) + 1
~ DbSaveExternal("story.journeys", "{journeys}")
~ DbSaveExternal("story.sorrel", "true")
~ ItemForcePurchaseExternal(item_photo_dawn)
~ RosterRemoveAllExternal()
~ temp report = BlobCreateExternal()
~ BlobSetExternal(report, "eventType", "progressCheckpointComplete")
~ BlobSetExternal(report, "checkpointNum", 4.0)
~ BlobSetExternal(report, "checkpointName", "Sorrel Halt")
~ BlobSetExternal(report, "checkpointType", ending)
~ LogVarnetEventExternal(report)
{ ending == "farewell":
	Narrator: Nächster Bahnhof, Postsack am Stock, ein Telegramm. Ich habe es gelesen. Ich konnte nicht anders.
	Narrator: „KARUSSELL STEHT STOP ICH AUCH STOP GERALD GRUESST STOP BEHALTET DEN STUHL STOP“
	Player: (sad) Richtig absteigen konnte sie noch nie. # thought=true # dialogue-ui=Thought
}
{ ending == "stayed":
	Narrator: Ein Jahr später kommt ein Foto. Alle haben die Augen zu. Hinten steht: „Zwei Stühle. Noch immer reserviert.“
	Mira: (flirty) Letzte Runde. Halt dich an was fest. An mir zum Beispiel.
	~ ActorDestroyExternal("gerald")
	~ RemoveListenerExternal("PostSpeak")
	~ RemoveListenerExternal("PreSpeak")
	-> END
}
Narrator: Unter Ihrem Kissen liegt ein Foto. Alle haben die Augen zu. Sie sind die Person hinter meinem Daumen.
~ BackgroundSetExternal(observation_car)
~ TriggerRateThisAppPopupExternal()
-> salt

= salt
Narrator: Hinter dem letzten Berg riecht es nach Salz. Offiziell gibt es an dieser Strecke kein Meer.
+ [Schlafen gehen]
	Narrator: Gute Nacht, {Named("Fahrgast vierzehn")}. Hier sprach Ihr Schaffner. Achten Sie auf die Lücke. Ich glaube, Sie haben sie gefüllt.
	~ RemoveListenerExternal("PostSpeak")
	~ RemoveListenerExternal("PreSpeak")
	-> END
+ [Aufbleiben und es suchen]
	-> the_sea

= the_sea
// The player goes to the menu from here, and comes back to the choice above.
~ TutorialAddExternal("STORY_SEA_TITLE", "STORY_SEA_MESSAGE", image_episode_3)
~ TutorialShowExternal()
~ ReachedComingSoonContentExternal()
~ MainMenuTransitionExternal()
Narrator: Da. Nein. Da. Es war nur eine Wolke, die angibt. Ich wecke Sie, wenn es echt ist.
-> salt

// How much it takes to keep a chair free. Robin has known the player for longest.
=== function Enough(who)
{ who == Robin:
	~ return 75
}
~ return 38

// The station clock.
=== function Ticks(time)
~ ActorSignalExternal("clock", "text", time)
