"""The escalator of Sorrel, from its top. The game adds what runs: its steps."""
from drawing_hall import *

WIDE, SPRING, END = 1.5, 1.9, 13.0  # Half the shaft's width, where its vault begins, and how far away the hall is.
d = Drawing(2048, 1536)
room = Room(1024, 614, 1905, eye=1.05)


def ring(z, inner=0.0):
    """The shaft's outline from floor to floor."""
    wide = WIDE - inner
    vault = [room.at(x, SPRING + y, z) for x, y in arc(0, 0, wide, wide, 0, 180, 24)]
    return [room.at(wide, -0.6, z), *vault, room.at(-wide, -0.6, z)]


def hall():
    """Seen through the last ring."""
    x, y = room.at(0, 0, END)
    inside = d.define(f'<clipPath id="%s"><polygon points="{points(ring(END))}"/></clipPath>')
    with d.group(clip_path=inside):
        size = 0.5
        d.add(f'<image href="{Hall(lit=True).d.picture(0.4)}" x="{x - 1024 * size}" y="{y - 1180 * size}" '
              f'width="{2048 * size}" height="{1536 * size}"/>')
    d.glow(x, y - 150, 620, "#FFC98A", 0.8)


def shaft():
    count = 16
    for i in range(count):
        z = 1.6 * (END / 1.6) ** (i / count)
        far = 1.6 * (END / 1.6) ** ((i + 1) / count)
        part = (i / count) ** 1.5
        wall = " ".join(f"M{points(ring(depth))}z" for depth in (z, far))
        d.path(wall, d.gradient((0, mix("#1A0F30", "#8E4A5E", part)), (1, mix("#2C1844", "#C47A72", part))),
               fill_rule="evenodd")
        d.line(ring(far), mix("#3A2050", "#FFCF9A", part), 0.035 * room.scale(far))


def posters():
    for side in (-1, 1):
        for i, z in enumerate((4.2, 5.9, 8.2)):
            colour = ("#FF8FA3", "#4CC9B0", "#FFD98F")[(i + side) % 3]
            for grow, fill in ((0.06, GOLD), (0, "#FFF4E3"), (-0.07, colour)):
                d.polygon(room.all(*((side * WIDE * 0.995, y, depth) for depth, y in (
                    (z - grow, 1 - grow), (z - grow, 1.75 + grow), (z + 0.8 + grow, 1.75 + grow),
                    (z + 0.8 + grow, 1 - grow)))), mix(fill, "#2C1844", 0.45 - i * 0.12))


def lamps():
    """Along the vault: where, and how far they shine."""
    return [(*room.at(0, SPRING + WIDE - 0.12, z), 0.5 * room.scale(z)) for z in (4.6, 5.8, 7.2, 9, 11.2)]


def view():
    d.rect(0, 0, 2048, 1536, "#120A26")
    hall()
    shaft()
    posters()
    for x, y, size in lamps():
        d.glow(x, y, size, "#FFD08A", 0.9)
        d.ellipse(x, y, size * 0.2, size * 0.1, "#FFF3D0")
    return d
