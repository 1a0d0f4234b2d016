"""The opening story: the Kettle and her crew, Old Faithful, the hold inside and outside, a cradle.

What flies is seen from its left side: its nose points to -x, the camera looks along +y from a little above.
"""
import math

import ground
import kit
import people
import ships
import space
from kit import around, ball, box, can, dice, glow, hull, mesh, octo, plain, ring, rod
from people import on_face, shell


# ---------------------------------------------------------------- shapes
def lathe(profile, paint, x=0.0, y=0.0, z=0.0, sides=56):
    """Something turned: its outline as radius and height, from below."""
    points = [(x + r * math.cos(a), y + r * math.sin(a), z + h) for r, h in profile for a in (2 * math.pi * i / sides for i in range(sides))]
    faces = [(j * sides + i, j * sides + (i + 1) % sides, (j + 1) * sides + (i + 1) % sides, (j + 1) * sides + i) for j in range(len(profile) - 1) for i in range(sides)]
    return mesh(points, faces + [tuple(range(sides - 1, -1, -1)), tuple(range((len(profile) - 1) * sides, len(profile) * sides))], paint, 0, True)


def loft(sections, paint, bevel=.03):
    """A hull along x. sections: x, half its width, foot and top there; its edges are cut."""
    points, n = [], 8
    for x, w, low, high in sections:
        c = min(w, (high - low) / 2) * .5
        points += [(x, a, b) for a, b in ((-w + c, low), (w - c, low), (w, low + c), (w, high - c), (w - c, high), (-w + c, high), (-w, high - c), (-w, low + c))]
    faces = [(j * n + i, (j + 1) * n + i, (j + 1) * n + (i + 1) % n, j * n + (i + 1) % n) for j in range(len(sections) - 1) for i in range(n)]
    return mesh(points, faces + [tuple(range(n)), tuple(range(len(points) - 1, len(points) - n - 1, -1))], paint, bevel)


def curve(points, radii, paint, sides=16):
    for (a, b), (r, q) in zip(zip(points, points[1:]), zip(radii, radii[1:])):
        rod(a, b, r, paint, sides, q)
        ball(*b, q * .995, paint)


def crate(x, y, z, size, colour, turn=0.0):
    """One of the 400: a body, two straps, a label."""
    before = kit.things()
    box(0, 0, 0, 1, 1, .86, hull(colour, 9, lines=False), .98, .05)
    for s in (-1, 1):
        box(s * .3, 0, -.01, .12, 1.03, .89, plain('dark'), .98, .01)
    box(0, -.505, .26, .4, .03, .34, plain('#F4E8C8', .8, 0), 1, .005)
    kit.move_all(before, (x, y, z), size, turn)


# ---------------------------------------------------------------- the Kettle
ENAMEL, BAND = '#E9EEF4', 'accent'


