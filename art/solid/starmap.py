"""The star map: its sheets, its tiles, and the figures of bases and fleets."""
import base64
import os
import zlib

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

import motion
from common import sheet, sky
from motion import TINT, burst, emitter, flash, part, pulse, scan

FOLDER = os.path.join(sheet.RES, 'map', 'png')
SHIPS = 'gunship tropedoship missileship lasership lead scoutship gathership alienship'.split()
HEADINGS = range(1, 9)
POINTS = ['crystal', 'elec', 'gas', 'antimatter', 'credit', *(f'alien{n}' for n in range(1, 9))]
RADIUS = 84                       # of a grown base's planet; it covers two tiles by two
WORLDS = dict(                    # what a base looks like is its owner's; how large it is and what it wears, its level
    terra=(sky.TERRA, '#5CC0FF', {}),
    ocean=([(0, '#04204A'), (.62, '#0E6CA8'), (.72, '#3CC8D0'), (.76, '#E8D8A0'), (.84, '#58A868'), (1, '#F0F8F0')], '#6CE0FF', {}),
    desert=([(0, '#7A3A1C'), (.01, '#8A4824'), (.45, '#C87A3C'), (.7, '#E8B070'), (1, '#FFF0D0')], '#FFC890', {}),
    ice=([(0, '#3A7AA8'), (.2, '#6AB8D8'), (.45, '#B8E8F8'), (.65, '#F0FCFF'), (1, '#FFFFFF')], '#B8F0FF', {}),
    lava=(sky.LAVA, '#FF7A40', dict(lava='#FF6A20')),
    jungle=([(0, '#0C3A4C'), (.36, '#14707A'), (.4, '#A8B858'), (.5, '#2C7A2C'), (.75, '#145A34'), (1, '#A8D878')], '#8CFFB0', {}),
    violet=([(0, '#2A1A5A'), (.42, '#5A3CA8'), (.46, '#F0B8E0'), (.6, '#C060B8'), (.8, '#7A2C8A'), (1, '#FFE8FF')], '#D88CFF', {}),
    giant=(sky.GAS, '#FFC8A0', dict(bands=5)))
BELTS = [(1.12, '#5CC8FF', 0, -.25), (1.24, '#FFFFFF', 8, -.25), (1.36, '#FFC850', 14, -.25), (1.2, '#FF9A3C', 10, .5)]


def worlds():
    """At 1.5 pixels a point, all of the largest size."""
    r = RADIUS * 1.5
    all_ = {f'world_{name}.png': sky.planet(r, stops, air, 5 + 3 * n, margin=1.22, **how) for n, (name, (stops, air, how)) in enumerate(WORLDS.items())}
    for n, (share, colour, lamps, tilt) in enumerate(BELTS):
        for half, im in zip(('far', 'near'), sky.belt_halves(int(r * 2.9), r, share, colour, lamps=lamps, tilt=tilt)):
            all_[f'belt_{n + 1}_{half}.png'] = im
    return all_


def course(colour):
    """A march's texture: an arrow every 32 points on a band of light that runs through."""
    n, c = 256, tuple(int(colour[i:i + 2], 16) for i in (1, 3, 5))
    y = np.abs(np.arange(n) - n / 2 + .5) / 4                       # points from the middle
    band = np.zeros((n, n, 4), np.uint8)
    band[..., :3] = c
    band[..., 3] = (255 * (.3 * np.exp(-(y / 9) ** 2) + .16 * np.exp(-(y / 2) ** 2)))[:, None]
    arrows = Image.new('L', (3 * n, n))
    pen = ImageDraw.Draw(arrows)
    for x in range(40, 3 * n, 128):
        pen.line([(x - 12, 90), (x + 30, 128), (x - 12, 166)], fill=255, width=17, joint='curve')
    im, middle = Image.fromarray(band), (n, 0, 2 * n, n)
    for mask, tint in ((arrows.filter(ImageFilter.GaussianBlur(12)).point(lambda v: int(v * .9)), c), (arrows, [int(v + (255 - v) * .55) for v in c])):
        layer = Image.new('RGB', (n, n), tuple(tint))
        layer.putalpha(mask.crop(middle))
        im.alpha_composite(layer)
    return im.resize((64, 64), Image.LANCZOS)


def tile():
    """Two of the four edges; its neighbours draw the others."""
    im = Image.new('RGBA', (1024, 512))
    ImageDraw.Draw(im).line([(0, 256), (512, 2), (1023, 256)], fill='#5CB8F030', width=6)
    return im.resize((256, 128), Image.LANCZOS)


