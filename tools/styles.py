#!/usr/bin/env python3
"""Draws every style of the theme into docs/styles/: styles.py SHOWLAYOUT, from the project's root."""
import glob, os, subprocess, sys, tempfile
import xml.etree.ElementTree as ET
from xml.sax.saxutils import quoteattr

WIDE, HIGH, COLUMNS, ROWS = 204, 92, 3, 12
root = ET.parse("res/ui/theme.xml").getroot()
styles = {s.get("name"): s.attrib for s in root}
frames, stretch = {}, set()
for path in glob.glob("res/**/*.plist", recursive=True):
    sheet = ET.parse(path).getroot()
    for f in sheet.findall("Frame"):
        frames[f.get("name")] = [int(v) / float(sheet.get("scale", 1)) for v in (f.get("full") or f.get("box")).split()[-2:]]
        if f.get("slice"):
            stretch.add(f.get("name"))


def looks(name):
    own = styles[name]
    return {**(looks(own["base"]) if "base" in own else {}), **own}


def sample(name, x, y):
    """The style on the element that it is for, made to fit its cell; none: it has no look."""
    s = looks(name)
    if "font" in s and "image" not in s:
        text = "18" if "umber" in name or name in ("count", "amount") else "Power 1,240"
        return f'<Text style="{name}" text="{text}" wrap="0" at="{x} {y}" size="180 40" align="center"/>'
    size = s["box"].split()[2:] if "box" in s else s["size"].split() if "size" in s else frames.get(s.get("image"))
    if not size or not ("image" in s or "fill" in s):
        return ""
    w, h = map(float, size)
    kind, more = ("Slider", 'percent="40"') if "thumb" in s else ("CheckBox", 'checked="1"') if "mark" in s else \
        ("Edit", 'text="1200"') if "font" in s else ("Button", 'text="UPGRADE"') if "caption" in s else \
        ("Bar", 'percent="70"') if name.startswith("bar") else ("Image", "") if "blend" in s else \
        ("Panel", 'blur="0"' if "blur" in s else "")
    if s.get("image") in stretch:                      # shown smaller, with its true edges
        w, h = min(w, 186), min(h, 62)
    scale = min(1, 186 / w, 62 / h)
    return f'<{kind} style="{name}" {more} at="{x} {y}" size="{w:g} {h:g}" scale="{scale:.3f}" covers="0"/>'


cells = []
for name in styles:
    column, row = len(cells) % COLUMNS, len(cells) // COLUMNS % ROWS
    x, top = 16 + column * WIDE + WIDE / 2, 1136 - 16 - row * HIGH
    if shown := sample(name, f"{x:g}", f"{top - 36:g}"):
        cells.append(shown + f'<Text font="text 15" color="#8FB0D8" align="center" text={quoteattr(name)} at="{x:g} {top - 80:g}"/>')

os.makedirs("docs/styles", exist_ok=True)
for page in range(0, len(cells), COLUMNS * ROWS):
    with tempfile.NamedTemporaryFile("w", suffix=".xml", dir="docs/styles") as file:
        file.write('<Layout size="640 1136" fill="#12234A">\n' + "\n".join(cells[page:page + COLUMNS * ROWS]) + "\n</Layout>")
        file.flush()
        subprocess.run([sys.argv[1], f"docs/styles/{page // (COLUMNS * ROWS) + 1}.png", os.path.relpath(file.name)], check=True)
