// Chapter 2 in Japanese: the same story, line for line, as chapter-2.ink.

=== second_sitting ===
~ Place(corridor, Player)
~ OpenChapter(chapter_2)
~ MusicClipPlayExternal(music_warm, 0.3)
Narrator: 二十二時五十分。二回目のディナーは、正装でございます。
Narrator: 通路の突き当たりに、夜のお召し物が掛かっております。お忘れ物です。皆様、お急ぎで降りられますので。
* [着替える]
	Narrator: 片袖ずつ、どうぞ。あそこで最後に慌てた方は、まだ中にいらっしゃいます。
	~ Mirror("Outfit", "Evening")
	~ dressed_up = true
	~ ModifierAddExternal(entity_player, good_coat)
	Narrator: 窓が、お客様を二度見しました。皆様もなさいますよ。
* [このまま行く]
	Narrator: かしこまりました。ご決断として、ご紹介いたします。
- -> tables

= tables
~ Place(dining_car, (Player, Oksana, Jun, Rafael))
~ CharacterOutfitSetExternal(Robin, "Evening")
~ CharacterOutfitSetExternal(Mira, "Evening")
~ CharacterOutfitSetExternal(Rafael, "Evening")
~ CharacterOutfitSetExternal(Zola, "Evening")
~ RosterAddListExternal((Robin, Rafael), "")
~ RosterShowExternal()
Narrator: ひと品しかないメニューを、七名様が熟読しておいでです。お読みなのは、お互いのお顔です。
Zola: 出口がふたつ。フォークが十九本。火が出たら、あたしについてきな。叫ぶなよ、空気がもったいない。
~ Seat(Zola)
Oksana: (happy) 今夜、恋の確率は七十パーセント！　恋の予報は、いつもはずれるけど。窓ぎわには寒冷前線よ。
~ Seat(Oksana)
Tomas: 私が、その窓です。
~ Seat(Tomas)
Jun: パンは、あと九分でなくなる。八分。焦ってない。把握してるだけ。
~ Seat(Jun)
Oksana: (surprised) この人、パンの時間を計ってるわ！
Jun: (happy) 誰かが愛してやらないと。
~ Know(Rafael)
Rafael: ...
Zola: (thinking) 寝てる？
Rafael: (happy) 早めに来ただけ。
~ MusicClipPlayExternal(music_tense, 0.3)
~ Seat(Mira)
~ Gerald()
Narrator: そこへミラ様が現れ、八つめの椅子を引いて、木馬をお座らせになります。
Jun: それはない。食べもしないのに。
Mira: あんたも食べてないでしょ、吸いこんでる。こいつは予約済み。
Zola: (angry) 誰かがソレルで降ろされるんだよ、椅子が足りないせいで。それのために？
Mira: (neutral) 予約済み。
Rafael: (thinking) その馬、何するの？
Mira: 回る。
Rafael: (happy) こっちより働いてるねえ。
Narrator: 声を荒らげはなさいません。馬にナプキンをお掛けになります。なぜか、皆様がお客様をご覧です。
* [わけがあるんだと思う]
	~ horse_sits = "yes"
	~ Love(Mira, 8)
	~ Love(Zola, -5)
	Mira: (surprised) ……あるよ、じつは。
	Zola: (angry) へえ。じゃあ、あんたの椅子をやりな。
* [立ってもらえば？　脚は四本あるし]
	~ horse_sits = "no"
	~ Love(Zola, 6)
	~ Love(Jun, 4)
	~ Love(Mira, -3)
	Zola: (happy) それだよ！　やっと話のわかるやつが来た。
	Mira: (sad) 九十年、立ちっぱなしなんだけどね。
* [誰が降りるにしても、今夜は誰もひとりで食べない]
	~ Love(Oksana, 5)
	~ Love(Tomas, 5)
	~ Dare()
	Oksana: (happy) まあ、高気圧。これは立派な高気圧よ。
- ~ RosterHideExternal()
-> toast