def kettle():
    """Lid, handle, spout: what flies on when the hold is dropped."""
    lathe([(1.2, -.1), (1.62, 0), (1.66, .12), (1.66, .5), (1.6, .8), (1.46, 1.1), (1.26, 1.36), (1.02, 1.56)], hull(ENAMEL, 1.1))
    lathe([(1.675, .14), (1.69, .18), (1.69, .34), (1.675, .38)], plain(BAND))
    for a, x, y in around(26, 1.69, .08):
        if y < 0 and not -.5 < x < .62:
            ball(x, y, .26, .07, glow('gold', 3))
    lathe([(1.06, 1.52), (1.1, 1.58), (1.02, 1.66), (.74, 1.86), (.4, 1.97), (.1, 2.0)], plain(BAND))        # the lid
    lathe([(.1, 1.98), (.1, 2.08), (.22, 2.16), (.24, 2.28), (.14, 2.38), (.03, 2.4)], plain('gold'))
    arch = [(1.5 * math.cos(a), 0, .95 + 2.35 * math.sin(a)) for a in (math.pi * k / 20 for k in range(21))]
    curve(arch, [.085] * 21, plain('gold'), 12)
    curve(arch[7:14], [.14, .17, .18, .18, .18, .17, .14], plain('brown', .6, 0))
    way = [(-1.4, 0, .42), (-1.85, 0, .6), (-2.2, 0, .98), (-2.42, 0, 1.42), (-2.72, 0, 1.7)]
    curve(way, [.44, .36, .28, .23, .21], hull(ENAMEL, 9))
    rod(way[-1], (-2.84, 0, 1.8), .27, plain('gold'), 24, .29)
    rod((-2.83, 0, 1.79), (-2.85, 0, 1.81), .2, glow('orange', 2.4), 24)
    for z, r in ((.55, .34), (1.05, .25)):                               # the engine, under the handle's foot
        rod((1.35, 0, z), (2.0, 0, z + .02), r, plain('mid'), 24, r * 1.2)
        rod((1.95, 0, z + .02), (2.06, 0, z + .02), r * 1.22, plain('dark'), 24)
        rod((2.05, 0, z + .02), (2.08, 0, z + .02), r * .95, glow('cyan', 4), 24)
    x, y, z = .06, -1.5, .84                                              # the window with the laundry
    rod((x, y + .2, z - .05), (x, y - .04, z + .02), .47, plain('gold'), 40)
    rod((x, y, z), (x, y - .06, z + .02), .38, glow('#FFD890', 1.25), 40)
    box(x, y - .1, z + .2, .7, .02, .015, plain('ink'), bevel=0)
    for dx, w, h, colour in ((-.2, .13, .24, 'red'), (-.02, .16, .17, 'blue'), (.19, .12, .28, 'white')):
        box(x + dx, y - .1, z + .2 - h, w, .02, h, plain(colour, .9, 0), .85, 0)
    octo(.95, -.72, 1.2, .3, .2, plain('dark'))                           # the one gun that works
    ball(.95, -.72, 1.42, .24, plain(BAND))
    rod((1.05, -.8, 1.5), (1.62, -.95, 1.98), .07, plain('mid'), 12)


def hold(net=True):
    """Her belly: a round basket full of boxes."""
    lathe([(.1, -1.72), (.72, -1.7), (1.06, -1.56), (1.32, -1.3), (1.42, -1.1), (1.36, -1.06), (.3, -1.1)], hull('mid', .8))
    lathe([(1.33, -1.3), (1.36, -1.28), (1.43, -1.14), (1.41, -1.12)], plain(BAND))
    lathe([(1.3, -.16), (1.6, -.14), (1.62, .04), (1.3, .06)], hull('light', .8))
    roll, tints = dice(5), ['#B8834E', '#C8925A', '#A87444', '#5C86C8', '#B8834E', '#D09858', '#4E9A86']
    for level in range(2):
        for k, (a, x, y) in enumerate(around(10, 1.1 + .1 * level, .25 + .31 * level)):
            crate(x, y, -1.1 + .5 * level, .56, tints[(k * 3 + level) % 7], a + 1.57 + roll.uniform(-.12, .12))
    if net:
        cord = plain('#E8DCC0', .9, 0)
        for a, x, y in around(12, 1, .1):
            curve([(x * 1.4, y * 1.4, -1.1), (x * 1.53, y * 1.53, -.62), (x * 1.58, y * 1.58, -.1)], [.022] * 3, cord, 6)
        ring(0, 0, -.6, 1.545, .022, cord)


def beside(width, height, unit, lift, middle=0.0):
    """The light and the camera of what flies past."""
    kit.sun((-.7, -.8, 1.1), 3.8, '#FFF0DC', 5, True)
    kit.sun((.9, .5, .5), 3.4, '#FF6AC8', 6)
    kit.sun((-.4, .3, -1), 1.6, '#4F8CFF', 8)
    kit.camera((-.22, -1, .3), width, height, unit, lift, (middle, 0, 0))


def kettle_shot(part):
    """Both parts lie over each other as they fly together: 420 by 380 points."""
    kit.clear()
    dict(top=kettle, hold=hold)[part]()
    beside(420, 400, 70, .78, -.35)


