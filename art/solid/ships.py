"""Ships and base defences. A ship's nose points to +y, and it is seen from above.

Each function draws its class at a tier from 1 to 7: higher tiers are larger, carry more and shine more.
"""
import math

from kit import around, ball, box, can, glass, glow, hull, octo, plasma, prism, ring, rod


def trim(tier, colour):
    """What a tier adds to the class's own colour: gold from the fifth on."""
    return 'gold' if tier >= 5 else colour


def mirrored(outline):
    return outline + [(-x, y) for x, y in reversed(outline) if abs(x) > 1e-6]


def body(half, top=.6, height=.3, pull=0.0, panels=.6):
    """The hull over the right half of an outline, nose first. pull: where its deck lies, along y."""
    outline = mirrored(half)
    prism(outline, 0, .12, hull('dark', panels), 1, .02)
    prism(outline, .12, .12 + height, hull('mid', panels), top, .02, (0, pull))
    deck = [(x * top * .9, pull + (y - pull) * top * .94) for x, y in outline]
    prism(deck, .1 + height, .17 + height, hull('light', panels), .93, .015, (0, pull))


def stripe(y, width, length, z, colour):
    box(0, y, z, width, length, .05, hull(colour, .6), 1, .01)


def wings(outline, z, paint, top=.88, thick=.1):
    for side in (1, -1):
        points = [(side * x, y) for x, y in outline]
        middle = (sum(x for x, _ in points) / len(points), sum(y for _, y in points) / len(points))
        prism(points, z, z + thick, paint, top, .015, middle)


def engines(places, y, width, colour='cyan', z=.15):
    for x in places:
        box(x, y, z, width * 1.25, .34, width * .9, hull('dark', .4), .85)
        box(x, y - .2, z + .03, width * .95, .1, width * .6, glow(colour, 5), 1, 0)


def gun(x, y, z, length=.3, width=.13):
    octo(x, y, z, width, .1, hull('dark', .3), .8, .01)
    for side in (-.3, .3):
        box(x + side * width, y + length / 2, z + .05, width * .28, length, .05, hull('mid', .3), 1, .005)


def light(x, y, z, sx, sy, colour='cyan', strength=3, turn=0):
    box(x, y, z, sx, sy, .05, glow(colour, strength), 1, 0, turn)


def cockpit(y, z, width=.16, length=.42):
    ball(0, y, z, 1, glass('#20B8F0', .9), (width, length, .14))


def interceptor(tier):
    span = 1 + .05 * tier
    body([(0, 1.35), (.2, .6), (.34, 0), (.34, -.8), (0, -.9)])
    cockpit(.42, .44, .13, .34)
    wings([(.3, .3), (.75 * span, .05), (1.12 * span, .35), (1.3 * span, .3), (1.15 * span, -.65), (.3, -.78)], .06, hull('mid', .4))
    wings([(.42, .05), (1.0 * span, .05), (1.02 * span, -.45), (.42, -.6)], .16, hull('orange', .4))
    engines((-.24, .24), -.88, .24 + .01 * tier)
    for side in (1, -1):
        light(side * .72 * span, -.52, .26, .5, .05, 'orange', 4)
        if tier >= 2:
            box(side * 1.22 * span, .1, .12, .12, .9, .14, hull('light', .4), .8)
            box(side * 1.22 * span, .68, .16, .05, .36 + .05 * tier, .05, hull('ink'), 1, .005)
        if tier >= 3:
            box(side * .62, .3, .2, .1, .5, .1, hull('dark', .3), .8)
            light(side * .62, .56, .24, .05, .08, 'red', 5)
        if tier >= 4:
            prism([(side * .2, -.5), (side * .72, -1.15), (side * .62, -1.25), (side * .16, -.9)], .34, .42, hull(trim(tier, 'orange'), .4), .9, .01, (side * .4, -.95))
        if tier >= 6:
            box(side * .9 * span, -.2, .26, .16, .6, .12, hull('gold', .3), .7)
            light(side * 1.22 * span, -.2, .28, .06, .5, 'orange', 4)
    if tier >= 5:
        stripe(0, .2, .6, .47, 'gold')
    if tier >= 7:
        engines((0,), -1.0, .3, 'orange', .3)
        wings([(.3, .75), (.75, .45), (.7, .3), (.3, .4)], .2, hull('gold', .4))


