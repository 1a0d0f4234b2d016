"""The ground of the home base: rock and craters, plates, lit roads, the parking ground, the crystal field."""
import math

import bpy
import numpy as np

import plan
from kit import Nodes, box, crystal, cut_square, dice, glow, hull, linear, prism
from plan import CELL

ROAD = .5                         # half a road's width
SIZE = 64                         # the terrain reaches this far from the middle of the map
WATER = -.72                      # its level
MIDDLE = (4.89, -6.46)            # the middle of the map, in units


# ---------------------------------------------------------------- noise
def noise(x, y, seed=0):
    """Smooth noise from 0 to 1."""
    xi, yi = np.floor(x).astype(np.int64), np.floor(y).astype(np.int64)
    fx, fy = x - xi, y - yi
    ease = lambda t: t * t * t * (t * (t * 6 - 15) + 10)
    ux, uy = ease(fx), ease(fy)

    def at(a, b):
        n = (a * 374761393 + b * 668265263 + seed * 974711) & 0xffffffff
        n = ((n ^ (n >> 13)) * 1274126177) & 0xffffffff
        return ((n ^ (n >> 16)) & 0xffff) / 65535
    return (at(xi, yi) * (1 - ux) + at(xi + 1, yi) * ux) * (1 - uy) + (at(xi, yi + 1) * (1 - ux) + at(xi + 1, yi + 1) * ux) * uy


def fractal(x, y, octaves=5, seed=0, gain=.5):
    total, weight, k = 0, 0, 1
    for o in range(octaves):
        total, weight, k = total + k * noise(x, y, seed + o), weight + k, k * gain
        x, y = x * 2.03 + 5.1, y * 2.03 + 1.7
    return total / weight


# ---------------------------------------------------------------- where people have built
def built(x, y):
    """Distance to the nearest plate, road or paved place; 0 or less on it."""
    d = np.full(np.shape(x), 99.0)

    def block(x0, y0, x1, y1):
        nonlocal d
        d = np.minimum(d, np.maximum(np.maximum(x0 - x, x - x1), np.maximum(y0 - y, y - y1)))
    for (i, j), r in plan.plates():
        block(i * CELL - r, j * CELL - r, i * CELL + r, j * CELL + r)
    for a, b in plan.roads() + plan.LINKS:
        block(min(a[0], b[0]) * CELL - ROAD, min(a[1], b[1]) * CELL - ROAD, max(a[0], b[0]) * CELL + ROAD, max(a[1], b[1]) * CELL + ROAD)
    i0, i1, j0, j1 = plan.APRON
    block(i0 * CELL, j0 * CELL, i1 * CELL, j1 * CELL)
    ends = [plan.cell_at(*p)[1] * CELL for p in (plan.wall_pieces()[0], plan.wall_pieces()[-1])]
    block(plan.WALL_ROW * CELL - .8, ends[0] - 1.6, plan.WALL_ROW * CELL + .8, ends[1] + 1.6)
    for path in plan.MINING.values():
        for a, b in zip(path, path[1:]):
            block(min(a[0], b[0]) * CELL - .3, min(a[1], b[1]) * CELL - .3, max(a[0], b[0]) * CELL + .3, max(a[1], b[1]) * CELL + .3)
    return d


def wild(x, y):
    """0 beside what is built, 1 far from it."""
    k = np.clip((built(x, y) - .15) / 2.4, 0, 1)
    return k * k * (3 - 2 * k)


def craters():
    roll, found = dice(11), []
    fi, fj, fr = plan.FIELD
    while len(found) < 130:
        x, y = (MIDDLE[k] + roll.uniform(-SIZE, SIZE) for k in (0, 1))
        r = roll.choice([.5, .6, .8, 1.1, 1.6, 2.4, 3.4, 4.6])
        far = math.hypot(x - fi * CELL, y - fj * CELL) > r + fr * CELL
        if far and float(built(np.array(x), np.array(y))) > r * 1.15 and all(math.hypot(x - a, y - b) > r + c for a, b, c in found):
            found.append((x, y, r))
    return found


def depth(x, y):
    """How deep a place lies in water's bed: 0 on land, 1 in the middle of the river."""
    d = np.full(np.shape(x), 99.0)
    for a, b in zip(plan.RIVER, plan.RIVER[1:]):
        (ax, ay), (bx, by) = ((k * CELL for k in c) for c in (a, b))
        t = np.clip(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0, 1)
        d = np.minimum(d, np.hypot(x - ax - t * (bx - ax), y - ay - t * (by - ay)) / 3.2)
    for i, j, r in plan.LAKES:
        d = np.minimum(d, np.hypot(x - i * CELL, y - j * CELL) / (r * CELL))
    shore = d + .9 * (fractal(x * .35, y * .35, 4, 9) - .5)
    return np.clip((1 - shore) * 1.6, 0, 1)