# ---------------------------------------------------------------- Old Faithful
def old_faithful():
    """Rust, teeth, and guns that somebody else has paid for."""
    rust, dark, patch = hull('#8A4A34', .7, .8, .1), hull('#4E2C2E', .6, .8, .1), hull('#B06A3E', .4, .9, 0)
    loft([(-1.3, .78, -.25, .95), (-.2, 1.0, -.45, 1.15), (1.2, 1.0, -.4, 1.1), (2.2, .72, -.1, .9)], rust)
    loft([(-2.7, .26, .34, .6), (-2.3, .48, .26, .86), (-1.2, .74, .3, 1.1)], rust)                         # upper jaw
    loft([(-2.5, .2, -.62, -.4), (-2.0, .46, -.66, -.3), (-1.1, .7, -.42, .02)], dark)                      # lower jaw
    box(-1.42, 0, -.2, .5, .9, .5, glow('red', 1.6), bevel=0)
    for k in range(7):
        x, w = -2.56 + .2 * k, .2 + .075 * k
        for s in (-1, 1):
            rod((x, s * w, .32), (x - .03, s * w * 1.02, .04 if k % 2 else -.04), .07, plain('#F4EEDC', .4, 0), 7, .006)
            rod((x + .12, s * (w - .02), -.38 + .03 * k), (x + .1, s * w, -.1 + .02 * k), .06, plain('#F4EEDC', .4, 0), 7, .006)
    for s in (-1, 1):
        for k in range(3):
            box(-2.0 + .17 * k, s * (.53 + .045 * k), .66 + .05 * k, .14, .05, .07, glow('red', 5), bevel=0)
        for x, z, w, h in ((-.7, .1, .5, .36), (.1, .5, .36, .4), (.8, -.1, .6, .34), (1.5, .35, .4, .3)):
            box(x, s * 1.0, z, w, .1, h, patch, 1, .02, .04 * s)
        loft_wing = [(0, s * .9, .2), (1.5, s * .9, .2), (2.4, s * 1.7, .62), (1.6, s * 1.7, .62)]
        mesh([(x, y, z + dz) for dz in (0, .1) for x, y, z in loft_wing], [(3, 2, 1, 0), (4, 5, 6, 7), (0, 1, 5, 4), (1, 2, 6, 5), (2, 3, 7, 6), (3, 0, 4, 7)], dark)
    for k in range(7):                                                    # the crest that Rasp wears too
        x = -1.0 + .45 * k
        rod((x, 0, 1.05), (x + .3, 0, 1.62 - .05 * abs(k - 2)), .13, plain('red'), 5, .006)
    for y in (-.42, .42):
        for z in (.15, .62):
            rod((2.0, y, z), (2.5, y, z), .24, plain('dark'), 20, .3)
            rod((2.48, y, z), (2.53, y, z), .24, glow('orange', 4), 20)
    white, clean = plain('white', .15, .1), plain('#DCE8F4', .15, .1)
    for x, z, size in ((-.75, 1.02, 1.0), (.35, 1.14, 1.15)):             # spotless
        can(x, -.45, z, .34 * size, .14, clean)
        ball(x, -.45, z + .22, .3 * size, white, .8)
        for s in (-1, 1):
            rod((x - .1, -.45 + s * .12, z + .26), (x - 1.15 * size, -.45 + s * .12, z + .2), .06 * size, white, 14)
            rod((x - 1.12 * size, -.45 + s * .12, z + .2), (x - 1.24 * size, -.45 + s * .12, z + .195), .085 * size, glow('cyan', 3), 14)
    for k in range(2):
        rod((-.4 + .75 * k, -1.12, -.12), (.35 + .75 * k, -1.12, -.06), .17, white, 20)
        rod((-.43 + .75 * k, -1.12, -.125), (-.4 + .75 * k, -1.12, -.12), .12, glow('red', 3), 20)
    rod((-1.35, -.25, -.72), (.4, -.25, -.66), .17, white, 24)            # the laser under her chin
    rod((-1.5, -.25, -.725), (-1.3, -.25, -.72), .22, clean, 24)
    rod((-1.53, -.25, -.726), (-1.5, -.25, -.725), .15, glow('pink', 4), 24)
    ring(-.7, -.25, -.7, .2, .03, glow('pink', 3), (0, math.pi / 2, 0))


def enemy_shot():
    kit.clear()
    old_faithful()
    beside(420, 320, 74, .35)


def patched_ship():
    """The parents' way back: a small ship mended with lids of boxes. It comes towards the viewer's left."""
    kit.clear()
    ships.interceptor(3)
    for x, y, z, colour, turn in ((.62, -.2, .33, '#B8834E', .2), (-.66, -.12, .33, '#5C86C8', -.3), (.05, -.25, .5, '#C8925A', .5), (-.2, .2, .47, '#B8834E', 1.1)):
        box(x, y, z, .4, .32, .05, plain(colour, .8, 0), 1, .01, turn)
        for s in (-1, 1):
            ball(x + s * .13, y, z + .06, .03, plain('ink'))
    kit.sun((-1, -.1, 1.3), 4.2, '#FFF0DC', 3, True)
    kit.sun((.9, -.7, .45), 1.5, '#4FA8FF', 5)
    kit.camera((-.62, -.75, .95), 220, 190, 70, 0, (0, -.1, .25))


