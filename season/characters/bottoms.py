"""Trousers, skirts and what is worn below them."""
from art import BASE, BRASS, CREAM, DEEP, HIGH, LAMP, PLUM, SHADE, curve, flipped, oval
from body import inner
from cloth import at, buttons, folds, side, whole
from figure import A, between, steps

# Bottoms

def legs_outline(top, end, out=3.0, inside=2.0, flare=0.0, crotch=548, begin=620):
    """Half the outline of trousers: down the outside and up the inside."""
    def wide(y):
        return flare * between(y, begin - 120, 900)

    outer = [(A.half(min(y, 925)) + at(out, y) + wide(y), y) for y in steps(top, end, 28)]
    inner = [(max(A.gap(min(y, 925)) - at(inside, y) - wide(y) * 0.8, 0.9), y) for y in steps(crotch + 14, end,
                                                                                              30)][::-1]
    return [(0, top + 2), (*outer[0], 1), *outer[1:-1], (*outer[-1], 1), ((outer[-1][0] + inner[0][0]) / 2, end + 2),
            (*inner[0], 1), *inner[1:], (0, crotch, 1)]


def waistband(art, top, high=18, loops=True):
    art.fill(curve([(-110, top - 6, 1), (110, top - 6, 1), (110, top + high + 2, 1), (0, top + high + 5),
                    (-110, top + high + 2, 1)]), SHADE)
    art.fill(curve([(-110, top - 6, 1), (110, top - 6, 1), (110, top + high - 1, 1), (0, top + high + 2),
                    (-110, top + high - 1, 1)]), BASE)
    for x in (-46, 46, -20, 20) if loops else ():
        art.fill(curve([(x - 2.4, top - 2, 1), (x + 2.4, top - 2, 1), (x + 2.4, top + high + 3, 1),
                        (x - 2.4, top + high + 3, 1)]), SHADE)


def leg_folds(art, knee=705):
    for s in (-1, 1):
        folds(art, flipped([(4, 499), (22, 507), (40, 504)], s), flipped([(15, knee - 6), (27, knee), (41, knee - 4)],
                                                                         s),
                                                                         flipped([(16, knee + 10), (29, knee + 14),
                                                                                  (43, knee + 8)], s), width=3)


def jeans(sheet):
    art, path = sheet.main, whole(legs_outline(380, 908, 3, 2))
    art.solid(path)
    with art.inside(path):
        for s in (-1, 1):
            art.fill(oval(38 * s, 610, 10, 50), HIGH, 0.34, blur=5)
            art.line(flipped([(62, 392), (52, 420), (74, 432)], s), SHADE, 2.2)
            art.line(flipped([(59, 392), (48.5, 421.5), (74, 435.5)], s), LAMP, 1.1, dash="3 2")
        leg_folds(art)
        art.line([(0, 400), (0, 560)], SHADE, 2.2)
        art.line([(6, 400), (6, 436), (1, 456)], LAMP, 1.1, dash="3 2")
        waistband(art, 380)
        art.line([(-70, 894), (0, 897), (70, 894)], SHADE, 1.8)
    art.fill(oval(0, 390, 3.6), BRASS)


def straight(ease, half, slope):
    """Trouser legs that fall straight from the hips instead of following the leg."""
    return lambda y: ease + max(0, half + (y - 482) * slope - A.half(y) - ease) * between(y, 460, 560)


def slacks(sheet):
    art = sheet.main
    path = whole(legs_outline(374, 920, straight(4, 78, -0.05), lambda y: 2 + 4 * between(y, 560, 700)))
    art.solid(path)
    with art.inside(path):
        for s in (-1, 1):
            art.line(flipped([(36, 396), (38, 500), (35, 705), (31, 930)], s), SHADE, 2)
            art.line(flipped([(34.5, 396), (36.5, 500), (33.5, 705), (29.5, 930)], s), HIGH, 1.2, opacity=0.7)
            art.line(flipped([(60, 394), (68, 434)], s), SHADE, 2.2)
            folds(art, flipped([(4, 499), (22, 507), (34, 504)], s), width=3)
        art.line([(0, 394), (0, 560)], SHADE, 2)
        waistband(art, 374, 15)
        art.fill(curve([(-110, 376, 1), (0, 379), (110, 376, 1), (110, 386, 1), (0, 389), (-110, 386, 1)]), PLUM)
    art.line(curve([(-6, 377, 1), (7, 377, 1), (7, 390, 1), (-6, 390, 1)]), BRASS, 2.2)


