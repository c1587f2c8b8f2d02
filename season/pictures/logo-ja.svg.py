"""The game's logo in Japanese."""
from drawing_letters import logo

print(logo([("駅と駅の", 142, 13), ("あいだ", 142, 15)], 50))
