"""Movement. Each emotion is a way to stand and a face; it starts from the neutral one, goes on in a loop and returns.

Beside these, people have gestures of their own (own) and ways to rest (MOODS): records/avatar-animations.json says who
plays which.

A pose is {bone: degrees}, {"bone.x": units}, {"bone.y": units} and {"bone.long": length}. Arms and shoulders count
outwards on both sides, everything else counter-clockwise.
"""
import math

from figure import A, between, lay


def reach(body, side, x, y, long=1.0):
    """Puts a wrist on a place of the body, with the elbow outwards."""
    tx, ty = lay(body, x, y)
    dx, dy = tx - body.shoulder[0], ty - body.shoulder[1]
    upper, lower = body.elbow() * long, (body.wrist() - body.elbow())
    far = min(max(math.hypot(dx, dy), abs(upper - lower) + 1), upper + lower - 0.5)
    way = math.atan2(dx, dy)
    arm = way + math.acos((upper ** 2 + far ** 2 - lower ** 2) / (2 * upper * far))
    bend = way - math.acos((lower ** 2 + far ** 2 - upper ** 2) / (2 * lower * far)) - arm
    pose = {f"arm-{side}": math.degrees(arm), f"forearm-{side}": math.degrees(bend)}
    if long < 0.9:
        pose[f"arm-{side}.long"] = long
    elif long < 1:  # The elbow takes so little, and patterns on the sleeve stay beside those on the chest.
        pose |= {f"{joint}-{side}.y": body.elbow() * (1 - long) for joint in ("elbow", "forearm")}
    return pose


def hang(body, side, out=8, bend=-8, hand=0):
    return {f"arm-{side}": out + body.aside, f"forearm-{side}": bend, f"hand-{side}": hand}


def akimbo(body, side):
    """A hand on the hip."""
    return {**reach(body, side, 80, 402), f"hand-{side}": 34, f"hand-{side}.long": 0.74}


def raised(side, out, bend, hand=0):
    """A hand beside the face, the elbow at the body."""
    return {f"arm-{side}": out, f"arm-{side}.long": 0.84, f"forearm-{side}": bend, f"hand-{side}": hand}


def stances(body):
    """The pose of each emotion, and what sways in its loop: seconds and {channel: how far}."""
    breath = {"chest.y": 2.2, "arm-l": 1.2, "arm-r": 1.4, "head-link": 0.8}
    return {
        "neutral": ({"hips.x": 9, "hips": 3.6, "waist": -4.4, "chest": -2.2, "neck": 1.4, "head-link": 2.4, "bend-r": 5,
                     "step-r": 12,
                     **hang(body, "l", 7, -12, 4), **hang(body, "r", 8, -8, 3)},
                    4.4, {**breath, "hips.x": -1.5, "waist": 0.6}),
        "happy": ({"bend-l": 5, "step-l": 8, "hips.x": -4, "hips": -2, "waist": 2, "chest": 2, "chest.y": 4,
                   "head-link": -5,
                   **hang(body, "l", 24, -34, 14), **reach(body, "r", 22, 262, 0.8), "hand-r": -14},
                  1.8, {"chest.y": 4, "hips.y": -2.5, "arm-l": 5, "forearm-l": -6, "arm-r": 2, "head-link": 4,
                        "hips.x": 3}),
        "sad": ({"bend-l": 2, "bend-r": 2, "step-r": 4, "hips.x": 2, "waist": -1.5, "chest": -2, "chest.y": -5,
                 "neck": -3, "head-link": -6, "head-link.y": -3,
                 **hang(body, "l", 4, -6), **reach(body, "r", -26, 330, 0.9), "hand-r": -6},
                5.2, {"chest.y": 2.4, "head-link": -1.6, "arm-l": 0.8, "arm-r": 1}),
        "angry": ({"step-l": 16, "step-r": 16, "hips.x": 0, "chest.y": 2, "neck": 1.5, "head-link": 2.5,
                   "head-link.y": -2,
                   **akimbo(body, "l"), **akimbo(body, "r")},
                  2.6, {"chest.y": 2.6, "arm-l": 1.6, "arm-r": 1.6, "head-link": -2, "waist": 0.8}),
        "surprised": ({"bend-l": 2, "bend-r": 2, "step-l": 8, "step-r": 8, "hips.x": -3, "waist": 2, "chest": 1.6,
                       "chest.y": 5, "head-link": 2, "head-link.y": 3,
                       **raised("l", 32, -204, 10), **raised("r", 28, -200, 8)},
                      2.4, {"chest.y": 2.5, "arm-l": 1.5, "arm-r": 1.5, "head-link": 1}),
        "flirty": ({"bend-r": 8, "step-r": 16, "hips.x": 12, "hips": 5, "waist": -6, "chest": -3.5, "neck": 2,
                    "head-link": 8,
                    **akimbo(body, "l"), **hang(body, "r", 14, -22, 10)},
                   4.0, {"hips.x": -4, "hips": -1.6, "waist": 2, "chest.y": 2.2, "head-link": -3, "arm-r": 3}),
        "embarrassed": ({"bend-l": 5, "step-l": 10, "hips.x": -3, "hips": -1.5, "waist": 2, "chest": 2, "chest.y": -1,
                         "neck": 2, "head-link": 7,
                         "head-link.y": -2, **hang(body, "l", 5, -10), "arm-r": 18, "arm-r.long": 0.82,
                         "forearm-r": -160, "hand-r": -6},
                        3.2, {"chest.y": 2, "head-link": -2.4, "arm-r": 1.4, "waist": -1}),
        "thinking": ({"bend-r": 4, "step-r": 8, "hips.x": 5, "hips": 2, "waist": -2, "chest": -1, "head-link": -6,
                      "head-link.x": -1,
                      "arm-l": 14, "arm-l.long": 0.86, "forearm-l": -167, "hand-l": 4,
                      **reach(body, "r", -42, 330, 0.92), "hand-r": -4},
                     4.6, {"chest.y": 2, "head-link": 2.4, "arm-l": 1, "hand-l": 5, "arm-r": 0.8}),
    }


