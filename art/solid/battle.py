"""The campaign: its nebulae and worlds, the walls that its battles fly past, the ships and what they fire."""
import math
import os

import numpy as np
from PIL import Image, ImageFilter

import motion
from common import sheet, sky
from motion import TINT, flash, part
from starmap import shot

LINES = ['gun', 'tropedo', 'missile', 'laser']
FLEETS = [('self', line) for line in LINES] + [('enemy', line + look) for look in ('', '2', '3', '4') for line in LINES]     # a stronger class has another shell
BORDERS = ['metal_border', 'steel_border', 'asteroid__border']
STONE = [(0, '#1A1430'), (.35, '#44365A'), (.7, '#77607A'), (1, '#C8A4A0')]
NEBULAE = [('#2A58D8', '#D84AA8', '#FFB070'), ('#C83A28', '#F0A030', '#40C8FF'), ('#7A2040', '#E85A70', '#FFD0B0'), ('#B82858', '#F06A9A', '#FFE0C0'), ('#8A2A9A', '#E84A80', '#60E0FF'),
           ('#1A7A6A', '#C8903A', '#FFE090'), ('#1858C8', '#20C8C0', '#FF7AB0'), ('#2838B8', '#E04070', '#80C0FF')]
WORLDS = [(sky.TERRA, '#5CC0FF', {}), (sky.LAVA, '#FF8A40', dict(lava='#FF7A18')), (sky.GAS, '#FFB0D0', dict(bands=6)), (sky.ICE, '#A8E8FF', {}),
          ([(0, '#2A4A1A'), (.5, '#6A8A2A'), (.55, '#A8A050'), (.8, '#7A6A30'), (1, '#E8E0A0')], '#B0FF70', {}), ([(0, '#2A1440'), (.5, '#6A3AA0'), (.55, '#A070D8'), (1, '#F0D8FF')], '#C880FF', {})]


def nebula(number, size=560):
    """A cloud of its own colours and shape, clear around it."""
    outer, inner, heart = (sky.rgb(c) for c in NEBULAE[number])
    y, x = np.mgrid[-1:1:size * 1j, -1:1:size * 1j]
    flat, k = x * 0 + number, 1.5 + .25 * (number % 4)
    bend = sky.clouds(x * k + 9, y * k + 9, flat, 5, number)
    thick = sky.clouds(x * k + 2.4 * bend, y * k * (1 + .3 * (number % 3)) + 2.4 * bend, flat, 7, number + 20, .56)
    fine = sky.clouds(x * 4 + 3 * bend, y * 4 + 3 * thick, flat, 6, number + 30)
    r = np.hypot(x, y * (1 + .3 * (number % 3))) + .5 * (bend - .5)
    shell = np.exp(-((r - .5) / .14) ** 2) if number % 3 == 1 else np.clip(1 - r, 0, 1) ** .8     # what blew up leaves a shell
    light = np.clip((thick - .3) * 2.3, 0, 1) * np.clip(shell * 1.7, 0, 1) * (.5 + fine)
    dust = np.clip((fine - .56) * 5, 0, 1) * .55
    mix = np.clip((r + .7 * (thick - .5)) / .62, 0, 1)[..., None]
    colour = (inner * (1 - mix) + outer * mix) * light[..., None] * 1.9 * (1 - dust[..., None]) + heart * (np.clip(light - .55, 0, 1) ** 1.5 * np.clip(1 - r * 1.4, 0, 1))[..., None] * 3
    peak = colour.max(-1, keepdims=True)
    colour = np.minimum(colour / np.maximum(peak, 1), 1) + .3 * np.clip(peak - 1, 0, 2)             # the brightest keep their colours, too
    solid = np.clip(colour.max(-1) * 1.3, 0, 1)
    frayed = np.clip((1 - np.hypot(x, y) * (1 + .8 * np.clip(.6 - fine, 0, 1))) * 2.2, 0, 1) ** 1.4
    colour += sky.stars(size, size, number) * np.clip(solid * 2, 0, 1)[..., None]
    return sky.picture(np.concatenate([np.clip(colour / np.maximum(solid, .05)[..., None], 0, 1), (solid * frayed)[..., None]], -1))


