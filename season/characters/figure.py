"""The shapes of the bodies, and how a drawing made for body a lies on each of them.

Drawings use "paper": x from the middle line, y downwards, the floor at 980, body a's chin at 150. Arms are drawn apart,
hanging straight down from the shoulder joint at (0, 0), and outwards is the positive x of a left arm.
"""
import bisect

FLOOR = 980


class Way:
    """A smooth function through points that never overshoots them."""

    def __init__(self, points):
        self.x, self.y = zip(*points)
        rise = [(b[1] - a[1]) / (b[0] - a[0]) for a, b in zip(points, points[1:])]
        self.slope = [rise[0]]
        for a, b in zip(rise, rise[1:]):
            self.slope.append(0 if a * b <= 0 else 2 * a * b / (a + b))
        self.slope.append(rise[-1])

    def __call__(self, x):
        if x <= self.x[0]:
            return self.y[0]
        if x >= self.x[-1]:
            return self.y[-1]
        i = bisect.bisect_right(self.x, x) - 1
        width = self.x[i + 1] - self.x[i]
        t = (x - self.x[i]) / width
        a, b = self.y[i], self.y[i + 1]
        return (a * (1 + 2 * t) + self.slope[i] * width * t) * (1 - t) ** 2 + \
            (b * (3 - 2 * t) - self.slope[i + 1] * width * (1 - t)) * t * t


def between(x, low, high):
    """0 below low, 1 above high, smooth in between."""
    t = min(max((x - low) / (high - low), 0), 1)
    return t * t * (3 - 2 * t)


# Heights on body a, the same place's height on the body, its half width, and half the gap between the legs.
BODIES = {
    "a": [(110, 110, 17, 0), (150, 150, 17, 0), (186, 186, 22, 0), (203, 203, 67, 0), (222, 222, 66, 0),
          (245, 245, 61, 0), (272, 272, 63, 0), (305, 305, 54, 0), (350, 350, 46.5, 0), (395, 395, 59, 0),
          (440, 440, 71, 0), (482, 482, 74, 0), (530, 530, 72, 2), (600, 600, 64, 5), (660, 660, 54.5, 11),
          (705, 705, 49.5, 14), (735, 735, 50, 12.5), (775, 775, 52, 11.5), (830, 830, 46, 16), (900, 900, 37, 21),
          (925, 925, 36.5, 21), (980, 980, 45, 16), (1000, 1000, 45, 16)],
    "b": [(110, 78, 24, 0), (150, 118, 24, 0), (186, 156, 31, 0), (203, 174, 88, 0), (222, 194, 88, 0),
          (245, 224, 82, 0), (272, 253, 85, 0), (305, 293, 77, 0), (350, 343, 66, 0), (395, 391, 67, 0),
          (440, 436, 70, 0), (482, 479, 75, 0), (530, 528, 77, 1), (600, 599, 72, 4), (660, 660, 63, 10),
          (705, 705, 58, 14), (735, 735, 58.5, 12.5), (775, 775, 61, 11), (830, 830, 54, 16), (900, 901, 43, 21),
          (925, 925, 42, 21),
          (980, 980, 52, 16), (1000, 1000, 52, 16)],
    "c": [(110, 108, 21, 0), (150, 148, 21, 0), (186, 186, 27, 0), (203, 204, 76, 0), (222, 224, 80, 0),
          (245, 247, 77, 0), (272, 274, 81, 0), (305, 307, 78, 0), (350, 352, 85, 0), (395, 396, 97, 0),
          (440, 440, 102, 0), (482, 482, 101, 0), (530, 530, 97, 0), (600, 600, 86, 1), (660, 660, 73, 3),
          (705, 705, 65, 8), (735, 735, 64, 8), (775, 775, 65, 7), (830, 830, 58, 11), (900, 900, 47, 17),
          (925, 925, 45, 18), (980, 980, 53, 14), (1000, 1000, 53, 14)],
}
# Along an arm: distance from the shoulder joint on body a, the same place on the body, half the arm's thickness.
ARMS = {
    "a": [(-30, -30, 17), (0, 0, 18.5), (30, 30, 17.5), (70, 70, 15.5), (122, 122, 13), (150, 150, 13.5),
          (190, 190, 11), (228, 228, 8.2), (250, 250, 12), (290, 290, 8), (320, 320, 8)],
    "b": [(-30, -34, 22), (0, 0, 24), (30, 32, 24.5), (70, 76, 22), (122, 133, 17.5), (150, 164, 19),
          (190, 207, 15.5), (228, 248, 11), (250, 273, 15), (290, 319, 10), (320, 352, 10)],
    "c": [(-30, -30, 22), (0, 0, 24), (30, 30, 25), (70, 70, 24.5), (122, 122, 19), (150, 151, 19.5),
          (190, 192, 16), (228, 230, 11), (250, 253, 14.5), (290, 295, 10), (320, 326, 10)],
}
SHOULDER = {"a": (63, 216), "b": (84, 190), "c": (72, 220)}
HEAD_LINK = {"a": 143, "b": 108, "c": 141}
# Degrees by which arms hang further out, past the hips.
ASIDE = {"a": 0, "b": 0, "c": 7}
ELBOW, WRIST = 122, 228


