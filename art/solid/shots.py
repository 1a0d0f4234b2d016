"""How each family of solid pictures is set up: scene, light, camera and size."""
import buildings
import ground
import kit
import plan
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
    (r'miningrobot_(d_)?(\d)', robot),
    (r'cityship_(gun|tropedo|missile|laser)_(\d)', city_ship),
    (r'builder_1', sign(things.builder, 'orange')),
    (r'builder_2', sign(things.builder, 'blue')),
    (r'builder_hammer', sign(things.hammer)),
]
