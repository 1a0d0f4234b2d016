"""Colours, shapes and lights of everything flat: the kit, icons, badges.

Pictures are drawn in design points with Cairo, y down, at SCALE pixels a point.
"""
import io
import json
import math
import os
import subprocess

import cairo
import numpy as np
from PIL import Image, ImageFilter

HERE = os.path.dirname(os.path.abspath(__file__))
WORK = os.path.join(HERE, '..', 'work')                # downloads and intermediate files, not committed
RES = os.path.join(HERE, '..', '..', 'res')
SCALE = 2

INK = '#060B18'
CYAN = '#22CCFF'
# light, body, shade, foot: what a raised thing of a colour is painted with
FACES = dict(orange=('#FFC45A', '#FF8A24', '#C8500E', '#7A2A08'), blue=('#6CC8FF', '#2C86E8', '#1A55B0', '#0C2C66'),
             green=('#8CF5A8', '#2FB866', '#1B7C46', '#0B4026'), red=('#FF9A9A', '#E8485A', '#A82238', '#560C1C'),
             grey=('#98A6BC', '#66758E', '#485468', '#262E3E'), purple=('#D8A8FF', '#9A58F0', '#6430B8', '#2C1060'),
             gold=('#FFF0A8', '#F8BC38', '#C07C10', '#5C3406'), dark=('#4C82C8', '#234B8C', '#15305F', '#0A1836'))
# body, light, depth of the frames that tell an item's worth, 1 to 6
WORTH = [('#55657F', '#B4C2D8', '#1B2438'), ('#1F8A4F', '#5CF09A', '#0B2A22'), ('#1E62C8', '#5CC0FF', '#0B1F48'),
         ('#6B35C8', '#C98CFF', '#220F48'), ('#C8641A', '#FFC25C', '#3E1A0E'), ('#B8283C', '#FF9A8A', '#3A0A16')]


def rgb(colour):
    return tuple(int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5))


class Drawing:
    """A sheet of `width` by `height` points. Shapes set a path; fill, line and inside use it up or keep it."""

    def __init__(self, width, height, scale=SCALE):
        self.width, self.height = width, height
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, round(width * scale), round(height * scale))
        self.cr = cairo.Context(self.surface)
        self.cr.scale(scale, scale)

    # ---- shapes
    def shape(self, *points):
        self.cr.new_path()
        for point in points:
            self.cr.line_to(*point)
        self.cr.close_path()
        return self

    def cut(self, inset, corner, corners='abcd', box=None):
        """A box with corners cut at 45 degrees; corners: which ones, clockwise from the top left."""
        x, y, w, h = box or (0, 0, self.width, self.height)
        l, t, r, b = x + inset, y + inset, x + w - inset, y + h - inset
        c = max(0, corner - inset * .586)              # parallel edges stay equally far apart on the slope
        a, q, d, e = (c if k in corners else 0 for k in 'abcd')
        return self.shape((l + a, t), (r - q, t), (r, t + q), (r, b - d), (r - d, b), (l + e, b), (l, b - e), (l, t + a))

    def hexagon(self, inset, tip):
        """Points to the left and right."""
        w, h, i = self.width, self.height, inset
        return self.shape((tip, i), (w - tip, i), (w - i * 1.2, h / 2), (w - tip, h - i), (tip, h - i), (i * 1.2, h / 2))

    def disc(self, radius, x=None, y=None):
        self.cr.new_path()
        self.cr.arc(self.width / 2 if x is None else x, self.height / 2 if y is None else y, radius, 0, 2 * math.pi)
        return self

    def box(self, x, y, w, h):
        self.cr.new_path()
        self.cr.rectangle(x, y, w, h)
        return self

    # ---- paint
    def _source(self, colour, alpha):
        if isinstance(colour, str):
            self.cr.set_source_rgba(*rgb(colour), alpha)
        else:
            self.cr.set_source(colour)

    def fill(self, colour, alpha=1.0):
        self._source(colour, alpha)
        self.cr.fill_preserve()
        return self

    def line(self, width, colour, alpha=1.0):
        self._source(colour, alpha)
        self.cr.set_line_width(width)
        self.cr.stroke_preserve()
        return self

    def down(self, *stops, top=0.0, bottom=None):
        """A gradient from top to bottom; stops: (share, colour[, alpha])."""
        return _stops(cairo.LinearGradient(0, top, 0, self.height if bottom is None else bottom), stops)

    def across(self, *stops):
        return _stops(cairo.LinearGradient(0, 0, self.width, 0), stops)

    def around(self, radius, *stops, x=None, y=None):
        x, y = self.width / 2 if x is None else x, self.height / 2 if y is None else y
        return _stops(cairo.RadialGradient(x, y, 0, x, y, radius), stops)

    def inside(self):
        """What follows is painted only within the path, until `outside`."""
        self.cr.save()
        self.cr.clip()
        return self

    def outside(self):
        self.cr.restore()
        return self

    def picture(self):
        data = np.ndarray((self.surface.get_height(), self.surface.get_width(), 4), np.uint8, self.surface.get_data())
        return straight(data.astype(np.float32)[..., [2, 1, 0, 3]] / 255)


