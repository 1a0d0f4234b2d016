"""Small solid things for icons: items, resources. Runs inside Blender: blender -b -P models.py -- FOLDER NAME ...

A model is a function; it may return another direction to be seen from. What stands behind a colon in a name is handed to it: 'watch:orange'.
Models are looked at from the front, a little from above and the right; +x is right, z up, -y towards the viewer.
Size does not matter: the picture is fitted to the thing.
"""
import math
import os
import sys

import bpy
from mathutils import Vector

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'solid'))
import kit                                             # noqa: E402
from kit import (around, ball, bowl, box, can, crystal, cut_square, glass, glow, mesh, ngon, octo, plain, plasma, prism, ring, rod, things)  # noqa: E402

PIXELS = 192
VIEW = (.42, -1, .62)
MODELS = {}


def model(draw):
    MODELS[draw.__name__] = draw
    return draw


def steel(colour='light', rough=.3, metal=.2):
    return plain({'gold': '#FFC03A', 'green': '#3CC878', 'red': '#E84858'}.get(colour, colour), rough, min(metal, .3))


def front(outline, back, face, paint, z=0.0, x=0.0, top=1.0, bevel=.03, smooth=False):
    """A plate that faces the viewer: its outline in x and z, from y = -back to y = -face."""
    middle = (sum(p[0] for p in outline) / len(outline), sum(p[1] for p in outline) / len(outline))
    thing = prism(outline, back, face, paint, top, bevel, middle, smooth)
    thing.rotation_euler, thing.location = (math.pi / 2, 0, 0), (x, 0, z)
    return thing


def star(r, inner=.42, points=5):
    return [((r if i % 2 == 0 else r * inner) * math.sin(math.pi * i / points), (r if i % 2 == 0 else r * inner) * math.cos(math.pi * i / points))
            for i in range(points * 2)][::-1]


def scaled(outline, k):
    return [(x * k, y * k) for x, y in outline]


BOLT = [(.12, 1), (-.5, -.12), (-.06, -.12), (-.2, -1), (.5, .22), (.06, .22), (.34, 1)]
SHIELD = [(0, -1), (.55, -.62), (.8, -.05), (.8, .72), (0, 1), (-.8, .72), (-.8, -.05), (-.55, -.62)]
ARROW = [(0, 1), (-.8, .15), (-.35, .15), (-.35, -.8), (.35, -.8), (.35, .15), (.8, .15)]


# ---------------------------------------------------------------- resources
@model
def crystals():
    for x, y, r, h, lean in ((0, 0, .36, 1.9, (.05, .05)), (.48, -.2, .26, 1.25, (.25, .5)), (-.44, -.2, .25, 1.2, (.35, -.45)),
                             (.05, -.5, .2, .8, (.7, .1)), (.34, .4, .22, 1.3, (-.3, .35)), (-.34, .4, .2, 1.2, (-.3, -.35))):
        crystal(x, y, 0, r, h, 'purple', lean)


@model
def battery():
    octo(0, 0, 0, .74, .3, steel())
    octo(0, 0, .3, .56, 1.25, glass('#FFB010', 1.1), 1, 0)
    octo(0, 0, 1.55, .74, .3, steel())
    octo(0, 0, 1.85, .34, .16, steel('gold'))
    for a, x, y in around(4, .62, math.pi / 4 + .2):
        box(x, y, .2, .14, .14, 1.45, steel('dark'), 1, .02, a)
    front(scaled(BOLT, .5), .6, .72, glow('#FFFBD0', 2.6), .93, 0, 1, 0)


@model
def canister():
    can(0, 0, 0, .7, .22, steel('dark'))
    can(0, 0, .22, .62, 1.2, glass('#18B858', .9), bevel=0)
    can(0, 0, 1.42, .7, .24, steel('dark'))
    can(0, 0, 1.66, .4, .16, steel())
    ring(0, 0, 1.92, .24, .06, steel(), (math.pi / 2, 0, .4))
    can(0, 0, .72, .645, .2, steel('white'), bevel=0)
    for a, x, y in around(6, .64, .3):
        rod((x, y, .2), (x, y, 1.45), .06, steel())


