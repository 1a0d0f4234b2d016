"""Commanders, advisers and enemies: a head and a body each, chosen in PEOPLE at the end.

A head is a ball of radius 0.8 around the origin that looks to -y; shoulders lie at z = -1.5.
Nobody shows a human face: helmets, masks, machines and other species need none.
"""
import math

import bpy

from kit import (Nodes, _finish, ball, box, can, crystal, glass, glow, linear, mesh, ngon, octo, plain, prism, ring, rod)


# ---------------------------------------------------------------- parts of a head
def on_face(side, up, r=.85):
    """The point of the head that lies `side` degrees to its left and `up` degrees up, as the viewer sees it."""
    a, e = math.radians(side), math.radians(up)
    return r * math.sin(a) * math.cos(e) * .92, -r * math.cos(a) * math.cos(e), r * math.sin(e) * 1.08


def shell(side0, side1, up0, up1, r, paint, thick=.06, cut=0.0, n=26, m=12):
    """A piece of the head's surface between two angles across and two up; cut rounds its lower corners."""
    points, faces = [], []
    for j in range(m + 1):
        for i in range(n + 1):
            low = up0 + cut * abs(i / n * 2 - 1) ** 2.2
            points.append(on_face(side0 + (side1 - side0) * i / n, low + (up1 - low) * j / m, r))
    for j in range(m):
        for i in range(n):
            q = j * (n + 1) + i
            faces.append((q, q + 1, q + n + 2, q + n + 1))
    piece = mesh(points, faces, paint, 0, True)
    wall = piece.modifiers.new('wall', 'SOLIDIFY')
    wall.thickness, wall.offset = thick, -1
    edge = piece.modifiers.new('edge', 'BEVEL')
    edge.width, edge.segments, edge.limit_method = .02, 2, 'ANGLE'
    return piece


def visor(low, high):
    """Dark glass that glows from below."""
    n = Nodes('visor')
    height = n.add('SeparateXYZ', {0: n.add('NewGeometry').outputs['Position']}).outputs[2]
    ramp = n.add('ValToRGB', {0: n.add('MapRange', {'Value': height, 'From Min': -.32, 'From Max': .42})})
    steps = ramp.color_ramp.elements
    steps[0].color, steps[1].color = linear(high), linear('#040A1C')
    steps.new(.45).color = linear(low)
    n.set(Base_Color=linear('#0A1838'), Roughness=.07, Specular=1, Emission=ramp, Emission_Strength=.75)
    return n.material


def skin(colour, shine=.12):
    return plain(colour, .55, 0) if not shine else glass_skin(colour, shine)


def glass_skin(colour, shine):
    n = Nodes('skin')
    tint = linear(colour)
    n.set(Base_Color=tint, Roughness=.45, Specular=.6, Emission=tint, Emission_Strength=shine)
    return n.material


def eye(side, up, size, colour, r=.85, stretch=(1, 1, 1), white=None):
    x, y, z = on_face(side, up, r)
    if white:
        ball(x, y, z, size * 1.45, plain(white, .2, 0), stretch)
        x, y, z = on_face(side, up, r + size * 1.1)
    return ball(x, y, z, size, glow(colour, 4), stretch)


def ears(main, trim, light, wide=.27):
    for s in (-1, 1):
        for r, depth, paint in ((wide, .24, plain(main)), (wide * .67, .3, plain(trim)), (wide * .3, .34, glow(light, 3))):
            bpy.ops.mesh.primitive_cylinder_add(vertices=40, radius=r, depth=depth, location=(s * .84, .05, -.08), rotation=(0, math.pi / 2, 0))
            _finish(bpy.context.object, paint, .03, True)


# ---------------------------------------------------------------- heads
def helmet(main, trim, light, glass_low, glass_high, antennas=True):
    ball(0, .04, 0, .80, plain('ink'), (.92, 1, 1.08))
    shell(-180, 180, 30, 90, .86, plain(main))
    shell(95, 265, -50, 30, .86, plain(main))
    shell(-98, 98, -22, 34, .85, plain('dark'), cut=8)
    shell(-84, 84, -15, 27, .885, visor(glass_low, glass_high), .05, cut=9)
    shell(-70, 70, -13.5, -10.5, .9, glow(light, 3), .03, cut=8, m=2)
    shell(-50, -34, 6, 21, .892, glow('#BFEBFF', .85), .01, n=6, m=4)
    shell(-30, -25, 6, 21, .892, glow('#BFEBFF', .6), .01, n=3, m=4)
    shell(-62, 62, -62, -24, .9, plain(main), .1, cut=6)
    shell(-26, 26, -56, -32, .96, plain('dark'), .1)
    for k in (-1, 0, 1):
        shell(k * 15 - 4, k * 15 + 4, -50, -37, .985, plain('mid'), .05, n=3)
    shell(-9, 9, 30, 89, .90, plain(trim), .08, n=4, m=24)
    ears(main, trim, light)
    if antennas:
        for s in (-1, 1):
            rod((s * .92, .1, .1), (s * 1.0, .22, .95 if s > 0 else .6), .03, plain('light'))


