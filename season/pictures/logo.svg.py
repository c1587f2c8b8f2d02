"""The game's logo."""
from drawing_letters import logo

print(logo([("BETWEEN", 106, 17), ("STATIONS", 138, 23)]))
