"""The pieces that every screen is composed of. res/ui/theme.xml names them by style.

A piece is a function that returns a Drawing or a picture, under the frame name it gets, and the margins that keep
their size when it is stretched ('left top right bottom' in points, or one number for all four).
"""
import math
import os

import cairo
import numpy as np
from PIL import Image, ImageOps

from common import sky
from paint import (CYAN, FACES, INK, RES, SCALE, WORTH, Drawing, blur, icon, path_mask, resized, rgb, straight, symbol)

PIECES = {}                       # frame name: (function, margins)


def piece(name, margins=None):
    def add(function):
        PIECES[name] = function, margins
        return function
    return add


def family(pattern, variants, margins=None):
    """One function for several pieces: it gets what stands in the name."""
    def add(function):
        for variant in variants:
            PIECES[pattern.format(variant)] = (lambda v=variant: function(v)), margins
        return function
    return add


# frames that tables and code call by names of their own
SAME = dict(bulup_bjk02='ui_row_met', bulup_bjk03='ui_row_unmet', shop_button01='ui_tab_on', shop_button02='ui_tab', shop_button03='ui_tab',
            shop_button03b='ui_tab_on', Allianceactivites_an01a='ui_tab', Allianceactivites_an01b='ui_tab_on',
            battle_hpbarbg_self='bar_back', battle_hpbarbg_enemy='bar_back', battle_hpbar_self='bar_green', battle_hpbar_enemy='bar_red', battle_hpbar_change='bar_gold')


def make():
    """frame name -> picture, frame name -> margins in pixels"""
    pictures, slices = {}, {}
    for name, (function, margins) in PIECES.items():
        drawn = function()
        pictures[name + '.png'] = drawn.picture() if isinstance(drawn, Drawing) else drawn
        if margins is not None:
            four = [margins] * 4 if isinstance(margins, (int, float)) else [float(m) for m in margins.split()]
            slices[name + '.png'] = ' '.join(str(round(m * SCALE)) for m in four)
    return pictures, slices


# ---------------------------------------------------------------- panels
@piece('ui_dialog', 34)
def dialog():
    """The frame of every popup."""
    d, c = Drawing(100, 100), 17
    d.cut(.5, c).fill(INK, .95)
    d.cut(2.5, c).fill(d.down((0, '#8FE2FF'), (.3, '#2C7CC8'), (1, '#1B4A8C')))
    d.cut(4.5, c).fill(INK)
    d.cut(6, c).fill(d.down((0, '#234786'), (.34, '#193668'), (.66, '#10264F'), (1, '#0C1D42'))).inside()
    d.box(0, 6, 100, 1.5).fill('#BDEBFF', .45)
    d.box(0, 92.5, 100, 1.5).fill('#3FA8F0', .25)
    d.outside()
    for x, y, a, b in ((0, 0, 1, 1), (100, 0, -1, 1), (100, 100, -1, -1), (0, 100, 1, -1)):
        path = [(x + a * p, y + b * q) for p, q in ((3, c + 13), (3, c + 1), (c + 1, 3), (c + 13, 3))]
        d.cr.new_path()
        for point in path:
            d.cr.line_to(*point)
        d.line(3.2, '#A8ECFF')
        d.cr.new_path()
        for point in path:
            d.cr.line_to(*point)
        d.line(1.2, '#F0FCFF')
    return d


def inset(width, height, corner, top, bottom, border, alpha=.9, border_alpha=.85, gleam=.10):
    """A flat field with a thin border: rows, cards, input fields."""
    d = Drawing(width, height)
    d.cut(.75, corner).fill(d.down((0, top, alpha), (1, bottom, alpha))).inside()
    d.box(0, 1.5, width, 1).fill('#CFF0FF', gleam).outside()
    d.cut(.75, corner).line(1.5, border, border_alpha)
    return d


@piece('ui_card', 14)
def card():
    """A darker field within a dialog."""
    return inset(44, 44, 10, '#0C1C42', '#0A1736', '#2A5C9C')


@piece('ui_view', 18)
def view():
    """Lies over a picture that fills a card, and cuts its corners as the page would."""
    d = Drawing(60, 60)
    for x, y, a, b in ((0, 0, 1, 1), (60, 0, -1, 1), (60, 60, -1, -1), (0, 60, 1, -1)):
        d.shape((x, y), (x + 11 * a, y), (x, y + 11 * b)).fill('#122E62' if y else '#193E7D')
    d.cut(.75, 11).line(1.5, '#4C9CE0')
    d.cut(2.5, 11).line(1.5, INK, .6)
    return d


@piece('ui_row', 14)
def row():
    return inset(64, 64, 10, '#122a5a', '#0B1A3C', '#2F69B0')


@piece('ui_row_on', 14)
def row_on():
    d = inset(64, 64, 10, '#2466BC', '#12397C', '#8FE2FF', .98, 1, .5)
    d.cut(2.5, 10).line(1, CYAN, .5)
    return d


def marked_row(colour, top, bottom, border):
    d = inset(64, 64, 10, top, bottom, border)
    d.cut(.75, 10).inside()
    d.box(0, 0, 26, 64).fill(d.across((0, colour, .42), (.4, colour, 0)))
    d.box(0, 0, 4, 64).fill(colour, .95)
    d.outside()
    return d


@piece('ui_row_met', '26 14 14 14')
def row_met():
    return marked_row('#3FE08A', '#10304E', '#0B1F3A', '#2A7C84')