def sleek(main, trim, light, glass_low, glass_high, braid=None):
    """A narrow racing helmet with fins and long braided cables."""
    ball(0, .04, 0, .74, plain('ink'), (.88, 1, 1.1))
    shell(-180, 180, 22, 90, .82, plain(main))
    shell(100, 260, -60, 22, .82, plain(main))
    shell(-100, 100, -30, 24, .81, visor(glass_low, glass_high), .05, cut=-12)
    shell(-100, 100, 20, 26, .85, plain(trim), .06)
    shell(-48, 48, -64, -36, .82, plain(main), .1, cut=14)
    shell(-16, 16, -58, -47, .87, glow(light, 2.4), .06, n=5, m=3)
    for s in (-1, 1):
        prism([(s * .72, -.25), (s * .8, -.2), (s * 1.0, .75), (s * .78, .6)], .0, .34, plain(trim), .7, .02, (s * .82, .2))
        ball(s * .8, -.02, -.05, .13, glow(light, 3), (.5, 1, 1))
    for k in range(9):                                 # the braid, over the left shoulder
        a = k / 8
        ball(.62 + .38 * math.sin(a * 2.2), .15 - .5 * a, .35 - 1.9 * a, .2 - .07 * a, plain(trim if k % 2 else braid or main))


def raider(main, trim, light, chipped=None):
    """A mask with slit eyes, teeth and a crest of spikes. chipped: the tooth that has lost its point, from -3 to 3."""
    ball(0, .04, 0, .84, plain(main), (.92, 1, 1.08))
    shell(-70, 70, -6, 30, .88, plain('ink'), .06, cut=-10)
    for s in (-1, 1):
        for k in range(5):
            eye(s * (14 + 7 * k), 5 + 3.2 * k, .07 - .006 * k, light, .9)
        rod(on_face(s * 60, -5), tuple(v * 1.75 for v in on_face(s * 95, 18)), .16, plain(trim), 12, .01)
    shell(-58, 58, -64, -14, .93, plain(trim), .12, cut=10)
    for k in range(-3, 4):
        x, y, z = on_face(k * 13, -28, .94)
        rod((x, y, z + .06), (x * 1.02, y * 1.05, z - (.05 if k == chipped else .2)), .07, plain('white'), 6, .05 if k == chipped else .005)
    for k in range(6):
        up = 40 + 22 * k
        a, e = (0, up) if up <= 90 else (180, 180 - up)
        x, y, z = on_face(a, e, .85)
        rod((x, y, z), (x * 1.0, y * 1.35, z * 1.35 + .1), .13, plain('red'), 4, .005)


def knight(main, trim, light):
    """A closed helm with a cross of light and a plume."""
    can(0, .05, -.85, .82, 1.35, plain(main), .98)
    can(0, .05, .5, .8, .42, plain(main), .55)
    can(0, .05, .42, .85, .1, plain(trim))
    can(0, .05, -.88, .86, .12, plain(trim))
    box(0, -.78, -.75, .2, .16, 1.3, plain(trim))
    for s in (-1, 1):
        for k in range(5):
            shell(s * (13 + 11 * k) - 5.2, s * (13 + 11 * k) + 5.2, 4, 13 + (k < 1) * 2, .855 + .02, glow(light, 3.4), .05, n=3, m=3)
        for row in range(3):
            for k in range(3):
                x, y, _ = on_face(s * (20 + 13 * k), 0, .87)
                ball(x, y, -.28 - .16 * row, .04, plain('ink'))
    for k in range(12):
        a = k / 11
        ball(.05, -.25 + 1.2 * a, .95 + .3 * math.sin(a * 3.0) - .5 * a * a, .17 + .07 * math.sin(a * 3), plain('red', .7, 0), (.6, 1, 1))


