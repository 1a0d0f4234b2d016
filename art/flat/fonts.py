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
from fontTools.unicodedata import category, script_extension

from paint import RES, WORK

# file: package, weight. 'text' for sentences, 'strong' for captions and values, 'title' for headings and big numbers
FACES = {'text': ('exo-2', 600), 'strong': ('exo-2', 700), 'title': ('orbitron', 800)}
SCRIPTS = 'latin', 'latin-ext', 'cyrillic', 'cyrillic-ext', 'vietnamese'
# Chinese, Japanese, Korean: names and chat
FALLBACK = '/usr/share/fonts-droid-fallback/truetype/DroidSansFallback.ttf'
# What else is written where the flags of the players come from: a file for each script, called by its ISO 15924 code,
# which is read when the first of its letters appears.
NOTO = '/usr/share/fonts/truetype/noto'
WRITTEN = dict(Grek='Sans', Armn='SansArmenian', Geor='SansGeorgian', Hebr='SansHebrew', Arab='SansArabic',
               Thai='SansThai', Laoo='SansLao', Khmr='SansKhmer', Mymr='SansMyanmar',
               Deva='SansDevanagari', Beng='SansBengali', Guru='SansGurmukhi', Gujr='SansGujarati', Orya='SansOriya',
               Taml='SansTamil', Telu='SansTelugu', Knda='SansKannada', Mlym='SansMalayalam', Olck='SansOlChiki',
               Mtei='SansMeeteiMayek', Tibt='SerifTibetan', Mong='SansMongolian', Tfng='SansTifinagh',
               Cans='SansCanadianAboriginal',
               Zyyy='Sans')                            # what all of them share: money, arrows
SYMBOLS = 'SansSymbols2-Regular', 'SansSymbols-Bold'   # stars, hearts and notes, with which names are adorned


def make():
    out = os.path.join(RES, 'Font')
    os.makedirs(out, exist_ok=True)
    for face, (package, weight) in FACES.items():
        join(package, weight, os.path.join(out, face + '.ttf'))
        shutil.copy(os.path.join(WORK, 'npm', package, 'package', 'LICENSE'), os.path.join(out, f'{package}-OFL.txt'))
    complete(os.path.join(out, 'title.ttf'), os.path.join(out, 'strong.ttf'))
    seven(os.path.join(out, 'title.ttf'))
    rename(os.path.join(out, 'title.ttf'), 'Bulkhead', os.path.join(out, 'strong.ttf'))
    shutil.copy(os.path.join(out, 'text.ttf'), os.path.join(out, 'main.ttf'))     # the name that the game's own labels use
    shutil.copy(FALLBACK, os.path.join(out, 'fallback.ttf'))
    emoji = os.path.join(WORK, 'npm', 'noto-emoji', 'package')
    shutil.copy(os.path.join(emoji, '500Medium', 'NotoEmoji_500Medium.ttf'), os.path.join(out, 'emoji.ttf'))
    shutil.copy(os.path.join(emoji, 'LICENSE_FONT'), os.path.join(out, 'noto-emoji-OFL.txt'))
    shutil.copy('/usr/share/common-licenses/Apache-2.0', os.path.join(out, 'fallback-Apache-2.0.txt'))
    scripts(os.path.join(out, 'scripts'))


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


def complete(path, other, wanted=lambda character: True):
    """Adds the characters that a typeface lacks from another one."""
    font, more = TTFont(path), TTFont(other)
    lacking = set(filter(wanted, more.getBestCmap())) - set(font.getBestCmap())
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


def rename(path, family, other):
    """The licence reserves a typeface's name for what its makers left as it was. `other`: whose glyphs are in it too."""
    font = TTFont(path)
    names = font['name']
    notices = [names.getDebugName(0), TTFont(other)['name'].getDebugName(0)]
    weight = names.getDebugName(17)
    version = names.getDebugName(5).split()[1]
    for number, text in {0: '\n'.join(notices), 1: f'{family} {weight}', 3: f'{version};{family}-{weight}',
                         4: f'{family} {weight}', 6: f'{family}-{weight}', 16: family}.items():
        names.setName(text, number, 3, 1, 0x409)
    font.save(path)


def scripts(out):
    """Letters and their marks only: digits and punctuation come from the text's own typeface."""
    os.makedirs(out, exist_ok=True)
    notices = set()
    known = TTFont(os.path.join(out, '..', 'text.ttf')).getBestCmap()
    for script, face in WRITTEN.items():
        weights = [path for weight in ('Bold', 'Regular') if os.path.exists(path := f'{NOTO}/Noto{face}-{weight}.ttf')]
        font = TTFont(weights[0], recalcTimestamp=False)   # made again, it is the same
        options = SubsetOptions()
        options.hinting = options.glyph_names = False
        options.name_IDs = ['*']
        subset = Subsetter(options)
        subset.populate(unicodes=[c for c in font.getBestCmap() if c not in known and belongs(c, script)])
        subset.subset(font)
        font.save(os.path.join(out, script + '.ttf'))
        notices.add(font['name'].getDebugName(0))
    symbols(os.path.join(out, 'Zsym.ttf'), notices)
    with open(os.path.join(WORK, 'npm', 'noto-emoji', 'package', 'LICENSE_FONT')) as file:
        _, *licence = file
    with open(os.path.join(out, 'OFL.txt'), 'w') as file:
        file.writelines([*(notice + '\n' for notice in sorted(notices)), *licence])


def symbols(path, notices):
    """Those that are no emoji."""
    emoji = TTFont(os.path.join(os.path.dirname(path), '..', 'emoji.ttf')).getBestCmap()
    first, second = (f'{NOTO}/Noto{face}.ttf' for face in SYMBOLS)
    notices.update(TTFont(face)['name'].getDebugName(0) for face in (first, second))
    font = TTFont(first, recalcTimestamp=False)
    options = SubsetOptions()
    options.drop_tables += ['GPOS', 'GSUB', 'GDEF']
    options.hinting = options.glyph_names = False
    options.name_IDs = ['*']
    subset = Subsetter(options)
    subset.populate(unicodes=[c for c in font.getBestCmap() if c not in emoji and category(chr(c)) == 'So'])
    subset.subset(font)
    font.save(path)
    complete(path, second, lambda c: c not in emoji and category(chr(c)) == 'So')


def belongs(character, script):
    """Also the few marks and stops that several scripts share, and what joins letters or keeps them apart."""
    return script in script_extension(chr(character)) or character in (0x200C, 0x200D, 0x25CC)