def border():
    """Where the map ends: a curtain of light on the tile's lower left edge."""
    im = Image.new('RGBA', (512, 512))
    pen = ImageDraw.Draw(im)
    for k in range(120):
        pen.line([(0, 256 - k), (256, 384 - k)], fill='#5CC8FF%02X' % int(150 * (1 - k / 120) ** 2), width=2)
    pen.line([(0, 256), (256, 384)], fill='#E8F8FFFF', width=5)
    return im.filter(ImageFilter.GaussianBlur(1))


def bubble():
    """A round shield, seen from outside."""
    y, x = np.mgrid[-1:1:256j, -1:1:256j]
    r = np.hypot(x, y)
    a = np.clip(r, 0, 1) ** 5 * .75 * (r < .97) + .9 * np.exp(-((r - .96) / .018) ** 2) + .35 * np.exp(-(((x + .38) / .3) ** 2 + ((y + .5) / .16) ** 2))
    return sky.picture(np.concatenate([np.ones((256, 256, 3)), np.clip(a, 0, 1)[..., None]], -1))


def zone(width=1125, height=562):
    """A whole star zone from above: clouds in a diamond, brighter towards the middle."""
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    u, v = x / width * 2 - 1, y / height * 2 - 1
    depth = 1 - np.abs(u) - np.abs(v)                                           # 0 at the rim
    clouds = sky.nebula(width, height, 9, ('#2A6CE8', '#9A4CF0', '#FFB070'), 1.5, 170)
    r = np.hypot(u, v)
    arms = (.5 + .5 * np.cos(2 * np.arctan2(v, u) + 6 * np.log(r + .03))) ** 2
    heart = (1.4 * np.exp(-r / .1) * (.2 + .8 * arms))[..., None] * sky.rgb('#A88CFF') + (1 / (1 + (r / .016) ** 2))[..., None] * sky.rgb('#FFE2C0')
    colour = 1 - (1 - np.clip(clouds * 1.1 + sky.rgb('#0C2050') * .5, 0, 1)) * (1 - np.clip(heart, 0, 1))
    rim = np.exp(-np.abs(depth) * 140)[..., None]
    colour = 1 - (1 - colour) * (1 - rim * sky.rgb('#8CE0FF'))
    alpha = np.clip(np.clip(depth * 300, 0, 1) * .9 + rim[..., 0], 0, 1)
    return sky.picture(np.concatenate([colour, alpha[..., None]], -1))


def pictures(finished):
    points = {f'starmap_{n}.png': im for n, im in zip(POINTS, finished([f'starmap_{n}' for n in POINTS], size=1).values())}
    sheet.write('map/png/starmap', {**points, 'wormhole_ entrance.png': sky.wormhole(), 'starmap_bordereff.png': border()}, scale=2, page='starmap')
    sheet.write('map/png/map_ship0', finished([f'mapship_{k}_{h}' for k in SHIPS for h in HEADINGS], size=.5, outline=4), scale=2, page='starmap')
    sheet.write('ui/Texture/world_map', {**worlds(), 'fx_bubble.png': bubble()}, scale=1.5, page='starmap')
    sheet.write('ui/Texture/minimap', {'minimap_zone.png': zone()}, scale=.5)
    for name, im in dict(starmap_bg=sky.drifting_clouds(), starmap_tile=tile(), flight_course=course('#4CF08C'), flight_course_ally=course('#3CB8FF'), flight_course_enemy=course('#FF4458'),
                         flight_course_others=course('#98A8C8')).items():
        sheet.save_png(im, os.path.join(FOLDER, name + '.png'), None if name == 'starmap_bg' else 256)
    os.makedirs(os.path.join(sheet.RES, 'battle', 'scene'), exist_ok=True)
    sheet.save_png(sky.endless_stars(), os.path.join(sheet.RES, 'battle', 'scene', 'battle_bg_star.png'), 256)


def tiles(size=1000):
    data = base64.b64encode(zlib.compress(np.ones(size * size, '<u4').tobytes(), 9)).decode()
    with open(os.path.join(FOLDER, '..', 'star.tmx'), 'w') as f:
        f.write(f'<map version="1.0" orientation="isometric" width="{size}" height="{size}" tilewidth="256" tileheight="128">\n'
                '  <tileset firstgid="1" name="star" tilewidth="256" tileheight="128">\n    <image source="png/starmap_tile.png" width="256" height="128" />\n  </tileset>\n'
                f'  <layer name="layerMap" width="{size}" height="{size}">\n    <data encoding="base64" compression="zlib">{data}</data>\n  </layer>\n</map>\n')


# ---------------------------------------------------------------- figures
def bases():
    """What befalls a base; its planet and shield the map draws by itself."""
    fire = [emitter('map/png/city_fire.plist', at) for at in ((-40, 24), (34, 40), (6, -8))]
    return {'worldmap_city': dict(map_city_fall_effect=(2, fire + [pulse('fx_glow.png', 2, 90, 200, (1.6, 1.4), (0, 12))]))}


