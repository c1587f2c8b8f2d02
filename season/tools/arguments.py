"""Whether the story's calls get the right kind of thing: a place where a place is wanted, and no person."""
import re

from sources import story_files

HEAD = re.compile(r"^(?:EXTERNAL|=+ function) (\w+)\(([^)]*)\)")
LIST = re.compile(r"^LIST (\w+) = (.*)")


def split(text, start):
    """The arguments behind an opening bracket."""
    depth, arguments = 0, [""]
    for sign in text[start:]:
        depth += (sign == "(") - (sign == ")")
        if depth < 0:
            break
        if sign == "," and not depth:
            arguments.append("")
        else:
            arguments[-1] += sign
    return [argument.strip() for argument in arguments]


def calls(line):
    return [(match[1], split(line, match.end())) for match in re.finditer(r"\b([A-Z]\w*)\(", line)]


def check(header, text):
    """A parameter that is called like a list takes its items, and so does one that is passed on to it."""
    lines = [(path, number, line) for path in [header, *story_files()]
             for number, line in enumerate(text(path).splitlines(), 1)]
    lists = {match[1].lower(): match[2].split(", ") for _, _, line in lines if (match := LIST.match(line))}
    kind_of = {item: name for name, items in lists.items() for item in items}
    wanted, passed, name, parameters = {}, [], "", []
    for _, _, line in lines:
        if head := HEAD.match(line):
            name, parameters = head[1], head[2].split(", ")
            wanted |= {(name, place): kind for place, kind in enumerate(parameters) if kind in lists}
        elif line.startswith("=="):
            parameters = []
        passed += [((name, parameters.index(argument)), (called, place)) for called, arguments in calls(line)
                   for place, argument in enumerate(arguments) if argument in parameters]
    for _ in range(3):  # Helpers that call helpers
        wanted |= {outer: wanted[inner] for outer, inner in passed if inner in wanted and outer not in wanted}
    for path, number, line in lines:
        for called, arguments in calls(line):
            for place, argument in enumerate(arguments):
                kind = wanted.get((called, place))
                if kind and kind_of.get(argument, kind) != kind:
                    yield path, number, f"{called} wants a name of {kind.upper()} here, not {argument}"