@model
def antimatter():
    ball(0, 0, 1, .62, plasma('#B01070', '#FF70C8', 1.25))
    for z, lid in ((0, 1), (1.72, -1)):
        octo(0, 0, z, .62, .28, steel('dark'))
        octo(0, 0, z + (.24 if lid > 0 else -.1), .44, .14, steel('pink'))
    ring(0, 0, 1, .86, .06, steel('white'), (.35, .25, 0))
    ring(0, 0, 1, .86, .05, glow('pink', 2.5), (-.3, -.35, 0))
    for a, x, y in around(3, .72, -.4):
        box(x, y, .1, .15, .15, 1.8, steel(), 1, .03, a)


@model
def diamond():
    n = 8
    low = [(0, 0, 0)] + [(.95 * math.cos(2 * math.pi * i / n), .95 * math.sin(2 * math.pi * i / n), 1.05) for i in range(n)]
    points = low + [(.58 * math.cos(2 * math.pi * (i + .5) / n), .58 * math.sin(2 * math.pi * (i + .5) / n), 1.42) for i in range(n)]
    faces = [tuple(range(n + 1, 2 * n + 1))]
    for i in range(n):
        j = (i + 1) % n
        faces += [(0, j + 1, i + 1), (i + 1, j + 1, n + 1 + i), (n + 1 + i, j + 1, n + 1 + j)]
    paint = kit.Nodes('facets')                        # each face has its own blue
    noise = paint.add('TexWhiteNoise', {'Vector': paint.add('NewGeometry').outputs['True Normal']})
    ramp = paint.add('ValToRGB', {0: noise.outputs['Value']})
    steps = ramp.color_ramp.elements
    steps[0].color, steps[1].color = kit.linear('#0A6CD8'), kit.linear('#C8FAFF')
    steps.new(.55).color = kit.linear('#28B8F8')
    paint.set(Base_Color=ramp.outputs[0], Emission=ramp.outputs[0], Emission_Strength=.45, Roughness=.1)
    mesh(points, faces, paint.material, 0).rotation_euler = (.12, -.1, .2)


# ---------------------------------------------------------------- boxes
@model
def crate(what):
    """Open, and fuller than its lid would like."""
    shell, metal = steel('blue', .4), steel('gold')
    w, d, h, wall = 1.9, 1.4, .82, .12
    box(0, 0, 0, w - .1, d - .1, .1, steel('ink'), 1, 0)                 # hollow: one looks into it
    for x, y, sx, sy in ((0, -d / 2, w, wall), (0, d / 2, w, wall), (-w / 2, 0, wall, d), (w / 2, 0, wall, d)):
        box(x, y, 0, sx, sy, h, shell, 1, .02)
        box(x, y, h, sx + .1, sy + .06, .1, metal, 1, .02)
    for x in (-w / 2, w / 2):
        for y in (-d / 2, d / 2):
            box(x, y, 0, .3, .3, .26, metal, 1, .02)                     # shod corners
            box(x, y, h - .2, .28, .28, .32, metal, 1, .02)
    colour, lamp = dict(crystal=('purple', '#C060FF'), elec=('gold', '#FFC030'), gas=('green', '#30F080'), antimatter=('red', '#FF50B0'))[what]
    box(0, -d / 2 - .07, .26, .8, .04, .34, steel('ink'), 1, 0)         # what is in it shines on its front
    box(0, -d / 2 - .1, .32, .66, .04, .22, glow(lamp, 2), 1, 0)
    if what == 'crystal':
        for x, y, r, tall in ((0, .12, .38, 1.95), (-.5, .2, .31, 1.6), (.52, .16, .32, 1.65), (-.3, -.26, .29, 1.4), (.3, -.28, .3, 1.45), (-.62, -.22, .19, 1.1), (.6, -.2, .19, 1.1)):
            crystal(x, y, .1, r, tall, colour, (.12 - y * .25, x * .42))
        return
    for y, up in ((.34, .38), (-.28, .18)):
        for x in (-.56, 0, .56):
            if what == 'antimatter':
                ball(x, y, .78 + up, .34, plasma('#B01070', '#FF70C8', 1.2))
                ring(x, y, .78 + up, .36, .05, steel('white'), (.3, .2, 0))
            else:
                can(x, y, .3 + up, .26, .92, glass('#FFB010', 1.1) if what == 'elec' else glass('#18B858', .9), bevel=0)
                can(x, y, 1.06 + up, .275, .07, steel('ink'), bevel=0)
                can(x, y, 1.22 + up, .27, .1, steel('white'))
                can(x, y, 1.32 + up, .13, .1, steel(colour))


