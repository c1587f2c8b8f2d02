"""Tops, from T-shirts to thick knitting."""
import math

from art import BASE, BRASS, CREAM, DEEP, HIGH, LAMP, SHADE, curve, flipped, mirrored, moved, oval
from cloth import (CREW, ROLL, arms, buttons, folds, neckband, rib, shirt_collar, side, straps, torso, tucked,
                   usual_folds, whole)
from figure import WRIST, between

# Tops that are tucked in

def tee(sheet):
    art, path = sheet.main, whole(torso(CREW, 452, tucked()))
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
    neckband(art, CREW)
    arms(sheet, 68, 3.5, 7, cuff=7)


def vest(sheet):
    neck = [(0, 232), (15, 228), (27, 212), (32, 191)]
    art, path = sheet.main, whole(straps(neck, 452, tucked(2), 11))
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        neckband(art, neck, 5)


def camisole(sheet):
    half = [(0, 262, 1), (16, 250), (36, 243), (45, 238, 1), (55, 242), (63, 254, 1), *side(262, 446, tucked(1.5)),
            (60, 452, 1), (0, 455)]
    art = sheet.main
    for sign in (-1, 1):
        art.line(flipped([(44, 242), (40, 216), (38, 196)], sign), SHADE, 2.6)
    path = whole(half)
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        edge = [p[:2] for p in half[:6]]
        art.line(mirrored(edge)[:-1] + edge, HIGH, 6)
        art.line(moved(mirrored(edge)[:-1] + edge, 0, 4.4), SHADE, 1.2, dash="1.5 3")


def blouse(sheet):
    art, path = sheet.main, whole(torso(CREW, 452, lambda y: tucked(7)(y) + 1.5, 3))
    art.solid(path)
    with art.inside(path):
        folds(art, [(18, 214), (24, 250), (22, 300)], [(-18, 214), (-25, 250), (-23, 300)],
              [(40, 216), (46, 250), (42, 290)], [(-40, 216), (-46, 250), (-42, 290)],
              [(30, 384), (26, 350), (30, 320)], [(-30, 384), (-26, 350), (-30, 320)], [(8, 384), (6, 350), (9, 326)],
              width=2.4)
        art.line([(0, 214), (0, 400)], SHADE, 1.8)
    neckband(art, CREW, 8, BASE)
    for sign in (-1, 1):
        art.solid(curve(flipped([(0, 210), (16, 238), (20, 268, 1), (8, 262, 1), (2, 236)], sign)), (-2, -2), HIGH,
                  SHADE)
        art.solid(curve(flipped([(1, 208), (16, 196), (32, 199), (31, 216), (16, 220)], sign)), (-2, -2), HIGH, SHADE)
        art.line(flipped([(5, 209), (20, 207)], sign), SHADE, 1.6)
    art.solid(oval(0, 209, 5.6, 6.6), (-1.5, -1.5), HIGH, SHADE)
    arms(sheet, WRIST + 2, 5, 3, puff=9, cuff=15, tone=HIGH)


def shirt(sheet):
    art, path = sheet.main, whole(torso(CREW, 452, tucked(5), 2))
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        art.fill(curve([(-5, 200, 1), (5, 200, 1), (5, 470, 1), (-5, 470, 1)]), HIGH, 0.6)
        art.line([(5, 206), (5, 460)], SHADE, 1.5)
        buttons(art, [(0, y) for y in range(226, 440, 34)], size=2)
    shirt_collar(art, tone=HIGH)
    arms(sheet, WRIST + 6, 4.5, 4.5, puff=2, cuff=17, tone=HIGH)


def linen(sheet):
    neck = [(0, 262, 1), (10, 232), (17, 206), (23, 187)]
    art, path = sheet.main, whole(torso(neck, 452, tucked(6), 3))
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        folds(art, [(12, 300), (16, 330), (12, 360)], [(-20, 292), (-24, 326), (-18, 352)], width=2.4)
        art.line([(0, 262), (0, 420)], SHADE, 1.8)
        buttons(art, [(0, y) for y in (276, 310, 344)], size=2)
    for sign in (-1, 1):
        art.solid(curve(flipped([(9, 238, 1), (17, 208), (22, 184, 1), (30, 188, 1), (33, 208), (25, 230, 1)], sign)),
                  (-2.4, -2), HIGH, SHADE)
    arms(sheet, 164, 5.5, 8, cuff=17, tone=HIGH)


