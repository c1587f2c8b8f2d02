// Chapter 3 in Japanese: the same story, line for line, as chapter-3.ink.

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
Narrator: おはようございます。当列車は、{BlobGetFloatExternal("story.notebook", "delay", 11.5)}分遅れております。理由は、牛でございます。 # dialogue-ui=MeridianVoice
Narrator: 昨夜の声はどなたか、とのお尋ねが、{asked}件ございました。うち一件は、馬からです。 # dialogue-ui=MeridianVoice
-> washbasin

= washbasin
Narrator: 七時十分。洗面台ひとつに、歯ブラシが八本。おひとり二分です。お客様が角を曲がると、話し声がやみました。
Zola: (neutral) スープの話だよ。
Jun: (thinking) テープの話。誰かが十一秒、息をしてる。計った。
Oksana: (happy) きっと、うまくいったのよ！
Narrator: どなたも、お客様をご覧になりません。いっせいに。
* [あれ、わたし]
	~ tape = "mine"
	~ caller = "told"
	~ Dare()
	~ Love(Oksana, 7)
	~ Learn(Player, player_honesty)
	Oksana: (embarrassed) まあ！　うまくいった、なんて言っちゃったわ！
	Player: (happy) たどり着いたのが、ここ。歯ブラシを持って。
	Narrator: 通路の突き当たり、壁の向こうで、何かが倒れました。マイクのような音です。
* [ジュン、二分あげるから、計るのやめて]
	~ tape = "hushed"
	~ Love(Jun, 7)
	~ Learn(Jun, jun_on_time)
	Jun: (surprised) 時間をもらったの、初めてだ。書きこむ欄がない。
* [窓から顔を出して、歯を磨く]
	~ tape = "fled"
	~ Love(Zola, 7)
	~ DeviceVibrateExternal()
	Zola: (happy) いい逃げ方だ。あたしのベルトにつかまってな。違う、青いほう。耐荷重つきだよ。
	Narrator: 一頭の牛が、一部始終を見送ります。お客様を見るのは二度目です。聞きたいことがあるようです。
- { BlobGetBoolExternal("story.notebook", "snores", false) == false and BlobGetIntExternal("story.notebook", "Soup", 0) < 3:
	Narrator: ちなみに、いびきは、かいておられません。ふさわしい折に申し上げるつもりでした。今がその折です。
}
~ BlobDeleteExternal("story.notebook")
Zola: (angry) 暖房の上に櫛がある。ちっちゃいの。イニシャル入りだよ。
Tomas: (embarrassed) 口ひげ用です。そっと置いてください。
~ Learn(Tomas, tomas_moustache)
Jun: ラファエルの二分、もう十七分たってる。
Narrator: 扉の向こうから、急いでいない方の音がいたします。
Oksana: (happy) 通路のお天気です。湿りがち。ところにより、トマスでしょう。
-> noon

= noon
~ Place(dining_car, Player)
Narrator: 正午。昼食は「スープ、ふたたび」。その前に、サングラスのロビン様。背筋を伸ばしたまま、ぴくりとも動きません。
Narrator: 眠っておいでです。スープも眠っております。手の下に、テープが一本。「再生禁止」。ずいぶん、再生されたようです。
* [カーテンを閉めてあげる]
	~ Love(Robin, 7)
	~ Learn(Player, player_kindness)
	Narrator: カーテンをお引きになります。サングラスの下で、何かが、昼間を手放しました。
	Robin: (thinking) ……続いて、海上の予報です…… # thought=true # dialogue-ui=Thought
	Narrator: 最後まで、お聞きになりました。おおむね並。ときどき、良好です。
* [座って、話しているふりをする]
	~ Love(Robin, 8)
	Narrator: うなずき、何もないのにお笑いになります。遠目には、車内でいちばん、にぎやかなお席です。
	Narrator: 半時間ののち、ロビン様は、すばらしい会話のさなかに目を覚まされました。
	Robin: (surprised) ……勝った？
	Player: (happy) ぎりぎりで。
