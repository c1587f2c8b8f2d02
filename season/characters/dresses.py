"""Dresses."""
import math

from art import BASE, BRASS, CREAM, DEEP, HIGH, PLUM, SHADE, curve, flipped, mirrored, oval, stroke_shape
from cloth import CREW, arms, buttons, folds, rib, shirt_collar, side, straps, torso, whole
from figure import A, WRIST, steps

# Dresses

def gown_outline(neck, hem, wide_, ease=2.5, waist=352, arms_=True):
    """Half the outline of a dress with a fitted body and a full skirt."""
    if arms_:
        top = torso(neck, 330, ease)[:-3]
    else:
        top = straps(neck, 330, ease, 7)[:-3]
    rows = [(A.half(waist) + 2 + (wide_ - A.half(waist) - 2) * ((y - waist) / (hem - waist)) ** 0.72,
             y) for y in steps(waist, hem, 30)]
    rows = [(max(x, A.half(y) + 4 if y < 480 else 0), y) for x, y in rows]
    return [*top, *rows[:-1], (*rows[-1], 1), (wide_ * 0.55, hem + 6), (0, hem + 8)]


def skirt_folds(art, waist, hem, wide_, width=6):
    for part in (-0.72, -0.4, -0.08, 0.26, 0.58, 0.84):
        x = wide_ * part
        folds(art, [(x * 0.36, waist + 16), (x * 0.74, (waist + hem) / 2), (x, hem + 10)], width=width)


def dots(sheet):
    neck = [(0, 232), (16, 232), (31, 224), (34, 190)]
    art, path = sheet.main, whole(gown_outline(neck, 640, 132))
    art.solid(path, (-6, -3))
    with art.inside(path):
        skirt_folds(art, 352, 640, 132)
        for row in range(34):
            for i in range(-9, 10):
                y = 212 + row * 13.5
                spread = 1 + max(0, y - 352) / 380
                x = (i + 0.5 * (row % 2)) * 15 * spread
                art.fill(oval(x, y, 3 * min(spread, 1.35)), CREAM)
        art.fill(curve([(-90, 343, 1), (0, 348), (90, 343, 1), (90, 361, 1), (0, 366), (-90, 361, 1)]), PLUM)
    art.solid(curve([(2, 354), (18, 344), (22, 358), (6, 360), (20, 388, 1), (12, 392, 1), (0, 362), (-10, 388, 1),
                     (-18, 384, 1), (-5, 358), (-20, 352), (-15, 342)]), (-1, -1), "#4B2856", PLUM)

    def spots(target):
        for row in range(6):
            for i in range(-3, 4):
                target.fill(oval((i + 0.5 * (row % 2)) * 15, -12 + row * 13.5, 3), CREAM)
    arms(sheet, 46, 5, 9, puff=3, cuff=5, tone=CREAM, extra=spots)


def slip(sheet):
    half = [(0, 268, 1), (18, 250), (38, 242), (46, 236, 1), (57, 244), (64, 256, 1), *side(264, 470, 2), (76, 520),
            (80, 620), (82, 700), (80, 716, 1), (40, 722), (0, 723)]
    art = sheet.main
    for sign in (-1, 1):
        art.line(flipped([(45, 240), (41, 216), (39, 196)], sign), BASE, 2.4)
    path = whole(half)
    art.solid(path, (-7, -3))
    with art.inside(path):
        folds(art, [(-10, 280), (6, 292), (26, 290)], [(52, 352), (20, 372), (-12, 372)],
              [(-60, 420), (-20, 460), (30, 470)], [(-70, 500), (-40, 620), (-44, 720)],
              [(40, 520), (52, 620), (50, 720)], width=4)
        art.fill(stroke_shape([(-44, 300), (-40, 380), (-52, 470), (-58, 640)], [1, 9, 11, 1]), HIGH, 0.7, blur=1.2)
        art.line([(62, 560), (56, 724)], DEEP, 2.4)


