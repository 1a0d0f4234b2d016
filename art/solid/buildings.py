"""The buildings of the home base, a function each.

To add one, write its function here and decorate it with its building type and the colour of its light.
`look` is 1 for levels 1 to 9, 2 for 10 to 19, 3 from 20 on: let the silhouette grow with it.
Everything stands on the same plate, 3.6 wide, its top at z = FLOOR.
"""
import math

import ships
from kit import (around, ball, bowl, box, can, crystal, cut_square, dice, glass, glow, hull, mesh, move_all, ngon, octo, plasma, prism,
                 ring, rod, things)

FLOOR = .27
GRAND = 1.13                      # the command centre is drawn this much larger
BUILDINGS = {}                    # type: (function, light, how much wider than the usual plate)
QUARTER = math.pi / 4


def building(kind, light, wide=1.0):
    def add(draw):
        BUILDINGS[kind] = draw, light, wide
        return draw
    return add


def draw(kind, look):
    function, light, wide = BUILDINGS[kind]
    plate(light, look, wide)
    function(look)


def plate(light, look=1, wide=1.0):
    """The common base: a lit rim, then corner lamps, then gold trim and beacons."""
    r = 1.86 * wide
    prism(cut_square(r, .5), 0, .16, hull('dark', 1.2), .97, .03)
    prism(cut_square(r * .93, .46), .16, .2, glow(light, 2.6), 1, 0)
    prism(cut_square(r * .90, .45), .16, FLOOR, hull('mid', .9), .985, .02)
    if look >= 2:
        for _, x, y in around(4, r * 1.16, QUARTER):
            octo(x, y, .1, .14, .34 if look == 2 else .5, hull('gold' if look == 3 else 'light', .5), .8)
            octo(x, y, .44 if look == 2 else .6, .08, .1, glow(light, 5), .8, 0)
    if look == 3:
        for k in range(4):
            a = k * math.pi / 2
            box(r * .93 * math.cos(a), r * .93 * math.sin(a), .12, .16, 1.1 * wide, .17, hull('gold', 2, lines=False), .9, .02, a)


def windows(x, y, z, along_x, count, colour='cyan', size=.12, gap=.24):
    """A row of lit windows on a wall that faces the viewer."""
    for i in range(count):
        box(x + (i * gap if along_x else 0), y + (0 if along_x else i * gap), z, size if along_x else .03, .03 if along_x else size, size, glow(colour, 3), 1, 0)


def mast(x, y, z, height, colour='orange'):
    rod((x, y, z), (x, y, z + height), .025, hull('light'))
    ball(x, y, z + height, .065, glow(colour, 6))


# ---------------------------------------------------------------- resources
@building(1, 'purple')
def crystal_mine(look):
    """A tripod drill over a bed of crystals."""
    roll = dice(5)
    for _ in range(7 + 4 * look):
        a, r = roll.uniform(0, 6.28), roll.uniform(.5, 1.3)
        crystal(r * math.cos(a), r * math.sin(a) - .1, .22, roll.uniform(.13, .2 + .03 * look), roll.uniform(.45, .8 + .25 * look), 'purple',
                (roll.uniform(-.4, .4), roll.uniform(-.4, .4)))
    top = 1.75 + .35 * look
    for a, x, y in around(3, 1.38, .5):
        box(x, y, FLOOR, .44, .44, .34, hull('dark'), .85, turn=a)
        rod((x, y, .5), (x * .25, y * .25, top + .2), .08 + .015 * look, hull('light'))
        ball(x, y, .66, .12, glow('purple', 4))
    octo(0, 0, top, .42 + .05 * look, .5, hull('light', .5), .85)
    octo(0, 0, top - .06, .46 + .05 * look, .1, hull('accent'))
    octo(0, 0, top + .5, .3, .2, hull('dark'), .7)
    can(0, 0, 1.25, .18, top - 1.2, hull('mid', .4))
    prism(ngon(0, 0, .3, 12), 1.3, .68, hull('accent', .3), .1)
    can(0, 0, .3, .07, .7, glow('purple', 5), sides=10, bevel=0)
    if look >= 2:
        ring(0, 0, top + .22, .72, .05, hull('mid', 9))
        for a, x, y in around(3, .72, .5):
            ball(x, y, top + .22, .1, glow('purple', 5))
    if look == 3:
        crystal(0, 0, top + .7, .17, .7, 'purple')


@building(2, 'gold')
def solar_plant(look):
    """Blue panels that face the light, around a tower that gathers it."""
    tower = .7 + .45 * look
    octo(0, 0, FLOOR, .45, .3, hull('dark'), .9)
    can(0, 0, .5, .2 + .04 * look, tower, hull('light', .5), .7)
    ball(0, 0, .75 + tower, .24 + .06 * look, plasma('#D06A08', '#FFC840', 1.3))
    ring(0, 0, .75 + tower, .36 + .07 * look, .035, hull('gold', 9), (.5, .2, 0))
    spots = {1: [(-.85, -.75), (.85, -.75), (.0, .95)], 2: [(-.95, -.85), (.95, -.85), (-.95, .85), (.95, .85)],
             3: [(-1.0, -1.0), (1.0, -1.0), (-1.0, 1.0), (1.0, 1.0), (0, -1.15), (-1.15, 0)]}[look]
    for x, y in spots:
        panel(x, y, .62 if look < 3 else .52, .75 + .08 * look)


