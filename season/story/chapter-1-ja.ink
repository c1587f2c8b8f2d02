// Chapter 1 in Japanese: the same story, line for line, as chapter-1.ink.

=== aboard ===
~ Place(corridor, (Player, Oksana))
~ SeasonSetExternal(season_1)
~ EpisodeSetExternal(episode_1)
~ OpenChapter(chapter_1)
~ MusicClipPlayExternal(music_warm, 0.3)
~ AudioClipPlayExternal(sound_doors)
Narrator: 二十一時四十分、二番線。オーレリア号の扉が、お客様の後ろで、ため息をついて閉まります。
Narrator: お荷物ひとつ、切符一枚。そして、最後だけ走った方のお顔。
~ AudioClipPlayExternal(sound_train_horn)
Narrator: ご案内申し上げます。車掌でございます。当列車は、定刻どおりに発車いたします。 # dialogue-ui=MeridianVoice
Narrator: ご乗車は、八名様。どちらも、長くは続かないかと存じます。 # dialogue-ui=MeridianVoice
~ temp journeys = DbLoadIntExternal("story.journeys", 0)
{ journeys > 0:
	Narrator: 以前にもご乗車いただいております。皆様、否定なさいます。そして、同じ枕をご所望になります。
}
~ temp ticket = GetScreenOrientationExternal()
{ ticket == "Landscape":
	Narrator: 切符を横向きにお持ちですね。いえ、申し上げただけでございます。
- else:
	Narrator: 切符を縦にお持ちですね。幸先のよいことでございます。
}
Narrator: 乗客名簿には「人、一名、中くらい」とございます。もう少し、きちんとお書きしたいのですが。
~ temp described = DbExistsExternal("story.aboard")
{ described:
	Narrator: 前回うかがった特徴が、まだ手元にございます。お変わりありませんか？
	+ [そのままで] -> names
	+ [もう一度、見てみる] -> mirror
- else:
	-> mirror
}

= mirror
Narrator: 扉の横に鏡がございます。どうぞごゆっくり。わたくしは天井を眺めております。
~ Mirror("PlayerCreation", "Default")
Narrator: ああ、いらっしゃいました。ええ。よくお似合いです。
-> names

= names
~ DbSaveExternal("story.aboard", "true")
Narrator: {Named("14号室のお客")}様。通路で噂をされるとき、ええ、されますとも。出だしは、どうなりますか？
+ [「彼女、遅刻だって」]
	~ Pronouns("She", "Her")
+ [「彼、遅刻だって」]
	~ Pronouns("He", "Him")
+ [「あの人、遅刻だって」]
	~ Pronouns("They", "Them")
- Narrator: 「{S("彼", "彼女", "あの人")}」は、遅刻ではございません。「{S("彼", "彼女", "あの人")}」は、劇的なのです。ダイヤに織り込み済みでございます。
Narrator: お部屋は14号室です。以前は13号室でした。苦情をいただき、番号を替えました。
-> neighbours

= neighbours
~ Know(Zola)
~ Know(Oksana)
Zola: (thinking) 14号室？　あたしは隣。窓は調べといたよ。外に開くんだ。なかなか話のわかる窓だね。
* [こっちの窓も調べた？]
	~ Love(Zola, 4)
	Zola: (happy) 真っ先にね。そっちがパニックになったら、隣はあたしだからね。
* [窓から出ていく予定？]
	~ Love(Zola, 5)
	Zola: (happy) 予定なんて立てないさ。窓とは仲良くしときたいだけ。
- Zola: ところでさ、ホームまでどうやって上がった？　あそこ、ほら……あれしかないだろ。
Player: (thinking) エスカレーター？
Zola: (neutral) あたしは、建物の外壁から来た。
Oksana: (happy) こんばんは！　遅れてきた人ね！　九時半ごろ、にわか雨みたいに来る予報だったの！
Player: (thinking) どこかで会った？
Oksana: (happy) みんな、わたしに会ってるのよ。おうちの台所の隅っこ、地図の隣にいるでしょ。
* [日曜日は晴れるって言ったよね]
	~ Love(Oksana, 4)
	Oksana: (embarrassed) 東の話よ！　ちゃんと東を指したもの！
