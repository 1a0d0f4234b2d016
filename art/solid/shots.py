"""How each family of solid pictures is set up: scene, light, camera and size."""
import buildings
import ground
import kit
import people
import plan
import ships
import space
import story
import things
from kit import MAP_VIEW

MAP_UNIT = 40                     # design pixels per unit on the base map
HEADINGS = {1: 180, 2: 270, 3: 0, 4: 90}       # map directions: left and down, right and down, right and up, left and up


def on_map(width, height=None, lift=0.0, turn=0, unit=MAP_UNIT):
    """Something that stands on the base map, its foot `lift` units below the middle. turn: degrees, anticlockwise."""
    if turn:
        kit.move_all(set(), turn=kit.math.radians(turn))
    kit.floor()
    kit.map_light()
    kit.camera(MAP_VIEW, width, height or width, unit, lift)


def building(kind, look):
    kit.clear(foot=.62)
    buildings.draw(int(kind), int(look))
    usual = buildings.BUILDINGS[int(kind)][2] == 1
    if usual:
        on_map(256, 256, 1.25)
    else:
        on_map(376, 376, 1.6, unit=MAP_UNIT * buildings.GRAND)


def radar(look, step):
    """The dish alone, or without a step the station without it."""
    kit.clear(foot=.62)
    if step:
        buildings.radar_dish(int(look), 44 - 88 * int(step[1:]) / 19)
        kit.map_light()
        kit.camera(MAP_VIEW, 140, 140, MAP_UNIT, 1.45 + .25 * int(look))
    else:
        buildings.plate('cyan', int(look))
        buildings.radar_station(int(look), False)
        on_map(256, 256, 1.25)


def scaffold(size, half):
    kit.clear()
    things.scaffold(size, half == 'f')
    on_map(*((340, 400, 2.2) if size == 'b' else (256, 300, 1.7)))


def place(function, size, lift, plate=None):
    """A special place: its function in things.py, and the light of its plate if it needs one."""
    def shot():
        kit.clear(foot=.62)
        if plate:
            buildings.plate(plate)
        function()
        on_map(size, size, lift)
    return shot


def wall(damage):
    kit.clear(foot=.7)
    things.wall_piece(int(damage))
    on_map(200, 200, .6)


def pylons(state):
    kit.clear(foot=.7)
    things.pylons(state == 'safe')
    on_map(400, 400, 1.0)


def robot(loaded, heading):
    kit.clear()
    things.robot(bool(loaded))
    on_map(110, 110, .4, HEADINGS[int(heading)])


def city_ship(kind, heading):
    kit.clear()
    things.parked(kind)
    on_map(150, 150, .2, HEADINGS[int(heading)])


def sign(function, *args):
    def shot():
        kit.clear()
        function(*args)
        kit.map_light()
        kit.camera((.25, -1, .35), 72, 72 if args else 84, 42, .75 if args else .04)
    return shot


def person(name):
    """From the hips up, 340 by 400 points, drawn at twice that."""
    kit.clear()
    people.draw(name)
    kit.sun((-.75, -1, .95), 3.6, '#FFF0DC', 6, True)
    kit.sun((1, .55, .35), 5, '#3F9CFF', 6)
    kit.sun((-1, .8, .5), 2, '#FF9A5A', 6)
    unit = 79 if name in ('p10', 'p11', 'p13') else 86                 # spikes need room
    kit.camera((.42, -1, .10), 340 * 1.5, 400 * 1.5, unit * 1.5, -.62 - (86 - unit) * .012)


def big_ship(line, tier):
    """A ship of the training screen, 260 by 220 points, drawn at twice that."""
    tier = int(tier)
    kit.clear()
    ships.CLASSES[line](tier)
    size = min(60.5, dict(Interceptor=62, Frigate=56, Cruiser=52, Destroyer=46)[line] * (.86 + .02 * tier))
    kit.sun((-1, -.1, 1.3), 4.2, '#FFF0DC', 3, True)
    kit.sun((.9, -.7, .45), 1.5, '#4FA8FF', 5)
    kit.sun((.2, 1, .3), 1.6, '#4FA8FF', 5)
    kit.camera((-.62, -.75, .95), 260 * 1.5, 220 * 1.5, size * 1.5, 0, (0, -.1, .25))