def world(chapter, which):
    """Where a chapter's chief waits; three a chapter, each larger."""
    n = chapter * 3 + which
    stops, air, more = WORLDS[(n * 5 + chapter) % len(WORLDS)]
    r = 96 + 16 * which
    im = sky.planet(r, stops, air, 11 + n, margin=1.36, **more)
    return sky.belt(im, r, 1.22, air, lamps=0, tilt=-.5 + .3 * which, width=.09) if n % 4 == 2 else im


def road(size=(64, 24)):
    """Light that leads from one level to the next; the code stretches it along its length."""
    x, y = np.linspace(0, 1, size[0]), np.abs(np.arange(size[1]) - size[1] / 2 + .5)
    ends = np.clip(np.minimum(x, 1 - x) / .22, 0, 1)
    ends = (ends * ends * (3 - 2 * ends))[None, :, None]
    core, glow = np.exp(-(y / 1.5) ** 2)[:, None, None], np.exp(-(y / 5) ** 2)[:, None, None]
    colour = sky.rgb('#2C9CFF') * (1 - core) + sky.rgb('#D8F4FF') * core
    return sky.picture(np.concatenate([np.broadcast_to(colour, (size[1], size[0], 3)), np.maximum(core, .7 * glow) * ends], -1))


def pictures(finished):
    sheet.write('ui/Texture/campaign_road', {'xg_bjx01.png': road()})
    sheet.write('ui/Texture/campaign', {f'xg_galaxy{n + 1:02}.png': nebula(n) for n in range(8)}, scale=1.5)
    sheet.write('ui/Texture/campaign_worlds', {f'xg_star{c + 1:02}{"abc"[k]}.png': world(c, k) for c in range(8) for k in range(3)}, scale=1.5)
    sheet.write('battle/ship/ships', finished([f'battleship_{side}_{line}' for side, line in FLEETS], size=1, outline=4), scale=2, page='battle')
    for name in BORDERS:
        for far in ('near', 'far'):
            im = asteroids(far) if name == 'asteroid__border' else finished([f'{name}_{far}'], size=.5, outline=1).popitem()[1]
            if far == 'far':                           # space lies between
                im = Image.merge('RGBA', (*Image.blend(im.convert('RGB'), Image.new('RGB', im.size, '#0C1838'), .5).split(), im.getchannel('A')))
            sheet.save_png(im, os.path.join(sheet.RES, 'battle', 'scene', f'{name}_{far}.png'), 256)


# ---------------------------------------------------------------- what a battle flies past
def cloud(seed, thick, size=512):
    """Repeats. White: the game tints it."""
    a, b, fine = (sky.endless(size, seed + k, r) for k, r in enumerate((2.1, 1.9, 1.7)))
    y, x = np.mgrid[0:size, 0:size]
    q = a[(y + ((fine - .5) * 90).astype(int)) % size, (x + ((b - .5) * 160).astype(int)) % size]                   # stirred
    alpha = np.clip((q - .46) * 2.2, 0, 1) ** 1.3 * (.45 + .9 * fine) * thick
    return sky.picture(np.concatenate([np.ones((size, size, 3)), np.clip(alpha, 0, 1)[..., None]], -1))


