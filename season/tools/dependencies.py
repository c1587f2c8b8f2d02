"""What each part of the story needs on screen and in sound, and what can follow it: the phone loads that ahead."""
import json
import re

import texts

SCOPES = {"MUSIC": "QUEUEABLE_PERSISTENT", "LOCATION": "QUEUEABLE_PERSISTENT", "SFX": "PERSISTENT"}
KINDS = {
    "trn:game:1:data:location:": "LOCATION",
    "trn:game:1:data:item:": "ITEM",
    "trn:game:1:data:audioconfig:story-": "MUSIC",
    "trn:game:1:data:audioconfig:": "SFX",
    "trn:game:1:asset:emojis:": "EMOJI",
    "trn:game:1:asset:": "TUTORIAL",
}
PLAYER = "trn:game:1:data:character:player"
PARTS = re.compile(r"^(=+)\s*(function\s+)?(\w+).*$", re.MULTILINE)


def parts(text):
    """(name, whether it is a function, text) of every knot, stitch and function, comments taken out."""
    text = re.sub(r"//.*", "", text)
    heads = list(PARTS.finditer(text))
    knot = ""
    for head, following in zip(heads, heads[1:] + [None]):
        body = text[head.end():following.start() if following else len(text)]
        if len(head[1]) > 1:
            knot = head[3]
        yield (head[3] if len(head[1]) > 1 else f"{knot}.{head[3]}"), bool(head[2]), body


def dependencies(header, chapters):
    """The record of them, made of the whole header and of the chapters' texts."""
    names = dict(re.findall(r'^- (\w+): ~ return "(trn:[^"]+)"', header, re.MULTILINE))
    found = [part for chapter in chapters for part in parts(chapter)]
    functions = {name: body for name, function, body in [*parts(header), *found] if function and name != "GetTRN"}
    stitches = {name: body for name, function, body in found if not function}

    def needs(body, seen=()):
        """The entries of a part, those of the functions that it calls included."""
        entries = []

        def add(kind, trn, **members):
            entry = {"type": kind, **({"trn": trn} if trn else {}), **members}
            if kind in SCOPES:
                entry["scope"] = SCOPES[kind]
            if entry not in entries:
                entries.append(entry)

        for speaker in re.findall(texts.START + r"([A-Z]\w+): (?!~|->)", body, re.MULTILINE):
            if speaker != "Narrator" and speaker in names:
                add("CHARACTER", names[speaker])
        calls = "\n".join(re.findall(r"~.*", body))
        for word in re.findall(r"\b[a-z]\w+\b", re.sub(r'"[^"]*"', "", calls)):
            trn = names.get(word, "")
            kind = next((kind for start, kind in KINDS.items() if trn.startswith(start)), "")
            if kind:
                add(kind, trn)
        for trn in re.findall(r"#requires=(\S+?)\]", body):
            add("ITEM", trn)
        for trn in re.findall(r"#grid-ui=(\S+?)\]", body):
            add("TEXTURE", trn)
        for key in re.findall(r'TutorialAddLocalizedExternal\("\w+", "\w+", "(\w+)"\)', body):
            add("TUTORIAL_LOCALIZED", "", key=key)
        for who, outfit in re.findall(r'CharacterOutfitSetExternal\((\w+), "(\w+)"\)', body):
            add("OUTFIT", "", characterTRN=names.get(who, ""), outfitName=outfit)
        for mode, outfit in re.findall(r'Mirror\("(\w+)", "(\w+)"\)', body):
            tags = ["wardrobe"] + (["look"] if mode == "PlayerCreation" else [])
            add("AVATAR_CREATOR", "", characterTRN=PLAYER, mode=mode, blob={
                "include": {str(number): tag for number, tag in enumerate(tags)},
                "exclude": {"0": "underwear"},
                "outfitName": outfit})
        for call in re.findall(r"\b([^\W\d]\w*)\(", body):
            if call in functions and call not in seen and not call.endswith("External"):
                for entry in needs(functions[call], (*seen, call)):
                    if entry not in entries:
                        entries.append(entry)
        return entries

    info = {}
    for name, body in stitches.items():
        targets = []
        for target in re.findall(r"->\s*([\w.]+)", body):
            target = next((t for t in (f"{name.split('.')[0]}.{target}", target) if t in stitches), None)
            if target and target != name and target not in targets:
                targets.append(target)
        info[name] = {"NextStitches": targets, "Dependencies": needs(body)}
    lines = []
    for name, part in info.items():
        entries = ",".join("\n      " + json.dumps(entry) for entry in part["Dependencies"])
        following = json.dumps(part["NextStitches"])
        lines.append(f'    {json.dumps(name)}: {{"NextStitches": {following}, "Dependencies": [{entries}]}}')
    return '{\n  "StitchesInfo": {\n' + ",\n".join(lines) + "\n  }\n}\n"