def breton(sheet):
    navy = "#35457E"
    neck = [(0, 201), (16, 199), (30, 192), (36, 190)]
    art, path = sheet.main, whole(torso(neck, 452, tucked(4)))

    def stripes(target):
        for y in range(232, 460, 15):
            target.line([(-125, y), (-30, y + 3), (30, y + 3), (125, y)], navy, 5)

    art.solid(path)
    with art.inside(path):
        stripes(art)
        usual_folds(art)
        neckband(art, neck, 5, BASE)
    arms(sheet, 196, 4, 5, around=stripes)


def rollneck(sheet):
    art, path = sheet.main, whole(torso([(0, 192), (12, 190), (20, 184), (22, 176)], 452, tucked(2.5), 1))
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        for x in range(-56, 57, 8):
            art.line([(x, 210), (x * 0.86, 350), (x, 450)], SHADE, 1, opacity=0.45)
    collar = curve([(-21, 160), (0, 165), (21, 160), (24, 176), (23, 189), (0, 197), (-23, 189), (-24, 176)])
    art.solid(collar, (-3, -2))
    with art.inside(collar):
        for x in range(-20, 21, 5):
            art.line([(x, 160), (x, 200)], SHADE, 1.2, opacity=0.8)
    arms(sheet, WRIST + 8, 2.5, 2.5, cuff=12)


def wrap(sheet):
    neck = [(0, 268, 1), (14, 236), (24, 206), (30, 190)]
    art, path = sheet.main, whole(torso(neck, 452, tucked(3), 2))
    art.solid(path)
    with art.inside(path):
        art.fill(curve([(-33, 188, 1), (-22, 222), (0, 266), (40, 318), (64, 342, 1), (64, 356, 1), (24, 326),
                        (-10, 284), (-34, 230)]), SHADE)
        art.fill(curve([(-36, 188, 1), (-27, 222), (-5, 268), (36, 320), (62, 346, 1), (62, 352, 1), (24, 322),
                        (-12, 282), (-38, 230)]), BASE)
        folds(art, [(46, 300), (20, 322), (-10, 330)], [(50, 318), (20, 340), (-24, 344)],
              [(-52, 300), (-30, 322), (6, 340)], [(-50, 280), (-34, 296), (-14, 306)], width=2.8)
    art.solid(curve([(44, 340), (58, 334), (63, 346), (54, 356), (44, 352)]), (-1.5, -1.5), HIGH, SHADE)
    arms(sheet, 172, 3, 9, cuff=0)


def offshoulder(sheet):
    half = [(0, 238), (30, 234), (60, 224), (80, 219, 1), (83, 236), (68, 256), *side(262, 446, tucked(3)),
            (60, 452, 1), (0, 455)]
    art, path = sheet.main, whole(half)
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        edge = [p[:2] for p in half[:4]]
        band = mirrored(edge)[:-1] + edge
        art.line(moved(band, 0, 7), HIGH, 17)
        for i in range(-9, 10):
            x = i * 9
            art.line([(x, 226 - abs(x) * 0.06), (x * 0.98, 254 - abs(x) * 0.1)], SHADE, 1.6)
        art.line(moved(band, 0, 18), SHADE, 1.8)
    for sign in (1, -1):
        target = sheet.sleeve(sign)
        outline = curve(flipped([(-20, 12, 1), (0, 6), (22, 10, 1), (28, 30), (29, 56), (24, 74, 1), (0, 77),
                                 (-22, 74, 1), (-25, 50), (-23, 28)], sign))
        target.solid(outline, (-4, -2))
        with target.inside(outline):
            target.line([(-30, 14), (0, 9), (30, 14)], HIGH, 12)
            for x in range(-18, 25, 9):
                target.line([(x * sign, 20), (x * 1.1 * sign, 44)], SHADE, 1.6)
            target.line([(-30, 68), (0, 70), (30, 68)], SHADE, 2)


