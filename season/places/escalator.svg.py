"""Down to the carousel of Sorrel, which shines at the other end."""
from drawing_escalator import *

print(view())
