"""Shoes and boots, seen from the front."""
from art import BRASS, CREAM, DEEP, HIGH, PLUM, SHADE, curve, flipped, oval, stroke_shape
from cloth import folds
from figure import A, steps

# Shoes

def shoe(art, sign, top=926, sole=CREAM, thick=7.0, ease=3.0):
    """A closed shoe from the front, its top at a height."""
    out, inn = A.half(925), A.gap(925)
    rows = [(A.half(y) + ease, y) for y in steps(top, 920, 26)[:-1]] if top < 915 else []
    back = [(A.gap(y) - ease, y) for y in steps(top, 920, 26)[:-1]][::-1] if top < 915 else []
    first = [(*rows[0], 1), *rows[1:]] if rows else []
    last = [*back[:-1], (*back[-1], 1)] if back else []
    ankle = [(out + ease, 926) if rows else (out + ease, 926, 1)]
    front = [(out + 9, 947), (out + 13, 965), (out + 11, 979), (out - 8, 984), (out - 25, 982), (out - 30, 967),
             (inn - 5, 947)]
    path = curve(flipped(first + ankle + front + [(inn - ease, 926) if rows else (inn - ease, 926, 1)] + last, sign))
    art.solid(path, (-4, -2.5))
    if sole:
        with art.inside(path):
            y = 985 - thick
            art.fill(curve(flipped([(out + 16, y - 1, 1), (out - 8, y + 2), (out - 34, y - 1, 1), (out - 34, 994, 1),
                                    (out + 16, 994, 1)], sign)), sole)
    return path


def middle(sign):
    return (A.half(925) + A.gap(925)) / 2 * sign


def sneakers(sheet):
    art = sheet.main
    for sign in (-1, 1):
        path, x = shoe(art, sign), middle(sign)
        with art.inside(path):
            art.fill(oval(x + 2 * sign, 970, 15, 6.5), CREAM)
            art.fill(curve([(x - 7, 925, 1), (x + 7, 925, 1), (x + 9, 962), (x, 966), (x - 7, 962)]), SHADE)
            for i in range(4):
                art.line([(x - 7, 937 + i * 7), (x + 8, 934 + i * 7)], CREAM, 2.4)


def heels(sheet):
    art = sheet.main
    for sign in (-1, 1):
        a = abs(middle(sign))
        art.line(flipped([(a - 9, 958), (a - 9, 989)], sign), DEEP, 4)
        path = curve(flipped([(a + 15, 938, 1), (a + 17, 955), (a + 15, 972), (a + 6, 985), (a - 1, 988, 1),
                              (a - 9, 984), (a - 16, 970), (a - 16, 954), (a - 14, 938, 1),
                              (a - 10, 954), (a, 963), (a + 10, 954)], sign))
        art.solid(path, (-3, -2))
        with art.inside(path):
            art.fill(stroke_shape(flipped([(a - 6, 968), (a - 3, 976), (a, 982)], sign), [1, 3.4, 0.6]), HIGH)


def loafers(sheet):
    art = sheet.main
    for sign in (-1, 1):
        x = middle(sign)
        a = abs(x)
        path = curve(flipped([(a + 15, 944, 1), (a + 19, 962), (a + 17, 978), (a + 2, 982), (a - 14, 979),
                              (a - 17, 964), (a - 14, 944, 1), (a - 8, 956), (a, 959), (a + 9, 956)], sign))
        art.solid(path, (-4, -2.5))
        with art.inside(path):
            art.line([(x - 20, 976), (x, 979.5), (x + 20, 976)], PLUM, 5)
            art.fill(curve([(x - 14, 960, 1), (x, 964), (x + 14, 960, 1), (x + 15, 968, 1), (x, 971),
                            (x - 15, 968, 1)]), SHADE)
        art.line([(x - 6, 966), (x + 6, 966)], BRASS, 2.4)


def brogues(sheet):
    art = sheet.main
    for sign in (-1, 1):
        path, x = shoe(art, sign, sole=PLUM, thick=6), middle(sign)
        with art.inside(path):
            art.line([(x - 20, 962), (x - 6, 968), (x + 2 * sign, 964), (x + 8, 968), (x + 20, 962)], SHADE, 2.4)
            art.line([(x - 20, 965.5), (x - 6, 971.5), (x + 2 * sign, 967.5), (x + 8, 971.5), (x + 20, 965.5)], DEEP,
                     1.6, dash="0.1 3")
            for i in range(3):
                art.line([(x - 5, 939 + i * 7), (x + 6, 938 + i * 7)], DEEP, 2)


def chelsea(sheet):
    art = sheet.main
    for sign in (-1, 1):
        path, x = shoe(art, sign, 868, PLUM, 6, 4), middle(sign)
        with art.inside(path):
            art.fill(curve(flipped([(abs(x) + 6, 872, 1), (abs(x) + 16, 872, 1), (abs(x) + 16, 926, 1),
                                    (abs(x) + 10, 928)], sign)), DEEP)
            folds(art, [(x - 12, 930), (x - 2, 936), (x + 8, 932)], width=2.6)


def boots(sheet):
    art = sheet.main
    for sign in (-1, 1):
        path, x = shoe(art, sign, 852, "#5A3A2B", 8, 5.5), middle(sign)
        with art.inside(path):
            art.fill(curve([(x - 7, 850, 1), (x + 7, 850, 1), (x + 8, 950), (x, 958), (x - 7, 950)]), SHADE)
            for i in range(9):
                art.line([(x - 7, 862 + i * 10), (x + 7, 858 + i * 10)], CREAM, 2)
            art.fill(curve([(x - 30, 846, 1), (x + 30, 846, 1), (x + 30, 860, 1), (x - 30, 860, 1)]), DEEP, 0.5)
            art.line([(x - 22, 958), (x, 964), (x + 22, 958)], SHADE, 2)


def high_boots(sheet):
    art = sheet.main
    for sign in (-1, 1):
        path, x = shoe(art, sign, 722, PLUM, 5, 4.5), middle(sign)
        with art.inside(path):
            folds(art, [(x - 14, 916), (x - 2, 924), (x + 10, 918)], [(x - 12, 930), (x, 937), (x + 10, 932)], width=3)
            art.fill(stroke_shape([(x - 4, 740), (x - 5, 800), (x - 6, 880)], [1, 5, 1]), HIGH, 0.8)
            art.line([(x - 40, 738), (x, 742), (x + 40, 738)], SHADE, 3)
        art.fill(oval((A.half(742) + 1) * sign, 740, 3), BRASS)


def rubber(sheet):
    art = sheet.main
    for sign in (-1, 1):
        path, x = shoe(art, sign, 770, CREAM, 8, 7), middle(sign)
        with art.inside(path):
            art.line([(x - 50, 778), (x, 782), (x + 50, 778)], CREAM, 9)
            art.fill(stroke_shape([(x - 8, 800), (x - 9, 850), (x - 8, 910)], [1, 6, 1]), HIGH, 0.9)
            folds(art, [(x - 14, 924), (x - 2, 932), (x + 10, 926)], width=3)