def frigate(tier):
    long = 1 + .03 * tier
    body([(0, 1.8 * long), (.16, 1.72 * long), (.36, .9), (.36, -.2), (.62, -.5), (.62, -1.3), (0, -1.45)], .66)
    stripe(1.1, .36, .14, .44, 'green')
    wings([(.36, .95), (.7 + .04 * tier, .7), (.72 + .04 * tier, -.15), (.36, -.3)], .04, hull('green', .4))
    box(0, -.75, .46, .46, .9, .2, hull('green', .4), .72)
    cockpit(-.55, .66, .11, .2)
    engines((-.38, 0, .38), -1.4, .3, 'cyan' if tier < 6 else 'green')
    gun(0, .75, .46, .36, .15)
    for side in (1, -1):
        light(side * .68, .28, .14, .05, .7, 'green', 3)
        if tier >= 2:
            gun(side * .44, -.75, .36, .28, .12)
        if tier >= 4:      # torpedo tubes
            can(side * .82, .2, .1, .1, .1, hull('dark', .3), 1, .01)
            box(side * .84, .45, .1, .16, .9, .16, hull(trim(tier, 'light'), .3), .8)
            light(side * .84, .93, .15, .08, .06, 'red', 5)
    if tier >= 3:
        gun(0, .2, .46, .36, .15)
    if tier >= 5:
        wings([(.6, -.7), (1.0, -1.1), (1.0, -1.45), (.6, -1.25)], .06, hull('gold', .4))
    if tier >= 6:
        ring(0, -.75, .68, .3, .03, glow('green', 3))
    if tier >= 7:
        box(0, -1.0, .64, .26, .4, .2, hull('gold', .3), .7)


def cruiser(tier):
    body([(0, 2.45), (.25, 1.95), (.44, 1.3), (.52, .6), (.52, -.5), (.78, -.9), (.78, -1.6), (0, -1.75)], .68)
    stripe(1.3, .6, .14, .44, 'blue')
    span = 1 + .04 * tier
    wings([(.5, .7), (1.1 * span, .1), (1.28 * span, -1.3), (.7, -1.0), (.5, -.5)], .03, hull('blue', .5))
    wings([(.66, .1), (.98 * span, -.12), (1.08 * span, -.85), (.72, -.62)], .12, hull('mid', .5))
    box(0, -.45, .46, .5, 1.5, .2, hull('mid', .4), .74)
    box(0, -.75, .64, .3, .7, .2, hull('blue', .3), .7)
    cockpit(-.2, .68, .11, .18)
    engines((-.5, 0, .5), -1.7, .36)
    gun(0, 1.05, .46, .4, .18)
    for side in (1, -1):
        light(side * .4, .45, .42, .04, .9)
        light(side * 1.2 * span, -.75, .12, .05, .9)
        if tier >= 2:
            gun(side * .88, -.35, .22, .34, .14)
        if tier >= 4:      # missile racks
            for k in range(3):
                box(side * .9 * span, -.62 - .16 * k, .22, .26, .1, .1, hull(trim(tier, 'light'), .3), .8, .01)
                light(side * .9 * span, -.62 - .16 * k, .31, .08, .05, 'orange', 4)
        if tier >= 6:
            box(side * 1.25 * span, -.6, .06, .14, 1.3, .18, hull('gold', .3), .7)
    if tier >= 3:
        gun(0, .6, .46, .4, .18)
    if tier >= 5:
        wings([(.3, 1.5), (.75, 1.2), (.75, .95), (.4, 1.0)], .2, hull('gold', .4))
    if tier >= 7:
        ring(0, -.75, .86, .22, .04, glow('cyan', 4))
        engines((-.95, .95), -1.45, .26)