def panel(x, y, half, z):
    """A solar panel on a foot, tilted towards the viewer's left."""
    can(x, y, FLOOR, .1, z - FLOOR, hull('mid', 9), sides=12)
    n = (-.28, -.42)                                   # how it falls along x and y
    corner = lambda a, b, up: (x + a * half, y + b * half, z + (a * n[0] * -1 + b * n[1] * -1) * half * .9 + up)
    square = ((-1, -1), (1, -1), (1, 1), (-1, 1))
    for size, low, high, paint in ((1, 0, .07, hull('light', 9)), (.9, .07, .1, glass('#1848B8', .5))):
        mesh([corner(a * size, b * size, low) for a, b in square] + [corner(a * size, b * size, high) for a, b in square],
             [(3, 2, 1, 0), (4, 5, 6, 7)] + [(i, (i + 1) % 4, (i + 1) % 4 + 4, i + 4) for i in range(4)], paint, 0)
    for q in (-.3, .3):
        rod(corner(q, -.9, .11), corner(q, .9, .11), .014, glow('#7FD8FF', 1.6), 6)
        rod(corner(-.9, q, .11), corner(.9, q, .11), .014, glow('#7FD8FF', 1.6), 6)


@building(3, 'green')
def gas_refinery(look):
    """Round tanks of green gas, pipes and a burning flare."""
    for x, y, r in [(-.55, -.5, .72), (.85, -.85, .5), (-.95, .95, .5)][:look]:
        can(x, y, FLOOR, r * .8, .2, hull('dark'))
        ball(x, y, .35 + r, r, hull('white', 1.2, .3))
        ring(x, y, .35 + r, r * 1.01, .06, glow('green', 3))
        for a, px, py in around(4, r * .85, QUARTER, x, y):
            rod((px, py, FLOOR), (px, py, .35 + r), .06, hull('accent', 9))
        can(x, y, .3 + 2 * r, .12, .14, hull('accent', 9))
    high = 1.5 + .45 * look
    for k in range(3):
        rod((1.25 - .12 * k, 1.1 - .1 * k, FLOOR), (1.0, .85, high), .05, hull('mid', 9))
    can(1.0, .85, FLOOR, .17, high, hull('light', .5), .75)
    can(1.0, .85, FLOOR + high, .2, .12, hull('accent', 9))
    flame(1.0, .85, FLOOR + high + .1, .17, .4 + .1 * look, 'green')
    box(.1, 1.1, FLOOR, .9, .6, .55 + .15 * look, hull('mid'), .9)
    windows(-.2, .79, .55, True, 3, 'green')
    rod((-.5, -.4, .7), (.1, 1.0, .7), .09, hull('accent', 9))
    rod((-.3, -.5, .5), (1.0, .8, .5), .09, hull('light', 9))


def flame(x, y, z, r, h, colour):
    prism(ngon(x, y, r, 10), z, z + h * .3, glow(colour, 3), 1.2, 0, (x, y), True)
    prism(ngon(x, y, r * 1.2, 10), z + h * .3, z + h, glow(colour, 3), .05, 0, (x, y), True)


@building(4, 'pink')
def antimatter_collector(look):
    """A captive star held by claws."""
    octo(0, 0, FLOOR, 1.25, .3, hull('dark'), .9)
    octo(0, 0, .56, .95, .06, glow('pink', 3), bevel=0)
    can(0, 0, .57, .75, .25, hull('light'), .85)
    z, r = 1.45 + .12 * look, .48 + .09 * look
    ball(0, 0, z, r, plasma('#8A0A60', '#FF58C0', 1.25))
    for a, x, y in around(3 + look, 1.25, .3):
        box(x, y, FLOOR, .4, .4, .5, hull('dark'), .8, turn=a)
        rod((x, y, .6), (x * 1.08, y * 1.08, z), .12, hull('light'), 8, .1)
        rod((x * 1.08, y * 1.08, z), (x * .55, y * .55, z + r * 1.25), .1, hull('light'), 8, .02)
        ball(x * 1.08, y * 1.08, z, .13, hull('accent', 9))
    ring(0, 0, z, r * 1.35, .045, hull('gold' if look == 3 else 'light', 9), (.35, .2, 0))
    if look >= 2:
        ring(0, 0, z, r * 1.5, .03, glow('pink', 4), (-.4, .3, 0))


@building(5, 'green')
def repair_station(look):
    """Arms over a damaged ship, and a green cross."""
    octo(0, 0, FLOOR, 1.45, .16, hull('white', 1.2), .95)
    octo(0, 0, .43, 1.15, .03, glow('green', 2.4), bevel=0)
    octo(0, 0, .43, 1.08, .05, hull('dark', .8), bevel=0)
    before = things()
    ships.interceptor(1)
    move_all(before, (0, 0, .75), .62, -.7)
    for a, x, y in around(1 + look, 1.3, 2.2):
        octo(x, y, .4, .26, .5, hull('light', .5), .8)
        elbow, tip = (x * .95, y * .95, 1.75 + .12 * look), (x * .35, y * .35, 1.25)
        rod((x, y, .85), elbow, .1, hull('green', 9))
        rod(elbow, tip, .07, hull('white', 9))
        ball(*elbow, .14, hull('dark', 9))
        ball(*tip, .08, glow('white', 6))
    x, y, z = -1.15, 1.15, 1.35 + .25 * look             # the sign
    can(x, y, FLOOR, .1, z - .2, hull('mid', 9))
    for w, h in ((.26, .8), (.8, .26)):
        box(x + .04, y - .04, z - h / 2 + .3, w, .12, h, glow('green', 2.6), bevel=0, turn=QUARTER)


