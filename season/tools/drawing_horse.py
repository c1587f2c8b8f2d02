"""The carousel's horses, on a canvas of 1000 x 1200, running to the right. Gerald is the one who does not smile."""
from drawing import *

LIGHT, DEEP = "#FFC983", "#3A1C54"


class Look:
    """One horse's colours. `chipped`: old red paint shows, and it has seen enough."""

    def __init__(self, coat, shade, mane, saddle, cloth, bridle="#6A479E", chipped=False):
        self.coat, self.shade, self.mane, self.saddle, self.cloth = coat, shade, mane, saddle, cloth
        self.bridle, self.chipped = bridle, chipped


GERALD = Look("#FFF3E0", "#C99FA6", "#E9476A", "#3FB8A2", "#5A3F9A", chipped=True)


def curve(places, closed=True):
    """A soft line through places (x, y); at (x, y, 1) it has a corner."""
    count = len(places)
    text = f"M{number(places[0][0])} {number(places[0][1])}"

    def pull(i, sign):
        """Where the line that leaves place i is drawn to."""
        at = places[i % count]
        if len(at) > 2 or (not closed and i % count in (0, count - 1)):
            return at[:2]
        before, after = places[(i - 1) % count], places[(i + 1) % count]
        other = after if sign > 0 else before
        reach = math.dist(at[:2], other[:2]) / max(math.dist(before[:2], after[:2]), 1) * 0.36 * sign
        return at[0] + (after[0] - before[0]) * reach, at[1] + (after[1] - before[1]) * reach

    for i in range(count if closed else count - 1):
        (ax, ay), (bx, by), end = pull(i, 1), pull(i + 1, -1), places[(i + 1) % count]
        text += "C" + " ".join(number(v) for v in (ax, ay, bx, by, *end[:2]))
    return text + ("z" if closed else "")


def carved(d, places, fill, shade=DEEP, deep=26, edge=7, strength=0.5, light=LIGHT):
    """A solid piece of wood: lit from the upper left, dark to the lower right."""
    line = curve(places)
    left, top = (min(p[i] for p in places) - 90 for i in (0, 1))
    right, low = (max(p[i] for p in places) + 90 for i in (0, 1))
    around = f"M{number(left)} {number(top)}H{number(right)}V{number(low)}H{number(left)}z" + line
    inside = d.define(f'<clipPath id="%s"><path d="{line}"/></clipPath>')
    d.path(line, fill)
    with d.group(clip_path=inside):
        if deep:
            d.path(around, shade, fill_rule="evenodd", opacity=strength, filter=d.blur(round(deep * 0.45)),
                   transform=f"translate({-deep} {-deep})")
        if edge:
            d.path(around, light, fill_rule="evenodd", filter=d.blur(1.2), transform=f"translate({edge} {edge})")
    return inside


BODY = [(205, 600), (222, 552), (262, 524), (320, 519), (385, 536), (460, 560), (545, 540), (605, 480), (640, 400),
        (690, 320), (728, 280), (782, 266), (826, 296), (846, 332), (868, 370), (892, 405), (917, 441), (937, 474),
        (941, 497), (930, 515), (902, 525), (888, 541), (868, 548), (847, 546), (831, 530), (812, 506), (791, 492),
        (771, 496), (758, 522), (751, 565), (757, 610), (757, 650), (746, 700), (763, 745), (785, 790), (798, 833),
        (797, 862), (778, 887), (740, 915), (704, 944), (675, 966, 1), (658, 934, 1), (700, 896), (732, 868),
        (741, 851), (716, 818), (686, 790), (652, 774), (610, 788), (562, 794), (512, 789), (462, 776), (415, 770),
        (366, 772), (325, 771), (298, 802), (262, 836), (233, 868), (204, 922), (165, 987, 1), (128, 960, 1),
        (154, 905), (178, 850), (187, 808), (202, 760), (208, 715), (198, 668), (197, 630)]
