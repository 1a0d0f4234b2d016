"""What hangs and flies over the star map: rocks that bear resources, the aliens' nests, freighters, alien ships."""
import math

import bpy

from ground import fractal, np
from kit import (_finish, around, ball, bowl, box, can, dice, glass, glow, hull, ngon, octo, plasma, plain, prism, ring, rod)
from ships import engines, gun, light, mirrored, wings

NESTS = [('#5A4668', 'red'), ('#6A5038', 'orange'), ('#46586A', 'cyan'), ('#4A4A54', 'gold'), ('#6A3A3A', 'red'), ('#3E5A4C', 'green'), ('#2E2C44', 'purple'), ('#54303A', 'pink')]


def rock(x, y, z, r, colour='#6A4E5C', seed=1, flat=.62):
    """A piece of a broken world, its upper side nearly level."""
    bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=5, radius=1, location=(x, y, z))
    stone = bpy.context.object
    p = np.array([v.co for v in stone.data.vertices])
    k = .72 + .5 * fractal(p[:, 0] * 1.5 + 9 * seed, p[:, 1] * 1.5 + p[:, 2] * 2.1, 5, seed)
    p *= k[:, None]
    p[:, 2] = np.where(p[:, 2] > .3, .3 + (p[:, 2] - .3) * .25, p[:, 2] * 1.15)
    stone.data.vertices.foreach_set('co', p.ravel())
    stone.scale = (r, r, r * flat)
    return _finish(stone, hull(colour, 30, .9, 0, .8, False), 0, True)


def crumbs(n, seed, colour='#6A4E5C'):
    roll = dice(seed)
    for k in range(n):
        a, d = 6.28 * k / n + roll.uniform(-.4, .4), roll.uniform(1.7, 2.2)
        rock(d * math.cos(a), d * math.sin(a), roll.uniform(-.4, .5), roll.uniform(.1, .28), colour, k, .9)


# ---------------------------------------------------------------- resource points
def shard(x, y, z, r, h, low, high, lean):
    """A crystal that light falls on: each of its faces has a shade of its own."""
    for part in (prism(ngon(0, 0, r * .72, 6, .2), 0, h * .72, glass(low, .06), 1.36, 0), prism(ngon(0, 0, r * .98, 6, .2), h * .72, h, glass(high, .2), .04, 0)):
        part.location, part.rotation_euler = (x, y, z), (*lean, 0)


def gem(x, y, z, r, lean):
    """A cut diamond, its tip below."""
    for part in (prism(ngon(0, 0, r * .04, 8, .2), -r * 1.05, r * .2, glass('#1276D0', .1), 25, 0), prism(ngon(0, 0, r, 8, .2), r * .2, r * .55, glass('#2FB4F4', .05), .6, 0),
                 prism(ngon(0, 0, r * .6, 8, .2), r * .55, r * .56, glass('#8CE0FF', .12), 1, 0)):
        part.location, part.rotation_euler = (x, y, z), (*lean, 0)


def crystal_point():
    roll = dice(3)
    rock(0, 0, 0, 1.75)
    crumbs(6, 1)
    for x, y, h, r in ((0, .1, 2.3, .36), (-.7, .35, 1.5, .28), (.65, .5, 1.6, .28), (.35, -.65, 1.2, .25), (-.5, -.6, 1.1, .22), (-1.1, -.1, .8, .17), (1.1, -.2, .9, .19)):
        shard(x, y, .3, r, h, '#6A24D8', '#B46CFF', (roll.uniform(-.15, .15) - y * .25, x * .3))


def elec_point():
    """A little sun in a cage of panels."""
    ball(0, 0, .9, 1.0, plasma('#D05A08', '#FFC840', 1.3))
    ring(0, 0, .9, 1.75, .07, hull('light', 9), (.35, .2, 0))
    for a, x, y in around(6, 1.75, .2):
        z = .9 + .35 * y * .9 - .2 * x
        box(x, y, z - .05, .5, .75, .07, hull('light', 9), 1, .01, a)
        box(x, y, z + .02, .42, .66, .03, glass('#1848B8', .6), 1, 0, a)


def gas_point():
    """A cloud that is caught by a ring of pumps."""
    ball(0, 0, .9, 1.15, plasma('#0A6A3A', '#4CF090', 1.1))
    ring(0, 0, .9, 1.85, .1, hull('light', 9), (.3, .15, 0))
    ring(0, 0, .9, 1.62, .035, glow('green', 3), (.3, .15, 0))
    for a, x, y in around(4, 1.85, .5):
        z = .9 + .3 * y - .15 * x
        can(x, y, z - .3, .26, .6, hull('mid', 9))
        can(x, y, z + .28, .28, .1, hull('orange', 9))