def pilot(main, trim, light):
    """A leather cap, round goggles, a breathing mask with its hose."""
    ball(0, .04, 0, .8, plain('#8A5A3A', .7, 0), (.92, 1, 1.08))
    shell(-110, 110, 22, 34, .84, plain(main), .06)
    for s in (-1, 1):
        x, y, z = on_face(s * 27, 8, .8)
        rod((x, y, z), (x * 1.02, y * 1.2, z), .3, plain(trim), 28)
        rod((x, y * 1.18, z), (x * 1.02, y * 1.25, z), .24, visor('#0C4CB8', '#2CC0FF'), 28)
    x, y, z = on_face(0, -32, .82)
    rod((x, y, z), (x, y * 1.28, z - .05), .33, plain('dark'), 24, .25)
    for s in (-1, 1):
        rod((s * .2, y, z - .1), (s * .42, y * 1.15, z - .2), .13, plain(main), 16)
        ball(s * .43, y * 1.16, z - .21, .09, glow(light, 3))
    for k in range(10):
        a = k / 9
        ring(.12 + .75 * a, y * 1.05 + .25 * a, z - .25 - .9 * a - .2 * math.sin(a * 3), .11, .05, plain('dark'), (.4, .8, 0))
    ears(main, trim, light, .3)


def bowl_head(main, trim, light):
    """A small being with one great eye, in a glass bowl."""
    ball(0, 0, .05, .5, skin('#5CD06A'), (1, .9, 1.1))
    x, y, z = 0, -.42, .18
    ball(x, y, z, .25, plain('white', .2, 0))
    ball(x - .03, y - .17, z, .13, plain('#2050D0', .1, 0))
    ball(x - .04, y - .26, z, .07, plain('ink', .1, 0))
    ball(-.1, -.66, .28, .03, glow('white', 3))
    shell(-30, 30, -30, -25, .62, plain('#1E5A2A'), .03, n=8, m=2)
    for s in (-1, 1):
        rod((s * .2, 0, .5), (s * .32, -.05, .78), .04, skin('#5CD06A'))
        ball(s * .33, -.05, .8, .08, glow('gold', 2.5))
        ball(s * .4, -.15, -.5, .2, skin('#4ABF5A'))
    for a0, a1, e0, e1 in ((-62, -40, 15, 50), (-34, -28, 20, 52), (50, 62, -30, 10)):
        shell(a0, a1, e0, e1, .98, glow('#CFF2FF', 1.0), .006, n=8, m=8)
    ring(0, 0, 0, .97, .018, glow('#8FDCFF', 1.0), (math.pi / 2, 0, .3))
    ring(0, 0, -.62, .78, .13, plain(main))
    ring(0, 0, -.5, .84, .05, glow(light, 2.5))
    ring(0, 0, -.78, .86, .12, plain(trim))


def insect(main, trim, light):
    """Great eyes, feelers and jaws."""
    ball(0, .05, .05, .72, skin(main), (1, 1.05, 1.15))
    for s in (-1, 1):
        x, y, z = on_face(s * 52, 14, .72)
        ball(x, y, z, .42, visor('#5A0A90', '#FF58E0'), (.8, .95, 1.25))
        ball(x * .92, y * 1.32, z + .22, .07, glow('white', 2))
        rod((s * .2, -.3, .72), (s * .4, -.6, 1.12), .04, skin(main))
        rod((s * .4, -.6, 1.12), (s * .85, -.75, 1.25), .03, skin(main))
        ball(s * .87, -.75, 1.25, .07, glow(light, 4))
        prism([(s * .1, -.75), (s * .42, -.7), (s * .36, -1.0), (s * .12, -1.12)], -.72, -.45, plain(trim), .75, .03, (s * .25, -.85))
        shell(s * 14 - 9, s * 14 + 9, 35, 85, .76, plain(trim), .04, n=5)
    shell(-24, 24, -40, -8, .78, plain(trim), .08, cut=6)
    eye(0, 30, .07, light, .78)


