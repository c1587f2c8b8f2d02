// Every screen of a chapter with as much on it as the season ever puts there, in three languages.
VAR basket = ()
LIST BASKET = cake, blanket
-> tour

=== function T(en, de, ja)
{ LANGUAGE:
- "de": ~ return de
- "ja": ~ return ja
}
~ return en

=== tour
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ EpisodeSetExternal(episode_1)
~ ChapterSetExternal(chapter_2)
~ Know(Robin)
~ Know(Mira)
~ Know(Tomas)
~ Know(Zola)
~ Know(Jun)
~ Love(Robin, 62)
~ Love(Mira, 31)
~ Love(Zola, 44)
~ Love(Tomas, -40)
~ Love(Jun, 12)
~ LocationSetExternal(dining_car)
~ on_left = (Player, Robin)
Robin: (embarrassed) {T("Just don't go quiet on me. After eleven seconds of nothing, I start hearing an accordion. It's a tape. It's at work.", "Nach halb vier fuhr in der Nacht nur noch ein Zug. Dieser. Ich dachte: Wer den verpasst hat, will ihn noch kriegen.", "あの夜、三時半のあとに街を出た列車は一本だけ。これだよ。乗り遅れた人は、いつか乗りたくなると思ってた。")}
Oksana: (neutral) {T("The next day I say good evening again. That is the whole job. Good evening, I was wrong, and here comes tomorrow.", "Da bist du ja! Ich bin in fünf Minuten auf Sendung, und ich kann das keiner Wand erzählen! Ich brauche ein Gesicht!", "次の日も行って、こんばんはって言うの。仕事はそれだけ。こんばんは、はずれました、では明日のお天気です。")}
Player: (thinking) {T("Half a city falls asleep to that voice. I'm the only one who has seen it sleep.", "Bei dieser Stimme schläft die halbe Stadt ein. Nur ich habe sie schlafen sehen.", "街の半分が、あの声で眠りにつく。眠っているところを見たのは、わたしだけ。")} # thought=true # dialogue-ui=Thought
Mira: (flirty) {T("Don't you dare ring that bell. Now you are supposed to say something.", "Läute bloß nicht mit dieser Glocke. Jetzt müsstest eigentlich du etwas sagen.", "その鐘、鳴らさないでね。今度は、あなたが何か言う番。")}
* [{T("And since then you've been listening to everybody else", "Für mich hat noch nie jemand einen Zug aufgehalten", "それからずっと、ほかの人の話を聞いてきたんですね")}]
* [{T("Would you like to sit here tomorrow, too?", "Vielleicht will sie, dass du noch draußen bleibst", "それでも、トーストをかじる音を隣で聞きたい")}]
* [{T("Unlock the wall", "Die Wand aufschließen", "壁の鍵を開ける")} #requires=trn:game:1:data:item:key]
- Narrator: {T("Twenty-two ten. The dining car is shut after an incident with a ladle. There will be a picnic under the glass roof.", "Er öffnet seine Brusttasche. Darin ist eine Streichholzschachtel. Darin liegt ein sehr kleines, sehr leeres Kissen.", "窓辺では、トマス様がオクサナ様にお水を注いでおいでです。絶対うまくいかない、と言われて、かつてないほど希望に満ちたお顔です。")}
~ LocationSetExternal(observation_car)
Narrator: {T("Attention, please. This is your Conductor. We are departing on time.", "Achtung, bitte. Hier spricht Ihr Schaffner. Wir fahren pünktlich ab.", "ご案内いたします。車掌でございます。当列車は、定刻どおりに発車いたします。")} # dialogue-ui=MeridianVoice
~ Learn(Robin, robin_bad_jokes)
Robin: (happy) {T("Because the walls are thin and I've forgotten the ending.", "Weil die Wände dünn sind und ich das Ende vergessen hab.", "壁が薄いのと、オチを忘れたので。")}
~ ItemForcePurchaseExternal(item_ticket)
Robin: (happy) {T("Do you still have it?", "Hast du sie noch?", "まだ、持ってる？")}
* [{T("Show the ticket", "Die Fahrkarte zeigen", "切符を見せる")} #requires=trn:game:1:data:item:ticket]
* [{T("Which one?", "Welche?", "どれのこと？")}]
- Robin: (happy) {T("Robin here. This is a cupboard, I think. With a microphone in it.", "Die Orgel ist kaputt, darum kommt jetzt das lange Lied. Für jemanden, der gleich geht. Du weißt, dass du gemeint bist.", "オルガンが壊れてるので、いちばん長い曲を。これから去っていく人に。誰のことか、わかるよね。")} # speaker=outside
Narrator: {T("There are eight blankets and only four corners. Who do you sit down with?", "Es gibt acht Decken und nur vier Ecken. Zu wem setzen Sie sich?", "毛布は八枚、隅は四つしかございません。どなたと、お座りになりますか？")} # choices-ui=grid # grid-tab=faces
+ [Robin #character=Robin]
+ [Mira #character=Mira]
+ [Tomas #character=Tomas]
+ [Zola #character=Zola]
- -> pack

= pack
Narrator: {T("Take what you can carry without being seen.", "Nehmen Sie, was Sie ungesehen tragen können.", "見つからずに持てる分だけ、お取りください。")} # choices-ui=list-selector
+ [BASKET_SOUP #selected={basket ? cake:true|false}]
	~ Pack(cake)
	-> pack
+ [BASKET_BLANKET #selected={basket ? blanket:true|false}]
	~ Pack(blanket)
	-> pack
+ [BASKET_CAKE #selected=false]
	-> pack
+ [BASKET_CANDLE #selected=false]
	-> pack
+ [BASKET_CARDS #selected=false]
	-> pack
+ { basket } [. #close-active=true]
	-> beside

= beside
~ RosterAddListExternal((Robin, Mira, Tomas, Zola, Player), "")
~ RosterShowExternal()
Mira: (happy) {T("He's booked.", "Er ist vergeben.", "もう予約済み。")}
~ DramaMeterEmojiSetExternal(emoji_blush, T("Is that so?", "Ach wirklich?", "そうなの？"))
~ DramaMeterShowExternal(Robin, true)
Robin: (happy) {T("Much better. You have kind eyes. I can say that to a wall.", "Viel besser. Du hast freundliche Augen. Einer Wand kann ich das sagen.", "ずっといい。やさしい目だね。壁になら、言える。")}
~ Love(Robin, 12)
Robin: (flirty) {T("Did I say that out loud?", "Hab ich das laut gesagt?", "声に出てた？")}
~ DramaMeterShowExternal(Robin, false)
~ RosterHideExternal()
~ EmojiBombPlayExternal(emoji_love)
Oksana: (happy) {T("Oh, that's a high. That's a proper area of high pressure.", "Oh, das ist ein Hoch. Ein richtiges, ausgewachsenes Hoch.", "あら、高気圧。本物の、りっぱな高気圧よ。")}
~ EmojiBombStopExternal()
~ LoveLeaderboardOpenWithBackgroundExternal((Robin, Mira, Tomas, Zola, Jun, Oksana, Rafael), dining_car, "ranking")
~ LoveTriangleOpenExternal(Tomas, observation_car)
~ TutorialAddExternal("AchievementTutorialTitle", "AchievementTutorialDescription", image_tutorial_love)
~ TutorialAddExternal("ItemTutorialTitle", "ItemTutorialDescription", image_tutorial_love)
~ TutorialShowExternal()
Narrator: {T("Please hold on.", "Bitte gut festhalten.", "おつかまりください。")}
~ DbSaveExternal("story.aboard", "true")
Narrator: {T("That is an achievement.", "Das ist eine Leistung.", "それは、実績でございます。")}
~ Meet(Mira, dining_car)
~ PresentationShowExternal(Robin, dining_car, Mira)
Mira: (happy) {T("Both of us.", "Wir beide.", "ふたりで。")}
-> END

=== function Pack(thing)
{ basket ? thing:
	~ basket -= thing
- else:
	~ basket += thing
}
