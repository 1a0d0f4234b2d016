"""Bitmap fonts for numbers over the scene: painted, outlined, a few characters each."""
import os

import numpy as np
from PIL import Image, ImageDraw, ImageFont

from paint import INK, RES, SCALE, blur, grown, rgb, straight

DIGITS = '0123456789'
AMOUNT = DIGITS + '+-*.,:/%KMx '
# file: typeface, size in points, light at the top, colour, foot, outline, characters
FONTS = dict(
    building_lv=('strong', 20, '#FFFFFF', '#F0F8FF', '#BCDCF8', INK, AMOUNT),
    worldmap_baselv=('strong', 22, '#FFFFFF', '#F0F8FF', '#BCDCF8', INK, AMOUNT + 'Lv'),
    rescollect_num1=('strong', 32, '#F8E0FF', '#C878FF', '#8A30E8', '#260A4C', AMOUNT),
    rescollect_num2=('strong', 32, '#FFFCD0', '#FFD040', '#E8860C', '#4C2404', AMOUNT),
    rescollect_num3=('strong', 32, '#E0FFE8', '#58E888', '#18A850', '#06341C', AMOUNT),
    rescollect_num4=('strong', 32, '#FFE4F4', '#FF78C4', '#D82890', '#4C0830', AMOUNT),
    ig_damagenum=('strong', 34, '#FFFFFF', '#FFE48C', '#FF9A24', '#4C1404', AMOUNT),
    crihit_font=('title', 40, '#FFF0C0', '#FF7A30', '#E0201C', '#3C0408', AMOUNT),
    ig_troopnum=('strong', 20, '#FFFFFF', '#E8F4FF', '#A8CCF0', INK, AMOUNT))
FOLDER = 'battle/font'


def make():
    """Writes the .fnt files; answers frame name -> picture of their glyphs."""
    pages = {}
    for name, look in FONTS.items():
        pages[name + '.png'], text = paint(name, *look)
        path = os.path.join(RES, FOLDER, name + '.fnt')
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(path, 'w') as f:
            f.write(text)
    return pages


def paint(name, face, size, top, middle, foot, edge, characters):
    font = ImageFont.truetype(os.path.join(RES, 'Font', face + '.ttf'), size * SCALE)
    ascent, descent = font.getmetrics()
    margin, thick = 4 * SCALE, max(2, round(size * SCALE * .075))
    height = ascent + descent + 2 * margin
    cells, lines, x = [], [], 0
    for c in characters:
        wide = round(font.getlength(c))
        cell = Image.new('L', (wide + 2 * margin, height))
        ImageDraw.Draw(cell).text((margin, margin), c, font=font, fill=255)
        cells.append(cell)
        lines.append((c, x, cell.width, wide))
        x += cell.width
    strip = Image.new('L', (x, height))
    for cell, (_, at, _, _) in zip(cells, lines):
        strip.paste(cell, (at, 0))
    mask = np.asarray(strip, np.float32) / 255
    rim = grown(mask, thick)
    shadow = np.roll(blur(rim, thick * .6), thick // 2, 0) * .55
    alpha = np.maximum(np.maximum(mask, rim), shadow)[..., None]
    capital = font.getbbox('0')                        # the paint runs from the top of a digit to its foot
    t = np.clip((np.arange(height) - margin - capital[1]) / (capital[3] - capital[1]), 0, 1)
    paint_ = np.stack([np.interp(t, (0, .45, .55, 1), [rgb(c)[k] for c in (top, middle, middle, foot)]) for k in range(3)], -1)[:, None]
    m = mask[..., None]
    colour = paint_ * m + np.array(rgb(edge)) * (1 - m)
    picture = straight(np.concatenate([colour * alpha, alpha], -1).astype(np.float32))
    rows = [f'info face="{name}" size={size * SCALE} bold=0 italic=0 charset="" unicode=1 stretchH=100 smooth=1 aa=1 padding=0,0,0,0 spacing=0,0',
            f'common lineHeight={ascent + descent} base={ascent} scaleW={x} scaleH={height} pages=1 packed=0',
            f'page id=0 file="{name}.png"', f'chars count={len(lines)}']
    rows += [f'char id={ord(c)} x={at} y=0 width={w} height={height} xoffset={-margin} yoffset={-margin} xadvance={wide + thick // 2} page=0 chnl=0' for c, at, w, wide in lines]
    return picture, '\n'.join(rows) + '\n'