@model
def chest(colour, state='closed'):
    """Closed, or open and full of light."""
    shell, band = steel(colour, .35), steel('gold' if colour != 'gold' else 'white', .25, .6)
    box(0, 0, 0, 1.8, 1.2, .74, shell, 1.04)
    box(0, 0, .74, 1.9, 1.28, .09, glow('#FFD060', 3), 1, 0)
    for x in (-.62, .62):
        box(x, 0, -.02, .26, 1.32, .78, band, 1.02)
    before = things()
    box(0, 0, .83, 1.9, 1.28, .5, shell, .78)
    for x in (-.62, .62):
        box(x, 0, .83, .26, 1.34, .54, band, .8)
    if state == 'closed':
        box(0, -.64, .48, .42, .14, .54, band)
        box(0, -.73, .6, .18, .05, .24, glow('cyan', 4), 1, 0)
        return
    c, n, (y, z) = math.cos(-1.3), math.sin(-1.3), (.64, .83)           # the lid turns about its hinge
    for thing in things() - before:
        thing.location, thing.rotation_euler = (0, y - y * c + z * n, z - y * n - z * c), (-1.3, 0, 0)
    box(0, 0, .8, 1.6, 1.0, .06, glow('#FFF0B0', 4), 1, 0)
    for x, y, r, h, hue in ((-.45, .05, .17, .75, 'cyan'), (.1, .15, .2, .95, 'purple'), (.52, 0, .16, .7, 'gold'), (-.1, -.28, .13, .5, 'green')):
        crystal(x, y, .7, r, h, hue, (.1, x * .5))


# ---------------------------------------------------------------- time, energy, knowledge
@model
def watch(colour):
    """A stopwatch; its colour says what it speeds up."""
    paint = steel(colour)
    front(ngon(0, 0, 1, 40), -.2, .2, paint, smooth=True, bevel=.08)
    front(ngon(0, 0, .8, 40), .19, .23, steel('ink'), smooth=True, bevel=0)
    front(ngon(0, 0, .74, 40), .22, .26, plain('#F4FAFF', .5, 0), smooth=True, bevel=0)
    for i in range(12):
        a = i * math.pi / 6
        front([(p * math.cos(a) - q * math.sin(a), p * math.sin(a) + q * math.cos(a)) for p, q in ((.56, -.025), (.68, -.025), (.68, .025), (.56, .025))], .25, .28, steel('dark'), bevel=0)
    slice_ = [(0, 0)] + [(.54 * math.sin(a * .1), .54 * math.cos(a * .1)) for a in range(0, 21)]
    front(slice_[::-1], .255, .285, plain(colour, .5, 0), bevel=0)
    front([(-.05, -.1), (.05, -.1), (.03, .6), (-.03, .6)], .29, .34, steel('ink'), bevel=0)
    front([(-.1, .03), (-.06, -.05), (.5, .22), (.48, .27)], .29, .34, steel('ink'), bevel=0)
    front(ngon(0, 0, .09, 16), .3, .38, steel('gold'), bevel=0)
    can(0, 0, .98, .17, .16, steel('light'))
    can(0, 0, 1.12, .25, .17, paint)
    for side in (-1, 1):
        rod((side * .7, 0, .72), (side * .84, 0, .87), .1, steel('light'))


