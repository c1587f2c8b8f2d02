"""The bodies themselves: skin from the neck to the toes."""
from art import BASE, DEEP, HIGH, SHADE, curve, flipped, mirrored, oval


HANDS = {"a": 1, "b": 1.16, "c": 1.1}


def side(body, low, high, step=24):
    """The outer edge of a body between two of its heights."""
    count = max(1, round((high - low) / step))
    return [(body.half_here(low + (high - low) * i / count), low + (high - low) * i / count) for i in range(count + 1)]


def inner(body, low, high, step=30):
    count = max(1, round((high - low) / step))
    return [(body.gap_here(low + (high - low) * i / count), low + (high - low) * i / count) for i in range(count + 1)]


def foot(body):
    out = body.half_here(925)
    return [(out + 1, 938), (out + 5, 955), (out + 9, 969), (out + 6, 978), (out - 8, 981.5), (out - 20, 979),
            (out - 25, 968), (out - 21, 950)]


def skin(art, body):
    h, neck = body.height, body.half(150)
    sx, sy = body.shoulder
    half = [(neck, h(118)), (neck, h(160)), (neck + 4.5, h(180)), (neck + 18, h(191)), (sx - 15, sy - 17),
            (sx, sy - 11),
            (sx + 11, sy - 1), (sx + 12, sy + 12), (sx - 1, sy + 30)]
    half += side(body, h(250), h(916)) + foot(body)
    crotch = h(486)
    legs = [(x, y) for x, y in reversed(inner(body, h(560), h(925)))] + [(0, h(540), 1)]
    path = curve(half + legs + mirrored(half + legs[:-1]))
    art.fill(path, SHADE)
    with art.inside(path):
        with art.turned(-6, -3):
            art.fill(path, BASE)
        chin = h(150)
        art.fill(curve([(-neck - 4, chin - 40), (neck + 4, chin - 40), (neck + 4, chin + 17), (6, chin + 23),
                        (-8, chin + 19), (-neck - 4, chin + 8)]), SHADE)
        for s in (-1, 1):  # Collar bones
            art.line(flipped([(5, h(207)), (20, h(203)), (sx * 0.72, h(201))], s), SHADE, 2.2)
        if body.name == "a":
            for s in (-1, 1):
                art.fill(curve(flipped([(8, 283), (22, 296), (40, 297), (55, 284), (57, 270), (50, 281), (36, 288),
                                        (20, 286)], s)), SHADE, 0.8)
            art.line([(0, 318), (-1, 350), (0, 384)], SHADE, 1.6, opacity=0.5)
        elif body.name == "c":
            for s in (-1, 1):  # Chest, and where the belly begins and ends
                art.fill(curve(flipped([(6, 296), (24, 312), (50, 312), (70, 297), (74, 280), (64, 297), (44, 303),
                                        (20, 299)], s)), SHADE, 0.8)
                art.line(flipped([(84, 366), (72, 371), (60, 370)], s), SHADE, 2.4, opacity=0.7)
                art.fill(curve(flipped([(0, 462), (34, 459), (68, 446), (94, 424), (70, 454), (36, 468), (0, 471)], s)),
                         SHADE, 0.85)
            art.fill(oval(-26, 392, 30, 22, -10), HIGH, 0.28, blur=9)
            art.line([(-5, 414), (0, 416.5), (5, 414)], DEEP, 2, opacity=0.6)
        else:
            for s in (-1, 1):
                art.fill(curve(flipped([(2, 262), (20, 274), (46, 275), (70, 262), (78, 244), (68, 258), (44, 267),
                                        (20, 266)], s)), SHADE, 0.85)
                art.line(flipped([(27, 300), (30, 325), (25, 352)], s), SHADE, 1.8, opacity=0.6)
            art.line([(0, 240), (0, 262)], SHADE, 1.8, opacity=0.7)
            art.line([(0, 286), (-1, 330), (0, 376)], SHADE, 2, opacity=0.6)
            for y in (306, 330):
                art.line([(-18, y), (0, y + 3), (18, y)], SHADE, 1.8, opacity=0.5)
        if body.name != "c":
            art.fill(oval(0, h(398), 1.8, 3), DEEP, 0.7)
        art.line([(0, crotch), (0, h(552))], SHADE, 2.4)
        for s in (-1, 1):
            knee = (body.half(705) + body.gap(705)) / 2
            art.line(flipped([(knee - 7, h(716)), (knee, h(719)), (knee + 6, h(716))], s), SHADE, 1.8, opacity=0.8)
            out = body.half_here(925)
            for i in range(4):
                x = out + 2 - i * 5.2
                art.line(flipped([(x, 969 + i * 0.6), (x - 0.4, 977 + i * 0.5)], s), SHADE, 1.3)


def hand(body):
    """The outline of a hanging hand from the outside of the wrist round to its inside."""
    w, k = body.wrist(), HANDS[body.name]
    points = [(8.4, 2), (11.2, 12), (12.8, 24), (11.6, 38), (9.6, 50), (6, 60), (1.5, 63.5), (-2.5, 60.5), (-3.6, 50),
              (-4.6, 41),
              (-7.2, 47), (-11, 46), (-13, 39), (-12.6, 28), (-11, 15), (-8.4, 2)]
    return [(x * k, w + y * k) for x, y in points]


def cap(body, ease=0.0):
    """The top of an arm, from the armpit over the shoulder to its outside."""
    k = body.thick(0) / 18.5
    points = [(-16, 17), (-14, 5), (-8, -4), (2, -7.5), (10, -4.5), (15.6, 3), (18, 14)]
    return [(x * k * (1 + ease / 18), y * k - ease * (0.35 if y < 0 else 0)) for x, y in points]


def hanging(art, path):
    """Shade along an arm, which begins below the shoulder so that the arm grows out of the body."""
    art.fill(path, BASE)
    with art.inside(path):
        art.fill(path, art.fade(SHADE, 22, 60))
        with art.turned(0, 24, 1.7), art.turned(0, -24):
            art.fill(path, BASE)
        art.line(path, art.fade(SHADE, 34, 84), 3.2)  # Sets an arm off from the body in front of which it is held.


def arm(art, body, sign):
    w = body.wrist()
    outer = [(body.thick_here(w * part), w * part) for part in (0.16, 0.32, 0.46, 0.54, 0.62, 0.78, 0.92)]
    path = curve(flipped(cap(body) + outer + hand(body) + [(-x, y) for x, y in reversed(outer)], sign))
    hanging(art, path)
    k = HANDS[body.name]
    with art.inside(path):
        for i, x in enumerate((6.6, 2.6, -0.8)):
            art.line(flipped([(x * k, w + 40 * k), ((x - 1.2) * k, w + (58 - i * 0.5) * k)], sign), SHADE, 1.3)
        art.line(flipped([(-5 * k, w + 41 * k), (-7 * k, w + 31 * k), (-6.6 * k, w + 22 * k)], sign), SHADE, 1.4)
