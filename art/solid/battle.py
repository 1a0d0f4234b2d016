"""The campaign: its nebulae and worlds, the walls that its battles fly past, the ships and what they fire."""
import math
import os

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

import motion
from common import sheet, sky
from motion import TINT, burst, flash, part, scan
from starmap import blast, shot

LINES = ['gun', 'tropedo', 'missile', 'laser']
BORDERS = ['metal_border', 'steel_border', 'asteroid__border']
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
    alpha = np.clip(np.maximum(colour.max(-1) * 1.3, 0), 0, 1) * np.clip((1 - np.hypot(x, y)) * 5, 0, 1)
    colour = colour / np.maximum(alpha, 1e-2)[..., None] * alpha[..., None] + sky.stars(size, size, number) * np.clip(alpha * 2, 0, 1)[..., None]
    return sky.picture(np.concatenate([np.clip(colour / np.maximum(alpha, .05)[..., None], 0, 1), alpha[..., None]], -1))


def world(chapter, which):
    """Where a chapter's chief waits; three a chapter, each larger."""
    n = chapter * 3 + which
    stops, air, more = WORLDS[(n * 5 + chapter) % len(WORLDS)]
    r = 96 + 16 * which
    im = sky.planet(r, stops, air, 11 + n, margin=1.36, **more)
    return sky.belt(im, r, 1.22, air, lamps=0, tilt=-.5 + .3 * which, width=.09) if n % 4 == 2 else im


def road(size=(64, 24), fine=4):
    """Leads from one level to the next; the code stretches it along its length."""
    blue = (44, 156, 255)
    im = Image.new('RGBA', [n * fine for n in size], (*blue, 0))
    glow = im.copy()
    ImageDraw.Draw(glow).line([(7 * fine, 12 * fine), (57 * fine, 12 * fine)], fill=(*blue, 230), width=9 * fine)
    im.alpha_composite(glow.filter(ImageFilter.GaussianBlur(3 * fine)))
    draw = ImageDraw.Draw(im)
    draw.rounded_rectangle([3 * fine, 10 * fine, 61 * fine, 14 * fine], 2 * fine, fill='#22B8FF')
    draw.rounded_rectangle([4 * fine, 11 * fine, 60 * fine, 13 * fine], fine, fill='#E8FAFF')
    return im.resize(size, Image.LANCZOS)


