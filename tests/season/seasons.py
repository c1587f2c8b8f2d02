"""A season's story has the places of earlier ones that it or a later one asks for, and no others."""
import sys
import tempfile
from pathlib import Path

sys.dont_write_bytecode = True
sys.path.insert(0, str(Path(__file__).resolve().parents[2] / "season/tools"))
import story  # noqa: E402

SEASONS = [
    "=== hall\nA door.\n* (knock) [Knock] -> door\n= door\n- (open) It opens.\n-> yard\n=== yard\n-> END\n",
    "=== road\nMira: Back to the yard? # thought=true\n-> END\n",
    "=== sea\n{hall.knock and hall.door.open: Mira: You knocked.}\n~ Call(\"yard\")\n-> END\n",
]
REMEMBERED = "=== hall\n- (knock)\n-> END\n= door\n- (open)\n-> END\n"

with tempfile.TemporaryDirectory() as folder:
    files = [Path(folder, f"{number}.ink") for number in range(3)]
    for file, text in zip(files, SEASONS):
        file.write_text(text)
    story.roots = lambda: [(file, [file]) for file in files]
    for file, expected in zip(files, ["", REMEMBERED, REMEMBERED]):
        found = story.remembered(file)
        if found != expected:
            sys.exit(f"{file.name} remembers\n{found}and not\n{expected}")
