// A mirror that offers only what is in the shop.
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ EpisodeSetExternal(episode_1)
~ ChapterSetExternal(chapter_2)
~ Place(dining_car, Player)
Player: (happy) Just looking.
~ temp shop = BlobCreateExternal()
~ BlobSetExternal(shop, "include.0", "purchasable")
~ AvatarEditorOpenExternal("Avatar", Player, shop)
Player: (happy) Still me.
-> END
