"""How each family of solid pictures is set up: scene, light, camera and size."""
import buildings
import ground
import kit
import people
import plan
import ships
import things
from kit import MAP_VIEW

MAP_UNIT = 40                     # design pixels per unit on the base map
HEADINGS = {1: 180, 2: 270, 3: 0, 4: 90}       # map directions: left and down, right and down, right and up, left and up


def on_map(width, height=None, lift=0.0, turn=0):
    """Something that stands on the base map, its foot `lift` units below the middle. turn: degrees, anticlockwise."""
    if turn:
        kit.move_all(set(), turn=kit.math.radians(turn))
    kit.floor()
    kit.map_light()
    kit.camera(MAP_VIEW, width, height or width, MAP_UNIT, lift)


def building(kind, look):
    kit.clear(foot=.62)
    buildings.draw(int(kind), int(look))
    usual = buildings.BUILDINGS[int(kind)][2] == 1
    on_map(*((256, 256, 1.25) if usual else (340, 340, 1.625)))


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
        kit.camera((.25, -1, .35), 72, 72, 42, .75 if args else -.1)
    return shot


def person(name):
    """From the hips up, 340 by 400 points, drawn at twice that."""
    kit.clear()
    people.draw(name)
    kit.sun((-.75, -1, .95), 3.6, '#FFF0DC', 6, True)
    kit.sun((1, .55, .35), 5, '#3F9CFF', 6)
    kit.sun((-1, .8, .5), 2, '#FF9A5A', 6)
    kit.camera((.42, -1, .10), 340 * 1.5, 400 * 1.5, 86 * 1.5, -.62)


def big_ship(line, tier):
    """A ship of the training screen, 260 by 220 points, drawn at twice that."""
    tier = int(tier)
    kit.clear()
    dict(Interceptor=ships.interceptor, Frigate=ships.frigate, Cruiser=ships.cruiser, Destroyer=ships.destroyer)[line](tier)
    size = dict(Interceptor=62, Frigate=56, Cruiser=52, Destroyer=46)[line] * (.86 + .02 * tier)
    kit.sun((-1, -.1, 1.3), 4.2, '#FFF0DC', 3, True)
    kit.sun((.9, -.7, .45), 1.5, '#4FA8FF', 5)
    kit.sun((.2, 1, .3), 1.6, '#4FA8FF', 5)
    kit.camera((-.62, -.75, .95), 260 * 1.5, 220 * 1.5, size * 1.5, 0, (0, -.1, .25))


def big_trap(line, tier):
    kit.clear()
    if line == 'Turret':
        buildings.defence_turret(int(tier) + 1)
    else:
        dict(Funnel=ships.funnel, Phaser=ships.phaser, Blaster=ships.blaster, Mine=ships.mine)[line](int(tier) * 2 - 1)
    kit.map_light()
    kit.camera(MAP_VIEW, 260 * 1.5, 220 * 1.5, (52 if line == 'Turret' else 76) * 1.5, .75)


def base_ground():
    """The whole map at its own size; the middle of the picture is the middle of the map."""
    kit.clear()
    ground.draw()
    kit.map_light()
    kit.camera(MAP_VIEW, plan.WIDTH, plan.TOP - plan.BOTTOM, MAP_UNIT, target=(*ground.MIDDLE, 0))
    scene = kit.bpy.context.scene
    size = float(kit.os.environ.get('GROUND', 1))      # pixels per point; less for a quick look
    scene.render.resolution_x, scene.render.resolution_y = round(plan.WIDTH * size), round((plan.TOP - plan.BOTTOM) * size)


FAMILIES = [                      # names (a regular expression), and the shot that takes the groups
    (r'ground', base_ground),
    (r'building_(\d+)_(\d)', building),
    (r'scaffold_([smb])_([bf])', scaffold),
    (r'slot_closed', place(things.slot, 200, 0)),
    (r'wall_(\d)', wall),
    (r'pylons_(safe|broken)', pylons),
    (r'place_stargate', place(things.star_gate, 400, 2.4)),
    (r'place_dock', place(things.supply_dock, 256, 1.25, 'orange')),
    (r'place_shop', place(things.merchant, 256, 1.25)),
    (r'place_board', place(things.notice_board, 140, .9)),
    (r'place_tower', place(things.flight_tower, 170, 1.4)),
    (r'person_(\w+)', person),
    (r'(Interceptor|Frigate|Cruiser|Destroyer)_shipbig_Ship(\d)', big_ship),
    (r'Trap_shipbig_([A-Z][a-z]+)(\d)', big_trap),
    (r'miningrobot_(d_)?(\d)', robot),
    (r'cityship_(gun|tropedo|missile|laser)_(\d)', city_ship),
    (r'builder_1', sign(things.builder, 'orange')),
    (r'builder_2', sign(things.builder, 'blue')),
    (r'builder_hammer', sign(things.hammer)),
]