* [台所で見るより、背が高いね]
	~ Love(Oksana, 5)
	Oksana: (flirty) あなたも、いつものカメラよりずっとすてきよ。
- Oksana: (happy) それで、お仕事は歯医者さん！　言わないで。わたし、必ずわかるの。
* [街が眠るあいだに、パンを焼く]
	~ playerJob = "PLAYER_JOB_BAKER"
	Zola: (happy) 二時に起きて、昼に寝る？　いいね。どうせここじゃ、誰も眠れやしない。
* [ピアノを調律する]
	~ playerJob = "PLAYER_JOB_TUNER"
	Narrator: では、食堂車のピアノをお詫びいたします。弾いている男のことも。彼なりに精一杯なのです。わたくしです。
* [地図を描く]
	~ playerJob = "PLAYER_JOB_MAPS"
	Narrator: すばらしい。道に迷いましたら、書面にて、お客様のせいにいたします。
- Oksana: (surprised) おしい！
Narrator: 書き留めました。何でも書き留めております。空欄が、あとひとつ。
Narrator: 「それか、私か」。いつか、そう言われましたか。それとも、おっしゃいましたか？
* [言われた]
	~ playerUltimatumValue = "got"
	Narrator: そして、列車にお乗りになった。それもお返事です。礼儀正しいとは申せませんが。
* [言った]
	~ playerUltimatumValue = "gave"
	Narrator: そして、お返事を待たれた。そして、列車にお乗りになった。
- Narrator: 最後通牒なら、皆様おありです。突きつけた方の隣に、突きつけられた方を。ほかの案は、背の順でした。
Zola: (neutral) あたしは、背の順に一票入れた。
Narrator: お席は食堂車にございます。食堂車への通路は、馬がふさいでおります。
-> horse

= horse
~ ClearStage()
~ Gerald()
~ DeviceVibrateExternal()
Narrator: 列車がカーブに身を預けます。馬が、お客様に身を預けます。
Mira: そいつ、木だから。もう謝らなくていいよ。
* [謝ってたのは、あなたに]
	~ Love(Mira, 6)
	~ Learn(Player, player_mischief)
	Mira: (surprised) ……へえ。お尻のほう持って、もう一回言って。
* [きれいな馬だね]
	~ Love(Mira, 6)
	~ Learn(Player, player_kindness)
	Mira: (happy) 虫食いだし、態度も大きいけどね。でも、ありがと。ふたりぶん。
* [この馬、切符は持ってる？]
	~ Love(Mira, 4)
	Mira: 指定席を持ってる。私は折りたたみ椅子。
- Mira: ジェラルド、こちら、通り道をふさいでる人。通り道の人、こちらジェラルド。
~ DeviceVibrateExternal()
Mira: (surprised) 扉。ちょっと、扉！　12号室には入れないで。新婚さんの部屋だから。
* [押す]
	Narrator: お押しになります。ジェラルド、九十年目にして初めて、まっすぐ前へ進みます。
	Mira: (happy) 見てよ、あの顔。すっごく嫌がってる。
* [引く]
	Narrator: お引きになります。ジェラルドは知らせと同じで、来るときは一度に参ります。お客様は今、馬を抱いておいでです。
	Mira: (happy) いいのいいの。みんな、こいつには落とされるんだから。
* [よける]
	~ Love(Mira, 2)
	Narrator: おふたりとも、一歩下がります。ジェラルドは通路を滑ってゆき、傘立てをなぎ倒します。
	Mira: (thinking) 今夜、あれよりかっこいい退場は出ないね。
