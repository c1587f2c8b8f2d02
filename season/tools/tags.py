"""Whether the tags of the story's lines and choices are those that the game knows. README.md says what they do."""
import re

from sources import ASSETS, names_in

TAG = re.compile(r"(?<!\\)#\s*([^#\]]*)")
IN_CHOICE = re.compile(r"^\s*[*+].*?\[(.*)\](.*)")
SECONDS = re.compile(r"\d{1,2}(\.\d+)?")
ANY = re.compile(r".+")
ASSET = re.compile(r"trn:[\w:]+:asset:.+")
ITEM = re.compile(r"trn:[\w:]+:item:.+")

# What the frame of somebody who speaks from elsewhere does not know.
OF_SCENE = {"dialogue-ui", "hidden-time-limit", "dialogue-delay-time", "force-nameplate-side"}
# These say how another one is meant.
DETAILS = {"grid-tab": "choices-ui=grid", "hidden-time-limit": "dialogue-ui=Hidden"}

SCREENS = ASSETS / "templates/screens"
TEMPLATES = [SCREENS / "dialogue.json", SCREENS / "grid-choice.json"]


def known():
    """The values of each tag behind a line, and of those in a choice: a set of words, or how they look."""
    boxes, rows = (names_in(*place) for place in zip(TEMPLATES, ("dialogueBoxes", "gridChoiceTabs")))
    return {
        "dialogue-ui": boxes | {"Hidden"},
        "hidden-time-limit": SECONDS,
        "dialogue-delay-time": SECONDS,
        "speaker": {"inside", "outside"},
        "thought": {"true"},
        "character-incognito": {"true"},
        "force-nameplate-side": {"left", "right"},
        "choices-ui": {"default", "grid", "list-selector"},
        "grid-tab": rows,
        "uuid": ANY,
    }, {
        "requires": ITEM,
        "character": ANY,
        "grid-ui": ASSET,
        "selected": {"true", "false"},
        "close-active": {"true"},
        "uuid": ANY,
    }


def check(lines):
    """`lines` are (path, number, line)."""
    of_lines, of_choices = known()
    bare = re.compile(rf"[^~#]*\s({'|'.join(of_lines)})=\w")
    for path, number, line in lines:
        if lost := bare.match(line):
            yield path, number, f"players would read {lost[1]}=; it wants a # in front"
        if "#" not in line or line.lstrip().startswith("~"):
            continue
        choice = IN_CHOICE.match(line)
        found = [(tag, of_choices) for tag in TAG.findall(choice[1])] if choice else []
        found += [(tag, of_lines) for tag in TAG.findall(choice[2] if choice else line)]
        texts = {re.sub(r"\s", "", tag) for tag, _ in found}
        for tag, tags in found:
            name, _, value = (part.strip() for part in tag.partition("="))
            if "speaker=outside" in texts and name in OF_SCENE:
                yield path, number, f"{name} does nothing together with speaker=outside"
            if DETAILS.get(name, tag) not in texts | {tag}:
                yield path, number, f"{name} does nothing without {DETAILS[name]}"
            values = tags.get(name)
            if values is None:
                hint = "; in a choice, it stands before the ]" if tags is of_lines and name in of_choices else ""
                where = "in a choice" if tags is of_choices else "behind a line"
                yield path, number, f"there is no tag {name} {where}{hint}"
            elif "{" in value:  # The story says what it is.
                continue
            elif isinstance(values, re.Pattern):
                if not values.fullmatch(value):
                    yield path, number, f"{name} cannot be {value or 'nothing'}"
            elif value not in values:
                yield path, number, f"{name} cannot be {value or 'nothing'}, only {' or '.join(sorted(values))}"
