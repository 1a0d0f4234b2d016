"""What stands, drives and flies on the base map besides the buildings."""
import math

import ships
from buildings import FLOOR, gate, mast, plate, windows
from kit import (around, ball, bowl, box, can, crystal, cut_square, dice, fire, glass, glow, hull, mesh, move_all, octo, prism, ring, rod, things)


# ---------------------------------------------------------------- building sites
SITES = dict(s=(1.0, 1.5), m=(1.0, 2.1), b=(1.25, 3.0))        # width and height of a scaffold


def scaffold(size, front):
    """Half of a scaffold: the poles and planks before or behind the building."""
    wide, high = SITES[size]
    r = 1.72 * wide
    corner = [(r, -r)] if front else [(-r, r)]
    ends = [(r, r), (-r, -r)]
    steps = round(high / .75)
    for x, y in corner + ends:
        rod((x, y, 0), (x, y, high), .06, hull('accent', 9), 8)
        octo(x, y, 0, .16, .12, hull('dark', 9))
        ball(x, y, high + .05, .08, glow('orange', 5))
    cx, cy = corner[0]
    for ex, ey in ends:
        for k in range(1, steps + 1):
            z = high * k / steps
            rod((cx, cy, z), (ex, ey, z), .035, hull('accent', 9), 6)
            if not front:
                box((cx + ex) / 2, (cy + ey) / 2, z - .05, abs(cx - ex) + .1 or .3, abs(cy - ey) + .1 or .3, .05, hull('mid', .6), 1, .01)
        for k in range(steps):
            a, b = high * k / steps, high * (k + 1) / steps
            low, top = ((cx, cy, a), (ex, ey, b)) if k % 2 else ((ex, ey, a), (cx, cy, b))
            rod(low, top, .022, hull('light', 9), 6)
    if not front:
        rod((cx, cy, high), (cx, cy, high + .8), .09, hull('accent', 9))
        rod((cx - .35, cy + .35, high + .7), (cx + 1.9 * wide, cy - 1.9 * wide, high + .75), .06, hull('accent', 9))
        rod((cx + 1.6 * wide, cy - 1.6 * wide, high + .75), (cx + 1.6 * wide, cy - 1.6 * wide, high + .2), .015, hull('ink', 9))
        box(cx + 1.6 * wide, cy - 1.6 * wide, high, .4, .4, .2, hull('blue', 9))


def slot():
    """A closed hatch on a plate that nobody may build on yet."""
    prism(cut_square(1.3, .4), 0, .1, hull('dark', .9), .97)
    prism(cut_square(1.1, .34), .1, .13, hull('mid', .7), .98)
    for turn in (math.pi / 4, -math.pi / 4):
        box(0, 0, .12, 1.9, .2, .04, hull('dark', 9), 1, .01, turn)
    octo(0, 0, .1, .46, .12, hull('light', .5), .9)
    octo(0, 0, .22, .3, .03, glow('red', 1.6), bevel=0)
    for _, x, y in around(4, 1.3, math.pi / 4):
        octo(x, y, .1, .1, .05, glow('orange', 2), bevel=0)


# ---------------------------------------------------------------- the wall
PIECE = 2.83                      # length of a wall piece, along y


def blaze(x, y, z, size):
    """Tongues of fire that lean with the wind; size: their height."""
    roll, sides = dice(round(97 * y) % 1000), 14
    for k, (dx, dy, high) in enumerate(((0, 0, 1), (.16, -.2, .66), (-.1, .21, .72), (.1, .06, .5))):
        lean, points, faces = roll.uniform(.08, .2), [], []
        for t, wide in ((0, .12), (.08, .19), (.22, .235), (.4, .2), (.6, .125), (.8, .055), (1, .004)):
            sway = lean * t * t + .035 * math.sin(5 * t + k)
            points += [(x + size * (dx + wide * high * math.cos(a)), y + size * (dy + sway + wide * high * math.sin(a)), z + size * high * t) for a in (2 * math.pi * i / sides for i in range(sides))]
        for row in range(0, len(points) - sides, sides):
            faces += [(row + i, row + (i + 1) % sides, row + sides + (i + 1) % sides, row + sides + i) for i in range(sides)]
        mesh(points, faces, fire(), 0, True)