class Body:
    def __init__(self, name):
        rows, arm = BODIES[name], ARMS[name]
        self.name = name
        self.height = Way([(row[0], row[1]) for row in rows])
        self.half = Way([(row[0], row[2]) for row in rows])  # by the height on body a
        self.gap = Way([(row[0], row[3]) for row in rows])
        self.half_here = Way([(row[1], row[2]) for row in rows])  # by the height on this body
        self.gap_here = Way([(row[1], row[3]) for row in rows])
        self.along = Way([(row[0], row[1]) for row in arm])
        self.thick = Way([(row[0], row[2]) for row in arm])
        self.thick_here = Way([(row[1], row[2]) for row in arm])
        self.shoulder = SHOULDER[name]
        self.head_link = HEAD_LINK[name]
        self.aside = ASIDE[name]

    def elbow(self):
        return self.along(ELBOW)

    def wrist(self):
        return self.along(WRIST)


ALL = A, B, C = Body("a"), Body("b"), Body("c")


def lay(body, x, y):
    """Where a point of paper lies on a body."""
    side, x = (-1 if x < 0 else 1), abs(x)
    half, gap, to_half, to_gap = A.half(y), A.gap(y), body.half(y), body.gap(y)
    if y < 203:  # Collars keep to the neck.
        gap, to_gap = A.half(min(y, 186)), body.half(min(y, 186))
        half, to_half = max(half, A.half(203)), max(to_half, body.half(203))
    if x > half:
        x = to_half + x - half
    elif x > gap:
        x = to_gap + (x - gap) / (half - gap) * (to_half - to_gap)
    elif gap:
        x = x / gap * to_gap
    return side * x, body.height(y)


def lay_arm(body, x, y):
    thick, to = A.thick(y), body.thick(y)
    side, x = (-1 if x < 0 else 1), abs(x)
    return side * (x / thick * to if x < thick else to + x - thick), body.along(y)


# Bones: parent, and the place on paper for each body. Nothing is turned or scaled at rest.

def bones(body):
    def at(y, x=0.0):
        return lay(body, x, y)

    sx, sy = body.shoulder
    list_ = [("root", None, (0, FLOOR)), ("hips", "root", at(450)), ("waist", "hips", at(365)),
             ("chest", "waist", at(300)), ("neck", "chest", at(190)), ("head-link", "neck", (0, body.head_link)),
             ("hair-1", "head-link", (0, body.head_link + 30)), ("hair-2", "hair-1", (0, body.head_link + 130)),
             ("hips-shape", "hips", at(450)), ("waist-shape", "waist", at(350)), ("chest-shape", "chest", at(265))]
    for side, sign in (("l", 1), ("r", -1)):
        x = sign * sx
        list_ += [(f"arm-{side}", "chest", (x, sy)), (f"elbow-{side}", f"arm-{side}", (x, sy + body.elbow())),
                  (f"forearm-{side}", f"arm-{side}", (x, sy + body.elbow())),
                  (f"hand-{side}", f"forearm-{side}", (x, sy + body.wrist()))]
        leg, knee, ankle = at(478, 38 * sign), at(705, 33 * sign), at(925, 29 * sign)
        list_ += [(f"leg-{side}", "hips", leg), (f"knee-{side}", f"leg-{side}", knee),
                  (f"shin-{side}", f"leg-{side}", knee), (f"foot-{side}", f"shin-{side}", ankle)]
    return list_


# Which bones move a place of the body: {bone: share}.