FAR_HIND = [(320, 740), (430, 735), (425, 790), (398, 830), (366, 866), (360, 890), (382, 930), (410, 972, 1),
            (372, 998, 1), (336, 948), (306, 900), (303, 868), (324, 828), (330, 790)]
FAR_FORE = [(700, 690), (752, 682), (812, 712), (860, 738), (884, 775), (897, 830), (914, 888, 1), (868, 902, 1),
            (856, 850), (842, 806), (818, 790), (760, 792), (715, 770)]
TAIL = [(240, 552), (196, 531), (152, 527), (108, 547), (74, 588), (56, 645), (52, 710), (58, 780), (71, 852, 1),
        (98, 826), (124, 800, 1), (128, 842), (134, 885, 1), (163, 838), (183, 780), (194, 710), (198, 650),
        (210, 590)]
HOOVES = (((116, 973), (154, 996), (130, 1049), (73, 1015)), ((594, 934), (650, 927), (667, 968), (616, 997)))
FAR_HOOVES = (((371, 1001), (411, 975), (446, 1021), (395, 1052)), ((872, 906), (914, 897), (933, 946), (876, 961)))


def hooves(d, corners, colour, gold):
    for a, b, c, e in corners:
        carved(d, [(*p, 1) for p in (a, b, c, e)], colour, deep=12, edge=4, light="#C98A5A")
    bands = (((113, 965), (158, 991)), ((652, 922), (669, 968))) if corners is HOOVES else \
        (((367, 997), (409, 971)), ((867, 901), (917, 889)))
    for line in bands:
        d.line(line, mix(gold, DEEP, 0.35), 18)
        d.line([(x - 1, y - 2) for x, y in line], gold, 13)
        d.line([(x - 2, y - 5) for x, y in line], "#FFE3A8", 3, opacity=0.8)


def mane(d, colour):
    """Seven locks, each over the one below, fall back from the parting; a last one falls in front of the neck."""
    dark, bright = mix(colour, "#7A1850", 0.42), mix(colour, "#FFB7B0", 0.42)
    tone = d.gradient((0, mix(colour, "#FF9CA0", 0.25)), (0.55, colour), (1, dark), x1=1, y1=0, x2=0, y2=1)
    for i in reversed(range(7)):
        part = i / 6
        x, y = 716 - 92 * part ** 1.15, 262 + 268 * part
        reach, tall = 150 + 26 * math.sin(part * 3.1) - 44 * part, 62
        lift = 44 - 26 * part
        tip = (x - reach - 10, y + 92 - 8 * part, 1)
        lock = [(x + 34, y - 20), (x - reach * 0.35, y - lift), (x - reach * 0.8, y - lift * 0.3),
                (x - reach - 18, y + 40), tip, (x - reach * 0.72, y + 66), (x - reach * 0.3, y + tall * 0.78),
                (x + 30, y + tall)]
        carved(d, lock, tone, shade=dark, deep=18, edge=6, strength=0.55)
        for step, strand in ((0.3, dark), (0.55, bright), (0.8, dark)):
            d.path(curve([(x + 12, y - 12 + tall * step), (x - reach * 0.36, y - lift + 12 + tall * step * 0.95),
                          (x - reach * 0.78, y - lift * 0.3 + 10 + 48 * step), (x - reach - 6, y + 52 + 22 * step)],
                         closed=False), stroke=strand, stroke_width=5, stroke_linecap="round",
                   opacity=0.75 if strand == dark else 0.6)
    fall = [(728, 272), (694, 296), (668, 352), (652, 420), (622, 492), (592, 548), (586, 586, 1), (622, 590),
            (652, 570), (656, 584), (669, 604, 1), (682, 566), (692, 528), (708, 536, 1), (716, 486), (726, 448),
            (714, 404), (711, 356), (724, 316)]
    carved(d, fall, tone, shade=dark, deep=16, edge=6, strength=0.6)
    for shift, strand in ((0, bright), (20, dark), (34, bright)):
        d.path(curve([(712 + shift * 0.2, 300), (684 + shift * 0.5, 356), (668 + shift, 424), (640 + shift, 494),
                      (616 + shift * 1.2, 552 - shift * 0.4)], closed=False), stroke=strand, stroke_width=5,
               stroke_linecap="round", opacity=0.75)