def elder(main, trim, light):
    """A high brow over a beard of tentacles."""
    ball(0, .12, .35, .82, skin(main), (.95, 1.05, 1.15))
    ball(0, -.1, -.25, .62, skin(main), (1, 1, .9))
    for s in (-1, 1):
        eye(s * 22, -4, .1, light, .78, (1.3, .8, .8))
        eye(s * 38, 4, .06, light, .82)
        shell(s * 24 - 15, s * 24 + 15, 4, 10, .84, skin(trim), .12, n=8, m=3)
        for k in range(3):
            ball(*on_face(s * (16 + 18 * k), 52 - 6 * k, 1.05 - .04 * k), .08, skin(trim, .5))
    for k in range(7):                                 # the beard
        x, sway = (k - 3) * .16, .16 * math.sin(k * 2.1)
        way = [(x * (1 + .6 * a) + sway * a, -.62 - .16 * math.sin(a * 3), -.4 - 1.05 * a * (1 - .08 * abs(k - 3))) for a in (i / 7 for i in range(8))]
        for i, (p, q) in enumerate(zip(way, way[1:])):
            rod(p, q, .135 - .014 * i, skin(main), 14, .121 - .014 * i)
            ball(*q, .121 - .014 * i, skin(main))
            ball(q[0], q[1] - .09 + .012 * i, q[2], .035, skin(trim, .6))


def screen(main, trim, light):
    """An old machine whose face is drawn on a screen."""
    box(0, .1, -.62, 1.5, 1.2, 1.3, plain(main), .94, .1)
    box(0, -.52, -.48, 1.24, .1, 1.0, plain('dark'), 1, .05)
    box(0, -.575, -.41, 1.08, .04, .84, glow('#06283A', 1.0), bevel=0)
    for s in (-1, 1):
        box(s * .27, -.6, .0, .2, .04, .26, glow(light, 3), bevel=0)
        rod((s * .75, .1, .0), (s * .98, .1, .0), .2, plain(trim), 24)
        rod((s * .95, .1, .0), (s * 1.02, .1, .0), .1, glow('orange', 3), 16)
    for k in range(7):
        box(-.27 + .09 * k, -.6, -.24 + .09 * (abs(k - 3) / 3) ** 2 * 1.2, .08, .04, .06, glow(light, 3), bevel=0)
    rod((.35, .1, .6), (.5, .1, 1.15), .03, plain('light'))
    ball(.5, .1, 1.18, .1, glow('red', 4))
    box(0, .1, .62, .7, .5, .12, plain(trim), .8)


def hood(main, trim, light):
    """Nobody knows what lies under this hood."""
    ball(0, .12, .1, .86, plain(main, .8, 0), (.98, 1, 1.25))
    shell(-48, 48, -60, 44, .9, plain('#05070F', 1, 0), .12, cut=0)
    ring(0, -.38, -.02, .74, .13, plain(trim, .7, .2), (math.radians(82), 0, 0))
    for s in (-1, 1):
        eye(s * 15, 0, .085, light, 1.0, (1.5, .6, .6))
        eye(s * 11, -13, .045, light, 1.0)
    prism(ngon(0, .25, .5, 14), .8, 1.25, plain(main, .8, 0), .15, .05, (0, .55), True)
    ring(0, .05, -.95, .72, .17, plain(main, .8, 0))
    crystal(0, -.74, .58, .1, .34, 'green')


def horned(main, trim, light):
    """A scaled hunter with a long snout."""
    ball(0, .1, .1, .74, skin(main), (1, 1, 1.05))
    ball(0, -.55, -.2, .46, skin(main), (.95, 1.2, .75))
    ball(0, -.5, -.45, .4, skin(trim), (.95, 1.15, .5))
    for s in (-1, 1):
        eye(s * 27, 14, .1, light, .84, (1.2, .7, .8))
        shell(s * 28 - 14, s * 28 + 14, 22, 29, .86, skin(trim), .12, n=6, m=3)
        ball(s * .16, -1.05, -.08, .05, plain('ink'))
        last = (s * .45, .1, .65)
        for k, to in enumerate([(s * .82, .12, .85), (s * 1.02, .0, 1.12), (s * 1.0, -.2, 1.38)]):
            rod(last, to, .2 - .055 * k, plain('#E8DCC0', .4, 0), 14, .145 - .055 * k)
            last = to
        for k in range(3):
            x = s * (.14 + .13 * k)
            rod((x, -.98 + .1 * k, -.35), (x, -1.0 + .1 * k, -.5), .045, plain('white'), 6, .005)
    for k in range(5):
        x, y, z = on_face(0, 38 + 14 * k, .84)
        rod((x, y, z), (x, y * 1.1, z + .3), .1, skin(trim), 5, .01)