# ---------------------------------------------------------------- rock
def rock_paint():
    n = Nodes('rock')
    n.set(Roughness=.9, Specular=.15)
    where = n.add('NewGeometry').outputs['Position']
    broad = n.add('TexNoise', {'Vector': where, 'Scale': .28, 'Detail': 9, 'Roughness': .62})
    ramp = n.add('ValToRGB', {0: broad.outputs['Fac']})
    steps = ramp.color_ramp.elements
    steps[0].position, steps[0].color = .32, linear('#2A2142')
    steps[1].position, steps[1].color = .70, linear('#8E5E50')
    steps.new(.5).color = linear('#553A50')
    fine = n.add('TexNoise', {'Vector': where, 'Scale': 3.5, 'Detail': 8})
    bump = n.add('Bump', {'Strength': .85, 'Distance': .14, 'Height': fine.outputs['Fac']})
    n.set(Base_Color=ramp, Normal=bump)
    return n.material


def height(x, y, holes):
    """How high the rock lies, in units."""
    k = wild(x, y)
    ridge = 1 - np.abs(fractal(x * .11 + 3, y * .11 + 7, 5, 3) * 2 - 1)
    z = k * (.5 * (fractal(x * .9, y * .9, 5, 1) - .5) + 4.2 * np.clip(ridge - .62, 0, 1) ** 1.4 + .5 * (fractal(x * .3, y * .3, 4, 2) - .4))
    for cx, cy, r in holes:
        d = np.hypot(x - cx, y - cy) / r
        z += r * k * (.24 * np.exp(-((d - 1) / .2) ** 2) - .5 * np.clip(1 - d * d, 0, 1)) * (d < 1.8)
    fi, fj, fr = plan.FIELD
    d = np.hypot(x - fi * CELL, y - fj * CELL) / (fr * CELL)
    z += k * (.9 * np.exp(-((d - 1) / .14) ** 2)) - .25 * np.clip(1 - d, 0, 1) * k
    bed = depth(x, y)
    return np.maximum(z * (1 - bed) - 1.5 * k * bed ** .8, -1.6) - .1


def terrain(paint, holes, step=.21):
    """A grid that lies straight on the screen, a little larger than the map."""
    across, up = np.meshgrid(np.arange(-56, 57, step), np.arange(-84, 85, step), indexing='ij')
    x, y = MIDDLE[0] + (across - up) / 2 ** .5, MIDDLE[1] + (across + up) / 2 ** .5
    grid('terrain', x, y, height(x, y, holes), paint)


def grid(name, x, y, z, paint):
    """A smooth surface over a grid of points."""
    n, m = x.shape
    at = np.arange(n * m).reshape(n, m)
    faces = np.stack([at[:-1, :-1], at[1:, :-1], at[1:, 1:], at[:-1, 1:]], -1).reshape(-1, 4)
    data = bpy.data.meshes.new(name)
    data.vertices.add(n * m)
    data.vertices.foreach_set('co', np.stack([x, y, z], -1).astype(np.float32).ravel())
    data.loops.add(faces.size)
    data.loops.foreach_set('vertex_index', faces.ravel().astype(np.int32))
    data.polygons.add(len(faces))
    data.polygons.foreach_set('loop_start', np.arange(0, faces.size, 4, dtype=np.int32))
    data.polygons.foreach_set('loop_total', np.full(len(faces), 4, np.int32))
    data.polygons.foreach_set('use_smooth', np.ones(len(faces), bool))
    data.update()
    data.validate()
    data.materials.append(paint)
    bpy.context.collection.objects.link(bpy.data.objects.new(name, data))
    return data


def water(holes):
    """Dark in the middle, bright along its shores, with thin veins of light."""
    n = Nodes('water')
    where = n.add('NewGeometry').outputs['Position']
    shallow = n.add('Attribute', attribute_name='shallow').outputs['Fac']
    ripples = n.add('TexNoise', {'Vector': where, 'Scale': .34, 'Detail': 2, 'Distortion': .9})
    veins = n.add('ValToRGB', {0: ripples.outputs['Fac']})
    steps = veins.color_ramp.elements
    steps[0].position, steps[0].color = .47, (0, 0, 0, 1)
    steps[1].position, steps[1].color = .53, (0, 0, 0, 1)
    steps.new(.5).color = linear('#0E5A72')
    body = n.add('ValToRGB', {0: shallow})
    steps = body.color_ramp.elements
    steps[0].position, steps[0].color = .15, linear('#0A2C4C')
    steps[1].position, steps[1].color = 1, linear('#38D8E0')
    steps.new(.7).color = linear('#0E5C80')
    n.set(Base_Color=linear('#04202E'), Roughness=.12, Emission=n.add('MixRGB', {0: 1, 1: body, 2: veins}, blend_type='ADD'), Emission_Strength=.6)
    q = np.arange(-SIZE * 1.5, SIZE * 1.5, .4)
    x, y = np.meshgrid(MIDDLE[0] + q, MIDDLE[1] + q, indexing='ij')
    sheet = grid('water', x, y, np.full(x.shape, WATER), n.material)
    bright = sheet.attributes.new('shallow', 'FLOAT', 'POINT')
    bright.data.foreach_set('value', np.clip(1 + (height(x, y, holes) - WATER) / .55, 0, 1).astype(np.float32).ravel())


