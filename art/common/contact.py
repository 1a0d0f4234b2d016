"""Lays pictures out on one page, to look at them."""
from PIL import Image, ImageDraw


def page(pictures, path, columns=7, cell=None, ground='#5A4050', names=True):
    """pictures: name -> PIL image."""
    w = cell or max(im.width for im in pictures.values())
    h = cell or max(im.height for im in pictures.values())
    rows = -(-len(pictures) // columns)
    out = Image.new('RGB', (columns * w, rows * (h + 12)), ground)
    pen = ImageDraw.Draw(out)
    for i, (name, im) in enumerate(pictures.items()):
        x, y = i % columns * w, i // columns * (h + 12)
        if im.width > w or im.height > h:
            im = im.copy()
            im.thumbnail((w, h))
        out.paste(im, (x + (w - im.width) // 2, y + (h - im.height) // 2), im.convert('RGBA'))
        if names:
            pen.text((x + 4, y + h), name, fill='#FFFFFF')
    out.save(path)
