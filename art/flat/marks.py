"""What icons are put together from. An Icon is a stack of layers; nothing is drawn before `picture`.

    thing('watch:orange').text('5m')          a rendered model with a word on it
    mark('cog', 'blue')                       an embossed symbol of the icon package, or an own sign of kit.SIGNS
    tech('microscope', 'purple')              the same on a plate
"""
import os
import subprocess

import numpy as np
from PIL import Image, ImageDraw, ImageFont

import kit
from common.finish import finish
from paint import (FACES, HERE, INK, RES, SCALE, WORK, WORTH, Drawing, blur, emboss, path_mask, resized, rgb, sharpened, straight, symbol)

# what a symbol is embossed in: shade, light
TINTS = dict(white=('#6C8CB8', '#FFFFFF'), blue=('#2C86E0', '#F0FAFF'), cyan=('#10A8E0', '#D8FCFF'), green=('#1C9C50', '#DCFFE4'), red=('#D82840', '#FFE0D4'),
             orange=('#E0600C', '#FFE8C0'), gold=('#E08A08', '#FFF8B8'), purple=('#8838E8', '#F4E0FF'), pink=('#D8289C', '#FFE0F4'), grey=('#4C5C78', '#C8D4E4'),
             dark=('#0E1E40', '#3C5C94'))
MODELS = os.path.join(WORK, 'models')


class Icon:
    def __init__(self, size):
        self.size, self.layers, self.models = size, [], set()

    def _add(self, draw):
        self.layers.append(draw)
        return self

    def under(self, picture):
        """picture: a function that returns a Drawing or a picture of this icon's size."""
        return self._add(lambda canvas: canvas.alpha_composite(as_picture(picture())))

    def model(self, name, share=1.0, x=0.0, y=0.0):
        """A rendered thing; share of the icon's size, x and y from the middle in points."""
        self.models.add(name)
        return self._add(lambda canvas: place(canvas, cut_model(name, self.size * share), x, y))

    def symbol(self, name, tint='blue', share=.8, x=0.0, y=0.0, glow=None):
        def draw(canvas):
            size = self.size * share
            mask = silhouette(name, round(size * SCALE * 4))
            if glow:
                halo = np.asarray(Image.fromarray(mask).resize((round(size * SCALE),) * 2, Image.BILINEAR))
                wide = np.pad(halo, round(size * SCALE * .2))
                a = (blur(wide, size * SCALE * .06) * .75)[..., None]
                place(canvas, straight(np.concatenate([np.array(rgb(glow)) * a, a], -1)), x, y)
            place(canvas, sharpened(resized(emboss(mask, *TINTS[tint], 1.1), (round(size * SCALE),) * 2)), x, y)
        return self._add(draw)

    def text(self, text, size=19, x=0.0, y=None, colour='#FFFFFF'):
        """Near the lower edge, with a thick outline."""
        def draw(canvas):
            font = ImageFont.truetype(os.path.join(RES, 'Font', 'strong.ttf'), round(size * SCALE))
            at = canvas.width / 2 + x * SCALE, (canvas.height - 3 * SCALE if y is None else canvas.height / 2 + y * SCALE)
            pen = ImageDraw.Draw(canvas)
            pen.text(at, text, font=font, fill=INK, anchor='ms' if y is None else 'mm', stroke_width=round(2.2 * SCALE), stroke_fill=INK)
            pen.text(at, text, font=font, fill=colour, anchor='ms' if y is None else 'mm')
        return self._add(draw)

    def picture(self):
        canvas = Image.new('RGBA', (round(self.size * SCALE),) * 2)
        for draw in self.layers:
            draw(canvas)
        return canvas


def as_picture(drawn):
    return drawn.picture() if isinstance(drawn, Drawing) else drawn


def place(canvas, im, x=0.0, y=0.0):
    """Middle on middle, moved by points; what lies outside is cut."""
    layer = Image.new('RGBA', canvas.size)
    layer.paste(im, (round((canvas.width - im.width) / 2 + x * SCALE), round((canvas.height - im.height) / 2 + y * SCALE)))
    canvas.alpha_composite(layer)


def silhouette(name, pixels):
    return path_mask(kit.SIGNS[name], pixels) if name in kit.SIGNS else symbol(name, pixels)


# ---------------------------------------------------------------- rendered models
_finished = {}


def render(names):
    """Renders what is missing or older than its script, in one Blender run."""
    os.makedirs(MODELS, exist_ok=True)
    script = os.path.join(HERE, 'models.py')
    path = lambda name: os.path.join(MODELS, name.replace(':', '_') + '.png')
    missing = [n for n in sorted(names) if not os.path.exists(path(n)) or os.environ.get('FRESH')]
    if missing:
        done = subprocess.run(['nice', '-n', '19', 'blender', '-b', '-P', script, '--', MODELS, *missing], capture_output=True, text=True)
        lost = [n for n in missing if f'RENDERED {n}\n' not in done.stdout]
        if lost:
            raise SystemExit(f'models: {lost[0]} was not rendered:\n{done.stdout[-1500:]}{done.stderr[-1500:]}')


def cut_model(name, size):
    """The finished render, cut to its outline and fitted into a square of `size` points."""
    if name not in _finished:
        im = finish(os.path.join(MODELS, name.replace(':', '_')), .6)
        l, t, r, b = im.getchannel('A').point(lambda v: 255 if v > 110 else 0).getbbox()
        half, x, y = (max(r - l, b - t) + 8) / 2, (l + r) / 2, (t + b) / 2
        _finished[name] = im.crop((round(x - half), round(y - half), round(x + half), round(y + half)))
    n = round(size * SCALE)
    return sharpened(resized(_finished[name], (n, n)), .6, 45)