* [頭に、丸パンをのせてみる]
	~ Love(Robin, 5)
	~ Learn(Player, player_mischief)
	Narrator: トンネルまで、のっておりました。ロビン様は、眠ったまま受け止めます。ジュン様が、手帳に何か書いておいでです。
- Player: (thinking) 街の半分が、この声で眠る。その声が眠るところを、見てしまった。 # thought=true # dialogue-ui=Thought
-> quarrel

= quarrel
~ Place(corridor, (Player, Jun))
Narrator: 午後三時。皆様、お昼寝中です。通路の時計だけが、起きております。
Rafael: あれ、止めてもらえるかな。眠れないのが、いるんだ。
Jun: (surprised) 止める？　この列車で、話が合うのはあいつだけなのに！
Rafael: (thinking) 長旅だったからね、彼女。
* [時計を止める]
	~ corridor_clock = "stopped"
	~ Love(Rafael, 8)
	~ Love(Jun, -6)
	Narrator: たいへんな静けさです。
	Jun: (sad) これで、話の合うやつがいなくなった。
* [そのままにする]
	~ corridor_clock = "ticking"
	~ Love(Jun, 8)
	~ Love(Rafael, -6)
	Jun: (happy) 助かった。鳴らない音が、聞こえるところだった。
	Rafael: (sad) じゃあ、歌ってあげるよ。午後じゅう。
- -> telegram

= telegram
~ Place(corridor, Player)
~ CharacterOutfitSetExternal(Tomas, "Default")
~ MusicClipPlayExternal(music_tense, 0.3)
Narrator: 四時半。小さな駅には停まりません。速度を落としますと、どなたかが、棒の先の郵便袋を差し出します。
Narrator: お客様に、電報です。読んではおりません。とても短うございます。
Player: (sad) 誰からか、わかる。 # thought=true # dialogue-ui=Thought
{ playerUltimatumValue == "got":
	Narrator: 「サイゴノチャンスダ　ソレカワタシカ　マダホンキダ」
- else:
	Narrator: 「カンガエタ　ワカッタ　カエッテコイ」
}
Tomas: (thinking) 失礼。職業柄、逆さの字が読めてしまう。よろしいですか。
Narrator: 紙を鼻の下に当て、目をお閉じになります。
Tomas: (neutral) インク。焦り。立ったまま、扉のそばで、コートを着て書いた。疑問符は、どこにもありません。
Oksana: (happy) まあ、帰ってあげて！　幸せになれるわ！　わかるのよ！　何十年も！
Narrator: 沈黙です。オクサナ様のお耳にも、届きました。
Oksana: (embarrassed) ……わたし、あっちに立ってるわね。
* [返事を書く。「イヤダ」]
	~ telegram_answer = "no"
	~ Dare()
	~ Love(Tomas, 5)
	~ Learn(Player, player_courage)
	Narrator: 三文字のお代です。ジュン様が列車の端から端まで走り、最後の窓から手渡します。一秒差で、間に合いました。
	Jun: (happy) 配達完了。
* [返事を書く。「アリガトウ」]
	~ telegram_answer = "thanks"
	~ Love(Oksana, 5)
	~ Learn(Player, player_honesty)
	Narrator: 長い下書きを、四つお消しになりました。残ったのは、本当のことです。
	Tomas: (thinking) 瓶の栓は、そう閉めるものです。
* [ポケットにしまう]
	~ telegram_answer = "pocket"
	Narrator: 重さは、ございません。一歩ごとに、お気づきになるでしょう。
* [折って、ジェラルドの帽子にする]
	~ telegram_answer = "hat"
	~ Love(Mira, 6)
	~ Learn(Player, player_mischief)
	Mira: (surprised) 似合うね。なんて書いてあるの？
	Player: (thinking) だいたい、カタカナ。
- -> cork

= cork
~ Place(corridor, (Player, Tomas))
Narrator: 六時。隣の車両で、どなたかが栓を抜きました。小さな音です。トマス様のお言葉が、途中で止まりました。
Tomas: (sad) ここに、いてくださいませんか。五分だけ。何も言わなくて結構です。
Oksana: (surprised) ここにいたの！　五分後に本番なのよ。壁に向かってなんて、無理。顔が要るの！
* [トマスのそばにいる]
	~ errand = "tomas"
	~ Love(Tomas, 10)
	~ Love(Oksana, -6)
	Narrator: 水道水のお話をなさいます。壁の向こうでは、オクサナ様が、コート掛けに晴れを約束しておいでです。