def destroyer(tier):
    body([(0, 2.3), (.18, 2.2), (.42, 1.3), (.95, .2), (1.2, -1.1), (1.0, -1.7), (.5, -1.9), (0, -1.9)], .66, .32, -.2)
    span = 1 + .03 * tier
    wings([(.62, .95), (1.1 * span, 1.15), (1.6 * span, -.5), (1.6 * span, -1.6), (1.15, -1.3), (.95, .2)], .02, hull('red', .5))
    box(0, -.5, .48, .8, 1.6, .2, hull('red', .4), .78)
    box(0, -.7, .66, .5, .9, .24, hull('mid', .3), .72)
    cockpit(-.3, .9, .1, .14)
    engines((-.78, -.28, .28, .78), -1.88, .42, 'orange' if tier < 6 else 'purple')
    gun(0, 1.15, .5, .44, .2)
    for side in (1, -1):
        gun(side * .55, 0, .46, .4, .17)
        light(side * 1.5 * span, -.9, .12, .05, 1.0, 'orange', 3.4, side * .03)
        if tier >= 3:
            gun(side * .72, -.7, .44, .4, .17)
        if tier >= 4:
            box(side * 1.3 * span, .2, .1, .2, 1.0, .2, hull(trim(tier, 'light'), .3), .7)
            light(side * 1.3 * span, .74, .18, .1, .06, 'orange', 5)
        if tier >= 5:
            prism([(side * .2, 2.5), (side * .36, 2.35), (side * .5, 1.2), (side * .2, 1.2)], .1, .4, hull('gold', .4), .8, .01, (side * .3, 1.6))
        if tier >= 7:
            box(side * .5, -1.3, .5, .2, .7, .4, hull('gold', .3), .6)
    if tier >= 2:
        gun(0, .62, .5, .44, .2)
        box(0, -.8, .88, .24, .44, .18, hull('light', .3), .7)
    if tier >= 6:
        light(0, 1.7, .4, .08, .7, 'purple', 4)
        ring(0, -.7, .9, .36, .035, glow('purple', 4))


# ---------------------------------------------------------------- defences of the base, seen like buildings
def foot(tier, colour):
    octo(0, 0, 0, .95 + .04 * tier, .14, hull('dark', .8), .95)
    octo(0, 0, .14, .86 + .04 * tier, .04, glow(colour, 3), 1, 0)
    octo(0, 0, .18, .84 + .04 * tier, .12, hull('mid', .8), .95)


def funnel(tier):
    """Swarm drones around a core."""
    foot(tier, 'cyan')
    octo(0, 0, .3, .4, .3, hull('light', .5), .7)
    ball(0, 0, 1.05, .3, glass('#20B8F0', .9))
    for a, x, y in around(3 + tier // 2, .78, .4):
        prism([(x + .34 * math.cos(a), y + .34 * math.sin(a)), (x - .12 * math.sin(a), y + .12 * math.cos(a)),
               (x - .2 * math.cos(a), y - .2 * math.sin(a)), (x + .12 * math.sin(a), y - .12 * math.cos(a))],
              .7, 1.5 + .04 * tier, hull(trim(tier, 'blue'), .4), .4, .02, (x, y))
        ball(x, y, .62, .08, glow('cyan', 5))


def phaser(tier):
    """A beam gun with rings around its barrel."""
    foot(tier, 'purple')
    octo(0, 0, .3, .55, .45, hull('light', .5), .8)
    tip = (.75 + .05 * tier, -.75 - .05 * tier, 1.25)
    rod((-.3, .3, .85), tip, .17, hull('mid', .4), 16)
    for k in range(1 + (tier + 1) // 2):
        q = .35 + .15 * k
        ring(-.3 + q * (tip[0] + .3), .3 + q * (tip[1] - .3), .85 + q * .4, .24, .045, hull(trim(tier, 'purple'), 9), (math.radians(75), 0, math.pi / 4))
    ball(*tip, .15, glow('purple', 5))


def blaster(tier):
    """Coils that throw lightning."""
    foot(tier, 'orange')
    for a, x, y in around(1 + (tier + 1) // 2, 0 if tier == 1 else .45, .8):
        can(x, y, .3, .2, .9, hull('mid', .4), .7)
        for k in range(4):
            ring(x, y, .45 + .2 * k, .24 - .02 * k, .05, hull(trim(tier, 'orange'), 9))
        ball(x, y, 1.38, .2, plasma('#D0480A', '#FFA030', 1.3))


def mine(tier):
    """A spiked ball, the more spikes the worse."""
    foot(tier, 'red')
    ball(0, 0, .95, .52 + .02 * tier, hull('dark', .5, .3, .5))
    ring(0, 0, .95, .55 + .02 * tier, .05, glow('red', 4))
    for lift in (0, .75, -.6):
        n = (5 + tier) if not lift else 4 + tier // 2
        for a, x, y in around(n, math.cos(lift), lift):
            z = math.sin(lift)
            rod((x * .5, y * .5, .95 + z * .5), (x * .85, y * .85, .95 + z * .85), .07, hull(trim(tier, 'red'), 9), 8, .01)


CLASSES = dict(Interceptor=interceptor, Frigate=frigate, Cruiser=cruiser, Destroyer=destroyer)
DEFENCES = dict(Funnel=funnel, Phaser=phaser, Blaster=blaster, Mine=mine)
