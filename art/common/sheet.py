"""Packs pictures into a sprite sheet: one PNG and the .plist that names its frames."""
import os
import shutil
import subprocess
import xml.etree.ElementTree as ET

from PIL import Image

RES = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'res')
GAP = 2          # clear pixels between frames
BLEED = 1        # edge pixels repeated around a frame, so that filtering never fetches a neighbour


def write(name, pictures, scale=1, slices=None, aliases=None, width=2048, colours=None, root=RES, page=None, shrinks=False):
    """name: path below res/ without ending, e.g. 'ui/Texture/main_city'.
    pictures: frame name -> PIL image. slices: frame name -> 'left top right bottom' of a stretchable frame.
    aliases: further frame name -> frame that it shows. colours: palette size, or None for full colour.
    page: sheets of the same one are laid side by side on the GPU, so that what mixes on the stage is drawn together.
    shrinks: its pictures are also shown at a third of their size or less, and shall be smooth there.
    Too much for one sheet goes on in name_2, name_3, ..."""
    rest = [(n, *_trim(im.convert('RGBA'), n in (slices or {}))) for n, im in pictures.items()]
    rest.sort(key=lambda f: (-f[3].height, -f[3].width, f[0]))
    part = 1
    while rest:
        placed, rest, size = _place(rest, width)
        _save(name if part == 1 else f'{name}_{part}', placed, size, scale, slices or {}, aliases or {}, colours, root, dict(page=page, shrinks=shrinks and '1'))
        part += 1


def _trim(im, keep):
    box = None if keep else im.getchannel('A').point(lambda v: 255 if v > 3 else 0).getbbox()
    box = box or (0, 0, im.width, im.height)
    return im.size, box[:2], im.crop(box)


def _place(frames, width, limit=2048):
    """Skyline packing: each frame goes where its top edge ends lowest."""
    sky, placed, rest = [(0, 0, width)], [], []                       # x, y, width
    for frame in frames:
        w, h = frame[3].width + 2 * BLEED + GAP, frame[3].height + 2 * BLEED + GAP
        best = None
        for i, (x, _, _) in enumerate(sky):
            if x + w > width:
                break
            y, left, j = 0, w, i
            while left > 0:
                y, left, j = max(y, sky[j][1]), left - sky[j][2], j + 1
            if y + h <= limit and (best is None or y + h < best[0]):
                best = (y + h, x, y)
        if best is None:
            if not placed:
                raise ValueError(f'{frame[0]} is larger than a sheet')
            rest.append(frame)
            continue
        bottom, x, y = best
        cut = []
        for sx, sy, sw in sky:
            l, r = max(sx, x), min(sx + sw, x + w)
            if l >= r:
                cut.append((sx, sy, sw))
                continue
            if sx < l:
                cut.append((sx, sy, l - sx))
            if r < sx + sw:
                cut.append((r, sy, sx + sw - r))
        sky = sorted(cut + [(x, bottom, w)])
        placed.append((frame, x + BLEED, y + BLEED))
    used_w = max(x + f[3].width for f, x, _ in placed) + BLEED
    used_h = max(y + f[3].height for f, _, y in placed) + BLEED
    return placed, rest, (_even(min(width, used_w)), _even(used_h))


def _even(n):
    return (n + 3) // 4 * 4


def _save(name, placed, size, scale, slices, aliases, colours, root, more):
    sheet = Image.new('RGBA', size)
    out = ET.Element('Sheet', image=os.path.basename(name) + '.png', size='%d %d' % size, scale=f'{scale:g}')
    out.attrib.update({key: value for key, value in more.items() if value})
    for (frame, full, trim, im), x, y in sorted(placed, key=lambda p: p[0][0]):
        for dx, dy in ((-1, 0), (1, 0), (0, -1), (0, 1)):
            sheet.paste(im, (x + dx, y + dy))
        sheet.paste(im, (x, y))
        for n in [frame] + sorted(a for a, of in aliases.items() if of == frame):
            e = ET.SubElement(out, 'Frame', name=n, box=f'{x} {y} {im.width} {im.height}',
                              trim='%d %d' % trim, full='%d %d' % full)
            if frame in slices:
                e.set('slice', slices[frame])
    path = os.path.join(root, name)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    save_png(sheet, path + '.png', colours)
    ET.indent(out, '  ')
    with open(path + '.plist', 'w') as f:
        f.write(ET.tostring(out, encoding='unicode') + '\n')
    print(f'{name}: {len(placed)} frames, {size[0]}x{size[1]}, {os.path.getsize(path + ".png") // 1024} KiB')


def photo(name, frame, im, scale=1):
    """A sheet of one opaque picture without hard edges, where a palette would show and full colour would be heavy."""
    path = os.path.join(RES, name)
    im.convert('RGB').save(path + '.jpg', quality=90, subsampling=0, optimize=True)
    with open(path + '.plist', 'w') as f:
        f.write(f'<Sheet image="{os.path.basename(name)}.jpg" size="{im.width} {im.height}" scale="{scale:g}">\n'
                f'  <Frame name="{frame}" box="0 0 {im.width} {im.height}" />\n</Sheet>\n')
    print(f'{name}: {im.width}x{im.height}, {os.path.getsize(path + ".jpg") // 1024} KiB')


def save_png(im, path, colours=None):
    """colours: palette size. Without pngquant the picture stays in full colour."""
    im.save(path, optimize=not colours)
    if colours and shutil.which('pngquant'):
        subprocess.run(['pngquant', '--force', '--speed', '2', '--output', path, str(colours), path], check=True)
