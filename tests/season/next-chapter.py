#!/usr/bin/env python3
"""Makes the season's last minutes, and what updates can make of them.

    tests/season/next-chapter.py OUT

OUT/last-page/content    begins shortly before both endings
OUT/earlier/content      has a chapter more, in front of the player's
OUT/announced/content    has a chapter more, which is not released
OUT/unled/content        has a chapter more, but the story does not lead there
OUT/chapter/content      has a chapter more, and both endings lead there
OUT/soon/content         has "coming soon" behind a question
OUT/soon-over/content    has a chapter in its place, and neither the scene nor the place where one stood
"""
import sys
from pathlib import Path

sys.dont_write_bytecode = True
from show import TRN, Show  # noqa: E402

LAST_PAGE = """=== last_minutes
~ SeasonSetExternal(season_1)
~ OpenChapter(chapter_4)
~ Place(observation_car, Player)
Narrator: How does it end?
* [On the carousel]
	~ ending = "stayed"
* [On the train]
- -> sorrel_halt.last_page
"""
SOON = """=== last_minutes
~ SeasonSetExternal(season_1)
~ OpenChapter(chapter_4)
~ Place(observation_car, Player)
Narrator: Whose hand do you take?
* [Mira's]
	~ Love(Mira, 10)
* [Zola's]
	~ Love(Zola, 10)
- -> next
=== next
"""
CHAPTER = """=== salt_water
~ OpenChapter(chapter_5)
~ Place(platform, Player)
~ Love(Zola, 1)
Narrator: There it is. It was behind the mountain all the time. Mira {LoveOf(Mira)}, Zola {LoveOf(Zola)}.
Narrator: I told you that it would be salty.
-> END
"""


def begin_with(show, story):
    show.write("story/chapter-4.ink", story + (show.season / "story/chapter-4.ink").read_text())
    show.replace("story/root.ink", "-> aboard", "-> last_minutes")


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    out = Path(sys.argv[1])
    last_page = Show(out / "last-page")
    begin_with(last_page, LAST_PAGE)
    last_page.bake()

    for name, episode in ("earlier", 2), ("announced", 3), ("unled", 2), ("chapter", 2):
        update = Show(out / name, of=last_page)
        update.add_chapter(5, CHAPTER, episode, first=name == "earlier")
        if name == "chapter":
            update.replace("story/chapter-4.ink", "-> END", "-> salt_water")
        update.bake()

    soon = Show(out / "soon")
    begin_with(soon, SOON + (soon.season / "scene/sceneDraftPlaceHolder.ink").read_text())
    soon.bake()
    update = Show(out / "soon-over", of=soon)
    update.add_chapter(5, CHAPTER, episode=2)
    update.replace("story/chapter-4.ink", "- -> next\n=== next\n", "- -> salt_water\n=== never\n")
    update.bake()
    places = update.folder / "content/cdn/content/data/locations.json"
    places.write_text(places.read_text().replace(TRN("location", "observation-car") + '"', TRN("location", "glass-car") + '"'))


main()
