"""Soft white shapes that glow: tinted and moved by armatures and particles."""
import numpy as np
from PIL import Image


def _grid(w, h):
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    return (x - w / 2 + .5) / (w / 2), (y - h / 2 + .5) / (h / 2)


def _white(alpha):
    a = np.clip(alpha, 0, 1)
    return Image.fromarray(np.stack([np.full_like(a, 255), np.full_like(a, 255), np.full_like(a, 255), a * 255], -1).astype(np.uint8), 'RGBA')


def dot(size=32):
    x, y = _grid(size, size)
    r = np.hypot(x, y)
    return _white(np.exp(-(r / .24) ** 2) + .45 * np.clip(1 - r, 0, 1) ** 2)


def glow(size=128):
    x, y = _grid(size, size)
    return _white(np.clip(1 - np.hypot(x, y), 0, 1) ** 2 * .9)


def ring(size=128):
    x, y = _grid(size, size)
    r = np.hypot(x, y)
    return _white(np.exp(-((r - .88) / .035) ** 2) + .35 * np.clip(r / .88, 0, 1) ** 6 * (r < .88))


def star(size=64):
    """A glint with four points."""
    x, y = _grid(size, size)
    r = np.hypot(x, y)
    arms = np.exp(-np.abs(x) * 26) * np.clip(1 - np.abs(y), 0, 1) ** 2 + np.exp(-np.abs(y) * 26) * np.clip(1 - np.abs(x), 0, 1) ** 2
    return _white(arms + np.exp(-(r / .14) ** 2) + .25 * np.clip(1 - r, 0, 1) ** 3)


def streak(w=16, h=64):
    """A tail: bright at the top, fading downwards."""
    x, y = _grid(w, h)
    v = (y + 1) / 2
    return _white(np.exp(-(x / (.16 + .4 * (1 - v))) ** 2) * (1 - v) ** 1.5 * np.clip(v * 12, 0, 1))


def beam(w=48, h=128):
    """A column of light, fading upwards."""
    x, y = _grid(w, h)
    v = (1 - y) / 2
    return _white((np.exp(-(x / .55) ** 4) * .45 + np.exp(-(x / .16) ** 2) * .5) * (1 - v) ** 1.3 * np.clip(v * 10, 0, 1))


def smoke(size=64):
    from numpy.random import default_rng
    x, y = _grid(size, size)
    roll, puff = default_rng(4), np.zeros_like(x)
    for _ in range(14):
        a, d, r = roll.uniform(0, 6.28), roll.uniform(0, .45), roll.uniform(.25, .45)
        puff = np.maximum(puff, np.clip(1 - np.hypot(x - d * np.cos(a), y - d * np.sin(a)) / r, 0, 1) ** .8 * roll.uniform(.5, .9))
    return _white(puff * np.clip((1 - np.hypot(x, y)) * 3, 0, 1))


def shard(size=24):
    """A splinter, light above and dark below."""
    x, y = _grid(size, size)
    inside = np.clip((1 - (np.abs(x) * 2.2 + np.abs(y) * 1.05)) * 6, 0, 1)
    shade = np.where(x < 0, 255, 170)
    return Image.fromarray(np.stack([shade, shade, shade, inside * 255], -1).astype(np.uint8), 'RGBA')


def plus(size=32):
    x, y = _grid(size, size)
    cross = np.minimum(np.maximum(np.abs(x) * 3, np.abs(y)), np.maximum(np.abs(y) * 3, np.abs(x)))
    return _white(np.clip((.85 - cross) * 8, 0, 1) + .25 * np.clip(1 - np.hypot(x, y), 0, 1))


def hole(size=256):
    """Clear with a bright rim: cuts a window into what dims the stage."""
    x, y = _grid(size, size)
    r = (np.abs(x) ** 6 + np.abs(y) ** 6) ** (1 / 6)
    rim = np.exp(-((r - .9) / .03) ** 2)
    alpha = np.maximum(np.clip((r - .88) / .1, 0, 1), rim)
    return Image.fromarray(np.stack([rim * 110, rim * 225, rim * 255, alpha * 255], -1).astype(np.uint8), 'RGBA')


def curtain(w=300, h=190, rise=150):
    """The energy field between two pylons, as it stands on the map: a parallelogram of hexagons."""
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    u = x / (w - 1)
    high = h - rise                                    # of the field itself
    v = (h - 1 - y - u * rise) / high                  # 0 at its foot, 1 at its top
    across, up = x / 26, v * high / 26
    cells = []
    for half in (0, .5):                               # two grids of boxes; the nearer middle is that of the hexagon
        dx, dy = (across + half) % 1 - .5, (up + half * 3 ** .5) % 3 ** .5 - 3 ** .5 / 2
        cells.append((dx * dx + dy * dy, np.maximum(np.abs(dx), np.abs(dx) / 2 + np.abs(dy) * .866)))
    rim = np.where(cells[0][0] < cells[1][0], cells[0][1], cells[1][1])
    seam = np.clip((rim - .4) / .08, 0, 1)
    ends = np.exp(-(v / .09) ** 2) + np.exp(-((v - 1) / .06) ** 2)
    a = (.4 + .12 * v + .5 * seam + .6 * ends) * (v > -.03) * (v < 1.03)
    a *= np.clip(np.minimum(u, 1 - u) * 40, 0, 1)
    white = np.clip(.45 * seam + .8 * ends, 0, 1)
    colour = np.stack([20 + 170 * white, 176 + 74 * white, np.full_like(a, 255), np.clip(a, 0, 1) * 235], -1)
    return Image.fromarray(np.clip(colour, 0, 255).astype(np.uint8), 'RGBA')


def all_frames():
    return {f'fx_{f.__name__}.png': f() for f in (dot, glow, ring, star, streak, beam, smoke, shard, plus)}
