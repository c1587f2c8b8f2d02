"""A photograph of a platform at dawn: two people, one suitcase."""
from drawing_people import *

d = Drawing(960, 1200)
d.add('<image x="-640" y="-130" width="2000" height="1500" href="../places/platform.svg"/>')
shadow = d.gradient((0, "#2A1B46", 0.6), (1, "#2A1B46", 0))
d.polygon([(330, 900), (420, 900), (380, 1100), (220, 1100)], shadow)
d.polygon([(500, 900), (590, 900), (620, 1100), (470, 1100)], shadow)
standing(d, 372, 912, 0.7, "oksana", 1)
standing(d, 548, 912, 0.74, "zola", -1)
d.ellipse(705, 918, 90, 14, "#2A1B46", opacity=0.5)
d.path("M676 790v-28h58v28", stroke="#276E73", stroke_width=12.0, stroke_linejoin="round")
d.rect(630, 786, 150, 130, "#3F9C93", rx=14)
d.rect(724, 786, 56, 130, "#276E73", rx=14)
for x in (652, 742):
    d.rect(x, 786, 13, 130, LAMP)
d.glow(470, 560, 520, "#FFD27A", 0.3)
photograph(d)
print(d)
