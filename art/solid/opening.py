"""The sheets of the opening story: what `story.py` renders, and what is painted for it."""
import math
import os

import numpy as np
from PIL import Image, ImageDraw, ImageFilter, ImageFont

from common import sheet, sky

SHARP = 1.5                       # pixels a point
SPEAKERS = dict(                  # the render; the name below it; ground and rim; how near
    jq_txk01=('captain', 'CAPTAIN', '#2E4E9A', '#FFC640', 1.3), jq_txk02=('navigator', 'NAVIGATOR', '#8A4A1E', '#FFC27A', 1.3), jq_txk03=('mother', 'NAVIGATOR', '#2A8AA0', '#BFF4FF', 1.06),
    jq_txk04=('rasp', 'RASP', '#7A1A2A', '#FF6A5A', 1.3), jq_txk05=('thimble', 'THIMBLE', '#2A6AA8', '#7AE0FF', 1.3))
BROWN = [(0, '#3A2430'), (.001, '#4A2E34'), (.4, '#7A4C42'), (.65, '#A87858'), (.85, '#C8A078'), (1, '#E8D0A8')]
INK = '#060B18'


def corners(size, cut, inset=0.0):
    """A box with cut corners, as every frame of the game."""
    (w, h), i, c = size, inset, cut + inset * .41
    return [(c, i), (w - c, i), (w - i, c), (w - i, h - c), (w - c, h - i), (c, h - i), (i, h - c), (i, c)]


def panelled(size, cut, paint, rim, width=5):
    """`paint` in a frame of light. Drawn twice as large, for smooth edges."""
    big = tuple(2 * n for n in size)
    mask = Image.new('L', big)
    ImageDraw.Draw(mask).polygon(corners(big, 2 * cut), fill=255)
    im = paint.resize(big, Image.LANCZOS).convert('RGBA')
    pen = ImageDraw.Draw(im)
    for inset, colour, wide in ((width, INK, 4 * width), (width, rim, 2 * width)):
        around = corners(big, 2 * cut, inset)
        pen.line([*around, *around[:2]], fill=colour, width=wide, joint='curve')
    im.putalpha(mask)
    return im.resize(size, Image.LANCZOS)


def backlight(size, colour, high=.42):
    """A colour that shines from behind whoever stands there, with the lines of a screen."""
    w, h = size
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    light = .28 + 1.05 * np.exp(-(((x / w - .5) / .5) ** 2 + ((y / h - high) / .46) ** 2)) - .25 * y / h
    light *= 1 - .1 * (y % 8 < 2)
    return sky.picture(np.clip(sky.rgb(colour) * light[..., None], 0, 1))


