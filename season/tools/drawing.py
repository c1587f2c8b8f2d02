"""For drawings that are easier to compute than to draw: a program X.svg.py prints the drawing X.svg."""
import base64
import math
import subprocess

NIGHT, PLUM, VIOLET, LAMP = "#1B1433", "#3A2558", "#6B4A9E", "#FFB65C"
ROSE, MINT, CREAM, INK = "#FF5C7A", "#4CC9B0", "#FFF4E3", "#2A1B3D"


def mix(a, b, part):
    """The colour between a (part 0) and b (part 1)."""
    part = min(max(part, 0), 1)
    pairs = [(int(a[i:i + 2], 16), int(b[i:i + 2], 16)) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(x + (y - x) * part):02X}" for x, y in pairs)


def number(value):
    return f"{value:.1f}".removesuffix(".0")


def points(list_of_points):
    return " ".join(f"{number(x)},{number(y)}" for x, y in list_of_points)


class Drawing:
    """Collects shapes from back to front. Attributes are written with "_" for "-": stroke_width=3."""

    def __init__(self, width, height):
        self.width, self.height = width, height
        self.shapes, self.definitions, self.names = [], [], {}

    def add(self, text):
        self.shapes.append(text)

    def shape(self, kind, **attributes):
        written = "".join(f' {name.rstrip("_").replace("_", "-")}="{number(v) if isinstance(v, float) else v}"'
                          for name, v in attributes.items() if v is not None)
        self.add(f"<{kind}{written}/>")

    def path(self, d, fill="none", **attributes):
        self.shape("path", d=d, fill=fill, **attributes)

    def polygon(self, corners, fill, **attributes):
        self.shape("polygon", points=points(corners), fill=fill, **attributes)

    def line(self, corners, stroke, width, **attributes):
        self.shape("polyline", points=points(corners), fill="none", stroke=stroke, stroke_width=float(width),
                   stroke_linecap="round", stroke_linejoin="round", **attributes)

    def rect(self, x, y, width, height, fill, **attributes):
        self.shape("rect", x=float(x), y=float(y), width=float(width), height=float(height), fill=fill, **attributes)

    def ellipse(self, x, y, rx, ry, fill, **attributes):
        self.shape("ellipse", cx=float(x), cy=float(y), rx=float(rx), ry=float(ry), fill=fill, **attributes)

    def heart(self, x, y, size, fill):
        """A heart that is a little more than twice as wide as `size`."""
        self.add(f'<path transform="translate({number(x)} {number(y)}) scale({size})" fill="{fill}" '
                 'd="M0 1C-.8.45-1.05 0-1.05-.35A.54.54 0 0 1 0-.55.54.54 0 0 1 1.05-.35C1.05 0 .8.45 0 1z"/>')

    def group(self, **attributes):
        return Group(self, attributes)

    def define(self, text):
        """A definition with %s for its name; the same text twice is one definition."""
        if text not in self.names:
            self.names[text] = f"d{len(self.names)}"
            self.definitions.append(text % self.names[text])
        return f"url(#{self.names[text]})"

    def gradient(self, *stops, x1=0, y1=0, x2=0, y2=1):
        """Colours along a line through the shape, downwards by default: (offset, colour) or (offset, colour, alpha)."""
        return self.define(f'<linearGradient id="%s" x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}">{self._stops(stops)}'
                           "</linearGradient>")

    def radial(self, *stops, cx=0.5, cy=0.5, r=0.5):
        return self.define(f'<radialGradient id="%s" cx="{cx}" cy="{cy}" r="{r}">{self._stops(stops)}</radialGradient>')

    @staticmethod
    def _stops(stops):
        return "".join(f'<stop offset="{offset}" stop-color="{colour}"' +
                       (f' stop-opacity="{alpha[0]}"/>' if alpha else "/>") for offset, colour, *alpha in stops)

    def blur(self, size):
        return self.define(f'<filter id="%s" x="-50%%" y="-50%%" width="200%%" height="200%%">'
                           f'<feGaussianBlur stdDeviation="{size}"/></filter>')

    def glow(self, x, y, radius, colour=LAMP, strength=0.6, flat=1.0):
        """Light around a lamp."""
        light = self.radial((0, colour, strength), (0.35, colour, round(strength * 0.42, 3)),
                            (0.7, colour, round(strength * 0.1, 3)), (1, colour, 0))
        self.ellipse(x, y, radius, radius * flat, light, style="mix-blend-mode:screen")

    def picture(self, scale):
        """Its pixels, for showing it many times in another drawing: an address for <image>."""
        done = subprocess.run(["rsvg-convert", "--unlimited", "--zoom", str(scale)], input=str(self).encode(),
                              capture_output=True, check=True)
        return "data:image/png;base64," + base64.b64encode(done.stdout).decode()

    def __str__(self):
        head = f'<svg xmlns="http://www.w3.org/2000/svg" width="{self.width}" height="{self.height}" ' \
               f'viewBox="0 0 {self.width} {self.height}">'
        return "\n".join([head, "<defs>", *self.definitions, "</defs>", *self.shapes, "</svg>"])


class Group:
    def __init__(self, drawing, attributes):
        self.drawing, self.attributes = drawing, attributes

    def __enter__(self):
        written = "".join(f' {name.replace("_", "-")}="{value}"' for name, value in self.attributes.items())
        self.drawing.add(f"<g{written}>")

    def __exit__(self, *error):
        self.drawing.add("</g>")


class Room:
    """A view along a room. x goes right, y up, z away from the viewer, in metres."""

    def __init__(self, centre, horizon, zoom, eye=1.45):
        self.centre, self.horizon, self.zoom, self.eye = centre, horizon, zoom, eye

    def scale(self, z):
        return self.zoom / z

    def at(self, x, y, z):
        return self.centre + x * self.scale(z), self.horizon - (y - self.eye) * self.scale(z)

    def all(self, *places):
        return [self.at(*place) for place in places]


def arc(centre_x, centre_y, rx, ry, start, end, steps=16):
    """Points on an ellipse, angles in degrees, counter-clockwise from the right, y up."""
    turns = [math.radians(start + (end - start) * i / steps) for i in range(steps + 1)]
    return [(centre_x + rx * math.cos(turn), centre_y + ry * math.sin(turn)) for turn in turns]