def antimatter_point():
    rock(0, 0, -.5, 1.5, '#3A2A44', 4)
    crumbs(7, 5, '#3A2A44')
    ball(0, 0, 1.15, .85, plasma('#8A0A60', '#FF58C0', 1.3))
    ring(0, 0, 1.15, 1.25, .05, glow('pink', 4), (.5, .3, 0))
    ring(0, 0, 1.15, 1.4, .05, hull('light', 9), (-.5, .2, 0))
    for a, x, y in around(3, 1.15, .3):
        rod((x, y, -.2), (x * .95, y * .95, .8), .16, hull('dark', 9), 8, .05)


def credit_point():
    rock(0, 0, 0, 1.7, '#2E4668', 6)
    crumbs(6, 8, '#2E4668')
    gem(0, .2, 1.75, .95, (-.42, .1))
    for x, y, r in ((-1.0, .1, .42), (1.05, .2, .46), (.45, -.85, .4), (-.5, -.8, .34)):
        gem(x, y, .4 + r * .6, r, (-y * .4 + .1, x * .6))


# ---------------------------------------------------------------- aliens
def nest(kind):
    """A hollow rock with eyes and spikes: the higher the number, the worse."""
    colour, eye = NESTS[kind - 1]
    roll = dice(70 + kind)
    rock(0, 0, 0, 1.7, colour, kind + 10, .8)
    ring(0, 0, .75, .95, .16, plain('dark'))
    octo(0, 0, .62, .9, .2, glow(eye, 2.2), 1, 0)
    for a, x, y in around(4 + kind // 2, 1.25, .2 * kind):
        h = roll.uniform(1.2, 2.0) + .07 * kind
        rod((x, y, .1), (x * 1.25, y * 1.25, h), .26, plain(colour), 7, .02)
        rod((x * 1.22, y * 1.22, h * .9), (x * 1.3, y * 1.3, h + .35), .07, glow(eye, 3), 7, .01)
    if kind % 2:
        ball(0, 0, 1.05, .55, plasma('#30081C', dict(red='#FF4050', orange='#FF9030', cyan='#40D0FF', gold='#FFD040', green='#50FF90', purple='#B060FF', pink='#FF60C0')[eye], 1.2))
    else:
        for s in (-1, 1):
            rod((s * .3, s * .3, .7), (s * .35, s * .35, 2.3), .3, plain('dark'), 8, .1)
            ball(s * .35, s * .35, 2.35, .2, glow(eye, 4))
    for a, x, y in around(5, 1.5, .9):
        ball(x, y, .05, .13, glow(eye, 3))
    for k in range(3 + kind // 2):
        a = roll.uniform(0, 6.28)
        rock(2.3 * math.cos(a), 2.3 * math.sin(a), roll.uniform(-.3, .9), roll.uniform(.12, .3), colour, k, 1)


SHELLS = [('#46305E', '#6A4688'), ('#6E3A1C', '#A8622E'), ('#16484C', '#2A7C74'), ('#5E1C2C', '#96324A')]     # below, and what lies on it


def horn(base, tip, thick, paint='gold'):
    rod(base, tip, thick, plain(paint), 8, .01)


def heart(y, z, size, colour):
    ball(0, y, z, size, glow(colour, 3.2), .7)


def raider(paint=SHELLS[0]):
    """As it is seen from afar, on the star map: horns forward, a burning heart."""
    prism(mirrored([(0, 1.0), (.22, .7), (.58, .9), (.71, 1.7), (1.09, .5), (1.32, -.5), (.8, -1.3), (.3, -1.0), (0, -1.15)]), 0, .34, plain(paint[0]), .62, .03)
    prism(mirrored([(0, .7), (.3, .3), (.42, -.5), (.2, -.9), (0, -1.0)]), .3, .56, plain(paint[1]), .6, .02)
    heart(-.1, .5, .24, 'red')
    for s in (1, -1):
        horn((s * .71, 1.5, .16), (s * .58, 2.15, .18), .12)
        rod((s * 1.09, -.2, .2), (s * 1.78, -1.35, .3), .17, plain(paint[0]), 7, .02)
        rod((s * .92, -.5, .3), (s * 1.27, -.9, .95), .13, plain(paint[1]), 7, .02)
        light(s * .78, .35, .3, .07, .7, 'red', 3.4, s * -.2)
    gun(0, .45, .5, .5, .2)
    engines((-.3, .3), -1.15, .26, 'red', .1)


def wasp(paint):
    """Small and quick: a dart between two blades that sweep forward."""
    prism(mirrored([(0, 1.25), (.2, .5), (.34, -.5), (.2, -1.1), (0, -1.2)]), 0, .44, plain(paint[0]), .55, .03)
    for s in (1, -1):
        prism([(s * x, y) for x, y in [(.2, .1), (.85, .25), (1.3, 1.5), (1.35, -.1), (.95, -.85), (.25, -.75)]], .04, .24, plain(paint[1]), .8, .02, (s * .8, 0))
        horn((s * 1.3, 1.2, .14), (s * 1.27, 1.95, .14), .1)
        light(s * .8, -.25, .25, .5, .08, 'orange', 3.4, s * -.3)
    heart(.1, .42, .2, 'orange')
    engines((-.16, .16), -1.15, .22, 'red', .1)


def eel(paint):
    """Long and narrow; its torpedoes ripen in green sacs along its sides."""
    prism(mirrored([(0, 2.0), (.3, 1.75), (.42, .9), (.34, 0), (.46, -.8), (.26, -1.7), (0, -1.85)]), 0, .4, plain(paint[0]), .6, .03)
    prism(mirrored([(0, 1.4), (.2, .9), (.16, -1.1), (0, -1.4)]), .36, .6, plain(paint[1]), .6, .02)
    for s in (1, -1):
        horn((s * .24, 1.7, .16), (s * .62, 2.45, .18), .13)
        for k in range(3):
            y = .85 - .75 * k
            ball(s * (.62 + .04 * k), y, .22, 1, plain(paint[1]), (.24, .36, .2))
            ball(s * (.64 + .04 * k), y, .32, 1, glow('#2CFF3C', 2), (.14, .24, .16))
        prism([(s * x, y) for x, y in [(.3, -1.0), (1.05, -1.5), (1.15, -2.1), (.3, -1.6)]], .02, .16, plain(paint[1]), .8, .02, (s * .7, -1.5))
    heart(1.1, .5, .17, '#2CFF3C')
    engines((-.18, .18), -1.75, .24, 'red', .1)


def manta(paint):
    """A broad wing with a rack of spines, each a missile."""
    prism(mirrored([(0, .9), (.4, 1.15), (.62, .75), (1.3, .55), (2.0, -.75), (1.2, -.55), (.7, -1.0), (.25, -.85), (0, -1.35)]), 0, .32, plain(paint[0]), .7, .03)
    prism(mirrored([(0, .65), (.34, .3), (.42, -.4), (0, -1.0)]), .28, .58, plain(paint[1]), .6, .02)
    for s in (1, -1):
        horn((s * .4, .95, .16), (s * .3, 1.65, .18), .13)
        for k in range(3):
            x, y = .72 + .33 * k, .35 - .2 * k
            box(s * x, y - .2, .26, .17, .62, .1, plain(paint[1]), .8)
            rod((s * x, y - .45, .42), (s * x, y + .5, .42), .08, plain('light'), 8, .01)
            light(s * x, y - .52, .38, .12, .1, 'pink', 5)
    heart(-.05, .52, .22, 'pink')
    engines((-.42, 0, .42), -1.0, .26, 'red', .1)


def maw(paint):
    """Large: jaws around the lens of its ray."""
    prism(mirrored([(0, .55), (.45, .8), (.6, 1.9), (1.1, 1.35), (1.4, .2), (1.25, -1.0), (.7, -1.7), (0, -1.85)]), 0, .4, plain(paint[0]), .72, .03)
    prism(mirrored([(0, .2), (.6, .1), (.85, -.6), (.5, -1.4), (0, -1.55)]), .36, .66, plain(paint[1]), .66, .02)
    ball(0, .78, .26, .3, glow('red', 3.6), .8)
    ring(0, .78, .26, .46, .07, plain('gold'))
    ring(0, -.6, .68, .5, .05, glow('red', 4))
    heart(-.6, .64, .24, 'red')
    for s in (1, -1):
        horn((s * .66, 1.7, .2), (s * .3, 2.45, .2), .17)
        horn((s * 1.3, .3, .2), (s * 1.75, 1.0, .24), .14)
        horn((s * 1.2, -.9, .2), (s * 1.75, -1.5, .24), .14)
        light(s * 1.02, .2, .4, .08, 1.1, 'red', 3.4, s * -.12)
    engines((-.6, -.2, .2, .6), -1.75, .28, 'red', .1)


RAIDERS = dict(gun=wasp, tropedo=eel, missile=manta, laser=maw)      # in a battle: the shape tells what it fires


# ---------------------------------------------------------------- our own helpers
def freighter():
    """Brings home what was gathered."""
    box(0, .1, 0, .7, 3.0, .34, hull('mid', .5), .9)
    box(0, 1.55, .05, .6, .7, .5, hull('orange', .5), .7)
    ball(0, 1.7, .5, 1, glass('#20B8F0', .9), (.17, .26, .14))
    for k, colour in enumerate(('blue', 'green', 'purple')):
        for s in (1, -1):
            box(s * .56, .75 - .75 * k, .02, .5, .66, .5, hull(colour, .35), 1, .03)
    engines((-.3, .3), -1.5, .38)


def scout():
    """Small, fast, all ears."""
    prism(mirrored([(0, 1.3), (.14, .6), (.24, -.5), (0, -.75)]), 0, .3, hull('white', .5), .6, .02)
    wings([(.2, .1), (.95, -.55), (.9, -.8), (.2, -.5)], .06, hull('teal', .4))
    bowl(0, -.15, .3, .42, hull('light', 9), .6, 0)
    ball(0, .12, .62, .07, glow('green', 5))
    engines((0,), -.78, .3, 'green')


# ---------------------------------------------------------------- beside a battle: seen from above, it repeats every 25.6 units
LONG = 25.6


def border(kind, wide):
    """A station's armour, solid on its right side. wide: in units; what lies farther away is smaller and more."""
    k, deeper = (1, 0) if wide < 5 else (.62, .5)
    edge, roll = wide / 2, dice(31)
    body, plates, trim, lamp = dict(metal_border=('#4E5468', ('#8A93A8', '#6C7488', '#A4A9B4'), 'orange', 'cyan'), steel_border=('#4A4850', ('#8C8784', '#6E6C74', '#A8A098'), 'blue', 'orange'))[kind]
    count = round(8 / k)
    step = LONG / count
    for n in range(-1, count + 1):
        roll.seed(n % count + 90)
        y = -LONG / 2 + step * n
        box(edge - .3 * k - deeper / 2, y + step / 2, -2.4, 1.7 * k + deeper, step * 1.002, 1, hull(body, .5 * k), 1, 0)
        for a, b in roll.choice([((0, .4), (.44, .66), (.7, .97)), ((0, .22), (.27, .7), (.74, .97)), ((0, .52), (.58, .97))]):
            a, b, reach, cut = y + a * step, y + b * step, roll.uniform(1.05, 1.5) * k + deeper, .16 * k
            high, inner, out = roll.uniform(-1.3, -.8), edge - reach, edge + .4
            prism([(out, a), (inner + cut, a), (inner, a + cut), (inner, b - cut), (inner + cut, b), (out, b)], -2.2, high, hull(roll.choice(plates), .8 * k), .9, .05, (edge, (a + b) / 2))
            middle, long = (a + b) / 2, b - a
            face = roll.random()
            if face < .45:                             # windows
                for w in range(int(long / (.24 * k) + .01)):
                    if roll.random() < .7:
                        box(inner + .32 * k, a + (w + .5) * .24 * k, high - .02, .1 * k, .1 * k, .04, glow(lamp, 3), 1, 0)
            elif face < .7:                            # a painted field with slits
                box(inner + .42 * k, middle, high - .02, .3 * k, long * .6, .08, hull(trim, 9), .92, .02)
                for w in (-.2, 0, .2):
                    box(inner + .42 * k, middle + w * long, high + .05, .2 * k, .06 * k, .03, hull('#20242E', 9), 1, 0)
            else:                                      # a hatch
                octo(inner + .5 * k, middle, high - .02, .24 * k, .12, hull('#5A6070', 9), .85)
                octo(inner + .5 * k, middle, high + .1, .09 * k, .04, glow(lamp, 3), 1, 0)
            box(inner + .03 * k, middle, high - .5, .08 * k, long * .45, .12, glow(lamp, 2.5), 1, 0)
        rod((edge - .72 * k, y - .1, -1.5), (edge - .72 * k, y + step * .5, -1.5), .07 * k, hull('#9AA0AC', 9))
        if wide > 5 and n % 2:
            rod((edge - .6 * k, y, -1.6), (edge - 2.9 * k, y, -1.7), .09 * k, hull('#8C98B4', 9))
            ball(edge - 2.9 * k, y, -1.7, .2 * k, glow(lamp, 3))