- Mira: ミラ。回転木馬を直してる。目が回らないかって、みんな訊くの。
~ Meet(Mira, corridor)
Mira: ほら。訊けば？
* [目が回らない？]
	Mira: (thinking) 降りるときだけね。
	~ Learn(Mira, mira_horses)
	Narrator: ミラ様は、馬に向かってそうおっしゃいます。いつか尋ねること、の棚にしまっておきましょう。
* [どこへ連れていくの？]
	Mira: (thinking) 次のカーブの先。あとは、それから考える。
	~ Learn(Mira, mira_mending)
	Mira: それと、目は回らない。降りるときだけね。
	Narrator: 鞍の荷札は、宛先が内側になるように結んでございます。
- Mira: もう行きなよ。声との約束に遅れるよ。
Player: (thinking) 何との約束？
Mira: 見ればわかる。……ああ、見えないんだった。
~ ActorDestroyExternal("gerald")
~ CharacterHideExternal(Mira, false)
Narrator: ミラ様とジェラルドは、横歩きで退場です。防火バケツが倒れます。誰のせいか、言い争う声がいたします。
-> back_to_back

= back_to_back
~ LoadingScreenToggleExternal(true)
~ Place(dining_car, Player)
~ offstage = Robin
~ MusicClipPlayExternal(music_tender, 0.3)
~ CameraZoomExternal(0.15, 0.0, "OutQuad")
~ LoadingScreenToggleExternal(false)
Narrator: 食堂車でございます。白いクロス、ランプ、匂いがひとつ。匂いは、スープです。
~ TutorialAddLocalizedExternal("STORY_SEAT_TITLE", "STORY_SEAT_MESSAGE", "LogoImage")
~ TutorialShowExternal()
Narrator: お席は、進行方向と逆向きです。その後ろのお席は、そのまた逆向きです。
Narrator: 当列車の決まりです。最初の会話に、お顔はございません。鐘が鳴りましたら、お振り向きください。
Robin: こんばんは。見ちゃいけないんだってね。 # character-incognito=true
Robin: 助かった。見えない相手となら、うまくやれるんだ。 # character-incognito=true
Robin: (thinking) ただ、黙らないでね。局だと、十一秒の沈黙でテープが流れる。アコーディオンの。もう、どこでも聞こえるんだ。 # character-incognito=true
* [仕事は何？　お化け？]
	~ Love(Robin, 5)
	Robin: (happy) ラジオ。深夜のね。お化けより稼げないし、壁も抜けられないよ。 # character-incognito=true
	~ Learn(Robin, robin_small_hours)
* [よかった。袖にスープがついてるから]
	~ Love(Robin, 5)
	Robin: (happy) まだ配られてないよ、スープ。 # character-incognito=true
	Player: (embarrassed) 知ってる。
* [何も言わない]
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2.5
	Robin: (embarrassed) もしもし？　いま、八秒。 # character-incognito=true
	Robin: 九秒。お願い。あのアコーディオン、聴いたことないでしょ。 # character-incognito=true
	Player: (happy) アコーディオンが聴きたくて。
	~ Love(Robin, 7)
- Robin: (thinking) カードがある。「お顔を使わずに、自己紹介をどうぞ」。誰の思いつき？ # character-incognito=true
Narrator: わたくしです。なかなかの出来だと思いまして。 # dialogue-ui=MeridianVoice
Narrator: ……今のは、心の声のはずでした。この機械、どこで切るのでしょう。 # dialogue-ui=MeridianVoice
* [「じゃあね」と一時間言って、結局帰らない]
	~ Learn(Player, player_honesty)
	Robin: (happy) パーティーで？　それとも、人生で？ # character-incognito=true
	Player: (thinking) でも、列車には乗ったでしょ。
* [引っ越しでは、いつもソファの係]
	~ Learn(Player, player_kindness)
	Robin: 階段は、上り？　下り？ # character-incognito=true
	Player: 上り。下りは、みんな自分でなんとかする。
	Robin: (thinking) ごめん、今の、ちょっとかみしめさせて。 # character-incognito=true