@building(7, 'orange')
def depot(look):
    """Four armoured silos around a core."""
    for i, (x, y) in enumerate([(-.85, .85), (.85, .85), (-.85, -.85), (.85, -.85)]):
        h = (1.1 if i < 2 else .75) + .25 * look
        can(x, y, FLOOR, .74, .12, hull('dark'))
        can(x, y, .38, .66, h, hull('light', .8))
        can(x, y, .38 + h * .5, .675, .14, hull('gold' if look == 3 else 'accent'), bevel=.01)
        can(x, y, .38 + h, .66, .2, hull('mid'), .6)
        can(x, y, .56 + h, .2, .1, hull('dark'))
        can(x, y, .64 + h, .12, .05, glow('orange', 4), sides=12, bevel=0)
        can(x, y, .44, .675, .05, glow('orange', 2.6), bevel=0)
    for s in (-1, 1):
        rod((s * .85, .85, 1.2), (s * .85, -.85, .9), .08, hull('mid'))
        rod((-.85, s * .85, .95), (.85, s * .85, .95), .08, hull('mid'))
    top = 1.3 + .35 * look
    octo(0, 0, FLOOR, .4, top, hull('dark', .5), .85)
    octo(0, 0, FLOOR + top, .42, .12, hull('accent'))
    octo(0, 0, FLOOR + top + .12, .2, .1, glow('orange', 4), bevel=0)


# ---------------------------------------------------------------- the middle of the base
@building(6, 'cyan', 1.25)
def command_centre(look):
    """The round tower that commands the base."""
    octo(0, 0, FLOOR, 2.0, .36, hull('dark'), .95)
    octo(0, 0, .62, 1.86, .07, glow('cyan', 3), bevel=0)
    octo(0, 0, .67, 1.88, .36, hull('light'), .84)
    for a, x, y in around(4, 1.62, QUARTER):
        h = 1.0 + .3 * look
        box(x, y, FLOOR, .74, .48, h, hull('light'), .6, turn=a)
        box(x, y, FLOOR + h, .44, .3, .14, hull('gold' if look == 3 else 'accent'), .9, turn=a)
        box(x, y, FLOOR + h + .14, .24, .15, .1, glow('cyan', 4), bevel=0, turn=a)
    waist = 2.1 + .35 * look
    octo(0, 0, 1.0, 1.18, waist - 1, hull('mid'), .68)
    for a, x, y in around(8, 1.0):
        box(x, y, 1.2, .06, .32, waist - 1.5, glow('cyan', 2.4), .86, 0, a)
    octo(0, 0, waist - .05, .82, .32, hull('dark'), 1.78)
    can(0, 0, waist + .27, 1.42, .16, glow('#35C8FF', 2.2), bevel=0)
    for a, x, y in around(24, 1.43):
        box(x, y, waist + .25, .06, .07, .21, hull('dark', 9, lines=False), 1, .005, a)
    can(0, 0, waist + .43, 1.5, .36, hull('light'), .66)
    can(0, 0, waist + .79, 1.0, .1, hull('gold' if look == 3 else 'accent'))
    ball(0, 0, waist + .84, .72, glass('#1E86E8', .45), .72)
    mast(.78, .38, waist + .55, 1.3)
    mast(.55, .62, waist + .55, .9, 'cyan')
    box(0, -2.0, FLOOR, 1.0, .42, .62, hull('dark'), .88)
    box(0, -2.22, .3, .6, .05, .4, glow('orange', 3), bevel=0)
    if look >= 2:
        ring(0, 0, waist + .45, 1.9, .06, hull('light', 9))
        for a, x, y in around(6, 1.9, .3):
            ball(x, y, waist + .45, .12, glow('cyan', 5))
    if look == 3:
        can(0, 0, waist + 1.28, .12, .35, hull('gold', 9), .5)
        crystal(0, 0, waist + 1.55, .2, .8, 'cyan')


# ---------------------------------------------------------------- docks
def dock(look, ship, tier, size, colour, light):
    """The slipway that every dock shares, with a ship on it."""
    prism([(-.95, -1.6), (.95, -1.6), (.95, 1.5), (-.95, 1.5)], FLOOR, .4, hull('dark', .9), .97)
    for s in (-1, 1):
        box(s * .8, 0, .4, .07, 2.8, .03, glow(light, 2.8), bevel=0)
    for i in range(5):
        box(0, -1.3 + i * .6, .4, .9, .1, .02, glow(light, 1.8), bevel=0)
    before = things()
    ship(tier)
    move_all(before, (0, -.3, .6 + .05 * look), size, math.pi)
    for s in (-1, 1):
        box(s * 1.32, .1, FLOOR, .46, 2.6, .4 + .12 * look, hull('light'), .88)
        box(s * 1.32, .1, FLOOR + .4 + .12 * look, .36, 2.4, .09, hull(colour), 1)


@building(8, 'orange')
def interceptor_dock(look):
    """Two open rails under a swept tail fin."""
    dock(look, ships.interceptor, 1 + 2 * look, .72, 'orange', 'orange')
    for s in (-1, 1):
        outline = [(s * 1.32, 1.5), (s * 1.32, .3), (s * 1.44, .3), (s * 1.44, 1.5)]
        prism(outline, .7, 1.5 + .3 * look, hull('orange', .6), .55, .02, (s * 1.38, 1.5))
        box(s * 1.38, 1.36, 1.5 + .3 * look, .1, .2, .08, glow('orange', 5), bevel=0)
    box(0, 1.45, FLOOR, 1.9, .3, .8, hull('mid'), .9)
    windows(-.6, 1.29, .75, True, 6, 'orange')


