"""A photograph taken with a shaking hand: two people under the northern lights."""
from drawing_people import *

d = Drawing(960, 1200)
with d.group(transform="rotate(-5 480 560)"):
    for x, opacity in ((0, 1), (14, 0.35)):
        d.add(f'<image x="{-580 + x}" y="-160" width="2120" height="1590" opacity="{opacity}" '
              'href="../places/observation-car.svg"/>')
    d.rect(-100, 0, 1200, 560, d.gradient((0, MINT, 0.5), (1, MINT, 0)), style="mix-blend-mode:screen")
    d.glow(480, 640, 420, "#7CE3A8", 0.35)
    sitting(d, 350, 680, 1.25, "rafael", 13)
    sitting(d, 600, 640, 1.32, "mira", -12)
    for x, y, radius in ((350, 600, 130), (600, 560, 130)):
        d.glow(x, y, radius, "#9DF5D0", 0.35)
    d.path("M-100 930C200 890 700 890 1100 930V1200H-100z", "#7E2E55")
    d.path("M-100 930C200 890 700 890 1100 930", stroke="#C9587A", stroke_width=20.0)
photograph(d)
print(d)
