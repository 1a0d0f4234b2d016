"""Space behind things: nebulae, stars, planets."""
import math

import numpy as np
from PIL import Image


def rgb(colour):
    return np.array([int(colour[i:i + 2], 16) for i in (1, 3, 5)], np.float32) / 255


def noise(x, y, z, seed=0):
    """Smooth noise in space, from 0 to 1."""
    corner = [np.floor(v).astype(np.int64) for v in (x, y, z)]
    part = [v - c for v, c in zip((x, y, z), corner)]
    ease = [t * t * t * (t * (t * 6 - 15) + 10) for t in part]
    total = 0
    for dx in (0, 1):
        for dy in (0, 1):
            for dz in (0, 1):
                n = ((corner[0] + dx) * 374761393 + (corner[1] + dy) * 668265263 + (corner[2] + dz) * 2147483647 + seed * 974711) & 0xffffffff
                n = ((n ^ (n >> 13)) * 1274126177) & 0xffffffff
                weight = (ease[0] if dx else 1 - ease[0]) * (ease[1] if dy else 1 - ease[1]) * (ease[2] if dz else 1 - ease[2])
                total = total + ((n ^ (n >> 16)) & 0xffff) / 65535 * weight
    return total


def clouds(x, y, z, octaves=6, seed=0, gain=.52):
    total, weight, k = 0, 0, 1
    for o in range(octaves):
        total, weight, k = total + k * noise(x, y, z, seed + o), weight + k, k * gain
        x, y, z = x * 2.03 + 5.1, y * 2.03 + 1.7, z * 2.03 + 3.3
    return total / weight


def ramp(t, stops):
    t = np.clip(t, 0, 1)
    colours = np.array([rgb(c) for _, c in stops])
    return np.stack([np.interp(t, [s for s, _ in stops], colours[:, k]) for k in range(3)], -1)


def nebula(width, height, seed=4, tints=('#2A58D8', '#9A3CE8', '#FF9A70'), density=1.0, scale=300):
    """An opaque picture of clouds and stars. scale: pixels to a large cloud."""
    y, x = np.mgrid[0:height, 0:width].astype(np.float32) / scale
    flat = np.zeros_like(x)
    a, b = clouds(x * 1.1, y * 1.1, flat, 6, seed), clouds(x * 1.1 + 7, y * 1.1 + 3, flat + 2, 6, seed + 11)
    q = clouds(x + 2.3 * a, y + 2.3 * b, flat, 7, seed + 21, .55)
    d = clouds(x * 1.6 + 1.6 * b, y * 1.6 + 1.6 * q, flat + 5, 6, seed + 31)
    q, d = np.clip((q - .36) * 2.4, 0, 1), np.clip((d - .38) * 2.5, 0, 1)
    colour = rgb('#060A18') + (q ** 2.1)[..., None] * rgb(tints[0]) * .62 * density
    colour = colour + ((q * d) ** 2.3)[..., None] * rgb(tints[1]) * density + ((q * d) ** 5)[..., None] * rgb(tints[2]) * 1.3 * density
    colour *= (1 - .6 * np.clip((clouds(x * 2.2 + a * 2, y * 2.2 + b, flat + 9, 6, seed + 5) - .5) * 4, 0, 1))[..., None]
    light = stars(width, height, seed, scale / 300)
    return 1 - (1 - np.clip(colour, 0, 1)) * (1 - np.clip(light, 0, 1))


def stars(width, height, seed, size=1.0):
    roll, light = np.random.default_rng(seed), np.zeros((height, width, 3), np.float32)
    n = int(width * height / 480 / size ** 2)
    x, y = roll.integers(0, width, n), roll.integers(0, height, n)
    light[y, x] += (roll.random(n) ** 4 * .85 + .08)[:, None] * np.where(roll.random(n)[:, None] < .75, rgb('#CFE0FF'), rgb('#FFD9B0'))
    reach = int(12 * size)
    for _ in range(max(4, int(width * height / 21000 / size ** 2))):
        cx, cy, power = roll.integers(8, width - 8), roll.integers(8, height - 8), roll.random() ** 2 * .9 + .35
        tint = rgb('#9CC8FF') if roll.random() < .7 else rgb('#FFC890')
        v, u = np.mgrid[max(0, cy - reach):min(height, cy + reach + 1), max(0, cx - reach):min(width, cx + reach + 1)]
        dx, dy = (u - cx) / size, (v - cy) / size
        r = np.hypot(dx, dy)
        arms = np.exp(-np.abs(dx) * 1.6 - np.abs(dy) / 3.2) + np.exp(-np.abs(dy) * 1.6 - np.abs(dx) / 3.2)
        light[v, u] += ((np.exp(-r * r / 1.6) + .35 * np.exp(-r / 2.4) + .3 * arms) * power)[..., None] * (tint * .7 + .3)
    return light