def gate():
    """The Star Gate's ring from before it, so that it can turn: 400 by 400 points."""
    kit.clear()
    flat = (math.pi / 2, 0, 0)
    ring(0, 0, 0, 2, .26, hull('light', .6), flat)
    for r, colour in ((1.72, 'cyan'), (2.27, 'purple')):
        ring(0, -.1, 0, r, .035, glow(colour, 3), flat)
    for k in range(12):
        a = math.pi * k / 6
        stud = box(0, 0, 0, .62 if k % 3 else .8, .66, .5 if k % 3 else .58, hull('accent' if k % 3 == 0 else 'mid', 9), .8, .04)
        stud.location, stud.rotation_euler = (1.98 * math.cos(a), 0, 1.98 * math.sin(a)), (0, math.pi / 2 - a, 0)
        ball(2.1 * math.cos(a), -.42, 2.1 * math.sin(a), .09, glow('cyan' if k % 3 else 'gold', 4))
    kit.sun((-.7, -1, .9), 3.8, '#FFF0DC', 5, True)
    kit.sun((.9, -.2, -.3), 2, '#A45CFF', 6)
    kit.camera((0, -1, 0), 400, 400, 76)


# ---------------------------------------------------------------- who speaks
def captain():
    navy = '#34508E'
    people.helmet(navy, 'gold', 'gold', '#A85A10', '#FFC858', False)
    rod((.92, .1, .1), (1.0, .22, .95), .035, plain('light'))
    curve([(-.92, .1, .1), (-.96, .17, .48), (-1.26, .2, .62)], [.035] * 3, plain('light'))                 # bent in some storm
    for s in (-1, 1):                                                     # the moustache
        way = [on_face(s * q, -29 - 7 * math.sin(q / 14) + (q > 40) * (q - 40) * .9, 1.02 - q * .0012) for q in (1, 10, 20, 30, 40, 48, 54)]
        curve(way, [.085, .12, .125, .105, .08, .05, .02], plain('gold', .25, .6))
    people.jacket(navy, '#EADFC6', 'gold')


def navigator(bundle=False):
    people.sleek('#1E9AA8', 'white', 'gold', '#0A4A60', '#58F0E0', '#DDE6F0')
    rod((-.86, -.42, .16), (-.98, .42, .4), .042, plain('gold'), 6)       # the pencil
    rod((-.86, -.42, .16), (-.835, -.54, .125), .042, plain('#E8DCC0'), 6, .006)
    people.plates('#1E9AA8', 'white', 'gold')
    if bundle:
        cloth = plain('#F4ECDC', .95, 0)
        ball(-.12, -1.0, -2.45, .62, cloth, (1.35, .8, .85))
        ball(.52, -1.02, -2.62, .4, cloth, (1.2, .8, .8))
        curve([(-1.3, -.5, -2.5), (-.7, -1.35, -2.95), (.5, -1.45, -2.85), (1.05, -.95, -2.6)], [.24, .23, .21, .17], plain('#1E9AA8'))
        head = kit.things()
        newborn(True)
        kit.move_all(head, (-.42, -1.12, -1.93), .44, math.pi + .5)
        for k in range(5):
            ball(-.86 + .2 * k, -1.3 - .1 * math.sin(k * .8), -2.2 - .05 * math.sin(k * .8), .15, cloth)


def rasp():
    people.raider('#5A2230', '#2A2A38', 'red', 1)
    people.spikes('#5A2230', '#8A8FA0', 'red')


def thimble():
    cream, brass = '#EFE4C8', '#D8A648'
    people.screen(cream, brass, 'cyan')
    cap = plain('#C4CEDC', .25, .7)
    lathe([(.56, .7), (.6, .72), (.6, .8), (.55, .82), (.47, 1.3), (.43, 1.38), (.34, 1.43), (.05, 1.45)], cap, -.16, .1)
    lathe([(.61, .72), (.63, .76), (.61, .8)], plain('gold'), -.16, .1)
    for row in range(4):                                                  # its dimples
        r, z = .545 - .021 * row, .9 + .115 * row
        for a, x, y in around(18, r, .17 * (row % 2)):
            ball(x - .16, y + .1, z, .032, plain('#66748C'))
    people.armour(cream, brass, 'cyan')


