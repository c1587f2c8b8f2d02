"""The carousel of Sorrel, running again."""
from drawing_hall import *

print(Hall(lit=True).d)
