"""Pictures of the store's bundles: a sign for the base, a page's ground, a popup's picture. One row each."""
import numpy as np
from PIL import Image, ImageFilter

from marks import Icon, cut_model, place
from paint import FACES, INK, SCALE, Drawing, blur, rgb, straight

# number in productid_data: colour, and what the bundle is about; the first stands in the middle
BUNDLES = {1: ('blue', 'chest:blue', 'diamond', 'watch:blue'), 2: ('red', 'missiles', 'watch:red', 'blades'), 3: ('gold', 'battery', 'crate:elec', 'crystals'),
           4: ('purple', 'dome', 'shield:blue', 'core:red'), 5: ('green', 'building:6', 'watch:orange', 'crate:crystal'),
           6: ('orange', 'fleet:5', 'medal:gold', 'chest:purple')}


def models():
    return {model for _, *things in BUNDLES.values() for model in things} | {'diamond'}


def make():
    pictures = {}
    for number, (colour, *things) in BUNDLES.items():
        pictures[f'active_icon{number:02}.png'] = sign(colour, things)
        pictures[f'active_bj{number:02}.png'] = scene(600, 200, colour, things, .74, 150)
        pictures[f'active_tkbj{number:02}.png'] = scene(560, 330, colour, things, .74, 0)
    return pictures


def sign(colour, things):
    """Hangs at the side of the base: must catch the eye."""
    light = FACES[colour][0]

    def burst():
        d = Drawing(92, 92)
        points = [(46 + r * np.sin(a), 46 - r * np.cos(a)) for i in range(24) for r, a in [((45 if i % 2 else 38), i * np.pi / 12)]]
        d.shape(*points).fill(INK, .9)
        d.shape(*[(46 + (x - 46) * .94, 46 + (y - 46) * .94) for x, y in points]).fill(d.around(48, (0, '#FFFFFF'), (.5, light), (1, FACES[colour][2])))
        return d
    return Icon(92).under(burst).model(things[0], .8).model('diamond', .34, 26, 26).picture()


def scene(width, height, colour, things, share, aside):
    """The bundle's things in a beam of light. aside: how far they stand right of the middle, to leave room for words."""
    light, body, shade, foot = FACES[colour]
    d, x, y = Drawing(width, height), width / 2 + aside, height * .56
    d.cut(0, 16).fill(d.down((0, shade), (1, foot))).inside()
    d.fill(d.around(width * .55, (0, light, .95), (.35, body, .7), (1, shade, 0), x=x, y=y))
    for i in range(20):
        a = i * np.pi / 10 + .08
        d.shape((x, y), *[(x + 900 * np.cos(a + b), y + 900 * np.sin(a + b)) for b in (0, .15)]).fill('#FFFFFF', .10)
    luck = np.random.default_rng(width)
    for _ in range(46):                                # sparks
        px, py, r = luck.uniform(0, width), luck.uniform(0, height), luck.uniform(.8, 3)
        d.shape((px, py - r * 2.4), (px + r * .5, py), (px, py + r * 2.4), (px - r * .5, py)).fill('#FFFFFF', luck.uniform(.2, .8))
        d.shape((px - r * 2.4, py), (px, py - r * .5), (px + r * 2.4, py), (px, py + r * .5)).fill('#FFFFFF', luck.uniform(.2, .8))
    d.cut(0, 16).fill(d.down((0, INK, 0), (.72, INK, 0), (1, INK, .55))).outside()
    out = d.picture()
    edge = out.getchannel('A')
    for model, dx, dy, size in ((things[1], -.42, .06, .72), (things[2], .42, .06, .72), (things[0], 0, 0, 1)):
        big = height * share * size
        thing = cut_model(model, big)
        put(out, thing, aside + dx * height * .95, dy * height, light)
    out.putalpha(Image.fromarray(np.minimum(np.asarray(edge), np.asarray(out.getchannel('A')))))
    return out


def put(canvas, thing, x, y, light):
    pad = thing.width // 5
    wide = Image.new('RGBA', (thing.width + 2 * pad,) * 2)
    wide.paste(thing, (pad, pad))
    mask = np.asarray(wide.getchannel('A'), np.float32) / 255
    glow = (blur(mask, 7 * SCALE) * .8)[..., None]
    place(canvas, straight(np.concatenate([np.array(rgb(light)) * glow, glow], -1)), x, y)
    shadow = wide.getchannel('A').filter(ImageFilter.GaussianBlur(3 * SCALE)).point(lambda v: v * .5)
    dark = Image.new('RGBA', wide.size, INK)
    dark.putalpha(shadow)
    place(canvas, dark, x + 3, y + 6)
    place(canvas, thing, x, y)