@piece('ui_row_unmet', '26 14 14 14')
def row_unmet():
    return marked_row('#FF5A68', '#2C2148', '#1A1434', '#8C4468')


@piece('ui_strip', '12 8 12 8')
def strip():
    """A low line of a list: label left, value right."""
    return inset(40, 34, 7, '#0C1C40', '#0A1836', '#2A5C9C', .85, .6, .05)


@piece('ui_well', 15)
def well():
    """The lit niche behind a building or a ship."""
    w, h = 228, 232
    d = Drawing(w, h)
    d.cut(1, 13).fill('#0A1838').fill(d.around(w * .68, (0, '#2CA8FF', .85), (.55, '#1660B8', .35), (1, '#0A2458', 0), y=h * .62)).inside()
    for i in range(24):
        a = i * math.pi / 12
        d.shape((w / 2, h * .62), *[(w / 2 + 300 * math.cos(a + b), h * .62 + 300 * math.sin(a + b)) for b in (0, .12)]).fill('#A0E8FF', .07)
    d.outside().cut(1, 13).line(1.8, '#4FACF0', .95)
    return d


@piece('ui_item', 12)
def item_place():
    """An empty place for an item."""
    d = Drawing(44, 44)
    d.cut(.5, 7).fill(INK, .9)
    d.cut(2, 7).fill(d.down((0, '#0A1530'), (1, '#142850')))
    d.line(1.2, '#2F5C98', .8)
    return d


@piece('ui_portrait', 20)
def portrait():
    """The frame around a commander's head."""
    d = Drawing(88, 88)
    d.cut(.5, 13).fill(INK)
    d.cut(2.5, 13).fill(d.down((0, '#F0FCFF'), (.3, '#5CC8FF'), (1, '#1E62C8')))
    d.cut(5.5, 13).fill(INK, .9)
    d.cut(6.5, 13).fill(d.down((0, '#2C7CD8'), (1, '#0B1F48')))
    return d


@piece('ui_portrait_rim', 20)
def portrait_rim():
    """The same without a ground: lies over a head and cuts its corners."""
    d = Drawing(88, 88)
    d.cr.set_fill_rule(cairo.FILL_RULE_EVEN_ODD)
    for outer, inner, paint in ((.5, 6.5, INK), (2.5, 5.5, d.down((0, '#F0FCFF'), (.3, '#5CC8FF'), (1, '#1E62C8')))):
        d.cut(outer, 13)
        path = d.cr.copy_path()
        d.cut(inner, 13)
        d.cr.append_path(path)
        d.fill(paint)
    return d


@piece('ui_tip', 16)
def tip():
    """Toasts and tooltips: dark, nearly opaque, with a bright edge."""
    d = Drawing(52, 52)
    d.cut(.5, 11).fill(INK, .9)
    d.cut(2, 11).fill(d.down((0, '#1A3A74', .97), (1, '#0D2046', .97)))
    d.line(1.5, '#5CC8FF', .9)
    return d


@piece('ui_toast', '70 4 70 4')
def toast():
    """A band that fades out to both sides, for short news across the screen. It hides what an older one below says."""
    d = Drawing(180, 60)
    fade = lambda colour, a: d.across((0, colour, 0), (.26, colour, a), (.74, colour, a), (1, colour, 0))
    d.box(0, 0, 180, 60).fill(fade('#0A1A40', 1))
    d.box(0, 0, 180, 1.5).fill(fade('#5CD8FF', .95))
    d.box(0, 58.5, 180, 1.5).fill(fade('#5CD8FF', .95))
    return d


# ---------------------------------------------------------------- whole screens
@piece('ui_topbar', '250 0 250 0')
def topbar():
    """The title bar of a full screen: its middle hangs lower and holds the title."""
    w, h = 640, 92
    d = Drawing(w, h)
    def edge(dy, grow=0):
        return d.shape((0, -4), (w, -4), (w, 66 + dy), (w - 138 + grow, 66 + dy), (w - 160 + grow, 86 + dy), (160 - grow, 86 + dy), (138 - grow, 66 + dy), (0, 66 + dy))
    edge(4.5, 2).fill(INK, .45)
    edge(2).fill(INK, .95)
    edge(0).fill(d.down((0, '#9FE8FF'), (.7, '#3FA8F0'), (1, '#BFF0FF')))
    edge(-2.2).fill(d.down((0, '#1D4484'), (.45, '#15336A'), (.46, '#122C5E'), (1, '#17407F')))
    d.inside()
    d.box(0, 0, w, 1.2).fill('#BDEBFF', .25)
    d.box(0, 0, w, 92).fill(d.around(200, (0, '#3C9CF0', .40), (1, '#3C9CF0', 0), y=92)).outside()
    return d


@piece('ui_bottombar', '20 24 20 8')
def bottombar():
    d = Drawing(80, 110)
    d.box(0, 0, 80, 110).fill(d.down((0, '#1D3A73', .97), (.1, '#14295A', .97), (1, '#081430', .99)))
    d.box(0, 0, 80, 1).fill(INK, .8).box(0, 1, 80, 2).fill('#4FC0FF', .95).box(0, 3, 80, 1).fill('#BDEBFF', .15)
    return d


@piece('ui_shade_top', '2 2 2 2')
def shade_top():
    """Darkens the scene under a heads-up bar."""
    d = Drawing(8, 120)
    return d.box(0, 0, 8, 120).fill(d.down((0, '#050A1C', .92), (.45, '#050A1C', .6), (1, '#050A1C', 0)))