@building(9, 'green')
def frigate_dock(look):
    """A gantry that spans the slipway."""
    dock(look, ships.frigate, 1 + 2 * look, .62, 'green', 'green')
    for k in range(1 if look < 3 else 2):
        y, h = 1.2 - 1.7 * k, 1.45 + .25 * look
        for s in (-1, 1):
            box(s * 1.32, y, .6, .42, .46, h, hull('light'), .86)
            box(s * 1.32, y, .6 + h, .34, .4, .12, hull('green'))
        box(0, y, .3 + h, 3.0, .34, .28, hull('mid'))
        box(0, y - .2, .37 + h, 2.1, .06, .13, glow('green', 2.6), bevel=0)
    if look >= 2:
        crane(1.32, -.9, 1.0, 'green')


@building(10, 'blue')
def cruiser_dock(look):
    """Rings that close around the hull."""
    dock(look, ships.cruiser, 1 + 2 * look, .56, 'blue', 'cyan')
    for k in range(1 + look):
        y = 1.35 - .78 * k
        ring(0, y, .75, 1.22, .1, hull('blue', 9), (math.pi / 2, 0, 0))
        ring(0, y - .08, .75, 1.2, .03, glow('cyan', 4), (math.pi / 2, 0, 0))
        octo(0, y, 1.85, .24, .24, hull('gold' if look == 3 else 'light', 9), .8)


@building(11, 'red')
def destroyer_dock(look):
    """Four heavy pylons with a bridge between."""
    dock(look, ships.destroyer, 1 + 2 * look, .5, 'red', 'red')
    h = 1.25 + .3 * look
    for s in (-1, 1):
        for y in (-1.2, 1.2):
            high = h if y > 0 else h * .7
            octo(s * 1.36, y, FLOOR, .42, high, hull('dark', .6), .8)
            octo(s * 1.36, y, FLOOR + high, .38, .14, hull('red'), .9)
            octo(s * 1.36, y, FLOOR + high + .14, .16, .16, glow('red', 4), .7, 0)
        rod((s * 1.36, 1.2, h), (s * 1.36, -1.2, h * .7), .09, hull('light', 9))
    box(0, 1.25, h * .75, 2.4, .4, .3, hull('red'))
    box(0, 1.04, h * .75 + .08, 1.7, .04, .13, glow('red', 2.6), bevel=0)
    if look == 3:
        box(0, 1.25, h * .75 + .3, 1.0, .36, .5, hull('light'), .7)


def crane(x, y, z, colour):
    box(x, y, z, .3, .3, .5, hull('mid'), .8)
    rod((x, y, z + .45), (x * .38, y + .05, z + .9), .07, hull(colour))
    rod((x * .38, y + .05, z + .9), (x * .19, y + .05, z + .4), .05, hull('light'))
    ball(x * .19, y + .05, z + .38, .07, glow('cyan', 5))


@building(27, 'cyan')
def dock_addon(look):
    """A slim tower whose arms feed a dock."""
    octo(0, 0, FLOOR, 1.0, .34, hull('dark'), .9)
    octo(0, 0, .6, .85, .05, glow('cyan', 3), bevel=0)
    h = .9 + .35 * look
    octo(0, 0, .62, .56, h, hull('light', .6), .7)
    octo(0, 0, .62 + h, .6, .2, hull('accent'), .8)
    for k in range(1 + look):
        ring(0, 0, .95 + .34 * k, .66 - .05 * k, .06, hull('mid', 9))
    for a, x, y in around(1 + look, 1.25, -.9):
        rod((x * .4, y * .4, .62 + h * .7), (x, y, .62 + h * .8), .08, hull('accent', 9))
        rod((x, y, .62 + h * .8), (x * 1.05, y * 1.05, .45), .07, hull('light', 9))
        box(x * 1.05, y * 1.05, FLOOR, .36, .36, .26, hull('blue', 9), .9, turn=a)
    ball(0, 0, .92 + h, .2, glass('#20B8F0', .9))
    mast(0, 0, 1.0 + h, .5, 'cyan')


# ---------------------------------------------------------------- fleet and defence
@building(12, 'orange')
def supply_depot(look):
    """Stacks of freight under a travelling crane."""
    roll = dice(3)
    colours = ['orange', 'blue', 'light', 'green', 'red', 'teal']
    for ix in range(3):
        for iy in range(2):
            for level in range(min(3, roll.randint(1, 1 + look))):
                x, y, z = -.95 + .72 * ix, -.95 + .8 * iy, FLOOR + .4 * level
                box(x, y, z, .62, .7, .38, hull(roll.choice(colours), .35), 1, .02)
                box(x, y - .36, z + .12, .3, .02, .1, glow('white', 1.2), bevel=0)
    h = 1.45 + .25 * look
    for x in (-1.5, 1.25):
        for y in (-1.45, .55):
            rod((x, y, FLOOR), (x, y, h), .08, hull('accent', 9), 8)
        box(x, -.45, h, .2, 2.3, .18, hull('accent', .5))
    box(-.12, -.3, h + .16, 3.0, .26, .2, hull('light', .5))
    box(.3, -.3, h - .1, .4, .4, .26, hull('dark'), .8)
    rod((.3, -.3, h - .1), (.3, -.3, h - .55), .02, hull('ink', 9))
    box(.3, -.3, h - .8, .5, .5, .28, hull('gold', .35), 1, .02)
    box(.3, 1.25, FLOOR, 2.2, .75, .7 + .15 * look, hull('light'), .9)
    windows(-.4, .86, .62, True, 6, 'orange')
    if look == 3:
        octo(1.0, 1.25, 1.4, .35, .4, hull('mid'), .7)


