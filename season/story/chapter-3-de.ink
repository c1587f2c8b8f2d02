// Chapter 3 in German: the same story, line for line, as chapter-3.ink.

LIST BASKET = basket_cake, basket_soup, basket_blanket, basket_candle, basket_cards
VAR basket = ()
VAR spark = "none"

=== under_glass ===
~ LoadingScreenToggleExternal(true)
~ Place(corridor, (Player, Jun))
{ dressed_up:
	~ CharacterOutfitSetExternal(Player, "Default")
}
~ CharacterOutfitSetExternal(Robin, "Default")
~ CharacterOutfitSetExternal(Mira, "Default")
~ CharacterOutfitSetExternal(Rafael, "Default")
~ CharacterOutfitSetExternal(Zola, "Default")
~ CharacterOutfitSetExternal(Tomas, "Morning")
~ EpisodeSetExternal(episode_2)
~ OpenChapter(chapter_3)
~ ModifierRemoveWithTagExternal(EntityOf(supper_with), "evening")
~ ModifierRemoveWithTagExternal(entity_robin, "evening")
~ DbLoadBlobExternal("story.notebook")
~ MusicClipPlayExternal(music_warm, 0.3)
~ BackgroundFadeExternal(0.0, 1.0, 0.0, "black")
~ LoadingScreenToggleExternal(false)
~ temp asked = BlobCountKeysExternal("story.notebook", "asked")
Narrator: Guten Morgen. Wir haben {INT(BlobGetFloatExternal("story.notebook", "delay", 11.5))},5 Minuten Verspätung. Grund: Kuh. # dialogue-ui=MeridianVoice
Narrator: Man hat mich {asked}-mal gefragt, wessen Stimme das heute Nacht war. Einmal war es ein Pferd. # dialogue-ui=MeridianVoice
-> washbasin

= washbasin
Narrator: Zehn nach sieben. Ein Waschbecken, acht Zahnbürsten, je zwei Minuten. Als Sie kommen, verstummt ein Gespräch.
Zola: (neutral) Wir haben über Suppe geredet.
Jun: (thinking) Über das Band. Da atmet jemand, elf Sekunden lang. Ich hab gestoppt.
Oksana: (happy) Das ist bestimmt gut ausgegangen!
Narrator: Niemand sieht Sie an. Alle im selben Moment.
* [Das war ich]
	~ tape = "mine"
	~ caller = "told"
	~ Dare()
	~ Love(Oksana, 7)
	~ Learn(Player, player_honesty)
	Oksana: (embarrassed) Oh! Und ich sage noch, das ist gut ausgegangen!
	Player: (happy) Ausgegangen ist es hier. Mit einer Zahnbürste.
	Narrator: Hinter der Wand am Ende des Gangs fällt etwas um. Es klingt nach einem Mikrofon.
* [Jun, nimm meine zwei Minuten und hör auf, das zu stoppen]
	~ tape = "hushed"
	~ Love(Jun, 7)
	~ Learn(Jun, jun_on_time)
	Jun: (surprised) Mir hat noch nie jemand Zeit geschenkt. Dafür hab ich gar keine Spalte.
* [Die Zähne am offenen Fenster putzen]
	~ tape = "fled"
	~ Love(Zola, 7)
	~ DeviceVibrateExternal()
	Zola: (happy) Guter Abgang. Halt dich an meinem Gürtel fest. Nein, am blauen, der ist geprüft.
	Narrator: Eine Kuh sieht das alles vorüberziehen. Sie sieht Sie jetzt zum zweiten Mal und hat Fragen.
- { BlobGetBoolExternal("story.notebook", "snores", false) == false and BlobGetIntExternal("story.notebook", "Soup", 0) < 3:
	Narrator: Sie schnarchen übrigens nicht. Ich wollte das im passenden Moment zur Sprache bringen. Das ist er.
}
~ BlobDeleteExternal("story.notebook")
Zola: (angry) Auf der Heizung liegt ein Kamm. Ein winziger. Mit Monogramm.
Tomas: (embarrassed) Er ist für den Schnurrbart. Leg ihn bitte vorsichtig hin.
~ Learn(Tomas, tomas_moustache)
Jun: Rafaels zwei Minuten dauern schon siebzehn.
Narrator: Hinter der Tür hört man, wie sich jemand nicht beeilt.
Oksana: (happy) Die Aussichten für den Gang: feucht, örtlich Tomas.
-> noon

= noon
~ Place(dining_car, Player)
Narrator: Mittag. Es gibt „Suppe, erneut“. Robin sitzt davor, kerzengerade, mit Sonnenbrille, und rührt sich nicht.
Narrator: Robin schläft. Die Suppe auch. Unter einer Hand liegt ein Band: „Nicht abspielen“. Es sieht sehr abgespielt aus.
* [Den Vorhang zuziehen]
	~ Love(Robin, 7)
	~ Learn(Player, player_kindness)
	Narrator: Sie ziehen den Vorhang zu. Hinter der Sonnenbrille lässt etwas den Tag los.
	Robin: (thinking) ... und nun der Seewetterbericht... # thought=true # dialogue-ui=Thought
	Narrator: Sie bleiben bis zum Schluss. Mäßig, zeitweise gut.
