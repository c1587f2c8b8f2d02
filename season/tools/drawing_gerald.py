"""Gerald as a passenger: a pole, a plank with castors, a reservation, and sometimes a hat."""
from drawing_horse import *


def plank(d):
    d.ellipse(470, 1182, 290, 16, d.radial((0, "#120A26", 0.7), (0.6, "#120A26", 0.4), (1, "#120A26", 0)))
    for x, y in ((378, 1157), (562, 1157), (280, 1168), (660, 1168)):
        near = y > 1160
        d.ellipse(x, y, 19, 19, "#33204A" if near else "#241638")
        d.ellipse(x, y, 8, 8, "#C98F4B" if near else "#7A4A54")
    d.path("M234 1112V1132C234 1150 340 1158 470 1158S706 1150 706 1132V1112z",
           d.gradient((0, "#8A5034"), (1, "#54283A")))
    d.ellipse(470, 1112, 236, 26, d.gradient((0, "#C98250"), (1, "#9A5A3C"), x2=1, y2=0.4))
    d.path("M262 1103H664M240 1113H700M270 1124H668", stroke="#7E4632", stroke_width=2.5, opacity=0.6)
    d.path("M236 1108C250 1092 360 1086 470 1086S690 1092 704 1108", stroke=LIGHT, stroke_width=4, opacity=0.9)
    d.ellipse(470, 1107, 39, 10, "#B8742E")
    d.ellipse(470, 1104, 38, 9, "#F2B04A")


def hat(d):
    """A telegram, folded."""
    with d.group(transform="rotate(10 790 250)"):
        d.polygon([(700, 222), (788, 112), (880, 222)], d.gradient((0, "#FFF6E4"), (1, "#E6C9A4")))
        d.polygon([(788, 112), (880, 222), (806, 222)], "#D9B48E")
        d.path("M730 206L772 156M748 208L778 172", stroke="#B08A78", stroke_width=5, stroke_dasharray="12 7")
        d.path("M684 208Q788 246 894 208L884 262Q788 294 694 262z", d.gradient((0, "#FFFAF0"), (1, "#F2D9B6")))
        d.path("M684 208Q788 246 894 208", stroke=LIGHT, stroke_width=5)
        for i in range(9):  # Somebody telegraphed in dots and dashes.
            x = 710 + i * 19
            y = 240 + 15 * math.sin(math.pi * (i + 0.5) / 9)
            d.line([(x, y), (x + (10 if i % 3 else 1), y + 1)], "#5A3F7A", 7)


def gerald(hat_on):
    d = Drawing(1000, 1200)
    plank(d)
    pole(d, 66, 1106)
    d.ellipse(470, 70, 25, 8, "#B8742E")
    d.ellipse(470, 40, 29, 29, d.radial((0, "#FFF0C4"), (0.4, "#F2B04A"), (1, "#A8662E"), cx=0.35, cy=0.3, r=0.75))
    horse(d, GERALD, ticket=True)
    if hat_on:
        hat(d)
    return d