def lens(main, trim, light):
    """A machine that is all eye."""
    ball(0, .05, 0, .82, plain(main), (1, 1, 1))
    x, y = 0, -.55
    for r, out, paint in ((.6, .3, plain(trim)), (.5, .36, plain('dark')), (.38, .4, glow(light, 1.2)), (.2, .43, plain('ink', .05)), (.09, .46, glow('white', 3))):
        rod((x, y, 0), (x, y - out, 0), r, paint, 40)
    for k in range(3):
        ring(0, .05, 0, .83, .03, plain('dark'), (math.pi / 2, 0, math.radians(60 * k + 90)))
    for s in (-1, 1):
        prism([(s * .7, -.2), (s * .95, .0), (s * 1.25, .7), (s * .8, .5)], .1, .3, plain(trim), .8, .02, (s * .9, .2))
        rod((s * .3, .2, .7), (s * .42, .3, 1.2), .035, plain('light'))
        ball(s * .42, .3, 1.22, .07, glow(light, 4))


def stone(main, trim, light):
    """A being of rock and crystal."""
    octo(0, .08, -.7, .74, .7, plain(main, .8, 0), 1.12, .1)
    octo(0, .08, 0, .83, .62, plain(main, .8, 0), .8, .12)
    box(0, -.68, -.02, 1.25, .4, .26, plain(trim, .8, 0), .9, .07)
    box(0, -.66, -.72, .8, .4, .34, plain(trim, .8, 0), .85, .07)
    for s in (-1, 1):
        box(s * .28, -.84, -.19, .26, .1, .12, glow(light, 4), bevel=.02)
        box(s * .62, -.45, -.55, .3, .4, .5, plain(trim, .8, 0), .8, .07)
    for x, y, h, lean in ((0, .1, .95, 0), (.32, .15, .75, .35), (-.34, .12, .8, -.35), (.15, .4, .6, .15), (-.55, .2, .5, -.6), (.55, .25, .5, .6)):
        crystal(x, y, .5, .17, h, 'gold', (0, lean))


# ---------------------------------------------------------------- bodies
def neck(colour='ink', r=.5):
    can(0, .06, -1.35, r, .8, plain(colour))
    for k in range(4):
        ring(0, .06, -.74 - k * .12, r, .05, plain('dark'))


def chest(main, light, wide=1.0):
    prism([(-.72 * wide, -.3), (-.42 * wide, -.5), (.42 * wide, -.5), (.72 * wide, -.3), (.7 * wide, .5), (-.7 * wide, .5)], -3.6, -1.28, plain(main), 1.38, .08, (0, .1))
    prism([(-.5, -.72), (.5, -.72), (.36, -.4), (-.36, -.4)], -2.4, -1.5, plain('dark'), .8, .05, (0, -.3))
    gem = octo(0, 0, 0, .2, .1, glow(light, 2.6), bevel=0)
    gem.rotation_euler, gem.location = (math.pi / 2 - .12, 0, 0), (0, -.62, -1.9)


def armour(main, trim, light):
    """Round shoulders."""
    neck()
    for s in (-1, 1):
        ball(s * 1.32, .12, -1.52, .62, plain(main), (1, .95, .82))
        ring(s * 1.32, .12, -1.62, .60, .055, plain(trim), (0, s * .35, 0))
        ball(s * 1.3, .1, -1.9, .5, plain('dark'), (.9, .9, 1.2))
        rod((s * .62, -.52, -1.22), (s * .46, -.5, -2.9), .06, plain('ink'))
    ring(0, .04, -1.2, .78, .17, plain(main))
    ring(0, .04, -1.1, .79, .045, glow(light, 2))
    chest(main, light)


def plates(main, trim, light):
    """Three angular plates a shoulder."""
    neck()
    for s in (-1, 1):
        for k in range(3):
            x = s * (1.0 + .27 * k)
            plate = box(0, 0, 0, .72, 1.05 - .1 * k, .2, plain(main if k % 2 == 0 else trim), .85, .05)
            plate.location, plate.rotation_euler = (x, .1, -1.2 - .24 * k), (0, s * (.45 + .2 * k), 0)
        ball(s * 1.35, .1, -2.1, .45, plain('dark'), (.9, .9, 1.5))
    octo(0, .05, -1.35, .85, .34, plain(trim), .85)
    chest(main, light, 1.05)


def robe(main, trim, light):
    """Cloth with a tall collar."""
    cloth = plain(main, .85, 0)
    can(0, .1, -3.6, 1.75, 2.3, cloth, .5, .1)
    for s in (-1, 1):
        ball(s * .95, .12, -1.75, .72, cloth, (1, .9, .8))
        rod((s * .25, -.62, -1.3), (s * .75, -1.35, -3.2), .09, plain(trim))
        prism([(s * .5, -.45), (s * .98, -.2), (s * .9, .6), (s * .5, .55)], -1.45, -.55, plain(trim, .6, .2), 1.15, .04, (s * .6, .1))
    octo_gem = octo(0, 0, 0, .2, .1, glow(light, 2.6), bevel=0)
    octo_gem.rotation_euler, octo_gem.location = (math.pi / 2, 0, 0), (0, -.92, -1.65)