def _stops(gradient, stops):
    for share, colour, *alpha in stops:
        gradient.add_color_stop_rgba(share, *rgb(colour), *(alpha or (1,)))
    return gradient


# ---------------------------------------------------------------- pixels
def straight(premultiplied):
    """Premultiplied floats to a picture with straight alpha."""
    a = premultiplied[..., 3:]
    colour = np.clip(premultiplied[..., :3] / np.maximum(a, 1e-3), 0, 1)
    return Image.fromarray((np.concatenate([colour, np.clip(a, 0, 1)], -1) * 255 + .5).astype(np.uint8), 'RGBA')


def resized(im, size):
    """Without dark seams at clear edges."""
    a = np.asarray(im.convert('RGBA'), np.float32) / 255
    a = np.concatenate([a[..., :3] * a[..., 3:], a[..., 3:]], -1)
    planes = [np.asarray(Image.fromarray(a[..., k]).resize(size, Image.LANCZOS)) for k in range(4)]
    return straight(np.clip(np.stack(planes, -1), 0, 1))


def blur(mask, radius):
    """Gaussian blur in floats: eight bits would show as steps in a bevel."""
    n = int(radius * 3 + 1)
    kernel = np.exp(-.5 * (np.arange(-n, n + 1) / max(radius, .2)) ** 2)
    kernel /= kernel.sum()
    padded = np.pad(mask, n)
    rows = sum(k * padded[i:i + mask.shape[0], :] for i, k in enumerate(kernel))
    return sum(k * rows[:, i:i + mask.shape[1]] for i, k in enumerate(kernel))


def grown(mask, pixels):
    """The mask with a round margin."""
    k = max(1, int(pixels))
    im = Image.fromarray((mask * 255).astype(np.uint8))
    for _ in range(k):
        im = im.filter(ImageFilter.MaxFilter(3))
    return np.asarray(im.filter(ImageFilter.GaussianBlur(.7 + k * .18)), np.float32) / 255


# ---------------------------------------------------------------- symbols
_symbols = None


def symbol(name, pixels):
    """The silhouette of a symbol from the icon package, as a square float mask."""
    global _symbols
    if _symbols is None:
        with open(os.path.join(WORK, 'npm', 'game-icons', 'package', 'icons.json')) as f:
            _symbols = json.load(f)['icons']
    return _raster(_symbols[name]['body'], 512, 512, pixels)


def path_mask(body, pixels):
    """An own symbol: SVG elements in a square of 100 units."""
    return _raster(body, 100, 100, pixels)


def _raster(body, w, h, pixels):
    m = w * .06                                        # room for outline and shadow
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{-m} {-m} {w + 2 * m} {h + 2 * m}" color="#fff" fill="#fff">{body}</svg>'
    png = subprocess.run(['rsvg-convert', '-w', str(pixels), '-h', str(pixels)], input=svg.encode(), capture_output=True, check=True).stdout
    return np.asarray(Image.open(io.BytesIO(png)).convert('RGBA'), np.float32)[..., 3] / 255


def emboss(mask, low, high, bevel):
    """A flat mask as a raised thing, lit from the top left, with a dark outline and a soft shadow."""
    n = mask.shape[0]
    height = .5 * blur(mask, n * .008 * bevel) + .9 * blur(mask, n * .02 * bevel) + .8 * blur(mask, n * .05 * bevel)
    gy, gx = np.gradient(height * n * .085)
    normal = np.stack([-gx, -gy, np.ones_like(height)], -1)
    normal /= np.linalg.norm(normal, axis=-1, keepdims=True)
    light = np.array([-.5, -.65, .57])
    lit = np.clip(normal @ light / .57 * .62, 0, 1.4)
    half = light + [0, 0, 1]
    shine = np.clip(normal @ (half / np.linalg.norm(half)), 0, 1) ** 28
    t = np.clip(np.clip(lit * np.linspace(1.08, .72, n)[:, None], 0, 1) * 1.35 - .02, 0, 1)[..., None]
    colour = np.array(rgb(low)) * (1 - t) + np.array(rgb(high)) * t
    colour = np.clip(colour * (.66 + .42 * np.clip(lit, 0, 1.2))[..., None] + (shine * .45)[..., None], 0, 1)
    edge = grown(mask, n * .022)
    shadow = np.roll(blur(edge, n * .02), (int(n * .025), int(n * .015)), (0, 1)) * .6
    alpha = np.maximum(np.maximum(mask, edge * .95), shadow)
    m = mask[..., None]
    return straight(np.concatenate([(colour * m + np.array(rgb(INK)) * (1 - m) * .8) * alpha[..., None], alpha[..., None]], -1))


def icon(mask, size, low, high, bevel=1.1):
    """An embossed symbol, `size` points wide. The mask is drawn four times as large."""
    return sharpened(resized(emboss(mask, low, high, bevel), (round(size * SCALE),) * 2))


def sharpened(im, radius=.7, percent=55):
    return im.filter(ImageFilter.UnsharpMask(radius, percent, 1))
