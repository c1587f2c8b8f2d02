"""Whether the story hangs together: every place can be reached, and the game's compiler accepts it."""
import json
import re
import subprocess
from collections import namedtuple
from itertools import zip_longest
from pathlib import Path

from sources import SEASON, at, story_files

HEADER = re.compile(r"^\s*(={1,})\s*(function\s+)?(\w+)")
DIVERT = re.compile(r"(?:->|<-)\s*(\w+)(?:\.(\w+))?")
QUOTED = re.compile(r'"(\w+)(?:\.(\w+))?"')
EMOTION = re.compile(r"^[\s*+-]*\w+: \((\w+)\)")
SPEECH = re.compile(r"^([\s*+-]*\w+: (?:\(\w+\))?)(?:(?!->|~)[^#])*")
CHOICE = re.compile(r"\[[^]#]*")
SAID = re.compile(r"^[\s*+-]*[A-Z]\w+: (?:\(\w+\) )?([^#]*)")
HOLDS = 57  # times the type's size: three lines of the narrowest dialogue box
NO_NAME = re.compile(r"[^\w.:#{}-]", re.ASCII)

# A knot or a stitch: where it stands, the places its lines name as (knot around the line, name, second name).
Place = namedtuple("Place", "path line names")


def text(path):
    """A story file without its comments, line for line."""
    whole = re.sub(r"/\*.*?\*/", lambda comment: "\n" * comment[0].count("\n"), Path(path).read_text(), flags=re.DOTALL)
    return re.sub(r"//.*", "", whole)


def places(paths):
    """All knots and stitches, "knot" and "knot.stitch", in their order. What stands before them is the place ""."""
    found = {"": Place(None, 0, [])}
    for path in paths:
        knot = here = ""
        for number, line in enumerate(text(path).splitlines(), 1):
            header = HEADER.match(line)
            if not header:
                found[here].names.extend((knot, *names) for names in DIVERT.findall(line) + QUOTED.findall(line))
                continue
            equals, function, name = header.groups()
            if len(equals) > 1:
                knot = here = "" if function else name
            elif knot:
                here = f"{knot}.{name}"
            if here:
                found[here] = Place(path, number, [])
    return found


def unreachable(found, starts):
    """The places that neither the starts nor anything that they lead to names."""
    waiting, reached = ["", *starts], set()
    while waiting:
        name = waiting.pop()
        if name in found and name not in reached:
            reached.add(name)
            if "." not in name and not found[name].names:  # A knot that begins with its first stitch
                waiting += [other for other in found if name and other.startswith(name + ".")][:1]
            for knot, one, two in found[name].names:
                waiting += [f"{one}.{two}"] if two else [one, f"{knot}.{one}"]
    return [name for name in found if name not in reached]


def emotions():
    """Each emotion that somebody shows, with the place where it first occurs."""
    found = {}
    for path in story_files():
        for number, line in enumerate(text(path).splitlines(), 1):
            match = EMOTION.match(line)
            if match:
                found.setdefault(match[1], at(path, number))
    return found


def structure(path):
    """The lines of a story file with their numbers, but without what is said or can be chosen."""
    return [(number, CHOICE.sub("[", SPEECH.sub(r"\1", line)).strip())
            for number, line in enumerate(text(path).splitlines(), 1) if line.strip()]


def alike(line, other):
    """Whether two lines differ in texts at most. A string with a character that no name has is a text."""
    pairs = enumerate(zip_longest(line.split('"'), other.split('"')))
    return all(one == two or index % 2 and NO_NAME.search(f"{one}{two}") for index, (one, two) in pairs)


def check_translations():
    """NAME-xx.ink runs as NAME.ink does. Only the first difference counts: after a missing line everything differs."""
    for path in story_files():
        original = path.with_name(re.sub(r"-[a-z]{2}\.ink$", ".ink", path.name))
        if original == path or not original.exists():
            continue
        end = (len(text(path).splitlines()), "nothing more")
        for (number, line), (_, other) in zip_longest(structure(path), structure(original), fillvalue=end):
            if not alike(line, other):
                yield f"{at(path, number)}: {original.name} has {other} here"
                break


def width(line):
    """How wide a line is, about, in sizes of its type. What the story puts in counts as a name."""
    line = re.sub(r"\{[^}]*\}", "Rafael", line)
    return sum(1 if ord(sign) > 0x2E80 else 0.3 if sign in "iljtfr.,:;'! |()" else 0.85 if sign in "mwMW" else
               0.65 if sign.isupper() else 0.56 for sign in line)


def check_lengths():
    """Every line fits into the dialogue box."""
    for path in story_files():
        for number, line in enumerate(text(path).splitlines(), 1):
            said = SAID.match(line)
            if said and width(said[1].strip()) > HOLDS:
                yield f"{at(path, number)}: too long for the dialogue box"


def named_in_records(baked):
    """Places of the story that records name, and where they do."""
    named = {baked.records("InteractiveFictionConfig").get("InitialStitch"): "InteractiveFictionConfig"}
    for item in baked.records("Item").values():
        named[item.get("Grants", {}).get("Scene", {}).get("Knot")] = "Item"
    for stitch, needs in baked.records("InkDependencies").get("StitchesInfo", {}).items():
        for name in [stitch, *needs.get("NextStitches", [])]:
            named.setdefault(name, "InkDependencies")
    named.pop(None, None)
    return named


def tellings(baked):
    """For each language that the story is told in, its files by the names that INCLUDE lines use."""
    files = {trn: SEASON / asset["Path"] for trn, asset in baked.assets.items() if asset["Path"].endswith(".ink")}
    scenes = baked.records("Scene")
    told = {asset for scene in scenes.values() for asset in scene["InkFiles"].values()}
    for language in dict.fromkeys(language for scene in scenes.values() for language in scene["InkFiles"]):
        yield {trn: path for trn, path in files.items() if trn not in told} | {
            trn: files[asset] for trn, scene in scenes.items()
            if (asset := scene["InkFiles"].get(language, scene["InkFiles"]["en_US"])) in files}


def check(baked, reader):
    found = dict.fromkeys([*check_translations(), *check_lengths()])
    for files in tellings(baked):
        found.update(dict.fromkeys(check_telling(baked, files)))
        if reader:
            found.update(dict.fromkeys(compile_telling(baked, files, reader)))
    return found


def check_telling(baked, files):
    found, named = places(files.values()), named_in_records(baked)
    for name, member in named.items():
        if name not in found:
            yield f"{baked.where(member, name)}: the story has no {name}"
    for name in unreachable(found, [name for name, member in named.items() if member != "InkDependencies"]):
        yield f"{at(found[name].path, found[name].line)}: nothing leads to {name}"


def compile_telling(baked, files, reader):
    """Compiles what the game will: the whole story, and each scene that an item opens."""
    manifest = baked.records("GameManifest")
    roots = [files[manifest["GlobalInkTRN"]].read_text()] if manifest.get("GlobalInkTRN") in files else []
    for item in baked.records("Item").values():
        scene = item.get("Grants", {}).get("Scene")
        if scene:
            roots.append(f"INCLUDE {manifest['InkHeaderTRN']}\nINCLUDE {scene['TRN']}\n-> {scene['Knot']}\n-> END\n")
    for root in roots:
        command = [reader, "story", root, *(str(part) for file in files.items() for part in file)]
        for line in subprocess.run(command, capture_output=True, text=True).stdout.splitlines():
            name = next((name for name in files if line.startswith(name + ":")), "")
            yield at(files[name], line[len(name) + 1:]) if name else line
