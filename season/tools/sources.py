"""Reading the season's files, and telling where in them something is wrong."""
import json
import os
from pathlib import Path

SEASON = Path(__file__).resolve().parent.parent


class Mistake(Exception):
    """What is wrong, as file:line: text."""


def at(path, line=1):
    return f"{os.path.relpath(path, SEASON.parent)}:{line}"


def place(path, text):
    """Where a text first stands in a file, as file:line."""
    source = Path(path).read_text()
    return at(path, source.count("\n", 0, max(source.find(text), 0)) + 1)


def read(path):
    def once(pairs):
        members = dict(pairs)
        if len(members) < len(pairs):
            names = [name for name, _ in pairs]
            twice = next(name for name in names if names.count(name) > 1)
            raise Mistake(f"{place(path, json.dumps(twice))}: {twice} stands here twice")
        return members

    try:
        return json.loads(Path(path).read_text(), object_pairs_hook=once)
    except json.JSONDecodeError as error:
        raise Mistake(f"{at(path, error.lineno)}: {error.msg}")


def asset_trn(path):
    return "trn:game:1:asset:" + path.rpartition(".")[0].replace("/", ":")


def story_files():
    return [path for folder in ("story", "scene") for path in sorted((SEASON / folder).rglob("*.ink"))]


class Baked:
    """What has been baked, and the sources of its records."""

    def __init__(self, content):
        self.content = content
        self.assets = read(content / "assets-manifest.json")["Assets"]
        self.catalogue = read(content / "data/data-filepaths.json")

    def path(self, trn):
        """The file of an asset; none when there is no such asset."""
        return self.content / self.assets[trn]["Path"] if trn in self.assets else None

    def source(self, member):
        """The file of records that the catalogue names as `member`."""
        return SEASON / "records" / self.catalogue[member + "FilePath"].removeprefix("data/")

    def records(self, member):
        path = self.content / self.catalogue[member + "FilePath"]
        return read(path) if path.exists() else {}

    def where(self, member, text):
        return place(self.source(member), json.dumps(text))