# ---------------------------------------------------------------- kinds of icons
def thing(name, size=76):
    return Icon(size).model(name)


def mark(name, tint='blue', size=52):
    return Icon(size).symbol(name, tint, 1)


def tech(name, tint, size=84):
    """A technology: a symbol on a hexagonal plate of its group's colour."""
    face = {'cyan': 'blue', 'pink': 'purple', 'white': 'dark'}.get(tint, tint)
    light, body, shade, foot = FACES[face]

    def plate():
        d, c = Drawing(size, size), size / 2
        corners = lambda r: [(c + r * x, c + r * y) for x, y in ((0, -1), (.87, -.5), (.87, .5), (0, 1), (-.87, .5), (-.87, -.5))]
        d.shape(*corners(c - .5)).fill(INK, .95)
        d.shape(*corners(c - 2.5)).fill(d.down((0, '#F4FCFF'), (.35, light), (1, shade)))
        d.shape(*corners(c - 5)).fill(INK, .9)
        d.shape(*corners(c - 6.2)).fill(d.around(size * .62, (0, body), (.55, shade), (1, foot), y=size * .36)).inside()
        d.shape((0, 0), (size, 0), (0, size * .62)).fill('#FFFFFF', .10)
        return d.outside()
    return Icon(size).under(plate).symbol(name, 'white' if face != 'dark' else 'cyan', .58, glow=light)


def seal(name, tint, size=60):
    """A small round seal: classes, posts, places."""
    face = {'cyan': 'blue', 'pink': 'purple', 'white': 'grey'}.get(tint, tint)
    return Icon(size).under(lambda: kit.round_face(size, face, FACES[face][0], 1.1)).symbol(name, 'white', .62)


CRESTS = dict(
    shield=((.5, .985), (.2, .82), (.07, .56), (.07, .12), (.5, .015), (.93, .12), (.93, .56), (.8, .82)),
    hexagon=((.5, .015), (.93, .26), (.93, .74), (.5, .985), (.07, .74), (.07, .26)),
    diamond=((.5, .01), (.985, .5), (.5, .99), (.015, .5)),
    banner=((.08, .02), (.92, .02), (.92, .86), (.5, .985), (.08, .86)),
    octagon=((.29, .02), (.71, .02), (.98, .29), (.98, .71), (.71, .98), (.29, .98), (.02, .71), (.02, .29)))


def crest(outline, field, second, name, tint='gold', size=110):
    """An alliance's badge: a metal rim, a field in two colours, a beast or a sign."""
    def draw():
        d = Drawing(size, size)
        points = [(x * size, y * size) for x, y in CRESTS[outline]]
        at = lambda k: d.shape(*[(size / 2 + (x - size / 2) * k, size / 2 + (y - size / 2) * k) for x, y in points])
        at(1).fill(INK, .95)
        at(.965).fill(d.down((0, '#FFFBE0'), (.25, '#FFD060'), (.55, '#C8801C'), (.8, '#FFC850'), (1, '#8C4C0C')))
        at(.87).fill(INK, .95)
        light, body, shade, foot = FACES[field]
        at(.845).fill(d.down((0, body), (1, shade))).inside()
        d.box(size / 2, 0, size / 2, size).fill(d.down((0, FACES[second][1]), (1, FACES[second][2])))
        d.shape((0, 0), (size, 0), (0, size * .55)).fill('#FFFFFF', .12)
        d.box(0, size * .7, size, size * .3).fill(d.down((0, foot, 0), (1, foot, .7), top=size * .7))
        return d.outside()
    return Icon(size).under(draw).symbol(name, tint, .56, glow=INK)


def worth(grade):
    """The ground of an item of that worth, 1 to 6."""
    body, light, deep = WORTH[grade - 1]
    size = 84

    def draw():
        d, c = Drawing(size, size), 10
        d.cut(.5, c).fill(INK)
        d.cut(2, c).fill(d.down((0, '#FFFFFF'), (.12, light), (.6, body), (1, light)))
        d.cut(4.6, c).fill(INK, .9)
        d.cut(5.8, c).fill(d.around(size * .66, (0, body), (1, deep), y=size * .4)).inside()
        d.shape((0, 0), (size, 0), (0, size * .62)).fill('#FFFFFF', .09)
        if grade >= 4:
            for k in range(12):                        # rare things shine
                a, b = np.pi * k / 6, np.pi * k / 6 + .16
                d.shape((size / 2, size / 2), *[(size / 2 + size * np.cos(v), size / 2 + size * np.sin(v)) for v in (a, b)]).fill(light, .16)
        d.outside()
        if grade >= 5:
            for x, y, p, q in ((0, 0, 1, 1), (size, 0, -1, 1), (size, size, -1, -1), (0, size, 1, -1)):
                d.shape((x + p * 2, y + q * (c + 8)), (x + p * 2, y + q * c), (x + p * c, y + q * 2), (x + p * (c + 8), y + q * 2), (x + p * (c + 1), y + q * 6), (x + p * 6, y + q * (c + 1))).fill('#FFF8D8')
        return d
    return Icon(size).under(draw)


def ball(grade):
    """How hard a rescue is, 1 to 6."""
    body, light, deep = WORTH[grade - 1]

    def draw():
        d = Drawing(56, 56)
        d.disc(27.5).fill(INK, .95).disc(26).fill(d.down((0, '#FFFFFF'), (.3, light), (1, body))).disc(22.5).fill(INK, .9)
        d.disc(21.5).fill(d.around(30, (0, light), (.5, body), (1, deep), y=18)).inside()
        return d.disc(16, y=12).fill('#FFFFFF', .28).outside()
    return Icon(56).under(draw).text('EDCBAS'[grade - 1], 24, y=0)
