"""The corridor of a sleeping car: windows to the left, compartment doors to the right."""
from drawing_day import *

LEFT, RIGHT, HIGH, GOLD = -1.15, 1.25, 2.35, "#D0914C"
DOOR, BAY = 9.3, 1.69
BAYS = [DOOR - BAY * (i + 1) for i in range(5)]
d = Drawing(2048, 1536)
room = Room(1024, 740, 860)
DAY = {
    "#7A4258": "#EBCFC2", "#95566A": "#FFEFD9", "#4E2740": "#B4747C", "#3E4A8C": "#7E90D8", "#5360A8": "#A9B8EE",
    GOLD: "#E8B060", "#6E3650": "#C0727A", "#55283F": "#A65E6C", "#683350": "#B66C76", "#B4506A": "#F28C92",
    "#8A3558": "#DC6C7E", "#8C4A50": "#CC8C82", "#7C3D52": "#CC8279", "#5F2D44": "#A8606A", "#8E4A4F": "#BE7670",
    "#743848": "#A8626A", "#FFC97F": "#D8E6F2", "#E88A6A": "#F6C9A8", "#C96A5E": "#E2AC90", "#E7B067": "#F4CB8C",
}
tones = {}  # What the colours of the night become


def lit(colour, z, warmth=1.0):
    if tones:
        return by_day(tones[colour], z)
    return mix(mix(colour, NIGHT, 0.44 - z * 0.05), "#C4683F", max(z - 1.2, 0) * 0.04 * warmth)


def on_wall(x, places):
    return [room.at(x, y, z) for z, y in places]


def box(x, z, far, low, high):
    return on_wall(x, [(z, low), (z, high), (far, high), (far, low)])


def end_wall():
    d.polygon(room.all((LEFT, 0, DOOR), (LEFT, HIGH, DOOR), (RIGHT, HIGH, DOOR), (RIGHT, 0, DOOR)),
              "#F2CDAE" if tones else "#A3553E")
    left, top = room.at(-0.5, 2.1, DOOR)
    right, floor = room.at(0.6, 0, DOOR)
    d.rect(left - 6, top - 6, right - left + 12, floor - top + 6, GOLD, rx=9)
    d.rect(left, top, right - left, floor - top, "#A8606A" if tones else "#62304A", rx=6)
    d.rect(left + 14, top + 15, right - left - 28, 84, "#E4F2F8" if tones else "#FFD28E", rx=26)
    d.glow((left + right) / 2, top + 60, 150, strength=0.7)


def shell(z, far):
    middle = (z + far) / 2
    d.polygon(room.all((LEFT, HIGH, z), (RIGHT, HIGH, z), (RIGHT, HIGH, far), (LEFT, HIGH, far)),
              lit("#7A4258", far, 0.8))
    d.polygon(room.all((-0.42, HIGH, z + 0.2), (0.52, HIGH, z + 0.2), (0.52, HIGH, far - 0.2),
                       (-0.42, HIGH, far - 0.2)),
              lit("#95566A", far, 0.8))
    floor = [(LEFT, "#4E2740"), (-0.72, GOLD), (-0.68, "#3E4A8C"), (-0.56, "#5360A8"), (-0.53, "#3E4A8C")]
    for edge, colour in floor:
        other = 0.05 * 2 - edge
        d.polygon(room.all((edge, 0, z), (other, 0, z), (other, 0, far), (edge, 0, far)), lit(colour, far, 0.9))
    for depth in (z + BAY * 0.25, z + BAY * 0.75):
        d.polygon(room.all((0.05, 0, depth - 0.26), (0.3, 0, depth), (0.05, 0, depth + 0.26), (-0.2, 0, depth)),
                  lit(GOLD, far, 0.5), opacity=0.75)
    outer_wall(z, far, middle)
    inner_wall(z, far, middle)
    d.line(room.all((LEFT, 0, z), (LEFT, HIGH, z), (RIGHT, HIGH, z), (RIGHT, 0, z)), lit("#8C4A50", z),
           0.07 * room.scale(z))


def outer_wall(z, far, middle):
    d.polygon(box(LEFT, z, far, 0, HIGH), lit("#6E3650", far))
    d.polygon(box(LEFT, z, far, 0, 0.82), lit("#55283F", far))
    d.polygon(box(LEFT, z + 0.18, far - 0.18, 0.12, 0.7), lit("#683350", far))
    d.polygon(box(LEFT, z + 0.17, far - 0.17, 0.9, 2.0), lit(GOLD, far))
    inner, outer = z + 0.23, far - 0.23
    if tones:
        land(d, room, LEFT, [(inner, 0.96), (inner, 1.94), (outer, 1.94), (outer, 0.96)], 0.96, 1.94)
    else:
        night(inner, outer, middle)
    for edge, lean in ((inner, 1), (outer, -1)):
        cloth = [(edge, 0.96), (edge + lean * 0.07, 1.1), (edge + lean * 0.1, 1.28), (edge + lean * 0.26, 1.7),
                 (edge + lean * 0.34, 1.94), (edge, 1.94)]
        d.polygon(on_wall(LEFT, cloth), lit("#B4506A", far))
        d.polygon(on_wall(LEFT, [(edge, 0.96), (edge + lean * 0.04, 1.28), (edge + lean * 0.12, 1.94), (edge, 1.94)]),
                  lit("#8A3558", far))
    for height in (0.86, 0.93):
        d.line(room.all((LEFT + 0.07, height, z), (LEFT + 0.07, height, far)), lit("#E7B067", far),
               0.022 * room.scale(middle))
    if tones:
        return
    floor = room.all((LEFT + 0.1, 0, inner), (0.5, 0, inner + 0.45), (0.5, 0, outer + 0.45), (LEFT + 0.1, 0, outer))
    d.polygon(floor, "#9FB0FF", opacity=0.13, style="mix-blend-mode:screen")