def speaker(figure, name, ground, rim, near, size=(400, 480)):
    """Somebody on the ship's speaking screen, the name below."""
    back = backlight(size, ground).convert('RGBA')
    wide = round(size[0] * near)
    figure = figure.resize((wide, round(figure.height * wide / figure.width)), Image.LANCZOS)
    top = 14 if near > 1.2 else 62                     # who holds somebody is seen whole
    back.alpha_composite(figure.crop(((wide - size[0]) // 2, top, (wide + size[0]) // 2, top + size[1])))
    strip = Image.new('RGBA', (size[0], 66), '#060B18D8')
    font = ImageFont.truetype(os.path.join(sheet.RES, 'Font', 'title.ttf'), 34)
    ImageDraw.Draw(strip).text((size[0] / 2, 29), name, rim, font, 'mm')
    back.alpha_composite(strip, (0, size[1] - 66))
    return panelled(size, 30, back, rim)


def call(figure):
    """Rasp's own screen, as it stands between the ships: 230 by 200 points."""
    size = 460, 400
    back = backlight(size, '#A02034', .5).convert('RGBA')
    figure = figure.resize((560, round(figure.height * 560 / figure.width)), Image.LANCZOS)
    back.alpha_composite(figure.crop((50, 20, 510, 420)))
    return panelled(size, 34, back, '#FF5A5A', 6)


def cloud(seed, w=520, h=280):
    """Gas, white: the layouts tint it."""
    y, x = np.mgrid[-1:1:h * 1j, -1:1:w * 1j]
    bend = sky.clouds(x * 1.7 + seed, y * 1.1, x * 0, 4, seed)
    thick = sky.clouds(x * 2.1 + 2.2 * bend, y * 1.6 + 2.2 * bend, x * 0 + seed, 6, seed + 3)
    r = np.hypot(x, y * 1.05) + .7 * (bend - .5)
    alpha = np.clip((thick - .2) * 3.1, 0, 1) * np.clip((1 - r) * 2.1, 0, 1) ** 1.2 * np.clip((1 - np.abs(x)) * 6, 0, 1) * np.clip((1 - np.abs(y)) * 4, 0, 1)
    light = np.clip(.8 + .9 * (thick - .45) - .2 * y, 0, 1)
    return sky.picture(np.dstack([light, light, light, alpha]))


def frost(size=256):
    """Ice on a dome of glass: thick at the rim, with needles that grow upwards. Its foot is flat."""
    y, x = np.mgrid[-1:1:size * 1j, -1:1:size * 1j]
    y = y + .3
    a = np.arctan2(y - .7, x)
    inside = np.where(y < .55, np.hypot(x, (y - .55) / 1.2), np.hypot(x, (y - .55) / .38))
    needles = np.abs(np.sin(a * 19 + 5 * sky.clouds(x * 3, y * 3, x * 0, 4, 5))) ** .6 * sky.clouds(x * 5, y * 5, x * 0, 5, 8)
    alpha = np.clip(.66 + .55 * inside * needles + .3 * sky.clouds(x * 2, y * 2, x * 0, 4, 3), 0, .96) * np.clip((1 - inside) * 26, 0, 1)
    shine = np.exp(-(((x + .42) * .9 + .1 * y) ** 2 / .012 + (y + .1) ** 2 / .16))
    fern = sky.clouds(x * 7 + 3 * needles, y * 7, x * 0, 5, 21)
    light = np.clip(.45 + .2 * needles + .75 * fern - .16 * y - .1 * x + .5 * shine, 0, 1)
    return sky.picture(np.dstack([light * .82, light * .95, np.clip(light * 1.1, 0, 1), alpha]))


def dissolve(size=256):
    """Where a picture falls apart first: squares that flake off in clouds."""
    y, x = np.mgrid[0:size, 0:size].astype(np.float32) / size
    soft = sky.clouds(x * 4, y * 4, x * 0, 4, 2)
    square = sky.noise(np.floor(x * 24), np.floor(y * 24), x * 0, 7)
    both = .7 * soft + .3 * square
    both = (both - both.min()) / (both.max() - both.min())
    return Image.fromarray((both * 255).astype(np.uint8))


def paper(w, h, torn=False):
    """A sheet of the boxes' brown-white paper. torn: its lower edge."""
    w, h = round(w * SHARP * 2), round(h * SHARP * 2)
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    fibre = sky.clouds(x / 46, y / 9, x * 0, 5, 3)
    light = 1.02 + .1 * (fibre - .5) - .07 * y / h - .05 * np.exp(-((y / h - .52) / .006) ** 2)
    im = sky.picture(np.clip(sky.rgb('#FBEFD2') * light[..., None], 0, 1)).convert('RGBA')
    foot = [(w * k / 24, h - 26 - 22 * math.sin(k * 1.9) * math.cos(k * .7)) for k in range(24, -1, -1)] if torn else [(w - 8, h - 8), (8, h - 8)]
    mask = Image.new('L', (w, h))
    ImageDraw.Draw(mask).polygon([(8, 8), (w - 8, 8), *foot], fill=255)
    im.putalpha(mask)
    back = Image.new('RGBA', (w, h), INK)
    back.putalpha(mask.filter(ImageFilter.GaussianBlur(7)).point(lambda v: v * .7))
    back.alpha_composite(im)
    return back


def label():
    """What is glued to each box: 460 by 300 points."""
    im = paper(460, 300)
    pen, (w, h) = ImageDraw.Draw(im), im.size
    for inset, wide in ((34, 10), (52, 3)):
        pen.rectangle((inset, inset, w - inset, h - inset), outline='#7A4A2A', width=wide)
    for x in (w - 210, w - 130):                       # this side up
        pen.polygon([(x - 30, h - 130), (x, h - 176), (x + 30, h - 130)], fill='#C8503A')
        pen.rectangle((x - 10, h - 134, x + 10, h - 84), fill='#C8503A')
    for k, wide in enumerate((6, 3, 9, 3, 3, 6, 12, 3, 6, 3, 9, 6, 3, 3, 12, 3, 6)):
        x = 84 + 15 * k
        pen.rectangle((x, h - 150, x + wide, h - 84), fill='#3A2418')
    return im


def halved(im):
    return im.resize((im.width // 2, im.height // 2), Image.LANCZOS)


def space(w=960, h=1704):
    """Where stars are born: gas that glows pink and blue, with dark dust before it."""
    y, x = np.mgrid[0:h:2, 0:w:2].astype(np.float32) / 560
    flat = x * 0
    bend = sky.clouds(x * 1.3 + 4, y * 1.1, flat, 5, 12)
    thick = np.clip((sky.clouds(x * 1.1 + 2.6 * bend, y * .9 + 2.6 * bend, flat, 7, 31, .56) - .27) * 2.5, 0, 1)
    hot = np.clip((sky.clouds(x * 1.6 + 1.9 * bend, y * 1.5 + 1.5 * thick, flat + 3, 6, 44) - .36) * 2.7, 0, 1)
    dust = np.clip((sky.clouds(x * 2.2 + 2.4 * thick, y * 2 + 2 * bend, flat + 7, 6, 52) - .5) * 4.2, 0, 1)
    warm = np.clip(.5 + 1.1 * (sky.clouds(x * .8, y * .7, flat + 9, 3, 63) - .5) * 2 + .25 * np.cos(y * 1.1), 0, 1)[..., None]
    gas = sky.rgb('#E03C9C') * warm + sky.rgb('#3458F0') * (1 - warm)
    colour = sky.rgb('#0A0A26') + (thick ** 1.5)[..., None] * gas * .62 + ((thick * hot) ** 1.7)[..., None] * (sky.rgb('#FF7AB8') * warm + sky.rgb('#58B8FF') * (1 - warm)) * .95 + ((thick * hot) ** 5)[..., None] * sky.rgb('#FFE0C0') * .7
    colour *= (1 - .72 * dust * (1 - .5 * hot))[..., None]
    gas = sky.picture(np.clip(colour, 0, 1)).resize((w, h), Image.BICUBIC)
    return sky.picture(1 - (1 - np.asarray(gas, np.float32) / 255) * (1 - np.clip(sky.stars(w, h, 19, 1.7), 0, 1)))


def one(finished, name, **how):
    return finished(['story_' + name], **how).popitem()[1]


def things(finished):
    flying = dict(kettle='kettle_top', hold='kettle_hold', enemy='enemy', patched='patched', gate='gate')
    small = ('head_boy', 'head_girl', 'cradle', 'cradle_new', 'cradle_boy', 'cradle_girl', 'parcel_closed', 'parcel_open', 'laundry_shirt', 'laundry_pants', 'laundry_towel')
    pictures = {f'story_{to}.png': one(finished, name, size=SHARP / 2, outline=4) for to, name in flying.items()} | {f'story_{n}.png': one(finished, n, size=SHARP / 2) for n in small}
    flat = dict(story_label=halved(label()), story_note=halved(paper(420, 300, True)), story_cloud1=cloud(4), story_cloud2=cloud(9))
    sheet.write('ui/Texture/tutorial', pictures | {n + '.png': im for n, im in flat.items()}, scale=SHARP, colours=256)


def faces(finished):
    figures = {name: one(finished, 'speaker_' + who, size=1, outline=4) for name, (who, *_) in SPEAKERS.items()}
    sheet.write('ui/Texture/tutorial1', {name + '.png': speaker(im, *SPEAKERS[name][1:]) for name, im in figures.items()}, scale=2, colours=256, shrinks=True)
    sheet.write('ui/Texture/thimble', {'thimble.png': one(finished, 'speaker_thimble', size=2 / 3, outline=4)}, scale=2, colours=256)
    alone('call', call(figures['jq_txk04']))


def places(scene):
    world = sky.planet(540, BROWN, '#FFB888', 6, sun=(-.5, -.75, .45), margin=1.2)
    sheet.write('ui/Texture/tutorial_planet', {'story_planet.png': world.crop((0, 0, world.width, 700))}, scale=SHARP, colours=256)
    sheet.write('ui/Texture/tutorial_crater', {'story_crater.png': scene('story_crater', 1)}, scale=SHARP, colours=256)
    sheet.photo('ui/Texture/tutorial_space', 'story_space.png', space(), SHARP)
    sheet.photo('ui/Texture/tutorial_hold', 'story_inside.png', scene('story_inside', 1), SHARP)


def alone(name, im):
    """A file of its own: it can dissolve."""
    sheet.save_png(im, os.path.join(sheet.RES, 'png', f'story_{name}.png'), 256)


def make(finished, scene):
    """finished, scene: what gives the renders of these names their final look."""
    things(finished)
    faces(finished)
    places(scene)
    alone('frost', frost())
    dissolve().save(os.path.join(sheet.RES, 'png', 'qipanMask.png'), optimize=True)