def polo(sheet):
    neck = [(0, 240, 1), (7, 222), (16, 202), (22, 187)]
    art, path = sheet.main, whole(torso(neck, 452, tucked(4)))
    art.solid(path)
    with art.inside(path):
        usual_folds(art)
        for x in range(-70, 71, 10):
            art.line([(x, 214), (x * 0.9, 350), (x, 450)], SHADE, 1.2, opacity=0.5)
    for sign in (-1, 1):
        art.solid(curve(flipped([(2, 238, 1), (10, 216), (20, 185, 1), (28, 189, 1), (30, 208), (19, 224, 1)], sign)),
                  (-2, -2), HIGH, SHADE)
        art.line(flipped([(5, 237), (19, 221), (28, 206)], sign), CREAM, 2.2)
    arms(sheet, 78, 4, 5, cuff=9, tone=CREAM)


# Tops that hang over

def loose(ease=8.0, hem=462):
    return lambda y: ease + 6 * max(0, 1 - abs(y - 352) / 90) - 5 * between(y, hem - 24, hem - 4)


def jumper(sheet):
    art, path = sheet.main, whole(torso(ROLL, 460, loose(), 4, 2))

    def pattern(target):
        target.line([(-110, 249), (0, 251), (110, 249)], CREAM, 2.4)
        target.line([(-110, 275), (0, 277), (110, 275)], CREAM, 2.4)
        for x in range(-112, 113, 14):
            target.fill(curve([(x, 255, 1), (x + 5, 263, 1), (x, 271, 1), (x - 5, 263, 1)]), CREAM)

    art.solid(path)
    with art.inside(path):
        pattern(art)
        folds(art, [(64, 286), (46, 302), (30, 306)], [(-64, 288), (-44, 304), (-28, 308)],
              [(64, 372), (44, 388), (24, 390)], [(-64, 380), (-46, 398), (-30, 402)], width=4)
        rib(art, 442, 462)
    neckband(art, ROLL, 9)
    neckband(art, moved(ROLL, 0, 4.4), 1.4, DEEP)
    arms(sheet, WRIST + 5, 6, 6.5, puff=4, cuff=16, around=pattern)


def hoodie(sheet):
    art = sheet.main
    hood = curve([(-18, 178), (-36, 172), (-46, 186), (-42, 206), (-16, 222), (0, 226), (16, 222), (42, 206), (46, 186),
                  (36, 172), (18, 178), (10, 196), (0, 199), (-10, 196)])
    path = whole(torso(ROLL, 466, loose(10, 466), 5, 2))
    art.solid(path)
    with art.inside(path):
        folds(art, [(66, 268), (48, 288), (32, 294)], [(-66, 268), (-46, 288), (-30, 294)], width=4)
        pocket = curve([(-30, 372, 1), (30, 372, 1), (48, 404, 1), (48, 440, 1), (-48, 440, 1), (-48, 404, 1)])
        art.line(pocket, SHADE, 2.4)
        folds(art, [(34, 376), (46, 400), (47, 430)], [(-34, 376), (-46, 400), (-47, 430)], width=4)
        rib(art, 447, 466)
    art.solid(hood, (-4, -3))
    with art.inside(hood):
        art.line([(-30, 178), (-22, 204), (0, 214), (22, 204), (30, 178)], SHADE, 3)
    for x, end in ((-9, 258), (10, 250)):
        art.line([(x, 214), (x * 1.2, 236), (x, end)], CREAM, 2.6)
        art.line([(x, end), (x, end + 6)], LAMP, 3.4)
    arms(sheet, WRIST + 6, 7.5, 8, puff=3, cuff=16)