def radar_dish(look, turn=None):
    """turn: degrees to its left. Panels would slide over a dish that turns."""
    h, before = .55 + .22 * look, things()
    r = .85 + .14 * look
    bowl(0, 0, .75 + h, r, hull('white', .5, lines=turn is None), math.radians(48), math.radians(8))
    tip = (.12 + .02, -.95 - .1 * look, 1.55 + h + .06 * look)
    rod((0, 0, .8 + h), tip, .035, hull('dark', 9))
    ball(*tip, .11, glow('orange', 5))
    ring(0, 0, .75 + h, .3, .07, hull('accent', 9))
    move_all(before, turn=math.radians(turn or 0))


@building(13, 'cyan')
def radar_station(look, dish=True):
    """A great dish."""
    octo(0, 0, FLOOR, 1.15, .3, hull('dark'), .9)
    octo(0, 0, .56, .9, .05, glow('cyan', 3), bevel=0)
    h = .55 + .22 * look
    octo(0, 0, .58, .7, h, hull('light', .6), .62)
    if dish:
        radar_dish(look)
    for a, x, y in around(look, 1.35, 2.2):
        box(x, y, FLOOR, .5, .5, .5, hull('mid'), .85, turn=a)
        mast(x, y, .75, .8 + .1 * look, 'cyan')
    if look >= 2:
        box(1.25, -1.15, FLOOR, .6, .6, .5, hull('light'), .85)
        bowl(1.25, -1.15, .85, .42, hull('white', .5), math.radians(45), math.radians(50))


@building(14, 'red')
def defence_turret(look):
    """Heavy barrels on an armoured turntable."""
    octo(0, 0, FLOOR, 1.4, .4, hull('dark'), .85)
    octo(0, 0, .64, 1.1, .07, glow('red', 3), bevel=0)
    can(0, 0, .7, 1.0, .16, hull('mid'))
    prism(cut_square(.82, .3), .85, 1.35 + .1 * look, hull('light', .6), .72)
    aim = (.94, -.34)
    across = (-aim[1], aim[0])
    at = lambda along, side, z: (along * aim[0] + side * across[0], along * aim[1] + side * across[1], z)
    box(*at(-.6, 0, .95), .7, 1.0, .5 + .1 * look, hull('red', .5), .8, turn=-.35)
    box(*at(.3, 0, 1.0), .9, .5 + .3 * look, .42, hull('red', .5), .85, turn=-.35)
    for k in range(look + 1):
        side, z = (k - look / 2) * .38, 1.2 + .04 * look
        end = at(1.9, side, z + .5)
        rod(at(.1, side, z), end, .11, hull('mid', 9), 14)
        rod(at(1.35, side, z + .36), end, .16, hull('gold' if look == 3 else 'dark', 9), 14)
        ball(*end, .1, glow('red', 5))
    if look >= 2:
        box(*at(-.6, 0, 1.5 + .1 * look), .5, .5, .3, hull('mid'), .7, turn=-.35)
        mast(*at(-.6, .2, 1.7), .6, 'red')


@building(19, 'gold')
def defence_centre(look):
    """A bunker with open missile silos."""
    prism(cut_square(1.55, .55), FLOOR, .85, hull('mid', .8), .88)
    prism(cut_square(1.25, .45), .85, .95, hull('dark', .8), .96)
    for k in range(12):                                # a striped rim of warning colours
        a = k * math.pi / 6
        box(1.36 * math.cos(a), 1.36 * math.sin(a), .8, .12, .36, .1, hull('gold' if k % 2 else 'ink', 9), 1, .01, a)
    for x, y in [(-.5, -.5), (.55, -.55), (-.55, .55), (.5, .5)][:1 + look]:
        can(x, y, .93, .42, .08, hull('light', 9))
        can(x, y, 1.0, .33, .02, glow('orange', 2), bevel=0)
        can(x, y, .8, .2, .7 + .12 * look, hull('white', 9), sides=18)
        prism(ngon(x, y, .2, 18), 1.5 + .12 * look, 1.95 + .15 * look, hull('red', 9), .05, .01, (x, y), True)
    if look >= 2:
        box(-1.15, 1.15, .4, .7, .7, 1.3, hull('light'), .8, turn=QUARTER)
        mast(-1.15, 1.15, 1.6, .7, 'red')


@building(22, 'cyan')
def shield_generator(look):
    """The heart of the energy shield: a crystal between field coils."""
    octo(0, 0, FLOOR, 1.3, .35, hull('dark'), .9)
    octo(0, 0, .6, 1.05, .06, glow('cyan', 3), bevel=0)
    for a, x, y in around(3 + look, 1.05, .4):
        prism(ngon(x, y, .26, 4, a), .5, 1.5 + .3 * look, hull('light', .5), .35, .03, (x * .75, y * .75))
        ball(x * .82, y * .82, 1.55 + .3 * look, .1, glow('cyan', 5))
    crystal(0, 0, .65, .3, 1.3 + .3 * look, 'cyan')
    for k in range(look):
        ring(0, 0, 1.0 + .38 * k, .55, .04, glow('cyan', 4))