* [説明書は読まない]
	~ Learn(Player, player_mischief)
	Robin: それで、うまくいってる？ # character-incognito=true
	Player: (happy) 棚になるはずだった。今は、ボート。
- ~ Love(Robin, 5)
~ AudioClipPlayExternal(sound_heartbeat)
Robin: (thinking) もっと何か言って。何でもいい。「木曜日」とか。 # character-incognito=true
Player: 木曜日。
Robin: (surprised) うそ。そんなはず、ない。 # character-incognito=true
Robin: (thinking) 昔、電話をくれた人の声に似てる。夜中の三時半、雨。九番目の電話。 # character-incognito=true
Robin: これから去っていく人に一曲、って。誰が去るのかは、わからないままだった。 # character-incognito=true
Player: (sad) 扉の閉まらない電話ボックス。硬貨は、一枚きりだった。 # thought=true # dialogue-ui=Thought
* [あの電話は、わたし。去るのも、わたしだった]
	~ caller = "told"
	~ Dare()
	~ Love(Robin, 12)
	Narrator: お客様の後ろで、どなたかが、とてもそっと、スプーンを置きます。
	Robin: (sad) いちばん長い曲をかけたんだ。考え直す時間が、できるように。 # character-incognito=true
	Player: (thinking) おかげで、列車に乗り遅れた。
	Robin: (surprised) よかった。……よかった、んだよね？ # character-incognito=true
* [何をかけたの？]
	~ Love(Robin, 7)
	Robin: いちばん長い曲。その人が、考え直せるように。 # character-incognito=true
	Player: (sad) 効いたよ。一年くらいは。 # thought=true # dialogue-ui=Thought
* [よくある声だから]
	~ caller = "hidden"
	~ Love(Robin, 2)
	Robin: (thinking) ううん。どこにもないよ、その声。あの人には、いちばん長い曲をかけたんだ。 # character-incognito=true
- ~ AudioClipPlayExternal(sound_clink)
Narrator: 鐘が鳴りました。お振り向きください。ごゆっくり。スープがございますので。 # dialogue-ui=MeridianVoice
-> faces

= faces
~ offstage = ()
~ Meet(Robin, dining_car)
~ TutorialAddExternal("STORY_METER_TITLE", "STORY_METER_MESSAGE", image_tutorial_love)
~ TutorialShowExternal()
~ DramaMeterShowExternal(Robin, true)
~ DramaMeterEmojiSetExternal(emoji_blush, "ロビン")
Robin: (embarrassed) や、やあ。ここからが、苦手なところ。
* [声のとおりの顔だね]
	~ Love(Robin, 8)
	Robin: (embarrassed) 眠そう？
	Player: (flirty) あったかそう。
* [楽なら、また後ろを向いていいよ]
	~ Love(Robin, 10)
	Narrator: ロビン様は、後ろを向きます。本当に、向いてしまわれます。
	Robin: (happy) うん、ずっといい。優しい目をしてるね。壁になら、言える。
* [もっと背が高いかと思った]
	~ Love(Robin, 4)
	Robin: (happy) ラジオでは二メートルあるんだ。
- ~ DramaMeterShowExternal(Robin, false)
Robin: ロビンだよ。彼でも彼女でもなく、ロビン。日曜日だけ「また君か」。
Narrator: スープでございます。今宵は、「宵の口のコンソメ」。
Robin: (thinking) 茶色いね。
{ playerJob:
- "PLAYER_JOB_BAKER":
	Player: (thinking) このパン、昨日のだ。しかも、何か隠してる。
- "PLAYER_JOB_TUNER":
	Player: (thinking) スプーンは変ロ音。この車両で音が合ってるの、これだけだ。
- else:
	Player: (thinking) スープに島がある。領有を宣言します。
}
Robin: (happy) 君のこと、好きだな。……声に出てた。いつもは、マイクを切るボタンがあるのに。
-> cards