def mirrored(pose):
    """The same with the other hand."""
    other = {"l": "r", "r": "l"}
    swapped = {}
    for channel, value in pose.items():
        bone, dot, axis = channel.partition(".")
        if bone[-2:] in ("-l", "-r"):
            swapped[bone[:-1] + other[bone[-1]] + dot + axis] = value
        else:
            swapped[channel] = value if axis in ("y", "long") else -value
    return swapped


def own(body):
    """Gestures that only some people have, each in place of one that all have."""
    all_ = stances(body)

    def like(name, **pose):
        stance, seconds, sway = all_[name]
        rest = {channel: value for channel, value in stance.items()
                if not channel.startswith(("arm", "forearm", "hand"))}
        return rest | pose, seconds, sway

    made = {f"left-{name}": (mirrored(all_[name][0]), all_[name][1], mirrored(all_[name][2]))
            for name in ("happy", "sad", "flirty", "embarrassed", "thinking")}
    made["cheer"] = like("happy", **raised("l", 46, -176, 12), **raised("r", 44, -170, 10))
    made["fist"] = like("happy", **hang(body, "l", 10, -16, 6), **raised("r", 24, -182, -8))
    made["proud"] = like("happy", **akimbo(body, "l"), **akimbo(body, "r"))
    made["easy"] = like("happy", **hang(body, "l", 9, -14, 4), **akimbo(body, "r"))
    made["folded"] = like("angry", **reach(body, "l", -30, 312, 0.9), **reach(body, "r", -30, 296, 0.9))
    stride = {"lift-l": 190, "bend-l": -14, "step-l": 4, "step-r": -10, "hips.x": -6, "hips.y": 6, "hips": -3, "waist": 4,
              "chest": 3, "head-link": -4, "arm-l": 24, "forearm-l": -168, "forearm-l.long": 0.45, "hand-l": 8,
              "arm-r": 40, "arm-r.long": 0.66, "forearm-r": -186, "forearm-r.long": 0.66, "hand-r": 6}
    other = mirrored(stride)
    made["running"] = stride, 0.6, {channel: value_of(other, channel) - value_of(stride, channel)
                                    for channel in {**stride, **other}}
    made["startled"] = like("surprised", **hang(body, "l", 16, -26, 8), **reach(body, "r", 10, 250, 0.8))
    return made


OVER_FACE = {"embarrassed": "r", "thinking": "l", "left-embarrassed": "l", "left-thinking": "r"}