= toast
{ dressed_up:
	Robin: (embarrassed) その服……言葉、用意してたのに。いい言葉だったんだ。
}
Narrator: スープの前に、ひとことご挨拶をいただく習わしです。あとでは、どなたもその気になりませんので。
Robin: (embarrassed) パス。声がラジオ向きで、顔もラジオ向きなんだ。
Zola: (happy) 馬の隣の人！　何か言いなよ！
Narrator: 馬の隣の人とは、お客様です。グラスをお持ちです。お立ちです。いつ、お立ちになりました？
* [向かいの席の人に]
	~ Love(Robin, 4)
	~ Love(Tomas, 3)
	Narrator: 七名様が顔を上げ、すぐに伏せました。おふたりだけ、ほんの少し遅れて。
	Tomas: (thinking) 短い。澄んでいる。余韻が長い。
* [最後まで怒らなかった、ジェラルドに]
	~ Love(Mira, 5)
	~ Love(Zola, 3)
	~ AudioClipPlayExternal(sound_clink)
	Narrator: 「ジェラルドに！」七名様と、空耳でなければ、スピーカーが一台。
	Mira: (embarrassed) やめてよ、つけあがるから。
* [誰も降りないことに]
	~ Love(Oksana, 4)
	~ Love(Jun, 3)
	~ Dare()
	Narrator: 静まりました。ジュン様が時計を外し、伏せて置かれます。ご存じの方々が、息をのみました。
	Oksana: (sad) 続くでしょう、っていう予報なの。だから、まずいのよ。
- Narrator: ありがとうございます。二回目のスープは、「残り物すべてのヴルーテ」でございます。 # dialogue-ui=MeridianVoice
Tomas: 同じスープです。
-> choose_table