def forelock(d, colour):
    dark = mix(colour, "#7A1850", 0.42)
    carved(d, [(716, 304), (727, 280), (750, 262), (778, 255), (812, 262), (828, 281), (838, 310), (840, 338, 1),
               (810, 316), (782, 301), (754, 303), (730, 318, 1)], colour, shade=dark, deep=12, edge=5, strength=0.6)
    d.path("M744 290C768 274 798 276 822 306", stroke=dark, stroke_width=5, stroke_linecap="round", opacity=0.7)


def ear(d, x, y, tall, lean, colour):
    carved(d, [(x - 21, y), (x - 18, y - tall * 0.45), (x + lean, y - tall, 1), (x + 26, y - tall * 0.42), (x + 24, y)],
           colour, deep=9, edge=4)
    if lean < 5:
        d.path(f"M{x - 8} {y}q0-{tall * 0.34:.0f} {lean + 9}-{tall * 0.66:.0f}q16 {tall * 0.3:.0f} 10 "
               f"{tall * 0.66:.0f}z", "#B8742E")


def face(d, look):
    line, red = "#8E4A5C", mix(look.mane, "#7A1850", 0.4)
    d.path("M724 330C716 390 730 440 770 450C792 455 806 448 822 434", stroke=look.shade, stroke_width=6,
           stroke_linecap="round", opacity=0.55)
    if look.chipped:  # A heavy lid, a flat brow, and the mouth down by a hair.
        d.ellipse(809, 378, 30, 21, look.shade, opacity=0.6)
        d.path("M774 391Q809 374 838 386Q834 410 810 411Q784 411 774 391z", "#FFFFFF")
        d.path("M795 383Q811 378 829 384Q830 406 812 407Q796 406 795 383z", "#6E3B2B")
        d.path("M802 382Q812 378 822 382Q823 397 812 397Q802 397 802 382z", "#2A1740")
        d.path("M768 391Q808 369 846 385", stroke="#2A1740", stroke_width=8, stroke_linecap="round")
        d.path("M786 408Q812 420 834 402", stroke=look.shade, stroke_width=4, stroke_linecap="round")
        d.path("M765 361Q806 343 846 352", stroke=red, stroke_width=11, stroke_linecap="round")
        d.path("M862 509Q878 498 898 505T936 506", stroke=line, stroke_width=6, stroke_linecap="round")
    else:
        d.ellipse(810, 388, 31, 33, "#FFFFFF")
        d.ellipse(815, 391, 22, 25, "#5A3A86")
        d.ellipse(816, 392, 13, 16, "#22143C")
        d.ellipse(809, 382, 7, 8, "#FFFFFF")
        d.path("M776 384Q790 350 826 356Q842 362 846 378M780 372L766 362M790 360L780 346", stroke="#22143C",
               stroke_width=7, stroke_linecap="round")
        d.path("M778 334Q806 316 836 332", stroke=red, stroke_width=9, stroke_linecap="round")
        d.ellipse(836, 440, 22, 15, ROSE, opacity=0.35)
        d.path("M856 494Q880 522 932 504", stroke=line, stroke_width=6, stroke_linecap="round")
    d.ellipse(914, 470, 7, 10, line, transform="rotate(-18 914 470)")


def straps(d, colour, gold):
    for line, width in (("M742 312C736 352 736 382 750 410C768 446 808 462 850 477", 14),
                        ("M881 404C874 440 864 460 850 478C844 496 840 514 836 530", 13),
                        ("M590 493C636 526 668 556 706 558C762 558 806 522 846 482", 10)):
        d.path(line, stroke=mix(colour, NIGHT, 0.4), stroke_width=width, stroke_linecap="round",
               transform="translate(2 4)")
        d.path(line, stroke=colour, stroke_width=width - 2, stroke_linecap="round")
    for x, y, size in ((744, 371, 10), (851, 477, 14)):
        d.ellipse(x, y, size, size, mix(gold, DEEP, 0.35))
        d.ellipse(x - 1, y - 2, size - 2, size - 2, gold)
        d.ellipse(x - size * 0.3, y - size * 0.35, size * 0.3, size * 0.3, "#FFF0C4")