def wall_piece(damage):
    """damage: 0 whole to 3 nearly gone."""
    roll = dice(40 + damage)
    half = PIECE / 2
    box(0, 0, 0, .9, PIECE, .16, hull('dark', .9), 1, .02)
    cut = (0, .3, .65, 1)[damage]
    for k in range(4):
        y = -half + PIECE * (k + .5) / 4
        high = 1.05 * (1 - cut * roll.uniform(.3, .95)) if damage else 1.05
        box(0, y, .14, .5, PIECE / 4 - .01, high, hull('light', .7), .82 if not damage else roll.uniform(.6, .85), .03)
        if damage < 2:
            box(.02, y, .14 + high, .34, PIECE / 4 - .05, .1, hull('accent', 9), .9, .02)
        if damage == 0 or damage == 1 and k != 2:
            box(.26, y, .55, .03, .4, .1, glow('cyan', 3.5), bevel=0)
    for y in (-half + .12, half - .12):
        octo(0, y, 0, .36, 1.35 if damage < 3 else .6, hull('mid', .6), .8)
        if damage < 2:
            octo(0, y, 1.35, .16, .14, glow('cyan', 5), .7, 0)
    for _ in range(5 * damage):
        x, y, s = roll.uniform(-.9, .9), roll.uniform(-half, half), roll.uniform(.08, .24)
        box(x, y, 0, s, s * 1.3, s, hull(roll.choice(['light', 'mid', 'dark']), 9), .8, .01, roll.uniform(0, 3))
    for _ in range(damage - 1):
        blaze(roll.uniform(-.1, .3), roll.uniform(-half * .7, half * .7), .3, .8)


FIELD = 8.49                      # from pylon to pylon of the energy field, along y


def pylons(whole):
    for side in (-1, 1):
        y = side * FIELD / 2
        octo(0, y, 0, .8, .3, hull('dark', .8), .9)
        octo(0, y, .28, .62, .05, glow('cyan' if whole else 'red', 3), bevel=0)
        high = 2.2 if whole else 1.1 + .5 * (side > 0)
        octo(0, y, .3, .5, high, hull('light', .6), .6)
        if whole:
            octo(0, y, .3 + high, .42, .2, hull('accent', 9), .8)
            ball(0, y, .75 + high, .24, glass('#20B8F0', 1.2))
            ring(0, y, .75 + high, .34, .04, hull('gold', 9))
        else:
            blaze(.1, y, .2 + high, 1.3)
            box(.7, y - .5, 0, .6, .5, .3, hull('light', 9), .8, turn=.5)
            box(-.6, y + .6, 0, .4, .4, .3, hull('accent', 9), .7, turn=1)


# ---------------------------------------------------------------- special places
def star_gate():
    """The great ring through which the campaign begins."""
    plate('purple', 2, 1.45)
    before = things()
    gate(1.9, 'light', 'purple')
    move_all(before, (0, .2, 0), 1.05)
    for _, x, y in around(4, 2.5, math.pi / 4):
        prism([(x - .25, y - .25), (x + .25, y - .25), (x + .25, y + .25), (x - .25, y + .25)], FLOOR, 1.4, hull('dark', .5), .4, .02, (x, y))
        crystal(x, y, 1.3, .13, .5, 'purple')


def supply_dock():
    """A pad on which the supply shuttle waits."""
    can(0, 0, FLOOR, 1.55, .14, hull('dark', 1), .97)
    ring(0, 0, .42, 1.35, .04, glow('orange', 3))
    before = things()
    prism([(0, 1.3), (.34, 1.0), (.5, .3), (.5, -.9), (-.5, -.9), (-.5, .3), (-.34, 1.0)], .25, .95, hull('white', .7), .72, .04)
    box(0, -.25, .8, .72, 1.1, .24, hull('orange', .6), .85)
    ball(0, .8, .72, 1, glass('#20B8F0', .9), (.22, .34, .22))
    for s in (-1, 1):
        prism([(s * .45, .3), (s * 1.15, -.5), (s * 1.15, -.95), (s * .45, -.7)], .45, .58, hull('orange', .6), .9, .02, (s * .7, -.5))
        can(s * .95, -.7, .4, .16, .3, hull('dark', 9))
        for y in (.6, -.6):
            rod((s * .3, y, .3), (s * .42, y, .0), .05, hull('mid', 9), 8)
    move_all(before, (-.1, .1, .4), 1.0, math.radians(215))
    for x, y in ((1.2, -1.2), (1.35, -.75), (.8, -1.4)):
        box(x, y, .36, .36, .36, .34, hull('blue', .3), 1, .02)
    mast(-1.4, 1.4, FLOOR, 1.6, 'orange')


def merchant():
    """The trader's barge with its striped sails."""
    plate('purple', 1)
    before = things()
    prism([(0, 1.6), (.55, 1.0), (.75, 0), (.6, -1.2), (-.6, -1.2), (-.75, 0), (-.55, 1.0)], .1, .6, hull('purple', .7), 1.15, .04)
    prism([(0, 1.55), (.5, .95), (.7, 0), (.55, -1.15), (-.55, -1.15), (-.7, 0), (-.5, .95)], .6, .68, hull('gold', 9), 1.18, .02)
    prism([(0, 1.4), (.45, .9), (.62, 0), (.5, -1.05), (-.5, -1.05), (-.62, 0), (-.45, .9)], .68, .72, hull('brown', .3), 1.15, .01)
    for y in (.45, -.6):
        rod((0, y, .7), (0, y, 2.4), .05, hull('gold', 9))
        for k in range(5):
            box(0, y, 1.1 + .24 * k, 1.5 - .16 * k, .05, .24, hull('pink' if k % 2 else 'white', 9, lines=False), .93, .005)
        ball(0, y, 2.45, .09, glow('gold', 5))
    for x, y, c in ((.3, 1.0, 'gold'), (-.3, -.05, 'green'), (.35, -.1, 'red'), (-.3, .95, 'teal')):
        box(x, y, .72, .28, .28, .24, hull(c, 9), .9, .02)
    move_all(before, (0, 0, .45), 1.0, math.radians(225))
    for _, x, y in around(4, 1.25, 0):
        octo(x, y, FLOOR, .2, .12, hull('dark', 9))
        can(x, y, .37, .1, .12, glow('cyan', 4), bevel=0)


