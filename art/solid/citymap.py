"""Writes the layout of the base map from plan.py: ground, slots, places, wall, paths."""
import os
import xml.etree.ElementTree as ET

import plan
from common.sheet import RES

NARROW, TALL = 50, 72             # how far a building's picture lies above its plate, usual and wide
RESOURCES, DOCKS = (1, 2, 3, 4), (8, 9, 10, 11)
PIECE = 1024, 768                 # a picture of the ground


def words(*numbers):
    return ' '.join(f'{n:.1f}'.rstrip('0').rstrip('.') for n in numbers)


def add(parent, kind, **fields):
    return ET.SubElement(parent, kind, {k: v if isinstance(v, str) else words(*v) if isinstance(v, tuple) else words(v) for k, v in fields.items()})


def wide(kind):
    return kind == 6


def ground(root):
    panel = add(root, 'Panel', name='Panel_ground', box=(0, plan.BOTTOM, plan.WIDTH, plan.TOP - plan.BOTTOM), pin='left bottom', z='-2')
    for row in range(3):
        for column in range(3):
            add(panel, 'Image', name=f'Image_ground{row * 3 + column + 1}', image=f'citymap_{row * 3 + column + 1}.png',
                box=(column * PIECE[0], (2 - row) * PIECE[1], *PIECE))


def slot(actor, name, at, kind):
    """A slot and what the base screen expects in it."""
    node = add(actor, 'Node', name=name, at=at)
    lift = TALL if wide(kind) else NARROW
    if name == 'ProjectNode_wall':
        add(node, 'Image', name='building_safe', image='wall_safe.png', at=(0, 40))
        add(node, 'Image', name='building_broken', image='wall_broken.png', at=(0, 40), visible='0', touch='1', **{'pass': '1'})
    else:
        add(node, 'Armature', name='Image_slots', file='anim/city_buildings.skel.xml', armature='city_buildings', play='qitikuang_0', at=(0, 0))
    add(node, 'Image', name='building', image=f'building_{kind}_1.png', at=(0, lift))
    if name != 'ProjectNode_wall':
        movement = {6: 'zhihuizhongxin_01', 26: 'cuansongmen_01'}.get(kind, f'building_{kind}')
        add(node, 'Armature', name='building_ani', file='anim/city_buildings.skel.xml', armature='city_buildings', play=movement, at=(0, 0))
    if kind in RESOURCES:
        add(node, 'Armature', name='building_ani_buff', file='anim/city_buildings.skel.xml', armature='city_buildings', play='boost', at=(0, 0), visible='0')
    if kind not in (25, 26):
        add(node, 'Image', name='building_lv', image='building_plate.png', at=(-70, -47) if wide(kind) else (-50, -33))
    if kind == 6:
        flag = add(node, 'Panel', name='Panel_flag', box=(72, 104, 60, 84))
        add(flag, 'Image', name='Image_pole', image='flag_pole.png', at=(6, 42))
        add(flag, 'Image', name='Image_flag', box=(9, 48, 46, 31))
    half, high = (118, 190) if wide(kind) else (84, 120)
    add(node, 'Panel', name='Panel_select', box=(-half, -38, 2 * half, high), touch='1', **{'pass': '1'})


def place(actor, name, at, picture):
    node = add(actor, 'Node', name=name, at=at)
    lift, half, high = dict(ProjectNode_stargate=(96, 130, 250), FileNode_deco_centerbbs=(36, 50, 100)).get(name, (NARROW, 84, 130))
    if name == 'ProjectNode_stargate':
        add(node, 'Armature', name='building_ani', file='anim/city_buildings.skel.xml', armature='city_buildings', play='stargate', at=(0, 0))
    else:
        add(node, 'Image', name='building', image=picture, at=(0, lift))
    if name == 'ProjectNode_activity':
        for k, (x, y, colour) in enumerate([(-40, 78, '#FF7ACB'), (38, 92, '#FFD060'), (4, 118, '#5CD8FF')]):
            add(node, 'Image', name=f'Image_spark{k + 1}', image='fx_star.png', at=(x, y), color=colour, blend='additive', opacity='0')
    add(node, 'Panel', name='Panel_select', box=(-half, -38, 2 * half, high), touch='1', **{'pass': '1'})


def actors(root):
    panel = add(root, 'Panel', name='Panel_actor', box=(0, 0, plan.WIDTH, plan.TOP), pin='left bottom', z='0')
    everything = [(plan.on_map(*p[:2]), name, p[2]) for name, p in {**plan.SLOTS, **plan.PLACES}.items()]
    for at, name, what in sorted(everything, key=lambda e: -e[0][1]):                 # what lies further down is drawn over what lies behind
        place(panel, name, at, what) if name in plan.PLACES else slot(panel, name, at, what)
    for name, at in (('Image_fieldeff', (2425, 865)), ('Image_fieldeff_0', (2665, 985))):
        add(panel, 'Image', name=name, image='fx_glow.png', at=at, anchor=(.5, .25), size=(120, 170), color='#5CD8FF', blend='additive', opacity='76')


