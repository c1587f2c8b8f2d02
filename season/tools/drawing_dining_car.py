"""The dining car, seen along the aisle: windows, set tables and a lamp on each."""
from drawing_day import *

WALL, DOOR, BAY = 2.1, 10.2, 1.74
BAYS = [DOOR - BAY * (i + 1) for i in range(5)]  # Where each bay begins, the farthest first.
GOLD, WOOD, CLOTH = "#D99A4E", "#5A2B3F", "#FFE9CF"

d = Drawing(2048, 1536)
room = Room(1024, 730, 900)
DAY = {
    "#4A2A55": "#E8CBB8", "#9A5560": "#FFEFD9", "#56283F": "#A8606E", GOLD: "#E8B060", "#7B2F4D": "#C65E6E",
    "#95405A": "#DC828A", "#B65A63": "#FFD9AE", "#74364A": "#C0727A", WOOD: "#A65E6C", "#6E3748": "#B66C76",
    "#B23A58": "#F28C92", "#8E2A4B": "#DC6C7E", LAMP: "#F4CB8C", "#7C55AE": "#A58AD6", "#553785": "#8468B8",
    "#4A2233": "#7A4A5C", "#E3C4BF": "#CDB6D6",
}
tones = {}  # What the colours of the night become


def lit(colour, z, warmth=0.5):
    """What is far away stands in the light of many lamps, what is near in the dark."""
    if tones:
        return by_day(tones[colour], z)
    return mix(mix(colour, NIGHT, 0.5 - z * 0.05), "#C2643F", max(z - 1.5, 0) * 0.035 * warmth)


def on_wall(side, places):
    """Points (z, y) on a side wall."""
    return [room.at(side * WALL, y, z) for z, y in places]


def ceiling(z):
    return [room.at(x, y, z) for x, y in arc(0, 2.12, WALL, 0.72, 0, 180, 24)]


def end_wall():
    d.polygon(ceiling(DOOR) + room.all((-WALL, 0, DOOR), (WALL, 0, DOOR)), "#F2CDAE" if tones else "#A4573F")
    left, top = room.at(-0.62, 2.15, DOOR)
    right, floor = room.at(0.62, 0, DOOR)
    d.rect(left - 7, top - 7, right - left + 14, floor - top + 7, GOLD, rx=12)
    d.rect(left, top, right - left, floor - top, "#A8606A" if tones else "#6A2F3C", rx=7)
    d.rect(left + 18, top + 18, right - left - 36, 74, "#E4F2F8" if tones else "#FFD08A", rx=30)
    d.rect(left + 18, top + 108, right - left - 36, 68, "#BE7670" if tones else "#7E3A44", rx=6)
    d.ellipse(right - 14, top + 118, 4, 4, CREAM)
    for side in (-1, 1):
        x, y = room.at(side * 1.35, 1.75, DOOR)
        d.ellipse(x, y, 11, 15, "#FFE2AE")
        if not tones:
            d.glow(x, y, 90, strength=0.8)


