"""The flags that players choose from, by the names in the table nation_flags."""
import csv
import io
import os
import subprocess

from PIL import Image

from paint import INK, RES, SCALE, WORK, Drawing, sharpened

WIDTH, HEIGHT = 64, 48
HALVES = {'BrPr': ('br', 'pt'), 'GbUs': ('gb', 'us')}     # one language, two countries
OTHER = {'CN_2': 'cn'}


def make():
    with open(os.path.join(RES, 'bin', 'nation_flags.csv')) as f:
        names = {row[1] for row in list(csv.reader(f))[1:]}
    return {name + '.png': flag(name) for name in sorted(names)}


def flag(name):
    if name in HALVES:
        cloth, second = (country(c) for c in HALVES[name])
        below = Drawing(WIDTH, HEIGHT)
        cloth.paste(second, mask=below.shape((WIDTH, 0), (WIDTH, HEIGHT), (0, HEIGHT)).fill('#FFFFFF').picture().getchannel('A'))
    else:
        cloth = country(OTHER.get(name, name.lower()))
    d = Drawing(WIDTH, HEIGHT)
    inner = d.cut(2, 5).fill('#FFFFFF').picture().getchannel('A')
    edge = Drawing(WIDTH, HEIGHT)
    edge.cut(.25, 5).fill(INK)
    out = edge.picture()
    out.paste(cloth, mask=inner)
    shine = Drawing(WIDTH, HEIGHT)
    shine.cut(2, 5).inside()
    shine.box(0, 0, WIDTH, HEIGHT).fill(shine.down((0, '#FFFFFF', .30), (.45, '#FFFFFF', .05), (.5, '#000000', 0), (1, '#000000', .22))).outside()
    shine.cut(2.5, 5).line(1, '#FFFFFF', .55)
    out.alpha_composite(shine.picture())
    return out


def country(code):
    path = os.path.join(WORK, 'npm', 'flag-icons', 'package', 'flags', '4x3', code + '.svg')
    png = subprocess.run(['rsvg-convert', '-w', str(WIDTH * SCALE * 2), '-h', str(HEIGHT * SCALE * 2), path], capture_output=True, check=True).stdout
    return sharpened(Image.open(io.BytesIO(png)).convert('RGBA').resize((WIDTH * SCALE, HEIGHT * SCALE), Image.LANCZOS), .5, 40)
