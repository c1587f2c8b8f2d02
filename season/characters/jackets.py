"""Jackets and coats."""
from art import BASE, BRASS, CREAM, DEEP, HIGH, LAMP, PLUM, SHADE, STEEL, curve, flipped
from cloth import arms, at, buttons, folds, rib, side, whole
from figure import A, WRIST, between, steps

# Jackets. Open ones are two fronts with whatever is worn below in between.

def fronts(art, neck_x, gap_top, gap_hem, hem, ease=9.0, shoulder=6.0, drop=3.0, edge=()):
    """The two halves of an open jacket, and their paths. edge: the front edge from below, when it is not straight."""
    paths = []
    for sign in (-1, 1):
        end = A.half(hem) + at(ease, hem)
        half = [(neck_x, 184, 1), (46, 198.5 - shoulder), (63, 204.5 - shoulder), (75 + shoulder, 215 - shoulder * 0.5),
                (75 + shoulder, 229), (65 + shoulder, 244),
                *side(254, hem - 6, ease), (end, hem, 1), ((end + gap_hem) / 2, hem + drop), (gap_hem, hem + drop, 1),
                *(edge or (((gap_hem + gap_top) / 2, 330), (gap_top, 250)))]
        path = curve(flipped(half, sign))
        art.solid(path)
        paths.append((sign, path))
    return paths


def lapel(art, sign, points, tone=BASE):
    path = curve(flipped(points, sign))
    art.solid(path, (-2.4, -2), tone)


def denim_jacket(sheet):
    art = sheet.main

    def stitch(target, points, sign=1):
        target.line(flipped(points, sign), LAMP, 1.2, dash="3.4 2.2")

    for sign, path in fronts(art, 25, 25, 29, 420, 10):
        with art.inside(path):
            art.line(flipped([(22, 246), (100, 242)], sign), SHADE, 2)
            stitch(art, [(22, 249), (100, 245)], sign)
            art.solid(curve(flipped([(36, 258, 1), (62, 257, 1), (62, 274, 1), (49, 282, 1), (36, 274, 1)], sign)),
                      (-1.6, -1.6))
            art.line(flipped([(42, 286), (45, 400)], sign), SHADE, 2)
            stitch(art, [(38, 286), (41, 400)], sign)
            art.line(flipped([(32, 240), (34, 402)], sign), SHADE, 2)
            art.fill(curve(flipped([(20, 402, 1), (120, 399, 1), (120, 430, 1), (20, 430, 1)], sign)), SHADE)
            art.fill(curve(flipped([(20, 405, 1), (120, 402, 1), (120, 417, 1), (20, 420, 1)], sign)), BASE)
            folds(art, flipped([(72, 330), (60, 344), (50, 346)], sign), width=3)
        buttons(art, [(29.5 * sign, y) for y in (258, 292, 326, 360, 392)], BRASS, 2.6)
        buttons(art, [(49 * sign, 277)], BRASS, 2)
        lapel(art, sign, [(19, 178, 1), (30, 182), (42, 196, 1), (39, 220), (25, 240, 1), (22, 210)])
        stitch(art, [(38, 200), (36, 217), (26, 234)], sign)

    def extra(target):
        target.line([(-40, 40), (40, 40)], SHADE, 1.6)
    arms(sheet, WRIST + 4, 8, 8, puff=2, cuff=15, tone=BASE, extra=extra)


def bomber(sheet):
    art = sheet.main
    for sign, path in fronts(art, 24, 19, 21, 430, lambda y: 12 + 7 * max(0, 1 - abs(y - 370) / 70) - 9 * between(y,
                                                                                                                  404,
                                                                                                                  424)):
        with art.inside(path):
            folds(art, flipped([(76, 300), (60, 320), (44, 326)], sign),
                  flipped([(74, 372), (56, 388), (38, 390)], sign), flipped([(30, 270), (40, 300), (38, 330)], sign),
                  width=4)
            art.line(flipped([(42, 366), (60, 394)], sign), DEEP, 3)
            rib(art, 409, 430, 100)
            art.line(flipped([(17, 190), (19, 250), (21, 440)], sign), LAMP, 5.5)
            art.line(flipped([(21, 190), (22, 250), (24, 440)], sign), STEEL, 1.6, dash="2 1.6")
        collar = curve(flipped([(17, 172, 1), (26, 174), (35, 188), (35, 204, 1), (24, 212), (18, 204, 1)], sign))
        art.solid(collar, (-2, -2), SHADE, DEEP)
        with art.inside(collar):
            for y in range(170, 216, 5):
                art.line(flipped([(14, y), (40, y + 3)], sign), DEEP, 1.2)
    arms(sheet, WRIST + 5, 10, 9, puff=6, cuff=16)
    pocket = sheet.sleeve(1)
    pocket.line([(2, 62), (16, 60)], STEEL, 2.4)