def night(inner, outer, middle):
    """Hills, stars and a moon."""
    d.polygon(box(LEFT, inner, outer, 0.96, 1.94), d.gradient((0, "#151A4C"), (0.6, "#38418F"), (1, "#7C74BE")))
    wide = outer - inner
    d.polygon(on_wall(LEFT, [(inner, 0.96), (inner, 1.24), (inner + wide * 0.22, 1.42), (inner + wide * 0.45, 1.2),
                             (inner + wide * 0.7, 1.48), (outer, 1.22), (outer, 0.96)]), "#1C1C4B")
    if inner < 2.23:  # It stands too far off to be seen through more than one window.
        moon = room.at(LEFT, 1.72, inner + wide * 0.6)
        size = 0.06 * room.scale(middle)
        d.ellipse(*moon, size * 0.62, size, "#FFF1D6")
        d.glow(*moon, size * 6, "#C9D2FF", 0.5)
    for part, height in ((0.15, 1.8), (0.3, 1.62), (0.85, 1.85), (0.4, 1.86), (0.78, 1.6)):
        x, y = room.at(LEFT, height, inner + wide * part)
        d.ellipse(x, y, 0.006 * room.scale(middle), 0.009 * room.scale(middle), CREAM, opacity=0.8)


def inner_wall(z, far, middle):
    d.polygon(box(RIGHT, z, far, 0, HIGH), lit("#7C3D52", far))
    d.polygon(box(RIGHT, z, far, 0, 0.5), lit("#5F2D44", far))
    start, end = z + 0.3, far - 0.3
    d.polygon(box(RIGHT, start - 0.06, end + 0.06, 0, 2.12), lit(GOLD, far))
    d.polygon(box(RIGHT, start, end, 0, 2.06), lit("#8E4A4F", far))
    d.polygon(box(RIGHT, start + 0.12, end - 0.12, 0.16, 0.78), lit("#743848", far))
    glass = [(start + 0.14, 0.94)] + arc((start + end) / 2, 1.66, -(end - start - 0.28) / 2, 0.24, 0, 180,
                                         14) + [(end - 0.14, 0.94)]
    d.polygon(on_wall(RIGHT, glass), lit("#FFC97F", max(far, 4), 0.3))
    blind = [(start + 0.14, 1.3)] + glass[1:-1] + [(end - 0.14, 1.3)]
    d.polygon(on_wall(RIGHT, blind), lit("#E88A6A", max(far, 4), 0.3))
    for part in (0.3, 0.5, 0.7):
        depth = start + (end - start) * part
        d.line(on_wall(RIGHT, [(depth, 1.3), (depth, 1.8)]), lit("#C96A5E", far), 0.014 * room.scale(middle))
    x, y = room.at(RIGHT - 0.02, 1.02, start + 0.07)
    d.ellipse(x, y, 0.02 * room.scale(middle), 0.035 * room.scale(middle), "#FFE2AE")
    if not tones:
        x, y = room.at(RIGHT, 1.45, (start + end) / 2)
        d.glow(x, y, 0.62 * room.scale(middle), strength=0.3)


def wall_lamp(z):
    x, y = room.at(RIGHT - 0.07, 1.78, z)
    size = room.scale(z)
    d.line([(x + 0.06 * size, y + 0.08 * size), (x, y + 0.08 * size)], GOLD, 0.02 * size)
    d.polygon([(x - 0.035 * size, y - 0.09 * size), (x + 0.035 * size, y - 0.09 * size),
               (x + 0.065 * size, y + 0.07 * size),
               (x - 0.065 * size, y + 0.07 * size)], d.gradient((0, "#FFB765"), (1, "#FFF0CC")), stroke="#FFD590",
              stroke_width=0.02 * size, stroke_linejoin="round")
    if not tones:
        d.glow(x, y, 0.85 * size, strength=0.6)


def corridor(by_sun=False):
    if by_sun:
        tones.update(DAY)
    d.rect(0, 0, 2048, 1536, NIGHT)
    end_wall()
    for z in BAYS:
        shell(z, z + BAY)
        wall_lamp(z + BAY)
    for z in BAYS:
        x, y = room.at(0.05, HIGH - 0.03, z + BAY / 2)
        size = room.scale(z + BAY / 2)
        d.ellipse(x, y, 0.2 * size, 0.045 * size, GOLD)
        d.ellipse(x, y + 0.015 * size, 0.16 * size, 0.05 * size, "#FFEFC9")
        if not by_sun:
            d.glow(x, y, 0.9 * size, strength=0.42)
    if by_sun:
        for z in BAYS:
            inner, outer = z + 0.23, z + BAY - 0.23
            sunshine(d, room, LEFT, RIGHT, [(inner, 0.96), (inner, 1.94), (outer, 1.94), (outer, 0.96)])
        d.glow(1010, 640, 620, "#FFE6C4", 0.5, 0.9)
        d.rect(0, 0, 2048, 1536, d.radial((0.5, "#4A2A5E", 0), (1, "#4A2A5E", 0.42), r=0.7))
    else:
        d.glow(1040, 660, 560, "#FFB070", 0.3, 0.9)
        d.rect(0, 0, 2048, 1536, d.radial((0.42, NIGHT, 0), (1, "#120C26", 0.74), cx=0.5, cy=0.5, r=0.66))
    return d