def saddle(d, look, gold):
    cloth = [(364, 538, 1), (420, 560), (520, 570), (606, 545, 1), (622, 610), (611, 692, 1), (582, 708), (556, 710),
             (528, 706), (500, 698, 1), (472, 714), (446, 719), (416, 712), (392, 700, 1), (378, 650), (364, 600)]
    carved(d, cloth, look.cloth, deep=24, edge=5, light=mix(look.cloth, LIGHT, 0.5))
    hem = [(x, y - 7) for x, y, *_ in cloth[5:14]]
    d.line(hem, gold, 13)
    d.line([(x, y - 4) for x, y in hem], "#FFE3A8", 2.5, opacity=0.7)
    for x, y in ((455, 682), (500, 665), (552, 676), (598, 658)):
        d.polygon([(x, y - 11), (x + 7, y), (x, y + 11), (x - 7, y)], "#FFE3A8")
    for x, y in ((392, 716), (446, 736), (500, 716), (556, 726), (609, 708)):
        d.rect(x - 4, y - 4, 8, 14, mix(gold, DEEP, 0.3), rx=3)
        d.polygon([(x - 6, y + 8), (x + 6, y + 8), (x + 11, y + 37), (x - 11, y + 37)],
                  d.gradient((0, "#FFE3A8"), (1, gold)))
    seat = [(370, 510, 1), (392, 473, 1), (418, 506), (456, 527), (498, 533), (548, 522), (608, 508, 1), (602, 560),
            (572, 602), (532, 628), (490, 637), (440, 624), (402, 590), (384, 550)]
    carved(d, seat, look.saddle, deep=22, edge=0)
    d.path("M374 505L393 475Q420 520 498 534Q548 530 600 512", stroke=gold, stroke_width=9, stroke_linecap="round",
           stroke_linejoin="round")
    d.path("M414 590Q448 632 510 624Q570 612 590 556", stroke=gold, stroke_width=6, stroke_linecap="round")
    d.heart(466, 574, 15, "#FFE3A8")


def chips(d, inside):
    """The red of ninety years ago, and worms."""
    with d.group(clip_path=inside):
        for x, y, size, turn in ((262, 556, 1.35, 0), (229, 669, 0.7, 40), (196, 852, 0.75, 10), (722, 674, 1.05, 75),
                                 (690, 740, 0.6, 0), (776, 853, 0.85, 80), (748, 470, 0.62, 15), (868, 376, 0.75, 60),
                                 (640, 836, 0.5, 20)):
            with d.group(transform=f"translate({x} {y}) rotate({turn}) scale({size})"):
                d.path("M-21-4L-8-13L2-9L14-14L12-5L22 1L10 6L4 13L-7 8L-18 10L-12 2z", "#FFFFFF",
                       transform="translate(-1.5 -2.5)")
                d.path("M-21-4L-8-13L2-9L14-14L12-5L22 1L10 6L4 13L-7 8L-18 10L-12 2z", "#D8405A")
    for x, y in ((318, 600), (334, 614), (322, 632), (300, 690), (655, 640), (668, 656), (650, 668)):
        d.ellipse(x, y, 4.5, 4.5, "#5B2A40")
        d.ellipse(x + 1, y + 1.5, 3, 2.5, "#2F1430")


