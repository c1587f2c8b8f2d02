#!/usr/bin/env python3
"""Makes a show whose second season is short and does what no season has done yet.

    tests/season/odd-season.py OUT

OUT/content is what the game reads. Somebody without a body looks for love in it.
"""
import sys

sys.dont_write_bytecode = True
from show import TRN, Show  # noqa: E402

FIRST = """=== aboard
~ SeasonSetExternal(season_1)
~ OpenChapter(chapter_1)
~ Place(platform, Player)
Narrator: All change. This train has fallen in love with another one.
~ SeasonSetExternal(season_2)
-> END
"""
SECOND = """=== loudspeaker
~ OpenChapter(chapter_5)
~ Place(dining_car, Player)
~ RosterAddListExternal((Player, Mira), "")
~ RosterShowExternal()
Narrator: This is your Conductor. I have a date tonight. Kindly look out of the windows. # speaker=outside
~ DramaMeterShowExternal(Mira, true)
~ SetFlagWithToastExternal(entity_narrator, in_bio, true, false)
~ SetFlagWithToastExternal(entity_narrator, known_by_player, true, false)
~ Meet(Narrator, observation_car)
~ DramaMeterShowExternal(Mira, false)
Mira: (Winking) So that's what a voice looks like.

~ RosterHideExternal()
~ RosterRemoveAllExternal()
~ RosterAddListExternal((Narrator, Mira, Zola), "")
~ RosterShowExternal()
Mira: (happy) I'd sit across from him. If I knew where that is.
~ TriggerNextFunctionInstantExternal()
~ CharacterOutfitSetExternal(Mira, "Evening")
Mira: (happy) There. Changed. He'll hear the difference.
~ TriggerNextFunctionInstantExternal()
~ CharacterHideExternal(Mira, false)
Mira: (happy) I was leaving. I've stopped.
~ temp clothes = BlobCreateExternal()
~ BlobSetExternal(clothes, "include.0", "in-the-dark")
~ CharacterOutfitSetByTagsExternal(Mira, clothes)
Zola: (happy) She has changed again. In there. In the dark.
~ RosterHideExternal()

~ DramaMeterShowExternal(Mira, true)
Mira: (happy) Is that my heart or the boiler?
~ Love(Mira, -30)
Mira: (sad) The boiler, then.
~ DramaMeterShowExternal(Narrator, true)
Mira: (happy) And his goes up to eleven.
~ DramaMeterShowExternal(Narrator, false)
~ Learn(Robin, robin_listening)
~ SetFlagWithToastExternal(entity_jun, known_by_player, true, true)
Zola: (surprised) He talks. Somebody has to be good at the rest.
~ Know(Zola)
Zola: (happy) There's a courier under the table, by the way.

~ EmojiBombPlayWithTimerExternal(emoji_tea, 3)
~ EmojiBombPlayExternal(emoji_love)
Zola: (flirty) First it rained tea. Now it's him.
~ EmojiBombStopExternal()

~ ActorCreateExternal("Board", "prop")
~ ActorCreateExternal("bee", "prop")
~ ActorSetParentExternal("bee", "Board")
~ ActorSetPositionExternal("Board", 3.0, 1.0, 0.0)
~ Thing("moth", image_gerald, 0.7, 1.0)
~ Away("moth")
~ ActorCreateExternal("stop", "sign")
~ ActorSetPositionExternal("stop", 1.0, 2.0, 0.0)
~ ActorSetPositionToExternal("bee", "stop")
Narrator: A bee has sat down on the timetable.
Narrator: {ActorGetParentExternal("bee") == "Board" and not ActorExistsExternal("moth"):It is still there|It has the wrong timetable}. So is she.
Narrator: The stop is at {ActorGetPositionXExternal("stop")}, {ActorGetPositionYExternal("stop")}, and the bee at {ActorGetPositionXExternal("bee")}, {ActorGetPositionYExternal("bee")}.
Narrator: For the timetable it sits at {ActorGetRelativePositionXExternal("bee")}, {ActorGetRelativePositionYExternal("bee")}, {ActorGetRelativePositionZExternal("bee")}.
~ ActorDestroyExternal("stop")
~ DramaMeterShowExternal(Mira, true)
Narrator: Who is she? # choices-ui=grid # grid-tab=faces
+ [The one with the horse #character=Mira]
+ [The one with the brakes #character=Zola]
+ [A voice in the dark #character=Narrator]
+ [The courier under the table #character=Jun]
- Narrator: That was the whole question. # choices-ui=grid
~ DramaMeterShowExternal(Mira, false)
Zola: (thinking) Two voices. In one loudspeaker. # speaker=outside # character-incognito=true # thought=true
Narrator: We arrive together.
-> END
"""


def root(scene, beginning):
    return f"INCLUDE trn:game:1:asset:story:header\nINCLUDE {scene}\n-> {beginning}\n-> END\n"


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    show = Show(sys.argv[1])
    scene, chapter = TRN("scene", "chapter-5"), TRN("chapter", 5)
    show.write("story/root.ink", root(TRN("scene", 1), "aboard"))
    show.write("story/root-2.ink", root(scene, "loudspeaker"))
    show.write("story/chapter-1.ink", FIRST)
    show.write("story/chapter-5.ink", SECOND)
    show.change("scenes", lambda old: old | {scene: {"InkFiles": {"en_US": "trn:game:1:asset:story:chapter-5"}}})
    show.change("chapters", lambda old: old | {chapter: old[TRN("chapter", 4)]})
    show.change("episodes", lambda old: old | {
        TRN("episode", 3): old[TRN("episode", 3)] | {"ChapterTRNs": [chapter], "Released": True}})
    show.change("seasons", lambda old: old | {
        TRN("season", 2): old[TRN("season", 2)] | {"InkTRN": "trn:game:1:asset:story:root-2"}})

    def give_pronouns(people):
        people[TRN("character", "zola")].update(SubjectPronoun="PRONOUN_XE", ObjectPronoun="PRONOUN_XEM")
        people[TRN("character", "jun")].update(SubjectPronoun="She", ObjectPronoun="PRONOUN_XEM")
        return people

    def add_mood(moods):
        moods["OverrideDefaultByAnimation"]["Winking"] = {"Body": "happy", "Head": "happy"}
        return moods

    show.change("characters", give_pronouns)
    show.change("avatar-animations", add_mood)
    show.replace("localization/en_us/characters.json",
                 '"entries": {', '"entries": {"PRONOUN_XE": "xe", "PRONOUN_XEM": "xem", "She": "she",')
    show.bake()


main()