def shot(colour, long=1.0, thick=.5, seconds=.3, heart='white'):
    """Something that flies to the right."""
    return seconds, [part('fx_streak.png', [(0, dict(scale=(thick * 2.2, long))), (seconds / 2, dict(scale=(thick * 2.6, long * 1.1))), (seconds, dict(scale=(thick * 2.2, long)))], rotation=90, pos=(-14 * long, 0), color=TINT[colour], additive=1),
                     part('fx_dot.png', [(0, dict(scale=(thick, thick)))], color=TINT[heart], additive=1, z=1)]


def blast(size, colours, lights=10):
    return .9 * size ** .3, [flash(.9, colours[0], 1.1 * size), scan((0, 0), 110 * size, colours[-1], .9, 0, 1), *burst(.9, colours, 62 * size, lights, 'fx_dot.png', .6 * size)], 0


def fleets():
    all_ = {}
    for kind in SHIPS:
        for h in HEADINGS:
            bob = [(0, dict(pos=(0, 0))), (.8, dict(pos=(0, 2.5))), (1.6, dict(pos=(0, 0)))]
            all_[f'mapship_{kind}{h}' if kind == 'gathership' else f'mapship_{kind}_{h}'] = 1.6, [part(f'mapship_{kind}_{h}.png', bob, ease='sineInOut')]
            if kind == 'alienship':
                all_[f'mapship_tutorial_alien_{h}'] = 1.6, [part(f'mapship_{kind}_{h}.png', bob, scale=(1.5, 1.5), ease='sineInOut')]
    missile = shot('orange', 1.1, .5)
    all_ |= dict(
        mapship_gunbullet=shot('gold', .6, .35), mapship_tropedobullet=shot('green', .9, .6), mapship_missilebullet=missile, mapship_enemybullet=shot('red', .8, .5),
        mapship_tutorial_missilebullet=shot('red', 1.3, .7), mapship_tutorial_missilebullet_new=shot('pink', 1.3, .7),
        mapship_laserbullet=(.2, [part('fx_beam.png', [(0, dict(opacity=255)), (.1, dict(opacity=170)), (.2, dict(opacity=255))], rotation=90, anchor=(.5, 0), scale=(.5, .39), color=TINT['cyan'], additive=1)]),
        mapship_gunhit=blast(.7, ['orange', 'gold'], 7), mapship_dead=blast(2.2, ['orange', 'gold', 'red', 'white'], 16),
        mapship_battle_shieldeff=(.5, [part('fx_bubble.png', [(0, dict(opacity=240, scale=(.42, .42))), (.5, dict(opacity=0, scale=(.5, .5)))], color=TINT['cyan'], additive=1)], 0),
        mapship_enemy_engagehint=(1.5, [part('ic_alert_fleet.png', [(0, dict(opacity=0, scale=(.4, .4))), (.2, dict(opacity=255, scale=(1.25, 1.25))), (.35, dict(scale=(1, 1))), (1.1, dict(opacity=255)), (1.5, dict(opacity=0))], pos=(0, 70)),
                                        scan((0, 0), 220, 'red', 1.5, 0), scan((0, 0), 220, 'red', 1.5, .25)], 0))
    gather = [part('fx_ring.png', [(0, dict(opacity=0, scale=(3.2, 1.6))), (.3 + .25 * k, dict(opacity=0, scale=(3.2, 1.6))), (.7 + .25 * k, dict(opacity=220)), (1.5 + .25 * k, dict(opacity=0, scale=(.3, .15)))], color=TINT['cyan'], additive=1) for k in range(4)]
    pillar = part('fx_beam.png', [(0, dict(opacity=0, scale=(1, .3))), (1.6, dict(opacity=255, scale=(3.2, 3.4))), (2.4, dict(opacity=0, scale=(.2, 5)))], anchor=(.5, 0), pos=(0, -20), color=TINT['cyan'], additive=1, z=2)
    all_ |= dict(
        mapcity_warpstart=(2.5, [pillar], 0), mapcity_warpstartbg=(2.5, gather, 0),
        mapcity_warpend=(1.6, [flash(1.6, 'cyan', 4), *burst(1.6, ['cyan', 'white'], 190, 16)], 0),
        mapcity_warpendbg=(1.6, [scan((0, 0), 420, 'cyan', 1.6, 0), scan((0, 0), 420, 'white', 1.6, .12)], 0))
    return {'map_ship': all_}


def make(finished):
    pictures(finished)
    tiles()
    motion.write('map/png/worldmap_city.skel.xml', bases())
    motion.write('map/png/map_ship.skel.xml', fleets())