def reservation(d):
    """One chair, number eight."""
    d.path("M478 530Q440 560 420 602", stroke="#A8743C", stroke_width=4)
    with d.group(transform="rotate(7 410 646)"):
        d.rect(344, 608, 138, 82, DEEP, rx=11, opacity=0.35, transform="translate(4 6)")
        d.rect(342, 604, 138, 82, "#FFF6E8", rx=11)
        d.path("M342 619V615Q342 604 353 604H469Q480 604 480 615V619z", ROSE)
        d.ellipse(480, 648, 10, 10, "#5A3F9A")
        d.line([(425, 624), (425, 682)], "#D9B08C", 3, stroke_dasharray="6 7")
        d.path("M368 630V676M368 656H396V676M370 644H390", stroke="#5A3F9A", stroke_width=7, stroke_linecap="round")
        d.path("M449 631a10.500 10.500 0 1 0 .1 0zM449 652a13 13 0 1 0 .1 0z", stroke=INK, stroke_width=6)
    d.ellipse(420, 602, 6, 6, "#8A5A34")


def pole(d, top, foot, gold="#F2B04A", x=470, wide=17):
    """Brass, twisted."""
    inside = d.define(f'<clipPath id="%s"><rect x="{x - wide}" y="{top}" width="{wide * 2}" height="{foot - top}"/>'
                      "</clipPath>")
    d.rect(x - wide, top, wide * 2, foot - top,
           d.gradient((0, "#C9883C"), (0.3, "#FFE3A8"), (0.5, gold), (1, "#8E5630"), x2=1, y2=0))
    with d.group(clip_path=inside):
        for y in range(int(top) - 20, int(foot) + 60, 42):
            d.line([(x - wide - 4, y + 16), (x + wide + 4, y - 14)], "#9A5E30", 6, opacity=0.75)
            d.line([(x - wide - 4, y + 22), (x + wide + 4, y - 8)], "#FFF0C4", 2, opacity=0.7)


def horse(d, look, ticket=False):
    gold = "#F2B04A"
    far = mix(look.shade, DEEP, 0.28)
    for leg in (FAR_HIND, FAR_FORE):
        carved(d, leg, mix(look.coat, far, 0.8), deep=20, edge=4, strength=0.45, light=mix(far, LIGHT, 0.5))
    hooves(d, FAR_HOOVES, "#7A4A5C", mix(gold, far, 0.35))
    dark, bright = mix(look.mane, "#7A1850", 0.42), mix(look.mane, "#FFB7B0", 0.4)
    carved(d, TAIL, d.gradient((0, mix(look.mane, "#FF9CA0", 0.2)), (0.5, look.mane), (1, dark)), shade=dark, deep=20)
    for x in (0, 26, 52, 76):
        d.path(f"M{214 - x * 0.5} {566 - x * 0.2}C{150 - x * 0.5} {566 + x * 0.4} {118 - x * 0.1} {640 + x * 0.1} "
               f"{150 - x} {812 - abs(x - 30) * 0.2}", stroke=bright if x % 52 else dark, stroke_width=5,
               stroke_linecap="round", opacity=0.7)
    ear(d, 792, 272, 70, 8, mix(gold, DEEP, 0.12))
    inside = carved(d, BODY, d.gradient((0, look.coat), (0.62, look.coat), (1, mix(look.coat, look.shade, 0.7))),
                    shade=look.shade, deep=40, edge=7, strength=0.85)
    with d.group(clip_path=inside):
        muzzle = [(884, 396), (872, 440), (858, 470), (842, 492), (826, 520), (830, 570), (960, 560), (960, 440)]
        d.path(curve(muzzle), mix("#F2B5AC", look.coat, 0.15), filter=d.blur(3))
        d.ellipse(930, 520, 60, 40, "#A8607A", opacity=0.35, filter=d.blur(14))
        d.path("M360 690C352 724 338 744 320 756M612 690C624 724 640 738 662 752M716 560C714 584 708 600 704 610",
               stroke=look.shade, stroke_width=7, stroke_linecap="round", opacity=0.6)
    if look.chipped:
        chips(d, inside)
    hooves(d, HOOVES, "#8A4A32", gold)
    saddle(d, look, gold)
    mane(d, look.mane)
    face(d, look)
    ear(d, 742, 284, 88, 0, gold)
    forelock(d, look.mane)
    straps(d, look.bridle, gold)
    if ticket:
        reservation(d)
