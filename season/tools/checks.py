"""Looks for mistakes in the season: names of things that do not exist, texts that a language lacks, loose ends."""
import hashlib
import json
import os
import re
import subprocess

import people
import story
from sources import SEASON, Baked, Mistake, at, place, read, story_files

TRN = re.compile(r"trn:game:[\w:.-]+")
KEY = re.compile(r"(Loc|Localized|Title|Description|Image)Key$|^(key|Content|Tips)$")
LOCALIZED_CALL = re.compile(r'TutorialAddLocalized\w*\s*\([^"\n]*"[^"\n]*"\s*,\s*"[^"\n]*"\s*,\s*"([^"\n]*)"')


def read_all(folder):
    """Every file of a folder that can be read. The bake has complained about the others."""
    for path in sorted((SEASON / folder).rglob("*.json")):
        try:
            yield path, read(path)
        except Mistake:
            pass


def check_catalogue(baked, reader):
    """The catalogue names each file that the game asks for, and each is there."""
    asked = subprocess.run([reader, "files"], capture_output=True, text=True, check=True).stdout if reader else ""
    for member in asked.split():
        if member not in baked.catalogue:
            yield f"{at(SEASON / 'records')}: no data-filepaths.*.json names {member}"
    for member, path in baked.catalogue.items():
        if not (baked.content / path).exists() and member != "InitialScreenshotsJsonFilePath":
            yield f"{at(SEASON / 'records')}: {member} names {path}, which is not there"


def check_names(baked):
    """Every TRN that is named exists."""
    known = set(baked.assets)
    for _, content in read_all("records"):
        if isinstance(content, dict):
            known |= {name for name in content if name.startswith("trn:")} | {content.get("TRN")}
    texts = [(path, path.read_text()) for folder in ("records", "localization") for path, _ in read_all(folder)]
    texts += [(path, story.text(path)) for path in [*story_files(), baked.content / "story/header.ink"]]
    for path, text in texts:
        for number, line in enumerate(text.splitlines(), 1):
            for trn in dict.fromkeys(TRN.findall(line)):
                if trn not in known:
                    yield f"{at(path, number)}: there is no {trn}"


def localization_keys(value, member=""):
    """The localization keys in a record."""
    if isinstance(value, dict):
        for name, content in value.items():
            yield from localization_keys(content, name)
    elif isinstance(value, list):
        for content in value:
            yield from localization_keys(content, member)
    elif isinstance(value, str) and value and KEY.search(member):
        yield value


def check_texts():
    """Every text that is asked for exists in each language, in one file."""
    languages, asked = {}, {}
    for path, table in read_all("localization"):
        texts = languages.setdefault(path.relative_to(SEASON / "localization").parts[0], {})
        for key in table.get("entries", {}):
            if key in texts:
                yield f"{place(path, json.dumps(key))}: {key} stands in {texts[key].name} as well"
            texts[key] = path
    for path, content in read_all("records"):
        for key in localization_keys(content):
            asked.setdefault(key, path)
    for path in story_files():
        for key in LOCALIZED_CALL.findall(story.text(path)):
            asked.setdefault(key, path)
    for texts in languages.values():
        for key, path in texts.items():
            asked.setdefault(key, path)
    for key, path in asked.items():
        lacking = [language for language, texts in languages.items() if key not in texts]
        if lacking:
            yield f"{place(path, json.dumps(key))}: {key} has no text in {', '.join(lacking)}"


def check(out, reader=None):
    """All mistakes. What was found is remembered until a source, an asset or the reader changes."""
    memory = out / ".bake/found.json"
    key = hashlib.sha256((out / ".bake/memory.json").read_bytes())
    for path in [*sorted((SEASON / "tools").glob("*.py")), *([reader] if reader else [])]:
        key.update(f"{path} {os.stat(path).st_mtime_ns}".encode())
    remembered = json.loads(memory.read_text()) if memory.exists() else {}
    if remembered.get("key") != key.hexdigest():
        baked = Baked(out / "cdn/content")
        found = [*check_catalogue(baked, reader), *check_names(baked), *check_texts(), *story.check(baked, reader),
                 *people.check(baked, reader)]
        remembered = {"key": key.hexdigest(), "found": found}
        memory.write_text(json.dumps(remembered))
    return remembered["found"]