def shell(z, far):
    """Ceiling, floor and walls of one bay."""
    near, beyond = ceiling(z), ceiling(far)
    for i in range(24):
        light = 1 - abs(i - 11.5) / 12
        colour = mix(lit("#4A2A55", far, 0.8), lit("#9A5560", far, 1), light)
        d.polygon([near[i], near[i + 1], beyond[i + 1], beyond[i]], colour, stroke=colour, stroke_width=1.0)
    for edge, colour in ((WALL, "#56283F"), (1.02, GOLD), (0.96, "#7B2F4D"), (0.84, "#95405A"), (0.8, "#7B2F4D")):
        d.polygon(room.all((-edge, 0, z), (edge, 0, z), (edge, 0, far), (-edge, 0, far)), lit(colour, far))
    middle = (z + far) / 2
    d.polygon(room.all((0, 0, z + 0.35), (0.42, 0, middle), (0, 0, far - 0.35), (-0.42, 0, middle)),
              lit("#B65A63", far))
    d.polygon(room.all((0, 0, z + 0.6), (0.22, 0, middle), (0, 0, far - 0.6), (-0.22, 0, middle)), lit("#7B2F4D", far))
    for side in (-1, 1):
        d.polygon(on_wall(side, [(z, 0), (z, 2.12), (far, 2.12), (far, 0)]), lit("#74364A", far))
        d.polygon(on_wall(side, [(z, 0), (z, 0.8), (far, 0.8), (far, 0)]), lit(WOOD, far))
        d.polygon(on_wall(side, [(z + 0.2, 0.12), (z + 0.2, 0.68), (far - 0.2, 0.68), (far - 0.2, 0.12)]),
                  lit("#6E3748", far))
        d.line(on_wall(side, [(z, 0.8), (far, 0.8)]), lit(GOLD, far), 0.035 * room.scale(middle))
        window(side, z + 0.2, far - 0.2)
    d.line(near, lit(GOLD, z), 0.05 * room.scale(z))
    d.line(on_wall(-1, [(z, 0), (z, 2.12)]), lit(GOLD, z), 0.05 * room.scale(z))
    d.line(on_wall(1, [(z, 0), (z, 2.12)]), lit(GOLD, z), 0.05 * room.scale(z))


def window(side, z, far):
    middle, half = (z + far) / 2, (far - z) / 2
    arch = [(z, 0.92)] + arc(middle, 1.72, -half, 0.26, 0, 180, 14) + [(far, 0.92)]
    frame = [(z - 0.05, 0.87)] + arc(middle, 1.72, -half - 0.05, 0.31, 0, 180, 14) + [(far + 0.05, 0.87)]
    d.polygon(on_wall(side, frame), lit(GOLD, far))
    if tones:
        land(d, room, side * WALL, arch, 0.92, 1.98)
    else:
        night(side, z, far, arch)
    for start, inner in ((z, 0.3), (far, -0.3)):
        curtain = [(start, 0.92), (start + inner * 0.25, 1.05), (start + inner * 0.3, 1.22),
                   (start + inner * 0.95, 1.62),
                   (start + inner * 1.5, 1.95), (start + inner * 0.6, 1.97), (start, 1.74)]
        d.polygon(on_wall(side, curtain), lit("#B23A58", far, 0.7))
        fold = [(start, 0.92), (start + inner * 0.12, 1.05), (start + inner * 0.16, 1.22), (start + inner * 0.4, 1.6),
                (start + inner * 0.5, 1.92), (start, 1.74)]
        d.polygon(on_wall(side, fold), lit("#8E2A4B", far, 0.7))
        d.line(on_wall(side, [(start, 1.2), (start + inner * 0.34, 1.24)]), lit(LAMP, far), 0.035 * room.scale(middle))


def night(side, z, far, arch):
    """Hills with a few lit houses, and stars."""
    middle, half = (z + far) / 2, (far - z) / 2
    sky = d.gradient((0, "#171A4A"), (0.6, "#3A3F86"), (1, "#6A5FA8"))
    d.polygon(on_wall(side, arch), sky)
    hills = [(z, 0.92), (z, 1.16), (z + half * 0.5, 1.3), (middle, 1.14), (middle + half * 0.4, 1.36), (far, 1.12),
             (far, 0.92)]
    d.polygon(on_wall(side, hills), "#1D1B45")
    for depth, height in ((0.25, 1.05), (0.4, 1.0), (0.7, 1.06), (0.8, 0.99)):
        x, y = on_wall(side, [(z + (far - z) * depth, height)])[0]
        d.ellipse(x, y, 0.012 * room.scale(middle), 0.012 * room.scale(middle), "#FFD88F")
    for depth, height in ((0.2, 1.66), (0.45, 1.86), (0.62, 1.6), (0.8, 1.72), (0.35, 1.5)):
        x, y = on_wall(side, [(z + (far - z) * depth, height)])[0]
        d.ellipse(x, y, 0.007 * room.scale(middle), 0.009 * room.scale(middle), CREAM, opacity=0.8)