def newborn(behind=False):
    """A very small round helmet."""
    ball(0, .04, 0, .8, plain('white', .3, .1), (.95, 1, 1.02))
    if not behind:
        shell(-58, 58, -22, 26, .86, people.visor('#0C6CB8', '#58E8FF'), .05, cut=7)
    for s in (-1, 1):
        rod((s * .74, .05, -.05), (s * .9, .05, -.05), .2, plain('gold'), 24)
        rod((s * .88, .05, -.05), (s * .93, .05, -.05), .1, glow('cyan', 3), 16)
    rod((0, .05, .8), (0, .05, 1.02), .03, plain('light'))
    ball(0, .05, 1.05, .08, glow('gold', 4))


def boy():
    people.helmet('#D4DEEC', 'accent', 'cyan', '#0C4CB8', '#2CC0FF')


def girl():
    people.sleek('#C83A78', 'white', 'pink', '#0A5A70', '#48FFE0')


SPEAKERS = dict(captain=(captain, '#FFC27A', .03), navigator=(navigator, '#FF9A3A', .05), mother=(lambda: navigator(True), '#FFFFFF', .05), rasp=(rasp, '#FF5A4A', -.02), thimble=(thimble, '#7AD8FF', 0))


def speaker(name):
    """Head and chest, 340 by 400 points as other people."""
    draw, below, lift = SPEAKERS[name]
    kit.clear()
    draw()
    kit.sun((-.75, -1, .95), 2.6 if name == 'navigator' else 3.6, '#FFF0DC', 6, True)
    kit.sun((1, .55, .35), 5, '#3F9CFF', 6)
    kit.sun((-1, .8, .5), 2, '#FF9A5A', 6)
    kit.sun((.1, -.8, -1), 2.6 if name == 'navigator' else .7, below, 8)
    k = 1.5 if name == 'thimble' else 1.2
    unit = 79 if name in ('rasp', 'thimble') else 86
    kit.camera((.42, -1, .10), 340 * k, 400 * k, unit * k, -.62 + lift + (.1 if name == 'thimble' else 0))


def head(name):
    """A helmet alone, 150 by 150 points."""
    kit.clear()
    dict(boy=boy, girl=girl, new=newborn)[name]()
    kit.sun((-.75, -1, .95), 3.6, '#FFF0DC', 6, True)
    kit.sun((1, .55, .35), 4, '#3F9CFF', 6)
    kit.camera((.3, -1, .12), 150, 150, 54 if name != 'girl' else 48, .04 if name != 'girl' else -.26)


def cradle(name=''):
    """The lid of a pot on its back, on rockers, with a blanket: 240 by 220 points. name: whose helmet looks out."""
    kit.clear()
    lathe([(.1, -.1), (.5, -.06), (1.1, .18), (1.5, .55), (1.56, .6), (1.5, .62), (1.4, .5), (.9, .2), (.1, .1)], hull('accent', 9, .3, .4, 1, False))
    ring(0, 0, .6, 1.54, .055, plain('gold'))
    for s in (-1, 1):
        curve([(1.25 * math.sin(a), s * .5, .62 - 1.25 * math.cos(a)) for a in (-.95, -.6, -.3, 0, .3, .6, .95)], [.07] * 7, plain('brown', .6, 0))
    cloth, other = plain('#F4ECDC', .95, 0), plain('#58A8D8', .95, 0)
    ball(0, .1, .42, 1.32, cloth, (1, 1, .36))
    ball(.1, -.35, .5, 1.1, other, (1.05, .8, .42))
    for k in range(8):
        ball(-.98 + .28 * k, -.35 - .38 * math.sin(k * .45), .82 - .02 * abs(k - 3.5), .16, cloth)
    if name:
        before = kit.things()
        dict(boy=boy, girl=girl, new=newborn)[name]()
        kit.move_all(before, (0, .12, 1.28), .78)
    kit.sun((-.75, -1, 1.2), 3.6, '#FFE8C8', 6, True)
    kit.sun((1, .55, .35), 2.4, '#FF9A5A', 6)
    kit.camera((.12, -1, .3), 240, 220, 62, .72)


