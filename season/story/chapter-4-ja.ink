// Chapter 4 in Japanese: the same story, line for line, as chapter-4.ink.

=== sorrel_halt ===
~ Place(corridor, (Player, Oksana, Rafael))
~ OpenChapter(chapter_4)
~ courage = TraitGetExternal(entity_player, nerve)
~ MusicClipPlayExternal(music_tense, 0.3)
~ temp dark = BlobCreateExternal()
~ BlobSetExternal(dark, "include.0", "body-b")
~ BlobSetExternal(dark, "include.1", "wardrobe")
~ CharacterOutfitSetByTagsExternal(Jun, dark)
Narrator: 五時三十一分。八名様が、靴下のまま通路に立ち、お互いを起こさぬようにしておいでです。
{ corridor_clock:
- "stopped":
	Jun: 通路の時計は、三時。昨日からずっと。こっちの時計でいく。
- "ticking":
	Rafael: 今夜は、一秒残らず聞いたよ。たくさん、あるんだね。
}
{ under_glass.miscounted.stayed:
	Narrator: {supper_name}様が、すぐ隣にお立ちです。通路が狭いのです。ほかに理由はございません。
}
Jun: 扉が開くのが五時五十分。発車の笛が六時一分。服は見ないで。暗闇で着たから。
Tomas: (thinking) 大胆な構成、と申し上げておきましょう。
Jun: 分担。オクサナ、天気。トマス、スープ。ラファエル、無害な顔。ロビン、マイク。ゾラ、階段。
Zola: (neutral) ここに、階段はないって書いてあるけど。
Jun: ほんとだ。じゃあ、エスカレーター。
~ temp knows = FlagGetExternal(entity_zola, zola_escalators)
{ knows:
	Narrator: お客様は、ゾラ様をご覧になります。ゾラ様は、壁の三メートルほど向こうをご覧になります。
- else:
	Narrator: 今年、橋から二度飛び降りたゾラ様が、靴ひもを確かめておいでです。はいているのは、靴下です。
}
Mira: 誰か、前を持って。行き先を決めるのは、前だから。 # choices-ui=grid # grid-tab=pictures
+ [ゾラ：ロープ、スピード、ブレーキなし #grid-ui=trn:game:1:asset:icons:item-gloves]
	~ driver = Zola
	Zola: (surprised) あたし。あれを、下りる。うん。いいよ。ただの、野心のある階段だろ。
+ [ジュン：荷物用自転車とストップウォッチ #grid-ui=trn:game:1:asset:icons:item-ticket]
	~ driver = Jun
	Jun: (happy) ピアノを届けたことがある。船に。雨の日に。
- { glass_with != Robin:
	Robin: (thinking) テープのこと、聞かなかったね。あの声を探しに、この列車に乗ったんだ。見つけたあとのことは、考えてなかった。
}
Robin: (embarrassed) もし車掌さんが、君を置いて発車しちゃったら？
* [じゃあ、戻るまで話しかけてて]
	~ Love(Robin, 10)
	Robin: (flirty) それしか習ってこなかったからね。
* [しないよ。車掌さん、みんなのこと好きだから]
	~ Love(Robin, 5)
	Narrator: なぜそのような印象をお持ちになるのか、見当もつきません。
* { courage >= 7 } [ロビンの頬にキスする]
	~ Love(Robin, 16)
	Narrator: ロビン様、十一秒の沈黙。どこかでアコーディオンが、出番の支度を始めます。
- ~ TraitValueSetExternal(entity_player, nerve, 10.0)
Narrator: 怖くはございませんね。確認いたしました。お目覚めになっているだけです。
-> six_minutes

= six_minutes
~ Place(observation_car, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
{ under_glass.miscounted.went:
	-> folded
}
Narrator: 五時四十四分。あと六分。ガラスの屋根の下で、どなたかが、いいほうの毛布を畳んでおいでです。もう畳んであるのに。
{ glass_with:
- Robin:
	Robin: (embarrassed) ソレルのこと、調べたんだ。人口二百人。電波塔が一本。こっちを向いてる。
	Robin: (sad) もし君があそこに残っても、声は届くよ。雑音まじりだけど。でも、届く。
	* [それより、隣でスープをすする音を聞きたい]
		~ Love(Robin, 9)
		Robin: (surprised) スープの飲み方で、そんなロマンチックなこと言われたの、初めてだ。
		-> arrival
	* [席、あっためといて]
		~ Love(Robin, 9)
		Robin: (happy) 電池、のせとくね。
		-> arrival
- Jun:
	Jun: (thinking) 十一分なら、間に合う。十二分だったら……遅刻なんて、生まれてから一度もない。
	Player: だったら？
	Jun: (embarrassed) だったら、初めての遅刻は、これがいい。
	* [時計をずらしちゃえば？]
		~ Love(Jun, 12)
		Narrator: 犯罪を持ちかけられたようなお顔です。それから、小さなつまみを回します。一分。一分だけ。
		-> arrival
	* [一緒に数えよう]
		~ Love(Jun, 11)
		Jun: (happy) 三拍子で？
		Player: (happy) 餃子拍子で。
		-> arrival
- Oksana:
	Oksana: (sad) 言わなきゃいけないことがあるの。最後まで聞いてね。わたし、ぜんぶ、すっごくうまくいくと思う。
	Player: (surprised) うわ、まずい。
	Oksana: (embarrassed) そうなの！　ごめんなさい！　どうしても、そう思っちゃうの！
	* [じゃあ、ふたりのことも予報して]
		~ Love(Oksana, 12)
		Oksana: (flirty) 絶望的。完全に。全線、運転見合わせになるくらい。
		-> arrival
	* [傘を貸して]
		~ Love(Oksana, 11)
		Narrator: 今朝は、雲ひとつない晴れになります。それでも傘は差し出されます。しばらく、おふたりで握っておいでです。
		-> arrival
- else:
	Rafael: (thinking) 急ぐってことについて、考えてたんだ。
	Player: (surprised) ラファエルが？
	Rafael: (neutral) 何がいいのか、さっぱりだねえ。でも、向こうで君が待ってるなら、一度くらいは。
	* [手を振るよ]
		~ Love(Rafael, 12)
		Rafael: (happy) ゆっくり頼むよ。ちゃんと見たいから。
		-> arrival
	* [女王陛下も連れてきて]
		~ Love(Rafael, 11)
		Narrator: ラファエル様が、胸ポケットをぽんと叩きます。胸ポケットが、ぽんと叩き返します。
		-> arrival
}

= folded
Narrator: 五時四十四分。あと六分。ガラスの屋根の下で、{glass_name}様が、まだ、いいほうの毛布を畳んでおいでです。
{ glass_with:
- Robin:
	Robin: (sad) いいんだ。電話なら、しょっちゅう切られてるし。
- Jun:
	Jun: (sad) 行ったのは、二十三時五十二分。数えてない。ただ、知ってるだけ。
- Oksana:
	Oksana: (sad) 残ってくれるって、予報したの。わかってる。わかってるのよ。
- else:
	Rafael: (neutral) もう少し、残ってた。毛布が、気にするといけないから。
}
* [毛布の、反対の端を持つ]
	~ Dare()
	~ Love(glass_with, 14)
	Narrator: ふたりで毛布を畳むと、どうしても、歩み寄ることになります。おふたりとも、それには触れません。
* [また、同じようにすると思う]
	~ Love(supper_with, 6)
	Narrator: {glass_name}様はうなずき、畳みつづけます。とても小さな毛布になりました。
- -> arrival

= arrival
~ Place(platform, (Player, Oksana, Rafael))
~ CameraPanExternal(0.2, 0.5, 0.0, "Linear")
~ ActorCreateExternal("clock", "sign")
~ ActorSignalExternal("clock", "text", "05:50")
~ AudioClipPlayExternal(sound_doors)
Narrator: ソレル停留所です。十一分停車いたします。お荷物は、すべてお持ちください。ええ、すべてです。 # dialogue-ui=MeridianVoice
~ CameraPanExternal(0.64, 0.5, 2.0, "InOutQuad")
Narrator: 薄桃色の夜明け。ホームがひとつ、時計がひとつ。そして、闇へと下りてゆく、動く階段がひとつ。
~ Ticks("05:51")
~ Gerald()
{ driver:
- Zola: -> zola_stops
- else: -> jun_goes
}

= zola_stops
Narrator: エスカレーターの上に、ジェラルド。その隣に、ゾラ様。木でできているのは片方だけですが、見分けがつきません。
Zola: (sad) こいつ、靴ひもを食うんだ。絶対に止まらない。「カット」って叫ぶやつも、いない。
* [じゃあ、これは階段じゃない。スタントだよ]
	~ Love(Zola, 18)
	~ Dare()
	Zola: (thinking) ……もう一回言って。番号つきで。
	Player: シーン1、馬。テイク1。
* { supper_with == Zola } [三で行くよ。一、二！]
	~ Love(Zola, 24)
	Zola: (surprised) {second_sitting.with_zola.on_two:いっつも二で行く！|今の、二だろ！}
	Player: (happy) 早めに信じることにしてる。
* [階段じゃなくて、こっちを見て]
	~ Love(Zola, 16)
	Zola: (embarrassed) あんたは扉よりいいね。{supper_with == Zola:初日にも言ったけどさ。}
- ~ AudioClipPlayExternal(sound_whoosh)
~ DeviceVibrateExternal()
Narrator: ゾラ様が馬に乗ります。馬がエスカレーターに乗ります。世が世なら、カメラが三台回っていた場面です。
Zola: (happy) おっそ！　今まで生き延びた中で、いっちばん遅かった！
-> hall

= jun_goes
Narrator: ジュン様は、減速なさいません。前に馬、後ろにお客様。エスカレーターの手前で、ベルを鳴らします。
* [左に体重をかける]
	~ Love(Jun, 14)
	Narrator: お客様が左へ。ジェラルドも左へ。家族で何かをしたのは、これが初めてでございます。
* [代わりに数える]
	~ Love(Jun, 18)
	Player: (surprised) 四十！　三十九！　なんで減らしてるんだろう？
	Jun: (happy) そのほうが、効くから！
* [叫ぶ]
	~ Love(Jun, 12)
	Narrator: 叫ばれました。よく響きます。あとでジュン様がおっしゃるには、調は合っていたそうです。
- ~ AudioClipPlayExternal(sound_whoosh)
~ DeviceVibrateExternal()
Jun: (happy) 五十一秒。人を乗せて。これ、書面でほしい。
-> hall

= hall
~ BackgroundFadeExternal(1.0, 0.15, 1.0, "black")
~ Ticks("05:54")
Narrator: 駅のホールです。暗く、床磨きと、古いお砂糖の匂いがいたします。
Mira: いた。
Narrator: 布の下に、馬が七頭、鼻としっぽを連ねて。三頭目と四頭目のあいだに、ジェラルドの形の隙間がございます。
{ playerJob:
- "PLAYER_JOB_MAPS":
	Player: (happy) 電気のスイッチは、切符売り場の裏。古い図面には必ず載ってる。スイッチだけは、誰も動かさないんだ。
- "PLAYER_JOB_TUNER":
	Player: (thinking) あのオルガン、嬰ヘ音にネズミが住んでる。まだ起こさないで。
- else:
	Player: (thinking) 古い砂糖。アーモンド。毎週日曜に誰かが焼いてて、ある日曜の途中で、やめたんだ。
}
Mira: (sad) 穴の上から、ペンキ塗ってある。穴にペンキ塗る人、いる？
Player: (thinking) もう、はまらなかったら？
Mira: (neutral) そしたら、はるばる穴の隣に立ちに来た馬ってこと。
* [はまるよ]
	~ Love(Mira, 4)
	Mira: (thinking) わかんないでしょ、そんなの。
	Player: うん。だから、きっぱり言ってる。
* [じゃあ、穴を広げよう]
	~ Love(Mira, 6)
	Mira: (happy) プロの発言だね。
- Narrator: ボルトは八本。七本は、ジェラルドを覚えておりました。八本目は、忘れております。
~ Ticks("05:57")
{ second_sitting.with_mira.spoon:
	Mira: (angry) 平たくて、曲がってて、もうだめになってるもの、ない？
	Player: (happy) あのスプーン、取ってあるよ。
	Narrator: ミラ様は、スプーンをご覧になります。それから、お客様を。スプーン一本には、過分なまなざしです。
	~ Love(Mira, 10)
- else:
	Narrator: エスカレーターを、何かがひとりで、急がずに降りてまいります。コルク抜きです。札に「返却無用」と。
	Mira: (surprised) トマスのだ。どこへ行くにも持ってたのに。
	~ Love(Tomas, 6)
}
Narrator: かちり。九十年を経て、かちり。
~ EmojiBombPlayExternal(emoji_sparkles)
~ BackgroundFadeExternal(0.15, 0.7, 2.0, "black")
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: 八百の小さなランプが、少し考えて、灯ります。
Robin: こちらはソレル放送局、お聴きの番組は……あ。わあ、ここから見えるよ、灯り。 # speaker=outside
{ song_for:
- "leaving":
	Robin: オルガンが壊れてるので、いちばん長い曲を。これから去っていく人に。誰のことか、わかるよね。 # speaker=outside
- "robin":
	Robin: オルガンが壊れてるので、昔、誰かがリクエストしてくれた曲を。自分あての曲だけど、今日は貸すね。 # speaker=outside
- "supper":
	Robin: オルガンが壊れてるので、{supper_name}に贈る曲を。この曲、好きになることに決めたんだ。 # speaker=outside
- else:
	Robin: オルガンが壊れてて、手元にはメモが一枚だけ。「よく眠って」。だから、ええと、おはよう。 # speaker=outside
}
~ EmojiBombStopExternal()
{ telegram_answer:
- "pocket":
	Narrator: ポケットから電報が出てまいりました。八本目のボルトの下に挟みます。がたつきが、止まりました。
- "hat":
	Narrator: ジェラルドは、まだ帽子をかぶっております。ほかの七頭は、うらやましくないふりをしております。
- "no":
	Narrator: 改札の横に、「トマレ」の札が下がっております。お客様は、素通りなさいました。お返事は、もうお済みです。
- "thanks":
	Narrator: 今ごろ、どなたかが「アリガトウ」をお読みです。どうか座っていてほしいと、お客様は思っておいでです。
}
Mira: (happy) 左から四頭目。見てよ。ずっといたみたいな顔して。
~ Ticks("05:59")
-> getting_off

= getting_off
Narrator: ミラ様は、馬のあいだに立って回っておいでです。九秒ごとに、前を通ります。
Mira: (sad) 目は回らないって、言ったでしょ。
Player: (thinking) 降りるとき以外は、ね。
~ AudioClipPlayExternal(sound_train_horn)
Mira: (embarrassed) あと二分だよ。走りなよ。私、ここに残る気がする。切符も、ちゃんとあるし。
* { love_mira >= 25 } [じゃあ、つかまって。降りよう]
	~ ending = "aboard"
	~ Dare()
	~ Love(Mira, 20)
	Narrator: もう一度、前を通り過ぎます。その次は、手を伸ばしておいでです。
	Mira: (surprised) 床だ。床が、まだ回ってる。
	Player: (happy) 止まるよ。ちょっとだけ待ってあげて。
	-> run
* { love_mira >= 45 } [詰めて。一緒に残る]
	~ ending = "stayed"
	~ Dare()
	~ Love(Mira, 30)
	Mira: (surprised) ホテル、ないよ。カフェは一軒。閉まってる。永遠に。
	Player: (happy) いいね。貸し切りだ。
	Mira: (thinking) 荷物、かばんひとつでしょ。
	Player: (flirty) そっちは、馬が八頭でしょ。
	-> stay
* [残りなよ。やすり係が必要だよ]
	~ ending = "farewell"
	~ Love(Mira, 8)
	Mira: (happy) 普通、ここで演説するのに。
	Player: (sad) 用意はしてた。ほとんど「行かないで」だったけど。 # thought=true # dialogue-ui=Thought
	Narrator: 回ってきたミラ様が、何かを投げてよこします。折りたたみ椅子です。朝食のための。
	-> run
* [一緒に帰ろう]
	{ love_mira >= 25:
		~ ending = "aboard"
		~ Love(Mira, 12)
		Mira: (thinking) ……馬に頼むみたいに、言ってみて。
		Player: (happy) 九十年も立ちっぱなしだったね。椅子があるよ。
		-> run
	- else:
		~ ending = "farewell"
		Mira: (sad) 次に回ってきたら、もう一回訊いて。いつも、また回ってくるから。
		-> run
	}
* [予備の切符を投げる #requires=trn:game:1:data:item:ticket]
	~ ending = "aboard"
	~ Love(Mira, 16)
	Narrator: 三周目で受け取ります。四周目で、お読みになります。
	Mira: (surprised) これ、日付がない。好きなときに、ここへ戻ってこられるってこと。
	Player: (happy) 回転木馬って、そういうものでしょ？
	-> run

= run
~ ActorDestroyExternal("gerald")
~ BackgroundFadeExternal(0.7, 1.0, 0.5, "black")
~ MusicClipPlayExternal(music_tense, 0.3)
~ Ticks("06:00")
Narrator: ひとつ、問題がございます。エスカレーターは、下り専用です。
{ driver == Zola:
	Zola: (happy) なーんだ、これ、ランニングマシンだろ。大好きなんだ！
- else:
	Jun: (happy) 上りだ！　上りだけ！　落ちるのは誰でもできる！
	~ Learn(Jun, jun_hills)
}
~ Ticks("06:01")
~ AudioClipPlayExternal(sound_heartbeat)
Narrator: 六時一分。いちばん上まで、あと十一段。しばらく前から、ずっと、あと十一段です。
Oksana: (surprised) 車掌さん！　ひどい霧よ！　こんな霧じゃ、発車なんて絶対に無理！
{ errand == "oksana":
	Narrator: お客様の顔を見て、おっしゃいます。ご一緒に練習なさったとおりに。
}
Narrator: 空を見上げました。雲ひとつ、ございませんでした。
~ Ticks("06:02")
Narrator: お客様にお知らせいたします。当列車は、一分遅れております。霧のためでございます。 # dialogue-ui=MeridianVoice
Narrator: 私情のためでございます。 # dialogue-ui=MeridianVoice
~ ActorDestroyExternal("clock")
~ AudioClipPlayExternal(sound_doors)
{ ending == "farewell":
	Narrator: 息を切らした七名様の後ろで、扉が閉まります。下のホールでは、灯りがひとつ、巡りつづけております。
- else:
	Narrator: 息を切らした八名様の後ろで、扉が閉まります。遠くで灯りが回っております。馬は、全頭帰宅いたしました。
}
-> reports

= reports
~ Place(corridor, (Player, Oksana))
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: お客様は、14号室の扉を背に、通路に座り込みます。皆様も、もたれます。扉が、混みあっております。
Player: (thinking) どうやって列車を止めておいたの？
Oksana: (happy) 霧をやったの。全身で、霧をやったの！
Tomas: (neutral) 私は、スープをお持ちしました。機関車の扉まで。そして、何の味がするかをお伝えしました。
Zola: (surprised) そしたら？
Tomas: (thinking) 三十年、変わらぬレシピ。お母様の筆跡。あの方は、座らずにはいられませんでした。
{ errand == "tomas":
	Tomas: (surprised) 机に、瓶が一本ありました。気づいたのは、あとになってからです。
}
Rafael: 線路に寝てたよ。
Zola: (angry) はあ！？　何やってんだ！？
Rafael: (happy) 列車の後ろだよ。ばかじゃないからね。よく休めた。
Robin: (embarrassed) で、時刻表を朗読した。生放送で。ゆっくり、心をこめて。南まわり線は、アンコールされちゃった。
* [みんな、どうかしてるよ]
	~ Love(Zola, 5)
	~ Love(Rafael, 5)
	Zola: (happy) でも、規格は通ってるよ。どうかしてる規格。
* [列車を待たせてもらったの、生まれて初めて]
	~ Dare()
	~ Love(Tomas, 6)
	~ Love(Oksana, 6)
	~ Love(Robin, 6)
	Narrator: 静かになります。どなたかが、餃子を半分くださいます。今までどこにあったのかは、お尋ねになりません。
* [十一分のはずが、十二分だったね]
	~ Love(Jun, 8)
	Jun: (thinking) 知ってる。痛くなるのを待ってるんだけど、来ないな。
- Narrator: 公式に申し上げておきますが、わたくしは泣いておりませんでした。めがねが、曇るのです。 # dialogue-ui=MeridianVoice
Tomas: (surprised) それは、まだ入っているのですか？
-> breakfast

= stay
~ BackgroundFadeExternal(0.7, 1.0, 1.0, "black")
~ ActorDestroyExternal("clock")
~ MusicClipPlayExternal(music_warm, 0.3)
{ driver == Zola:
	Zola: (happy) 別れるのは苦手なんだ！　上るのは、得意！
- else:
	Jun: (happy) ごめん！　誰かは、時間を守らないと！
}
Narrator: 六時一分。オーレリア号は、定刻どおりソレル停留所を発車いたします。お客様を、残して。
Robin: こういうとこ、苦手なんだ。だから、お天気です。オクサナによると、君たちふたりに見込みはないって。 # speaker=outside
Mira: (surprised) そう言ったの？　ほんとに？　ゼロパーセント？
Robin: ゼロ。本人、泣いてる。みんな、最高だって思ってるよ。 # speaker=outside
Narrator: 声が小さくなってゆきます。残ったのはオルガンだけ。どうやら、鳴る気になったようです。
Mira: (embarrassed) 三拍子だ。
* [知ってる。踊ろう]
	~ Love(Mira, 15)
	Narrator: ミラ様は、小声で拍を数えます。目は、回りません。止まっても、まだ。
* [座って。がたつく椅子があるよ]
	~ Love(Mira, 15)
	Mira: (happy) そのままでいいよ。がたがたするの、好きになってきた。
- ~ breakfast_with = Mira
~ DbSaveExternal("story.breakfast", "true")
Narrator: 次の列車は、一年後でございます。わたくしも乗っております。左の窓から、見ております。
-> last_page

= breakfast
~ Place(dining_car, Player)
~ CharacterOutfitSetExternal(Jun, "Default")
~ RosterShowExternal()
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: 七時十分。ご朝食を、八名様分ご用意いたしました。
{ ending == "farewell":
	~ RosterRemoveExternal(Mira)
	Narrator: 八番目の席に、ナプキンがございます。どなたも動かしません。まだ、ご予約済みですので。
- else:
	Jun: (happy) 八人、八席。もう、数えない。
}
Tomas: (surprised) これは、スープではありませんね。
Narrator: トーストでございます。 # dialogue-ui=MeridianVoice
{ playerJob == "PLAYER_JOB_BAKER":
	Narrator: 午前二時、どなたかが、わたくしの物置で生地を寝かせておいででした。どなたやら。ありがとうございます。
- else:
	Narrator: 拍手が起こります。この列車に勤めて三十年。拍手は、初めてでございます。
}
{ ending == "aboard":
	Narrator: しばらく、どなたも何もおっしゃいません。よいほうの沈黙です。バターの溶ける音がいたします。
}
Narrator: 乗客名簿には、まだ「人、一名、中くらい」とございます。もっとよい言葉はないか、皆様に伺いました。
{ FlagGetExternal(entity_player, player_honesty):
	Tomas: (thinking) 正直。辛口で、後味が澄んでいます。
}
{ FlagGetExternal(entity_player, player_kindness):
	Robin: (happy) やさしい。いちばん上に書いて。待ってるから。
}
{ FlagGetExternal(entity_player, player_mischief):
	Zola: (happy) 問題児。推薦状だよ、これ。
}
{ FlagGetExternal(entity_player, player_courage):
	Jun: (happy) 勇敢。あと、ほぼ定刻。
}
{ gave_chair:
- "given":
	Narrator: お客様の椅子には、{without_name}様が。きっちり半分、空けておいでです。
- "kept":
	Narrator: {without_name}様は最後に、いちばん端へ。一度だけ、お客様をご覧になりました。
}
~ temp seat = DbLoadStringExternal("story.last-seat", "somebody")
~ temp delay = DbLoadFloatExternal("story.delay", 11.5)
~ temp dined = DbLoadBoolExternal("story.supper", false)
{ dined and (supper_with != Mira or ending == "aboard"):
	Narrator: {supper_name}様のお向かいが、空いております。ほかにも、ございます。遅れは合計{delay + 1}分。悔いはございません。
- else:
	Narrator: 遅れは合計{delay + 1}分。悔いはございません。
}
Player: (thinking) 椅子が八つ。ほしいのは、向かいの席だけ。 # thought=true # dialogue-ui=Thought
~ RosterHideExternal()
-> choose_chair

= choose_chair
Narrator: お客様は、トーストを手に立っておいでです。どなたの、お向かいに？
* [ロビン]
	~ breakfast_with = Robin
* { supper_with != Robin and (supper_with != Mira or ending == "aboard") } [{supper_name}]
	~ breakfast_with = supper_with
* { glass_with != Robin } [{glass_name}]
	~ breakfast_with = glass_with
* { ending == "aboard" and supper_with != Mira } [ミラ]
	~ breakfast_with = Mira
* (nobody) [誰も選ばなかった席]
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
Narrator: お向かいの椅子には、コートが置いてございます。お客様が近づくと、コートは、もうございません。
{ breakfast_with:
- Robin:
	Robin: (embarrassed) 朝の光だね。明るいと、こういう顔なんだ。座る前に、知らせておこうと思って。
	~ Love(Robin, 12)
	Player: (flirty) 楽なら、後ろを向いてもいいよ。
	Robin: (happy) ううん。今日は、このままがいい。
	Narrator: それから、長いあいだ、どちらも何もおっしゃいません。十一秒たって、アコーディオンが流れます。
	Robin: (embarrassed) 物置だ。テープ、入れっぱなしだった。
	Narrator: おふたりとも、止めには立ちません。
- Mira:
	Mira: この椅子、がたつかないんだ。直してあげようか。
	~ Love(Mira, 12)
	Player: (happy) いつまで乗ってるの？
	Mira: (flirty) 次のカーブの先まで。あとは、それから考える。
	Narrator: テーブルに、帰りの切符がございます。ミラ様はそれを畳んで、一本だけ短い脚の下に挟みました。
- Tomas:
	Tomas: (happy) ソレルに、忘れものをしてきました。ごみ箱の中に。栓は、したままです。
	~ Love(Tomas, 14)
	Player: (surprised) どのくらい、持ち歩いてたの？
	Tomas: (flirty) 三年と二か月と、一日。ここから先は、新しく数えます。トーストはいかがです？
	Narrator: お水を一杯、注いでくださいます。まるで、お祝いの席のように。お祝いの席なのです。
- Zola:
	Zola: (happy) そこに座ると、扉が見えないんだけど。
	~ Love(Zola, 12)
	Player: (thinking) どこうか？
	Zola: (flirty) どいたら、承知しない。
	Narrator: テーブルの下で、お客様の靴ひもは、ゾラ様の靴ひもに結ばれております。二重結び。規格品です。
- Jun:
	Jun: (embarrassed) 忘れもの室に行った。見るだけのつもりで。今、椅子の下にある。
	~ Love(Jun, 12)
	Player: (thinking) いつ弾くの？
	Jun: (happy) 時間が来たら。それがいつか、全然わからない。すごいんだ、これ。
	Narrator: ジュン様の時計は、砂糖つぼの中です。止まったのは時計か、それともご本人か。
- Oksana:
	Oksana: (happy) ふたりの週間予報、作ったの！　ひどいのよ。嵐、沈黙、木曜日からは、もう口もきかないの。
	~ Love(Oksana, 12)
	Player: (flirty) そんなに悪い？
	Oksana: (flirty) 低気圧がこんなにうれしいの、生まれて初めて。
- Rafael:
	Rafael: (surprised) 早起きしたんだ。君のために。もうずっと起きてるよ、ええと……今、何時だい？
	~ Love(Rafael, 12)
	Player: (happy) 七時十分。
	Rafael: (flirty) じゃあ、これは本気だねえ。
	Narrator: お皿の縁で、女王陛下が、はちみつのしずくを一周なさいます。お引っ越しは、お済みのようです。
}
~ DramaMeterShowExternal(breakfast_with, false)
~ PresentationShowExternal(breakfast_with, dining_car, Player)
-> the_others

= the_others
{ breakfast_with != Tomas and breakfast_with != Oksana:
	Oksana: (happy) わたしとトマス？　ないない！　百年たっても、ないわ！
	Tomas: (flirty) ありがとう。お水を、もう一杯？
}
{ breakfast_with != Jun and breakfast_with != Zola:
	Jun: (surprised) 九秒！　バターを塗るだけで！
	Zola: (happy) ヘルメット、かぶって。もう一回。
}
{ breakfast_with != Rafael:
	Narrator: ラファエル様は、目を開けたままお休みです。そのお皿で、女王が朝食をとっておいでです。
}
{ breakfast_with != Robin:
	Robin: (happy) お送りしているのは、朝ごはん。車掌さんのスイッチ、見つけちゃった。では、いちばん長い曲を。 # speaker=outside
}
Narrator: 放送の原稿を、用意しておりました。どうやら、要らないようでございます。
-> last_page

= spare_chair
{ choose_chair.nobody:
	Narrator: 厨房の扉のそばです。お通りになると、皆様が顔を上げます。どなたかが、コートをどけたような気もいたします。
- else:
	Narrator: 心からの、ほほえみです。けれど、席は埋まっております。よそ見をしているあいだに、人は出会うものです。
}
~ TriggerNextFunctionInstantExternal()
~ CameraZoomExternal(0.0, 0.5, "OutQuad")
~ ClearStage()
~ ActorCreateExternal("newspaper", "prop")
~ ActorSignalExternal("newspaper", "picture", GetTRN(image_newspaper))
~ ActorSetScaleExternal("newspaper", 0.6, 0.6, 1.0)
~ ActorSetPositionExternal("newspaper", 0.0, -1.8, 0.0)
Narrator: 残る椅子は、ひとつ。その向かいに、新聞。新聞の後ろに、帽子。
Narrator: 椅子があったので、座ったまででございます。どうか、放送などなさいませんように。
* [バターを渡す]
	Narrator: 恐れ入ります。三十年、どなたも、何も取ってくださいませんでした。お塩も、いただけますか。
* [顔、あったんですね]
	Narrator: そのように聞いております。お尋ねくださったのは、お客様が初めてです。皆様、帽子しかご覧になりませんので。
- Narrator: わたくしにも、ございましたよ。最後通牒が。夜行列車に、うっかり流れ着く者はおりません。
Player: (thinking) 言われたんですか、言ったんですか？
~ CharacterHideExternal(Player, false)
Narrator: 言われました。「列車か、私か」。少し考えさせてほしいと申しました。根が時間に正確なもので。そして、発車時刻でした。
* [それからずっと、ほかの人の話を聞いてきたんですね]
	Narrator: たいていのことは、かき消えます。音量さえ、上げておけば。
	Narrator: ……今のは、ご内密に。気づけば、手にあるのはトーストで、マイクではございません。なかなか、よいものです。
* [今なら、何て言いますか？]
	Narrator: 「ご案内申し上げます」。そのあとは、おそらく、何も。スイッチを入れたまま、あの人に、レールの音を聴いてもらいます。
	Narrator: 厨房の扉の向こうで、すすり泣きが。オクサナ様です。絶対うまくいかない、とおっしゃっています。
* [明日も、ここに座りませんか？]
	~ Learn(Player, player_kindness)
	Narrator: 時刻表を、確認いたしませんと。
	Narrator: 車掌は、時刻表を確認いたします。上下が、逆さまです。可、と書いてあるそうです。
- Narrator: 長い路線でございます。駅は、まだいくつもございます。いつか必ず、どなたかのお向かいにお席をご用意いたします。
Player: (happy) もう、座ってますよ。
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
	Narrator: 次の小さな駅で、郵便袋が棒の先に掛かって届きます。電報が一通。読みました。つい、でございます。
	Narrator: 「マワルノ　トマッタ　コロバナカッタ　ジェラルドガ　ヨロシクト　イスハ　トットイテ」
	Player: (sad) 降りるの、ほんとに下手なんだから。 # thought=true # dialogue-ui=Thought
}
{ ending == "stayed":
	Narrator: 一年後、郵便で写真が届きます。皆様、目をつぶっておいでです。裏には、「椅子ふたつ、ご予約済み」。
	Mira: (flirty) 最後のひと回り。何かにつかまって。たとえば、私とか。
	~ ActorDestroyExternal("gerald")
	~ RemoveListenerExternal("PostSpeak")
	~ RemoveListenerExternal("PreSpeak")
	-> END
}
Narrator: 枕の下に、写真を一枚入れておきました。皆様、目をつぶっておいでです。お客様は、わたくしの親指の後ろです。
~ BackgroundSetExternal(observation_car)
~ TriggerRateThisAppPopupExternal()
-> salt

= salt
Narrator: 最後の山の向こうから、潮の香りがいたします。公式には、この路線に海はございません。
+ [少し眠る]
	Narrator: おやすみなさいませ、{Named("14号室のお客")}様。車掌でした。隙間にご注意ください。いえ、もう、埋まったようでございます。
	~ RemoveListenerExternal("PostSpeak")
	~ RemoveListenerExternal("PreSpeak")
	-> END
+ [起きて、海を探す]
	-> the_sea

= the_sea
// The player goes to the menu from here, and comes back to the choice above.
~ TutorialAddExternal("STORY_SEA_TITLE", "STORY_SEA_MESSAGE", image_episode_3)
~ TutorialShowExternal()
~ ReachedComingSoonContentExternal()
~ MainMenuTransitionExternal()
Narrator: あちらに。いえ。あちらに。見栄っ張りの雲でございました。本物が見えましたら、お起こしいたします。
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