def chair(side, z):
    colour, dark = lit("#7C55AE", z, 0.6), lit("#553785", z, 0.6)
    seat = [room.at(side * 1.52 + x, y, z) for x, y in [(-0.36, 0.3), *arc(0, 0.86, -0.36, 0.26, 0, 180, 16),
                                                        (0.36, 0.3)]]
    d.polygon(seat, dark)
    d.polygon([room.at(side * 1.52 + x, y, z) for x, y in
               [(-0.29, 0.3), *arc(0, 0.86, -0.29, 0.19, 0, 180, 16), (0.29, 0.3)]], colour)
    for x in (-0.1, 0.1):
        d.ellipse(*room.at(side * 1.52 + x, 0.86, z), 0.02 * room.scale(z), 0.02 * room.scale(z), dark)


def table(side, z):
    near, far, inner, outer, top, hem = z - 0.32, z + 0.32, 0.98 * side, 2.06 * side, 0.74, 0.3
    dim = 0.3 - z * 0.02
    cloth, shade = mix(CLOTH, "#8E4658", dim), mix("#DDB3A6", "#7A3A55", dim)
    fold, side_fall = mix("#C99A96", "#7A3A55", dim), mix("#BE8A90", "#6A2F4C", dim)
    if tones:
        cloth, shade, fold, side_fall = "#FFFAF0", "#E6D6EA", "#CDB6D6", "#D9C4DE"
    d.polygon(room.all((inner, 0, near), (outer, 0, near), (outer, 0, far), (inner, 0, far)), NIGHT,
              opacity=0.2 if tones else 0.4)
    for x in (inner + 0.08 * side, outer - 0.3 * side):
        d.line(room.all((x, 0, near + 0.05), (x, hem + 0.1, near + 0.05)), lit("#4A2233", z), 0.055 * room.scale(z))
    d.polygon(room.all((inner, top, near), (inner, top, far), (inner, hem, far), (inner, hem, near)),
              side_fall)
    fall = [room.at(inner + (outer - inner) * i / 24, hem + (0.035 if i % 4 == 2 else 0.012 if i % 2 else 0), near)
            for i in range(25)]
    d.polygon(room.all((outer, top, near), (inner, top, near)) + fall, shade)
    for i in range(2, 24, 4):
        x = inner + (outer - inner) * i / 24
        d.polygon(room.all((x - 0.015, top, near), (x + 0.015, top, near), (x + 0.05, hem + 0.03, near),
                           (x - 0.05, hem + 0.03, near)), fold)
    d.polygon(room.all((inner, top, near), (outer, top, near), (outer, top, far), (inner, top, far)), cloth)
    size = room.scale(z)

    def at(x, y, depth=0.0):
        return room.at(x * side, y, z + depth)

    x, y = at(1.3, top, -0.08)
    d.ellipse(x, y, 0.17 * size, 0.042 * size, lit("#E3C4BF", z, 0.4))
    d.ellipse(x, y - 0.006 * size, 0.15 * size, 0.034 * size, "#FFF8EE")
    if tones:  # Rolls and coffee.
        d.ellipse(x, y - 0.035 * size, 0.085 * size, 0.042 * size, d.gradient((0, "#F0B466"), (1, "#B8703C")))
        for part in (-0.035, 0, 0.035):
            d.line([(x + part * size, y - 0.062 * size), (x + (part + 0.012) * size, y - 0.03 * size)], "#FFD9A0",
                   0.008 * size)
        x, y = at(1.56, top, 0.05)
        d.ellipse(x, y, 0.07 * size, 0.018 * size, "#E6D6EA")
        d.rect(x - 0.04 * size, y - 0.075 * size, 0.08 * size, 0.075 * size, "#FFFFFF", rx=round(0.025 * size, 1))
        d.ellipse(x, y - 0.073 * size, 0.034 * size, 0.01 * size, "#7A4632")
    else:
        wine(*at(1.56, top, 0.05), size)
    x, y = at(1.82, top)
    d.ellipse(x, y, 0.075 * size, 0.02 * size, GOLD)
    d.line([(x, y), (x, y - 0.24 * size)], GOLD, 0.022 * size)
    shade_light = d.gradient((0, "#F2D2A8"), (1, "#FFF6E4")) if tones else \
        d.gradient((0, "#FF9F45"), (0.55, "#FFD28A"), (1, "#FFF0CC"))
    d.polygon([(x - 0.075 * size, y - 0.4 * size), (x + 0.075 * size, y - 0.4 * size),
               (x + 0.14 * size, y - 0.2 * size),
               (x - 0.14 * size, y - 0.2 * size)], shade_light, stroke=shade_light, stroke_width=0.02 * size,
              stroke_linejoin="round")
    if not tones:
        d.ellipse(x, y, 0.34 * size, 0.07 * size, d.radial((0, "#FFE9B8", 0.9), (1, "#FFE9B8", 0)))
        d.glow(x, y - 0.28 * size, 0.95 * size, strength=0.62)