= choose_table
~ ActorDestroyExternal("gerald")
Narrator: 空席は四つ。それぞれ、向かいにどなたかがおいでです。 # choices-ui=grid # grid-tab=faces
+ [ロビン #character=Robin]
	~ supper_with = Robin
	~ supper_name = "ロビン"
	-> with_robin
+ [ミラ #character=Mira]
	~ supper_with = Mira
	~ supper_name = "ミラ"
	-> with_mira
+ [トマス #character=Tomas]
	~ supper_with = Tomas
	~ supper_name = "トマス"
	-> with_tomas
+ [ゾラ #character=Zola]
	~ supper_with = Zola
	~ supper_name = "ゾラ"
	-> with_zola

= with_robin
~ Sit()
Robin: (surprised) 戻ってきてくれた。曲のあとは、たいてい誰も戻らないのに。
Robin: (embarrassed) メモ、作ってきたんだ。もしもに備えて。話題が三つと、冗談がひとつ。
* [冗談で]
	Robin: 夜行列車は、どうして秘密をしゃべらないでしょう？
	Player: (thinking) どうして？
	Robin: (embarrassed) 壁が薄いから、と……オチを忘れた。
	~ Love(Robin, 8)
	~ Learn(Robin, robin_bad_jokes)
	Narrator: ずいぶん長く、お笑いになりました。冗談のせいではございません。
* [話題その三で]
	Robin: (thinking) その三は「相手のことを聞く」としか書いてない。
	Player: (happy) それ、こっちのことだね。
	~ Love(Robin, 8)
	~ Learn(Robin, robin_listening)
	Robin: (happy) うん。だから、聞いてる。
- { playerUltimatumValue == "got":
	Robin: (sad) 最後通牒なら、こっちは言ったほう。「本気になったら電話して」って。
	Robin: (neutral) 誰もかけてこなかった。電話相談の番組をやってるのにね。
- else:
	Robin: (sad) 最後通牒は、朝ごはんのとき言われた。「わたしか、夜勤か」って。
	Robin: (neutral) それで、時計を見ちゃったんだ。それが答えだったみたい。
}
* [手を取る]
	~ Love(Robin, 12)
	~ Dare()
	Narrator: 温かい手です。電話番号が書いてあります。よく見ると、放送局の番号です。
	Robin: (embarrassed) 迷子になったとき用。誰か、スタジオに返してくれるかもしれないから。
	Player: (flirty) かけるよ。もう小銭もあるし。
* [パンを渡す]
	~ Love(Robin, 8)
	Narrator: 最後のひと切れです。この車両でそれが何を意味するか、おふたりともご存じです。
	Robin: (surprised) ジュンに見られた。小さい手帳につけてるよ。
* { caller == "hidden" } [あの夜の、九人めの電話。わたしだよ]
	~ caller = "told"
	~ Love(Robin, 14)
	~ Dare()
	Robin: (surprised) 知ってる。「木曜日」のときから。黙ってるのが、礼儀かなって。
- Narrator: ろうそくが水たまりになり、給仕が逆さの椅子になるまで、お話しになりました。
Robin: (flirty) お送りしたのは、ロビンとスープ。チャンネルは、そのままで。
-> standings

= with_mira
~ Sit()
~ Gerald()
Mira: 座って。そこじゃない、そいつの干し草。
Narrator: 干し草はございません。それでも、お客様はずれます。
Mira: (thinking) あんたの椅子、がたつくね。スプーン貸して。
* (spoon) [スプーンを渡す]
	Narrator: 椅子の脚に、何かをなさいました。がたつきが止まります。スプーンは、二度とスプーンに戻れません。
	~ Love(Mira, 6)
	~ Learn(Mira, mira_mending)
* [がたつくの、けっこう好き]
	~ Love(Mira, 8)
	Mira: (surprised) がたつきが好きな人なんて、いないよ。
	Player: (happy) おかげで眠くならない。
- Mira: 私のところに来るのは、みんなペンキが七層。誰もが上から塗るだけ。削る人がいない。
Mira: 昔、ある男に言った。一緒に来るか、そこに残るか。残るほうだった。
Mira: (neutral) まだいるよ。確かめた。ある意味、とても頼れるやつ。
* [来てほしかった？]
	~ Love(Mira, 10)
	~ Dare()
	Mira: (sad) 列車を追いかけて走ってほしかった。高望みじゃないよ。遅い列車だし。
* [それからずっと、回ってるんだね]
	~ Love(Mira, 6)
	Mira: (thinking) 気をつけなよ。こっちにはスプーンがある。
* { playerJob == "PLAYER_JOB_TUNER" } [ところで、ワルツを口ずさんでるよ]
	~ Love(Mira, 12)
	~ Learn(Mira, mira_organ_music)
	Mira: (embarrassed) 口ずさんでない。あの曲は嫌いだし。それに、四拍子だった。
	Player: (happy) 三拍子だったよ。
- Narrator: ジェラルドは黙っております。年の功の、お心づかいです。
Player: (thinking) どの層が本当の色か、どうしてわかるの？
Mira: (thinking) わからない。気に入った色が出たら、やめる。それから、これが元の色です、って言いきるの。
* [人の場合は？　どこでやめる？]
	~ Love(Mira, 8)
	Mira: (embarrassed) だいたい、玄関先。
	Narrator: スープで、テーブルクロスに小さな円をお描きになります。そして、その外側に、もうひとつ。
* [それで、ジェラルドは何色だった？]
	~ Love(Mira, 6)
	Mira: (happy) 赤。真っ赤で、耳は金。もう少し聞かないでほしいって顔してる。
- Narrator: おふたりの間のろうそくは、残りわずか。予備のことは、どちらもおっしゃいません。
Mira: (flirty) こいつ、あんたのこと気に入ってる。人を見る目は最低なんだけどね。まあ、様子見かな。
~ ActorDestroyExternal("gerald")
-> standings

= with_tomas
~ Meet(Tomas, dining_car)
~ Sit()
Narrator: トマス様は、水のグラスを三つ並べておいでです。水のグラス三つに、そっくりです。
Tomas: 左から、湧き水、水道水、そして、水道水を湧き水として売る、アントンという男です。
* [左を飲む]
	Player: (thinking) 冷たい。石。ちょっと、すまし顔。
	~ Love(Tomas, 9)
	Tomas: (surprised) すまし顔。そう。二十年、誰もその言葉を見つけられなかった。
* [アントンを飲む]
	~ Love(Tomas, 7)
	Player: (happy) 感じのいい人。買っちゃいそう。
	Tomas: (happy) 皆、買うのです。私は、彼の結婚式にも出ました。
- ~ Learn(Tomas, tomas_water)
Tomas: 私は、街でいちばんの鼻でした。丘も、年も、その家の夫婦げんかも、味でわかった。
Tomas: (neutral) そして言われました。瓶か、私か、と。長く考えすぎて、両方に去られました。
* [どのくらい前？]
	~ Love(Tomas, 8)
	Tomas: 三年と二か月。私は日を数えません。日が、私を数えるのです。
	~ Learn(Tomas, tomas_plain_answers)
* [椅子の下の鞄、何が入ってるの？]
	~ Love(Tomas, 10)
	~ Dare()
	Narrator: コルクの栓をした、沈黙です。
	Tomas: (sad) 最後の一本です。開けていません。写真を持ち歩く人も、いるでしょう。
	~ Secret(Tomas, tomas_last_bottle)
* [わたしは？　どんな味がする？]
	~ Love(Tomas, 12)
	Tomas: (thinking) 温かい道に降る雨。胡椒を少し。わざと開けたままの扉。
	Narrator: 口ひげも、ご満足のようです。ご本人より先に動きました。
- Tomas: (thinking) この列車では、誰もが自分を、洪水か砂漠にたとえます。あなたは、どちらとも言わなかった。
Player: (happy) どっちかというと、水たまりかな。
Tomas: (happy) 子どもは水たまりが好きです。空が丸ごと入る。謙遜なさらず。
* [それ、口説き文句？]
	~ Love(Tomas, 5)
	Tomas: (embarrassed) リースリングに使った文句です。ずっと、誰かを待っていました。
* [スープにも、ひとこと]
	~ Love(Tomas, 6)
	Tomas: (neutral) いいえ。私には評判があり、評判には家族がいます。
- Tomas: (embarrassed) ふだんは、もっと無口です。水のせいでしょう。
-> standings

= with_zola
~ Meet(Zola, dining_car)
~ Sit()
Zola: あたしから扉が見える席に。いや、あんたは、あたしが見える席に。よし。扉よりいい。
Zola: (thinking) 料理ののったテーブルから、クロスだけ引き抜いたこと、ある？
* [一度だけ。その話はしないことになってる]
	~ Love(Zola, 7)
	Zola: (happy) じゃあ、失敗は知ってるんだ。上出来。技術ってのは、ほとんどそれだよ。
* [ない。でも、もうスープはかぶってる]
	~ Love(Zola, 6)
	Zola: (happy) なら、失うものはないね。いちばん好きな相棒だ。
- Zola: 三で行くよ。速く、下へ、信じて引く。一。
~ AudioClipPlayExternal(sound_heartbeat)
Zola: 二。
* (on_two) [二で引く]
	~ Learn(Player, player_mischief)
	~ Love(Zola, 10)
	~ AudioClipPlayExternal(sound_whoosh)
	Narrator: クロスが舞います。スープ皿ふたつ、スプーン二本、ろうそく一本。元の場所で、少々動揺しております。
	Zola: (surprised) 今の、二だよ！
	Player: (happy) 早めに信じてみた。
* [三で引く]
	~ Learn(Player, player_courage)
	~ Love(Zola, 9)
	~ AudioClipPlayExternal(sound_whoosh)
	Narrator: クロスが舞います。スープは、顔も上げませんでした。
	Zola: (happy) 結婚しよう。ものの例えだよ。たぶんね。
* [引かずに、手を握る]
	~ Dare()
	~ Love(Zola, 12)
	Narrator: どなたも、何も引きません。スープが冷めます。どちらからも、苦情はございません。
	Zola: (embarrassed) それ……段取りと違う。
- ~ Learn(Zola, zola_falling)
Narrator: 隣のテーブルで、ジュン様が片手で拍手をなさいます。もう片方は、パンです。
~ Learn(Zola, zola_nerve)
Zola: (happy) 怖がらないのがコツだと思われてる。違うんだ。予定どおりに怖がるのさ。
* [今は、怖い？]
	~ Love(Zola, 7)
	Zola: (thinking) 馬、ろうそく、あんた。このうちふたつは、稽古してきた。
* [落ち方、教えて]
	~ Love(Zola, 8)
	Zola: (happy) あごを引く。息を吐く。場所は先に決めとく。たいていのことに効くよ。
- Narrator: フォークを持ち上げ、その下の編み物を探し当てられました。とても小さなヘルメットです。
Player: (surprised) それ、ジェラルドの？
~ Learn(Zola, zola_knitting)
Zola: (embarrassed) だって、あの防火バケツ、すぐそばだったろ。
Zola: (neutral) あたしの最後通牒は、撮影所でさ。「落ちるのをやめるか、おれが受け止めるのをやめるか」って。
Player: (thinking) それで？
Zola: (sad) 落ちたよ。仕事だからね。あいつは、サンドイッチを買いに行ってた。
Zola: (thinking) 本当に怖いもの、教えようか。動く階段。しゃべったら、すごく高いところから否定するからね。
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
Narrator: 透明性の観点から、どなたの鼓動がどのくらい速いか、小さな表をつけております。 # dialogue-ui=MeridianVoice
Zola: (angry) 何をつけてるって？
~ LoveLeaderboardOpenWithBackgroundExternal((Robin, Mira, Tomas, Jun, Oksana, Rafael, Zola), dining_car, "standings")
Narrator: 非公開とは、申し上げておりません。 # dialogue-ui=MeridianVoice
~ temp first = BlobGetStringFromListByIndexExternal("standings", "Ink_ShortName_ranking", 0)
{ first == "NULL_DATA" or first == "Soup":
	Narrator: 皆様、急に天井へ興味がおありです。
- else:
	Narrator: {first}様、急に天井へ興味がおありです。
}
Jun: (surprised) 小数点がある。なんで小数点があるんだ？
Narrator: 椅子が、七脚しかございませんので。 # dialogue-ui=MeridianVoice
Tomas: (thinking) 心は、足し算できません。……私は、何点でしょう。
Zola: (angry) 順位なんか気にしてない。数え直せって言ってるだけ。
* [表を折って、舟にする]
	~ Love(Zola, 4)
	~ Love(Tomas, 3)
	Narrator: 舟はその晩ずっと、スープに浮かんでおりました。ときどき、どなたかが、どなたかの前を通らせます。
* [車掌は何位なのか、聞いてみる]
	~ Dare()
	~ Love(Robin, 3)
	~ Love(Jun, 3)
	Narrator: ... # dialogue-ui=Hidden # hidden-time-limit=2
	Narrator: 回線に、不具合があるようでございます。 # dialogue-ui=MeridianVoice
* [もらっておく]
	~ Love(supper_with, 4)
	Narrator: ポケットにおしまいになりました。それをご覧になった{supper_name}様は、天井を見るのをお忘れです。
- -> goodnight

= goodnight
~ Place(corridor, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: 零時半。通路の幅は、ひとりと半分。お客様と{supper_name}様で、おふたりです。
{ supper_with:
- Robin:
	Robin: (embarrassed) いつもなら、ここでジングルなんだけど。
	* [じゃあ、歌って]
		~ Love(Robin, 7)
		Narrator: 鼻歌です。音は四つで、なぜか「交通情報」と聞こえます。
		-> night
	* [おやすみ、一人めのリスナーさん]
		~ Love(Robin, 8)
		Robin: (surprised) リスナー側は初めてだ。何がもらえるの？
		Player: (flirty) 次の回に進めます。
		-> night
- Mira:
	Mira: これ、私の部屋。扉が引っかかるの。二回直した。わざとだと思う。
	* [まだ外にいてほしいんじゃない？]
		~ Love(Mira, 8)
		Mira: (embarrassed) だったら、そう言えばいいのに。大人の扉らしく。
		-> night
	* [一緒に押す]
		~ Love(Mira, 8)
		Narrator: おふたりで、もたれます。開きました。おふたりとも、しばらくそのまま、何もないところに、もたれておいでです。
		-> night
- Tomas:
	Tomas: (thinking) こういうとき、余韻の話をするものです。長かったかどうか。
	* [長かった？]
		~ Love(Tomas, 8)
		Tomas: (flirty) まだ、終わっていません。
		-> night
	* [水を一杯、渡す]
		~ Love(Tomas, 9)
		Tomas: (surprised) 14号室の蛇口ですね。鉄、夜、歯みがき粉を少し。グラスは、いただいておきます。
		-> night
- else:
	Zola: (thinking) さて。扉だ。そっちと、こっち。あいだの壁が四センチ。測った。安全のために。
	* [ベッドから落ちたら、ノックして]
		~ Love(Zola, 8)
		Zola: (happy) 床で寝てる。手間が省けるだろ。
		-> night
	* [眠れなかったら、ノックして]
		~ Love(Zola, 9)
		Narrator: お入りになりました。きっかり一秒の間。ノックが聞こえます。
		-> night
}

= night
~ Place(corridor, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: 一時半。14号室。レールは同じことを繰り返し、もう少しで、意味がわかりそうです。
Narrator: 寝台の上に、小さなラジオがございます。鳴ったためしはありません。それが、咳払いをしました。
Robin: おはよう、オーレリア。ここは……物置、かな。マイクのある。 # speaker=outside # uuid=night-radio
Robin: 車掌さんは、線路の牛を見に行った。スイッチを入れたままで。 # speaker=outside
Robin: だからこれは、眠れない人のための番組。つまり、みんなだね。壁、薄いから。 # speaker=outside
Narrator: 扉の下から、紙が一枚。「リクエストは？」
-> request

= request
Narrator: なお、通路の突き当たりには、公式には壁である扉がございます。
* [もうすぐいなくなる人に、一曲]
	~ song_for = "leaving"
	~ Love(Robin, 6)
	Robin: 四号車に、字はすごくきれいで、間がすごく悪い人がいる。 # speaker=outside
	Robin: いちばん長い曲を、かけるね。 # speaker=outside
* [司会の人に、一曲]
	~ song_for = "robin"
	~ Love(Robin, 10)
	~ ModifierRemoveExternal(entity_robin, cold_soup)
	Robin: これ……自分宛てだ。そんなの、今まで、誰も…… # speaker=outside
	Narrator: 四秒の沈黙。お客様は、お数えになりました。
	Robin: うん。そう。音楽。 # speaker=outside
	{ supper_with != Robin:
		~ Love(supper_with, -5)
		Narrator: すぐ近くで、どなたかがラジオをお切りになりました。
	}
* { supper_with != Robin } [{supper_name}に、一曲]
	~ song_for = "supper"
	~ Love(supper_with, 8)
	~ Love(Robin, -2)
	Robin: {supper_name}へ。「わかっている者」より。へえ。いいな、{supper_name}。 # speaker=outside
	Narrator: すぐ近くで、どなたかがラジオの音を上げました。
* [「よく眠って」と書いて、戻す]
	~ song_for = "nobody"
	~ Love(Robin, 4)
	Robin: 「よく眠って」。これ、毎晩読むよ。止められるまで。 # speaker=outside
* [壁の鍵を開ける #requires=trn:game:1:data:item:key]
	~ song_for = "robin"
	~ Dare()
	~ Love(Robin, 14)
	~ DeviceVibrateExternal()
	Narrator: 鍵が回ります。壁の向こうは、物置、マイク、そして、すきま風よけに電気の笠をかぶったロビン様です。
	Robin: (surprised) 入っちゃだめだよ！　早く入って、静けさが逃げる。
	Narrator: ふたりで入れます。お気になさらなければ。ロビン様に一曲、とお客様。どちらも、お気になさいません。
	Narrator: 一時間後、お客様は寝台の上です。電気の笠を、まだかぶっておいでです。
- -> lights_out

= lights_out
~ TriggerNextFunctionInstantExternal()
~ AudioClipPlayExternal(sound_train_horn)
Narrator: はるか前方で、牛が考えを改めます。列車が動きだします。
Narrator: 七名様が、同じラジオに耳を澄ましておいでです。どなたも、ご自分のことだと信じて。
~ temp notes = BlobCreateExternal()
~ BlobSetExternal(notes, "Soup", 2)
~ BlobSetExternal(notes, "delay", 11.5)
~ BlobSetExternal(notes, "snores", false)
~ BlobSetExternal(notes, "asked.zola", true)
~ BlobSetExternal(notes, "asked.oksana", true)
~ BlobSetExternal(notes, "asked.horse", true)
~ DbSaveBlobExternal("story.notebook", notes)
~ DbSaveExternal("story.delay", "11.5")
~ ScheduleLocalNotificationExternal(720, "車掌", "おはようございます。寝言をおっしゃっていました。朝食は、スープでございます。")
Narrator: おやすみなさいませ。車掌でした。ずっと、おりました。 # dialogue-ui=MeridianVoice
~ MusicFadeOutExternal(1.0)
~ AudioClipPlayExternal(sound_pop)
Narrator: 寝台の上のラジオが、もう一度、かちりと鳴ります。どなたかが、ボタンを押し間違えました。
Narrator: 雨。ひどい雨。閉まらない扉。それから、息を切らし、小銭の尽きた声。お客様の声です。
~ AudioClipPlayExternal(sound_heartbeat)
Robin: (surprised) ごめん。テープ、間違えた。 # speaker=outside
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
