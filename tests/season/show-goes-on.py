#!/usr/bin/env python3
"""Makes the season for those who play it for years, and its next two updates.

    tests/season/show-goes-on.py OUT

OUT/season/content     Mira lets anybody stay on the carousel, and likes them equally well in the end
OUT/chapter/content    has a chapter more, which ends with "coming soon". The last lines are others, a dress and a hairdo
                       are gone, and the record of a nose cannot be read
OUT/years/content      has another season behind it, and all pieces again
"""
import json
import sys
from pathlib import Path

sys.dont_write_bytecode = True
from show import TRN, Show  # noqa: E402

TALLY = "Mira {LoveOf(Mira)}, coins {DbLoadIntExternal(\"currency\", 0)}"
CHAPTER = f"""=== salt_water
~ OpenChapter(chapter_5)
~ Place(platform, Player)
~ CharacterOutfitSetExternal(Player, "Default")
~ Love(Mira, 1)
~ Enter(Player)
Player: (happy) It really is the sea{{ActorExistsExternal("ride"):, with a carousel in it}}. {TALLY}.
Narrator: Nobody has told the timetable. Do you go in?
* [Up to the knees]
	~ Love(Mira, 10)
	Player: (happy) Up to the shoulders!
	END_OF_LINE
* [Not without my shoes]
	END_OF_LINE
"""


def chapter_until(call):
    return CHAPTER.replace("END_OF_LINE", f"{call}\n\t-> END")


SEASON = f"""=== lighthouse
~ OpenChapter(chapter_6)
~ Place(platform_night, Player)
~ Enter(Player)
Player: (happy) Somebody has left the light on for us. {{salt_water:{TALLY}.}}
Narrator: It was the lighthouse keeper. He says that it is his job.
-> END
"""


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    out = Path(sys.argv[1])
    season = Show(out / "season")
    # Whoever plays by themselves comes out of a mirror as somebody else.
    season.replace("story/chapter-3.ink", '\t~ Mirror("PlayerCreation", "Default")\n', "")
    season.replace("story/chapter-4.ink", "{ love_mira >= 45 } [Move over.", "[Move over.")
    season.replace("story/chapter-4.ink", "= last_page\n", "= last_page\n~ Love(Mira, 50 - LoveOf(Mira))\n")
    # One end goes on behind its last line, the other one does not.
    season.replace("story/chapter-4.ink", "= signal\n", "= signal\n~ Love(Mira, 1)\n")
    season.replace("story/chapter-4.ink", "- Narrator: Good night, ", "- ~ Love(Mira, 1)\nNarrator: Good night, ")
    season.replace("story/chapter-4.ink", """{ DbLoadIntExternal("story.journeys", 0) > 1:
	~ TriggerRateThisAppPopupExternal()
}
-> signal""", "-> END")
    season.bake()

    chapter = Show(out / "chapter", of=season)
    chapter.add_chapter(5, chapter_until("~ ReachedComingSoonContentExternal()"), episode=2)
    chapter.replace("story/chapter-4.ink", "= signal\n~ Love(Mira, 1)\n", "= signal\n")
    chapter.replace("story/chapter-4.ink", "-> END", "-> salt_water")
    chapter.replace("story/chapter-4.ink", "Mira: (flirty) Last round. Hold on to something.",
                    "Mira: (happy) One more?\n\tMira: (flirty) And then one more. Hold on to something.")
    chapter.replace("story/chapter-4.ink", "Narrator: Good night, ",
                    "Narrator: The lamps are out. I have counted them.\nNarrator: Sleep well, ")
    chapter.bake()

    years = Show(out / "years", of=chapter)
    years.write("story/chapter-5.ink", chapter_until("~ SeasonSetExternal(season_2)"))
    years.write("story/root-2.ink", "INCLUDE trn:game:1:asset:story:header\n-> lighthouse\n-> END\n")
    years.add_chapter(6, SEASON, episode=3, root="root-2")
    for records, trn, news in (("seasons", TRN("season", 2), {"InkTRN": "trn:game:1:asset:story:root-2"}),
                               ("episodes", TRN("episode", 3), {"Released": True})):
        years.change(records, lambda old, trn=trn, news=news: old | {trn: old[trn] | news})
    years.bake()

    # Nobody who bakes a season forgets a dress that somebody wears, but a file can be damaged on its way.
    file = chapter.folder / "content/cdn/content/data/equipment.json"
    pieces = json.loads(file.read_text())
    del pieces[TRN("equipment", "dress-dots")], pieces[TRN("equipment", "hair-quiff")]
    pieces[TRN("equipment", "nose-small")]["SpritesTRN"] = 5
    file.write_text(json.dumps(pieces))


main()