def wrap_dress(sheet):
    neck = [(0, 274, 1), (14, 238), (25, 206), (31, 190)]
    art, path = sheet.main, whole(gown_outline(neck, 690, 122, 3))
    art.solid(path, (-7, -3))
    with art.inside(path):
        skirt_folds(art, 352, 690, 122)
        art.line([(-34, 188), (-24, 222), (0, 272), (44, 344)], SHADE, 4)
        art.line([(44, 356), (64, 500), (70, 700)], SHADE, 4)
        folds(art, [(50, 300), (24, 326), (-8, 336)], [(-52, 300), (-26, 326), (10, 342)], width=2.8)
        for i in range(60):  # Small leaves
            a, r = i * 2.39996, math.sqrt(i / 60)
            x, y = 110 * r * math.cos(a), 470 + 260 * r * math.sin(a)
            art.fill(oval(x, y, 4.6, 2, 40 + i * 47), HIGH)
        art.fill(curve([(-90, 344, 1), (0, 349), (90, 344, 1), (90, 360, 1), (0, 365), (-90, 360, 1)]), SHADE)
    art.solid(curve([(38, 352), (54, 342), (60, 356), (44, 360), (58, 404, 1), (50, 408, 1), (40, 366), (32, 398, 1),
                     (24, 394, 1), (34, 358)]), (-1, -1), HIGH, SHADE)
    arms(sheet, 168, 3, 10)


def shirt_dress(sheet):
    art, path = sheet.main, whole(gown_outline(CREW, 650, 104, 4))
    art.solid(path, (-6, -3))
    with art.inside(path):
        for x in range(-130, 131, 13):
            art.line([(x * 0.6, 200), (x * 0.5, 352), (x, 660)], HIGH, 3, opacity=0.6)
        skirt_folds(art, 352, 650, 104, 4)
        art.line([(5, 206), (5, 660)], SHADE, 1.8)
        buttons(art, [(0, y) for y in range(232, 640, 38)], BRASS, 2.6)
        art.fill(curve([(-90, 346, 1), (0, 350), (90, 346, 1), (90, 362, 1), (0, 366), (-90, 362, 1)]), "#8A5A3C")
    art.line(curve([(-8, 347, 1), (9, 347, 1), (9, 367, 1), (-8, 367, 1)]), BRASS, 2.6)
    shirt_collar(art, tone=HIGH)
    arms(sheet, 162, 4.5, 7, cuff=15, tone=HIGH)


def gown(sheet):
    half = [(0, 276, 1), (20, 250), (42, 240), (54, 236, 1), (66, 250, 1), *side(262, 460, 2.4), (78, 520), (86, 640),
            (104, 780), (126, 918, 1), (66, 934), (0, 936)]
    art, path = sheet.main, whole(half)
    art.solid(path, (-8, -3))
    with art.inside(path):
        folds(art, [(52, 350), (16, 376), (-24, 372)], [(-56, 400), (-10, 440), (44, 444)],
              [(-40, 520), (-52, 720), (-80, 930)], [(16, 560), (24, 740), (22, 940)],
              [(56, 560), (70, 760), (96, 930)], width=6)
        art.fill(stroke_shape([(-46, 290), (-40, 370), (-56, 470), (-60, 700)], [1, 8, 11, 1]), HIGH, 0.7, blur=1.4)
        for i in range(70):  # Sparkles, denser towards the hem
            a = i * 2.39996
            y = 936 - 420 * (i / 70) ** 1.6
            art.fill(oval((40 + 80 * (y - 500) / 430) * math.cos(a), y, 1.2 + 0.9 * (1 + math.sin(i * 5)) / 2), CREAM,
                     0.85)
        edge = [p[:2] for p in half[:4]]
        art.line(mirrored(edge)[:-1] + edge, HIGH, 4.4)
        art.line([(46, 600), (50, 760), (70, 936)], DEEP, 3)


def knit_dress(sheet):
    ease = lambda y: 5 + 3 * max(0, 1 - abs(y - 352) / 70)
    half = [*torso([(0, 192), (12, 190), (20, 184), (22, 176)], 560, ease, 3)[:-3], (80, 590, 1), (40, 594), (0, 594)]
    art, path = sheet.main, whole(half)
    art.solid(path)
    with art.inside(path):
        for x in range(-84, 85, 8):
            art.line([(x, 206), (x * 0.84, 350), (x, 470), (x, 600)], SHADE, 1.4, opacity=0.6)
        folds(art, [(60, 350), (34, 366), (10, 364)], [(-60, 358), (-36, 376), (-14, 376)], width=3.4)
        rib(art, 572, 596, 100, 8)
    collar = curve([(-22, 158), (0, 163), (22, 158), (26, 176), (25, 190), (0, 199), (-25, 190), (-26, 176)])
    art.solid(collar, (-3, -2))
    arms(sheet, WRIST + 8, 4.5, 5, puff=3, cuff=16)