def rock(radius, seed, shade):
    """Broken off something larger: flat faces with worn edges, struck by what flew past. Lit from the top left."""
    roll, size = np.random.default_rng(seed), int(radius * 2.5)
    y, x = np.mgrid[-1.25:1.25:size * 1j, -1.25:1.25:size * 1j]
    around, up = roll.uniform(0, 2 * math.pi, 22), np.concatenate([np.full(9, .08), roll.uniform(.25, .95, 13)])
    around[:9] = np.arange(9) * 2 * math.pi / 9 + roll.uniform(-.3, .3, 9)
    out, far = np.sqrt(1 - up ** 2), roll.uniform(.74, 1, 22)
    faces = [(d - o * (math.cos(a) * x + math.sin(a) * y)) / u for a, u, o, d in zip(around, up, out, far)]
    worn = 14
    z = -np.log(sum(np.exp(np.clip(-worn * f, -60, 60)) for f in faces)) / worn
    shape = z > 0
    grain = sky.clouds(x * 3 + 9, y * 3 + seed % 97, x * 0, 5, seed % 1000)
    turn = roll.uniform(0, 2 * math.pi)
    for n in range(roll.integers(0, 4)):
        a, d, r = turn + 2.1 * n, roll.uniform(.3, .6), roll.uniform(.08, .24)
        off = np.hypot(x - d * math.cos(a), y - d * math.sin(a)) / r + .5 * (grain - .5)
        z += r * (.1 * np.exp(-((off - 1.05) / .2) ** 2) - .45 * np.clip(1 - off ** 2, 0, 1))
    z += .1 * (grain - .5)
    dy, dx = np.gradient(z, 2.5 / size)
    normal = np.stack([-dx, -dy, np.ones_like(z)], -1)
    normal /= np.linalg.norm(normal, axis=-1, keepdims=True)
    sun, back = np.array([-.62, -.68, .39]), np.array([.75, .6, .25])
    light = np.clip(normal @ sun, 0, 1) * .9 + .16 + .3 * (grain - .5)
    colour = sky.ramp(light, STONE) + (np.clip(normal @ back, 0, 1) ** 2)[..., None] * sky.rgb('#3058C8') * .35
    return sky.picture(np.concatenate([np.clip(colour * shade, 0, 1), shape[..., None]], -1))


def asteroids(far, long=1024, fine=3):
    """A wall of rocks that repeats upwards, closed on its right side. What lies farther away is smaller and more."""
    wide, k, count = (128, 1, 13) if far == 'near' else (256, .62, 21)
    roll = np.random.default_rng(7 if far == 'near' else 8)
    im = Image.new('RGBA', (wide * fine, long * fine), (0, 0, 0, 0))
    for row, (off, least, most) in enumerate([(0, 56, 68), (26, 30, 44), (58, 9, 24)]):       # the small ones drift before it
        for n in range(count):
            radius = roll.uniform(least, most) * k
            at = wide - (off + roll.uniform(-12, 12)) * k, long * (n + roll.uniform(.35, .65) + row / 3) / count
            stone = rock(radius * fine, int(roll.integers(1, 9999)), (.5, .75, .9)[row])
            edge = Image.new('RGBA', stone.size, (6, 11, 24, 0))
            edge.putalpha(stone.getchannel('A').filter(ImageFilter.MaxFilter(2 * fine + 1)).filter(ImageFilter.GaussianBlur(fine / 2)))
            edge.alpha_composite(stone)
            for again in (-long, 0, long):
                sheet_at = [round(at[0] * fine - edge.width / 2), round((at[1] % long + again) * fine - edge.height / 2)]
                whole = Image.new('RGBA', im.size, (0, 0, 0, 0))
                whole.paste(edge, sheet_at)
                im.alpha_composite(whole)
    return im.resize((wide, long), Image.LANCZOS)


def wanderer():
    """A small world with its moon, lit from where the fleets are lit."""
    stops, air, more = WORLDS[1]
    im = sky.planet(84, stops, air, 23, margin=1.5, **more)
    moon = sky.planet(15, sky.ICE, '#A8C8FF', 5, margin=1.2)
    im.alpha_composite(moon, (im.width - moon.width - 4, 18))
    return im


def backdrop():
    folder = os.path.join(sheet.RES, 'battle', 'scene')
    for name, seed, thick in (('cloud1', 3, .34), ('cloud22', 14, .3)):
        sheet.save_png(cloud(seed, thick), os.path.join(folder, f'battle_bg_{name}.png'), 64)
    dim = lambda im, share: Image.merge('RGBA', (*im.convert('RGB').split(), im.getchannel('A').point(lambda v: int(v * share))))
    drifting = {f'battle_bg_nebula0{n}.png': dim(nebula(kind, 300), .3) for n, kind in enumerate((0, 4, 6, 2, 5, 7))}
    sheet.write('battle/scene/battle_map1', drifting | {'battle_bg_world.png': wanderer()}, scale=.6, colours=256, page='battle')


