// Stands where a chapter is not ready: the development menu puts it there.
~ ReachedComingSoonContentExternal()
~ AddListenerExternal("PreSpeak", "before_line")
~ MainMenuTransitionExternal()
Narrator: ...
-> END