def planet(radius, stops, air, seed, bands=0, lava=None, sun=(-.56, -.6, .57), margin=1.25):
    """A picture with clear ground. stops: colours from the deepest sea to the peaks; the second one is the shore."""
    size = int(radius * 2 * margin)
    y, x = np.mgrid[0:size, 0:size].astype(np.float32)
    x, y = (x - size / 2 + .5) / radius, (y - size / 2 + .5) / radius
    r = np.hypot(x, y)
    z = np.sqrt(np.clip(1 - r * r, 0, 1))
    normal = np.stack([x, y, z], -1)
    px, py = x * math.cos(.45) + y * math.sin(.45), -x * math.sin(.45) + y * math.cos(.45)
    if bands:
        w = clouds(px * 2, py * 2, z * 2, 5, seed)
        h = clouds(px * .5 + w * .7, py * bands + w * 1.1, z * .5, 5, seed + 9)
    else:
        w = clouds(px * 1.6, py * 1.6, z * 1.6, 5, seed)
        h = clouds(px * 2.1 + w, py * 2.1 + w, z * 2.1, 8, seed + 3, .56)
    h = np.clip((h - .5) * 2.3 + .5, 0, 1)
    gy, gx = np.gradient(h)
    steep = 0 if bands else 5.5 * radius / 90 * np.clip((h - stops[1][0]) * 20, .03, 1)      # the sea is smooth
    bent = normal - np.stack([gx * steep, gy * steep, 0 * gx], -1)
    bent /= np.linalg.norm(bent, axis=-1, keepdims=True) + 1e-6
    sun = np.array(sun) / np.linalg.norm(sun)
    day = np.clip(bent @ sun, 0, 1) * np.clip(normal @ sun * 4 + .6, 0, 1)     # no peak is lit at night
    rim = np.clip(normal @ sun + .18, 0, 1)
    colour = ramp(h, stops) * (day[..., None] * 1.35 * np.array([1.05, 1, .94]) + .05 * np.array([.5, .7, 1.4]))
    if lava:
        cracks = np.clip(1 - np.abs(clouds(px * 3, py * 3, z * 3, 5, seed + 20) - .5) * 16, 0, 1) ** 1.6
        colour = colour + cracks[..., None] * rgb(lava) * 1.5
    elif not bands:
        half = (sun + [0, 0, 1]) / np.linalg.norm(sun + [0, 0, 1])
        colour = colour + ((h < stops[1][0]) * np.clip(normal @ half, 0, 1) ** 40)[..., None] * .5
        cover = np.clip((clouds(px * 2.4 + w * 1.5, py * 4, z * 2.4, 7, seed + 40) - .54) * 5, 0, 1)[..., None] * .8
        colour = colour * (1 - cover) + cover * (day * 1.15 + .03)[..., None]
    colour = colour + ((1 - z) ** 2.4 * rim * 1.5)[..., None] * rgb(air)
    solid = np.clip((1 - r) * radius * .9 + .5, 0, 1)
    halo = np.exp(-np.clip(r - 1, 0, 9) * 14) * np.clip((x * sun[0] + y * sun[1]) * .75 + .55, .05, 1) * .8
    halo *= np.clip((margin - r) / (margin - 1), 0, 1)                           # gone at the picture's edge
    alpha = np.maximum(solid, halo * (1 - solid))
    out = np.concatenate([np.clip(colour * solid[..., None] + rgb(air) * (1 - solid)[..., None], 0, 1), alpha[..., None]], -1)
    return Image.fromarray((np.clip(out, 0, 1) * 255 + .5).astype(np.uint8), 'RGBA')


TERRA = [(0, '#0A2E6A'), (.5, '#1E6CB8'), (.53, '#C8B878'), (.62, '#4C9A4A'), (.8, '#2C6A3C'), (1, '#E8F0F0')]
LAVA = [(0, '#180C14'), (.01, '#1C1018'), (.5, '#4A2A2C'), (.8, '#8A5040'), (1, '#C08A68')]
GAS = [(0, '#5A2A6A'), (.3, '#A85890'), (.5, '#F0B088'), (.65, '#D87868'), (.85, '#FFE0B0'), (1, '#FFF4DC')]
ICE = [(0, '#123A6A'), (.3, '#2A78A8'), (.5, '#78C8E0'), (.7, '#C8F0FF'), (1, '#FFFFFF')]


def picture(a):
    return Image.fromarray((np.clip(a, 0, 1) * 255 + .5).astype(np.uint8))


# ---------------------------------------------------------------- what repeats without a seam
def endless(size, seed, rough=1.9):
    """Clouds from 0 to 1 whose edges meet. rough: the higher, the softer."""
    k = np.hypot(*np.meshgrid(np.fft.fftfreq(size) * size, np.fft.rfftfreq(size) * size, indexing='ij'))
    roll = np.random.default_rng(seed)
    waves = np.exp(2j * np.pi * roll.random(k.shape)) / np.maximum(k, 1) ** rough * (k > 0)
    field = np.fft.irfft2(waves, (size, size))
    return np.clip((field - field.mean()) / field.std() * .2 + .5, 0, 1).astype(np.float32)