# ---------------------------------------------------------------- explosions and beams
def fire(k, size=256, last=7):
    """One of the pictures of an explosion: a white heart, a ball of fire, smoke that thins out."""
    t, (y, x) = k / last, np.mgrid[-1:1:size * 1j, -1:1:size * 1j]
    r, z = np.hypot(x, y), x * 0 + 2.2 * t
    bend = sky.clouds(x * 2 + 5, y * 2 + 5, z, 4, 3)
    fine = sky.clouds(x * 3.4 + 1.6 * bend, y * 3.4 + 1.6 * bend - t, z, 6, 9, .55)
    d = r / (.3 + .58 * (1 - (1 - t) ** 2.2)) + 1.15 * (fine - .5) + .7 * (bend - .5)
    heat = np.clip((1.15 - d) * (1.55 - 1.45 * t) + (fine - .45) * 1.1 * (1 - .4 * t), 0, 1.4)
    stops = [(0, '#1A0E12'), (.22, '#5C1A10'), (.42, '#E2480E'), (.62, '#FF961E'), (.85, '#FFE278'), (1.1, '#FFFFF6'), (1.4, '#FFFFFF')]
    colour = np.stack([np.interp(heat, [s for s, _ in stops], [sky.rgb(c)[i] for _, c in stops]) for i in range(3)], -1)
    alpha = np.clip((1.02 - d) * 2.6, 0, 1) * np.clip(1.9 - 1.9 * t ** 1.6, 0, 1) * np.clip((1 - r) * 6, 0, 1) * np.where(heat < .3, .35 + heat * 2, 1).clip(0, 1)
    return sky.picture(np.concatenate([np.clip(colour, 0, 1), np.clip(alpha, 0, 1)[..., None]], -1))


def ray(wide=256, high=96):
    """A beam from left to right: white, cyan around it, then blue."""
    y, x = np.mgrid[-1:1:high * 1j, 0:wide]
    y, end = np.abs(y), np.clip(np.minimum(x, wide - 1 - x) / 12, 0, 1)
    light = sum(np.exp(-(y / w) ** 2)[..., None] * sky.rgb(c) * k for w, c, k in ((.07, '#FFFFFF', 1.5), (.2, '#40D0FF', .9), (.52, '#1868FF', .6)))
    light = light * (np.clip((1 - y) * 3, 0, 1) * end)[..., None]
    alpha = np.clip(light.max(-1), 0, 1)
    return sky.picture(np.concatenate([np.clip(light / np.maximum(alpha, .02)[..., None], 0, 1), alpha[..., None]], -1))


def lights():
    sheet.write('ui/Texture/blast', {f'fx_blast{k + 1}.png': fire(k) for k in range(7)}, scale=1)
    sheet.write('battle/skill/ray', {'battle_ray.png': ray()}, scale=1)


def sparks(seconds, colour, reach, lights, size=1.0, image='fx_streak.png', begin=0.0):
    """They fly apart, their light behind them."""
    parts = []
    for k in range(lights):
        a = 2 * math.pi * (k + .37 * (k % 3)) / lights
        r, way = reach * (.62 + .38 * (k * 7 % 5) / 4), (math.cos(a), math.sin(a))
        parts.append(part(image, [(0, dict(opacity=0, pos=(0, 0))), (begin, dict(opacity=255, pos=(way[0] * r * .15, way[1] * r * .15), scale=(.6 * size, .35 * size))), (seconds * .45, dict(scale=(.7 * size, .7 * size))),
                                  (seconds, dict(pos=(way[0] * r, way[1] * r), opacity=0, scale=(.3 * size, .3 * size)))], rotation=90 - math.degrees(a), color=TINT[colour], additive=1, z=3, ease='sineOut'))
    return parts


def explosion(size, lights=20, step=.07, colour='gold', ring='gold'):
    """size: of the ball of fire, in points."""
    seconds = 7 * step + .25
    ball = part('fx_blast1.png', [(k * step, dict(image=f'fx_blast{k + 1}.png')) for k in range(7)] + [(7 * step, dict(opacity=255)), (seconds, dict(opacity=0))], scale=(size / 256, size / 256), z=1)
    ring_ = part('fx_ring.png', [(0, dict(opacity=220, scale=(.1, .1))), (min(.5, seconds), dict(opacity=0, scale=(size / 95, size / 95)))], color=TINT[ring], additive=1, z=2, ease='sineOut')
    return seconds, [flash(seconds * .8, 'orange', size / 110), ball, ring_, *sparks(seconds, colour, size * .62, lights, size / 150)], 0