@model
def cells(count):
    """Energy for the commander."""
    for i in range(int(count)):
        x, y = ((i % 3) - (min(int(count), 3) - 1) / 2) * .78, (i // 3) * .8
        high = 1.2 + .2 * (i // 3)
        octo(x, y, 0, .36, .2, steel('dark'))
        octo(x, y, .2, .3, high, glass('#0C90F0', 1.1), 1, 0)
        octo(x, y, .2 + high, .36, .2, steel('white'))
        octo(x, y, .4 + high, .16, .1, steel('gold'))
        front(scaled(BOLT, .34), .34 - y, .4 - y, glow('white', 2.2), .2 + high / 2, x, 1, 0)


@model
def tablets(count):
    """Log books that teach the commander."""
    for i in range(int(count)):
        y, x = i * .3, i * .16
        front(cut_square(.78, .2, ry=1.0), -y - .07, -y + .07, steel(('blue', 'teal', 'purple', 'gold', 'red', 'gold')[i], .35), x=x, z=i * .12, bevel=.04)
        if i == 0:
            front(cut_square(.62, .14, ry=.82), .07, .1, glass('#0C3C90', .5), bevel=0)
            front(star(.42), .1, .16, glow('#8FE8FF', 2), .2, bevel=0)
            for z in (-.35, -.52):
                front([(-.42, z - .035), (.42 if z > -.5 else .1, z - .035), (.42 if z > -.5 else .1, z + .035), (-.42, z + .035)], .1, .13, glow('cyan', 2), bevel=0)


@model
def medal(colour):
    metal = steel(colour, .2, .7)
    for side, paint in ((-1, 'blue'), (1, 'red')):
        front([(side * .08, .55), (side * .62, 1.7), (side * .18, 1.7), (-side * .2, .7)][::side], -.06, .04, plain(paint, .6, 0), bevel=.01)
    front(ngon(0, 0, .86, 12, .26), -.1, .12, metal, bevel=.05)
    front(ngon(0, 0, .68, 36), .11, .16, steel('ink'), bevel=0, smooth=True)
    front(ngon(0, 0, .62, 36), .14, .18, metal, bevel=0, smooth=True)
    front(star(.5), .17, .28, steel('white', .2, .5), top=.75, bevel=.02)


@model
def coin(colour):
    """Honour of the alliance."""
    front(ngon(0, 0, 1, 8, math.pi / 8), -.12, .14, steel(colour, .25, .6), bevel=.05)
    front(ngon(0, 0, .8, 8, math.pi / 8), .13, .17, steel('ink'), bevel=0)
    front(ngon(0, 0, .74, 8, math.pi / 8), .15, .19, plain('purple', .4), bevel=0)
    front(scaled(SHIELD, .52), .18, .3, steel('white', .2, .5), top=.8, bevel=.02)
    front(star(.24), .28, .36, steel(colour, .2, .6), .04, bevel=0)


@model
def experience():
    front(star(1.05, .5), -.14, .16, steel('gold', .25, .6), top=.94, bevel=.04)
    front(star(.82, .5), .14, .3, glass('#28A0FF', 1.0), top=.55, bevel=0)


# ---------------------------------------------------------------- war and shelter
@model
def dome():
    """Peace over a little base."""
    octo(0, 0, -.12, 1.12, .22, steel('dark'))
    octo(0, 0, .1, .98, .08, glow('cyan', 2.4), 1, 0)
    octo(0, 0, .16, .34, .7, steel('white'), .7)
    ball(0, 0, .86, .24, steel('orange'))
    for a, x, y in around(4, .62, .4):
        octo(x, y, .16, .18, .36, steel('light'), .8)
    for turn in range(6):
        ring(0, 0, .14, 1.0, .035, glow('#5CD8FF', 2.2), (math.pi / 2, 0, turn * math.pi / 6))
    ring(0, 0, .66, .86, .035, glow('#5CD8FF', 2.2))


@model
def blades():
    """Stronger attack."""
    for side in (-1, 1):
        tip, hilt = (side * .95, .1 * side, 1.05), (-side * .62, .1 * side, -.62)
        rod(hilt, tip, .15, glow('#FF5040', 1.6), 12, .05)
        rod(hilt, tip, .07, glow('#FFE0D0', 4), 8, .02)
        end = (-side * 1.02, .1 * side, -1.04)
        rod(end, hilt, .13, steel('dark'))
        rod((-side * .62 - .26, .1 * side, -.62 + side * .26), (-side * .62 + .26, .1 * side, -.62 - side * .26), .09, steel('gold'))


@model
def shield(colour):
    front(SHIELD, -.12, .1, steel('white', .25, .5), bevel=.05)
    front(scaled(SHIELD, .84), .09, .16, steel('ink'), bevel=0)
    front(scaled(SHIELD, .78), .12, .3, steel(colour, .3), top=.8, bevel=.02)
    front(star(.42), .28, .38, steel('gold', .2, .6), .1, top=.8, bevel=.01)


@model
def jammer():
    """No scout sees through this."""
    octo(0, 0, 0, .6, .24, steel('dark'))
    can(0, 0, .24, .16, .5, steel())
    bowl(0, 0, .92, .85, steel('white'), .95, .35)
    rod((0, 0, .95), (.22, -.62, 1.35), .04, steel('dark'))
    ball(.22, -.62, 1.35, .13, glow('red', 4))
    for r in (.28, .5, .72):
        ring(.22 + r * .2, -.62 - r * .3, 1.35 + r * .22, r * .8, .035, glow('red', 2.2), (.95, 0, .35))


def little_ship(x, y, z, size, body, light):
    for part, paint, low, high, top in (([(0, 1), (-.28, .1), (-.22, -.8), (.22, -.8), (.28, .1)], body, 0, .3, .5),
                                        ([(.2, .2), (.2, -.7), (1, -.95), (.95, -.5)], body, .05, .14, .9), ([(-.2, .2), (-.95, -.5), (-1, -.95), (-.2, -.7)], body, .05, .14, .9)):
        thing = prism(part[::-1] if part[1][0] < 0 and len(part) == 5 else part, low, high, paint, top, .01 / size)
        thing.location, thing.scale, thing.rotation_euler = (x, y, z), (size, size, size), (.75, 0, -.5)
    thing = prism(ngon(0, -.82, .12, 10), .08, .22, light, 1, 0)
    thing.location, thing.scale, thing.rotation_euler = (x, y, z), (size, size, size), (.75, 0, -.5)


@model
def hologram():
    """A fleet that is not there."""
    octo(0, 0, -.3, .9, .24, steel('dark'))
    octo(0, 0, -.06, .7, .08, glow('cyan', 3), 1, 0)
    little_ship(0, 0, 1.1, 1.2, glass('#1890D0', .35), glow('white', 3))
    for z, r in ((.2, .62), (.4, .74), (.6, .86)):
        ring(0, 0, z, r, .022, glow('cyan', 2))


@model
def fleet(count):
    """More ships on a march."""
    spots = [(0, 0, .35), (-.95, .5, -.1), (.95, .5, .1), (-1.6, 1.2, -.2), (1.6, 1.2, .5)][:int(count)]
    for i, (x, y, z) in enumerate(spots):
        little_ship(x, y, z, .95 if i == 0 else .7, steel('blue' if i else 'orange', .35), glow('cyan', 5))


# ---------------------------------------------------------------- gear
@model
def module(colour):
    """A chip that goes on working."""
    prism(cut_square(1, .18), 0, .2, steel('#1E7C5A'), 1, .03)
    for a in range(4):
        for k in range(5):
            q = -.6 + k * .3
            x, y = ((q, -1.06), (1.06, q), (q, 1.06), (-1.06, q))[a]
            box(x, y, .03, .13, .13, .1, steel('gold'), 1, .01)
    prism(cut_square(.66, .12), .2, .44, steel('dark'), .93, .02)
    prism(cut_square(.42, .08), .43, .5, glow(colour, 2.2), 1, 0)
    thing = prism(scaled(BOLT, .34), .5, .56, steel('white'), 1, 0)
    thing.rotation_euler = (0, 0, .3)


@model
def drill():
    """Gathers faster."""
    for k in range(6):
        can(0, 0, .1 + k * .2, .08 + k * .13, .24, steel('gold' if k % 2 else 'light', .25, .6), 1.25, .01, 20)
    octo(0, 0, 1.3, .8, .32, steel('orange'))
    octo(0, 0, 1.62, .5, .4, steel('dark'))
    octo(0, 0, 1.98, .3, .14, glow('cyan', 3), 1, 0)
    for x, y, h in ((-.75, -.1, .5), (.7, -.25, .6), (.3, .6, .7), (-.4, .5, .5)):
        crystal(x, y, 0, .17, h, 'purple', (.1, x * .4))


@model
def thruster(colour):
    """Makes marches faster."""
    can(0, 0, .5, .5, 1.2, steel('white'))
    can(0, 0, 1.7, .5, .34, steel(colour), .55)
    can(0, 0, .95, .53, .3, steel(colour), bevel=.01)
    can(0, 0, .14, .62, .4, steel('dark'), .7)
    can(0, 0, -.3, .22, .46, glow('#7FE8FF', 3), 2.0, 0)
    rod((0, 0, -.3), (0, 0, -.95), .3, glow('cyan', 2.4), 14, .03)
    for a, x, y in around(3, .62, -.5):
        box(x, y, .4, .5, .1, .8, steel(colour), .6, .02, a)


@model
def gate(colour):
    """Moves a whole base."""
    dark, bright = dict(cyan=('#0860C0', '#50D8FF'), gold=('#C06808', '#FFD050'), purple=('#6018C8', '#D080FF'))[colour]
    ring(0, 0, 1.05, .95, .17, steel('light'), (math.pi / 2, 0, 0))
    ring(0, -.1, 1.05, .95, .07, glow(bright, 2.6), (math.pi / 2, 0, 0))
    ball(0, .02, 1.05, .84, plasma(dark, bright, 1.3), (1, .12, 1))
    for a in (.5, 1.57, 2.64):
        x, z = .98 * math.cos(a), 1.05 + .98 * math.sin(a)
        box(x, -.08, z - .13, .3, .44, .26, steel('orange'), 1, .04)
    box(0, 0, -.2, 1.6, .8, .24, steel('dark'), .9)


@model
def tag():
    """A new name."""
    front(cut_square(1.1, .2, ry=.62), -.08, .08, steel('blue'), -.1, bevel=.04)
    front(cut_square(.95, .14, ry=.48), .07, .1, plain('#F4FAFF', .5, 0), -.1, bevel=0)
    for z, w in ((.1, .7), (-.1, .5), (-.3, .62)):
        front([(-.75, z - .045), (-.75 + w * 1.5, z - .045), (-.75 + w * 1.5, z + .045), (-.75, z + .045)], .1, .12, steel('dark'), -.1, bevel=0)
    rod((.15, -.35, -.42), (.32, -.35, -.2), .02, steel('ink'), 12, .1)
    rod((.32, -.35, -.2), (1.05, -.35, .8), .1, steel('gold'))
    rod((1.05, -.35, .8), (1.2, -.35, 1.0), .105, steel('red'))


@model
def robot():
    """Builds beside the first one."""
    ball(0, 0, .8, .66, steel('white', .3, .2), (1, .9, .86))
    ball(0, -.3, .84, .44, glass('#0A1C40', .1), (1.05, .75, .6))
    for x in (-.2, .2):
        ball(x, -.62, .86, .1, glow('cyan', 5))
    ring(0, 0, .8, .69, .06, steel('orange'), (0, .0, 0))
    for side in (-1, 1):
        ball(side * .74, 0, .82, .2, steel('orange'))
        rod((side * .8, 0, .8), (side * 1.1, -.3, .36), .08, steel('dark'))
        rod((side * 1.1, -.3, .36), (side * .92, -.62, .2), .1, steel('light'), 10, .05)
    rod((0, 0, 1.3), (.16, 0, 1.72), .035, steel('dark'))
    ball(.16, 0, 1.74, .1, glow('orange', 5))
    can(0, 0, .06, .2, .2, steel('dark'), 1.5)
    can(0, 0, -.06, .16, .12, glow('cyan', 4), 1, 0)


@model
def helmet(colour='white'):
    ball(0, 0, 1, .8, steel(colour, .25, .2), (1, 1.05, 1))
    ball(0, -.34, 1.0, .66, glass('#1050C0', .7), (1, 1, .62))
    ball(-.2, -.86, 1.2, .1, glow('white', 1.6), (1, .3, .6))
    box(0, -.05, .16, .9, .95, .26, steel('dark'), 1.1, .08)
    for side in (-1, 1):
        thing = can(0, 0, 0, .26, .2, steel('orange'))
        thing.location, thing.rotation_euler = (side * .74, 0, .95), (0, side * math.pi / 2, 0)
    box(0, 0, 1.66, .2, 1.1, .16, steel('orange'), .8, .05)


@model
def core(colour):
    """A rare part that some buildings need."""
    octo(0, 0, 0, .95, .26, steel('dark'))
    for a, x, y in around(8, .92, .39):
        box(x, y, .02, .3, .26, .3, steel('light'), .9, .03, a)
    octo(0, 0, .26, .62, .12, steel('gold'))
    prism(ngon(0, 0, .34, 6), .36, .8, glass(*{'red': ('#E02030', .8), 'gold': ('#FFA818', .8)}[colour]), 1.5, 0)
    prism(ngon(0, 0, .51, 6), .8, 1.3, glass(*{'red': ('#FF6858', 1), 'gold': ('#FFD860', 1)}[colour]), .25, 0)


@model
def turn_back():
    """Calls a fleet home."""
    outer = [(math.cos(a * math.pi / 18), math.sin(a * math.pi / 18)) for a in range(22)]
    inner = [(.55 * math.cos(a * math.pi / 18), .55 * math.sin(a * math.pi / 18)) for a in range(21, -1, -1)]
    a = 21 * math.pi / 18
    x, y = math.cos(a), math.sin(a)
    head = [(1.36 * x, 1.36 * y), (.78 * x - .75 * y, .78 * y + .75 * x), (.2 * x, .2 * y)]
    front([(.55, -.75), (1.0, -.75)] + outer + head + inner, -.14, .16, steel('green', .35), bevel=.04)


@model
def arrow_up():
    front(ARROW, -.16, .18, steel('green', .3, .2), bevel=.05)


@model
def missiles():
    for x, z in ((-.42, 0), (.42, 0)):
        can(x, 0, z + .3, .25, 1.1, steel())
        can(x, 0, z + 1.4, .25, .5, steel('red'), .12)
        can(x, 0, z + .62, .262, .16, steel('red'), bevel=.01)
        can(x, 0, z + .12, .16, .2, glow('orange', 4), bevel=0)
        for a, px, py in around(4, .3, .78, x, 0):
            box(px, py, z + .25, .26, .05, .42, steel('red'), .8, .01, a)


@model
def building(kind):
    """A building of the base in its middle look, as seen there."""
    import buildings
    buildings.draw(int(kind), 2)
    return kit.MAP_VIEW


# ---------------------------------------------------------------- picture
def fit(view):
    """Aims the camera so that everything just fills the picture."""
    kit.camera(view, PIXELS, PIXELS, 40)
    camera = bpy.context.scene.camera
    bpy.context.view_layer.update()
    to_eye = camera.matrix_world.inverted()
    seen = [to_eye @ (thing.matrix_world @ v.co) for thing in bpy.data.objects if thing.type == 'MESH' for v in thing.data.vertices]
    (l, r), (b, t) = ((min(p[k] for p in seen), max(p[k] for p in seen)) for k in (0, 1))
    camera.data.ortho_scale = max(r - l, t - b) * 1.16
    camera.location += camera.matrix_world.to_3x3() @ Vector(((l + r) / 2, (b + t) / 2, 0))


if __name__ == '__main__':
    folder, *names = sys.argv[sys.argv.index('--') + 1:]
    for name in names:
        kind, *more = name.split(':')
        kit.clear()
        view = MODELS[kind](*more) or VIEW
        kit.map_light()
        kit.sun((.3, -1, .25), 1.3, '#DCE8FF', 10)      # fills the sides that face the viewer
        fit(view)
        kit.shoot(folder, name.replace(':', '_'))
        print('RENDERED', name, flush=True)
