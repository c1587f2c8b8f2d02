"""Gerald in a telegram, which suits him."""
from drawing_gerald import *

print(gerald(True))