@building(24, 'orange')
def armory(look):
    """A forge with a hammer of light, blades on its roof."""
    h = .7 + .12 * look
    box(0, .3, FLOOR, 2.7, 2.0, h, hull('mid', .8), .92)
    box(0, .3, FLOOR + h, 2.5, 1.85, .4, hull('orange', .8), .62)
    box(0, .3, FLOOR + h - .05, 2.56, 1.9, .06, glow('orange', 2.6), bevel=0)
    box(-.35, -.85, FLOOR, 1.3, .6, .75, hull('dark'), .9)
    box(-.35, -1.16, .32, .8, .04, .5, glow('orange', 4), bevel=0)
    for s in (-1, 1):
        can(s * 1.05, 1.0, .9, .24, .9 + .25 * look, hull('dark', .5), .8)
        can(s * 1.05, 1.0, 1.8 + .25 * look, .17, .06, glow('orange', 5), bevel=0)
    for k in range(look):                              # great swords, points up
        x, z = (k - (look - 1) / 2) * .8, FLOOR + h + .3
        edge = lambda w: [(x - w, .3), (x, .3 - w * .6), (x + w, .3), (x, .3 + w * .6)]
        prism(edge(.2), z + .25, z + 1.45, hull('white', 9, .2, .3), .85, .01, (x, .3))
        prism(edge(.17), z + 1.45, z + 1.85, hull('white', 9, .2, .3), .05, .01, (x, .3))
        box(x, .3, z + .14, .75, .2, .14, hull('gold', 9))
    box(1.15, -1.1, FLOOR, .45, .45, .3, hull('dark'), .8)      # the anvil
    box(1.15, -1.1, .57, .8, .32, .18, hull('white', 9), .9)


@building(23, 'gold')
def airdrop_platform(look):
    """A marked landing ring with a supply pod coming down on it."""
    can(0, 0, FLOOR, 1.6, .18, hull('dark', 1), .97)
    ring(0, 0, .46, 1.4, .05, glow('gold', 3))
    ring(0, 0, .46, .95, .03, glow('white', 2))
    for a, x, y in around(8, 1.18):
        box(x, y, .45, .3, .13, .02, glow('gold', 1.5), bevel=0, turn=a)
    z = 1.15 + .12 * look
    octo(0, 0, z, .42 + .04 * look, .5, hull('light', .5))
    octo(0, 0, z + .18, .45 + .04 * look, .14, hull('orange', 9))
    octo(0, 0, z + .5, .42 + .04 * look, .24, hull('mid', 9), .5)
    for a, x, y in around(4, .55, QUARTER):
        can(x, y, z + .05, .12, .3, hull('dark', 9), sides=12)
        prism(ngon(x, y, .1, 10), z + .05, z - .45, glow('cyan', 3), .1, 0, (x, y), True)
    for a, x, y in around(1 + look, 1.45, 1.2):
        box(x, y, FLOOR, .32, .32, 1.1 + .3 * look, hull('light'), .7, turn=a)
        box(x, y, 1.37 + .3 * look, .24, .24, .12, glow('gold', 4), bevel=0, turn=a)
    if look >= 2:
        for x, y in ((1.25, -1.1), (1.05, -1.4), (1.4, -.75))[:look]:
            box(x, y, .42, .34, .34, .32, hull('orange', .3), 1, .02)


# ---------------------------------------------------------------- alliance and trade
@building(15, 'gold')
def market(look):
    """Striped awnings around a coin of light."""
    for a, x, y in around(2 + look, 1.08, -QUARTER - (.0 if look == 2 else .5)):
        stall(x, y, a + math.pi / 2)
    octo(0, 0, FLOOR, .55, .5, hull('light', .5), .8)
    octo(0, 0, .76, .46, .06, glow('gold', 4), bevel=0)
    coin(0, 0, 1.35 + .2 * look, .42 + .08 * look)


def stall(x, y, turn):
    before = things()
    box(0, 0, 0, 1.0, .6, .38, hull('mid', .4), .95)
    for px in (-.48, .48):
        for py in (-.3, .3):
            rod((px, py, 0), (px, py, .85), .03, hull('light', 9), 6)
    for k in range(6):
        box(-.5 + .2 * k, 0, .84, .2, .86, .09, hull('teal' if k % 2 else 'white', 9, lines=False), .9, .01)
    for k in range(3):
        box(-.3 + .3 * k, -.05, .38, .2, .25, .14, hull(['gold', 'red', 'purple'][k], 9), .8, .02)
    move_all(before, (x, y, FLOOR), 1, turn)


def coin(x, y, z, r):
    disc = can(0, 0, -.06, r, .12, glow('gold', 1.7), bevel=.02)
    rim = ring(0, 0, 0, r, .07, hull('gold', 9, .25, .6))
    mark = octo(0, 0, -.1, r * .45, .2, hull('gold', 9, .25, .6), bevel=.02)
    for part in (disc, rim, mark):
        part.location, part.rotation_euler = (x, y, z), (math.pi / 2, 0, math.pi / 4)


