"""A photograph of supper, taken too low: four people, four soups going cold, and what happens under the table."""
from drawing_people import *

d = Drawing(960, 1200)
TABLE = 500
SEATS = {  # where, skin, clothes, shadow, legs, shoes
    "robin": (170, "#DBA27C", "#4E6FB8", "#36518F", "#8A9450", "#F3E6D0"),
    "mira": (375, "#7A4A33", "#F6EBDA", "#DCC8C0", "#DDA436", "#7A3F3A"),
    "tomas": (590, "#F3CDB4", "#6A3F74", "#4E2C5C", "#3A4A8C", "#7A3F3A"),
    "oksana": (795, "#F8DDCC", "#CE3B48", "#9C2A3C", "#F8DDCC", "#9C2A3C"),
}


def sitter(name):
    x, skin, cloth, shade, *_ = SEATS[name]
    d.rect(x - 24, 0, 48, 190, mix(skin, PLUM, 0.15), rx=20)
    d.path(f"M{x - 96} 560C{x - 104} 300 {x - 104} 190 {x - 30} 158H{x + 30}C{x + 104} 190 {x + 104} 300 {x + 96} 560z",
           cloth)
    d.path(f"M{x + 30} 158C{x + 104} 190 {x + 104} 300 {x + 96} 560H{x + 30}C{x + 66} 380 {x + 66} 260 {x + 30} 158z",
           shade)
    if name == "robin":
        d.path(f"M{x - 30} 158L{x} 320 {x + 30} 158z", CREAM)
        d.path(f"M{x - 34} 154L{x - 62} 210 {x - 26} 240 {x} 320M{x + 34} 154L{x + 62} 210 {x + 26} 240 {x} 320V560",
               stroke="#2F4680", stroke_width=9.0,
               stroke_linejoin="round")
    elif name == "mira":
        for y in range(190, 480, 34):
            d.line([(x - 92, y), (x + 92, y)], "#3A4A8C", 9)
        d.path(f"M{x - 58} 290H{x + 58}L{x + 74} 560H{x - 74}z", "#DDA436")
        d.rect(x - 30, 330, 60, 54, "none", stroke="#B57F24", stroke_width=6.0, rx=6)
        for side in (-1, 1):
            d.line([(x + side * 48, 300), (x + side * 42, 168)], "#DDA436", 20)
            d.ellipse(x + side * 48, 304, 9, 9, CREAM)
    elif name == "tomas":
        d.path(f"M{x - 34} 156H{x + 34}L{x} 330z", "#FFF4E3")
        d.path(f"M{x - 12} 168H{x + 12}L{x + 16} 290 {x} 316 {x - 16} 290z", "#DDA436")
        for y in (370, 420):
            d.ellipse(x, y, 7, 7, LAMP)
    else:
        d.path(f"M{x - 34} 154Q{x} 230 {x + 34} 154z", skin)
        for i in range(15):
            d.ellipse(x - 72 + (i % 4) * 48 + (i // 4 % 2) * 20, 250 + (i // 4) * 52, 10, 10, CREAM)


def arm(name, elbow, hand, sleeve=None):
    x, skin, cloth, shade, *_ = SEATS[name]
    side = 1 if elbow[0] > x else -1
    d.line([(x + side * 78, 250), elbow, hand], mix(sleeve or cloth, "#2A1B3D", 0.12), 50)
    d.line([(x + side * 78, 250), elbow, hand], sleeve or cloth, 42)
    d.ellipse(*hand, 26, 21, skin)


def soup(x):
    d.path(f"M{x - 14} 396c16-22-16-36 0-62M{x + 14} 390c16-22-16-36 0-62", stroke=CREAM, stroke_width=8.0,
           stroke_linecap="round", opacity=0.6)
    d.ellipse(x, 478, 78, 15, "#D9BFC6")
    d.path(f"M{x - 62} 420a62 56 0 0 0 124 0z", "#FFF9F0")
    d.path(f"M{x + 62} 420a62 56 0 0 1-70 55C{x + 24} 466 {x + 38} 446 {x + 38} 420z", "#E3CDC8")
    d.ellipse(x, 420, 62, 14, "#F3E0D8")
    d.ellipse(x, 421, 52, 10, "#F0743C")


def leg(hip, knee, foot, colour, shoe, toe):
    d.line([(hip, 500), (hip, 660), knee, foot], mix(colour, "#2A1B3D", 0.25), 50)
    d.line([(hip, 500), (hip, 660), knee, foot], colour, 42)
    x, y = foot
    d.path(f"M{x - toe * 26} {y - 18}h{toe * 46}q{toe * 48} 6 {toe * 50} 42H{x - toe * 28}z", shoe, stroke=shoe,
           stroke_width=8.0,
           stroke_linejoin="round")


d.add('<g transform="translate(34 8) scale(.93)">')
d.rect(0, 0, 960, 1200, "#5A2B45")
d.add('<image x="-620" y="-420" width="2200" height="1650" opacity=".85" href="../places/dining-car.svg"/>')
d.rect(0, 0, 960, 1200, "#2A1440", opacity=0.35)
for name in SEATS:
    sitter(name)
arm("robin", (90, 430), (122, 464))
arm("robin", (262, 430), (286, 466))
arm("mira", (290, 420), (322, 470))
arm("mira", (466, 425), (484, 468))
arm("tomas", (500, 430), (520, 468), "#FFF4E3")
arm("tomas", (682, 430), (690, 466), "#FFF4E3")
arm("oksana", (712, 430), (728, 470), "#F8DDCC")
arm("oksana", (880, 430), (858, 466), "#F8DDCC")
# Under the table it is darker, and nobody is looking there either.
d.rect(0, TABLE, 960, 700, d.gradient((0, "#1B1030", 0.88), (1, "#3A1C44", 0.8)))
d.rect(0, 968, 960, 240, "#7B2F4D")
d.rect(0, 968, 960, 14, LAMP, opacity=0.7)
pairs = {name: seat[4:] for name, seat in SEATS.items()}
leg(130, (120, 800), (112, 976), *pairs["robin"], -1)
leg(212, (252, 800), (330, 960), *pairs["robin"], 1)
leg(340, (350, 800), (452, 950), *pairs["mira"], -1)
leg(412, (438, 800), (520, 985), *pairs["mira"], 1)
leg(556, (580, 800), (600, 985), *pairs["tomas"], 1)
leg(630, (660, 790), (702, 958), *pairs["tomas"], 1)
leg(766, (800, 800), (800, 948), *pairs["oksana"], -1)
leg(830, (850, 800), (868, 985), *pairs["oksana"], 1)
for x, y, size in ((396, 868, 22), (428, 822, 15), (752, 868, 22), (776, 822, 15)):
    d.heart(x, y, size, ROSE)
hem = "".join(f"q30 34 60 0" for _ in range(16))
d.path(f"M0 484H960V620H0z", "#F3E0D8")
d.path(f"M0 618{hem}V600H0z", "#F3E0D8")
for x in range(30, 960, 60):
    d.path(f"M{x} 520L{x + 14} 632H{x - 14}z", "#D9BFC6", opacity=0.7)
d.rect(0, 468, 960, 34, "#FFF9F0")
for name, (x, *_) in SEATS.items():
    soup(x)
d.add("</g>")
d.rect(0, 0, 960, 1200, d.radial((0.4, "#FFB65C", 0.12), (1, "#1B1030", 0.55), cy=0.4, r=0.7))
photograph(d)
print(d)