def stones(paint, holes):
    roll, shapes = dice(5), []
    for k in range(7):
        bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=3, radius=1)
        stone = bpy.context.object
        for point in stone.data.vertices:
            p = point.co
            point.co = p * (.65 + .8 * float(fractal(np.array(p.x * 1.3 + 9 * k), np.array(p.y * 1.3 + p.z * 1.7), 4, k)))
        stone.data.materials.append(paint)
        shapes.append(stone.data)
        bpy.data.objects.remove(stone)
    for _ in range(5200):
        x, y = (MIDDLE[k] + roll.uniform(-SIZE, SIZE) for k in (0, 1))
        k = float(wild(np.array(x), np.array(y)))
        if k < .2 or float(depth(np.array(x), np.array(y))) > .15 or any(math.hypot(x - a, y - b) < r * 1.1 for a, b, r in holes):
            continue
        size = roll.choice([.08, .1, .12, .16, .22, .3, .5 if k > .6 else .15, .9 if k > .95 and roll.random() < .2 else .2])
        stone = bpy.data.objects.new('stone', roll.choice(shapes))
        stone.location, stone.scale = (x, y, .02 + k * .2), (size, size * roll.uniform(.7, 1.3), size * roll.uniform(.6, 1))
        stone.rotation_euler = (0, 0, roll.uniform(0, 6))
        bpy.context.collection.objects.link(stone)
    for _ in range(900):                               # spires towards the edge of the map
        u, v = roll.uniform(-56, 56), roll.uniform(-82, 90)
        x, y = MIDDLE[0] + (u - v) / 2 ** .5, MIDDLE[1] + (u + v) / 2 ** .5
        edge = max(abs(u) / 54, abs(v) / 80)
        if roll.random() > max(0, edge - .74) * 3.2 or float(wild(np.array(x), np.array(y))) < .97 or float(depth(np.array(x), np.array(y))) > .1:
            continue
        size = roll.uniform(.6, 1.9)
        for k in range(roll.randint(1, 4)):
            stone = bpy.data.objects.new('spire', roll.choice(shapes))
            stone.location = (x + roll.uniform(-1, 1) * size, y + roll.uniform(-1, 1) * size, -.2)
            stone.scale = (size * (1 - .2 * k), size * (.9 - .15 * k), size * roll.uniform(1.4, 2.6) * (1 - .2 * k))
            stone.rotation_euler = (roll.uniform(-.2, .2), roll.uniform(-.2, .2), roll.uniform(0, 6))
            bpy.context.collection.objects.link(stone)


# ---------------------------------------------------------------- what is built
def pad(i, j, r):
    """A plate that waits for its building, with marks in its corners."""
    x, y = i * CELL, j * CELL
    prism(cut_square(r, .6, x, y), -.15, .07, hull('#55607E', 1.6), .98, .03, (x, y))
    prism(cut_square(r * .88, .5, x, y), .07, .085, hull('#2E3855', 1.1), 1, 0)
    for s in (-1, 1):
        for t in (-1, 1):
            box(x + s * r * .62, y + t * r * .76, .085, .5, .07, .015, glow('cyan', 1.5), bevel=0)
            box(x + s * r * .76, y + t * r * .62, .085, .07, .5, .015, glow('cyan', 1.5), bevel=0)


def road(a, b, ra, rb):
    """A road along one axis, with lit kerbs and a dashed middle. ra, rb: half the plates at its ends, in units."""
    (ax, ay), (bx, by) = ((k * CELL for k in c) for c in (a, b))
    along_x, way = ay == by, math.copysign(1, bx - ax + by - ay)
    ends = (ax if along_x else ay) + ra * way, (bx if along_x else by) - rb * way
    middle, long = sum(ends) / 2, abs(ends[1] - ends[0])

    def strip(side, ahead, length, wide, z, high, paint, bevel=0.0):
        x, y = (middle + ahead, ay + side) if along_x else (ax + side, middle + ahead)
        box(x, y, z, length if along_x else wide, wide if along_x else length, high, paint, 1, bevel)
    strip(0, 0, long + .2, .95, -.13, .16, hull('#4A5472', 1.0), .03)
    for side in (-.4, .4):
        strip(side, 0, long, .06, .03, .02, glow('cyan', 1.8))
    for k in range(int(long / .5)):
        strip(0, -long / 2 + .5 * k + .25, .25, .08, .03, .015, glow('orange', 1.4))