def merged(*shares):
    total = {}
    for part, share in shares:
        for bone, weight in share.items():
            total[bone] = total.get(bone, 0) + weight * part
    return {bone: weight for bone, weight in total.items() if weight > 0.002}


def torso(y):
    chain = [("head-link", 128, 146), ("neck", 172, 198), ("chest-shape", 300, 345), ("waist-shape", 365, 420)]
    share, rest = {}, 1.0
    for bone, low, high in chain:
        here = rest * (1 - between(y, low, high))
        share[bone], rest = here, rest - here
    share["hips-shape"] = rest
    return share


def leg(y, side):
    bend = between(y, 660, 750)
    knee = max(0, 1 - abs(bend - 0.5) * 2)
    foot = between(y, 905, 935)
    return {f"leg-{side}": (1 - bend) * (1 - knee) if bend < 0.5 else 0, f"knee-{side}": knee,
            f"shin-{side}": (1 - foot) * (1 - knee) if bend >= 0.5 else 0, f"foot-{side}": foot}


def weights(x, y, cloth=0.0):
    """Cloth spans the legs: 0 for trousers, 1 for a wide skirt."""
    down = between(y, 440 + 10 * cloth, 540 + 70 * cloth) if cloth else \
        between(y, 425 + 45 * max(0, 1 - abs(x) / 40), 500 + 45 * max(0, 1 - abs(x) / 40))
    reach = 2 + 68 * cloth
    left = between(x, -reach, reach)
    fall = y if cloth < 0.5 else min(y, 640)  # A skirt follows the thighs only.
    if cloth:
        down *= 1 - 0.35 * cloth
    return merged((1 - down, torso(y)), (down * left, leg(fall, "l")), (down * (1 - left), leg(fall, "r")))


def arm_weights(y, side):
    bend = between(y, ELBOW - 20, ELBOW + 20)
    joint = max(0, 1 - abs(bend - 0.5) * 2)
    hand = between(y, WRIST - 8, WRIST + 12)
    return {bone: weight for bone, weight in {
        f"arm-{side}": (1 - joint) if bend < 0.5 else 0, f"elbow-{side}": joint,
        f"forearm-{side}": (1 - joint) * (1 - hand) if bend >= 0.5 else 0, f"hand-{side}": hand}.items() if weight}


# Meshes: rows of (paper x, paper y); columns follow the outline, so that they bend where the body does.

def steps(low, high, size, through=()):
    stops = sorted({low, high, *(s for s in through if low < s < high)})
    rows = [low]
    for a, b in zip(stops, stops[1:]):
        count = max(1, round((b - a) / size))
        rows += [a + (b - a) * i / count for i in range(1, count + 1)]
    return rows


def columns(y, reach):
    """Half widths of the columns at a height, reach being how far from the middle there can be anything."""
    half, gap = max(A.half(y), 24), A.gap(y)
    if y < 203:
        half = A.half(203)
    legs = between(y, 450, 540)
    first = half / 3 * (1 - legs) + max(gap, 1.5) * legs
    second = half * 2 / 3 * (1 - legs) + (half + gap) / 2 * legs
    row = [0, first, second, half] if reach > half else [0, *(reach * part / half for part in (first, second, half))]
    if reach > half + 1:
        row.append(reach)
        if reach > half + 70:
            row.insert(-1, (half + reach) / 2)
    else:
        row.append(reach + 0.01)
    return row


def torso_grid(box, reach=None):
    """Rows from the top of a box to its bottom. reach: half width that a drawing can have at a height."""
    left, top, right, bottom = box
    rows, wide = [], False
    wide = any((reach(y) if reach else right) > A.half(y) + 70 for y in steps(top, bottom, 24))
    for y in steps(top, bottom, 22, (188, 203, 245, 350, 482, 705, 925)):
        row = columns(y, min(reach(y), right) if reach else right)
        if wide and len(row) == 5:
            row.insert(-1, (row[-2] + row[-1]) / 2)
        rows.append([(-x, y) for x in row[:0:-1]] + [(x, y) for x in row])
    return rows


def arm_grid(box):
    left, top, right, bottom = box
    rows = []
    bend = [ELBOW + part * 4 for part in range(-5, 6)]  # A bent elbow is round.
    for y in steps(top, bottom, 26, (*bend, WRIST)):
        thick = min(A.thick(y), right - 1)
        rows.append([(x, y) for x in (left, -thick, 0, thick, right)])
    return rows