# What the face does: lids and low lids in parts of the eye's opening (1 closes), the rest in units and degrees.
OPENING = 17.6
FACES = {
    "neutral": ("neutral", {}),
    "happy": ("laugh", {"lid": 0.14, "low": 0.4, "brow.y": 3, "brow": -4, "jaw.y": -2, "head.y": 1}),
    "sad": ("sad", {"lid": 0.24, "brow.y": 1.5, "brow": -11, "gaze.y": -1.8, "mouth.y": -0.5}),
    "angry": ("angry", {"lid": 0.2, "low": 0.14, "brow.y": -4.4, "brow": 12, "brow.in": 2}),
    "surprised": ("surprised", {"lid": -0.14, "low": -0.04, "brow.y": 6.5, "brow": -3, "jaw.y": -3.4, "mouth.y": -1}),
    "flirty": ("smirk", {"lid": 0.3, "low": 0.12, "brow.y": 1, "brow-l.y": 4, "brow-l": 4, "gaze.x": 1.6}),
    "embarrassed": ("bashful", {"lid": 0.12, "brow.y": 3, "brow": -8, "gaze.x": 3, "gaze.y": -1.4, "face.x": 1.5}),
    "thinking": ("thinking", {"lid": 0.06, "brow.y": 1, "brow-r.y": 4.5, "brow-r": 3, "brow-l.y": -2, "gaze.x": -2.6,
                              "gaze.y": 2.4, "face.x": -1.5}),
}
# How people look when nothing moves them, and how far they hold their head to the side.
MOODS = {
    "warm": ("smile", {"lid": 0.04, "low": 0.12, "brow.y": 1, "head": 3}),
    "bright": ("smile", {"lid": -0.04, "low": 0.1, "brow.y": 2.4, "head": -3.4}),
    "wry": ("smirk", {"lid": 0.16, "low": 0.04, "brow-l.y": 2.4, "brow-l": 2, "head": -2.6}),
    "mild": ("neutral", {"lid": 0.22, "low": 0.1, "brow.y": 0.6, "head": 4}),
    "keen": ("neutral", {"lid": -0.03, "brow.y": 1.4, "brow": -1.5, "head": -2}),
    "asleep": ("neutral", {"lid": 0.94, "low": 0.08, "brow.y": -0.6, "head": 6}),
}
# What the mouth does while somebody speaks, besides the face that they have.
SPEAKING = {"laugh": "smile", "surprised": "neutral", "angry": "sad"}
BLUSH = {"neutral": 0.0, "happy": 0.35, "flirty": 0.55, "embarrassed": 1.0, "surprised": 0.15}


def tilt(pose):
    """How far a pose leans the head."""
    return sum(pose.get(bone, 0) for bone in ("hips", "waist", "chest", "neck", "head-link"))


def body_channels(body, pose):
    """A pose as {bone: {"rotate" | "translate" | "scale": value}}, with the feet left on the floor."""
    bones = {}

    def put(bone, kind, value):
        bones.setdefault(bone, {})[kind] = value

    moves = {}
    for channel, value in pose.items():
        bone, _, axis = channel.partition(".")
        out = -1 if bone.endswith("-r") else 1
        if axis == "long":
            put(bone, "scale", (1, value))
        elif axis:
            moves.setdefault(bone, [0, 0])["xy".index(axis)] = value
        else:
            put(bone, "rotate", value * out)
            if bone.startswith("forearm"):
                elbow = bone.replace("forearm", "elbow")
                put(elbow, "rotate", value * out / 2)
                put(elbow, "scale", (1 - 0.5 * between(abs(value), 80, 200), 1))  # A sharp bend stays round.
    for bone, (x, y) in moves.items():
        put(bone, "translate", (x, y))

    for channel in ("bend-l", "bend-r", "step-l", "step-r", "lift-l", "lift-r", "hair"):
        bones.pop(channel, None)
    for bone, share in (("hair-1", 0.5), ("hair-2", 0.35)):  # Long hair hangs down when the head is tilted.
        put(bone, "rotate", pose.get("hair", 0) - tilt(pose) * share)
    turn = math.radians(pose.get("hips", 0))
    hx, hy = lay(body, 0, 450)
    for side, sign in (("l", 1), ("r", -1)):
        (lx, ly), (ax, ay) = lay(body, 38 * sign, 478), lay(body, 29 * sign, 925)
        foot_x = ax + pose.get(f"step-{side}", 0) * sign  # How far the foot stands outside its place, and above it.
        foot_y = -ay + pose.get(f"lift-{side}", 0)
        ox, oy = lx - hx, -(ly - hy)
        px = hx + pose.get("hips.x", 0) + ox * math.cos(turn) - oy * math.sin(turn)
        py = -hy + pose.get("hips.y", 0) + ox * math.sin(turn) + oy * math.cos(turn)
        before = math.atan2(-(ay - ly), ax - lx)
        after = math.atan2(foot_y - py, foot_x - px)
        lean = math.degrees(after - before)
        bend = pose.get(f"bend-{side}", 0)  # Degrees by which the knee gives way inwards.
        put(f"leg-{side}", "rotate", lean - pose.get("hips", 0) - bend * sign)
        stretch = math.hypot(foot_y - py, foot_x - px) / math.hypot(ay - ly, ax - lx) / math.cos(math.radians(bend))
        put(f"leg-{side}", "scale", (1, stretch))
        put(f"knee-{side}", "rotate", bend * sign)
        put(f"shin-{side}", "rotate", 2 * bend * sign)
        put(f"foot-{side}", "rotate", -lean - bend * sign)
    return bones