def splash(colour, size, lights=7, seconds=.42):
    """A hit without fire."""
    return seconds, [flash(seconds, colour, size / 90), part('fx_star.png', [(0, dict(opacity=255, scale=(size / 50, size / 50))), (seconds * .7, dict(opacity=0, scale=(size / 90, size / 90), rotation=40))], additive=1, z=2),
                     *sparks(seconds, colour, size * .7, lights, size / 120)], 0


# ---------------------------------------------------------------- figures
def ship(side, line):
    """up: where its nose points. The event 'effect' comes when the part 'muzzle' flashes."""
    name, picture = (f'self_{line}1' if side == 'self' else f'enemy_{line}'), f'battleship_{side}_{line}.png'
    up, far = (1, 52) if side == 'self' else (-1, 48)
    glow = 'cyan' if side == 'self' else 'red'
    flames = lambda size: [part('fx_streak.png', [(0, dict(scale=(1.6, size))), (.2, dict(scale=(2.0, size * 1.25))), (.4, dict(scale=(1.6, size)))], pos=(x, -up * (far + 12 * size)), rotation=0 if up > 0 else 180,
                                color=TINT[glow], additive=1, z=-1) for x in (-13, 13)]
    hull = lambda keys, **more: part(picture, keys, name='body', **more)
    muzzle = lambda at: part('fx_glow.png', [(0, dict(opacity=0, scale=(.1, .1))), (at, dict(opacity=0)), (at + .05, dict(opacity=255, scale=(.6, .6))), (at + .3, dict(opacity=0, scale=(.2, .2)))], name='muzzle', pos=(0, up * far),
                             color=TINT[dict(gun='gold', tropedo='green', missile='orange', laser='cyan')[line.rstrip('234')]], additive=1, z=2)
    shake = [(0, dict(pos=(0, 0), color='#FFFFFF')), (.06, dict(pos=(5, -up * 3), color='#FF8080')), (.14, dict(pos=(-4, -up * 2), color='#FFB0B0')), (.22, dict(pos=(3, 0))), (.3, dict(pos=(0, 0), color='#FFFFFF'))]
    moves = {
        '_idle': (3, [hull([(0, dict(pos=(0, 0))), (1.5, dict(pos=(0, 4 * up))), (3, dict(pos=(0, 0)))], ease='sineInOut'), *flames(.5)]),
        '_move': (.4, [hull([(0, dict(pos=(0, 0))), (.2, dict(pos=(0, 1.5))), (.4, dict(pos=(0, 0)))]), *flames(1.1)]),
        '_hurt': (.3, [hull(shake), *flames(.4)], 0),
        '_dead': (.7, [hull([(0, dict(opacity=255, rotation=0, color='#FFFFFF')), (.12, dict(color='#FF9060')), (.4, dict(rotation=8, opacity=255, color='#503838')), (.7, dict(opacity=0, rotation=16))])], 0),
        '_attack': (.7, [hull([(0, dict(pos=(0, 0))), (.18, dict(pos=(0, 5 * up))), (.24, dict(pos=(0, -7 * up))), (.7, dict(pos=(0, 0)))], ease='sineOut'), *flames(.5), muzzle(.2)], 0, [(.22, 'effect')])}
    if name == 'self_missile1':
        moves['_bullet'] = shot('orange', 1.4, .7)
    motion.write(f'battle/ship/{name}.skel.xml', {name: {name + suffix: what for suffix, what in moves.items()}})


def beam(begins=.5, wide=1.0, seconds=.3):
    """200 points long, to be stretched. begins: 0 at the figure's place, to the right; .5 around it."""
    return seconds, [part('battle_ray.png', [(0, dict(scale=(.782, wide))), (seconds / 2, dict(scale=(.782, wide * .8))), (seconds, dict(scale=(.782, wide)))], name='event_Layer', anchor=(begins, .5), additive=1)]


