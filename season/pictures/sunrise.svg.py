"""Behind the end of the journey: the train's last car, small already, runs towards a new morning."""
from random import Random

from drawing import *

d = Drawing(2048, 1536)
room = Room(1024, 800, 900, eye=2.2)
chance = Random(21)


def ridge(base, height, colour, peaks):
    line = [(-20, base)]
    for i in range(peaks):
        x = 2088 * (i + 0.5) / peaks - 20
        away = 0.35 + 0.65 * (1 - math.exp(-((x - 1024) / 420) ** 2))
        line += [(x, base - height * chance.uniform(0.7, 1) * away),
                 (x + 1044 / peaks, base - height * chance.uniform(0.15, 0.35) * away)]
    d.polygon(line + [(2080, 830), (-20, 830)], colour)


d.rect(0, 0, 2048, 830, d.gradient((0, "#2B2766"), (0.35, "#7A4C98"), (0.65, "#E07A8C"), (0.88, "#FFC07E"),
                                   (1, "#FFF0B8")))
for _ in range(60):
    x, y = chance.uniform(0, 2048), chance.uniform(0, 260)
    d.ellipse(x, y, 2, 2, CREAM, opacity=round(0.8 - y / 400, 2))
for turn in range(-75, 80, 15):
    left, right = math.radians(turn - 2.6), math.radians(turn + 2.6)
    d.polygon([(1024, 770), (1024 + 1500 * math.sin(left), 770 - 1500 * math.cos(left)),
               (1024 + 1500 * math.sin(right), 770 - 1500 * math.cos(right))],
              "#FFE9B0", opacity=0.1)
d.glow(1024, 760, 900, "#FFD27A", 0.7)
d.ellipse(1024, 742, 150, 150, "#FFF6D2")
for x, y, width in ((560, 420, 360), (1480, 350, 420), (1250, 560, 260), (760, 600, 240)):
    for part in range(3):
        d.rect(x - width / 2 + part * width * 0.14, y + part * 16, width * (1 - 0.27 * part), 24, "#FFB69A", rx=12,
               opacity=0.7)
ridge(812, 330, "#B5658F", 6)
ridge(818, 190, "#7E467E", 9)
d.rect(0, 800, 2048, 740, d.gradient((0, "#E69A7A"), (0.1, "#A5617F"), (0.45, "#5E3A74"), (1, "#2E1D4C")))
for side in (-1, 1):
    for z in (70, 48, 34, 24, 17, 12, 8.5):
        x, y = room.at(side * (4.4 + 22 / z), 0, z)
        tall = 3300 / z
        for part in range(4):
            top, wide = y - tall * (1 - 0.2 * part), tall * (0.1 + 0.05 * part)
            d.polygon([(x, top), (x + wide, top + tall * 0.36), (x - wide, top + tall * 0.36)],
                      mix("#2A1B4A", "#A5617F", z / 90))
d.polygon(room.all((-1.9, 0, 2.6), (1.9, 0, 2.6), (1.4, 0, 160), (-1.4, 0, 160)), "#7A4A78", opacity=0.75)
for sleeper in range(34):
    z = 2.75 * 1.13 ** sleeper
    d.polygon(room.all((-1.4, 0.02, z), (1.4, 0.02, z), (1.4, 0.02, z * 1.05), (-1.4, 0.02, z * 1.05)),
              mix("#3B2450", "#C77F7E", sleeper / 30))
for side in (-1, 1):
    d.polygon(room.all((side * 0.86, 0.1, 2.6), (side * 0.97, 0.1, 2.6), (side * 0.95, 0.1, 200),
                       (side * 0.88, 0.1, 200)),
              d.gradient((0, "#FFF3C8"), (1, "#FFC48C")))
# the last car
z = 15.0
size = room.scale(z)
left, top = room.at(-1.5, 4.1, z)
right, foot = room.at(1.5, 0.35, z)
d.rect(left, top, right - left, foot - top, "#8E2C55", rx=34)
d.rect(left, foot - 66, right - left, 66, "#6A2149", rx=12)
d.rect(left + 20, top + 30, right - left - 40, 74, "#FFE3A8", rx=24)
d.rect(1018, top + 28, 12, 78, "#8E2C55")
d.rect(left, foot - 78, right - left, 8, LAMP)
for x in (left + 26, right - 26):
    d.ellipse(x, foot - 34, 12, 12, "#FF4D5E")
    d.glow(x, foot - 34, 70, "#FF4D5E", 0.8)
# what stays behind
d.path("M0 1300C300 1240 420 1330 560 1536H0zM2048 1300C1750 1240 1630 1330 1490 1536H2048z", "#2A1844")
for _ in range(130):
    x = chance.choice((chance.uniform(0, 470), chance.uniform(1580, 2048)))
    away = abs(x - 1024)
    y = 1536 - (away - 440) * 0.42 + chance.uniform(0, 130)
    d.line([(x, y), (x + chance.uniform(-12, 12), y - chance.uniform(26, 60))], "#4A2C66", 5)
    if chance.random() < 0.5:
        d.ellipse(x, y - 48, 9, 9, chance.choice((ROSE, LAMP, "#C9B6E6")))
d.rect(0, 0, 2048, 1536, d.radial((0.5, NIGHT, 0), (1, "#1C1038", 0.55), r=0.72))
print(d)