def face_channels(pose):
    bones = {}

    def value(name, side=""):
        return pose.get(name, 0) + (pose.get(name.replace("brow", f"brow-{side}", 1),
                                             0) if side and "brow" in name else 0)

    for side, sign in (("l", 1), ("r", -1)):
        bones[f"lid-{side}"] = {"translate": (0, -OPENING * value("lid"))}
        bones[f"low-lid-{side}"] = {"translate": (0, OPENING * value("low"))}
        bones[f"gaze-{side}"] = {"translate": (value("gaze.x"), value("gaze.y"))}
        bones[f"brow-{side}"] = {"translate": (-sign * value("brow.in"), value("brow.y", side)),
                                 "rotate": sign * value("brow", side)}
        bones[f"ear-{side}"] = {"rotate": value("swing") - value("tilt") * 0.85}
        bones[f"lock-{side}"] = {"rotate": value("swing") * 0.3 - value("tilt") * 0.4}
    for bone in ("jaw", "mouth", "face", "head", "nose"):
        bones[bone] = {"translate": (value(f"{bone}.x"), value(f"{bone}.y"))}
    bones["head"]["rotate"] = value("head")
    return bones


# Keys

REST = {"rotate": 0, "translate": (0, 0), "scale": (1, 1)}


def rounded(value):
    value = round(value, 3)
    return int(value) if value == int(value) else value


def keys(kind, stops):
    """stops: (time, value). Between two stops the movement begins and ends softly."""
    members = ("value",) if kind == "rotate" else ("x", "y")
    usual = 1 if kind == "scale" else 0
    out = []
    for i, (time, value) in enumerate(stops):
        values = value if isinstance(value, tuple) else (value,)
        key = {"time": rounded(time)} if time else {}
        key |= {m: rounded(v) for m, v in zip(members, values) if rounded(v) != usual}
        if i + 1 < len(stops):
            end, next_ = stops[i + 1]
            ends = next_ if isinstance(next_, tuple) else (next_,)
            if any(rounded(a) != rounded(b) for a, b in zip(values, ends)):
                soft = (end - time) * 0.3642
                key["curve"] = [rounded(n) for a, b in zip(values, ends) for n in (time + soft, a, end - soft, b)]
        out.append(key)
    return out


def timeline(frames):
    """frames: (time, {bone: {kind: value}}). Makes the "bones" of an animation."""
    made = {}
    channels = sorted({(bone, kind) for _, bones in frames for bone, kinds in bones.items() for kind in kinds})
    for bone, kind in channels:
        stops = [(time, bones.get(bone, {}).get(kind, REST[kind])) for time, bones in frames]
        if len({value for _, value in stops}) == 1:
            stops = stops[:1]
        if stops != [(0, REST[kind])]:
            made.setdefault(bone, {})[kind] = keys(kind, stops)
    return made


def value_of(pose, channel):
    return pose.get(channel, 1 if channel.endswith(".long") else 0)


def blended(a, b, part):
    return {channel: value_of(a, channel) * (1 - part) + value_of(b, channel) * part for channel in {**a, **b}}


def swayed(pose, sway, part=1.0):
    return {channel: value_of(pose, channel) + sway.get(channel, 0) * part for channel in {**pose, **sway}}


