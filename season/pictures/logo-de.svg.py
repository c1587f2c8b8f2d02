"""The game's logo in German."""
from drawing_letters import logo

print(logo([("ZWISCHEN DEN", 84, 15), ("STATIONEN", 116, 20)]))
