"""The sleeping car's corridor in the moonlight."""
from drawing_corridor import *

print(corridor())
