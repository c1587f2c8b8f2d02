"""The passengers as one sees them on photographs of something else: from behind."""
from drawing import *

# Skin, hair, hair in light, clothes, clothes in shadow, and the shape of the hair.
PASSENGERS = {
    "oksana": ("#F3CDB4", "#EBDDC4", "#FFF8E8", "#CE3B48", "#9C2A3C", "bob"),
    "zola": ("#5E3828", "#2A1720", "#4A2E38", "#43855C", "#306548", "short"),
    "mira": ("#7A4A33", "#2B1A26", "#4A3040", "#E0A13F", "#B5772C", "curls"),
    "rafael": ("#A8704C", "#3A2430", "#5E4150", "#F3E6D0", "#D5BFA8", "waves"),
}


def hair(d, style, dark, light):
    if style == "curls":
        for x, y, r in ((-38, -46, 30), (0, -66, 36), (38, -46, 30), (-52, -12, 25), (52, -12, 25), (0, -24, 48),
                        (-34, 22, 22), (34, 22, 22)):
            d.ellipse(x, y, r, r, dark)
        d.path("M-58-22C-30-44 30-44 58-22L54 4C28-14-28-14-54 4z", ROSE)
        d.path("M50-6l34 14-8 22-30-20z", "#D93A64")
    elif style == "waves":
        d.path("M-54-10C-58-84 58-84 54-10 56 30 72 50 62 92 40 108 18 96 0 104-18 96-40 108-62 92-72 50-56 30-54-10z",
               dark)
        d.path("M-30-54C-48-20-34 20-48 70M4-64C-4-20 10 30-2 90M34-46C44-10 32 30 44 78", stroke=light,
               stroke_width=7.0, stroke_linecap="round")
    elif style == "bob":
        d.path("M-56 0C-64-82 64-82 56 0 58 20 66 40 62 60 40 72-40 72-62 60-66 40-58 20-56 0z", dark)
        d.path("M-30-50C-44-20-38 20-44 48M26-54C44-22 40 18 44 50", stroke=light, stroke_width=9.0,
               stroke_linecap="round")
    else:
        d.path("M-50-4C-54-74 54-74 50-4 49 20 36 36 20 42H-20C-36 36-49 20-50-4z", dark)
        d.path("M-32-30C-24-46-8-54 6-54", stroke=light, stroke_width=8.0, stroke_linecap="round")


def head(d, who, lean=0):
    skin, dark, light, _, _, style = PASSENGERS[who]
    with d.group(transform=f"rotate({lean} 0 60)"):
        d.rect(-22, 20, 44, 76, mix(skin, PLUM, 0.25), rx=18)
        for side in (-1, 1):
            d.ellipse(side * 52, 4, 11, 15, skin)
        hair(d, style, dark, light)


def sitting(d, x, y, size, who, lean=0):
    """Head and shoulders; (x, y) is the middle of the head, whose half width is 50 times size."""
    cloth, shade = PASSENGERS[who][3:5]
    with d.group(transform=f"translate({number(x)} {number(y)}) scale({size})"):
        d.path("M-128 420C-136 200-124 112-34 84H34C124 112 136 200 128 420z", cloth)
        d.path("M34 84C124 112 136 200 128 420H40C84 300 84 180 34 84z", shade)
        head(d, who, lean)
        d.path("M-40 86C-20 104 20 104 40 86", stroke=shade, stroke_width=12.0, stroke_linecap="round")


def standing(d, x, y, size, who, hand=1):
    """A whole figure; (x, y) is between the feet. `hand` is the side on which it gives its hand to somebody."""
    skin, cloth, shade = PASSENGERS[who][0], *PASSENGERS[who][3:5]
    with d.group(transform=f"translate({number(x)} {number(y)}) scale({size})"):
        for side in (-1, 1):
            d.line([(side * 26, -300), (side * 29, -24)], "#33265C" if side < 0 else "#281D4A", 46)
            d.rect(side * 30 - 27, -26, 54, 28, "#7A3F3A", rx=12)
        d.path("M-74-300C-84-420-92-520-34-548H34C92-520 84-420 74-300 40-286-40-286-74-300z", cloth)
        d.path("M34-548C92-520 84-420 74-300 60-294 40-290 22-289 44-380 50-470 34-548z", shade)
        d.line([(hand * 62, -500), (hand * 92, -400), (hand * 122, -318)], shade if hand > 0 else cloth, 36)
        d.ellipse(hand * 126, -302, 18, 18, skin)
        d.line([(-hand * 62, -500), (-hand * 82, -400), (-hand * 76, -316)], cloth if hand > 0 else shade, 36)
        d.ellipse(-hand * 75, -296, 17, 17, skin)
        with d.group(transform="translate(0 -636)"):
            head(d, who, hand * 5)


def photograph(d, title=None):
    """The paper around a photograph of 840 by 960 in a drawing of 960 by 1200."""
    d.path("M0 18a18 18 0 0 1 18-18H942a18 18 0 0 1 18 18V1182a18 18 0 0 1-18 18H18a18 18 0 0 1-18-18z"
           "M60 60V1020H900V60z", "#FFF4E3", fill_rule="evenodd")
    d.rect(60, 60, 840, 960, "none", stroke="#D5BFC6", stroke_width=5.0)
    d.path("M60 60H900L640 1020H420z", "#FFFFFF", opacity=0.05)
