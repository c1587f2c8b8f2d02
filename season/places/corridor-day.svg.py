"""The sleeping car's corridor in the sun."""
from drawing_corridor import *

print(corridor(by_sun=True))