@piece('ui_shade_bottom', '2 2 2 2')
def shade_bottom():
    d = Drawing(8, 120)
    return d.box(0, 0, 8, 120).fill(d.down((0, '#050A1C', 0), (.55, '#050A1C', .6), (1, '#050A1C', .95)))


@piece('ui_fade', '1 1 1 1')
def fade():
    """Lies over the cut edge of a list."""
    d = Drawing(8, 28)
    return d.box(0, 0, 8, 28).fill(d.down((0, '#0C1D42', .95), (1, '#0C1D42', 0)))


# ---------------------------------------------------------------- headings
def plate(w, h, slope, rim, body):
    """A trapezoid that hangs from its long upper edge."""
    d = Drawing(w, h)
    def cut(i):
        return d.shape((i * 1.7, i), (w - i * 1.7, i), (w - slope - i * .45, h - i), (slope + i * .45, h - i))
    cut(0).fill(INK, .95)
    cut(2.2).fill(d.down((0, rim[0]), (.4, rim[1]), (1, rim[2])))
    cut(4.4).fill(d.down((0, body[0]), (.5, body[1]), (.52, body[2]), (1, body[3])))
    d.inside().box(0, 4.4, w, 1.2).fill('#FFFFFF', .35).outside()
    return d


@piece('ui_title', '48 0 48 0')
def title():
    return plate(160, 62, 26, ('#D8F6FF', '#4FB8FF', '#1B5CB0'), ('#3484E0', '#1F5DB0', '#184C98', '#133C78'))


@piece('ui_title_gold', '48 0 48 0')
def title_gold():
    """For rewards and offers."""
    return plate(160, 62, 26, ('#FFF8D0', '#FFC640', '#A85A10'), ('#F8A028', '#DC7414', '#C25E0C', '#8C3C08'))


@piece('ui_title_red', '48 0 48 0')
def title_red():
    """For warnings."""
    return plate(160, 62, 26, ('#FFE0E2', '#FF7A86', '#8C1C30'), ('#EC5668', '#C83248', '#AC2439', '#741629'))


@piece('ui_name', '36 0 36 0')
def name():
    """The smaller plate over a speech or a group."""
    return plate(120, 42, 18, ('#D8F6FF', '#4FB8FF', '#1B5CB0'), ('#3484E0', '#1F5DB0', '#184C98', '#133C78'))


@piece('ui_line', '4 0 60 0')
def line():
    """Follows a section's heading and fades to the right."""
    d = Drawing(120, 4)
    d.box(0, 1, 120, 2).fill(d.across((0, '#3FC4FF', .9), (.5, '#3FC4FF', .7), (1, '#3FC4FF', 0)))
    return d


@piece('ui_rule', '40 0 40 0')
def rule():
    """Parts two groups; fades to both sides."""
    d = Drawing(120, 4)
    d.box(0, 1, 120, 2).fill(d.across((0, '#3FC4FF', 0), (.33, '#3FC4FF', .6), (.67, '#3FC4FF', .6), (1, '#3FC4FF', 0)))
    return d


@piece('ui_section', '24 0 80 0')
def section():
    """The bar behind a group's heading in a list."""
    d = Drawing(160, 40)
    d.box(0, 0, 160, 40).fill(d.across((0, '#2C7CD0', .85), (.5, '#1B4A8C', .6), (1, '#1B4A8C', .06)))
    d.box(0, 0, 160, 1.2).fill(d.across((0, '#8FE2FF', .8), (1, '#8FE2FF', 0)))
    d.box(0, 0, 5, 40).fill(d.down((0, '#BDF0FF'), (1, CYAN)))
    return d


@piece('ui_tab', '16 16 16 6')
def tab():
    d = Drawing(60, 48)
    d.cut(.75, 11, 'ab', (0, 2, 60, 50)).fill(d.down((0, '#17356C', .95), (1, '#0C1E44', .95))).line(1.5, '#2F69B0', .9)
    return d


@piece('ui_tab_on', '16 16 16 8')
def tab_on():
    d = Drawing(60, 48)
    d.cut(.75, 11, 'ab', (0, 0, 60, 52)).fill(d.down((0, '#4FA8F8'), (.5, '#2672CC'), (1, '#1A4C98'))).line(1.8, '#BFF0FF')
    d.box(0, 45, 60, 3).fill('#FFC640')
    return d


# ---------------------------------------------------------------- buttons
def face(d, colour, corner, pressed):
    """A raised plate with a lip below; pressed, it lies lower and darker."""
    light, body, shade, foot = FACES[colour]
    w, h = d.width, d.height
    sunk, lip = (3, 2) if pressed else (0, 5)
    area = (0, sunk, w, h - sunk)
    d.cut(.5, corner, box=area).fill(INK, .95)
    d.cut(2.5, corner, box=area).fill(foot)
    plate_ = (0, sunk, w, h - sunk - lip)
    top, bottom = sunk + 2.5, h - lip - 2.5
    d.cut(2.5, corner, box=plate_).fill(d.down((0, light), (.13, body), (.5, body), (.53, shade), (1, shade), top=top, bottom=bottom)).inside()
    d.box(0, 0, w, h).fill(d.down((0, '#FFFFFF', .32), (.45, '#FFFFFF', .07), (.52, '#FFFFFF', 0), (.8, '#FFFFFF', 0), (1, '#FFFFFF', .2), top=top, bottom=bottom))
    if pressed:
        d.box(0, 0, w, h).fill(INK, .3)
    d.outside().cut(3.6, corner, box=plate_).line(1.1, '#FFFFFF', .16 if pressed else .42)
    return d