def big_trap(line, tier):
    kit.clear()
    if line == 'Turret':
        buildings.defence_turret(int(tier) + 1)
    else:
        ships.DEFENCES[line](int(tier) * 2 - 1)
    kit.map_light()
    kit.camera(MAP_VIEW, 260 * 1.5, 220 * 1.5, (52 if line == 'Turret' else 76) * 1.5, .75)


def squadron():
    """The fleet of the first screen comes out of the dark towards the viewer: 640 by 760 points, drawn at twice that."""
    kit.clear()
    lines = dict(destroyer=((-.78, -.28, .28, .78), 2.1, .24), cruiser=((-.5, 0, .5), 1.9, .22), frigate=((-.38, 0, .38), 1.6, .18), interceptor=((-.24, .24), 1.05, .15))
    for line, x, y, z, size in [('destroyer', 0, .6, 0, 1.3), ('cruiser', -2.7, -2.4, .3, .95), ('cruiser', 3.1, -2.0, -.2, .95), ('frigate', .3, -4.9, 1.0, .85), ('frigate', -5.0, -4.6, .9, .8),
                                ('interceptor', -2.6, 2.5, -.3, .62), ('interceptor', 2.5, 3.3, -.5, .62), ('interceptor', 4.6, .6, -.3, .55), ('interceptor', -4.7, .3, .1, .55)]:
        before = kit.things()
        getattr(ships, line)(7)
        places, back, wide = lines[line]
        for place in places:                           # what comes out of the engines
            for k, colour in enumerate(('#D8F8FF', '#8CE8FF', '#48C8FF', '#2898F0', '#1868C8', '#104090', '#0A2450')):
                kit.rod((place, -back - .42 * k, .3), (place, -back - .42 * (k + 1), .3), wide * (1 - k / 7), kit.glow(colour, 1.1), 14, wide * (1 - (k + 1) / 7))
        kit.move_all(before, (x, y, z), size)
    kit.sun((1, .35, 1.0), 4.2, '#FFF0DC', 3, True)
    kit.sun((-1, .4, .2), 2.2, '#4FA8FF', 5)
    kit.sun((-.2, -1, .5), 2.4, '#A45CFF', 5)
    kit.camera((.42, .8, .42), 640 * 1.5, 760 * 1.5, 59 * 1.5, 0, (0, -1.0, 0))


def base_hero():
    """The base as somebody who lands sees it: 640 by 720 points, the sky left clear."""
    kit.clear(foot=.7)
    near = [(0, 0, 6), (-1, 0, 20), (0, 1, 18), (0, -1, 9), (1, 0, 13), (1, 1, 2), (-1, -1, 7), (-1, 1, 4), (2, 0, 1), (2, 1, 16), (0, 2, 3), (-2, 0, 21), (0, -2, 10), (-2, -1, 11), (-1, 2, 12), (-2, 1, 24), (2, -1, 15), (3, 0, 8), (-3, 0, 23), (-2, 2, 19)]
    for i, j, kind in near:
        before = kit.things()
        buildings.draw(kind, 3)
        kit.move_all(before, (i * 5.4, j * 5.4, 0), 1.18 if kind == 6 else 1)
    ground.plain(46)
    for x in (1, -1):
        for k in range(5):
            kit.octo(5.4 + x * 1.1, -2.0 - 1.7 * k, -.1, .16, .5, kit.hull('light', .5), .8)
            kit.octo(5.4 + x * 1.1, -2.0 - 1.7 * k, .4, .1, .1, kit.glow('orange', 4), .8, 0)
    kit.box(5.4, -6, -.25, 1.9, 12, .2, kit.hull('#4A5472', 1.2), 1, .03)
    kit.sun((-.9, -.6, .85), 3.4, '#FFD0A0', 3, True)
    kit.sun((.3, 1, .5), 2.2, '#4FA8FF', 5)
    kit.eye((14.5, -16.8, 6.8), (-.5, .5, 3.6), 35, 640, 720)


