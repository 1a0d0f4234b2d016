"""Renders solid things: blender -b -P render.py -- FOLDER NAME ...     (`make` calls it)

A family of pictures is a row of FAMILIES: how its names look, and the function that sets the scene for one.
"""
import os
import re
import sys
import time

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit                                             # noqa: E402
from shots import FAMILIES                             # noqa: E402

folder, *names = sys.argv[sys.argv.index('--') + 1:]
kit.SAMPLES, kit.PERCENT = int(os.environ.get('SAMPLES', kit.SAMPLES)), int(os.environ.get('PERCENT', kit.PERCENT))
for name in names:
    start = time.time()
    for pattern, shot in FAMILIES:
        if match := re.fullmatch(pattern, name):
            shot(*match.groups())
            kit.shoot(folder, name)
            print(f'RENDERED {name} {time.time() - start:.1f}s', flush=True)
            break
    else:
        sys.exit(f'no family for {name}')
