"""The letters of the game's logo: single lines with round ends, like neon tubes."""
from drawing import *

# Width, and strokes in a box 100 high.
LETTERS = {
    "A": (78, "M6 100L39 2L72 100M19 66H59"),
    "B": (66, "M8 0V100M8 0H36A23 23 0 0 1 36 46H8M36 46A27 27 0 0 1 36 100H8"),
    "C": (78, "M72 20A40 50 0 1 0 72 80"),
    "D": (76, "M8 0V100H28A42 50 0 0 0 28 0H8"),
    "E": (60, "M54 0H8V100H54M8 48H46"),
    "H": (74, "M8 0V100M66 0V100M8 50H66"),
    "I": (16, "M8 0V100"),
    "N": (76, "M8 100V2L68 98V0"),
    "O": (92, "M46 0A38 50 0 0 1 46 100A38 50 0 0 1 46 0"),
    "S": (68, "M60 14C48 -6 10 -4 10 24C10 54 60 44 60 74C60 106 16 106 6 84"),
    "T": (68, "M2 0H66M34 0V100"),
    "W": (108, "M4 0L30 98L54 20L78 98L104 0"),
    "Z": (70, "M8 0H62L8 100H64"),
    " ": (34, ""),
    "駅": (100, "M12 6V58M12 6H46M12 23H43M12 40H43M28 6V58M12 58H48C49 76 46 88 38 94"
          "M6 72L4 86M17 72L19 84M28 70L31 82"
               "M59 10H90V44H59M59 10V48C59 68 55 82 48 94M74 44C78 66 86 84 97 94"),
    "と": (88, "M28 10L37 42M80 28C50 40 24 54 25 72C26 92 60 90 82 86"),
    "の": (96, "M51 20C50 50 42 74 30 80C12 84 8 50 32 30C56 12 90 26 89 54C88 76 72 88 56 90"),
    "あ": (94, "M20 26H78M44 8C40 40 42 68 50 90"
          "M68 38C62 66 42 88 26 86C8 82 18 52 46 47C76 42 92 56 88 70C85 84 70 92 56 94"),
    "い": (96, "M18 24C14 54 20 78 33 86C42 87 46 74 48 66M72 28C84 42 88 56 88 70"),
    "だ": (98, "M10 30H56M34 8C30 40 20 70 8 92M50 52C60 47 72 47 84 49"
          "M47 72C48 88 64 92 86 87M72 8L79 22M87 4L94 18"),
}


def row(text, gap):
    """Where each letter of a line begins, and the line's width."""
    starts, x = [], 0
    for letter in text:
        starts.append(x)
        x += LETTERS[letter][0] + gap
    return starts, x - gap


def write(d, text, middle, top, height, width, colour, gap=20, **attributes):
    size = height / 100
    starts, total = row(text, gap)
    with d.group(fill="none", stroke=colour, stroke_width=number(width / size), stroke_linecap="round",
                 stroke_linejoin="round", **attributes):
        for letter, start in zip(text, starts):
            if LETTERS[letter][1]:
                d.add(f'<path transform="translate({number(middle + (start - total / 2) * size)} {number(top)}) '
                      f'scale({size:.3f})" d="{LETTERS[letter][1]}"/>')


def logo(lines, line_gap=64):
    """Lines of (text, height, stroke), and a railway line from one station to the next, with a heart on its way."""
    d = Drawing(1024, 512)
    total = sum(height for _, height, _ in lines) + line_gap * (len(lines) - 1) + 84
    top = (512 - total) / 2
    places = []
    for text, height, stroke in lines:
        places.append((text, top, height, stroke))
        top += height + line_gap
    track = top - line_gap + 62
    for grow, colour, shift, blur in ((46, ROSE, 0, 16), (30, "#2A1440", 6, 0), (30, "#2A1440", 0, 0),
                                      (2, "#C93A63", 7, 0)):
        style = {"filter": d.blur(blur), "opacity": 0.55} if blur else {}
        for text, y, height, stroke in places:
            write(d, text, 512, y + shift, height, stroke + grow, colour, **style)
        if grow > 2:
            d.line([(212, track + shift), (812, track + shift)], colour, 10 + grow, **style)
    for text, y, height, stroke in places:
        shine = d.define('<linearGradient id="%s" gradientUnits="userSpaceOnUse" x1="0" y1="0" x2="0" y2="100">'
                         '<stop offset="0" stop-color="#FFF8EC"/><stop offset=".5" stop-color="#FFE9C2"/>'
                         '<stop offset="1" stop-color="#FFB65C"/></linearGradient>')
        write(d, text, 512, y, height, stroke, shine)
    d.line([(212, track), (812, track)], LAMP, 9)
    for x in (212, 812):
        d.ellipse(x, track, 19, 19, "#2A1440")
        d.ellipse(x, track, 15, 15, CREAM)
        d.ellipse(x, track, 7, 7, ROSE)
    d.heart(512, track + 2, 36, "#2A1440")
    d.heart(512, track + 2, 27, ROSE)
    return d