def rampart(state):
    """The wall and its energy field from outside, the base behind them: 608 by 470 points."""
    kit.clear(foot=.7)
    whole = state == 'safe'
    things.pylons(whole)
    if whole:
        kit.box(0, 0, .3, .04, things.FIELD - .7, 2.5, kit.force('cyan'), 1, 0)
    for side in (-1, 1):
        for k in range(5):
            before = kit.things()
            things.wall_piece(0 if whole else (2, 1, 3, 1, 0)[k])
            kit.move_all(before, (0, side * (things.FIELD / 2 + .75 + things.PIECE * (k + .5)), 0), 1.0)
    for x, y, kind in ((-11, 0, 6), (-6, 5, 14), (-6, -5.5, 14), (-10, 7.5, 20), (-11, -8, 7), (-17, 4.5, 18), (-17, -5, 13), (-16, 12, 1), (-17, -13, 2)):
        before = kit.things()
        buildings.draw(kind, 2)
        kit.move_all(before, (x, y, 0), 1.15 if kind == 6 else 1)
    ground.plain(46)
    kit.sun((.5, -.8, .8), 3.2, '#FFD0A0', 3, True)
    kit.sun((-1, .5, .5), 2.0, '#4FA8FF', 5)
    kit.eye((15.5, -8.5, 4.4), (-2, .4, 1.6), 38, 608, 470)


def fuel(x, y, _):
    kit.can(x, y, 0, .74, .16, kit.hull('dark'))
    kit.can(x, y, .16, .62, 1.7, kit.hull('light', .9))
    kit.can(x, y, .95, .64, .2, kit.hull('accent'), 1, .01)
    kit.can(x, y, .3, .64, .07, kit.glow('cyan', 2.6), 1, 0)
    kit.can(x, y, 1.86, .62, .3, kit.hull('mid'), .55)
    kit.can(x, y, 2.16, .16, .12, kit.glow('cyan', 4), 1, 0, 12)


def freight(x, y, side):
    for z, colour, turn in ((0, 'mid', .05), (.8, 'dark', -.12)):
        kit.box(x, y, z, 1.15, 1.7, .76, kit.hull(colour, .9), 1, .04, turn)
        kit.box(x, y, z + .3, 1.18, 1.73, .12, kit.hull('accent', 9), 1, .01, turn)
        kit.box(x - side * .1, y - .87, z + .48, .5, .03, .14, kit.glow('white', .7), 1, 0, turn)


def arm(x, y, side):
    """It reaches for the ship."""
    kit.octo(x, y, 0, .6, .4, kit.hull('dark'), .85)
    kit.octo(x, y, .4, .4, .2, kit.hull('accent'), .9)
    elbow, hand = (x - side * .5, y - .1, 2.5), (x - side * 1.7, y - .2, 1.7)
    kit.rod((x, y, .5), elbow, .17, kit.hull('light', 9))
    kit.ball(*elbow, .25, kit.hull('mid', 9))
    kit.rod(elbow, hand, .11, kit.hull('light', 9))
    kit.ball(*hand, .15, kit.glow('cyan', 4))


