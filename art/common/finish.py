"""Gives a rendered picture its final look: colour grade, dark outline, baked glow, half size."""
import numpy as np
from PIL import Image, ImageFilter

INK = np.array([6, 11, 24], np.float32) / 255
SHADOW = np.array([10, 10, 32], np.float32) / 255


def blur(a, radius):
    im = Image.fromarray((np.clip(a, 0, 1) * 255).astype(np.uint8))
    return np.asarray(im.filter(ImageFilter.GaussianBlur(radius)), np.float32) / 255


def _array(im):
    return np.asarray(im, np.float32) / 255


def _picture(a):
    return Image.fromarray((np.clip(a, 0, 1) * 255 + .5).astype(np.uint8), 'RGBA' if a.shape[2] == 4 else 'RGB')


def grade(colour, saturation=1.22, contrast=.55):
    grey = (colour @ np.array([.3, .59, .11], np.float32))[..., None]
    c = np.clip(grey + (colour - grey) * saturation, 0, 1)
    c = c + contrast * (c * c * (3 - 2 * c) - c)
    return np.clip(c + (1 - grey) * np.array([-.01, 0, .035]), 0, 1)


def _linear(a):
    return np.where(a <= .04045, a / 12.92, ((a + .055) / 1.055) ** 2.4)


def calm(path, colour):
    """Takes the noise out of a render: light is averaged over what has the same colour, slope and brightness nearby."""
    albedo, normal = (_array(Image.open(f'{path}_{what}_0001.png').convert('RGB')) for what in ('albedo', 'normal'))
    own = _linear(albedo) + .04                        # what the thing itself is painted with stays sharp
    light = _linear(colour) / own
    guide = np.concatenate([albedo * 12, normal * 14], -1)
    for step, sharp in ((1, 1.2), (2, 2), (4, 3), (8, 4)):
        bright = blur(np.clip(light.mean(-1) / 3, 0, 1) ** .5, step) * 7 * sharp
        total, weight = light.copy(), np.ones(light.shape[:2], np.float32)
        for dy in (-step, 0, step):
            for dx in (-step, 0, step):
                if dx or dy:
                    there = lambda a: np.roll(a, (dy, dx), (0, 1))
                    w = np.exp(-((guide - there(guide)) ** 2).sum(-1) - (bright - there(bright)) ** 2) * (.5 if dx and dy else .7)
                    total += there(light) * w[..., None]
                    weight += w
        light = total / weight[..., None]
    out = np.clip(light * own, 0, 1)
    return np.where(out <= .0031308, out * 12.92, 1.055 * out ** (1 / 2.4) - .055).astype(np.float32)


def shrink(a, size):
    """Scales a picture with straight alpha down without dark edges."""
    p = a.copy()
    p[..., :3] *= p[..., 3:]
    q = _array(_picture(p).resize(size, Image.LANCZOS))
    return np.concatenate([np.clip(q[..., :3] / np.maximum(q[..., 3:], 1e-3), 0, 1), q[..., 3:]], -1)


def finish(path, glow=1.0, outline=3, size=.5):
    """path: the render without ending, with the pictures beside it that kit.shoot writes."""
    render = _array(Image.open(path + '.png').convert('RGBA'))
    mask = Image.open(path + '_mask_0001.png').convert('L').point(lambda v: 255 if v > 100 else 0)
    shine = _array(Image.open(path + '_emit_0001.png').convert('RGB'))
    h, w = render.shape[:2]
    solid = _array(mask.filter(ImageFilter.GaussianBlur(.7)))[..., None]
    colour = np.where(solid > .5, grade(calm(path, render[..., :3])), SHADOW)
    edge = lambda n: np.clip(np.minimum(np.arange(n), np.arange(n)[::-1]) / (n * .07), 0, 1)
    shadow = blur(render[..., 3] * (1 - solid[..., 0]), 2.5)[..., None] * 1.15 * (edge(h)[:, None] * edge(w)[None])[..., None]     # never cut at the border
    rim = _array(mask.filter(ImageFilter.MaxFilter(outline * 2 - 1)).filter(ImageFilter.GaussianBlur(.9)))[..., None]
    alpha = np.clip(np.maximum(solid * np.maximum(render[..., 3:], solid), np.maximum(shadow, rim * .92)), 0, 1)
    lit = (colour * solid + INK * (1 - solid)) * alpha
    halo = glow * (.55 * blur(shine, 5) + .45 * blur(shine, 14) + .35 * blur(shine, 30))
    lit = 1 - (1 - np.clip(lit, 0, 1)) * (1 - np.clip(halo, 0, 1) * .85)
    alpha = np.clip(np.maximum(alpha, alpha + (1 - alpha) * halo.max(-1, keepdims=True) * .8), 0, 1)
    out = np.concatenate([np.clip(lit / np.maximum(alpha, 1e-4), 0, 1), alpha], -1)
    if size != 1:
        out = shrink(out, (round(w * size), round(h * size)))
    return _picture(out).filter(ImageFilter.UnsharpMask(.8, 70, 1))


def ground(path):
    """Rock under everything: darker and duller than what stands on it, with light that spreads."""
    colour = calm(path, _array(Image.open(path + '.png').convert('RGB')))
    shine = _array(Image.open(path + '_emit_0001.png').convert('RGB'))
    grey = (colour @ np.array([.3, .59, .11], np.float32))[..., None]
    c = np.clip(grey + (colour - grey) * 1.15, 0, 1)
    c = np.clip(c + .45 * (c * c * (3 - 2 * c) - c), 0, 1)
    k = colour.shape[1] / 3072
    c = 1 - (1 - c) * (1 - np.clip(.5 * blur(shine, 3 * k) + .4 * blur(shine, 11 * k), 0, 1))
    return _picture(c).filter(ImageFilter.UnsharpMask(1.2, 90, 1))


def scene(path, size=.5):
    """A view that fills the screen: graded, with light that spreads; where nothing was drawn it stays clear."""
    render = _array(Image.open(path + '.png').convert('RGBA'))
    shine = _array(Image.open(path + '_emit_0001.png').convert('RGB'))
    halo = np.clip(.4 * blur(shine, 4) + .35 * blur(shine, 14) + .3 * blur(shine, 40), 0, 1) * .85
    colour = 1 - (1 - grade(calm(path, render[..., :3]), 1.18, .4)) * (1 - halo)
    alpha = np.clip(np.maximum(render[..., 3:], halo.max(-1, keepdims=True)), 0, 1)
    out = np.concatenate([colour, alpha], -1)
    return _picture(shrink(out, (round(out.shape[1] * size), round(out.shape[0] * size))))