def rain(sheet):
    art = sheet.main
    for sign, path in fronts(art, 24, 12, 18, 500, lambda y: 13 + 5 * between(y, 330, 480), drop=3):
        with art.inside(path):
            folds(art, flipped([(80, 300), (62, 322), (46, 328)], sign),
                  flipped([(40, 240), (46, 280), (42, 310)], sign), width=4)
            art.line([(-130, 350), (0, 354), (130, 350)], CREAM, 10)
            art.line([(-130, 345), (0, 349), (130, 345)], SHADE, 1.4)
            art.line([(-130, 356), (0, 360), (130, 356)], SHADE, 1.4)
            art.solid(curve(flipped([(34, 404, 1), (80, 402, 1), (81, 418, 1), (34, 421, 1)], sign)), (-1.6, -2))
            art.line(flipped([(13, 200), (13, 250), (17, 510)], sign), SHADE, 3)
        buttons(art, [(20 * sign, y) for y in (262, 310, 396, 444)], PLUM, 3)
    hood = curve([(-17, 174), (-38, 168), (-50, 184), (-45, 208), (-24, 224, 1), (-16, 206), (0, 200), (16, 206),
                  (24, 224, 1), (45, 208), (50, 184), (38, 168), (17, 174), (10, 192), (0, 196), (-10, 192)])
    art.solid(hood, (-4, -3))
    with art.inside(hood):
        art.line([(-32, 176), (-26, 202), (-14, 208)], SHADE, 3)
        art.line([(32, 176), (26, 202), (14, 208)], SHADE, 3)

    def stripe(target):
        target.line([(-50, 150), (50, 150)], CREAM, 9)
        target.line([(-50, 155.5), (50, 155.5)], SHADE, 1.4)
    arms(sheet, WRIST + 6, 9, 10, puff=2, cuff=12, extra=stripe)


def waistcoat(sheet):
    half = [(0, 306, 1), (12, 276), (22, 232), (27, 190, 1), (47, 196, 1), (55, 214), (57, 232), (66, 250, 1),
            *side(258, 410, 6), (63, 418, 1), (38, 424), (13, 440, 1), (0, 428, 1)]
    art, path = sheet.main, whole(half)
    art.solid(path)
    with art.inside(path):
        edge = [(27, 190), (22, 232), (12, 276), (0, 306)]
        for sign in (-1, 1):
            art.line(flipped(edge, sign), SHADE, 4)
            art.line(flipped([(26, 366), (48, 362)], sign), DEEP, 3)
            folds(art, flipped([(60, 300), (46, 316), (34, 320)], sign),
                  flipped([(30, 230), (40, 290), (36, 420)], sign), width=2.4)
        art.line([(4, 306), (4, 436)], SHADE, 2)
        buttons(art, [(0, y) for y in (318, 342, 366, 390)], BRASS, 3)
    art.line([(2, 344), (22, 360), (36, 364)], BRASS, 1.8)


def blazer(sheet):
    art = sheet.main
    paths = fronts(art, 24, 5, 26, 486, lambda y: 9 + 4 * between(y, 380, 470), 5, 4,
                   ((10, 410), (-3, 362), (-3, 346), (6, 300), (16, 240)))
    for sign, path in paths:
        with art.inside(path):
            folds(art, flipped([(72, 300), (54, 320), (36, 326)], sign),
                  flipped([(60, 232), (52, 262), (54, 290)], sign), width=3)
            art.solid(curve(flipped([(38, 408, 1), (76, 405, 1), (77, 417, 1), (38, 421, 1)], sign)), (-1.6, -2))
            art.line(flipped([(30, 330), (30, 404)], sign), SHADE, 1.8)
    for sign in (1, -1):
        lapel(art, sign, [(19, 180, 1), (30, 184), (43, 200, 1), (48, 222, 1), (42, 232, 1), (44, 240, 1), (24, 300),
                          (4, 346, 1), (6, 296), (15, 232)])
        art.line(flipped([(21, 222), (42, 231)], sign), SHADE, 1.8)
    art.solid(curve([(32, 262, 1), (50, 258, 1), (51, 264, 1), (33, 268, 1)]), (-1, -1), HIGH, SHADE)
    art.fill(curve([(36, 260, 1), (40, 250, 1), (44, 256, 1), (48, 249, 1), (49, 259, 1)]), CREAM)
    buttons(art, [(1, 354)], BRASS, 3.6)
    arms(sheet, WRIST + 4, 7, 7, extra=lambda a: buttons(a, [(8, 214), (8, 222)], BRASS, 2))


