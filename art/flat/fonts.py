"""The typefaces in res/Font, with their licences. The packages split a face by script: here they are joined again."""
import glob
import os
import shutil
import tempfile

from fontTools.merge import Merger, Options
from fontTools.ttLib import TTFont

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
    shutil.copy(os.path.join(out, 'text.ttf'), os.path.join(out, 'main.ttf'))     # the name that the game's own labels use
    shutil.copy(FALLBACK, os.path.join(out, 'fallback.ttf'))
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