def wide(sheet):
    art = sheet.main
    path = whole(legs_outline(364, 932, straight(3, 80, 0.03), lambda y: max(0, A.gap(y) - 3), 0))
    art.solid(path, (-7, -3))
    with art.inside(path):
        for s in (-1, 1):
            folds(art, flipped([(34, 392), (44, 520), (46, 700), (44, 930)], s),
                  flipped([(58, 470), (66, 640), (70, 920)], s), flipped([(12, 520), (20, 700), (20, 920)], s),
                  width=4.4)
            art.line(flipped([(58, 386), (70, 430)], s), SHADE, 2.2)
        art.line([(0, 384), (0, 560)], SHADE, 2)
        waistband(art, 364, 17, False)
        art.line([(-40, 372), (0, 376), (40, 372)], SHADE, 1.6)
    art.solid(curve([(-2, 374), (-16, 368), (-17, 380), (-2, 379), (10, 384), (15, 372), (2, 374), (6, 404, 1),
                     (0, 404, 1), (-1, 380)]), (-1, -1), HIGH, SHADE)


def cargo(sheet):
    art = sheet.main
    path = whole(legs_outline(384, 912, lambda y: 7 + 3 * between(y, 500, 640) - 6 * between(y, 880, 905),
                              lambda y: 4 - 3 * between(y, 880, 905)))
    art.solid(path)
    with art.inside(path):
        leg_folds(art)
        for s in (-1, 1):
            art.line(flipped([(62, 404), (56, 430), (80, 440)], s), SHADE, 2.2)
            pocket = curve(flipped([(46, 580, 1), (80, 576, 1), (78, 634, 1), (47, 638, 1)], s))
            art.solid(pocket, (-2, -2))
            art.solid(curve(flipped([(44, 574, 1), (82, 570, 1), (82, 588, 1), (45, 593, 1)], s)), (-2, -2))
            buttons(art, [(63 * s, 588)], BRASS, 2.2)
            art.fill(curve(flipped([(6, 894, 1), (70, 894, 1), (70, 920, 1), (6, 920, 1)], s)), SHADE)
        art.line([(0, 402), (0, 560)], SHADE, 2)
        waistband(art, 384)
    art.line([(-3, 404), (-10, 430)], CREAM, 2)
    art.line([(3, 404), (8, 434)], CREAM, 2)


def leggings(sheet):
    art, path = sheet.main, whole(legs_outline(368, 914, 1.2, 1))
    art.solid(path)
    with art.inside(path):
        for s in (-1, 1):
            art.line(flipped([(60, 386), (66, 480), (59, 600), (45, 705), (46, 780), (33, 925)], s), HIGH, 2.2,
                     opacity=0.75)
            folds(art, flipped([(18, 700), (28, 706), (40, 702)], s), width=2.4)
        art.line([(-80, 386), (0, 390), (80, 386)], SHADE, 2.2)


def shorts(sheet):
    art, path = sheet.main, whole(legs_outline(376, 566, lambda y: 3 + 7 * between(y, 450, 560), 1.4))
    art.solid(path)
    with art.inside(path):
        for s in (-1, 1):
            folds(art, flipped([(4, 499), (24, 508), (44, 505)], s), width=3)
            art.line(flipped([(62, 396), (54, 420), (76, 430)], s), SHADE, 2.2)
            art.fill(curve(flipped([(0, 549, 1), (90, 546, 1), (90, 572, 1), (0, 572, 1)], s)), SHADE)
            art.fill(curve(flipped([(0, 552, 1), (90, 549, 1), (90, 564, 1), (0, 566, 1)], s)), HIGH)
        art.line([(0, 396), (0, 560)], SHADE, 2)
        waistband(art, 376)
    art.fill(oval(0, 386, 3.4), BRASS)


def boxers(sheet):
    art, path = sheet.main, whole(legs_outline(404, 548, 2.4, 1.2))
    art.solid(path, (-4, -3))
    with art.inside(path):
        art.fill(curve([(-110, 396, 1), (110, 396, 1), (110, 416, 1), (0, 420), (-110, 416, 1)]), CREAM)
        art.line([(-110, 408), (0, 411), (110, 408)], LAMP, 2.4)
        art.line([(-8, 422), (-9, 470), (0, 560)], SHADE, 2)
        art.line([(8, 422), (9, 470), (0, 560)], SHADE, 2)
        art.line([(-90, 541), (0, 544), (90, 541)], SHADE, 2)


def skirt(top, hem, wide_, belly=8.0):
    """Half the outline of a skirt that widens to its hem."""
    rows = []
    for y in steps(top, hem, 26):
        t = (y - top) / (hem - top)
        rows.append((max(A.half(top) + 2 + (wide_ - A.half(top) - 2) * t ** 0.8,
                         (A.half(y) + belly * 0.4) if y < 500 else 0), y))
    return rows