def hangar():
    """Where new ships hover, open to space at its end: 608 by 290 points, the middle left free."""
    kit.clear()
    hull, glow, box = kit.hull, kit.glow, kit.box
    box(0, 6, -.4, 17, 36, .4, hull('#3A4664', 2.4), 1, 0)
    for x in (-2.6, 2.6):
        box(x, 6, 0, .12, 36, .02, glow('cyan', 2.2), 1, 0)
    for k in range(16):
        box(0, -8 + 2 * k, 0, .35, .9, .02, glow('orange', 1.5), 1, 0)
    kit.octo(0, 1.2, -.05, 2.3, .12, hull('dark', 1.0), .96)
    kit.ring(0, 1.2, .08, 2.0, .05, glow('cyan', 3))
    for side in (-1, 1):
        box(side * 8.6, 6, -.4, .6, 36, 9, hull('#4A587C', 2.2), 1, 0)
        for k in range(8):
            y = -5 + 3.4 * k
            box(side * 8.0, y, 0, .9, .6, 8.4, hull('#5C6C94', 1.4), .9, .05)
            box(side * 7.52, y, 1.2, .06, .2, 4.6, glow('cyan' if k % 2 else 'orange', 2.6), 1, 0)
            (fuel, freight, arm)[k % 3](side * 6.9, y + 1.7, side)
    box(0, 23.8, 0, 17, .5, .5, hull('mid', 1.4), 1, .05)
    box(0, 23.5, .2, 17, .1, .12, glow('cyan', 2.6), 1, 0)
    for k in range(8):
        box(0, -5 + 3.4 * k, 7.9, 17, .6, .7, hull('#5C6C94', 1.4), 1, .05)
        box(0, -5 + 3.4 * k, 7.84, 9, .2, .06, glow('white', 2.4), 1, 0)
    box(0, 6, 8.5, 17, 36, .3, hull('#2E3852', 2.4), 1, 0)
    kit.sun((-.35, -1, .5), 1.5, '#DCE8FF', 20)
    kit.sun((0, 1, .25), 1.0, '#4FA8FF', 20)
    kit.eye((0, -13, 4.5), (0, 6, 2.0), 52, 608, 290)


def outskirts():
    """Open ground before the base, for a thing that stands on it: 608 by 470 points."""
    kit.clear(foot=.7)
    for x, y, kind in ((-9, 19, 6), (-16, 17, 2), (-3, 25, 20), (5, 21, 13), (12, 18, 7), (18, 23, 3), (-22, 24, 18)):
        before = kit.things()
        buildings.draw(kind, 2)
        kit.move_all(before, (x, y, 0), 1, .785)
    ground.plain(46)
    roll = kit.dice(4)
    for x, y, colour in ((-9, 3, 'purple'), (10, 5, 'cyan'), (-12, 9, 'purple'), (8, -5, 'purple')):
        ground.cluster(roll, x, y, colour, 1.5)
    kit.sun((-.6, -.7, .8), 3.2, '#FFD0A0', 3, True)
    kit.sun((.4, 1, .4), 2.0, '#4FA8FF', 5)
    kit.eye((0, -21, 8.5), (0, 4, 2.4), 36, 608, 470)


def star_point(what, number=''):
    """A thing on one tile of the star map, 170 by 170 points."""
    kit.clear()
    space.nest(int(number)) if number else getattr(space, what + '_point')()
    space_light()
    kit.camera(MAP_VIEW, 170, 170, 31, .7)


def space_light():
    kit.map_light()
    kit.sun((.3, -1, .25), .9, '#A8B8FF', 10)


MAP_SHIPS = dict(gunship=(lambda: ships.interceptor(5), 20), tropedoship=(lambda: ships.frigate(5), 16), missileship=(lambda: ships.cruiser(5), 14), lasership=(lambda: ships.destroyer(5), 13),
                 lead=(lambda: ships.destroyer(7), 18), scoutship=(space.scout, 22), gathership=(space.freighter, 18), alienship=(space.raider, 22))


def map_ship(kind, heading):
    """Drawn at twice its size. Heading 1 is down, 2 left and down, and so on clockwise."""
    draw, unit = MAP_SHIPS[kind]
    kit.clear()
    draw()
    a = kit.math.radians(45 + 45 * int(heading))       # clockwise from the right, on the screen
    right, down = kit.math.cos(a), 2 * kit.math.sin(a)                 # what lies flat is seen half as deep
    kit.move_all(set(), turn=kit.math.atan2(-(right + down), right - down))
    space_light()
    kit.camera(MAP_VIEW, 200, 200, unit * 2, .25)


ABOVE = (0, -.5, 1)