@building(16, 'red')
def hall_of_war(look):
    """A stepped fortress under red blades and banners."""
    for k in range(1 + look):
        s, z = 1.5 - .32 * k, FLOOR + .4 * k
        prism(cut_square(s, .35), z, z + .36, hull('light' if k % 2 else 'mid', .7), .93)
        prism(cut_square(s * .9, .3), z + .34, z + .4, hull('gold' if look == 3 else 'red', 9), 1, .01)
        prism(cut_square(s * .8, .27), z + .35, z + .42, hull('dark', .7), 1, .01)
    top = .67 + .4 * look
    crystal(0, 0, top, .24, .9 + .12 * look, 'red')
    for a, x, y in around(4, 1.32, QUARTER):           # blades that lean inwards
        prism(ngon(x, y, .34, 4, a), FLOOR, .75, hull('dark', .5), .8, .02, (x, y))
        prism(ngon(x, y, .27, 3, a), .7, 2.0 + .25 * look, hull('red', .5), .1, .02, (x * .8, y * .8))
    for x, y, sx, sy in ((0, -1.46, .5, .04), (1.46, 0, .04, .5)):
        box(x, y, .34, sx, sy, .5, glow('red', 1.4), bevel=0)
        box(x, y, .84, sx * 1.2, sy * 1.2, .06, hull('gold', 9))


@building(17, 'red')
def prison(look):
    """A cage of bars around a red light."""
    can(0, 0, FLOOR, 1.4, .35, hull('dark', .7), .95)
    h = .85 + .3 * look
    can(0, 0, .6, .62, h, glow('#7A0F18', 1.0), bevel=0)
    for a, x, y in around(14, 1.05):
        rod((x, y, .55), (x, y, .62 + h), .06, hull('light', 9, .3, .6), 8)
    ring(0, 0, .6 + h * .5, 1.06, .06, hull('mid', 9))
    can(0, 0, .6 + h, 1.25, .25, hull('dark', .6), .85)
    can(0, 0, .85 + h, .7, .2, hull('mid', .6), .7)
    octo(0, 0, 1.03 + h, .2, .16, glow('red', 5), bevel=0)
    for a, x, y in around(1 + look, 1.62, QUARTER if look > 1 else 2.3):
        box(x, y, FLOOR, .36, .36, 1.0 + .2 * look, hull('mid'), .8, turn=a)
        box(x, y, 1.27 + .2 * look, .42, .42, .14, hull('ink', 9), turn=a)
        box(x, y, 1.41 + .2 * look, .2, .2, .12, glow('red', 4), bevel=0, turn=a)


@building(18, 'blue')
def embassy(look):
    """A white rotunda with columns, a golden dome and flags."""
    can(0, 0, FLOOR, 1.5, .16, hull('white', 1), .97)
    can(0, 0, .43, 1.32, .14, hull('light', 1), .97)
    h = .65 + .15 * look
    can(0, 0, .57, .78, h, hull('blue', .8))
    for a, x, y in around(12, 1.08):
        can(x, y, .57, .1, h, hull('white', 9), sides=14)
    can(0, 0, .57 + h, 1.25, .2, hull('white', 1))
    can(0, 0, .77 + h, 1.1, .05, glow('blue', 3), bevel=0)
    ball(0, 0, .78 + h, .92, hull('gold' if look == 3 else 'blue', 1.5, .25, .5), .78)
    can(0, 0, 1.45 + h, .13, .2, hull('gold', 9))
    mast(0, 0, 1.6 + h, .45, 'gold')
    for k, (x, y) in enumerate([(1.35, -1.35), (-1.45, -1.3), (1.45, 1.3)][:look]):
        rod((x, y, FLOOR), (x, y, 1.9), .035, hull('light', 9))
        box(x + .24, y + .0, 1.45, .46, .03, .36, hull(['orange', 'blue', 'green'][k], 9, lines=False), 1, .005, QUARTER)


# ---------------------------------------------------------------- science
@building(20, 'green')
def academy(look):
    """A glass dome, a telescope dish, and rings like an atom."""
    r = .95 + .07 * look
    can(-.2, .2, FLOOR, r + .2, .5, hull('light'), .95)
    can(-.2, .2, .76, r + .1, .08, glow('green', 2.4), bevel=0)
    can(-.2, .2, .84, r + .14, .12, hull('mid'))
    ball(-.2, .2, .92, r, glass('#1E8FB8', .28), .92)
    for k in range(3):
        ring(-.2, .2, .94, r + .01, .035, hull('light', .5), (math.pi / 2, 0, k * math.pi / 3 + .2))
    if look >= 2:
        for k in range(look):
            ring(-.2, .2, 1.35, r + .28, .035, glow('green', 4), (math.radians(70), math.radians(-25 + 50 * k), .6 + k))
    can(-.2, .2, .84 + r, .2, .16, hull('gold' if look == 3 else 'accent'))
    mast(-.2, .2, .95 + r, .6, 'green')
    box(1.15, -1.0, FLOOR, .75, .75, .8, hull('mid'), .85)
    bowl(1.15, -1.0, 1.3, .55, hull('light', .6), math.radians(48), math.radians(-18))
    rod((1.15, -1, 1.05), (1.3, -1.38, 1.72), .025, hull('dark'))
    ball(1.3, -1.38, 1.72, .07, glow('orange', 5))
    windows(-.65, -1.02, .45, True, 4, 'green')
    box(-1.3, -1.25, FLOOR, .5, .5, .4 + .1 * look, hull('dark'), .85)
    box(-1.3, -1.25, .67 + .1 * look, .3, .3, .06, glow('green', 3), bevel=0)


