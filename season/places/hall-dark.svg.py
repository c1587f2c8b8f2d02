"""The carousel of Sorrel, asleep."""
from drawing_hall import *

print(Hall(lit=False).d)