def battle_ship(side, line):
    """From above, 170 by 170 points; ours fly up, theirs down. A raider's number tells the colour of its shell."""
    line, look = line.rstrip('234'), int(line[-1]) if line[-1].isdigit() else 1
    kit.clear()
    if side == 'self':
        dict(gun=ships.interceptor, tropedo=ships.frigate, missile=ships.cruiser, laser=ships.destroyer)[line](5)
    else:
        space.RAIDERS[line](space.SHELLS[look - 1])
        kit.move_all(set(), turn=kit.math.pi)
    kit.sun((-.7, .3, 1.4), 4.0, '#FFF0DC', 4, True)
    kit.sun((.8, .5, .5), 1.8, '#4FA8FF', 6)
    kit.camera(ABOVE, 170, 170, (dict(gun=41, tropedo=35, missile=33, laser=31) if side == 'self' else dict(gun=38, tropedo=33, missile=37, laser=34))[line])


def battle_border(kind, far):
    """Repeats downwards: 128 or 256 by 1024 points."""
    kit.clear()
    wide = 128 if far == 'near' else 256
    space.border(kind, wide / 40)
    kit.sun((-.9, .4, 1.1), 3.4, '#FFF0DC', 4, True)
    kit.sun((-.5, -.6, .5), 1.4, '#4FA8FF', 6)
    kit.camera((0, -.001, 1), wide, 1024, 40)


def base_ground():
    """The middle of the picture is the middle of the map."""
    kit.clear()
    ground.draw()
    kit.map_light()
    kit.camera(MAP_VIEW, plan.WIDTH, plan.TOP - plan.BOTTOM, MAP_UNIT, target=(*ground.MIDDLE, 0))


FAMILIES = [                      # names (a regular expression), and the shot that takes the groups
    (r'story_kettle_(top|hold)', story.kettle_shot),
    (r'story_enemy', story.enemy_shot),
    (r'story_patched', story.patched_ship),
    (r'story_gate', story.gate),
    (r'story_speaker_(\w+)', story.speaker),
    (r'story_head_(\w+)', story.head),
    (r'story_cradle_?(\w*)', story.cradle),
    (r'story_parcel_(\w+)', story.parcel),
    (r'story_laundry_(\w+)', story.laundry),
    (r'story_crater', story.crater),
    (r'story_inside', story.inside),
    (r'ground', base_ground),
    (r'building_(\d+)_(\d)', building),
    (r'radar_(\d)(_\d+)?', radar),
    (r'scaffold_([smb])_([bf])', scaffold),
    (r'slot_closed', place(things.slot, 200, 0)),
    (r'wall_(\d)', wall),
    (r'pylons_(safe|broken)', pylons),
    (r'place_stargate', place(things.star_gate, 400, 2.4)),
    (r'place_dock', place(things.supply_dock, 256, 1.25, 'orange')),
    (r'place_shop', place(things.merchant, 256, 1.25)),
    (r'place_board', place(things.notice_board, 140, .9)),
    (r'place_tower', place(things.flight_tower, 170, 1.4)),
    (r'starmap_(alien)(\d)', star_point),
    (r'starmap_(\w+)', star_point),
    (r'mapship_(\w+?)_(\d)', map_ship),
    (r'rampart_(safe|broken)', rampart),
    (r'hangar', hangar),
    (r'outskirts', outskirts),
    (r'battleship_(self|enemy)_(\w+)', battle_ship),
    (r'(\w+_border)_(near|far)', battle_border),
    (r'squadron', squadron),
    (r'base_hero', base_hero),
    (r'person_(\w+)', person),
    (r'(Interceptor|Frigate|Cruiser|Destroyer)_shipbig_Ship(\d)', big_ship),
    (r'Trap_shipbig_([A-Z][a-z]+)(\d)', big_trap),
    (r'miningrobot_(d_)?(\d)', robot),
    (r'cityship_(gun|tropedo|missile|laser)_(\d)', city_ship),
    (r'builder_1', sign(things.builder, 'orange')),
    (r'builder_2', sign(things.builder, 'blue')),
    (r'builder_hammer', sign(things.hammer)),
]