def drifting_clouds(size=1024, seed=5, tints=('#2A58D8', '#9A3CE8', '#FF9A70')):
    """Light clouds on clear ground."""
    a, b, fine = endless(size, seed, 1.7), endless(size, seed + 1, 1.8), endless(size, seed + 2, 1.6)
    y, x = np.mgrid[0:size, 0:size]
    q = a[(y + ((fine - .5) * 120).astype(int)) % size, (x + ((b - .5) * 160).astype(int)) % size]         # stirred
    thick, hot = np.clip((q - .42) * 2.6, 0, 1), np.clip((b - .45) * 2.6, 0, 1)
    colour = thick[..., None] ** 1.2 * rgb(tints[0]) * .8 + (thick * hot)[..., None] ** 1.5 * rgb(tints[1]) * 1.2 + (thick * hot)[..., None] ** 4 * rgb(tints[2]) * 1.5
    colour *= (.55 + .9 * fine)[..., None]
    peak = colour.max(-1, keepdims=True)
    colour = np.minimum(colour / np.maximum(peak, 1), 1) + .12 * np.clip(peak - 1, 0, 2)            # the brightest keep their colours, too
    alpha = np.clip(colour.max(-1, keepdims=True) * 1.25, 0, 1)
    return picture(np.concatenate([np.clip(colour / np.maximum(alpha, 1e-3), 0, 1), alpha], -1))


def endless_stars(size=512, seed=8):
    dark = rgb('#050816') + endless(size, seed, 2.2)[..., None] * rgb('#0C1838') * .8
    return picture(1 - (1 - dark) * (1 - np.clip(stars(size, size, seed), 0, 1)))


# ---------------------------------------------------------------- on the star map
def belt_halves(size, radius, share, colour, flat=.3, tilt=-.25, width=.05, lamps=0):
    """A ring around a planet, as what lies behind it and what before. share: its radius in the planet's."""
    fine = 3
    y, x = (np.mgrid[0:size * fine, 0:size * fine].astype(np.float32) - size * fine / 2 + .5) / (radius * fine)
    u, v = x * math.cos(tilt) + y * math.sin(tilt), -x * math.sin(tilt) + y * math.cos(tilt)
    across = (np.hypot(u, v / flat) / share - 1) / width                                            # -1 to 1
    band = (np.abs(across) < 1) * (.45 + .2 * np.cos(across * 9)) + np.exp(-((np.abs(across) - .84) / .18) ** 2)
    light = (.75 + .25 * np.clip(-u / share + .4, -1, 1))[..., None]                                # from the left
    colour_ = rgb(colour) * light + np.exp(-((np.abs(across) - .86) / .12) ** 2)[..., None] * light * .35
    for n in range(lamps):
        a = 2 * math.pi * (n + .5) / lamps
        lit = np.exp(-((u - share * math.cos(a)) ** 2 + (v - share * flat * math.sin(a)) ** 2) / .018 ** 2)
        colour_, band = colour_ + lit[..., None] * 1.5, np.maximum(band, lit)
    return [picture(np.concatenate([np.clip(colour_, 0, 1), np.clip(band * part, 0, 1)[..., None]], -1)).resize((size, size), Image.LANCZOS) for part in (v <= 0, v > 0)]


def belt(planet_, radius, share, colour, **how):
    """The planet with a ring around it."""
    far, near = belt_halves(planet_.width, radius, share, colour, **how)
    y, x = np.mgrid[0:planet_.width, 0:planet_.width] - planet_.width / 2 + .5
    far.putalpha(Image.fromarray((np.asarray(far.getchannel('A')) * (np.hypot(x, y) >= radius)).astype(np.uint8)))
    far.alpha_composite(planet_)
    far.alpha_composite(near)
    return far


def wormhole(size=380):
    """A whirl of light around nothing."""
    y, x = np.mgrid[0:size, 0:size].astype(np.float32)
    x, y = (x - size / 2) / (size / 2), (y - size / 2) / (size / 2) / .72
    r, a = np.hypot(x, y), np.arctan2(y, x)
    turn = a + 3.4 * np.log(r + .06)
    grain = clouds(np.cos(turn) * 2.2 + 5, np.sin(turn) * 2.2 + 5, r * 5, 5, 3)
    arms = np.clip(.5 + .5 * np.cos(3 * turn) + 1.6 * (grain - .5), 0, 1)
    body = np.clip((1 - r) * 3, 0, 1) ** 1.3 * np.clip((r - .17) * 9, 0, 1)
    light = arms ** 1.4 * body
    rim = np.exp(-((r - .23) / .045) ** 2)
    colour = light[..., None] * (rgb('#7A38F0') * (1 - .4 * r[..., None]) * 1.5 + rgb('#38C8FF') * np.clip(.62 - r, 0, 1)[..., None] * 1.8) + rim[..., None] * rgb('#E8F8FF')
    hole = np.clip((.24 - r) * 30, 0, 1)
    alpha = np.clip(np.maximum(np.maximum(light * 1.3, rim), hole), 0, 1)[..., None]
    return picture(np.concatenate([np.clip(colour / np.maximum(alpha, 1e-3), 0, 1) * (1 - hole[..., None] * .9), alpha], -1))