BUTTONS = 'orange', 'blue', 'green', 'red', 'grey'


@family('btn_{}', BUTTONS, '18 20 18 22')
def button(colour):
    return face(Drawing(64, 64), colour, 12, False)


@family('btn_{}_down', BUTTONS, '18 20 18 22')
def button_down(colour):
    return face(Drawing(64, 64), colour, 12, True)


@piece('btn_line', 14)
def button_line():
    """A quiet button: only an outline."""
    d = Drawing(48, 48)
    d.cut(.5, 10).fill(INK, .8)
    d.cut(2, 10).fill(d.down((0, '#1B3F7C', .9), (1, '#0F2650', .9))).line(1.6, '#5CB8F0', .95)
    return d


@piece('btn_line_down', 14)
def button_line_down():
    d = Drawing(48, 48)
    d.cut(.5, 10).fill(INK, .8)
    d.cut(2, 10).fill('#0B1C3E', .95).line(1.6, '#3F7CB8', .95)
    return d


@piece('btn_nav', 18)
def nav():
    d = Drawing(92, 74)
    d.cut(.5, 12).fill(INK, .85)
    d.cut(2, 12).fill(d.down((0, '#2F68BC', .97), (.5, '#1E4788', .97), (1, '#10264F', .97))).inside()
    d.box(0, 2, 92, 24).fill(d.down((0, '#FFFFFF', .16), (1, '#FFFFFF', 0), bottom=26)).outside()
    d.cut(2, 12).line(1.5, '#6CC4F8', .9)
    return d


@piece('btn_nav_on', 18)
def nav_on():
    d = Drawing(92, 74)
    d.cut(.5, 12).fill(INK, .85)
    d.cut(2, 12).fill(d.down((0, '#FFB04A'), (.5, '#E8761C'), (1, '#8C3A0C'))).line(1.5, '#FFE6A8')
    return d


def round_face(size, colour, ring='#7FDBFF', rim=1.0):
    """A floating button."""
    light, body, shade, foot = FACES[colour]
    d, r, u = Drawing(size, size), size / 2, size / 64 * rim
    d.disc(r - .5).fill(INK, .95)
    d.disc(r - 1.2 - .8 * u).fill(d.down((0, '#F0FBFF'), (.4, ring), (1, shade)))
    d.disc(r - 1.2 - 3.4 * u).fill(INK, .95)
    d.disc(r - 1.2 - 4.4 * u).fill(d.down((0, body), (1, foot))).inside()
    d.disc(r * .95, y=r * .38).fill('#FFFFFF', .15)
    d.disc(r).fill(d.around(r * .9, (0, light, .55), (1, light, 0), y=size))
    return d.outside()


@family('btn_round_{}', ('blue', 'green', 'orange', 'grey', 'red', 'purple'))
def round_button(colour):
    return round_face(68, colour, FACES[colour][0] if colour != 'blue' else '#7FDBFF')


@piece('btn_home')
def home():
    """The large disc at the left of the bottom bar."""
    return round_face(130, 'orange', '#FFE0A0', .75)