def wreck():
    """What is left of a ship flies apart and glows for a while."""
    pieces = []
    for k in range(9):
        a, r = 2.4 * k, 26 + 9 * (k * 5 % 7)
        pieces.append(part('fx_shard.png', [(0, dict(pos=(8 * math.cos(a), 8 * math.sin(a)), rotation=40 * k)), (2.6, dict(pos=(r * math.cos(a), r * math.sin(a)), rotation=40 * k + 200 * (-1) ** k))],
                           scale=(1.7 - .1 * k, 1.5), color=('#8A94B0', '#5C6480', '#A06048')[k % 3], z=1, ease='sineOut'))
    return 2.6, [part('fx_glow.png', [(0, dict(opacity=220)), (1.2, dict(opacity=120)), (2.6, dict(opacity=0))], scale=(.9, .9), color=TINT['orange'], additive=1), *pieces], 0


def cast(colour, seconds=.6, size=1.0):
    """Power gathers."""
    return seconds, [part('fx_ring.png', [(0, dict(opacity=0, scale=(size, size))), (seconds * .3, dict(opacity=230)), (seconds, dict(opacity=0, scale=(.1, .1)))], color=TINT[colour], additive=1), flash(seconds, colour, .8 * size)], 0


def hint():
    """Under the fleet that fires. White: the game gives it the side's colour."""
    return 1.2, [part('fx_glow.png', [(0, dict(opacity=150)), (.6, dict(opacity=210)), (1.2, dict(opacity=150))], scale=(2.2, 2.0), additive=1, ease='sineInOut'),
                 part('fx_ring.png', [(0, dict(scale=(1.5, 1.5))), (.6, dict(scale=(1.6, 1.6))), (1.2, dict(scale=(1.5, 1.5)))], opacity=210, additive=1, z=1, ease='sineInOut')]


def effects():
    return {'common_effect': dict(
        atk_hint=hint(), common_dead_eff=explosion(230), common_dead=wreck(),
        common_skillcast1=cast('gold', .4), tutorial_atkeff=cast('gold', .4, 1.4), laser_cast=cast('cyan', .4, 1.5), laser_cast_tutorial=cast('cyan', .4, 1.5),
        gun_bullet=volley(), tropedo_bullet=torpedo(), laser_bullet=beam(), laser_bullet_tutorial=beam(0, .55),
        common_gunhit=splash('gold', 80), hit_magic=splash('green', 120, 10), common_missilehit=explosion(120, 8, .05), common_laserhit=splash('cyan', 90, 6, .34))}


def volley():
    """Bolts side by side."""
    parts = []
    for k, (x, y) in enumerate(((0, 0), (-20, 12), (-20, -12), (-44, 4), (-44, -6))):
        parts += [part('fx_streak.png', [(0, dict(scale=(1.5, 1.0))), (.1, dict(scale=(1.9, 1.15))), (.2, dict(scale=(1.5, 1.0)))], rotation=90, pos=(x - 16, y), color=TINT['gold'], additive=1),
                  part('fx_dot.png', scale=(.55, .45), pos=(x, y), additive=1, z=1)]
    return .2, parts


def torpedo():
    """A spinning ball of light."""
    turn = lambda by: [(0, dict(rotation=0)), (.6, dict(rotation=by))]
    return .6, [part('fx_glow.png', scale=(.42, .42), color=TINT['green'], additive=1), part('fx_star.png', turn(180), scale=(1, 1), color=TINT['green'], additive=1, z=1), part('fx_ring.png', turn(-180), scale=(.24, .16), additive=1, z=1),
                part('fx_dot.png', scale=(.8, .8), additive=1, z=2)]


def make(finished):
    pictures(finished)
    backdrop()
    lights()
    for fleet in FLEETS:
        ship(*fleet)
    motion.write('ui/UI_anim/common_effect.skel.xml', effects())
    motion.write('battle/scene/battle_bg_obj.skel.xml', {'battle_bg_obj': dict(battle_bg_obj01=(4, [part('battle_bg_world.png', scale=(.62, .62), color='#98A0B8')]))})
