"""Gerald on the plank on which he came aboard."""
from drawing_gerald import *

print(gerald(False))
