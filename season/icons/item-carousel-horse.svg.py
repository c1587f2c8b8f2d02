"""A wooden horse that fits into a pocket."""
from drawing_horse import *

d = Drawing(256, 256)
with d.group(transform="translate(20 -2) scale(.216)"):
    pole(d, 20, 1190, wide=24)
    horse(d, GERALD)
print(d)