* [Hinsetzen und so tun, als redeten wir]
	~ Love(Robin, 8)
	Narrator: Sie nicken. Sie lachen über nichts. Von Weitem ist es der lebhafteste Tisch im Wagen.
	Narrator: Nach einer halben Stunde wacht Robin mitten in einem ausgezeichneten Gespräch auf.
	Robin: (surprised) ... Hab ich gewonnen?
	Player: (happy) Knapp.
* [Robin ein Brötchen auf den Kopf legen]
	~ Love(Robin, 5)
	~ Learn(Player, player_mischief)
	Narrator: Es bleibt bis zum Tunnel liegen. Robin fängt es auf, ohne aufzuwachen. Jun notiert etwas in seinem kleinen Buch.
- Player: (thinking) Eine halbe Stadt schläft bei dieser Stimme ein. Jetzt hab ich sie schlafen sehen. # thought=true # dialogue-ui=Thought
-> quarrel

= quarrel
~ Place(corridor, (Player, Jun))
Narrator: Drei Uhr nachmittags. Alle haben sich hingelegt, nur die Uhr im Gang nicht.
Rafael: Kannst du sie anhalten? Hier kann jemand nicht schlafen.
Jun: (surprised) Anhalten? Das ist die Einzige im Zug, die mir recht gibt!
Rafael: (thinking) Sie hat eine lange Reise hinter sich.
* [Die Uhr anhalten]
	~ corridor_clock = "stopped"
	~ Love(Rafael, 8)
	~ Love(Jun, -6)
	Narrator: Die Stille ist gewaltig.
	Jun: (sad) Jetzt gibt mir hier keiner mehr recht.
* [Sie ticken lassen]
	~ corridor_clock = "ticking"
	~ Love(Jun, 8)
	~ Love(Rafael, -6)
	Jun: (happy) Danke. Ich hätte gehört, wie sie nicht tickt.
	Rafael: (sad) Dann summe ich ihr was vor. Den ganzen Nachmittag.
- -> telegram

= telegram
~ Place(corridor, Player)
~ CharacterOutfitSetExternal(Tomas, "Default")
~ MusicClipPlayExternal(music_tense, 0.3)
Narrator: Halb fünf. An kleinen Bahnhöfen bremsen wir nur. Jemand hält uns einen Postsack am Stock hin.
Narrator: Es ist ein Telegramm für Sie dabei. Ich habe es nicht gelesen. Es ist sehr kurz.
Player: (sad) Ich weiß, von wem es ist. # thought=true # dialogue-ui=Thought
{ playerUltimatumValue == "got":
	Narrator: „LETZTE CHANCE STOP DAS ODER ICH STOP GILT IMMER NOCH STOP“
- else:
	Narrator: „HABE NACHGEDACHT STOP NA GUT STOP KOMM NACH HAUSE STOP“
}
Tomas: (thinking) Verzeihung. In meinem Beruf liest man auch verkehrt herum. Darf ich?
Narrator: Er hält sich das Papier unter die Nase und schließt die Augen.
Tomas: (neutral) Tinte. Eile. Im Stehen geschrieben, an der Tür, im Mantel. Ein Fragezeichen ist nirgends darin.
Oksana: (happy) Oh, fahr zurück! Ihr werdet so glücklich! Ich spüre es! Jahrzehnte!
Narrator: Stille. Sogar Oksana hört sie.
Oksana: (embarrassed) ... Ich stelle mich mal da drüben hin.
* [Zurückschreiben: „NEIN STOP“]
	~ telegram_answer = "no"
	~ Dare()
	~ Love(Tomas, 5)
	~ Learn(Player, player_courage)
	Narrator: Es kostet zwei Wörter. Jun rennt durch den ganzen Zug und reicht es zum letzten Fenster hinaus. Auf die Sekunde.
	Jun: (happy) Zugestellt.
* [Zurückschreiben: „DANKE STOP“]
	~ telegram_answer = "thanks"
	~ Love(Oksana, 5)
	~ Learn(Player, player_honesty)
	Narrator: Sie streichen vier längere Fassungen durch. Diese stimmt.
	Tomas: (thinking) So verschließt man eine Flasche.
* [Es einstecken]
	~ telegram_answer = "pocket"
	Narrator: Es wiegt nichts. Sie werden es bei jedem Schritt merken.
* [Daraus einen Hut für Gerald falten]
	~ telegram_answer = "hat"
	~ Love(Mira, 6)
	~ Learn(Player, player_mischief)
	Mira: (surprised) Steht ihm. Was steht drauf?
	Player: (thinking) Hauptsächlich Stop.
- -> cork

= cork
~ Place(corridor, (Player, Tomas))
Narrator: Sechs Uhr. Nebenan zieht jemand einen Korken. Ein kleines Geräusch. Tomas bricht mitten im Wort ab.
Tomas: (sad) Würdest du hier bei mir stehen bleiben? Fünf Minuten. Du musst nichts sagen.
Oksana: (surprised) Da bist du ja! Ich bin in fünf Minuten auf Sendung, und ich kann das keiner Wand erzählen! Ich brauche ein Gesicht!
* [Bei Tomas bleiben]
	~ errand = "tomas"
	~ Love(Tomas, 10)
	~ Love(Oksana, -6)
	Narrator: Sie reden über Leitungswasser. Durch die Wand hört man, wie Oksana einem Kleiderhaken Sonne verspricht.