def apron():
    """The parking ground, a lit mark under every ship."""
    i0, i1, j0, j1 = (k * CELL for k in plan.APRON)
    cx, cy, rx, ry = (i0 + i1) / 2, (j0 + j1) / 2, (i1 - i0) / 2, (j1 - j0) / 2
    prism(cut_square(rx, 1.2, cx, cy, ry), -.2, .05, hull('#4C5674', 2.2), .99, .03, (cx, cy))
    prism(cut_square(rx - .35, 1.05, cx, cy, ry - .35), .05, .065, hull('#2B3450', 1.6), 1, 0)
    for s in (-1, 1):
        box(cx + s * (rx - .18), cy, .05, .07, 2 * ry - 2.6, .02, glow('cyan', 1.8), bevel=0)
        box(cx, cy + s * (ry - .18), .05, 2 * rx - 2.6, .07, .02, glow('cyan', 1.8), bevel=0)
    for spot in plan.parking():
        i, j = plan.cell_at(*spot)
        x, y = i * CELL, j * CELL
        for s in (-1, 1):
            box(x, y + s * .95, .065, 1.5, .045, .01, glow('orange', .9), bevel=0)
        box(x + 1.0, y, .065, .2, .12, .01, glow('cyan', 1.2), bevel=0)


def wall_bed():
    """The strip on which the wall stands."""
    ends = [plan.cell_at(*p)[1] * CELL for p in (plan.wall_pieces()[0], plan.wall_pieces()[-1])]
    box(plan.WALL_ROW * CELL, sum(ends) / 2, -.15, 1.3, ends[1] - ends[0] + 3, .2, hull('#3E4866', 1.2), .98)
    for s in (-1, 1):
        box(plan.WALL_ROW * CELL + .45 * s, 2 * CELL, .05, .05, 7.6, .02, glow('cyan', 2.4), bevel=0)


def crystal_field(roll):
    fi, fj, fr = (k * CELL for k in plan.FIELD)
    ends = [(p[-1][0] * CELL, p[-1][1] * CELL) for p in plan.MINING.values()]
    spots = [(x - .9, y + roll.uniform(-.6, .6)) for x, y in ends]
    spots += [(fi + r * math.cos(a), fj + r * math.sin(a)) for r, a in ((roll.uniform(0, fr * .9), roll.uniform(0, 6.28)) for _ in range(46))]
    for x, y in spots:
        if float(built(np.array(x), np.array(y))) > .25:
            cluster(roll, x, y, 'purple', 1.25)


def cluster(roll, x, y, colour, size=1.0):
    for _ in range(6):
        crystal(x + roll.uniform(-.5, .5) * size, y + roll.uniform(-.5, .5) * size, .05, roll.uniform(.1, .22) * size, roll.uniform(.5, 1.2) * size, colour,
                (roll.uniform(-.5, .5), roll.uniform(-.5, .5)))


def plain(size):
    """Open rock, flat in the middle, hills around it, for views from the ground."""
    q = np.arange(-size, size, size / 260)
    x, y = np.meshgrid(q, q, indexing='ij')
    r = np.hypot(x, y) / size
    z = .5 * (fractal(x * .5, y * .5, 5, 1) - .5) + 9 * np.clip(r - .42, 0, 1) * fractal(x * .12, y * .12, 5, 8) ** 2 * 2
    grid('plain', x, y, z - .3 * np.clip((.42 - r) * 6, 0, 1), rock_paint())


def draw():
    roll, paint, holes = dice(23), rock_paint(), craters()
    terrain(paint, holes)
    water(holes)
    stones(paint, holes)
    wide = dict(plan.plates())
    for cell, r in plan.plates():
        pad(*cell, r)
    for a, b in plan.roads() + plan.LINKS:
        road(a, b, wide.get(a, 0), wide.get(b, 0))
    apron()
    wall_bed()
    crystal_field(roll)
    lone = 0
    while lone < 70:
        x, y = (MIDDLE[k] + roll.uniform(-SIZE, SIZE) for k in (0, 1))
        if float(wild(np.array(x), np.array(y))) > .7 and float(depth(np.array(x), np.array(y))) < .2 and all(math.hypot(x - a, y - b) > r * 1.2 for a, b, r in holes):
            cluster(roll, x, y, roll.choice(['cyan', 'purple', 'purple']), roll.uniform(.7, 1.3))
            lone += 1