def notice_board():
    """A floating page of light over a desk."""
    octo(0, 0, 0, .9, .14, hull('dark', .8), .95)
    octo(0, 0, .14, .75, .04, glow('cyan', 3), bevel=0)
    box(0, 0, .18, .9, .4, .4, hull('light', .5), .8)
    box(0, 0, .9, 1.5, .08, 1.0, hull('dark', 9), 1, .02)
    box(0, -.05, .98, 1.36, .05, .84, glow('#1878D8', 1.2), bevel=0)
    for k in range(3):
        box(-.12 * (k == 2), -.09, 1.6 - .2 * k, 1.0 - .24 * (k == 2), .03, .08, glow('white', 2), bevel=0)
    rod((-.6, .05, .2), (-.6, .05, .95), .05, hull('accent', 9))
    rod((.6, .05, .2), (.6, .05, .95), .05, hull('accent', 9))


def flight_tower():
    """The control tower of the parked fleet."""
    octo(0, 0, 0, .8, .3, hull('dark', .8), .9)
    octo(0, 0, .3, .45, 1.5, hull('light', .5), .75)
    octo(0, 0, 1.75, .42, .2, hull('mid'), 1.6)
    octo(0, 0, 1.95, .66, .3, glow('#38C8FF', 1.6), 1.1, 0)
    octo(0, 0, 2.25, .78, .12, hull('accent', 9), .85)
    bowl(.15, -.1, 2.45, .3, hull('white', .5), .8, .6)
    mast(-.3, .3, 2.35, .7, 'red')
    windows(-.2, -.42, .9, True, 2, 'cyan')


# ---------------------------------------------------------------- what moves; its nose points to +y
def robot(loaded):
    """The mining crawler, with a drill in front and a tray for crystals."""
    for side in (-1, 1):
        box(side * .42, 0, .05, .24, 1.3, .3, hull('ink', 9), .9, .08)
        for y in (-.45, 0, .45):
            ball(side * .55, y, .2, .13, hull('mid', 9), (.5, 1, 1))
    box(0, .05, .28, .74, 1.05, .3, hull('accent', .5), .9)
    box(0, .32, .55, .6, .42, .36, hull('white', .5), .8)
    ball(0, .5, .75, .13, glass('#20B8F0', 1.2), (1.4, .8, .8))
    box(0, -.35, .55, .74, .6, .16, hull('dark', 9), 1.1)
    rod((0, .55, .45), (0, .85, .35), .12, hull('mid', 9))
    rod((0, .82, .36), (0, 1.2, .22), .17, hull('gold', 9), 10, .01)
    mast(.25, .2, .85, .35, 'red')
    if loaded:
        for x, y, h in ((-.15, -.4, .6), (.16, -.3, .5), (0, -.5, .45), (.05, -.2, .4)):
            crystal(x, y, .6, .13, h, 'purple', (.2 * (x > 0) - .1, x))


def parked(kind):
    """A ship of the fleet as it stands on the map."""
    function, size = {'gun': (ships.interceptor, .62), 'tropedo': (ships.frigate, .56), 'missile': (ships.cruiser, .54), 'laser': (ships.destroyer, .5)}[kind]
    before = things()
    function(4)
    move_all(before, (0, 0, .25), size)


def builder(colour):
    """The building robot, as the icon over a site."""
    ball(0, 0, .7, .5, hull('white', 9, lines=False))
    ball(0, -.18, .78, .4, glass('#0A2858', .3), (1, .9, .7))
    for s in (-1, 1):
        ball(s * .15, -.52, .82, .07, glow('cyan', 5))
        ball(s * .55, 0, .7, .14, hull(colour, 9))
    octo(0, 0, .08, .3, .2, hull('dark', 9), 1.2)
    can(0, 0, 1.18, .06, .2, hull(colour, 9))
    ball(0, 0, 1.45, .1, glow('orange', 5))
    ring(0, 0, .7, .52, .05, hull(colour, 9), (0, 0, 0))


def hammer():
    rod((0, 0, -.8), (0, 0, .5), .08, hull('brown', 9, lines=False))
    box(0, 0, .4, 1.0, .4, .42, hull('light', 9), 1, .06)
    for s in (-1, 1):
        box(s * .5, 0, .36, .12, .46, .5, hull('gold', 9), 1, .03)
