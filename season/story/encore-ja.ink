// The bonus scene in Japanese: the same, line for line, as encore.ink.

=== encore ===
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ Place(corridor, Player)
~ MusicClipPlayExternal(music_tender, 0.3)
Narrator: 午前三時。忘れもの室。傘が四十本、トランペットがひとつ、恋文の入った左の靴が片方。
Jun: (surprised) これは、見た目どおりじゃない。
Narrator: 見た目は、眠った子を抱くように、バイオリンを抱えた男性です。
Jun: (embarrassed) 捨てられてないか、見に来ただけ。名前が書いてあるんだ。クレヨンで。
* [ランプを持ってあげる]
	Narrator: ランプをお持ちになります。ジュン様は糸巻きをひとつ締め、もうひとつ締めます。トランペットは、見ないふりです。
* [傘の上に座る]
	Narrator: お座りになります。ぎしり。ジュン様はそれを拍手と思い、あやうく退場なさるところでした。
- Jun: (thinking) 九十一小節目は、休符なんだ。ちゃんと数えなきゃいけない。ただ遅れるのとは、違う。
Narrator: …… # dialogue-ui=Hidden # hidden-time-limit=3
Jun: (happy) ほら。今の。今のが、休符。
Narrator: そして、九十二小節目をお弾きになります。
Narrator: 描写したいのはやまやまですが、両目に何か入りまして。おそらく、スープでございます。
~ CharacterAnimationPlayExternal(Jun, "happy")
Jun: (flirty) 時計、見なかったね。
* [持ってないから]
	Jun: (happy) いいね。そのままでいて。
* [別のものを数えてた]
	Jun: (embarrassed) いくつ？
	Player: (flirty) 途中で、わからなくなった。
- Narrator: ジュン様は、バイオリンを棚に戻します。また手に取り、連れて帰ります。三つ隣の部屋まで。十四年、かかりました。
-> END