* [Oksana das Gesicht leihen]
	~ errand = "oksana"
	~ Love(Oksana, 10)
	~ Love(Tomas, -8)
	Oksana: (happy) Guten Abend! Oh, das ist so viel besser! Du hast beim Nieselregen genickt!
	Tomas: (sad) Ich bin etwas gegangen. Bis ans Ende des Zuges und zurück. Viermal.
- -> evening

= evening
~ Place(observation_car, (Player, Zola))
~ MusicClipPlayExternal(music_warm, 0.3)
Zola: (thinking) Ich hab Sorrel nachgeschlagen. Im Notfallhandbuch. Es hat eine eigene Seite.
Player: Und was steht da?
Zola: (neutral) „Bitte nicht.“
Jun: (thinking) Irgendwer hat diese Rückfahrkarte ab Sorrel. Ich versuche rauszukriegen, wer. Ich hab eine Tabelle. Mit Pfeilen.
* [Und wer kommt raus?]
	~ Love(Jun, 5)
	Jun: (embarrassed) Ich. Ich hab schon zweimal meine Taschen durchsucht.
	Zola: (happy) Dann fahren wir die Tabelle gegen eine Wand. Das hab ich gelernt.
* [Verbrenn sie]
	~ Love(Zola, 5)
	~ Love(Jun, 3)
	Zola: (happy) Endlich. Dafür hab ich einen Schein.
	Jun: (surprised) Du hast einen FEUERSCHEIN?
- Jun: (surprised) Wo ist sie? Sie lag doch hier. Neben dem Knäckebrot.
Rafael: (thinking) Das war eine Tabelle? ... Da fehlte Salz.
-> seven_chairs

= seven_chairs
~ without_chair = Last()
~ without_name = Called(without_chair)
~ MusicClipPlayExternal(music_tense, 0.3)
Narrator: Achtung, bitte. Ich habe die Stühle noch einmal gezählt. Acht, abzüglich ein Pferd. # dialogue-ui=MeridianVoice
Narrator: Es entscheidet die Liste. Ganz unten steht: {without_name}. Bitte packen Sie. # dialogue-ui=MeridianVoice
~ EmojiBombPlayWithTimerExternal(emoji_shock, 1.5)
{ without_chair:
- Tomas:
	Tomas: (sad) Letzter. Ich habe Schlimmeres gekostet. Mir fällt nur nicht ein, wann.
- Jun:
	Jun: (sad) Die Tabelle hat es gewusst. Ich hätte sie nie essen lassen dürfen.
- Oksana:
	Oksana: (sad) Aber ich hatte vorhergesagt, dass ich bleibe! ... Oh.
- Rafael:
	Rafael: (neutral) Ich brauche einen Moment. Ich sitze gerade erst.
- else:
	Zola: (angry) Gut. Ich bin schon aus besseren Zügen ausgestiegen. Auch aus schnelleren.
}
-> whose_chair

= whose_chair
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=1.5
* [Nimm meinen Stuhl]
	~ gave_chair = "given"
	~ Dare()
	~ Love(without_chair, 18)
	~ Love(supper_with, -8)
	Narrator: {without_name} sieht Sie an, als hätten Sie eine Niere angeboten. {supper_name} sieht ziemlich lange aus dem Fenster.
* [Ich mag meinen Stuhl]
	~ gave_chair = "kept"
	~ Love(without_chair, -14)
	~ Love(supper_with, 6)
	Narrator: Das ist ein vernünftiger Satz. Niemand reicht Ihnen das Brot.
* [Dann zerreißen wir die Liste]
	~ gave_chair = "torn"
	~ Learn(Player, player_courage)
	~ Love(without_chair, 8)
	~ Love(supper_with, -4)
	Narrator: Es klingt wunderbar. Nur {supper_name} hebt einen Schnipsel auf. Es ist der oberste.
- -> late

= late
Narrator: Zweiundzwanzig Uhr zehn. Der Speisewagen ist zu. Eine Kelle war beteiligt. Picknick unter dem Glasdach.
-> pack

