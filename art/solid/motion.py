"""Armatures: what lives on the base. Each movement is a list of parts, each part a picture with keys over time.

Places on a building are given in its own units (x, y, z) and projected as the map is seen.
"""
import math
import os
import xml.etree.ElementTree as ET

from common.sheet import RES

TINT = dict(cyan='#5CD8FF', orange='#FF9A3C', purple='#B070FF', green='#6CFF9A', red='#FF5A5A', gold='#FFD060', pink='#FF7ACB', blue='#6CA0FF', white='#FFFFFF')
FLAT = .5                         # a circle on the ground is half as high as it is wide


GRAND = 1.13                      # the command centre is drawn this much larger, as in buildings.py


def spot(x, y, z=0, size=1.0):
    """Where a point of a building lies, in points from the middle of its plate."""
    k = 40 * size / math.sqrt(2)
    return (x + y) * k, (y - x) * k / 2 + z * 34.64 * size


# ---------------------------------------------------------------- parts
def part(image, keys=(), name='', **fields):
    """keys: (seconds, dict of values). fields: what holds all the time."""
    return dict(name=name, image=image, **fields), list(keys)


def emitter(file, at=(0, 0), z=5):
    return dict(name='', particles=file, pos=at, z=z), []


def pulse(image, seconds, low=0, high=200, scale=(4, 4), at=(0, 0), z=2):
    """Light that swells and fades."""
    return part(image, [(0, dict(opacity=low)), (seconds / 2, dict(opacity=high)), (seconds, dict(opacity=low))], pos=at, scale=scale, additive=1, z=z, ease='sineInOut')


def blink(at, colour, seconds, when=0.0, size=1.0, image='fx_dot.png'):
    """A lamp that flashes once."""
    a, b = when * seconds, min(seconds, when * seconds + .5)
    return part(image, [(0, dict(opacity=0)), (a, dict(opacity=0)), ((a + b) / 2, dict(opacity=255)), (b, dict(opacity=0))],
                pos=at, scale=(size, size), color=TINT[colour], additive=1, z=4)


def scan(at, width, colour, seconds, when=0.0, flat=FLAT):
    """A ring that runs outwards. width: in points."""
    s, a = width / 112, when * seconds
    end = min(seconds, a + 1.4)
    return part('fx_ring.png', [(0, dict(opacity=0)), (a, dict(opacity=0, scale=(.1 * s, .1 * s * flat))), (a + .1, dict(opacity=230)), (end, dict(opacity=0, scale=(s, s * flat)))],
                pos=at, color=TINT[colour], additive=1, z=3, ease='sineOut')


def rise(at, colour, seconds, when=0.0, high=46, image='fx_dot.png', size=.5, drift=6):
    """Something small that floats up and fades."""
    a = when * seconds
    end = min(seconds, a + 1.3)
    x, y = at
    return part(image, [(0, dict(opacity=0)), (a, dict(opacity=0, pos=(x, y))), (a + .2, dict(opacity=255)), (end, dict(opacity=0, pos=(x + drift, y + high)))],
                scale=(size, size), color=TINT[colour], additive=1, z=4)


def orbit(radius, z, colour, seconds, lights=3, size=.6, lift=0.0):
    """Lights that go round the building and are hidden behind it."""
    parts = []
    for n in range(lights):
        keys = []
        for k in range(17):
            a = 2 * math.pi * (k / 16 + n / lights)
            front = -math.sin(a)                       # 1 nearest to the viewer
            x, y = radius * 40 * math.cos(a), radius * 20 * math.sin(a) + z * 34.64 + lift * math.cos(a)
            keys.append((seconds * k / 16, dict(pos=(x, y), opacity=255 if front > -.2 else 40)))
        parts.append(part('fx_dot.png', keys, scale=(size, size), color=TINT[colour], additive=1, z=4))
    return parts


def weld(at, seconds, when, colour='white'):
    """A flickering arc."""
    keys, t = [(0, dict(opacity=0))], when * seconds
    for k in range(9):
        on = k % 2 == 0 and k < 8
        keys.append((min(seconds, t), dict(opacity=255 if on else 30 if k < 8 else 0, scale=((.9, .9) if k % 4 == 0 else (.55, .6)))))
        t += .07 + .03 * (k % 3)
    return part('fx_star.png', keys, pos=at, color=TINT[colour], additive=1, z=4)


