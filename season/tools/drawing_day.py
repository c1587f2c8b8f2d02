"""What cars look like by day: the land outside, and light that comes from there."""
from drawing import *

SKY, SUN = ((0, "#84BFE6"), (0.6, "#BFE0EE"), (1, "#FFEFD2")), "#FFEFC4"
FALL, TURN = 0.66, 0.16  # How far sunlight comes down, and towards us, for each metre to the right.


def by_day(colour, z):
    """Near things stand in the shade, far ones in the haze."""
    return mix(mix(colour, "#5B3A66", 0.34 - z * 0.055), "#FFE6C4", max(z - 1.5, 0) * 0.045)


def land(d, room, wall, opening, low, high):
    """Mountains, hills and a lake behind the window `opening`, a list of (z, height) on the wall at x = `wall`."""
    start, end = min(z for z, _ in opening), max(z for z, _ in opening)
    frame = points(room.at(wall, y, z) for z, y in opening)
    inside = d.define(f'<clipPath id="%s"><polygon points="{frame}"/></clipPath>')

    def band(height, colour, until=None, **attributes):
        line = [start + (end - start) * i / 24 for i in range(25)]
        foot = [(z, until(z) if until else low) for z in reversed(line)]
        d.polygon([room.at(wall, y, z) for z, y in [(z, height(z)) for z in line] + foot], colour, **attributes)

    def peaks(z, base, tall, wide, shift):
        part = (z / wide + shift) % 1
        return base + tall * (1 - abs(part * 2 - 1)) * (0.72 + 0.28 * math.sin(z * 2.3 + shift * 9))

    tall = high - low
    with d.group(clip_path=inside):
        d.polygon([room.at(wall, y, z) for z, y in ((start, low), (start, high), (end, high), (end, low))],
                  d.gradient(*SKY))
        middle = (start + end) / 2
        x, y = room.at(wall, low + tall * 0.8, middle + 0.1)
        size = room.scale(middle)
        for dx, dy, wide in ((-0.03, 0, 0.05), (0.015, -0.012, 0.045), (0.045, 0.004, 0.035)):
            d.ellipse(x + dx * size, y + dy * size, wide * size, wide * size * 0.55, "#FFFFFF", opacity=0.9)
        far = lambda z: peaks(z, low + tall * 0.36, tall * 0.3, 0.62, 0.2)
        band(far, "#A7B4DC")
        band(far, "#F4F4FF", lambda z: min(far(z), low + tall * (0.555 + 0.02 * math.sin(z * 31))))
        band(lambda z: peaks(z, low + tall * 0.3, tall * 0.2, 0.41, 0.6), "#8FA0CC")
        band(lambda z: low + tall * (0.33 + 0.05 * math.sin(z * 3.1)), "#9CC7B4")
        band(lambda z: low + tall * (0.2 + 0.05 * math.sin(z * 2.2 + 2)), "#7DB58C")
        band(lambda z: low + tall * 0.15, "#9FD3E6", lambda z: low + tall * (0.11 + 0.04 * math.sin(z * 2.7)))
        band(lambda z: low + tall * (0.1 + 0.05 * math.sin(z * 3.7 + 1)), "#5E9E78")


def sunshine(d, room, left, right, opening, strength=0.6):
    """The window lies once more on the floor, and climbs the wall where it meets one."""
    def lands(z, height):
        across = height / FALL
        if left + across > right:
            across = right - left
            return right, height - across * FALL, z - TURN * across
        return left + across, 0, z - TURN * across

    start, end = min(z for z, _ in opening), max(z for z, _ in opening)
    low, high = min(y for _, y in opening), max(y for _, y in opening)
    steps = [low + (high - low) * i / 12 for i in range(13)]
    bend = (right - left) * FALL
    if low < bend < high:
        steps = sorted([*steps, bend])
    edge = [lands(start, y) for y in steps] + [lands(end, y) for y in reversed(steps)]
    d.polygon(room.all(*((x, y, max(z, 0.55)) for x, y, z in edge)), SUN, opacity=strength,
              style="mix-blend-mode:soft-light")
    d.polygon(room.all(*((x, y, max(z, 0.55)) for x, y, z in edge)), SUN, opacity=strength * 0.42)