@building(21, 'green')
def clone_centre(look):
    """Tubes in which somebody is growing."""
    octo(0, 0, FLOOR, 1.5, .25, hull('white', 1), .95)
    h = .85 + .15 * look
    for a, x, y in around(3 + look, 1.02, -QUARTER):
        can(x, y, .5, .36, .16, hull('dark', 9))
        can(x, y, .66, .28, h, glass('#18A868', .65), bevel=0)
        can(x, y, .8, .09, h * .45, glow('#D8FFE8', 1.3), .8, .02, 12)
        ball(x, y, .86 + h * .5, .1, glow('#D8FFE8', 1.3))
        can(x, y, .66 + h, .34, .2, hull('light', 9), .7)
        rod((x, y, .8 + h), (0, 0, 1.2 + h), .05, hull('green', 9))
    octo(0, 0, .5, .42, .75 + h, hull('light', .5), .75)
    ball(0, 0, 1.3 + h, .26, glow('green', 2.6))
    if look == 3:
        ring(0, 0, 1.3 + h, .45, .05, hull('gold', 9))


@building(26, 'cyan')
def teleport_site(look):
    """A standing gate with a whirl of light in it."""
    gate(1.15 + .08 * look, 'light', 'cyan', look)


def gate(r, paint, light, pylons=2):
    """A ring on its edge, open towards the viewer's left."""
    z = FLOOR + r + .12
    octo(0, 0, FLOOR, 1.1, .2, hull('dark'), .9)
    ring(0, 0, z, r, .17, hull(paint, .5), (math.pi / 2, 0, 0))
    ring(0, -.08, z, r - .12, .045, glow(light, 4), (math.pi / 2, 0, 0))
    for a, x, y in around(8, r, math.pi / 8):
        block = box(0, 0, -.17, .3, .46, .34, hull('accent', 9), 1, .02)
        block.location, block.rotation_euler = (x, 0, z + y), (0, -a, 0)
    whirl = can(0, 0, -.01, r - .14, .02, swirl(light), bevel=0)
    whirl.location, whirl.rotation_euler = (0, 0, z), (math.pi / 2, 0, 0)
    for s in (-1, 1):
        box(s * (r + .12), 0, FLOOR, .5, .7, .8, hull('mid'), .7)
        if pylons > 1:
            mast(s * (r + .3), -.5, FLOOR, 1.0, light)


def swirl(light):
    return plasma(*{'cyan': ('#0A3CB8', '#28B8FF'), 'purple': ('#3A0A90', '#A050FF')}[light], 1.2)


# ---------------------------------------------------------------- leisure
@building(25, 'pink')
def bar(look):
    """A round diner with a giant glass on its roof."""
    can(0, 0, FLOOR, 1.45, .12, hull('dark', 1))
    can(0, 0, .38, 1.25, .62, hull('purple', .8))
    for a, x, y in around(16, 1.25):
        box(x, y, .55, .04, .3, .26, glow('gold', 1.8), bevel=0, turn=a)
    can(0, 0, 1.0, 1.42, .16, hull('pink', 9), .95)
    can(0, 0, 1.04, 1.44, .05, glow('pink', 4), bevel=0)
    can(0, 0, 1.15, 1.0, .18, hull('light', .8), .8)
    if look >= 2:
        ring(0, 0, 1.42, .85, .05, glow('cyan', 4))
    z = 1.3                                            # the glass
    can(0, 0, z, .32, .06, hull('white', 9))
    can(0, 0, z, .05, .45, hull('white', 9), sides=12)
    prism(ngon(0, 0, .06, 24), z + .42, z + 1.0 + .08 * look, glass('#FF58B8', 1.0), 9.5 + look, 0, smooth=True)
    ball(.3, -.2, z + 1.08 + .08 * look, .14, glow('green', 2))
    rod((.1, 0, z + .6), (.75, .2, z + 1.7), .03, glow('gold', 2))


@building(28, 'gold')
def activity_centre(look):
    """A stage with a golden cup, fireworks ready."""
    for k in range(3):
        can(0, 0, FLOOR + .16 * k, 1.5 - .28 * k, .16, hull('purple' if k % 2 else 'white', 1), .98)
        can(0, 0, .4 + .16 * k, 1.46 - .28 * k, .04, glow('pink' if k % 2 else 'gold', 3), bevel=0)
    cup(.75, .75 + .08 * look)
    for a, x, y in around(3 + look, 1.5, .5):
        rod((x, y, FLOOR), (x * 1.02, y * 1.02, 1.3), .07, hull(['red', 'blue', 'green', 'orange', 'pink', 'teal'][int(a)], 9))
        ball(x * 1.02, y * 1.02, 1.36, .11, glow('gold', 4))


def cup(z, s):
    gold = hull('gold', 9, .22, .7, 1, False)
    can(0, 0, z, .42 * s, .16, hull('dark', 9))
    can(0, 0, z + .16, .3 * s, .1, gold)
    can(0, 0, z + .2, .1 * s, .45 * s, gold)
    prism(ngon(0, 0, .2 * s, 28), z + .55 * s, z + 1.35 * s, gold, 3, .02, smooth=True)
    can(0, 0, z + 1.33 * s, .5 * s, .04, glow('gold', 3), bevel=0)
    for side in (-1, 1):
        ring(side * .45 * s, side * .45 * s, z + 1.0 * s, .24 * s, .055, gold, (math.pi / 2, 0, QUARTER))