* [オクサナの「顔」になる]
	~ errand = "oksana"
	~ Love(Oksana, 10)
	~ Love(Tomas, -8)
	Oksana: (happy) こんばんは！　ああ、全然ちがう！　霧雨のところで、うなずいてくれたわ！
	Tomas: (sad) 少し、歩いてきました。列車の端まで。四往復です。
- -> evening

= evening
~ Place(observation_car, (Player, Zola))
~ MusicClipPlayExternal(music_warm, 0.3)
Zola: (thinking) ソレルのこと、調べたよ。緊急時の手引きで。専用のページがあった。
Player: なんて書いてある？
Zola: (neutral) 「やめておけ」。
Jun: (thinking) ソレルからの帰りの切符。誰が持ってるのか、計算してる。表がある。矢印つきの。
* [それで、誰になるの？]
	~ Love(Jun, 5)
	Jun: (embarrassed) ジュン。……自分のポケット、二回調べた。
	Zola: (happy) じゃあ、表を壊そう。テーブルを壊すのは、得意なんだ。
* [燃やそう]
	~ Love(Zola, 5)
	~ Love(Jun, 3)
	Zola: (happy) やっとか。そのための免許がある。
	Jun: (surprised) 火の免許って、なんだよ？
- Jun: (surprised) あれ、表は？　ここに置いたのに。ビスケットの横に。
Rafael: (thinking) あれ、表だったの？　……塩が、足りなかったよ。
-> seven_chairs

= seven_chairs
~ without_chair = Last()
~ without_name = Called(without_chair)
~ MusicClipPlayExternal(music_tense, 0.3)
Narrator: ご案内申し上げます。椅子を、もう一度数えました。八脚、馬一頭ぶんを引きまして、七脚です。 # dialogue-ui=MeridianVoice
Narrator: 順位表に従います。いちばん下は、{without_name}様。お荷物を、おまとめください。 # dialogue-ui=MeridianVoice
~ EmojiBombPlayWithTimerExternal(emoji_shock, 1.5)
{ without_chair:
- Tomas:
	Tomas: (sad) 最下位ですか。もっとひどい味も知っています。いつだったか、思い出せませんが。
- Jun:
	Jun: (sad) 表の言うとおりだった。食べさせるんじゃなかった。
- Oksana:
	Oksana: (sad) でも、残るって予報したのに！　……あ。
- Rafael:
	Rafael: (neutral) 少し、待って。いま座ったところなんだ。
- else:
	Zola: (angry) いいよ。もっといい列車からだって、降りてきたんだ。もっと速いのからもね。
}
-> whose_chair

= whose_chair
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=1.5
* [この椅子、使って]
	~ gave_chair = "given"
	~ Dare()
	~ Love(without_chair, 18)
	~ Love(supper_with, -8)
	Narrator: {without_name}様は、肺をひとつ差し出されたようなお顔です。{supper_name}様は、ずいぶん長いこと、窓の外を見ておいでです。
* [自分の椅子、気に入ってるから]
	~ gave_chair = "kept"
	~ Love(without_chair, -14)
	~ Love(supper_with, 6)
	Narrator: もっともなお言葉です。どなたも、お客様にパンを回しません。
* [そんな表、破ろう]
	~ gave_chair = "torn"
	~ Learn(Player, player_courage)
	~ Love(without_chair, 8)
	~ Love(supper_with, -4)
	Narrator: いい音がいたしました。{supper_name}様だけが、切れ端を一枚拾います。いちばん上のです。
- -> late

= late
Narrator: 二十二時十分。おたまに関する事故により、食堂車は閉鎖です。ガラスの屋根の下で、ピクニックをいたします。
-> pack

