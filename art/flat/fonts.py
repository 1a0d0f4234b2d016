"""The typefaces in res/Font, with their licences. The packages split a face by script: here they are joined again."""
import glob
import os
import shutil
import tempfile

from fontTools.merge import Merger, Options
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.subset import Options as SubsetOptions, Subsetter
from fontTools.ttLib import TTFont
from fontTools.ttLib.scaleUpem import scale_upem

from paint import RES, WORK

# file: package, weight. 'text' for sentences, 'strong' for captions and values, 'title' for headings and big numbers
FACES = {'text': ('exo-2', 600), 'strong': ('exo-2', 700), 'title': ('orbitron', 800)}
SCRIPTS = 'latin', 'latin-ext', 'cyrillic', 'cyrillic-ext', 'vietnamese'
# Chinese, Japanese, Korean: names and chat
FALLBACK = '/usr/share/fonts-droid-fallback/truetype/DroidSansFallback.ttf'


def make():
    out = os.path.join(RES, 'Font')
    os.makedirs(out, exist_ok=True)
    for face, (package, weight) in FACES.items():
        join(package, weight, os.path.join(out, face + '.ttf'))
        shutil.copy(os.path.join(WORK, 'npm', package, 'package', 'LICENSE'), os.path.join(out, f'{package}-OFL.txt'))
    complete(os.path.join(out, 'title.ttf'), os.path.join(out, 'strong.ttf'))
    seven(os.path.join(out, 'title.ttf'))
    shutil.copy(os.path.join(out, 'text.ttf'), os.path.join(out, 'main.ttf'))     # the name that the game's own labels use
    shutil.copy(FALLBACK, os.path.join(out, 'fallback.ttf'))
    emoji = os.path.join(WORK, 'npm', 'noto-emoji', 'package')
    shutil.copy(os.path.join(emoji, '500Medium', 'NotoEmoji_500Medium.ttf'), os.path.join(out, 'emoji.ttf'))
    shutil.copy(os.path.join(emoji, 'LICENSE_FONT'), os.path.join(out, 'noto-emoji-OFL.txt'))
    shutil.copy('/usr/share/common-licenses/Apache-2.0', os.path.join(out, 'fallback-Apache-2.0.txt'))


def join(package, weight, out):
    with tempfile.TemporaryDirectory() as folder:
        parts = []
        for script in SCRIPTS:
            for path in glob.glob(os.path.join(WORK, 'npm', package, 'package', 'files', f'{package}-{script}-{weight}-normal.woff2')):
                font = TTFont(path)
                font.flavor = None
                parts.append(os.path.join(folder, script + '.ttf'))
                font.save(parts[-1])
        font = TTFont(parts[0]) if len(parts) == 1 else Merger(options=Options(drop_tables=['GSUB', 'GDEF', 'STAT'])).merge(parts)
        font.save(out)


def complete(path, other):
    """Adds the characters that a typeface lacks from another one."""
    font, more = TTFont(path), TTFont(other)
    lacking = set(more.getBestCmap()) - set(font.getBestCmap())
    options = SubsetOptions()
    options.drop_tables += ['GPOS', 'GSUB', 'GDEF']
    options.glyph_names = False
    subset = Subsetter(options)
    subset.populate(unicodes=lacking)
    subset.subset(more)
    if more['head'].unitsPerEm != font['head'].unitsPerEm:
        scale_upem(more, font['head'].unitsPerEm)
    height = {tag: getattr(font['hhea'], tag) for tag in ('ascent', 'descent', 'lineGap')}
    with tempfile.TemporaryDirectory() as folder:
        parts = [os.path.join(folder, name) for name in ('a.ttf', 'b.ttf')]
        font.save(parts[0])
        more.save(parts[1])
        both = Merger(options=Options(drop_tables=['GSUB', 'GDEF', 'STAT'])).merge(parts)
    for tag, value in height.items():                  # lines stay as high as they were
        setattr(both['hhea'], tag, value)
    both['OS/2'].sCapHeight = font['OS/2'].sCapHeight
    both.save(path)


def seven(path):
    """A 7 that leans: the typeface's own one reads like a corner."""
    font = TTFont(path)
    pen = TTGlyphPen(None)
    first, *others = [(3, 578), (3, 721), (601, 721), (601, 588), (255, 0), (90, 0), (430, 578)]
    pen.moveTo(first)
    for point in others:
        pen.lineTo(point)
    pen.closePath()
    font['glyf'][font.getBestCmap()[ord('7')]] = pen.glyph()
    font.save(path)