= pack
Narrator: Nehmen Sie mit, was Sie ungesehen tragen können. # choices-ui=list-selector
+ [BASKET_CAKE #selected={basket ? basket_cake:true|false}]
	~ Pack(basket_cake)
	-> pack
+ [BASKET_SOUP #selected={basket ? basket_soup:true|false}]
	~ Pack(basket_soup)
	-> pack
+ [BASKET_BLANKET #selected={basket ? basket_blanket:true|false}]
	~ Pack(basket_blanket)
	-> pack
+ [BASKET_CANDLE #selected={basket ? basket_candle:true|false}]
	~ Pack(basket_candle)
	-> pack
+ [BASKET_CARDS #selected={basket ? basket_cards:true|false}]
	~ Pack(basket_cards)
	-> pack
+ { basket } [Das ist alles #close-active=true]
	-> packed

= packed
{ LIST_COUNT(basket) > 3:
	Narrator: Sie klappern. Ich habe noch nie jemanden so unschuldig mit so vielen Löffeln gehen sehen.
	~ Learn(Player, player_mischief)
- else:
	Narrator: Niemand hat etwas gesehen. Ich habe alles gesehen, aber ich bin Personal.
}
-> lights

= lights
Narrator: Der Aussichtswagen hat ein Dach aus Himmel. Heute Nacht hat ihn jemand angelassen: grün, und er bewegt sich.
Oksana: (surprised) Das ist Sonnenwind. Das ist Wetter von der SONNE. Meine Gänsehaut hat Gänsehaut.
~ Learn(Oksana, oksana_clouds)
Jun: (thinking) Wie lange dauert das?
Oksana: (happy) Das weiß niemand!
Jun: (sad) Das hasse ich.
Rafael: (surprised) Keiner bewegt sich.
Narrator: Sein erstes Ausrufezeichen, seit man ihn kennt. Er hat auch jetzt keins benutzt. Aber man hat es gespürt.
Rafael: Sie ist raus.
Zola: (thinking) Wer ist raus?
Narrator: Er öffnet seine Brusttasche. Darin ist eine Streichholzschachtel. Darin liegt ein sehr kleines, sehr leeres Kissen.
Rafael: Ihre Majestät.
~ Secret(Rafael, rafael_stowaway)
Zola: (surprised) Du hast eine BIENE dabei?
Rafael: (happy) Eine Königin. Bienen kosten extra.
Zola: Ich hab neunmal gebrannt. Ich gehe.
~ CharacterHideExternal(Zola, false)
-> queen

= queen
~ MusicClipPlayExternal(music_tense, 0.3)
~ BackgroundFadeExternal(1.0, 0.45, 0.8, "black")
~ ActorCreateExternal("queen", "prop")
~ ActorCreateExternal("reflection", "prop")
~ ActorSignalExternal("queen", "picture", GetTRN(emoji_sparkles))
~ ActorSignalExternal("reflection", "picture", GetTRN(emoji_sparkles))
~ ActorSetScaleExternal("queen", 0.5, 0.5, 1.0)
~ ActorSetPositionExternal("queen", 4.4, 7.0, 0.0)
Rafael: Lampen aus. Sie ist golden. Im Dunkeln sehen wir sie.
~ Mirrored()
Narrator: Da. Ein Funke, links. Und noch einer, rechts. Das Glas zeigt Ihnen zwei Königinnen.
Oksana: (thinking) Der Wind kommt von vorn. Sie treibt nach hinten. Das ist Physik, Physik kann ich.
Rafael: Sie treibt nicht. Sie sucht Gesellschaft.
Oksana: (happy) Oh! Dann fliegt sie geradewegs nach links. Da bin ich mir ganz sicher.
Narrator: Über Oksana und die Liebe wissen inzwischen alle Bescheid. Alle Köpfe drehen sich nach rechts.
Tomas: (surprised) ...
~ ActorSignalExternal("queen", "picture", GetTRN(image_queen))
~ ActorSetScaleExternal("queen", 0.35, 0.35, 1.0)
~ temp held = GetScreenOrientationExternal()
{ held == "Landscape":
	~ ActorSetPositionExternal("queen", 14.6, 3.5, 0.0)
- else:
	~ ActorSetPositionExternal("queen", 13.4, 5.4, 0.0)
}
~ ActorSetVisibleExternal("reflection", false)
Tomas: (surprised) Mit einer Note von... Füschen.
~ ActorSetVisibleExternal("queen", false)
Rafael: (surprised) Sie sitzt auf dem Schnurrbart. Nicht ausatmen. Jemand muss sie höflich bitten.
* { basket ? basket_cake } [Den Kuchen hochhalten]
	~ found_queen = true
	~ Love(Tomas, 6)
	~ Love(Rafael, 4)
	Narrator: Sie erwägt den Kuchen. Sie erwägt den Schnurrbart. Es dauert länger, als Tomas lieb ist.
	Narrator: Sie nimmt Kuchen.
* [„Eure Majestät“ flüstern]
	~ found_queen = true
	~ Love(Tomas, 4)
	~ Love(Rafael, 7)
	Narrator: Sie flüstern es, und Sie meinen es so. Die Königin betritt Ihren Finger, als wäre er ein roter Teppich.
* [Warten]
	~ found_queen = true
	~ Love(Rafael, 8)
	~ Learn(Rafael, rafael_patience)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=3
	Narrator: Sie warten. In diesem Wagen hat das noch nie jemand mit Absicht getan.
	Narrator: Dann sitzt ein kleines Gewicht auf Ihrem Ärmel und wäscht sich das Gesicht.
* [Den Honig öffnen #requires=trn:game:1:data:item:honey]
	~ found_queen = true
	~ Love(Rafael, 10)
	~ Love(Tomas, 4)
	Rafael: (surprised) Der ist von ihrem eigenen Dach.
	Narrator: Das weiß sie auch. Sie ist zu Hause, bevor der Deckel ab ist.
* [Pusten]
	~ Love(Tomas, -4)
	~ Love(Oksana, 3)
	Narrator: Sie pusten. Der Schnurrbart teilt sich wie ein Weizenfeld. Ihre Majestät reist im eigenen Wagen ab.
	Narrator: Eine Minute später findet Rafael sie schlafend in der Streichholzschachtel. Sie war nur spazieren.
	Rafael: (happy) Das macht sie manchmal. Ich gerate jedes Mal in Panik. Innerlich.
- ~ Sparks()
{ found_queen:
	~ DbSaveExternal("story.queen", "true")
}
Tomas: (happy) Ich bin schon schlechter geküsst worden.
~ Curtain()
-> choose_blanket

= choose_blanket
Narrator: Die Lampen bleiben aus. Mira ist beim Pferd, Tomas spült seinen Schnurrbart, und Zola geht noch immer.
Narrator: Es gibt acht Decken und nur vier Ecken. Zu wem setzen Sie sich? # choices-ui=grid # grid-tab=faces
+ [Robin #character=Robin]
	~ Under(Robin, "Robin")
	-> with_robin
+ [Jun #character=Jun]
	~ Under(Jun, "Jun")
	-> with_jun
+ [Oksana #character=Oksana]
	~ Under(Oksana, "Oksana")
	-> with_oksana
+ [Rafael #character=Rafael]
	~ Under(Rafael, "Rafael")
	-> with_rafael

= with_robin
Robin: (embarrassed) Es ist dunkel, es gibt keine Gesichter, und mir fällt trotzdem nichts ein. Das ist neu.
{ basket ? basket_candle:
	Player: (happy) Ich hab eine Kerze. Und keine Streichhölzer.
	Robin: (happy) Perfekt. Lass sie genau so.
}
{ tape == "mine":
	Robin: (embarrassed) Du hast gesagt, dass du es warst. Vor allen, mit einer Zahnbürste. Mir ist ein Mikrofon runtergefallen.
- else:
	Robin: (embarrassed) Den ganzen Tag hat mich niemand nach dem Band gefragt. Und zwar sehr laut.
}
Robin: (thinking) Ich hab es dabei. Dürfte ich nicht. Es gehört dem Sender.
Narrator: Ein Kassettenrekorder. Ein Klicken. Regen, sehr viel Regen, und dann Sie. Ein Jahr jünger und ohne Münzen.
Player: (sad) „...etwas Langes, bitte. Es ist für jemanden, der gleich geht.“ # thought=true # dialogue-ui=Thought
{ caller == "hidden":
	Robin: Du hast gesagt, du hast eine gewöhnliche Stimme. Ich hab mir das vierhundertmal angehört. Hast du nicht.
- else:
	Robin: Ich hab mir das vierhundertmal angehört. Beruflich. Die ersten zwei Male.
}
~ Secret(Robin, robin_caller)
Robin: (thinking) Nach halb vier fuhr in der Nacht nur noch ein Zug. Dieser. Ich dachte: Wer den verpasst hat, will ihn noch kriegen.
Robin: (sad) Also bin ich eingestiegen. Weil du elf Sekunden geatmet hast. Solltest du wissen. Ist ein bisschen viel.
* [Es ist eine Menge. Spiel es noch mal.]
	~ caller = "told"
	~ Dare()
	~ Love(Robin, 22)
	Narrator: Beim zweiten Mal klingt es wie jemand, der geblieben ist.
* [Ich hatte vorher neun andere Sender angerufen]
	~ caller = "told"
	~ Love(Robin, 16)
	Robin: (happy) Auf welchem Platz war ich?
	Player: (flirty) Auf dem letzten. Du bist rangegangen.
* [Mach es aus. Ich bin hier.]
	~ caller = "told"
	~ Dare()
	~ Love(Robin, 24)
	Narrator: Ein Klicken. Kein Regen. Nur Sie beide, live.
- Robin: (thinking) Im Studio gibt es eine rote Lampe. Wenn sie brennt, zählt alles, was man sagt.
Narrator: Robin blickt auf. Der ganze Himmel ist von Grün zu Rot gewechselt, nur an einem Rand.
Robin: (surprised) Also BITTE.
* [Dann sag etwas, das zählt]
	~ Love(Robin, 8)
	Robin: (flirty) „Warte.“
	Narrator: Es ist eine kurze Sendung. Sie gewinnt in dem Jahr sämtliche Preise.
* [Sag nichts. Elf Sekunden lang.]
	~ Love(Robin, 8)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=3
	Narrator: Es kommt kein Akkordeon.
- -> compass

= with_jun
~ Meet(Jun, observation_car)
Jun: Tunnel in vierzig Sekunden. Dann ist der Himmel weg, für neunzehn.
{ basket ? basket_blanket:
	Narrator: Sie teilen sich die gute Decke. Er bleibt auf seiner Hälfte, als wäre sie ein Radweg.
}
Player: (thinking) Zählst du auch mal nicht?
Jun: (sad) Einmal. Mit dreizehn. Großer Saal. Zweiter Satz.
~ ActorAllSetActiveExternal(false)
~ AudioClipPlayExternal(sound_whoosh)
Narrator: Der Tunnel. Kein Himmel, keine Gesichter. Im Dunkeln redet er schneller und leiser.
Jun: (sad) Ich war der Junge mit der Geige. Der von der Keksdose. Meine Mutter hat die Dosen noch.
Jun: (neutral) Ich hab gesagt: du oder ich. Zu der Geige. In Takt neunzig hab ich sie hingelegt und bin durch die Flöten raus.
~ ActorAllSetActiveExternal(true)
~ Secret(Jun, jun_last_concert)
Jun: (surprised) Neunzehn. Da ist der Himmel.
* [Was hat die Geige gesagt?]
	~ Love(Jun, 18)
	Jun: (happy) Sie hat es gefasst aufgenommen. Sie liegt im Fundbüro, drei Türen weiter. Ich hab nicht nachgesehen. Zweimal.
* [Was stand in Takt einundneunzig?]
	~ Dare()
	~ Love(Jun, 24)
	Narrator: Er denkt nach. Seine linke Hand spielt es schon, auf der Decke.
	Jun: (surprised) ... Eine Pause. Da war eine Pause. Ich hätte einfach warten können.
* { playerJob == "PLAYER_JOB_TUNER" } [Sie ist verstimmt. Ich hab sie klappern hören.]
	~ Love(Jun, 26)
	Jun: (angry) Sie ist WAS? Wer legt denn eine Geige neben eine Heizung? Welche Tür?
- Player: (thinking) Warum ein Fahrrad?
Jun: (thinking) Man ist allein, man ist schnell, und keiner klatscht.
~ Learn(Jun, jun_dumplings)
Jun: (happy) Und wegen der Teigtaschen. Ich kenne jede Stadt an ihren Teigtaschen. Aber keine einzige Kathedrale.
* [Ich hätte geklatscht]
	~ Love(Jun, 6)
	Jun: (embarrassed) Leise?
	Player: (happy) Mit einer Hand. Die andere friert.
* [Zeig mir die Teigtaschen]
	~ Love(Jun, 6)
	Narrator: Er malt Ihnen mit dem Finger eine Stadt auf die Decke. Sie besteht aus Hügeln, Dampf und Linkskurven.
- Jun: (embarrassed) Das waren sechs Minuten. Es kam mir vor wie vier. Ich weiß nicht, was ich mit den anderen zwei machen soll.
-> compass

= with_oksana
~ Meet(Oksana, observation_car)
Oksana: (happy) Rutsch mal. Ich muss den ganzen Himmel sehen. Oh, schau ihn dir an, er hat keine Ahnung, dass wir da sind.
{ basket ? basket_soup:
	Narrator: Sie gießen Suppe aus der Thermoskanne ein. Gegen jeden Rat ist sie das Beste, was Oksana heute hatte.
}
Player: (thinking) Warum Fernsehen?
Oksana: (happy) Weil die Leute mich ansehen und denken: Sie weiß, was kommt. Das ist so schön. Das stimmt so gar nicht.
Oksana: (thinking) Einmal habe ich dem ganzen Land Sonne versprochen, für einen Samstag.
~ Secret(Oksana, oksana_wedding)
Oksana: (sad) Es war meine Hochzeit. Es hat geregnet. Und er hatte einen anderen Wetterbericht gesehen.
* [Warst du sehr nass?]
	~ Love(Oksana, 20)
	Oksana: (happy) Klatschnass! Das fragt nie jemand. Ich habe mit dem Caterer getanzt. Es war ein gutes Fest.
	~ Learn(Oksana, oksana_optimism)
* [Selber schuld. Es ist ein gutes Kleid.]
	~ Love(Oksana, 16)
	Oksana: (flirty) Die Punkte sind Hagel, freundlich betrachtet. Du hast einen Blick für Niederschlag.
	~ Learn(Oksana, oksana_polka_dots)
* [Und ich? Was sagst du mir voraus?]
	~ Dare()
	~ Love(Oksana, 24)
	Narrator: Sie sieht Sie lange an. Sie leckt an einem Finger und hält ihn in die Luft.
	Oksana: (embarrassed) Du und ich? Nichts. Überhaupt keine Chance. Null Prozent.
	Player: (surprised) Null?
	Narrator: Damit hatte sie noch kein einziges Mal recht. Es fällt Ihnen beiden im selben Moment ein.
- Player: (thinking) Was machst du, wenn du danebenliegst?
Oksana: (neutral) Ich gehe am nächsten Tag wieder hin. Das ist der ganze Beruf. Guten Abend, ich lag falsch, und so wird es morgen.
* [Das ist ganz schön mutig]
	~ Love(Oksana, 6)
	Oksana: (embarrassed) Das meiste ist Haarspray.
* [Guten Abend]
	~ Love(Oksana, 8)
	Oksana: (surprised) Oh. Guten Abend. Ich lag... hm. So wird es morgen.
- Narrator: Über Ihnen wird das Grün an den Rändern rosa. Oksana erklärt es nicht. Bei ihr ist das praktisch ein Kuss.
-> compass

= with_rafael
~ Meet(Rafael, observation_car)
Rafael: ...
Player: (thinking) Schläfst du?
Rafael: Nein. Ich gucke mit geschlossenen Augen. Probier mal.
{ basket ? basket_cards:
	Narrator: Sie spielen Karten. Er hat zwei Zweien. Sie haben fünf Asse. Er gewinnt, indem er Sie ansieht.
}
Rafael: (neutral) Ich hatte neun Dächer. Dann wollte das Grand Hotel da oben einen Pool.
~ Learn(Rafael, rafael_rooftops)
Rafael: Ich habe gesagt: die Bienen oder ich. Sie haben beide nicht behalten. Es ist ein sehr blauer Pool.
* [Also hast du die Königin mitgenommen]
	~ Love(Rafael, 18)
	Rafael: (sad) Eine ganze Stadt passt in eine Streichholzschachtel. Es muss nur die Richtige drinsitzen.
* [Wo möchte sie denn wohnen?]
	~ Love(Rafael, 22)
	Rafael: (surprised) Das habe ich sie nie gefragt. Ich habe ein gutes Dach gesucht. Vielleicht mag sie ja einen Garten.
* [Auch die Augen schließen]
	~ Dare()
	~ Love(Rafael, 24)
	~ Learn(Rafael, rafael_naps)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2.5
	Narrator: Mit geschlossenen Augen ist der Zug riesig. Seine Hand auch. Wer von Ihnen sich bewegt hat, ist nicht ganz klar.
- Player: (thinking) Was macht sie da drin den ganzen Tag? Im Dunkeln?
Rafael: (thinking) Sie summt. Dann wissen die anderen, dass alles gut ist. Die sehen sie ja auch nicht.
* [Wie Robin]
	~ Love(Rafael, 5)
	~ Love(Robin, 3)
	Rafael: (happy) Ja. Aber nicht weitersagen. Sonst macht Robin es noch mit Absicht.
* [Summ mal was]
	~ Love(Rafael, 8)
	Narrator: Er summt. Es ist ein einziger Ton. Sie hatten gar nicht gemerkt, wo Ihre Schultern waren.
- Rafael: (flirty) Das ging schnell. Für mich. Wir kennen uns erst seit gestern.
-> compass

= compass
{ supper_with != glass_with and not two_glasses:
	-> two_glasses
}
-> needle

// Who had supper with the player comes looking for them.
= two_glasses
~ AudioClipPlayExternal(sound_clink)
Narrator: Dann kommt eine Taschenlampe, und dahinter jemand, der Sie gesucht hat.
{ supper_with:
- Robin:
	Robin: (sad) Ich hab eine Stunde lang mit einer leeren Decke geredet. Das ist mein Beruf. Es war trotzdem anders.
- Mira:
	Mira: (neutral) Ich hatte dir eine Ecke glatt geschliffen. Egal. Ist nur Holz.
- Tomas:
	Tomas: (sad) Ich habe zwei Gläser mitgebracht. Wie ich sehe, habe ich mich verzählt.
- else:
	Zola: (angry) Ich hab einen Doppelknoten für zwei gemacht. Weißt du, was das für eine ist? Ein Knoten.
}
-> miscounted

= miscounted
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=1.5
* (went) [Mit {supper_name} gehen]
	~ Love(supper_with, 10)
	~ Love(glass_with, -24)
	Narrator: Sie stehen auf. Der warme Platz unter der Decke bleibt, wo er ist. {glass_name} sagt nichts und faltet sie zusammen.
* (stayed) [Bleiben, wo ich bin]
	~ Love(glass_with, 6)
	~ Love(supper_with, -24)
	Narrator: {supper_name} nickt und macht die Lampe aus. Die Schritte hört man noch lange.
* [Hier ist Platz für drei]
	~ Dare()
	~ Love(supper_with, -9)
	~ Love(glass_with, -9)
	Narrator: Es ist Platz für drei. Für ein einziges Wort ist keiner mehr.
- -> needle

= needle
~ temp other = Robin
{ glass_with != Robin:
	~ other = glass_with
- else:
	~ other = supper_with
}
{ other != Robin:
	Narrator: Ich habe ein Instrument gekauft. Es sollte Norden finden. # dialogue-ui=MeridianVoice
	~ LoveTriangleOpenExternal(other, observation_car)
	Narrator: Es findet offenbar Sie, und zwar zweimal. Ich werde mein Geld zurückverlangen. # dialogue-ui=MeridianVoice
- else:
	Narrator: Ich habe ein Instrument, das zeigt, zwischen wem Sie schwanken. Es zeigt nur „Robin“. Ich glaube, es ist kaputt. # dialogue-ui=MeridianVoice
	~ Love(Robin, 5)
}
-> label

= label
~ Place(corridor, (Player, Jun, Rafael))
~ Gerald()
~ MusicClipPlayExternal(music_tender, 0.3)
{ miscounted.went and supper_with == Mira:
	Narrator: Ein Uhr früh. Neben einem Pferd bleibt Mira stehen. Im Mantel. Den trug sie schon den ganzen Abend.
- else:
	Narrator: Ein Uhr früh. Auf dem Weg zu Ihrem Abteil begegnen Sie einem Pferd. Neben dem Pferd sitzt Mira, im Mantel.
}
{ miscounted.stayed and supper_with == Mira:
	Mira: (neutral) Du hast da Fussel am Ärmel. Von einer anderen Decke.
}
{ love_mira >= 14:
	Mira: (thinking) Ich wollte es dir sagen. Ich hab an ihm geübt. Er ist eingeschlafen.
- else:
	Narrator: Sie setzt gerade zu „alles bestens“ an. Da fällt das Schild von Geralds Sattel, mit der Schrift nach oben.
	Mira: (sad) Verräter.
}
Narrator: Auf dem Schild steht: Haltepunkt Sorrel. Bahnhofshalle. Pferd Nummer acht.
Mira: In der Halle steht ein Karussell. Sieben Pferde und eine Lücke. Vor neunzig Jahren hat ihn da jemand rausgestohlen.
Mira: (sad) Ich hab den Bolzen, der ihm passt. Und eine Rückfahrkarte ab Sorrel. Die hab ich vor der Hinfahrkarte gekauft.
~ Secret(Mira, mira_return_ticket)
Player: (thinking) Also ging es nie um den Stuhl.
Mira: (neutral) Ich steige aus, er kommt nach Hause, ihr habt eure acht Plätze. Niemand muss mutig sein. Es geht genau auf.
Player: (thinking) Ohne ihn sind es acht Stühle. Für acht Leute.
Mira: (embarrassed) Ich hab gehofft, dass keiner nachzählt.
* [Das hättest du doch einfach sagen können]
	~ Love(Mira, 8)
	Mira: (thinking) Wenn ich etwas sage, kommen die Leute mit. Oder sie kommen nicht mit. Ich hab beides ausprobiert.
* [Schaff es in elf Minuten, und steig wieder ein]
	~ Love(Mira, 12)
	~ Dare()
	Mira: (surprised) Treppe runter, durch die Halle, acht Bolzen, wieder rauf? Mit einem Pferd? Das ist unmöglich.
* [Ich will nicht, dass du aussteigst]
	~ Love(Mira, 16)
	~ Dare()
	Narrator: Sie hält sich an Geralds Ohr fest. Es hat neunzig Jahre gehalten. Es hält auch jetzt.
	Mira: (sad) So etwas sagt man nicht zu jemandem, der schon den Mantel anhat.
- Narrator: Eine Abteiltür geht auf. Dann noch eine. Dann, etwas außer Atem, alle anderen.
Robin: (embarrassed) Wir haben nicht gelauscht. Die Wände sind dünn. Wir haben gelauscht.
Jun: (surprised) Das ist DEINE Karte? Ich hatte Pfeile zu allen, nur nicht zu dir!
{ horse_sits == "no":
	Zola: (embarrassed) Das mit dem Stuhl nehmen wir zurück. Wir beide.
}
Mira: (sad) Wir halten nur elf Minuten.
Jun: (happy) Elf Minuten sind mein BERUF.
Zola: (happy) Ich brauche ein Seil, zwei Freiwillige und eine bessere Idee.
Rafael: (happy) Ich bin wach.
Narrator: In dreißig Dienstjahren habe ich noch nie einen Zug warten lassen. # dialogue-ui=MeridianVoice
~ ActorDestroyExternal("gerald")
~ MusicFadeOutExternal(1.0)
-> sorrel_halt

=== function Pack(thing)
{ basket ? thing:
	~ basket -= thing
- else:
	~ basket += thing
}

=== function Under(who, name)
~ glass_with = who
~ glass_name = name
~ CameraZoomExternal(0.2, 0.8, "InOutQuad")

// The window shows the queen a second time, the other way round.
=== function Mirrored()
{ ActorExistsExternal("queen") and ActorExistsExternal("reflection"):
	~ temp x = ActorGetPositionXExternal("queen")
	~ ActorSetPositionExternal("reflection", 24.6 - x, ActorGetPositionYExternal("queen"), ActorGetPositionZExternal("queen"))
	~ ActorSetScaleExternal("reflection", 0 - ActorGetScaleXExternal("queen"), ActorGetScaleYExternal("queen"), ActorGetScaleZExternal("queen"))
	{ ActorGetActiveExternal("reflection") == false:
		~ ActorSetActiveExternal("reflection", true)
	}
}

// The queen flies off, with a few sparks behind her ...
=== function Sparks()
{ ActorExistsExternal("queen"):
	~ ActorSetPositionExternal("queen", 4.6, 2.0, 0.0)
	~ ActorSetVisibleExternal("queen", true)
	~ spark = ActorCreateRandomExternal("prop")
	~ ActorSignalExternal(spark, "picture", GetTRN(emoji_sparkles))
	{ ActorGetParentExternal(spark) != "queen":
		~ ActorSetParentExternal(spark, "queen")
	}
	~ ActorSetRelativePositionExternal(spark, 5.0, -2.0, 0.0)
}

// ... and then the stage.
=== function Curtain()
{ ActorExistsExternal("queen"):
	{ ActorGetVisibleExternal("queen"):
		~ ActorSetVisibleExternal("queen", false)
	}
	~ ActorDestroyExternal(spark)
	~ ActorDestroyExternal("queen")
	~ ActorDestroyExternal("reflection")
}
~ BackgroundFadeExternal(0.45, 1.0, 0.8, "black")

// So nennt sie der Schaffner.
=== function Called(who)
{ who:
- Tomas: ~ return "Tomas"
- Jun: ~ return "Jun"
- Oksana: ~ return "Oksana"
- Rafael: ~ return "Rafael"
}
~ return "Zola"