= pack
Narrator: 見つからずに運べるだけ、お持ちください。 # choices-ui=list-selector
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
+ { basket } [これで全部 #close-active=true]
	-> packed

= packed
{ LIST_COUNT(basket) > 3:
	Narrator: からから、鳴っておいでです。これほどのスプーンを抱えて、これほど無邪気に歩く方を、存じません。
	~ Learn(Player, player_mischief)
- else:
	Narrator: どなたも、何もご覧になっていません。わたくしは見ましたが、係の者ですので。
}
-> lights

= lights
Narrator: 展望車の屋根は、空でできております。今夜は、どなたかが、つけたままになさいました。緑色で、動いています。
Oksana: (surprised) 太陽風よ。太陽から来たお天気なの。鳥肌の上に、鳥肌が立ってるわ。
~ Learn(Oksana, oksana_clouds)
Jun: (thinking) どのくらい続く？
Oksana: (happy) 誰にもわからないの！
Jun: (sad) そういうの、だめなんだ。
Rafael: (surprised) 誰も、動かないで！
Narrator: この方が感嘆符をお使いになったのは、初めてでございます。
Rafael: 出ちゃった。
Zola: (thinking) 誰が？
Narrator: 胸ポケットをお開けになります。中に、マッチ箱。その中に、とても小さな、からっぽの座布団がございます。
Rafael: 女王陛下。
~ Secret(Rafael, rafael_stowaway)
Zola: (surprised) ハチを連れてきたの？
Rafael: (happy) 女王だよ。ハチは、おまけ。
Zola: あたしは九回、火だるまになってる。でも、これは帰るよ。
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
Rafael: 灯りを消して。金色だから。暗いところなら、見える。
~ Mirrored()
Narrator: いました。左に、火花がひとつ。右にも、もうひとつ。ガラスが、女王をおふたりに見せております。
Oksana: (thinking) 風は前から。後ろへ流されるはずよ。物理だもの。物理なら、得意なの。
Rafael: 流されてるんじゃない。連れを探してる。
Oksana: (happy) あら！　だったら、まっすぐ左よ。間違いないわ。
Narrator: オクサナ様と恋については、皆様、もうご存じです。お顔が、そろって右を向きました。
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
Tomas: (surprised) あひの……におひが。
~ ActorSetVisibleExternal("queen", false)
Rafael: (surprised) 口ひげに、とまってる。息を吐かないで。誰か、丁寧に頼んでみて。
* { basket ? basket_cake } [ケーキを差し出す]
	~ found_queen = true
	~ Love(Tomas, 6)
	~ Love(Rafael, 4)
	Narrator: ケーキを、ご検討です。口ひげを、ご検討です。トマス様には、少々長すぎたようです。
	Narrator: ケーキを、お選びになりました。
* [「陛下」と、ささやく]
	~ found_queen = true
	~ Love(Tomas, 4)
	~ Love(Rafael, 7)
	Narrator: とても小さく、心から。女王は、赤いじゅうたんのように、お客様の指へお進みになります。
* [待つ]
	~ found_queen = true
	~ Love(Rafael, 8)
	~ Learn(Rafael, rafael_patience)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=3
	Narrator: お待ちになります。この車両で、わざと待った方は、初めてです。
	Narrator: やがて、お袖に小さな重みが。顔を洗っておいでです。
* [はちみつの瓶を開ける #requires=trn:game:1:data:item:honey]
	~ found_queen = true
	~ Love(Rafael, 10)
	~ Love(Tomas, 4)
	Rafael: (surprised) それ、その子の屋根のだよ。
	Narrator: ご本人も、ご存じです。ふたが開ききる前に、ご帰宅なさいました。
* [息を吹きかける]
	~ Love(Tomas, -4)
	~ Love(Oksana, 3)
	Narrator: お吹きになります。口ひげが、麦畑のように割れました。陛下は、ご自分の馬車でお発ちです。
	Narrator: 一分後、ラファエル様は、マッチ箱で眠る女王を見つけます。お散歩だったようです。
	Rafael: (happy) よくあるんだ。毎回、あわてる。心の中で。
- ~ Sparks()
{ found_queen:
	~ DbSaveExternal("story.queen", "true")
}
Tomas: (happy) もっとひどいキスも、されました。
~ Curtain()
-> choose_blanket

= choose_blanket
Narrator: 灯りは、消したままです。ミラ様は馬のところ、トマス様は口ひげのすすぎ。ゾラ様は、まだ退場中です。
Narrator: 毛布は八枚、隅は四つしかございません。どなたと、お座りになりますか？ # choices-ui=grid # grid-tab=faces
+ [ロビン #character=Robin]
	~ Under(Robin, "ロビン")
	-> with_robin
+ [ジュン #character=Jun]
	~ Under(Jun, "ジュン")
	-> with_jun
+ [オクサナ #character=Oksana]
	~ Under(Oksana, "オクサナ")
	-> with_oksana
+ [ラファエル #character=Rafael]
	~ Under(Rafael, "ラファエル")
	-> with_rafael

= with_robin
Robin: (embarrassed) 暗くて、顔も見えないのに、言うことが出てこない。こんなの、初めてだ。
{ basket ? basket_candle:
	Player: (happy) ろうそくならある。マッチはないけど。
	Robin: (happy) 完璧。そのままにしておいて。
}
{ tape == "mine":
	Robin: (embarrassed) 自分だって、言ったよね。みんなの前で、歯ブラシを持って。こっちは、マイクを落とした。
- else:
	Robin: (embarrassed) 今日は一日、誰もテープのことを聞かなかった。ものすごく、わざとらしく。
}
Robin: (thinking) 持ってきた。いけないんだけど。局の備品だから。
Narrator: 録音機です。かちり。雨。たくさんの雨。それから、お客様の声。一年若く、小銭を切らしています。
Player: (sad) 「……何か、長い曲を。もうすぐ、いなくなる人に」 # thought=true # dialogue-ui=Thought
{ caller == "hidden":
	Robin: ありふれた声だって、言ったよね。これ、四百回聴いた。ありふれてないよ。
- else:
	Robin: これ、四百回聴いた。仕事で。はじめの二回は。
}
~ Secret(Robin, robin_caller)
Robin: (thinking) あの夜、三時半より後に出た列車は一本だけ。これだよ。逃した人は、いつか乗りに来るんじゃないかって。
Robin: (sad) だから、乗った。君が黙って息をしてた、十一秒のせいで。言っておかなきゃと思って。ちょっと、重いよね。
* [かなり重い。もう一回、聴かせて]
	~ caller = "told"
	~ Dare()
	~ Love(Robin, 22)
	Narrator: 二度目は、残った人の声に聞こえます。
* [先に、九つの局にかけたんだ]
	~ caller = "told"
	~ Love(Robin, 16)
	Robin: (happy) 何番めだった？
	Player: (flirty) 最後。出てくれたのが、そこ。
* [止めて。本人が、ここにいる]
	~ caller = "told"
	~ Dare()
	~ Love(Robin, 24)
	Narrator: かちり。雨はやみました。おふたりの、生放送です。
- Robin: (thinking) スタジオには、赤いランプがあるんだ。ついてるあいだは、言ったことが全部、残る。
Narrator: ロビン様が見上げます。空の緑が、片側だけ、端から赤く染まってゆきます。
Robin: (surprised) うそ、ここで？
* [じゃあ、残ることを言って]
	~ Love(Robin, 8)
	Robin: (flirty) 「待って」。
	Narrator: 短い番組でございます。その年の賞を、総なめにいたしました。
* [何も言わない。十一秒間]
	~ Love(Robin, 8)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=3
	Narrator: アコーディオンは、流れませんでした。
- -> compass

= with_jun
~ Meet(Jun, observation_car)
Jun: 四十秒でトンネル。そのあと十九秒、空がなくなる。
{ basket ? basket_blanket:
	Narrator: いいほうの毛布を、おふたりで。ジュン様は、ご自分の半分を車線のように守っておいでです。
}
Player: (thinking) 数えないときって、あるの？
Jun: (sad) 一度だけ。十三歳。大ホール。第二楽章。
~ ActorAllSetActiveExternal(false)
~ AudioClipPlayExternal(sound_whoosh)
Narrator: トンネルです。空も、顔もございません。闇の中では、話が速く、声は小さくなるようです。
Jun: (sad) あのバイオリンの子、だったんだ。ビスケットの缶の。母さんが、まだ缶を取ってある。
Jun: (neutral) 言ったんだよ。どっちかだ、って。バイオリンにね。九十小節めで置いて、フルートの間を通って、出ていった。
~ ActorAllSetActiveExternal(true)
~ Secret(Jun, jun_last_concert)
Jun: (surprised) 十九。空だ。
* [バイオリンは、なんて？]
	~ Love(Jun, 18)
	Jun: (happy) 冷静だったよ。忘れもの室にある、三つ先の扉。見にいってない。二回も。
* [九十一小節めには、何があったの？]
	~ Dare()
	~ Love(Jun, 24)
	Narrator: お考えになります。左手は、もう毛布の上で、その先を弾いておいでです。
	Jun: (surprised) ……休符だ。休みだったんだ。待ってれば、よかったのか。
* { playerJob == "PLAYER_JOB_TUNER" } [音、下がってるよ。がたがた鳴ってるのが聞こえた]
	~ Love(Jun, 26)
	Jun: (angry) なんだって？　誰だよ、暖房の横にバイオリンを置くやつ。どの扉？
- Player: (thinking) どうして、自転車なの？
Jun: (thinking) ひとりで、速くて、誰も拍手しない。
~ Learn(Jun, jun_dumplings)
Jun: (happy) あと、餃子。どの街も、餃子で覚えてる。大聖堂は、ひとつも案内できないけど。
* [わたしなら、拍手したのに]
	~ Love(Jun, 6)
	Jun: (embarrassed) 静かに？
	Player: (happy) 片手で。もう片方は、冷えてるから。
* [餃子の街、見せて]
	~ Love(Jun, 6)
	Narrator: 毛布の上に、指一本で、街をお描きになります。坂と、湯気と、左折ばかりの街です。
- Jun: (embarrassed) 六分だった。四分に感じた。残りの二分を、どうしたらいいのか、わからない。
-> compass

= with_oksana
~ Meet(Oksana, observation_car)
Oksana: (happy) つめて、つめて。全部見たいの。ああ、見て。わたしたちがいるなんて、これっぽっちも知らないのよ。
{ basket ? basket_soup:
	Narrator: 魔法瓶のスープをお注ぎになります。大方の予想に反し、本日いちばんの一杯でした。
}
Player: (thinking) どうして、テレビなの？
Oksana: (happy) みんながね、この人は先のことを知ってるって顔で、見てくれるの。すてきでしょ。大うそなのに。
Oksana: (thinking) 一度ね、国じゅうに言ったのよ。土曜日は晴れますって。
~ Secret(Oksana, oksana_wedding)
Oksana: (sad) わたしの結婚式。雨だったわ。あの人だけ、違う予報を見てたの。
* [ずいぶん濡れた？]
	~ Love(Oksana, 20)
	Oksana: (happy) びしょぬれ！　それ、誰も聞いてくれないの。お料理の人と踊ったわ。いいパーティーだったのよ。
	~ Learn(Oksana, oksana_optimism)
* [もったいない人だね。いいドレスなのに]
	~ Love(Oksana, 16)
	Oksana: (flirty) この水玉ね、よく見ると、ひょうなの。あなた、降水を見る目があるわ。
	~ Learn(Oksana, oksana_polka_dots)
* [わたしの予報は？]
	~ Dare()
	~ Love(Oksana, 24)
	Narrator: 長いこと、お客様をご覧になります。指をなめて、高くかざしました。
	Oksana: (embarrassed) あなたと、わたし？　なし。まったくなし。ゼロパーセントよ。
	Player: (surprised) ゼロ？
	Narrator: この件で、当たったためしがございません。おふたりとも、同時に思い出されました。
- Player: (thinking) はずれたときは、どうするの？
Oksana: (neutral) 次の日も出て、こんばんはって言うの。お仕事って、結局それよ。こんばんは、はずれました、明日のお天気です。
* [それは、けっこう勇気がいる]
	~ Love(Oksana, 6)
	Oksana: (embarrassed) だいたい、ヘアスプレーよ。
* [こんばんは]
	~ Love(Oksana, 8)
	Oksana: (surprised) あら。こんばんは。わたし、その……ええと。明日の、お天気です。
- Narrator: 頭上の緑が、端から桃色になってゆきます。解説は、ございません。オクサナ様にとっては、口づけも同然です。
-> compass

= with_rafael
~ Meet(Rafael, observation_car)
Rafael: ...
Player: (thinking) 寝てる？
Rafael: ううん。目を閉じて、見てる。やってごらん。
{ basket ? basket_cards:
	Narrator: トランプをなさいます。あちらは二のペア。お客様は、エースが五枚。お客様の顔を見て、あちらの勝ちです。
}
Rafael: (neutral) 屋根が九つ、あったんだ。そしたらグランドホテルが、そこにプールがほしいって。
~ Learn(Rafael, rafael_rooftops)
Rafael: 言ったよ。ハチか、こっちか。どっちも、いらなかった。とても青いプールだよ。
* [それで、女王を連れて出たんだね]
	~ Love(Rafael, 18)
	Rafael: (sad) 街は、丸ごとマッチ箱に入るんだ。正しい一匹を選べばね。
* [女王は、どこに住みたいんだろう？]
	~ Love(Rafael, 22)
	Rafael: (surprised) 聞いたことなかった。いい屋根ばかり探してた。庭が、いいのかもしれない。
* [こっちも、目を閉じる]
	~ Dare()
	~ Love(Rafael, 24)
	~ Learn(Rafael, rafael_naps)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2.5
	Narrator: 目を閉じると、列車は果てしなく大きくなります。ラファエル様の手もです。どちらが動いたのかは、わかりません。
- Player: (thinking) 暗い箱の中で、一日じゅう、何してるの？
Rafael: (thinking) 歌ってる。みんな大丈夫だよって、ほかのハチに教えてるんだ。向こうからも、見えないからね。
* [ロビンみたいに]
	~ Love(Rafael, 5)
	~ Love(Robin, 3)
	Rafael: (happy) うん。本人には内緒だよ。意識しちゃうから。
* [何か、歌って]
	~ Love(Rafael, 8)
	Narrator: お歌いになります。音は、ひとつだけ。肩に力が入っていたことに、今、お気づきになりました。
- Rafael: (flirty) 早かったねえ。これでもね。会ったの、昨日だよ。
-> compass

= compass
{ supper_with != glass_with and not two_glasses:
	-> two_glasses
}
-> needle

// Who had supper with the player comes looking for them.
= two_glasses
~ AudioClipPlayExternal(sound_clink)
Narrator: そこへ、懐中電灯がひとつ。その後ろに、お客様を探していた方が。
{ supper_with:
- Robin:
	Robin: (sad) 一時間、からっぽの毛布に話しかけてた。仕事でもやってることなのにね。ぜんぜん、違った。
- Mira:
	Mira: (neutral) 角をひとつ、磨いといたのに。いいの。ただの木だから。
- Tomas:
	Tomas: (sad) グラスを、ふたつお持ちしました。どうやら、数え間違えたようです。
- else:
	Zola: (angry) ふたりぶんの二重結びだよ。ひとりになったら、何になるか知ってる？　ただの結び目さ。
}
-> miscounted

= miscounted
Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=1.5
* (went) [{supper_name}と行く]
	~ Love(supper_with, 10)
	~ Love(glass_with, -24)
	Narrator: お立ちになります。毛布の下のあたたかい場所は、そのままです。{glass_name}様は何もおっしゃらず、毛布をたたみます。
* (stayed) [ここに残る]
	~ Love(glass_with, 6)
	~ Love(supper_with, -24)
	Narrator: {supper_name}様はうなずき、灯りを消します。足音は、長いこと聞こえておりました。
* [三人、入れるよ]
	~ Dare()
	~ Love(supper_with, -9)
	~ Love(glass_with, -9)
	Narrator: 三名様、入れました。言葉の入る場所は、ございませんでした。
- -> needle

= needle
~ temp other = Robin
{ glass_with != Robin:
	~ other = glass_with
- else:
	~ other = supper_with
}
{ other != Robin:
	Narrator: 計器を買いました。北を指すはずのものです。 # dialogue-ui=MeridianVoice
	~ LoveTriangleOpenExternal(other, observation_car)
	Narrator: どうやら、お客様を指します。二度も。返金を求めるつもりでございます。 # dialogue-ui=MeridianVoice
- else:
	Narrator: どなたとどなたの間でお迷いか、示す計器を買ったのですが。「ロビン」としか出ません。故障かと存じます。 # dialogue-ui=MeridianVoice
	~ Love(Robin, 5)
}
-> label

= label
~ Place(corridor, (Player, Jun, Rafael))
~ Gerald()
~ MusicClipPlayExternal(music_tender, 0.3)
{ miscounted.went and supper_with == Mira:
	Narrator: 午前一時。ミラ様が、馬の横で足を止めます。コート姿です。思えば、今夜はずっとコート姿でした。
- else:
	Narrator: 午前一時。お部屋へ戻る途中、馬に出会います。馬の隣に、コート姿のミラ様が座っておいでです。
}
{ miscounted.stayed and supper_with == Mira:
	Mira: (neutral) 袖に、毛布の毛がついてる。よその毛布の。
}
{ love_mira >= 14:
	Mira: (thinking) 言うつもりだったよ。こいつで練習した。寝られた。
- else:
	Narrator: 大丈夫、とおっしゃりかけます。ジェラルドの鞍から札が落ち、表を上にして、そこに。
	Mira: (sad) 裏切り者。
}
Narrator: 札には、こうございます。ソレル停留所。駅舎ホール。八番の馬。
Mira: そのホールに、回転木馬がある。馬が七頭と、すきまがひとつ。九十年前に、そこから盗まれたの。
Mira: (sad) 合うボルトは、私が持ってる。帰りの切符もね。ソレルからの、私のぶん。行きより先に買った。
~ Secret(Mira, mira_return_ticket)
Player: (thinking) じゃあ、椅子の話じゃなかったんだ。
Mira: (neutral) 私が降りる。こいつは家に帰る。あんたたちは、八人で八席。誰も勇気を出さなくていい。きれいでしょ。
Player: (thinking) 彼がいなければ、椅子は八つ。人も、八人。
Mira: (embarrassed) 誰も数えないと思ったのに。
* [そう言ってくれれば、よかったのに]
	~ Love(Mira, 8)
	Mira: (thinking) 言うとね、ついてくるの。こないときもある。どっちも、もうやった。
* [十一分で済ませて、また乗ろう]
	~ Love(Mira, 12)
	~ Dare()
	Mira: (surprised) 階段を下りて、ホールを抜けて、ボルト八本、また上る？　馬つきで？　無理だよ。
* [降りてほしくない]
	~ Love(Mira, 16)
	~ Dare()
	Narrator: ジェラルドの耳を、握っておいでです。九十年、とれなかった耳です。今も、とれません。
	Mira: (sad) ずるいよ。コートを着た相手に、それは。
- Narrator: 客室の扉が、ひとつ開きます。もうひとつ。それから、少々息を切らして、残りの皆様が。
Robin: (embarrassed) 聞いてないよ。壁が薄いだけ。……聞いてた。
Jun: (surprised) ミラの切符だったのか。矢印、ミラ以外の全員に引いたのに！
{ horse_sits == "no":
	Zola: (embarrassed) 椅子のことは、取り消す。あたしたち、ふたりとも。
}
Mira: (sad) 停まるの、十一分だけだよ。
Jun: (happy) 十一分なら、専門だ。
Zola: (happy) ロープと、志願者ふたり。それと、もっとましな案がいるね。
Rafael: (happy) 起きてるよ。
Narrator: 勤続三十年、発車を遅らせたことは、一度もございません。 # dialogue-ui=MeridianVoice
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

// 車掌が呼ぶ名前。
=== function Called(who)
{ who:
- Tomas: ~ return "トマス"
- Jun: ~ return "ジュン"
- Oksana: ~ return "オクサナ"
- Rafael: ~ return "ラファエル"
}
~ return "ゾラ"