def arm_order(slots, side):
    """Draws one arm after the head."""
    names = [slot["name"] for slot in slots]
    split, moved_ = names.index("face-split"), [n for n in names if n in {f"{p}-{side}" for p in ("arm", "tattoo",
                                                                                                  "sleeve",
                                                                                                  "dress-sleeve",
                                                                                                  "outer-sleeve")}]
    first = names.index(moved_[0])
    # The slots keep their order behind the split, which itself moves up.
    order = [n for n in names if n not in moved_]
    at = order.index("face-split") + 1
    order[at:at] = moved_
    return [{"slot": n, "offset": order.index(n) - names.index(n)} for n in names if n in moved_ or n == "face-split"]


def body_animations(body, slots):
    made = {}
    all_ = stances(body)
    rest = all_["neutral"][0]

    def bones(pose):
        return body_channels(body, pose)

    all_ |= own(body)
    for name, (pose, seconds, sway) in all_.items():
        if name == "neutral":
            start = [(0, bones(rest)), (0.2, bones(rest))]
            end = start
        else:
            over = blended(rest, pose, 1.12)
            start = [(0, bones(rest)), (0.32, bones(over)), (0.5, bones(pose))]
            end = [(0, bones(pose)), (0.35, bones(rest))]
        still = bones(blended(rest, pose, 1))
        loop = [(0, still), (seconds * 0.45, bones(swayed(pose, {"hair": 1.4, **sway}))), (seconds, still)]
        for phase, frames in (("start", start), ("loop", loop), ("end", end)):
            animation = {"bones": timeline(frames)}
            if name in OVER_FACE:
                order = arm_order(slots, OVER_FACE[name])
                animation["drawOrder"] = {"start": [{}, {"time": 0.2, "offsets": order}], "loop": [{"offsets": order}],
                                          "end": [{"offsets": order}, {"time": 0.15}]}[phase]
            made[f"body-{name}-{phase}"] = animation
    return made


def head_animations():
    made = {}
    leans = {name: tilt(stance[0]) for name, stance in stances(A).items()}
    rest = face_channels({"tilt": leans["neutral"]})

    def slots(mouths, *blushes):
        return {"mouth": {"attachment": [{**({"time": t} if t else {}), "name": mouth} for t, mouth in mouths]},
                "blush": {"alpha": [{**({"time": t} if t else {}), "value": rounded(v)} for t, v in blushes]}}

    for name, (mouth, look) in {**FACES, **MOODS}.items():
        look = {**look, "tilt": leans.get(name, leans["neutral"]) + look.get("head", 0)}
        face, red = face_channels(look), BLUSH.get(name, 0)
        shut = {**look, "lid": 1.02 - look.get("low", 0), "brow.y": look.get("brow.y", 0) - 0.8}

        seconds = {"happy": 3.6, "surprised": 2.8}.get(name, 4.8)
        swings = [(0, 0), (seconds * 0.3, 5), (seconds * 0.7, -4), (seconds, 0)]
        frames = [(0, face)]
        for at in {"happy": (1.4,), "surprised": (2.0,), "embarrassed": (0.9, 1.25, 3.6)}.get(name, (1.7, 3.9)):
            closed = face_channels(shut)
            frames += [(at, face), (at + 0.07, closed), (at + 0.12, closed), (at + 0.22, face)]
        bones = timeline([*frames, (seconds, face)])
        bones |= timeline([(time, {bone: kinds for bone, kinds in face_channels({**look, "swing": swing}).items()
                                   if bone.startswith(("ear", "lock"))}) for time, swing in swings])
        made[f"head-{name}-loop"] = {"slots": slots([(0, mouth)], (0, red)), "bones": bones}

        if name == "neutral":
            begin = end = timeline([(0, rest)])
        else:
            begin = timeline([(0, rest), (0.09, face_channels({**look, "lid": 0.75})), (0.34, face)])
            end = timeline([(0, face), (0.34, rest)])
        made[f"head-{name}-start"] = {"bones": begin,
                                      "slots": slots([(0, "neutral"), (0.08, mouth)], (0, 0), (0.34, red))}
        other = SPEAKING.get(mouth, "surprised")
        words = [(0, other), (0.09, mouth), (0.2, other), (0.33, mouth), (0.4, other), (0.52, mouth), (0.7, other),
                 (0.8, mouth), (0.95, mouth)]
        made[f"head-{name}-talk"] = {"slots": {"mouth": slots(words)["mouth"]}}
        made[f"head-{name}-end"] = {"bones": end, "slots": slots([(0, mouth), (0.14, "neutral")], (0, red), (0.34, 0))}
    return made
