#!/usr/bin/env python3
"""Makes a show that has run for years: the season's first chapter, and its second one again and again.

    tests/season/long-show.py OUT SEASONS [CHAPTERS [PEOPLE]]

CHAPTERS in each season, 60 unless said otherwise, five to an episode if that goes. PEOPLE is how often each of the cast is there.
OUT/season is the source, OUT/content what the game reads: `./run --content OUT/content`.
"""
import json
import re
import sys
from pathlib import Path

sys.dont_write_bytecode = True
from show import TRN, Show  # noqa: E402


def head(chapter):
    return "second_sitting" if chapter == 2 else f"second_sitting_{chapter}"


def write_story(folder, seasons, length):
    def following(chapter):
        if chapter % length:
            return f"-> {head(chapter + 1)}"
        season = chapter // length + 1
        return f"~ SeasonSetExternal(season_{season})\n-> END" if season <= seasons else "-> END"

    first, again = (folder / f"story/chapter-{number}.ink" for number in (1, 2))
    template = again.read_text()
    knots = "|".join(re.findall(r"^=== (?:function )?(\w+)", template, re.MULTILINE))
    template = re.sub(rf"\b({knots})\b", r"\1_NUMBER", template)
    first.write_text(first.read_text().replace("-> second_sitting", following(1)))
    for chapter in range(2, seasons * length + 1):
        text = template.replace("second_sitting_NUMBER", head(chapter)).replace("_NUMBER", f"_{chapter}")
        text = text.replace("chapter_2", f"chapter_{chapter}").replace("-> under_glass", following(chapter))
        if (chapter - 1) % length == 0:
            before = head(chapter - 1) if chapter > 2 else "aboard"
            text = text.replace("Narrator: Twenty", f"Narrator: {{{before}:Again.|Lost.}} Twenty")
        (folder / f"story/chapter-{chapter}.ink").write_text(text)
    for season in range(1, seasons + 1):
        chapters = range((season - 1) * length + 1, season * length + 1)
        (folder / f"story/root{f'-{season}' if season > 1 else ''}.ink").write_text("\n".join([
            "INCLUDE trn:game:1:asset:story:header", *(f"INCLUDE {TRN('scene', chapter)}" for chapter in chapters),
            f"-> {'aboard' if season == 1 else head(chapters[0])}", "-> END", ""]))


def write_records(show, seasons, length, people):
    change = show.change
    count, size = seasons * length, 5 if length % 5 == 0 else length
    keys = {"NameLocKey": "CHAPTER_2_NAME", "SynopsisLocKey": "CHAPTER_2_SYNOPSIS"}
    change("scenes", lambda scenes: {
        **{TRN("scene", n): {"InkFiles": {"en_US": f"trn:game:1:asset:story:chapter-{n}"}} for n in range(1, count + 1)},
        TRN("scene", count + 1): scenes[TRN("scene", 5)]})
    change("items", lambda items: json.loads(json.dumps(items).replace(TRN("scene", 5), TRN("scene", count + 1))))
    change("chapters", lambda _: {TRN("chapter", n): keys for n in range(1, count + 1)})
    change("episodes", lambda old: {
        TRN("episode", n + 1): old[TRN("episode", 1)] | {
            "ChapterTRNs": [TRN("chapter", size * n + i + 1) for i in range(size)]}
        for n in range(count // size)})
    change("seasons", lambda old: {
        TRN("season", n + 1): old[TRN("season", 1)] | {
            "EpisodeTRNs": [TRN("episode", i + 1) for i in range(n * length // size, (n + 1) * length // size)],
            **({"InkTRN": f"trn:game:1:asset:story:root-{n + 1}"} if n else {})}
        for n in range(seasons)})

    cast = [trn for trn in json.loads((show.season / "records/characters.json").read_text())
            if trn.rpartition(":")[2] not in ("player", "default", "narrator", "*")]
    named = re.compile("(" + "|".join(trn.rpartition(":")[2] for trn in cast) + r")\b")

    def multiplied(records):
        more = {}
        for trn, record in records.items():
            if named.fullmatch(trn.rpartition(":")[2]):
                for number in range(2, people + 1):
                    more[f"{trn}-{number}"] = json.loads(re.sub(
                        r"(trn:game:1:data:(?:character|entity\w*|avatar\w*):" + named.pattern + ")", rf"\1-{number}",
                        json.dumps(record)))
        return records | more

    for name in ("characters", "entities", "avatars"):
        change(name, multiplied)


def main():
    if not 3 <= len(sys.argv) <= 5:
        sys.exit(__doc__)
    out, seasons = Path(sys.argv[1]), int(sys.argv[2])
    length, people = (int(argument) for argument in (sys.argv[3:] + ["60", "1"][len(sys.argv) - 3:]))
    show = Show(out)
    for path in {*show.season.glob("story/chapter-[34]*"), *show.season.glob("story/*.txt")}:
        path.unlink()
    write_records(show, seasons, length, people)
    write_story(show.season, seasons, length)
    show.bake()


main()