= cards
{ cards == 1:
	Narrator: 塩の隣に、カードの箱がございます。「おふたりのための質問」。「ふたり」を一度消して、また書き直した跡が。
- else:
	Robin: (thinking) もう一枚どう？　スープから逃げなきゃいけないし。
}
* [荷造りで、最初に入れるものは？]
	Robin: (embarrassed) 電池。そのあと不安になって、もっと電池。
	Player: 服は？
	Robin: (surprised) ……そのためのコートだし。あっ。しまった。
	~ Love(Robin, 4)
	Narrator: ロビン様は、テーブルの下のかばんをのぞきます。かすかに、うなっております。
* [午前三時、誰に電話する？]
	Robin: (sad) 誰にも。三時は、かかってくる側だから。
	Player: (thinking) ずいぶん、さびしい人気者だね。
	~ Love(Robin, 5)
	~ Learn(Robin, robin_listening)
	Robin: (thinking) それ、もらった。番組で言うよ。「友だちが言ってたんだけど」って。
* [何に遅刻してる？]
	Robin: (thinking) 朝ごはん。十九のときから、ずっと。
	Player: (happy) こっちは、人生まるごとそんな感じ。
	~ Love(Robin, 5)
	Robin: (happy) 一緒に遅刻しようか。そしたら、計画みたいに見える。
* [言えなかった言葉は？]
	Robin: (embarrassed) 「次の曲は、自分に贈ります」
	Narrator: カードによれば、お相手の方も答えなくてはなりません。
	Player: (sad) 「待って」 # thought=true # dialogue-ui=Thought
	~ Love(Robin, 6)
	Robin: (neutral) 言わなくていいよ。もう、聞こえたから。
- { cards < 2:
	-> cards
}
-> eight_chairs

= eight_chairs
~ MusicClipPlayExternal(music_tense, 0.3)
~ AudioClipPlayExternal(sound_clink)
Narrator: ご案内申し上げます。明晩、当列車は山を越えます。夜明けに、ソレル停留所に停まります。 # dialogue-ui=MeridianVoice
Narrator: オーレリア号の停車時間は十一分。ご朝食は、八名様分ご用意いたします。 # dialogue-ui=MeridianVoice
Robin: (happy) なんだ、ぴったり。こっちも八人だよ。
Narrator: なお、八席のうち一席は、ご予約済みです。馬の。 # dialogue-ui=MeridianVoice
Narrator: ご朝食のお席がない方は、ソレルでお降りいただきます。では、スープをお楽しみください。 # dialogue-ui=MeridianVoice
~ EmojiBombPlayWithTimerExternal(emoji_shock, 2.0)
Narrator: 十二両のすみずみから、スプーンの止まる音が、一本残らず聞こえます。
Robin: (surprised) 車掌さん、ジェラルドに椅子を取ったの？
* [床に座るよ]
	~ Love(Robin, 4)
	Robin: (happy) 一緒に床に座ってくれるの？　この列車で聞いた、いちばん優しい言葉だ。
* [じゃあ、誰かが馬と話さないと]
	~ Love(Robin, 4)
	Robin: (thinking) もっと手ごわいゲストもいたよ。
* [じゃあ、残ってほしいと思われる人になろう]
	~ Dare()
	~ Love(Robin, 5)
	Robin: (thinking) そういうことを言って、そのままスープを飲むんだ。どうやって？
- Narrator: 窓の外で、街の最後の灯りが降参いたします。
Narrator: それにしても、妙です。八名様のうちおひとりは、ソレルからの帰りの切符をお持ちでした。行きより先に買って。 # dialogue-ui=MeridianVoice
Narrator: ……ああ。もうひとつのスイッチでしたか。 # dialogue-ui=MeridianVoice
Robin: (thinking) 最初から、残る気のない人がいるんだ。塩、取って。みんなの顔が見たい。
~ MusicFadeOutExternal(1.0)
~ UnloadAllAssets(false)
-> second_sitting