def wine(x, y, size):
    d.ellipse(x, y, 0.04 * size, 0.011 * size, "#FFF8EE", opacity=0.7)
    d.line([(x, y), (x, y - 0.1 * size)], "#FFF8EE", 0.01 * size, opacity=0.7)
    d.path(f"M{number(x - 0.045 * size)} {number(y - 0.2 * size)}q0 {number(0.1 * size)} {number(0.045 * size)} "
           f"{number(0.1 * size)}q{number(0.045 * size)} 0 {number(0.045 * size)} {number(-0.1 * size)}z",
           "#FFF8EE", opacity=0.45)
    d.ellipse(x, y - 0.15 * size, 0.038 * size, 0.022 * size, ROSE, opacity=0.8)


def pendant(z):
    size = room.scale(z)
    x, top = room.at(0, 2.84, z)
    d.line([(x, top), (x, top + 0.2 * size)], GOLD, 0.025 * size)
    d.ellipse(x, top + 0.27 * size, 0.17 * size, 0.1 * size, "#FFD795")
    d.ellipse(x, top + 0.25 * size, 0.11 * size, 0.06 * size, "#FFF6DE")
    d.path(f"M{number(x - 0.17 * size)} {number(top + 0.26 * size)}q{number(0.17 * size)} {number(-0.2 * size)} "
           f"{number(0.34 * size)} 0z", GOLD)
    if not tones:
        d.glow(x, top + 0.28 * size, 1.15 * size, strength=0.5)


def dining_car(by_sun=False):
    if by_sun:
        tones.update(DAY)
    d.rect(0, 0, 2048, 1536, "#A8606E" if by_sun else NIGHT)
    end_wall()
    for z in BAYS:
        shell(z, z + BAY)
    if by_sun:
        for z in BAYS:
            middle, half = z + BAY / 2, BAY / 2 - 0.2
            arch = [(middle - half, 0.92)] + arc(middle, 1.72, -half, 0.26, 0, 180, 14) + [(middle + half, 0.92)]
            sunshine(d, room, -WALL, WALL, arch)
    for z in BAYS:
        pendant(z + BAY / 2)
        for side in (-1, 1):
            chair(side, z + BAY / 2 + 0.5)
            table(side, z + BAY / 2)
    if by_sun:
        d.glow(1010, 640, 720, "#FFE6C4", 0.42, 0.8)
        d.rect(0, 0, 2048, 1536, d.radial((0.5, "#4A2A5E", 0), (1, "#4A2A5E", 0.42), r=0.7))
    else:
        d.glow(1024, 640, 620, "#FFB070", 0.34, 0.8)
        d.ellipse(1024, 1290, 560, 150, d.radial((0, "#FFB46A", 0.3), (1, "#FFB46A", 0)))
        d.rect(0, 0, 2048, 1536, d.radial((0.45, NIGHT, 0), (1, "#120C26", 0.72), cx=0.5, cy=0.52, r=0.66))
    return d
