"""Where everything stands in the home base. The ground, the layout and the paths are all made from this page.

Places are in cells (i, j): i counts down to the right, j up to the right, the command centre is (0, 0).
A cell is 6.2 units, on the map 175 points across and 88 up or down.
"""
import math

WIDTH, TOP, BOTTOM = 3072, 2048, -256                  # the map, in points
CENTRE = (1580.5, 1056.5)                              # the command centre on the map
CELL = 6.2
UNIT = 40                                              # points per unit
PAD = 2.1                                              # half a plate on the ground, in units

SLOTS = dict(                                          # node name: cell, building type
    ProjectNode_commandcenter=(0, 0, 6),
    ProjectNode_research=(-1, 0, 20), ProjectNode_alliencehall=(0, 1, 18), ProjectNode_supplycenter=(0, -1, 12),
    ProjectNode_radar=(1, 0, 13), ProjectNode_warehouse=(-1, -1, 7), ProjectNode_defcenter=(1, 1, 19),
    ProjectNode_tradecenter=(0, 2, 15), ProjectNode_teleport=(2, 0, 26), ProjectNode_amory=(2, 1, 24),
    ProjectNode_airsupply=(3, 0, 23), ProjectNode_bar=(2, -2, 25), ProjectNode_prison=(-3, -3, 17), ProjectNode_clone=(-2, -4, 21), ProjectNode_warhall=(-3, 1, 16),
    # the fleet's docks, each with its add-on
    ProjectNode_shipyard_i=(0, -2, 8), ProjectNode_shipyard_f=(-1, -2, 9), ProjectNode_shipyard_c=(-1, -3, 10), ProjectNode_shipyard_d=(0, -3, 11),
    ProjectNode_addon_1=(1, -2, 27), ProjectNode_addon_2=(-2, -2, 27), ProjectNode_addon_3=(-1, -4, 27), ProjectNode_addon_4=(1, -3, 27),
    # the crystal field lies to the left of its mines
    ProjectNode_crystal1=(-2, 0, 1), ProjectNode_crystal2=(-2, -1, 1), ProjectNode_crystal3=(-3, 0, 1), ProjectNode_crystal4=(-3, -1, 1), ProjectNode_crystal5=(-3, -2, 1),
    ProjectNode_elec1=(-1, 2, 2), ProjectNode_elec2=(-2, 1, 2), ProjectNode_elec3=(-2, 2, 2), ProjectNode_elec4=(-2, 3, 2), ProjectNode_elec5=(-3, 2, 2),
    ProjectNode_gas1=(0, 3, 3), ProjectNode_gas2=(1, 4, 3), ProjectNode_gas3=(0, 4, 3), ProjectNode_gas4=(-1, 4, 3), ProjectNode_gas5=(0, 5, 3),
    ProjectNode_antimatter1=(-4, 1, 4), ProjectNode_antimatter2=(-5, 1, 4), ProjectNode_antimatter3=(-5, 2, 4), ProjectNode_antimatter4=(-6, 1, 4), ProjectNode_antimatter5=(-6, 2, 4),
    ProjectNode_repair1=(1, 2, 5), ProjectNode_repair2=(2, 2, 5), ProjectNode_repair3=(1, 3, 5), ProjectNode_repair4=(2, 3, 5), ProjectNode_repair5=(2, 4, 5),
    # behind the wall
    ProjectNode_cannon1=(3, 1, 14), ProjectNode_cannon2=(3, 3, 14), ProjectNode_wall=(3.5, 2, 22),
)
PLACES = dict(                                         # node name: cell, picture
    ProjectNode_stargate=(5, 2, 'place_stargate.png'), ProjectNode_dock=(3, -2, 'place_dock.png'), ProjectNode_shop=(2, -1, 'place_shop.png'),
    ProjectNode_activity=(1, -1, 'building_28_2.png'), FileNode_deco_centerbbs=(3, -1, 'place_board.png'),
)
WIDE = {(0, 0): 3.05, (5, 2): 3.1}                     # plates larger than the usual one, half, in units
TOWER = (1.42, -4.1)                                   # the control tower beside the parked fleet

LINKS = [((2, 2), (3.4, 2)), ((3, -2), (3, -3.35)), ((2, -2), (2, -3.35)), ((3.4, 2), (5, 2))]      # roads of their own length