def spikes(main, trim, light):
    """Spiked shoulders and a belt of charges."""
    neck()
    for s in (-1, 1):
        ball(s * 1.28, .12, -1.55, .6, plain(main), (1, .95, .8))
        for a in (-.7, -.1, .5, 1.1):
            d = (s * math.sin(a + .3), -.15, math.cos(a + .3))
            p = (s * 1.28, .1, -1.55)
            rod(tuple(q + .5 * v for q, v in zip(p, d)), tuple(q + .98 * v for q, v in zip(p, d)), .14, plain(trim), 8, .005)
        ball(s * 1.3, .1, -2.0, .48, plain('dark'), (.9, .9, 1.3))
    ring(0, .04, -1.2, .76, .16, plain(trim))
    chest(main, light)
    for k in range(7):
        a = k / 6
        can(-.75 + 1.45 * a, -.8, -1.55 - 1.15 * a, .09, .26, plain('gold'), sides=12)


def jacket(main, trim, light):
    """A flight jacket with a thick collar."""
    neck('dark', .46)
    leather = plain(main, .6, 0)
    prism([(-.8, -.35), (-.4, -.6), (.4, -.6), (.8, -.35), (.75, .5), (-.75, .5)], -3.6, -1.3, leather, 1.3, .12, (0, .1))
    for s in (-1, 1):
        ball(s * 1.12, .12, -1.78, .62, leather, (1, .9, .9))
        ball(s * 1.25, .1, -2.4, .46, leather, (.9, .9, 1.7))
        box(s * 1.15, -.32, -1.62, .42, .12, .1, plain('gold'))
        rod((s * .12, -.78, -1.5), (s * .1, -.66, -3.4), .05, plain(trim))
    for k in range(9):
        a = math.pi * (1.18 + 1.64 * k / 8)
        ball(.72 * math.cos(a), .05 + .62 * math.sin(a), -1.2 + .06 * (k % 2), .23, plain(trim, .9, 0))
    ball(.5, -.82, -2.0, .1, glow(light, 2.5))


PEOPLE = dict(                    # name: head, body; each with its colours
    p01=(lambda: helmet('#D4DEEC', 'accent', 'cyan', '#0C4CB8', '#2CC0FF'), lambda: armour('#D4DEEC', 'accent', 'cyan')),
    p02=(lambda: sleek('#C83A78', 'white', 'pink', '#0A5A70', '#48FFE0'), lambda: plates('#C83A78', 'white', 'cyan')),
    p03=(lambda: knight('#7A88A8', 'gold', 'orange'), lambda: plates('#5A6888', 'gold', 'orange')),
    p04=(lambda: pilot('#E8DCC0', 'gold', 'green'), lambda: jacket('#8A5030', '#E8DCC0', 'green')),
    p05=(lambda: screen('#E8903A', '#F0E8D8', 'cyan'), lambda: armour('#E8903A', '#F0E8D8', 'cyan')),
    p06=(lambda: bowl_head('#5068D8', 'gold', 'cyan'), lambda: armour('#5068D8', 'gold', 'cyan')),
    p07=(lambda: hood('#1E6A50', 'gold', 'green'), lambda: robe('#1E6A50', 'gold', 'green')),
    p08=(lambda: lens('#E6EEF8', 'blue', 'red'), lambda: plates('#E6EEF8', 'blue', 'red')),
    p09=(lambda: elder('#7A58C8', '#C058B8', 'gold'), lambda: robe('#28306A', '#C8B060', 'gold')),
    p10=(lambda: stone('#6A6078', '#8A7E98', 'gold'), lambda: spikes('#5A5068', 'gold', 'gold')),
    p11=(lambda: horned('#3E9A58', '#2A6A48', 'orange'), lambda: spikes('#7A4030', '#E8DCC0', 'red')),
    p12=(lambda: insect('#2E8A9A', '#E0B040', 'pink'), lambda: plates('#1E5A6A', '#E0B040', 'pink')),
    p13=(lambda: raider('#5A2230', '#2A2A38', 'red'), lambda: spikes('#5A2230', '#8A8FA0', 'red')),
)


def draw(name):
    head, body = PEOPLE[name]
    head()
    body()