def stamp(picture, mask, size, low, high, dx=0, dy=0):
    """A symbol in the middle of a picture; size in points."""
    mark = icon(mask, size, low, high)
    out = picture.copy()
    out.alpha_composite(mark, ((out.width - mark.width) // 2 + round(dx * SCALE), (out.height - mark.height) // 2 + round(dy * SCALE)))
    return out


# own signs, in a square of 100
SIGNS = dict(
    cross='<path d="M24 10 50 36 76 10 90 24 64 50 90 76 76 90 50 64 24 90 10 76 36 50 10 24z"/>',
    plus='<path d="M39 12h22v27h27v22H61v27H39V61H12V39h27z"/>', minus='<path d="M12 39h76v22H12z"/>',
    back='<path d="M58 8 74 24 48 50l26 26-16 16L16 50z"/>', go='<path d="M42 8 26 24l26 26-26 26 16 16 42-42z"/>',
    double='<path d="M14 12h20l30 38-30 38H14l30-38zM48 12h20l30 38-30 38H48l30-38z"/>',
    up='<path d="M50 8 88 50H64v42H36V50H12z"/>', down='<path d="M50 92 12 50h24V8h28v42h24z"/>',
    fold='<path d="M50 74 8 32 22 18l28 28 28-28 14 14z"/>', check='<path d="M8 54 22 38l18 18L78 14l14 14-52 58z"/>',
    info='<path d="M39 8h22v20H39zM39 38h22v54H39z"/>', ask='<path d="M18 34C18 14 32 6 50 6s32 10 32 28c0 14-9 20-16 25-5 4-6 6-6 11H40c0-13 5-19 12-24 6-4 9-7 9-12 0-6-4-10-11-10s-12 4-12 10zM40 78h20v16H40z"/>',
    alert='<path d="M38 6h24l-5 56H43zM39 72h22v22H39z"/>', bolt='<path d="M60 2 18 56h26L36 98l46-58H54z"/>',
    star='<path d="M50 4 63 36 97 38 71 60 79 94 50 75 21 94 29 60 3 38 37 36z"/>',
    # ship classes from above, and the base's defences
    interceptor='<path d="M50 3 58 40 95 74 92 86 61 76 57 92H43l-4-16L8 86 5 74 42 40z"/>',
    frigate='<path d="M50 3 61 20v18l23 12v24l-22 3-3 17H41l-3-17-22-3V50l23-12V20z"/><path d="M2 46h9v38H2zM89 46h9v38h-9z"/>',
    cruiser='<path d="M50 2 64 24l3 22 12 8 17-10v38l-18 6-10-6-4 12H36l-4-12-10 6-18-6V44l17 10 12-8 3-22z"/>',
    destroyer='<path d="M30 3h11v30h18V3h11l6 34 18 22v32l-20-7-5 12H31l-5-12L6 91V59l18-22z"/>',
    defence='<path d="M43 4h14v34H43zM26 12h9v28h-9zM65 12h9v28h-9z"/><path d="M20 42h60l8 20H12zM6 68h88v26H6z"/>',
    menu='<path d="M10 16h80v16H10zM10 42h80v16H10zM10 68h80v16H10z"/>')


def sign(name, size):
    return path_mask(SIGNS[name], round(size * SCALE * 4))


@piece('btn_close')
def close():
    return stamp(round_face(60, 'orange', '#FFE0A0').picture(), sign('cross', 24), 24, '#FFE0C0', '#FFFFFF')


@piece('btn_back')
def back():
    """Cut like the title bar that it lies on."""
    d = Drawing(84, 58)
    def cut(i):
        return d.shape((-6, i), (84 - 20 - i * .4, i), (84 - i * 1.4, 58 / 2), (84 - 20 - i * .4, 58 - i), (-6, 58 - i))
    cut(.5).fill(INK, .95)
    cut(2.5).fill(d.down((0, '#E8FAFF'), (.4, '#7FDBFF'), (1, '#1B5CB0')))
    cut(4.5).fill(d.down((0, '#4FA8F8'), (.5, '#2874D0'), (.53, '#1C5AAC'), (1, '#16468C')))
    return stamp(d.picture(), sign('back', 30), 30, '#BFE8FF', '#FFFFFF', -7)


@family('btn_{}', ('plus', 'minus'))
def step(which):
    """Beside a slider."""
    return stamp(face(Drawing(48, 48), 'blue', 10, False).picture(), sign(which, 22), 22, '#D8F2FF', '#FFFFFF', 0, -2)


@piece('btn_add')
def add():
    """Buy more: the small green one at the end of a counter."""
    return stamp(round_face(34, 'green', '#B8FFC8', 1.2).picture(), sign('plus', 15), 15, '#D8FFE4', '#FFFFFF')


@family('btn_{}', ('info', 'ask'))
def small_round(which):
    return stamp(round_face(40, 'blue', '#9FE4FF', 1.1).picture(), sign(which, 18), 18, '#D8F2FF', '#FFFFFF')


# ---------------------------------------------------------------- fields, bars, marks
@piece('ui_counter', '14 0 14 0')
def counter():
    """Behind an amount in the top bar."""
    d = Drawing(60, 34)
    d.cut(.5, 9, 'ac').fill(INK, .9)
    d.cut(2, 9, 'ac').fill(d.down((0, '#0C1A38', .95), (1, '#1A3568', .95))).line(1.2, '#4FA8E8', .8)
    return d


@piece('ui_input', 12)
def field():
    d = inset(44, 44, 8, '#060F26', '#0C1B3C', '#4F94D8', .95, .9, 0)
    d.cut(.75, 8).inside()
    d.box(0, 0, 44, 5).fill(d.down((0, '#000000', .45), (1, '#000000', 0), bottom=6)).outside()
    return d


@piece('bar_back', '7 6 7 6')
def bar_back():
    d = Drawing(24, 18)
    d.cut(0, 4.5).fill(INK, .95)
    d.cut(1.5, 4.5).fill(d.down((0, '#0A1530'), (1, '#1A3058')))
    return d


BARS = dict(cyan=('#A8F6FF', '#2CB4F0', '#1478C8'), orange=('#FFE49A', '#FF9A24', '#D8660C'), green=('#C0FFD0', '#34CC6C', '#1C9450'),
            red=('#FFC0C0', '#EC4052', '#AC2038'), purple=('#E8C8FF', '#A060F4', '#6C34C0'), gold=('#FFFAC8', '#FFC83C', '#D08C10'))


@family('bar_{}', BARS, '4 5 4 5')
def bar(colour):
    """Lies within bar_back, 2 points from its edge."""
    light, body, shade = BARS[colour]
    d = Drawing(20, 14)
    d.cut(0, 3).fill(d.down((0, light), (.3, body), (.55, body), (.6, shade), (1, shade))).inside()
    d.box(0, 0, 20, 1.5).fill('#FFFFFF', .4).outside()
    return d


@piece('slider_thumb')
def thumb():
    d = Drawing(44, 44)
    d.disc(20.5).fill(INK, .95)
    d.disc(19).fill(d.down((0, '#FFFFFF'), (1, '#9CC4E8')))
    d.disc(15.5).fill(INK, .9)
    d.disc(14.5).fill(d.down((0, '#FFC45A'), (.5, '#FF8A24'), (1, '#C8500E'))).inside()
    d.disc(14, y=14).fill('#FFFFFF', .2)
    return d.outside()


@piece('check_off')
def check_off():
    d = Drawing(40, 40)
    d.cut(.5, 8).fill(INK, .9)
    d.cut(2, 8).fill(d.down((0, '#071026'), (1, '#12264C'))).line(2, '#5CA8E0')
    return d


@piece('check_on')
def check_on():
    return icon(sign('check', 40), 40, '#20B860', '#D8FFE4')


@piece('ui_badge', '13 13 13 13')
def badge():
    """How many are new. Stretched for longer numbers."""
    d = Drawing(28, 28)
    d.disc(13.5).fill(INK)
    d.disc(12).fill('#FFFFFF')
    d.disc(10.4).fill(d.down((0, '#FF6A70'), (.5, '#EC2E42'), (1, '#B8142C')))
    return d


def bead(light, body):
    d = Drawing(18, 18)
    d.disc(8.5).fill(INK)
    d.disc(7.2).fill('#FFFFFF')
    d.disc(5.8).fill(d.down((0, light), (1, body)))
    return d


@piece('ui_dot')
def dot():
    return bead('#FF6A70', '#D81C34')


@piece('ui_dot_page')
def dot_page():
    """One of several pages."""
    return bead('#8CE4FF', '#1C8CE8')


@piece('ui_level', '14 0 14 0')
def level():
    d = Drawing(42, 26)
    d.hexagon(.5, 9.5).fill(INK)
    d.hexagon(2, 9.8).fill(d.down((0, '#4C9CF4'), (.5, '#2468B8'), (1, '#123A80'))).line(1.2, '#B8ECFF')
    return d


@piece('ui_level_gold', '14 0 14 0')
def level_gold():
    d = Drawing(42, 26)
    d.hexagon(.5, 9.5).fill(INK)
    d.hexagon(2, 9.8).fill(d.down((0, '#FFC850'), (.5, '#E88A1C'), (1, '#9C4A08'))).line(1.2, '#FFF4C0')
    return d


@piece('ui_count', '10 0 10 0')
def count():
    """Behind a time over the scene."""
    d = Drawing(30, 22)
    return d.shape((8, 0), (30, 0), (30, 14), (22, 22), (0, 22), (0, 8)).fill('#050A18', .78)


@piece('ui_foot', '10 0 10 0')
def foot():
    """The dark foot of an item, behind what it holds: lies within its frame."""
    d = Drawing(30, 26)
    return d.shape((0, 0), (30, 0), (30, 17), (21, 26), (9, 26), (0, 17)).fill(d.down((0, '#050A18', 0), (.3, '#050A18', .7), (1, '#050A18', .88)))


@family('ui_bubble_{}', ('blue', 'green', 'orange'))
def bubble(colour):
    """Floats over a building; its tip points at it."""
    ring = dict(blue='#8FE2FF', green='#C0FFD0', orange='#FFE0A0')[colour]
    d = Drawing(72, 86)
    d.shape((25, 62), (47, 62), (36, 84)).fill(INK, .95).line(2, INK, .95)
    d.shape((27, 62), (45, 62), (36, 80)).fill(ring)
    out = d.picture()
    out.alpha_composite(round_face(72, colour, ring).picture())
    return out


@piece('ui_speech', '40 16 16 30')
def speech():
    """What somebody says; the tip points down to the left."""
    d = Drawing(90, 70)
    def outline(i):
        l, t, r, b, c = i, i, 90 - i, 54 - i, 11 - i * .58
        return d.shape((l + c, t), (r - c, t), (r, t + c), (r, b - c), (r - c, b), (37 - i * .3, b), (22 + i * .9, 70 - i * 2.2), (24 + i * .5, b), (l + c, b), (l, b - c), (l, t + c))
    outline(.5).fill(INK, .9)
    outline(2).fill(d.down((0, '#F4FBFF'), (1, '#C4DEF8')))
    return d


def arrow(name, size, low, high):
    return icon(sign(name, size), size, low, high)


for _name, _sign, _size, _low, _high in (
        ('ic_next', 'double', 28, '#1CA0E8', '#A8F0FF'), ('ic_up', 'up', 24, '#20B860', '#C8FFD8'), ('ic_down', 'down', 24, '#D82C40', '#FFC8C0'),
        ('ic_fold', 'fold', 26, '#3C9CE8', '#E8F8FF'), ('ic_go', 'go', 26, '#3C9CE8', '#E8F8FF'), ('ic_met', 'check', 38, '#20B860', '#D8FFE4'),
        ('ic_unmet', 'cross', 32, '#D82C40', '#FFC8C0'), ('ic_plus', 'plus', 34, '#3CB8F0', '#E8FCFF'), ('ic_star', 'star', 40, '#E88A10', '#FFF4A0'),
        ('ic_star_off', 'star', 40, '#263C64', '#44608C'), ('ic_alert', 'alert', 32, '#E82C40', '#FFD0C0')):
    PIECES[_name] = (lambda a=_sign, b=_size, c=_low, e=_high: arrow(a, b, c, e)), None


@piece('ui_pointer')
def pointer():
    """Bounces over what should be tapped next."""
    return icon(path_mask('<path d="M50 96 8 50h24V30h36v20h24zM32 22h36v-8H32z"/>', 480), 60, '#F07810', '#FFF0A0')


@piece('ui_finger')
def finger():
    """The guide's hand; its tip is near the top left."""
    return icon(symbol('pointing', 640)[::-1, ::-1], 84, '#8CB8E8', '#FFFFFF')


@piece('ui_spinner')
def spinner():
    """A ring of light with a bright head. Turned by the code."""
    n, s = 96, SCALE * 4
    y, x = np.mgrid[0:n * s // 4 * 2, 0:n * s // 4 * 2].astype(np.float32)
    half = x.shape[0] / 2
    x, y = (x - half + .5) / half, (y - half + .5) / half
    r, turn = np.hypot(x, y), (np.arctan2(x, -y) / (2 * math.pi)) % 1
    ring = np.clip((.105 - np.abs(r - .74)) * half * .9, 0, 1)
    tail = turn ** 1.6 * ring
    head = np.clip((.105 - np.hypot(x - 0, y + .74)) * half * .9, 0, 1)
    core = np.maximum(tail, head)
    glow = blur(core, half * .07) * .7
    a = np.clip(core + glow * (1 - core), 0, 1)[..., None]
    colour = np.array(rgb(CYAN)) + (np.array([1, 1, 1]) - np.array(rgb(CYAN))) * (core * turn ** 3)[..., None]
    return resized(straight(np.concatenate([np.clip(colour, 0, 1) * a, a], -1)), (n * SCALE, n * SCALE))


@piece('ui_ring')
def ring():
    """The still ring under the spinner, and under a chosen thing."""
    d = Drawing(96, 96)
    d.disc(35.5).line(7, '#12315F', .85).line(1.5, '#3F7CB8', .6)
    return d


@piece('ui_glow')
def glow():
    """Soft light, to lie additively behind rewards."""
    d = Drawing(96, 96)
    return d.disc(48).fill(d.around(48, (0, '#FFFFFF', 1), (.25, '#CFF0FF', .62), (.6, '#5CC0FF', .17), (1, '#2C86E8', 0)))


@piece('ui_rays')
def rays():
    """Turns slowly behind a reward."""
    n = 180 * SCALE
    y, x = np.mgrid[0:n, 0:n].astype(np.float32)
    x, y = (x - n / 2 + .5) / (n / 2), (y - n / 2 + .5) / (n / 2)
    r, a = np.hypot(x, y), np.arctan2(y, x)
    beams = np.clip(np.cos(a * 12) * 1.6, 0, 1) * .75 + np.clip(np.cos(a * 7 + 1) * 2 - .6, 0, 1) * .4
    alpha = np.clip(beams, 0, 1) * np.clip(1 - r, 0, 1) ** 1.3 * np.clip(r * 6, 0, 1)
    warm = np.array(rgb('#FFE8A0')) * np.ones((n, n, 1))
    return straight(np.concatenate([warm * alpha[..., None], alpha[..., None]], -1))


@piece('ui_gold', '40 0 36 0')
def gold():
    """The premium counter: diamond, field, and the plus that leads to the shop."""
    from marks import thing                            # which itself draws with this file
    d = Drawing(150, 48)
    d.cut(.5, 9, 'ac', (16, 7, 122, 34)).fill(INK, .9)
    d.cut(2, 9, 'ac', (16, 7, 122, 34)).fill(d.down((0, '#0C1A38', .95), (1, '#1A3568', .95), top=7, bottom=41)).line(1.2, '#4FA8E8', .8)
    out = d.picture()
    out.alpha_composite(thing('diamond', 42).picture(), (0, 3 * SCALE))
    plus = add()
    out.alpha_composite(plus, (out.width - plus.width, 7 * SCALE))
    return out


# ---------------------------------------------------------------- single pieces of the base and the star map
@piece('science_bjx03')
def tree_line():
    """Joins two technologies; its left end lies on the first."""
    d = Drawing(272, 10)
    return d.box(0, 0, 272, 10).fill(INK, .8).box(0, 2.5, 272, 5).fill(d.across((0, '#8FE2FF'), (1, '#2C7CD0')))


@family('wm_map_jdt01{}', 'cd')
def queue_clock(which):
    """Turns like a clock's hand around a build queue's button."""
    d = Drawing(92, 92)
    colour = dict(c=('#BFF6FF', '#22B4F0'), d=('#FFE9A8', '#FF9A24'))[which]
    return d.disc(41).line(7, INK, .7).line(5, d.down((0, colour[0]), (1, colour[1])))


@family('Rescuecenter_bjt0{}', '012345', '14 0 20 0')
def mission_bar(grade):
    """The heading of a rescue, in the colour of its worth."""
    body, light, deep = WORTH[int(grade)]
    d = Drawing(200, 46)
    d.cut(.75, 10, 'ab').fill(d.across((0, body), (.8, deep), (1, deep))).inside()
    d.box(0, 0, 200, 20).fill(d.down((0, '#FFFFFF', .22), (1, '#FFFFFF', .03), bottom=20)).outside()
    return d.cut(.75, 10, 'ab').line(1.5, light, .9)


MERCHANT = dict(e=0, c=2, b=3, d=4)       # the letters that the merchant's table uses, and their place in WORTH


@family('businessman_bjk01{}', MERCHANT, 16)
def merchant_place(letter):
    """Where one of the merchant's goods lies."""
    body, light, deep = WORTH[MERCHANT[letter]]
    d = Drawing(60, 60)
    d.cut(.5, 11).fill(INK, .9)
    d.cut(2, 11).fill(d.down((0, deep), (1, '#0A1530'))).line(2, light, .95)
    return d


@family('businessman_bjk02{}', dict(c=2, a=3, b=4), 22)
def merchant_glow(letter):
    """Pulses around a rare one."""
    _, light, _ = WORTH[dict(c=2, a=3, b=4)[letter]]
    d = Drawing(76, 76)
    for width, alpha in ((14, .10), (10, .16), (6, .3), (2.5, .95)):
        d.cut(8, 16).line(width, light, alpha)
    return d


@family('businessman_bjg01{}', dict(b=2, c=3, d=4))
def merchant_halo(letter):
    """Turns behind a rare one."""
    body, light, _ = WORTH[dict(b=2, c=3, d=4)[letter]]
    d = Drawing(120, 120)
    d.disc(60).fill(d.around(60, (0, light, .9), (.5, body, .4), (1, body, 0)))
    for i in range(10):
        a = i * math.pi / 5
        d.shape((60, 60), *[(60 + 60 * math.cos(a + b), 60 + 60 * math.sin(a + b)) for b in (0, .2)]).fill(d.around(60, (0, light, .7), (1, light, 0)))
    return d


@piece('worldmap_baselvbg')
def map_level():
    return level()


def tile(d, inset):
    """One tile of the star map, 256 by 128."""
    return d.shape((128, inset / 2), (256 - inset, 64), (128, 128 - inset / 2), (inset, 64))


def tile_mark(colour, light):
    d = Drawing(256, 128, 1)
    tile(d, 6).fill(d.around(128, (0, colour, .12), (1, colour, .42)))
    tile(d, 8).line(3, light, .95)
    for x, y, p, q in ((128, 4, 1, 1), (248, 64, -1, 1), (128, 124, -1, -1), (8, 64, 1, -1)):
        a = (x + 34 * p, y + 17 * q)
        b = (x - 34 * p, y + 17 * q) if y in (4, 124) else (x + 34 * p, y - 17 * q)
        d.cr.new_path()
        for point in (a, (x, y), b):
            d.cr.line_to(*point)
        d.line(7, '#FFFFFF', .95)
    return resized(d.picture(), (256 * SCALE // 2, 128 * SCALE // 2))


@piece('wm_tileselect')
def tile_chosen():
    return tile_mark(CYAN, '#A8F4FF')


@piece('wm_movebj01')
def tile_free():
    return tile_mark('#2FE080', '#B8FFD0')


@piece('wm_movebj02')
def tile_blocked():
    return tile_mark('#FF4050', '#FFC0C0')


def page():
    """Behind a full screen: deep blue, lit from above, with a faint net of hexagons."""
    w, h = 640, 1136
    d = Drawing(w, h, 1)
    d.box(0, 0, w, h).fill(d.down((0, '#173A78'), (.28, '#102A5C'), (.7, '#0B1C42'), (1, '#081430')))
    d.fill(d.around(520, (0, '#3C8CF0', .30), (1, '#3C8CF0', 0), y=60))
    side = 34
    d.cr.new_path()
    for row_ in range(-1, int(h / side / 1.5) + 2):
        for column in range(-1, int(w / side / 1.732) + 2):
            x, y = (column + row_ % 2 / 2) * side * 1.732, row_ * side * 1.5
            for k in range(3):                         # three sides each: the neighbours draw the rest
                a, b = math.pi / 3 * k - math.pi / 2, math.pi / 3 * (k + 1) - math.pi / 2
                d.cr.move_to(x + side * math.cos(a), y + side * math.sin(a))
                d.cr.line_to(x + side * math.cos(b), y + side * math.sin(b))
    d.line(1.5, d.down((0, '#8FD8FF', .11), (.5, '#6CB8FF', .055), (1, '#6CB8FF', .025)))
    return skyline(d.picture())


def skyline(page):
    """The base stands at the foot of a page, in its blue and half in the mist: no list is so short that it ends in nothing."""
    base = Image.open(os.path.join(RES, 'ui/Texture/loading.jpg')).convert('L').resize(page.size, Image.LANCZOS)
    base = ImageOps.colorize(ImageOps.autocontrast(base, 1), '#060E26', '#4C8CE0', '#1C4484')
    mist = Image.new('L', (1, page.height))
    for y in range(page.height):
        mist.putpixel((0, y), round(255 * .46 * min(1, max(0, (y / page.height - .5) / .26))))
    page = page.convert('RGB')
    page.paste(base, (0, 0), mist.resize(page.size))
    return page


def beside():
    """The frame of the stage on displays that are longer than it: a rim, and space behind. Its lower edge lies at the stage."""
    w, h, scale = 640, 320, 1.75
    space = sky.nebula(round(w * scale), round(h * scale), 117, density=1.3, scale=260)
    out = sky.picture(space * np.linspace(0, .72, space.shape[0])[:, None, None] ** .5).convert('RGBA')
    d = Drawing(w, h, scale)
    edge = ((0, h - 30), (150, h - 30), (178, h - 54), (462, h - 54), (490, h - 30), (w, h - 30))   # as the top bar is cut
    for wide, light in ((26, .10), (16, .16), (8, .24)):                   # its shadow
        d.shape(*((x, y - wide * .6) for x, y in edge), (w, h), (0, h)).fill(INK, light)
    d.shape(*edge, (w, h), (0, h)).fill(d.down((0, '#2A5CA8'), (.4, '#173870'), (1, '#0C1D44'), top=h - 54, bottom=h))
    d.cr.new_path()
    for point in edge:
        d.cr.line_to(*point)
    d.line(6, '#2C9CFF', .25).line(2, '#8FDCFF', .95)
    for x in (40, 66, 92, w - 92, w - 66, w - 40):                         # lamps
        d.shape((x - 9, h - 20), (x + 5, h - 20), (x + 9, h - 14), (x - 5, h - 14)).fill('#FFA030', .9)
    d.box(0, h - 5, w, 5).fill('#040814', .9)
    d.box(0, h - 3, w, 3).fill('#5CC0FF', .85)
    out.alpha_composite(d.picture())
    return out
