"""The night train on a viaduct above a lake. The upper half is left quiet for the logo, the lowest part for the bar."""
from random import Random

from drawing import *

d = Drawing(2048, 1536)
chance = Random(11)
DECK, WATER = 1010, 1236


def sky():
    d.rect(0, 0, 2048, 1536, d.gradient((0, "#0E0C2E"), (0.34, "#2A2260"), (0.58, "#6A3F86"), (0.74, "#B85C85"),
                                        (1, "#2A1B4A")))
    for _ in range(260):
        x, y, size = chance.uniform(0, 2048), 820 * chance.random() ** 1.2, chance.choice((1.3, 1.3, 2, 3))
        d.ellipse(x, y, size, size, CREAM, opacity=round(chance.uniform(0.25, 0.95) * (1 - y / 1000), 2))
    d.glow(1250, 600, 620, "#FFD9A8", 0.42)
    d.ellipse(1250, 600, 150, 150, "#FFEBC8")
    for x, y, size in ((1200, 560, 26), (1290, 640, 36), (1296, 548, 15), (1215, 668, 17)):
        d.ellipse(x, y, size, size, "#F5D3AC")
    for x, y, width in ((980, 690, 380), (1420, 640, 300), (520, 560, 330), (1700, 500, 260), (200, 700, 300)):
        for part in range(3):
            d.rect(x - width / 2 + part * width * 0.14, y + part * 15, width * (1 - 0.27 * part), 22, "#A6608F", rx=11,
                   opacity=0.5)


def ridge(base, height, colour, peaks, snow=None):
    line, tops = [(-20, base - height * 0.4)], []
    for i in range(peaks):
        x = 2088 * (i + 0.5) / peaks - 20
        tops.append((x + chance.uniform(-30, 30), base - height * chance.uniform(0.62, 1)))
        line += [tops[-1], (2088 * (i + 1) / peaks - 20, base - height * chance.uniform(0.1, 0.34))]
    d.polygon(line + [(2080, WATER + 10), (-20, WATER + 10)], colour)
    for x, y in tops if snow else ():
        size = (base - y) * 0.24
        d.polygon([(x, y), (x + size * 0.95, y + size), (x + size * 0.4, y + size * 0.78),
                   (x + size * 0.06, y + size * 1.2),
                   (x - size * 0.34, y + size * 0.8), (x - size * 0.9, y + size)], snow)


def viaduct():
    stone, dark, light = "#4A3070", "#34205A", "#7A4C8E"
    gap, wide = 172, 128
    shape = [f"M-10 {DECK}H2058V{WATER + 6}H-10z"]
    for i in range(-1, 13):
        x = i * gap + 24
        shape.append(f"M{x} {WATER + 8}V{DECK + 106}a{wide / 2} {wide / 2} 0 0 1 {wide} 0V{WATER + 8}z")
    d.path("".join(shape), stone, fill_rule="evenodd")
    for i in range(-1, 13):
        x = i * gap + 24
        d.path(f"M{x + wide} {WATER + 6}V{DECK + 106}a{wide / 2} {wide / 2} 0 0 0 {-wide} 0", stroke=light,
               stroke_width=6.0, opacity=0.55)
        d.rect(x + wide, DECK + 106, 14, WATER - DECK - 100, dark)
    d.rect(0, DECK, 2048, 16, light)
    d.rect(0, DECK + 16, 2048, 9, dark)
    for x in range(12, 2048, 43):
        d.rect(x, DECK - 24, 6, 26, dark)
    d.rect(0, DECK - 27, 2048, 6, dark)


def car(x, width, first=False):
    top, foot = DECK - 158, DECK - 22
    body = d.gradient((0, "#FF6C84"), (0.5, "#E04468"), (1, "#A62C58"))
    if first:
        d.path(f"M{x} {foot}V{top + 22}a22 22 0 0 1 22-22H{x + width - 120}c76 0 108 62 120 {foot - top - 20}"
               "a18 18 0 0 1-18 20z", body)
    else:
        d.rect(x, top, width, foot - top, body, rx=20)
    d.rect(x + 14, top - 10, width - (150 if first else 28), 16, "#7E2A58", rx=8)
    d.rect(x, foot - 44, width - (4 if first else 0), 7, LAMP)
    count = int((width - (130 if first else 30)) / 62)
    for i in range(count):
        left = x + 24 + i * 62
        d.rect(left, top + 34, 44, 50, "#FFE9B0", rx=12)
        d.rect(left, top + 34, 44, 17, "#FFC772", rx=8)
        if chance.random() < 0.5:
            shift = chance.uniform(12, 30)
            d.ellipse(left + shift, top + 63, 7.5, 8.5, "#8A4468")
            d.path(f"M{left + shift - 13} {top + 84}a13 13 0 0 1 26 0z", "#8A4468")
    if first:
        d.path(f"M{x + width - 112} {top + 34}h16c38 2 56 22 68 50h-84z", "#FFE9B0")
        d.ellipse(x + width - 16, foot - 26, 10, 10, "#FFF8E4")
    for wheel in (52, 100, width - 112, width - 64):
        d.ellipse(x + wheel, foot + 2, 18, 18, "#1F1440")
        d.ellipse(x + wheel, foot + 2, 8, 8, "#8E6BC4")


def train():
    d.rect(0, DECK - 100, 1600, 80, d.gradient((0, "#FFB65C", 0), (1, "#FFB65C", 0.28)))
    for x, width in ((-180, 400), (232, 400), (644, 400)):
        d.rect(x + width - 6, DECK - 62, 24, 14, "#1F1440")
        car(x, width)
    car(1056, 470, True)
    d.polygon([(1512, DECK - 48), (2048, DECK - 150), (2048, DECK + 8)],
              d.gradient((0, "#FFF1CF", 0.7), (1, "#FFF1CF", 0), x2=1, y2=0))
    d.glow(1510, DECK - 48, 130, "#FFF1CF", 0.9)


def lake():
    d.rect(0, WATER, 2048, 300, d.gradient((0, "#8A4C86"), (0.3, "#4E2F72"), (1, "#1B1238")))
    with d.group(filter=d.blur(9), opacity=0.5):
        for i in range(27):
            d.rect(-150 + i * 62 + (i // 5) * 18, WATER + 40, 26, chance.uniform(50, 120), "#FFC67A", rx=13)
    for _ in range(110):
        y = WATER + 8 + 270 * chance.random() ** 1.5
        width = chance.uniform(24, 150)
        near_moon = abs((x := chance.gauss(1250, 420)) - 1250) < 130
        d.rect(x - width / 2, y, width, 3 + (y - WATER) / 90, "#FFDDA8" if near_moon else "#B57AA8", rx=3,
               opacity=0.75 if near_moon else 0.35)


def pines():
    for x, tall in ((40, 520), (150, 400), (265, 300), (360, 190), (1690, 200), (1790, 330), (1905, 440), (2020, 540)):
        for part in range(5):
            top = 1560 - tall + tall * 0.16 * part
            wide = tall * (0.085 + 0.035 * part)
            d.polygon([(x, top), (x + wide, top + tall * 0.27), (x - wide, top + tall * 0.27)], "#150E30")


sky()
ridge(1120, 470, "#7B4A8E", 6, "#C98BAA")
ridge(1180, 300, "#54357C", 9)
ridge(1230, 190, "#3B2563", 13)
viaduct()
train()
lake()
pines()
d.rect(0, 0, 2048, 1536, d.radial((0.55, NIGHT, 0), (1, "#0E0826", 0.6), r=0.72))
print(d)