def pleated(sheet):
    art, rows = sheet.main, skirt(368, 572, 108)
    edge = [(108 - 13.5 * i, 572 + (7 if i % 2 else 2), 1) for i in range(1, 8)] + [(0, 577)]
    path = whole([(0, 369), (*rows[0], 1), *rows[1:-1], (*rows[-1], 1), *edge])
    art.solid(path, (-6, -2))
    with art.inside(path):
        for i in range(-7, 8):
            x = i * 13.5 + 3
            art.fill(curve([(x * 0.46, 386, 1), (x * 0.46 + 1, 386, 1), (x * 0.8 + 2, 470), (x + 4, 588, 1),
                            (x - 3.6, 588, 1), (x * 0.8 - 1, 470)]), SHADE)
        waistband(art, 368, 15, False)


def pencil(sheet):
    half = [(0, 368), (A.half(368) + 2, 368, 1), *side(392, 560, 3), (68, 600), (62, 650), (60, 664, 1), (30, 668),
            (0, 668)]
    art, path = sheet.main, whole(half)
    art.solid(path)
    with art.inside(path):
        folds(art, [(60, 470), (30, 480), (0, 476)], [(-62, 500), (-34, 512), (-8, 508)], width=3)
        art.line([(20, 600), (22, 670)], DEEP, 2.4)
        art.line([(-30, 388), (-34, 440)], SHADE, 1.8)
        art.line([(30, 388), (34, 440)], SHADE, 1.8)
        waistband(art, 368, 15, False)


def midi(sheet):
    rows = skirt(366, 770, 112)
    art, path = sheet.main, whole([(0, 367), (*rows[0], 1), *rows[1:-1], (*rows[-1], 1), (60, 777), (0, 779)])
    art.solid(path, (-7, -3))
    with art.inside(path):
        folds(art, [(34, 392), (52, 560), (66, 780)], [(-36, 392), (-54, 560), (-70, 780)],
              [(52, 440), (78, 600), (92, 780)], [(-54, 460), (-80, 620), (-96, 780)], width=5)
        art.line([(-9, 386), (-10, 790)], SHADE, 1.8)
        art.line([(9, 386), (10, 790)], SHADE, 1.8)
        buttons(art, [(0, y) for y in range(402, 770, 36)], BRASS, 3.6)
        waistband(art, 366, 16, False)


def dungarees(sheet):
    art, path = sheet.main, whole(legs_outline(372, 902, lambda y: 8 + 3 * between(y, 480, 640), lambda y: 4, 2))
    art.solid(path)
    with art.inside(path):
        leg_folds(art)
        for s in (-1, 1):
            art.line(flipped([(60, 380), (56, 426), (82, 438)], s), SHADE, 2.4)
            art.line(flipped([(57, 380), (52.5, 428), (82, 441.5)], s), CREAM, 1.1, dash="3 2")
            art.solid(curve(flipped([(4, 876, 1), (80, 873, 1), (80, 906, 1), (4, 906, 1)], s)), (0, -3), HIGH, SHADE)
        art.line([(0, 390), (0, 560)], SHADE, 2.2)
        art.fill(curve([(10, 640, 1), (34, 636, 1), (37, 664, 1), (12, 668, 1)]), "#FF8A6B")
        art.line(curve([(10, 640, 1), (34, 636, 1), (37, 664, 1), (12, 668, 1)]), CREAM, 1.3, dash="3 2")
    bib = sheet["bib"]
    for sign in (-1, 1):
        bib.solid(curve(flipped([(22, 268, 1), (32, 268, 1), (42, 200), (45, 190, 1), (34, 187, 1), (30, 204)], sign)),
                  (-1.6, -1))
    front = whole([(0, 258), (32, 257, 1), (40, 300), (52, 350), (58, 380, 1), (58, 404, 1), (0, 408)])
    bib.solid(front, (-5, -3))
    with bib.inside(front):
        bib.line([(-60, 264), (0, 265.5), (60, 264)], CREAM, 1.1, dash="3 2")
        bib.solid(curve([(-21, 292, 1), (21, 292, 1), (21, 326, 1), (0, 334, 1), (-21, 326, 1)]), (-2, -2))
        bib.line([(-17, 297), (17, 297)], CREAM, 1.1, dash="3 2")
        bib.line([(-70, 374), (0, 378), (70, 374)], SHADE, 2.2)
    buttons(bib, [(-27, 268), (27, 268)], BRASS, 4)
    bib.line([(6, 290), (8, 268)], LAMP, 3)