def wall(root):
    panel = add(root, 'Panel', name='Panel_actor_above', box=(0, 0, plan.WIDTH, plan.TOP), pin='left bottom', z='9')
    for n, at in sorted(enumerate(plan.wall_pieces(), 1), key=lambda p: -p[1][1]):
        piece = add(panel, 'Node', name=f'wall_small{n}', at=at)
        touch = add(piece, 'Panel', name='Panel_select', box=(-45, -30, 90, 90), touch='1', **{'pass': '1'})
        for k, name in enumerate(('building', 'damaged1', 'damaged2', 'damaged3')):
            add(touch, 'Image', name=name, image=f'wall_{k}.png', at=(45, 54), **({} if k == 0 else dict(visible='0')))


def fleet(root):
    x, y = plan.on_map(*plan.TOWER)
    panel = add(root, 'Panel', name='Panel_fleetdetails', box=(x - 60, y - 30, 120, 150), pin='left bottom', z='1', touch='1', **{'pass': '1'})
    add(panel, 'Image', name='Image_tower', image='place_tower.png', at=(60, 86))


def ships(root):
    """Routes, parking places and mining paths: only places, taken off the map once they are read."""
    panel = add(root, 'Panel', name='Panel_ship', box=(0, 0, plan.WIDTH, plan.TOP), pin='left bottom')
    for group, paths in (('nav', plan.ROUTES), ('mine_point', plan.MINING)):
        holder = add(panel, 'Node', name=group, at=(0, 0))
        for name, cells in paths.items():
            path = add(holder, 'Node', name=name, at=(0, 0))
            for n, cell in enumerate(cells, 1):
                add(path, 'Node', name=f'nav{n}', at=plan.on_map(*cell))
    stops = add(panel, 'Node', name='stopPoint', at=(0, 0))
    for n, at in enumerate(plan.parking(), 1):
        add(stops, 'Node', name=f'stop{n}', at=at)


def tutorial(root):
    """The places that the first minutes look at, and the squadron that comes home."""
    panel = add(root, 'Panel', name='Node_tutorial', box=(0, 0, plan.WIDTH, plan.TOP), pin='left bottom', z='8')
    for n, cell in enumerate([(0, 0), (2.6, -4.6), (3.5, 2), (5, 2)], 1):
        add(panel, 'Node', name=f'Node_pos{n}', at=plan.on_map(*cell))
    timeline = ET.Element('Timeline', name='tutorial_enter2', seconds='6')
    squadron = [('missile', 0, 0), ('gun', -90, 70), ('gun', 120, -40), ('tropedo', -200, 20), ('tropedo', 60, -130)]
    for n, (kind, dx, dy) in enumerate(squadron, 1):
        x, y = plan.on_map(-1.2, -3)
        add(panel, 'Armature', name=f'Node_ship{n}', tag=str(300000 + n), file='map/png/city_ship.skel.xml', armature='city_ship', play=f'cityship_{kind}_2', at=(x - 900 + dx, y + 450 + dy), scale=(1.5, 1.5), opacity='0')
        path, start = f'Node_tutorial/Node_ship{n}', .25 * n
        add(timeline, 'Key', node=path, at=(start, start + .5), opacity='0 255')
        add(timeline, 'Key', node=path, at=(start, 5), move=(1500, -750), ease='sineOut')
        add(timeline, 'Key', node=path, at=(5, 5.8), opacity='255 0')
    root.append(timeline)


def save(root, name):
    ET.indent(root, '  ')
    path = os.path.join(RES, 'ui', name)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, 'w') as f:
        f.write(ET.tostring(root, encoding='unicode') + '\n')


def enter():
    """Over the map at the very first start: the base wakes up, ring after ring."""
    root = ET.Element('Layout', style='screen')
    timeline = ET.Element('Timeline', name='tutorial_enter1', seconds='4')
    x, y = plan.CENTRE
    for k in range(4):
        add(root, 'Image', name=f'Image_wave{k + 1}', image='fx_ring.png', at=(x, y), pin='left bottom', color='#5CD8FF', blend='additive', opacity='0')
        add(timeline, 'Key', node=f'Image_wave{k + 1}', at=(.7 * k, .7 * k + 1.8), scale='.5 .25 14 7', ease='sineOut')
        add(timeline, 'Key', node=f'Image_wave{k + 1}', at=(.7 * k, .7 * k + 1.8), opacity='255 0')
    root.append(timeline)
    save(root, 'Scene/main_anim1.xml')


def make():
    root = ET.Element('Layout', style='screen')
    for part in (ground, actors, fleet, wall, ships, tutorial):
        part(root)
    save(root, 'Scene/citymap.xml')
    enter()
