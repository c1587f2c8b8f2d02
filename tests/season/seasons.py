"""A season's story has the places of earlier ones that it or a later one asks for, and no others. Each of its endings
leads to the next one, once that is released, and not before."""
import sys
import tempfile
from pathlib import Path

sys.dont_write_bytecode = True
sys.path.insert(0, str(Path(__file__).resolve().parents[2] / "season/tools"))
import checks  # noqa: E402
import story  # noqa: E402

SEASONS = [
    "=== hall\nA door.\n* (knock) [Knock] -> door\n= door\n- (open) It opens.\n-> yard\n=== yard\n-> END\n",
    "=== road\nMira: Back to the yard? # thought=true\n-> END\n",
    "=== sea\n{hall.knock and hall.door.open: Mira: You knocked.}\n~ Call(\"yard\")\n-> END\n",
]
REMEMBERED = "=== hall\n- (knock)\n-> END\n= door\n- (open)\n-> END\n"
PIER = """=== pier
~ OpenChapter(chapter_1)
{ courage > 2:
	Mira: I can swim.
	-> END
}
* [Jump] -> sea
* [Wait]
- Mira: I can wait.
~ SeasonSetExternal(season_2)
-> END
"""

with tempfile.TemporaryDirectory() as folder:
    files = [Path(folder, f"{number}.ink") for number in range(3)]
    for file, text in zip(files, SEASONS):
        file.write_text(text)
    story.roots = lambda: [(file, [file]) for file in files]
    for file, expected in zip(files, ["", REMEMBERED, REMEMBERED]):
        found = story.remembered(file)
        if found != expected:
            sys.exit(f"{file.name} remembers\n{found}and not\n{expected}")

    files[0].write_text(PIER)
    files[2].write_text("=== sea\n~ OpenChapter(chapter_2)\n-> END\n")
    checks.story_files = lambda: files
    checks.names.listed = lambda part: {f"{part.lower()}_{number}": f"{part}:{number}" for number in (1, 2)}
    early = "this leads to chapter_2, which is not released"
    for is_released, expected in ((False, [f"7: {early}", f"10: {early}"]),
                                  (True, ["5: this ending does not lead to chapter_2, which is released"])):
        records = {"seasons": {"SEASON:1": {"EpisodeTRNs": [1]}, "SEASON:2": {"EpisodeTRNs": [2]}}, "episodes": {
            1: {"ChapterTRNs": ["CHAPTER:1"], "Released": True}, 2: {"ChapterTRNs": ["CHAPTER:2"], "Released": is_released}}}
        checks.read = lambda path: records[path.stem]
        found = [line.partition(":")[2] for line in checks.check_endings()]
        if found != expected:
            sys.exit(f"With the next season {'' if is_released else 'not '}released, the check says {found}")