def run_light(a, b, colour, seconds, when=0.0):
    """A light that runs along a rail."""
    start, end = when * seconds, min(seconds, when * seconds + seconds * .6)
    return part('fx_dot.png', [(0, dict(opacity=0)), (start, dict(opacity=0, pos=a)), (start + .1, dict(opacity=255)), (end - .1, dict(opacity=255)), (end, dict(opacity=0, pos=b))],
                scale=(.6, .6), color=TINT[colour], additive=1, z=3)


# ---------------------------------------------------------------- buildings at work
def docks(colour):
    """Welding, and lights along the rails."""
    return lambda look: [weld(spot(.3, -.7, .9), 4, .05), weld(spot(-.35, .1, 1.0), 4, .4, colour), weld(spot(.1, .7, .95), 4, .7),
                         *(run_light(spot(s * .8, 1.3, .45), spot(s * .8, -1.5, .45), colour, 4, .3 * (s > 0)) for s in (-1, 1))]


ALIVE = {                         # building type: seconds, and the parts that move at a look
    1: (3, lambda k: [weld(spot(0, 0, .6), 3, .1, 'purple'), weld(spot(0, 0, .6), 3, .55, 'purple'), scan(spot(0, 0, .3), 90, 'purple', 3, .1)]
        + [rise(spot(x, y, .5), 'purple', 3, w, 34) for x, y, w in ((.5, -.6, 0), (-.7, 0, .25), (.8, .3, .5))]),
    2: (4, lambda k: [pulse('fx_glow.png', 4, 60, 230, (.62 + .1 * k, .62 + .1 * k), spot(0, 0, 1.1 + .45 * k)), blink(spot(-.6, -.6, 1.1), 'white', 4, .2, 1, 'fx_star.png'),
                      blink(spot(1.1, -.7, 1.1), 'white', 4, .45, 1, 'fx_star.png'), blink(spot(.1, 1.2, 1.2), 'white', 4, .7, 1, 'fx_star.png')]),
    3: (2, lambda k: [part('fx_glow.png', [(t, dict(scale=s, opacity=o)) for t, s, o in ((0, (.3, .4), 150), (.4, (.36, .55), 230), (.9, (.28, .42), 170), (1.4, (.38, .6), 240), (2, (.3, .4), 150))],
                           pos=spot(1, .85, 1.9 + .5 * k), color=TINT['green'], additive=1, z=4), rise(spot(1, .85, 2.1 + .5 * k), 'green', 2, 0, 30), rise(spot(1, .85, 2.1 + .5 * k), 'green', 2, .35, 34, drift=-4)]),
    4: (4, lambda k: orbit(1.05 + .05 * k, 1.45 + .12 * k, 'pink', 4, 3, .7, 14) + [scan(spot(0, 0, .6), 110, 'pink', 4, .3)]),
    5: (3, lambda k: [weld(spot(.4, -.2, 1.2), 3, 0), weld(spot(-.4, -.3, 1.2), 3, .45), scan(spot(0, 0, .45), 100, 'green', 3, .2)]
        + [rise(spot(x, y, 1), 'green', 3, w, 44, 'fx_plus.png', .6) for x, y, w in ((.9, 0, .1), (-.6, -.6, .5))]),
    6: (6, lambda k: orbit(1.9 * GRAND, (2.55 + .35 * k) * GRAND, 'cyan', 6, 3, .8) + [blink(spot(.78, .38, 3.95 + .35 * k, GRAND), 'orange', 6, w) for w in (.1, .6)]),
    7: (3, lambda k: [blink(spot(0, 0, 1.7 + .35 * k), 'orange', 3, 0, 1.6)] + [blink(spot(x, y, 1.8 + .25 * k if y > 0 else 1.45 + .25 * k), 'orange', 3, w) for x, y, w in ((-.85, .85, .2), (.85, .85, .35), (.85, -.85, .5), (-.85, -.85, .65))]),
    8: (4, docks('orange')), 9: (4, docks('green')), 10: (4, docks('cyan')), 11: (4, docks('red')),
    12: (4, lambda k: [blink(spot(-1.5, -1.45, 1.5 + .25 * k), 'orange', 4, .1), blink(spot(1.25, -1.45, 1.5 + .25 * k), 'orange', 4, .5), weld(spot(.3, -.3, 1.2), 4, .6)]),
    13: (8, lambda k: [scan(spot(0, -.6, 1.5 + .25 * k), 130 + 20 * k, 'cyan', 8, w, .8) for w in (0, .3, .6)]),
    14: (3, lambda k: [blink(spot(1.75, -.6, 1.75 + .04 * k), 'red', 3, 0, 1.4), scan(spot(0, 0, .65), 120, 'red', 3, .3)]),
    15: (4, lambda k: [blink(spot(.2, -.2, 1.6 + .3 * k), 'white', 4, .1, 1.3, 'fx_star.png')] + [rise(spot(x, y, 1), 'gold', 4, w, 40, 'fx_star.png', .4) for x, y, w in ((1, -1, .2), (-.9, -.4, .45), (1, .6, .7))]),
    16: (4, lambda k: [pulse('fx_glow.png', 4, 40, 200, (.6, .8), spot(0, 0, 1.2 + .45 * k))] + [rise(spot(x, y, 1.4), 'red', 4, w, 44, size=.4) for x, y, w in ((1.2, -1.2, 0), (-1, -1, .3), (1.1, .9, .55))]),
    17: (3, lambda k: [blink(spot(0, 0, 1.2 + .3 * k), 'red', 3, 0, 1.8), blink(spot(0, 0, 1.2 + .3 * k), 'red', 3, .5, 1.8)]),
    18: (5, lambda k: [blink(spot(-.4, -.3, 1.9 + .2 * k), 'white', 5, .1, 1.2, 'fx_star.png'), blink(spot(0, 0, 2.05 + .2 * k), 'gold', 5, .5, 1.2)]),
    19: (3, lambda k: [blink(spot(x, y, 1.1), 'orange', 3, w, 1.6) for x, y, w in ((-.5, -.5, 0), (.55, -.55, .3), (-.55, .55, .6))]),
    20: (5, lambda k: orbit(1.15, 1.3 + .1 * k, 'green', 5, 2 + k // 2, .7, 18) + [scan(spot(1.15, -1, 1.4), 70, 'cyan', 5, .3, .8)]),
    21: (4, lambda k: [rise(spot(x, y, .8), 'green', 4, w, 30, size=.4, drift=0) for x, y, w in ((.72, -.72, 0), (.72, -.72, .3), (-.72, -.72, .15), (.72, .72, .5), (-.7, -.7, .62))]),
    22: (4, lambda k: [scan(spot(0, 0, .7), 150, 'cyan', 4, 0), scan(spot(0, 0, .7), 150, 'cyan', 4, .4), pulse('fx_glow.png', 4, 30, 200, (.5, .8), spot(0, 0, 1.3 + .15 * k))]),
    23: (3, lambda k: [scan(spot(0, 0, .46), 130, 'gold', 3, 0), scan(spot(0, 0, .46), 130, 'gold', 3, .45)] + [weld(spot(x, y, .9), 3, w, 'cyan') for x, y, w in ((.4, -.4, 0), (-.4, -.4, .3), (.4, .4, .6))]),
    24: (3, lambda k: [pulse('fx_glow.png', 3, 60, 230, (.5, .4), spot(-.35, -1.2, .6)), weld(spot(1.15, -1.1, .85), 3, .1), weld(spot(1.15, -1.1, .85), 3, .6)]
         + [rise(spot(s * 1.05, 1, 2.0 + .25 * k), 'orange', 3, w, 40) for s, w in ((-1, 0), (1, .4))]),
    25: (3, lambda k: [pulse('fx_glow.png', 3, 30, 200, (.7, .5), spot(0, 0, 2.0)), scan(spot(0, 0, 1.1), 130, 'pink', 3, 0)] + [rise(spot(x, y, 2.2), 'pink', 3, w, 40, size=.45) for x, y, w in ((.2, 0, .1), (-.2, .2, .5))]),
    26: (4, lambda k: [pulse('fx_glow.png', 4, 60, 220, (.75, .85), spot(0, -.1, 1.6))]),
    27: (3, lambda k: [blink(spot(0, 0, .95 + .35 * k + .9), 'cyan', 3, 0, 1.5), scan(spot(0, 0, 1.1), 80, 'cyan', 3, .2), weld(spot(1.0, -1.2, .6), 3, .5)]),
    28: (3, lambda k: [blink(spot(.1, -.1, 2.0), 'white', 3, .1, 1.5, 'fx_star.png')] + [rise(spot(x, y, 1.4), c, 3, w, 50, 'fx_star.png', .5) for x, y, c, w in ((1.5, -.5, 'pink', 0), (-.8, -1.2, 'gold', .3), (1, 1.1, 'cyan', .55))]),
}


DISH = 20                         # pictures of the radar's dish, from left to right


def listening(look, seconds):
    """The radar's dish looks around, slower at its ends."""
    keys = []
    for n in [*range(DISH), *range(DISH - 2, 0, -1)]:
        way = math.acos(1 - 2 * n / (DISH - 1)) / math.pi / 2
        keys.append((seconds * (way if len(keys) < DISH else 1 - way), dict(image=f'radar_{look}_{n}.png')))
    return part(f'radar_{look}_0.png', keys, pos=(0, (1.45 + .25 * look) * 40), z=1)


def at_work(kind, look, wide):
    """The building itself, its lights breathing, and what moves on it."""
    seconds, moving = ALIVE[kind]
    at = (0, 72 if wide else 50)
    body = [part(f'radar_{look}.png', pos=at, z=0), listening(look, seconds)] if kind == 13 else [part(f'building_{kind}_{look}.png', pos=at, z=0)]
    return seconds, [*body, pulse(f'light_{kind}_{look}.png', seconds, 0, 130, (4, 4), at, 1), *moving(look)]


# ---------------------------------------------------------------- files
def number(v):
    return f'{v:.2f}'.rstrip('0').rstrip('.')


def words(v):
    return v if isinstance(v, str) else ' '.join(number(q) for q in v) if isinstance(v, (tuple, list)) else number(v)


def write(file, figures, shapes='fx'):
    """figures: armature name -> movement name -> (seconds, parts, loop = 1, events = ()). shapes: whose white shapes they glow with."""
    root = ET.Element('Armatures')
    for name, movements in figures.items():
        armature = ET.SubElement(root, 'Armature', name=name)
        for title, (seconds, parts, *more) in movements.items():
            movement = ET.SubElement(armature, 'Movement', name=title, seconds=number(seconds), loop=str(more[0] if more else 1))
            for n, (fields, keys) in enumerate(parts):
                fields = dict(fields)
                ease = fields.pop('ease', None)
                fields['name'] = fields['name'] or f'p{n}'
                e = ET.SubElement(movement, 'Part', {k: words(v) for k, v in fields.items()})
                for at, values in keys:
                    key = ET.SubElement(e, 'Key', at=number(at), **{k: words(v) for k, v in values.items()})
                    if ease:
                        key.set('ease', ease)
            for at, event in (more[1] if len(more) > 1 else ()):
                ET.SubElement(movement, 'Event', at=number(at), name=event)
    ET.indent(root, ' ')
    path = os.path.join(RES, file)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, 'w') as f:
        f.write(ET.tostring(root, encoding='unicode').replace('"fx_', f'"{shapes}_') + '\n')


# ---------------------------------------------------------------- the base's own figures
def buildings(wide):
    """wide: the types on a larger plate."""
    all_ = {}
    for kind in ALIVE:
        for look in (1, 2, 3):
            all_[f'building_{kind}' + (f'_{look}' if look > 1 else '')] = at_work(kind, look, kind in wide)
    for look in (1, 2, 3):
        more = f'_{look}' if look > 1 else ''
        seconds, parts = at_work(6, look, True)
        all_['zhihuizhongxin_01' + more] = seconds, parts
        burst = [scan(spot(0, 0, 2.6), 300, 'gold', 2, w) for w in (0, .2)] + [rise(spot(x, y, 2), 'gold', 2, .1 * i, 90, 'fx_star.png', .8, 20 * x)
                                                                              for i, (x, y) in enumerate(((1, -1), (-1, -1), (1, 1), (.4, -.6), (-.6, .2)))]
        all_['zhihuizhongxin_02' + more] = 2, parts[:1] + burst, 0
    all_['boost'] = 2, [scan((0, 0), 190, 'gold', 2, 0), scan((0, 0), 190, 'gold', 2, .5), pulse('fx_glow.png', 2, 40, 150, (1.4, .8), (0, 10), 3)]
    gate = lambda seconds, parts, loop=0: (seconds, [part('building_26_2.png', pos=(0, 50)), *parts], loop)
    heart = spot(0, -.1, 1.6)
    swell = lambda seconds, colour, low, high, size: part('fx_glow.png', [(0, dict(opacity=low)), (seconds / 2, dict(opacity=high)), (seconds, dict(opacity=low))],
                                                          pos=heart, scale=size, color=TINT[colour], additive=1, z=2, ease='sineInOut')
    all_['cuansongmen_01'] = gate(4, [swell(4, 'cyan', 40, 130, (.75, .85))], 1)
    all_['cuansongmen_go'] = gate(1.6, [
        part('fx_glow.png', [(0, dict(opacity=60, scale=(.7, .8))), (.7, dict(opacity=255, scale=(1.3, 1.5))), (1.6, dict(opacity=90, scale=(.75, .85)))], pos=heart, color=TINT['cyan'], additive=1, z=2),
        part('cityship_gun_4.png', [(0, dict(pos=(heart[0] + 70, heart[1] - 50), scale=(.7, .7), opacity=0)), (.2, dict(opacity=255)), (.75, dict(pos=heart, scale=(.3, .3))), (.8, dict(opacity=0))], z=3),
        scan(heart, 190, 'cyan', 1.6, .45, 1.1)])
    all_['cuansongmen_02'] = gate(3, [swell(3, 'cyan', 90, 210, (.8, .9)), scan(heart, 110, 'cyan', 3, 0, 1.1), scan(heart, 110, 'cyan', 3, .5, 1.1)])
    all_['cuansongmen_back'] = gate(2, [swell(2, 'gold', 120, 255, (.9, 1)), scan(heart, 140, 'gold', 2, 0, 1.1)]
                                    + [rise((heart[0] + dx, heart[1] - 20), 'gold', 2, w, 60, 'fx_star.png', .6) for dx, w in ((-30, 0), (24, .15), (0, .3))])
    all_['qitikuang_0'] = 3, [part('slot_closed.png', [(0, dict(opacity=120))], color='#44609C')]   # it shall not draw the eye
    all_['stargate'] = 5, [part('place_stargate.png', pos=(0, 96)), pulse('fx_glow.png', 5, 40, 200, (1.3, 1.5), spot(0, .1, 2.4)), scan(spot(0, .1, 2.4), 210, 'purple', 5, 0, 1.1), scan(spot(0, .1, 2.4), 210, 'purple', 5, .5, 1.1)]
    return {'city_buildings': all_}


def ships():
    """Hovering, the engines alight. Heading 0 is straight left."""
    tail = {1: (1, 1), 2: (-1, 1), 3: (-1, -1), 4: (1, -1)}              # where the engines are on the screen
    size = dict(gun=19, tropedo=25, missile=27, laser=29)
    all_ = {}
    for kind, far in size.items():
        for heading, (x, y) in tail.items():
            flame = part('fx_dot.png', [(0, dict(scale=(.7, .7))), (.12, dict(scale=(1.0, .9))), (.24, dict(scale=(.7, .75))), (.4, dict(scale=(.95, .95))), (.5, dict(scale=(.7, .7)))],
                         pos=(x * far, y * far / 2 + 12), color=TINT['orange' if kind == 'laser' else 'cyan'], additive=1, z=1 if y < 0 else -1)
            all_[f'cityship_{kind}_{heading}'] = .5, [part(f'cityship_{kind}_{heading}.png', pos=(0, 8)), flame]
        all_[f'cityship_{kind}_0'] = all_[f'cityship_{kind}_4']
    return {'city_ship': all_}


# ---------------------------------------------------------------- effects of the base
def collected(icon, colour):
    """A resource on its way to the top bar."""
    return 1, [part('fx_glow.png', [(0, dict(scale=(.5, .5))), (.5, dict(scale=(.75, .75))), (1, dict(scale=(.5, .5)))], color=TINT[colour], additive=1, opacity=150, z=-1),
               part(icon, [(0, dict(rotation=-12, scale=(1, 1))), (.25, dict(scale=(.82, 1.05))), (.5, dict(rotation=12, scale=(1, 1))), (.75, dict(scale=(.82, 1.05))), (1, dict(rotation=-12, scale=(1, 1)))]),
               part('fx_star.png', [(0, dict(opacity=0)), (.3, dict(opacity=255, scale=(.9, .9))), (.6, dict(opacity=0, scale=(.3, .3)))], pos=(10, 12), additive=1, z=1)]


def burst(seconds, colours, reach, lights=10, image='fx_star.png', size=.8, lift=0):
    """Things that fly apart."""
    parts = []
    for k in range(lights):
        a = 2 * math.pi * k / lights + .3 * (k % 2)
        r = reach * (1 if k % 2 else .7)
        parts.append(part(image, [(0, dict(pos=(0, lift), opacity=255, scale=(size * .4, size * .4))), (seconds * .35, dict(pos=(r * .75 * math.cos(a), lift + r * .75 * math.sin(a)), scale=(size, size))),
                                  (seconds, dict(pos=(r * math.cos(a), lift + r * math.sin(a) - reach * .25), opacity=0, scale=(size * .3, size * .3), rotation=180))],
                          color=TINT[colours[k % len(colours)]], additive=1, z=2, ease='sineOut'))
    return parts


def flash(seconds, colour, size, lift=0, flat=1.0):
    return part('fx_glow.png', [(0, dict(opacity=255, scale=(size * .3, size * .3 * flat))), (seconds * .25, dict(scale=(size, size * flat))), (seconds, dict(opacity=0, scale=(size * 1.2, size * 1.2 * flat)))],
                pos=(0, lift), color=TINT[colour], additive=1, z=1)


def site(size, half):
    wide, tall = size == 'b', {'s': 1.7, 'm': 1.7, 'b': 2.2}[size]
    top = {'s': 1.5, 'm': 2.1, 'b': 3.0}[size]
    r = 1.72 * (1.25 if wide else 1)
    frame = part(f'scaffold_{size}_{half}.png', pos=(0, tall * 40))
    corner = (r, -r) if half == 'f' else (-r, r)
    lamps = [blink(spot(*corner, top + .05), 'orange', 3, 0, 1.2), blink(spot(r, r, top + .05), 'orange', 3, .33, 1.2), blink(spot(-r, -r, top + .05), 'orange', 3, .66, 1.2)]
    arcs = [weld(spot(x * r, y * r, z * top), 3, w) for x, y, z, w in ((.9, -.3, .4, 0), (.2, -.9, .7, .35), (.9, .5, .8, .65))] if half == 'f' else []
    return 3, [frame, *lamps, *arcs]


def builder(queue, size):
    """The robot of a build queue swings its hammer over the site."""
    lift = {'s': 78, 'm': 92, 'b': 150}[size]
    swing = [(0, dict(rotation=-35)), (.18, dict(rotation=40)), (.26, dict(rotation=25)), (.7, dict(rotation=-35)), (.8, dict(rotation=-35))]
    return .8, [part(f'builder_{queue}.png', [(0, dict(pos=(0, lift))), (.18, dict(pos=(0, lift - 3))), (.7, dict(pos=(0, lift)))], z=1),
                part('builder_hammer.png', swing, pos=(24, lift - 2), anchor=(.5, .17), z=2),
                part('fx_star.png', [(0, dict(opacity=0)), (.17, dict(opacity=0, scale=(.4, .4))), (.2, dict(opacity=255, scale=(1, 1))), (.4, dict(opacity=0, scale=(.6, .6)))], pos=(46, lift + 6), color=TINT['gold'], additive=1, z=3)]


def done(size):
    """A site is finished: light runs up, sparks fly."""
    k = 1.35 if size == 'b' else 1
    return 1.2, [flash(1.2, 'gold', 2.0 * k, 40 * k), scan((0, 10), 300 * k, 'gold', 1.2, 0), scan((0, 10), 230 * k, 'white', 1.2, .15),
                 part('fx_beam.png', [(0, dict(opacity=0, scale=(3.2 * k, .4))), (.2, dict(opacity=230, scale=(4.2 * k, 2.0 * k))), (1.2, dict(opacity=0, scale=(3.4 * k, 2.6 * k)))], anchor=(.5, 0), pos=(0, -30 * k), color=TINT['gold'], additive=1, z=1),
                 *burst(1.2, ['gold', 'orange', 'white'], 120 * k, 12, lift=50 * k)], 0


def effects():
    all_ = dict(
        res_crystal_collect=collected('res_crystal.png', 'purple'), res_elec_collect=collected('res_elec.png', 'gold'), res_gas_collect=collected('res_gas.png', 'green'),
        res_anti_collect=collected('res_antimatter.png', 'pink'), res_credit_collect=collected('res_credit.png', 'cyan'),
        city_res_collect_bgeff=(.7, [flash(.7, 'cyan', 1.2), scan((0, 0), 130, 'white', .7, 0, 1), *burst(.7, ['cyan', 'white'], 70, 10)], 0),
        reward_par=(1, [flash(1, 'gold', 1.8), scan((0, 0), 190, 'gold', 1, 0, 1), *burst(1, ['gold', 'pink', 'cyan', 'green'], 130, 14)], 0),
        notice_powexp_bgefff=(.9, [part('fx_glow.png', [(0, dict(opacity=0, scale=(.5, .2))), (.2, dict(opacity=255, scale=(3.4, .8))), (.9, dict(opacity=0, scale=(4.2, .3)))], color=TINT['gold'], additive=1), *burst(.9, ['gold', 'white'], 150, 10)], 0),
        shipready_eff=(1.1, [flash(1.1, 'cyan', 1.5, 0, FLAT), scan((0, 0), 170, 'cyan', 1.1, 0), scan((0, 0), 120, 'white', 1.1, .12),
                             part('fx_beam.png', [(0, dict(opacity=0, scale=(1.5, .5))), (.2, dict(opacity=255, scale=(1.8, 1.3))), (1.1, dict(opacity=0, scale=(1.1, 1.8)))], anchor=(.5, 0), pos=(0, -10), color=TINT['cyan'], additive=1, z=2)], 0),
        city_tutorial_finger=(1, [part('fx_ring.png', [(0, dict(opacity=0, scale=(.2, .2))), (.3, dict(opacity=0, scale=(.2, .2))), (.4, dict(opacity=255)), (1, dict(opacity=0, scale=(1.0, 1.0)))], color=TINT['gold'], additive=1, z=-1),
                                  part('ui_finger.png', [(0, dict(pos=(34, -38), scale=(1, 1))), (.3, dict(pos=(22, -26), scale=(.9, .9))), (.45, dict(pos=(22, -26), scale=(.9, .9))), (1, dict(pos=(34, -38), scale=(1, 1)))], ease='sineInOut')]),
    )
    for size in 'smb':
        for half in 'bf':
            all_[f'{size}_scaffold_{half}'] = site(size, half)
        all_[f'{size}_scaffold'] = 3, site(size, 'b')[1] + site(size, 'f')[1]
        all_[f'{size}_scaffold_upgradeeff'] = done(size)
        all_[f'{size}_scaffold_buildingicon_1st'], all_[f'{size}_scaffold_buildingicon_2nd'] = builder(1, size), builder(2, size)
    for load in ('', 'd_'):
        for heading in (1, 2, 3, 4):
            bob = [(0, dict(pos=(0, 16))), (.12, dict(pos=(0, 17))), (.25, dict(pos=(0, 16))), (.37, dict(pos=(0, 17.2))), (.5, dict(pos=(0, 16)))]
            all_[f'miningrobot_{load}{heading}'] = .5, [part(f'miningrobot_{load}{heading}.png', bob)]
        all_[f'miningrobot_{load}0'] = all_[f'miningrobot_{load}4']
    return {'city_res_collect': all_}


def make(wide):
    write('anim/city_buildings.skel.xml', buildings(wide), shapes='city')
    write('anim/city_res_collect.skel.xml', effects())
    write('map/png/city_ship.skel.xml', ships(), shapes='city')