def parcel(state):
    """A box as it stands on the ground, 130 by 130 points."""
    kit.clear()
    if state == 'closed':
        crate(0, 0, 0, 1.7, '#B8834E', .45)
    else:
        box(0, 0, 0, 1.7, 1.7, .08, plain('#8A5E38', .8, 0), 1, .02, .45)
        for k in range(4):                                                # its sides lie around it
            a = .45 + math.pi / 2 * k
            box(1.5 * math.cos(a), 1.5 * math.sin(a), .02, 1.3, 1.6, .08, plain('#B8834E', .8, 0), 1, .02, a)
    kit.sun((-.6, -.8, 1.1), 3.8, '#FFF0DC', 5, True)
    kit.sun((.9, .4, .4), 1.8, '#4FA8FF', 6)
    kit.camera((.1, -1, .5), 130, 110 if state == 'closed' else 80, 42 if state == 'closed' else 25, .72 if state == 'closed' else 0)


def inside_of(outline, x, z):
    odd = False
    for (ax, az), (bx, bz) in zip(outline, outline[1:] + outline[:1]):
        odd ^= (az > z) != (bz > z) and x < (bx - ax) * (z - az) / (bz - az) + ax
    return odd


LAUNDRY = dict(                   # its right half; its two colours; where the second one is
    shirt=([(0, .72), (.22, .84), (.55, .78), (1.25, .34), (1.02, -.12), (.7, .1), (.64, -.95), (0, -1)], '#D8434E', '#F4ECDC', lambda x, z: abs(x) < .05 or abs(z - .1) < .09 and abs(x) < .68),
    pants=([(0, .72), (.85, .72), (1.02, -.95), (.3, -1), (.12, -.15), (0, -.1)], '#F4ECDC', '#D8434E', lambda x, z: z > .56 or ((x * 2.1 + round(z * 2.1) % 2 / 2) % 1 - .5) ** 2 + ((z * 2.1 + .5) % 1 - .5) ** 2 < .075),
    towel=([(0, .8), (1.2, .8), (1.25, -.85), (0, -.9)], '#2F86C8', '#F4ECDC', lambda x, z: (z * 2.6) % 1 < .42))


def laundry(what):
    """What opens when there is no parachute, full of air: 130 by 110 points."""
    kit.clear()
    half, first, second, other = LAUNDRY[what]
    outline, step = ships.mirrored(half), .035
    spots = [(x * step, z * step) for z in range(-32, 28) for x in range(-38, 39)]
    for colour, wanted in ((first, False), (second, True)):
        faces = [(n, n + 1, n + 78, n + 77) for n, (x, z) in enumerate(spots[:-78])
                 if x < 37.5 * step and inside_of(outline, x + step / 2, z + step / 2) and bool(other(x + step / 2, z + step / 2)) == wanted]
        cloth = mesh([(x, .42 * x * x + .3 * z * z + .05 * math.sin(x * 9), z + .1 * x * x) for x, z in spots], faces, plain(colour, .95, 0), 0, True)
        thick = cloth.modifiers.new('thick', 'SOLIDIFY')
        thick.thickness = .05
    kit.sun((-.6, -1, .9), 3.6, '#FFF0DC', 6, True)
    kit.sun((.9, -.3, .2), 1.4, '#6FA8FF', 8)
    kit.camera((.05, -1, .1), 130, 110, 46, -.05)


# ---------------------------------------------------------------- where it happens
def crater():
    """The ground on which the hold has come down, with hills around it; the sky is left clear. 640 by 860 points at 1.5 pixels."""
    kit.clear(foot=.7)
    np, q = ground.np, ground.np.arange(-46, 46, .16)
    x, y = np.meshgrid(q, q, indexing='ij')
    far, wild = np.hypot(x, y), ground.fractal(x * .5, y * .5, 5, 1)
    here = np.hypot(x, (y - 1) * 1.08) * (.9 + .2 * ground.fractal(x * .35, y * .35, 3, 4))
    z = .5 * (wild - .5) + 18 * np.clip(far / 46 - .42, 0, 1) * ground.fractal(x * .12, y * .12, 5, 8) ** 2
    z += (1.5 + 1.2 * wild) * np.exp(-((here - 7.6) / np.where(here < 7.6, .9, 1.9)) ** 2) - .9 * np.clip((7.2 - here) / 2, 0, 1)      # where it came down
    ground.grid('crater', x, y, z, ground.rock_paint())
    roll = dice(14)
    for cx, cy, colour in ((-10.5, 10, 'purple'), (12, 13, 'cyan'), (-14, 18, 'purple'), (11, 1, 'purple'), (-10, -4, 'cyan'), (6, 19, 'purple')):
        ground.cluster(roll, cx, cy, colour, 1.6)
    for k in range(26):
        a, out = 2 * math.pi * k / 26 + roll.uniform(-.1, .1), roll.uniform(8.5, 14)
        space.rock(out * math.cos(a), 1 + out * math.sin(a), 0, roll.uniform(.15, .5), '#7A5262', k % 9, 1.1)
    kit.sun((-.7, -.45, .8), 5.2, '#FFD8B0', 4, True)
    kit.sun((.5, 1, .35), 2.4, '#4FA8FF', 6)
    kit.eye((0, -21, 12.5), (0, 2, .3), 45, 480, 645)