WALL_ROW = 3.5                                         # the wall stands between the cells of rows 3 and 4
WALL_GATE = (2425, 2665)                               # where the energy field begins and ends, x on the map
WALL_STEP = 80                                         # points across from one wall piece to the next

APRON = (1.75, 3.9, -7.65, -3.35)                      # the fleet's parking ground: cells from i to i, from j to j
RIVER = [(7, 2.9), (6.4, .6), (5.7, -1.6), (5.6, -3.9), (5.3, -6.4), (6, -9.5)]      # luminous water, cell by cell
LAKES = [(-1.2, 7.9, 1.0), (-7.6, -.2, .75), (7.6, -1.2, .7)]                    # cell and radius in cells

FIELD = (-4.75, -1.25, .85)                            # the crystal field: cell and radius in cells

ROUTES = dict(                                         # a new ship's way from its dock to the parking ground
    navGun=[(0, -2), (.5, -2), (.5, -2.5), (1.5, -2.5), (1.5, -3.9), (2.4, -3.9), (2.4, -4.7)],
    navFrigate=[(-1, -2), (-.5, -2), (-.5, -2.5), (1.5, -2.5), (1.5, -4.3), (2.2, -4.3), (2.2, -5)],
    navCruiser=[(-1, -3), (-.5, -3), (-.5, -3.5), (1.0, -3.5), (1.0, -5), (2.0, -5), (2.0, -5.6)],
    navDestroyer=[(0, -3), (.5, -3), (.5, -3.5), (1.0, -3.5), (1.0, -5.4), (2.6, -5.4), (2.6, -6)],
)
MINING = dict(                                         # a robot's way from its mine to the crystals
    ProjectNode_crystal1=[(-2, -.45), (-3.45, -.45), (-3.45, -.72), (-4.1, -.72), (-4.1, -.95)],
    ProjectNode_crystal2=[(-2, -1.46), (-3.5, -1.46), (-3.5, -1.3), (-4.25, -1.3), (-4.25, -1.5)],
    ProjectNode_crystal3=[(-3.42, 0), (-3.75, 0), (-3.75, -.4), (-4.4, -.4), (-4.4, -.75)],
    ProjectNode_crystal4=[(-3.42, -1), (-3.85, -1), (-3.85, -1.12), (-4.55, -1.12)],
    ProjectNode_crystal5=[(-3.42, -2), (-4.5, -2), (-4.5, -1.75)],
)


def on_map(i, j):
    """The point of the map, in points, y up."""
    k = CELL * UNIT / math.sqrt(2)
    return CENTRE[0] + (i + j) * k, CENTRE[1] + (j - i) * k / 2


def cell_at(x, y):
    k = CELL * UNIT / math.sqrt(2)
    s, d = (x - CENTRE[0]) / k, (y - CENTRE[1]) / k * 2
    return (s - d) / 2, (s + d) / 2


def plates():
    """Cells with a plate: cell, half its width."""
    cells = [p[:2] for p in SLOTS.values() if p[0] != WALL_ROW] + [p[:2] for p in PLACES.values()]
    return [(c, WIDE.get(c, PAD)) for c in cells]


def roads():
    """Pairs of neighbouring plates, joined by a road."""
    cells = {c for c, _ in plates()}
    pairs = [(a, b) for a in cells for b in ((a[0] + 1, a[1]), (a[0], a[1] + 1)) if b in cells]
    return sorted(pairs)


def wall_pieces():
    """The ten pieces, 1 to 5 before the energy field, 6 to 10 behind it: their middles on the map."""
    left = [WALL_GATE[0] - WALL_STEP * (k + .5) for k in reversed(range(5))]
    right = [WALL_GATE[1] + WALL_STEP * (k + .5) for k in range(5)]
    row = on_map(WALL_ROW, 0)
    return [(x, row[1] + (x - row[0]) / 2) for x in left + right]


def parking():
    """Fifty places, the first ones nearest to the base."""
    spots = [(APRON[0] + .25 + .42 * r, APRON[3] - .25 - .42 * c) for c in range(10) for r in range(5)]
    return [on_map(i, j) for i, j in spots]
