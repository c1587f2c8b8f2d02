"""What the clothes have in common. They are drawn for body a; the meshes lay them on the other body."""
from art import BASE, CREAM, DEEP, SHADE, curve, flipped, mirrored, oval, stroke_shape
from body import cap, hanging
from figure import A, between, steps

CREW = [(0, 204), (10, 202), (18, 195), (22, 186.5)]
ROLL = [(0, 199), (12, 197), (20, 190), (24, 181)]


def at(value, y):
    return value(y) if callable(value) else value


def tucked(ease=3.5):
    """Loose above, close to the body where trousers and skirts begin."""
    return lambda y: ease * (1 - between(y, 350, 384)) + 0.4


def side(low, high, ease):
    return [(A.half(y) + at(ease, y), y) for y in steps(low, high, 26)]


def torso(neck, hem, ease=4.0, shoulder=2.0, drop=3.0):
    """The half outline of something with shoulders: neckline, shoulder, side, hem."""
    end = A.half(hem) + at(ease, hem)
    return [*neck[:-1], (*neck[-1][:2], 1), (46, 198.5 - shoulder), (63, 204.5 - shoulder),
            (74 + shoulder, 215 - shoulder * 0.5),
            (74 + shoulder, 228), (64 + shoulder, 243), *side(252, hem - 6, ease), (end - 0.5, hem, 1),
            (end * 0.5, hem + drop), (0, hem + drop + 1)]


def whole(half):
    """Both halves of an outline that begins and ends in the middle."""
    return curve(half + mirrored(half)[1:-1])


def straps(neck, hem, ease, width=10):
    """The half outline of something without sleeves that hangs on straps."""
    top = neck[-1]
    end = A.half(hem) + at(ease, hem)
    return [*neck[:-1], (*top[:2], 1), (top[0] + width, top[1] + 2, 1), (top[0] + width + 3, 214), (54, 232),
            (64, 247, 1), *side(256, hem - 6, ease), (end - 0.5, hem, 1),
            (end * 0.5, hem + 3), (0, hem + 4)]


def rib(art, low, high, wide=90, gap=6, tone=SHADE):
    """Ribbed knitting between two heights."""
    art.fill(curve([(-wide, low, 1), (0, low + 3), (wide, low, 1), (wide, high + 8, 1), (-wide, high + 8, 1)]), tone)
    for i in range(-int(wide / gap), int(wide / gap) + 1):
        art.line([(i * gap, low + 4), (i * gap, high + 5)], DEEP, 1.2, opacity=0.7)


def folds(art, *strokes, tone=SHADE, width=3.2):
    for stroke in strokes:
        art.fill(stroke_shape(stroke, [0.4, width, width * 0.9, 0.4]), tone)


def usual_folds(art, waist=350):
    folds(art, [(60, 262), (45, 281), (28, 288)], [(-60, 264), (-44, 282), (-27, 288)],
          [(52, waist - 8), (38, waist + 3), (23, waist + 4)],
          [(-52, waist), (-38, waist + 12), (-24, waist + 13)])


def buttons(art, places, tone=CREAM, size=2.7):
    for x, y in places:
        art.fill(oval(x + 0.5, y + 0.7, size), DEEP, 0.6)
        art.fill(oval(x, y, size), tone)


def sleeve(length, ease=3.0, end=3.0, puff=0.0):
    """The outline of a sleeve down to a length; ease at the shoulder and at its end."""
    rows = steps(30, length, 24)

    def thick(y):
        t = (y - 30) / max(length - 30, 1)
        return A.thick(y) + ease + (end - ease) * t + puff * 4 * t * (1 - t)

    out = [(thick(y), y) for y in rows]
    end_ = [(*out[-1], 1), (0, length + 2), (-out[-1][0], length, 1)]
    return cap(A, ease) + out[:-1] + end_ + [(-x, y) for x, y in reversed(out[:-1])]


def arm(art, sign, length, ease=3.0, end=3.0, puff=0.0, cuff=0.0, tone=SHADE, extra=None, around=None):
    """A sleeve with its folds and cuff. extra(art) draws more into it, around(art) what runs around the whole body."""
    path = curve(flipped(sleeve(length, ease, end, puff), sign))
    hanging(art, path)
    with art.inside(path):
        if length > 150:
            folds(art, flipped([(-19, 78), (-7, 88), (5, 89)], sign), flipped([(-18, 160), (-7, 156), (4, 148)], sign),
                  width=2.8)
        if around:
            # Arms at rest hang a little outwards.
            with art.turned(turn=7.5 * sign), art.turned(-A.shoulder[0] * sign, -A.shoulder[1]):
                around(art)
        if extra:
            extra(art)
        if cuff:
            art.fill(curve([(-60, length - cuff, 1), (60, length - cuff, 1), (60, length + 9, 1),
                            (-60, length + 9, 1)]), tone)
            art.line([(-60, length - cuff), (60, length - cuff)], DEEP, 1.4, opacity=0.8)


def arms(sheet, *arguments, **options):
    for sign in (1, -1):
        arm(sheet.sleeve(sign), sign, *arguments, **options)


def neckband(art, neck, width=5, tone=SHADE):
    points = [p[:2] for p in neck]
    line = mirrored(points)[:-1] + points
    art.line(line, tone, width)


def shirt_collar(art, spread=0.0, tone=BASE):
    """Two collar points over the neckline."""
    for sign in (-1, 1):
        path = curve(flipped([(1.5, 205 + spread, 1), (12, 199), (21, 184, 1), (27, 187, 1), (27, 203),
                              (17 + spread, 222, 1)], sign))
        art.solid(path, (-2.4, -2), tone)