def cardigan(sheet):
    neck = [(0, 296, 1), (11, 256), (20, 214), (26, 188)]
    art, path = sheet.main, whole(torso(neck, 474, loose(7, 474), 3, 2))
    art.solid(path)
    with art.inside(path):
        folds(art, [(64, 272), (46, 292), (32, 298)], [(-64, 272), (-46, 292), (-32, 298)], width=3.8)
        for x in range(-72, 73, 9):
            art.line([(x, 240), (x, 456)], SHADE, 1.2, opacity=0.45)
        rib(art, 456, 474)
        for sign in (-1, 1):
            art.line(flipped([(26, 188), (20, 214), (11, 256), (4, 292), (4, 480)], sign), SHADE if sign > 0 else HIGH,
                     8)
            art.solid(curve(flipped([(26, 398, 1), (54, 396, 1), (54, 432, 1), (26, 434, 1)], sign)), (-1.5, -2))
        buttons(art, [(-3, y) for y in range(306, 460, 32)], BRASS, 3.4)
    arms(sheet, WRIST + 4, 6, 6.5, puff=3, cuff=17)


def cable(sheet):
    art, path = sheet.main, whole(torso(ROLL, 464, loose(9, 464), 4, 2))

    def twist(target, x, low, high, size=8):
        for rail in (x - size - 3, x + size + 3):
            target.line([(rail, low), (rail, high)], SHADE, 1.6)
        for i, y in enumerate(range(low, high, 11)):
            turn = 1 if i // 3 % 2 else -1
            target.line([(x - size, y - 4 * turn), (x, y), (x + size, y + 4 * turn)], SHADE, 2.6)

    art.solid(path)
    with art.inside(path):
        for x in (-44, 0, 44):
            twist(art, x, 214, 440)
        for x in (-60, -27, -17, 17, 27, 60):
            art.line([(x, 206), (x, 446)], SHADE, 1.6)
        rib(art, 446, 464)
    neckband(art, ROLL, 11)
    neckband(art, moved(ROLL, 0, 5.4), 1.4, DEEP)
    arms(sheet, WRIST + 5, 7, 7, puff=4, cuff=17, extra=lambda a: twist(a, 0, 14, 205, 7))


def flannel(sheet):
    art, path = sheet.main, whole(torso(CREW, 470, loose(6, 470), 3, 7))

    def checks(target, low, high, wide):
        for x in range(-wide, wide + 1, 22):
            target.line([(x, low - 20), (x, high)], DEEP, 7, opacity=0.42)
            target.line([(x + 11, low - 20), (x + 11, high)], CREAM, 1.4, opacity=0.75)
        for y in range(low, high, 22):
            target.line([(-wide, y), (0, y + 2), (wide, y)], DEEP, 7, opacity=0.42)
            target.line([(-wide, y + 11), (0, y + 13), (wide, y + 11)], CREAM, 1.4, opacity=0.75)

    art.solid(path)
    with art.inside(path):
        checks(art, 206, 490, 99)
        folds(art, [(60, 270), (45, 288), (30, 294)], [(-60, 270), (-44, 288), (-28, 294)], tone=DEEP, width=2.6)
        art.line([(5, 206), (5, 480)], DEEP, 1.6)
        buttons(art, [(0, y) for y in range(228, 450, 36)], size=2.4)
        art.line(curve([(22, 260, 1), (48, 259, 1), (48, 286, 1), (35, 292, 1), (22, 286, 1)]), DEEP, 1.6)
    shirt_collar(art)
    arms(sheet, 164, 5, 8, cuff=16, tone=BASE, extra=lambda a: checks(a, 4, 160, 44))


def sweatshirt(sheet):
    art, path = sheet.main, whole(torso(CREW, 452, loose(8, 452), 4, 2))
    art.solid(path)
    with art.inside(path):
        folds(art, [(64, 266), (46, 286), (32, 292)], [(-64, 266), (-46, 286), (-32, 292)],
              [(62, 364), (44, 380), (24, 382)], [(-62, 370), (-46, 388), (-30, 392)], width=4)
        rib(art, 434, 452)
    neckband(art, CREW, 7)
    star = [((24 if i % 2 == 0 else 10.5) * math.sin(math.pi * i / 5),
             300 - (24 if i % 2 == 0 else 10.5) * math.cos(math.pi * i / 5), 1) for i in range(10)]
    art.line(curve(star), LAMP, 4)
    art.fill(curve(star), LAMP)
    art.line([(-40, 326), (0, 336), (40, 326)], LAMP, 2.4)
    arms(sheet, WRIST + 5, 6.5, 7, puff=4, cuff=15)
