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
    alpha = np.maximum(solid, halo * (1 - solid))
    out = np.concatenate([np.clip(colour * solid[..., None] + rgb(air) * (1 - solid)[..., None], 0, 1), alpha[..., None]], -1)
    return Image.fromarray((np.clip(out, 0, 1) * 255 + .5).astype(np.uint8), 'RGBA')


TERRA = [(0, '#0A2E6A'), (.5, '#1E6CB8'), (.53, '#C8B878'), (.62, '#4C9A4A'), (.8, '#2C6A3C'), (1, '#E8F0F0')]
LAVA = [(0, '#180C14'), (.01, '#1C1018'), (.5, '#4A2A2C'), (.8, '#8A5040'), (1, '#C08A68')]
GAS = [(0, '#5A2A6A'), (.3, '#A85890'), (.5, '#F0B088'), (.65, '#D87868'), (.85, '#FFE0B0'), (1, '#FFF4DC')]
ICE = [(0, '#123A6A'), (.3, '#2A78A8'), (.5, '#78C8E0'), (.7, '#C8F0FF'), (1, '#FFFFFF')]


def picture(a):
    return Image.fromarray((np.clip(a, 0, 1) * 255 + .5).astype(np.uint8))