def biker(sheet):
    art = sheet.main
    for sign, path in fronts(art, 24, 16, 20, 418, 9):
        with art.inside(path):
            folds(art, flipped([(72, 300), (54, 318), (40, 322)], sign), width=3)
            art.line(flipped([(36, 340), (62, 322)], sign), STEEL, 3)
            art.fill(curve(flipped([(14, 400, 1), (120, 396, 1), (120, 430, 1), (14, 430, 1)], sign)), SHADE)
            art.line(flipped([(50, 206), (56, 230)], sign), SHADE, 2)
            art.line(flipped([(16, 250), (20, 420)], sign), STEEL, 3, dash="2.4 1.4")
    for sign in (1, -1):
        lapel(art, sign, [(18, 180, 1), (30, 184), (44, 200, 1), (54, 232, 1), (38, 252), (17, 268, 1), (15, 230)])
        art.line(flipped([(46, 222), (44, 234), (22, 256)], sign), STEEL, 1.8, dash="2.4 1.6")
        buttons(art, [(47 * sign, 229)], STEEL, 2.2)
    art.fill(curve([(-30, 403, 1), (-20, 402, 1), (-20, 414, 1), (-30, 415, 1)]), STEEL)

    def zip_(target):
        target.line([(9, 190), (7, 226)], STEEL, 2.6)
        for y in (66, 74, 82):
            target.line([(-40, y), (40, y)], SHADE, 1.8)
    arms(sheet, WRIST + 4, 7, 6, extra=zip_)


def long_coat(sheet, hem, belt):
    art = sheet.main
    ease = lambda y: 10 + 26 * between(y, 380, hem)
    end = A.half(hem) + at(ease, hem)
    rows = [(A.half(min(y, 520)) + at(ease, y), y) for y in steps(252, hem - 8, 32)]
    end = rows[-1][0] + 1
    half = [(0, 292, 1), (14, 236), (25, 184, 1), (46, 193), (63, 199), (80, 211), (81, 228), (71, 243), *rows,
            (end, hem, 1), (end * 0.5, hem + 5), (0, hem + 6)]
    path = whole(half)
    art.solid(path, (-7, -3))
    with art.inside(path):
        art.line([(12, 290), (14, 380), (20, hem + 10)], SHADE, 2.6)
        folds(art, [(60, 420), (72, 520), (78, hem)], [(-50, 420), (-62, 540), (-66, hem)],
              [(38, 460), (46, 560), (48, hem)], [(-18, 440), (-24, 560), (-26, hem)], width=6)
        folds(art, [(74, 290), (54, 312), (40, 318)], [(-74, 290), (-54, 312), (-40, 318)], width=3.4)
        if belt:
            art.fill(curve([(-100, 346, 1), (0, 351), (100, 346, 1), (100, 366, 1), (0, 371), (-100, 366, 1)]), SHADE)
            art.fill(curve([(-100, 346, 1), (0, 351), (100, 346, 1), (100, 361, 1), (0, 366), (-100, 361, 1)]), BASE)
    return art


def trench(sheet):
    art = long_coat(sheet, 690, True)
    art.line(curve([(-4, 348, 1), (15, 348, 1), (15, 368, 1), (-4, 368, 1)]), BRASS, 3)
    art.solid(curve([(16, 356, 1), (34, 372), (30, 420, 1), (20, 418, 1), (22, 380)]), (-1.6, -1.6))
    for sign in (1, -1):
        lapel(art, sign, [(18, 178, 1), (32, 181), (47, 200, 1), (55, 232, 1), (44, 250), (14, 290, 1), (14, 236)])
        art.line(flipped([(48, 222), (45, 244), (16, 284)], sign), SHADE, 1.4)
    buttons(art, [(x, y) for y in (300, 326, 400, 440) for x in (-18, 30)], PLUM, 3.4)

    def strap(target):
        target.solid(curve([(-40, 190, 1), (40, 190, 1), (40, 200, 1), (-40, 200, 1)]), (0, -2))
    arms(sheet, WRIST + 5, 9, 10, extra=strap)


def conductor(sheet):
    art = long_coat(sheet, 640, False)
    for sign in (1, -1):
        lapel(art, sign, [(16, 172, 1), (27, 174), (33, 190), (32, 206, 1), (18, 212, 1), (14, 194)], SHADE)
        art.line(flipped([(18, 209), (30, 203)], sign), BRASS, 2)
        art.line(flipped([(2, 292), (14, 236), (20, 210)], sign), BRASS, 2.6)
        art.solid(curve(flipped([(50, 192, 1), (76, 203, 1), (80, 214, 1), (49, 202, 1)], sign)), (-1, -1), LAMP, BRASS)
        art.solid(curve(flipped([(36, 412, 1), (78, 408, 1), (80, 422, 1), (36, 427, 1)], sign)), (-1.6, -2))
    buttons(art, [(x, y) for y in (306, 336, 366, 396) for x in (-20, 26)], BRASS, 4)
    art.line([(26, 306), (42, 330), (54, 300)], BRASS, 1.8)

    def band(target):
        for y in (196, 205):
            target.line([(-40, y), (40, y)], BRASS, 3)
    arms(sheet, WRIST + 6, 9, 9, extra=band)