def inside():
    """In the hold: boxes to the roof, a pot of soup, box 212 in the middle. 640 by 1136 points at 1.5 pixels."""
    kit.clear()
    box(0, -2, -.3, 15, 30, .3, hull('#5A5068', 1.3), 1, 0)
    wall = hull('#54607E', 1.1)
    for k in range(15):                                                   # a round wall of plates
        a, b = math.pi * (k + .5) / 15, math.pi * k / 15
        for angle, r, wide, paint in ((a, 7, 1.62, wall), (b, 6.9, .22, hull('#7A88A8', 9))):
            panel = box(0, 0, 0, wide, .3 if wide > 1 else .5, 16, paint, 1, .03)
            panel.location, panel.rotation_euler = (r * math.cos(angle), 3.6 + (r - 1) * math.sin(angle), 0), (0, 0, angle + math.pi / 2)
    roll, tints = dice(8), ['#B8834E', '#C8925A', '#A87444', '#5C86C8', '#D09858', '#4E9A86', '#B86A5A']
    stacks = [(-4.4, 6.2, 4, 1.9), (-2.3, 7.6, 3, 2.0), (0, 8.1, 2, 2.1), (2.3, 7.4, 3, 1.9), (4.5, 6.2, 4, 1.9), (-5.2, 3.6, 2, 1.8), (5.2, 3.5, 2, 1.8), (-4.6, 1.0, 1, 1.6),
              (3.55, -.6, 1, 1.6), (-3.6, -2.2, 1, 1.7), (4.9, 1.3, 2, 1.5), (-2.9, -6.2, 1, 1.9), (3.3, -5.4, 1, 1.7), (1.2, -7.6, 1, 1.2)]
    for x, y, n, size in stacks:
        for k in range(n):
            crate(x + roll.uniform(-.15, .15), y + roll.uniform(-.15, .15), k * size * .87, size, roll.choice(tints), roll.uniform(-.25, .25))
    crate(0, 1.6, 0, 2.5, '#D09858')                                      # number 212
    before = kit.things()                                                 # the pot
    lathe([(.5, 0), (.62, .06), (.66, .5), (.6, .56), (.52, .5), (.5, .42)], plain('#C8503A', .3, .3))
    can(0, 0, .38, .55, .06, glow('#E8903A', .5), bevel=0)
    for s in (-1, 1):
        ring(s * .7, 0, .38, .12, .035, plain('gold'), (math.pi / 2, 0, 0))
    rod((.15, 0, .4), (.5, .1, 1.15), .035, plain('brown', .7, 0))
    kit.move_all(before, (3.5, -.6, 1.38), 1.15)
    ring(2.9, 7.3, 9.0, 1.1, .17, plain('gold'), (math.pi / 2, 0, -.3))    # the porthole
    rod((2.9, 7.45, 9.0), (2.88, 7.38, 9.0), 1.04, glow('#8CB8E8', .4), 40)
    lamp = kit.bpy.data.lights.new('lamp', 'AREA')
    lamp.energy, lamp.size, lamp.color = 1900, 1.6, kit.linear('#FFC890')[:3]
    thing = kit.bpy.data.objects.new('lamp', lamp)
    thing.location = (0, .6, 10)
    kit.bpy.context.collection.objects.link(thing)
    kit.sun((.2, -1, .6), .7, '#8FA8FF', 20)
    kit.eye((0, -15.5, 7.6), (0, 3, 3.1), 50, 480, 852)