def pictures(finished):
    sheet.write('ui/Texture/campaign_road', {'xg_bjx01.png': road()})
    sheet.write('ui/Texture/campaign', {f'xg_galaxy{n + 1:02}.png': nebula(n) for n in range(8)}, scale=1.5)
    sheet.write('ui/Texture/campaign_worlds', {f'xg_star{c + 1:02}{"abc"[k]}.png': world(c, k) for c in range(8) for k in range(3)}, scale=1.5)
    sheet.write('battle/ship/ships', finished([f'battleship_{side}_{line}' for side in ('self', 'enemy') for line in LINES], size=1, outline=4), scale=2)
    for name in BORDERS:
        for far in ('near', 'far'):
            im = finished([f'{name}_{far}'], size=.5, outline=1).popitem()[1]
            if far == 'far':                           # space lies between
                im = Image.merge('RGBA', (*Image.blend(im.convert('RGB'), Image.new('RGB', im.size, '#0C1838'), .5).split(), im.getchannel('A')))
            sheet.save_png(im, os.path.join(sheet.RES, 'battle', 'scene', f'{name}_{far}.png'), 256)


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
                             color=TINT[dict(gun='gold', tropedo='green', missile='orange', laser='cyan')[line]], additive=1, z=2)
    shake = [(0, dict(pos=(0, 0), color='#FFFFFF')), (.06, dict(pos=(5, -up * 3), color='#FF8080')), (.14, dict(pos=(-4, -up * 2), color='#FFB0B0')), (.22, dict(pos=(3, 0))), (.3, dict(pos=(0, 0), color='#FFFFFF'))]
    moves = {
        '_idle': (3, [hull([(0, dict(pos=(0, 0))), (1.5, dict(pos=(0, 4 * up))), (3, dict(pos=(0, 0)))], ease='sineInOut'), *flames(.5)]),
        '_move': (.4, [hull([(0, dict(pos=(0, 0))), (.2, dict(pos=(0, 1.5))), (.4, dict(pos=(0, 0)))]), *flames(1.1)]),
        '_hurt': (.3, [hull(shake), *flames(.4)], 0),
        '_dead': (1.1, [hull([(0, dict(opacity=255, rotation=0)), (.45, dict(opacity=255, rotation=14, color='#806060')), (.9, dict(opacity=0, rotation=26))]), flash(1.1, 'orange', 2.2), scan((0, 0), 230, 'gold', 1.1, .1, 1),
                        *burst(1.1, ['orange', 'gold', 'red', 'white'], 115, 16, 'fx_dot.png', 1.1)], 0),
        '_attack': (.7, [hull([(0, dict(pos=(0, 0))), (.18, dict(pos=(0, 5 * up))), (.24, dict(pos=(0, -7 * up))), (.7, dict(pos=(0, 0)))], ease='sineOut'), *flames(.5), muzzle(.2)], 0, [(.22, 'effect')])}
    if name == 'self_missile1':
        moves['_bullet'] = shot('orange', 1.4, .7)
    motion.write(f'battle/ship/{name}.skel.xml', {name: {name + suffix: what for suffix, what in moves.items()}})


def beam(colour, seconds):
    """A beam 200 points long, to the right, to be stretched."""
    return seconds, [part('fx_beam.png', [(0, dict(opacity=255)), (seconds / 4, dict(opacity=170)), (seconds / 2, dict(opacity=255)), (seconds * .75, dict(opacity=170)), (seconds, dict(opacity=255))], name='event_Layer', rotation=90, anchor=(.5, 0), scale=(.7, 1.56),
                          color=TINT[colour], additive=1)]


def cast(colour, seconds=.6, size=1.0):
    """Power gathers."""
    return seconds, [part('fx_ring.png', [(0, dict(opacity=0, scale=(size, size))), (seconds * .3, dict(opacity=230)), (seconds, dict(opacity=0, scale=(.1, .1)))], color=TINT[colour], additive=1), flash(seconds, colour, .8 * size)], 0


def effects():
    hint = part('ic_target.png', [(0, dict(opacity=0, scale=(2.4, 2.4))), (.25, dict(opacity=255, scale=(1, 1))), (.7, dict(opacity=255)), (1, dict(opacity=0))], ease='sineOut')
    return {'common_effect': dict(
        atk_hint=(1, [hint, scan((0, 0), 150, 'red', 1, .1, 1)], 0), common_dead_eff=blast(2, ['orange', 'gold', 'red'], 14), common_dead=blast(2.4, ['orange', 'gold', 'white', 'red'], 18),
        common_skillcast1=cast('gold'), tutorial_atkeff=cast('gold', .6, 1.4), laser_cast=cast('cyan'), laser_cast_tutorial=cast('cyan', .6, 1.5),
        gun_bullet=shot('gold', .9, .45), tropedo_bullet=shot('green', 1.1, .8), laser_bullet=beam('cyan', 1), laser_bullet_tutorial=beam('cyan', 1),
        common_gunhit=blast(.8, ['gold', 'orange'], 7), hit_magic=blast(1.3, ['green', 'white'], 10), common_missilehit=blast(1.5, ['orange', 'red', 'gold'], 12), common_laserhit=blast(.9, ['cyan', 'white'], 8))}


def make(finished):
    pictures(finished)
    for side in ('self', 'enemy'):
        for line in LINES:
            ship(side, line)
    motion.write('ui/UI_anim/common_effect.skel.xml', effects())
