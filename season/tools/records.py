"""Records that are written shorter than the game reads them."""

import motion
import texts
from sources import SEASON, Mistake, at, read

LANGUAGES = SEASON / "records/localization.json"
HEAD = ("face", "eyes", "brows", "nose", "mouth", "hair", "facial-hair", "makeup", "marks")
CLOTHES = ("top", "bottom", "dress")


def shared(records):
    """What stands under "*", all records have that do not say otherwise."""
    common = records.pop("*", {})
    return {trn: record | {name: value for name, value in common.items() if name not in record}
            for trn, record in records.items()}


def dressed(avatars):
    """In each outfit people have their own head, and who has no clothes on begins in the outfit "Default"."""
    for avatar in avatars.values():
        worn = {slot.rpartition(":")[2]: slot for slot in avatar.get("Equipments", {})}
        head = {slot: avatar["Equipments"][slot] for name, slot in worn.items() if name in HEAD}
        avatar["Outfits"] = {name: head | outfit for name, outfit in avatar.get("Outfits", {}).items()}
        if not worn.keys() & set(CLOTHES):
            avatar["Equipments"] = avatar["Outfits"].get("Default", {}) | avatar.get("Equipments", {})
    return avatars


def told_in(language, files):
    """The code of the texts that a language reads: its own, or else those that it shares with its relatives."""
    codes = [code.lower().replace("_", "-") for code in (*language["codes"], language["language"])]
    return next((code for code in (*codes, *(code.partition("-")[0] for code in codes)) if code in files), None)


def translated(scenes):
    """A scene is told in each language that has texts for it."""
    languages = read(LANGUAGES)["localizations"]
    for scene in scenes.values():
        asset = scene["InkFiles"]["en_US"]
        files = texts.translations(SEASON / "story" / f"{asset.rpartition(':')[2]}.ink")
        told = {language["language"]: code for language in languages if (code := told_in(language, files))}
        for code, path in files.items():
            if code not in told.values():
                raise Mistake(f"{at(path)}: {LANGUAGES.name} has no language {code}")
        scene["InkFiles"] |= {language: f"{asset}-{code}" for language, code in told.items()}
    return scenes


def places(locations):
    return motion.moving(shared(locations))


WHOLE = {"locations.json": places, "avatars.json": dressed, "scenes.json": translated}
