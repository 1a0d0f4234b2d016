"""Paints, shapes, lights and camera: what every solid thing is built from. Runs inside Blender.

Units: 1 is 40 design pixels at the map's scale. z is up; on the screen +x runs down to the right and
+y up to the right. A building stands on a plate of 3.72 by 3.72 around the origin.
"""
import math
import random

import bpy
from mathutils import Matrix, Vector

SAMPLES = 20                      # few: `calm` in common/finish.py takes the noise out
PERCENT = 100                     # of the usual size; less for a quick look
OVERSIZE = 2                      # pictures are rendered this much larger and halved afterwards
PAINT = dict(light='#BAC8DC', mid='#6F83A6', dark='#303E5C', ink='#141C30', white='#E6EEF8',
             accent='#FF8A24', orange='#FF8A24', blue='#2F6FD0', gold='#F2B53A', red='#D8434E',
             purple='#7A4FD0', green='#3FA66B', teal='#1E9AA8', pink='#D8509A', brown='#7A5648')
GLOW = dict(cyan='#22CCFF', orange='#FF7A18', purple='#A24CFF', green='#3CFF8A', red='#FF3040',
            white='#CFEFFF', gold='#FFC23A', pink='#FF4FB0', blue='#3A78FF')
FOOT = 1.0                        # how dark a hull is at the ground
_paints = {}


def linear(colour):
    rgb = [int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    return tuple((v / 12.92 if v <= .04045 else ((v + .055) / 1.055) ** 2.4) for v in rgb) + (1,)


def clear(foot=1.0):
    """An empty scene."""
    global FOOT
    FOOT = foot
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = 'CYCLES'
    cycles = scene.cycles
    cycles.device, cycles.samples, cycles.seed = 'CPU', SAMPLES, 7
    cycles.use_adaptive_sampling, cycles.use_denoising = True, False
    cycles.max_bounces, cycles.sample_clamp_indirect = 4, 1.5
    scene.render.film_transparent = True
    scene.view_settings.view_transform = 'Standard'
    scene.render.image_settings.color_mode = 'RGBA'
    world = bpy.data.worlds.new('sky')
    scene.world, world.use_nodes = world, True
    sky = world.node_tree.nodes['Background']
    sky.inputs[0].default_value, sky.inputs[1].default_value = linear('#6F95E0'), .55
    _paints.clear()


# ---------------------------------------------------------------- paints
def _once(make):
    def paint(*args, **kw):
        key = (make.__name__, args, tuple(sorted(kw.items())))
        if key not in _paints:
            _paints[key] = make(*args, **kw)
        return _paints[key]
    return paint


class Nodes:
    """The node tree of a new material, a call a node."""

    def __init__(self, name, bare=False):
        self.material = bpy.data.materials.new(name)
        self.material.use_nodes = True
        self.tree = self.material.node_tree
        if bare:
            self.tree.nodes.clear()
        else:
            self.surface = self.tree.nodes['Principled BSDF']

    def add(self, kind, inputs=(), **fields):
        node = self.tree.nodes.new('ShaderNode' + kind)
        for key, value in fields.items():
            setattr(node, key, value)
        for key, value in dict(inputs).items():
            self.put(value, node.inputs[key])
        return node

    def put(self, value, socket):
        if isinstance(value, bpy.types.Node):
            value = value.outputs[0]
        if isinstance(value, bpy.types.NodeSocket):
            self.tree.links.new(value, socket)
        else:
            socket.default_value = value

    def set(self, **inputs):
        for key, value in inputs.items():
            self.put(value, self.surface.inputs[key.replace('_', ' ')])

    def emit(self, colour, strength):
        """Pure light: the whole surface is this colour."""
        out = self.add('OutputMaterial')
        self.put(self.add('Emission', {0: colour, 1: strength}), out.inputs[0])


@_once
def hull(colour, scale=1.0, rough=.42, metal=.25, edge=1.0, lines=True):
    """Painted metal in panels, with bright worn edges. scale: size of the panels."""
    n = Nodes(colour)
    base = linear(PAINT.get(colour, colour))
    n.set(Roughness=rough, Metallic=metal)
    where = n.add('NewGeometry')
    spot, normal = (n.add('SeparateXYZ', {0: where.outputs[k]}) for k in ('Position', 'True Normal'))
    along = n.add('Math', {0: spot.outputs[0], 1: spot.outputs[1]}, operation='ADD')
    side = n.add('CombineXYZ', {0: along, 1: spot.outputs[2]})
    top = n.add('CombineXYZ', {0: spot.outputs[0], 1: spot.outputs[1]})
    level = n.add('Math', {0: n.add('Math', {0: normal.outputs[2]}, operation='ABSOLUTE'), 1: .7}, operation='GREATER_THAN')
    panels = n.add('TexBrick', {
        'Vector': n.add('MixRGB', {0: level, 1: side, 2: top}), 'Color1': (1, 1, 1, 1), 'Color2': (.88, .90, .94, 1),
        'Mortar': (.50, .56, .68, 1) if lines else (.85, .85, .88, 1), 'Scale': 1 / scale, 'Mortar Size': .013,
        'Brick Width': 1.7, 'Row Height': .8}, offset=0, squash=.6, squash_frequency=3)
    shade = n.add('MapRange', {'Value': spot.outputs[2], 'From Min': .1, 'From Max': 1.6, 'To Min': FOOT, 'To Max': 1})
    colour_ = n.add('MixRGB', {0: 1, 1: base, 2: panels.outputs['Color']}, blend_type='MULTIPLY')
    colour_ = n.add('MixRGB', {0: 1, 1: colour_, 2: shade}, blend_type='MULTIPLY')
    bent = n.add('VectorMath', {0: n.add('Bevel', {'Radius': .045}, samples=4), 1: where.outputs['True Normal']}, operation='DOT_PRODUCT')
    worn = n.add('MapRange', {'Value': bent.outputs['Value'], 'From Min': .99, 'From Max': .86, 'To Min': 0, 'To Max': .75 * edge})
    n.set(Base_Color=n.add('MixRGB', {0: worn, 1: colour_, 2: tuple(min(1, v * 1.5 + .16) for v in base[:3]) + (1,)}))
    return n.material


def plain(colour, rough=.3, metal=.3):
    """Painted metal without panel lines, for small parts and figures."""
    return hull(colour, 30, rough, metal, 1, False)


@_once
def glow(colour, strength=3.0):
    n = Nodes('glow', bare=True)
    n.emit(linear(GLOW.get(colour, colour)), strength)
    return n.material


@_once
def glass(colour, light=.4):
    """Tinted glass that shines a little from inside."""
    n = Nodes('glass')
    tint = linear(colour)
    n.set(Base_Color=tint, Roughness=.08, Metallic=.3, Specular=.9, Emission=tint, Emission_Strength=light)
    return n.material


@_once
def plasma(dark, bright, strength=1.15):
    """A boiling ball of light: white veins, then bright, dark towards the rim."""
    n = Nodes('plasma', bare=True)
    rim = n.add('LayerWeight', {0: .35})
    boil = n.add('TexNoise', {'Scale': 3.2, 'Detail': 4, 'Distortion': 1.6})
    heat = n.add('Math', {0: boil.outputs['Fac'], 1: 1.5, 2: rim.outputs['Facing']}, operation='MULTIPLY_ADD')
    ramp = n.add('ValToRGB', {0: heat})
    steps = ramp.color_ramp.elements
    steps[0].position, steps[0].color = .55, linear('#FFFFFF')
    steps[1].position, steps[1].color = 1, linear(dark)
    steps.new(.74).color = linear(bright)
    n.emit(ramp.outputs[0], strength)
    return n.material


@_once
def fire():
    """White hot where one looks into it, red and thin towards the rim."""
    n = Nodes('fire', bare=True)
    rim = n.add('LayerWeight', {0: .5})
    ramp = n.add('ValToRGB', {0: rim.outputs['Facing']})
    steps = ramp.color_ramp.elements
    steps[0].position, steps[0].color = .05, linear('#FFE890')
    steps[1].position, steps[1].color = .75, linear('#D82808')
    steps.new(.24).color = linear('#FFB020')
    steps.new(.48).color = linear('#FF6A10')
    thin = n.add('MapRange', {'Value': rim.outputs['Facing'], 'From Min': .6, 'From Max': .95, 'To Min': 1, 'To Max': .1})
    n.put(n.add('MixShader', {0: thin, 1: n.add('BsdfTransparent'), 2: n.add('Emission', {0: ramp, 1: 1.35})}), n.add('OutputMaterial').inputs[0])
    return n.material


@_once
def force(colour, size=.34):
    """A field of energy that one sees through: bright seams between its cells."""
    n = Nodes('force', bare=True)
    where = n.add('SeparateXYZ', {0: n.add('NewGeometry').outputs['Position']})
    cells = n.add('TexVoronoi', {'Vector': n.add('CombineXYZ', {0: where.outputs[1], 1: where.outputs[2]}), 'Scale': 1 / size, 'Randomness': .25}, feature='DISTANCE_TO_EDGE')
    seam = n.add('MapRange', {'Value': cells.outputs[0], 'From Min': .02, 'From Max': .07, 'To Min': .55, 'To Max': .12})
    out = n.add('OutputMaterial')
    n.put(n.add('MixShader', {0: seam, 1: n.add('BsdfTransparent'), 2: n.add('Emission', {0: linear(GLOW.get(colour, colour)), 1: 1.6})}), out.inputs[0])
    return n.material


# ---------------------------------------------------------------- shapes
def _finish(thing, paint, bevel=0.0, smooth=False):
    thing.data.materials.clear()
    thing.data.materials.append(paint)
    thing.pass_index = 1
    if bevel:
        m = thing.modifiers.new('bevel', 'BEVEL')
        m.width, m.segments, m.limit_method, m.angle_limit = bevel, 2, 'ANGLE', math.radians(35)
    if smooth:
        for face in thing.data.polygons:
            face.use_smooth = True
        thing.data.use_auto_smooth, thing.data.auto_smooth_angle = True, math.radians(38)
    return thing


def mesh(points, faces, paint, bevel=.03, smooth=False):
    data = bpy.data.meshes.new('mesh')
    data.from_pydata(points, [], faces)
    data.validate()
    data.update()
    thing = bpy.data.objects.new('mesh', data)
    bpy.context.collection.objects.link(thing)
    return _finish(thing, paint, bevel, smooth)


def prism(outline, z0, z1, paint, top=1.0, bevel=.03, middle=(0, 0), smooth=False):
    """A closed block over an outline; its upper side is scaled by top about middle."""
    n, (cx, cy) = len(outline), middle
    points = [(x, y, z0) for x, y in outline] + [(cx + (x - cx) * top, cy + (y - cy) * top, z1) for x, y in outline]
    area = sum(outline[i][0] * outline[(i + 1) % n][1] - outline[(i + 1) % n][0] * outline[i][1] for i in range(n))
    faces = [tuple(range(n - 1, -1, -1)), tuple(range(n, 2 * n))] + [(i, (i + 1) % n, (i + 1) % n + n, i + n) for i in range(n)]
    return mesh(points, faces if area > 0 else [f[::-1] for f in faces], paint, bevel, smooth)


def turned(points, x, y, angle):
    c, s = math.cos(angle), math.sin(angle)
    return [(x + a * c - b * s, y + a * s + b * c) for a, b in points]


def box(x, y, z, sx, sy, sz, paint, top=1.0, bevel=.03, turn=0):
    outline = turned([(-sx / 2, -sy / 2), (sx / 2, -sy / 2), (sx / 2, sy / 2), (-sx / 2, sy / 2)], x, y, turn)
    return prism(outline, z, z + sz, paint, top, bevel, (x, y))


def ngon(x, y, r, n, phase=0.0):
    return [(x + r * math.cos(phase + 2 * math.pi * i / n), y + r * math.sin(phase + 2 * math.pi * i / n)) for i in range(n)]


def can(x, y, z, r, h, paint, top=1.0, bevel=.03, sides=28):
    return prism(ngon(x, y, r, sides, math.pi / sides), z, z + h, paint, top, bevel, (x, y), smooth=sides > 10)


def octo(x, y, z, r, h, paint, top=1.0, bevel=.04):
    return can(x, y, z, r, h, paint, top, bevel, 8)


def cut_square(r, corner, x=0.0, y=0.0, ry=None):
    """Outline of a square with its corners cut."""
    s, c = ry or r, corner
    return [(x + a, y + b) for a, b in ((-r + c, -s), (r - c, -s), (r, -s + c), (r, s - c), (r - c, s), (-r + c, s), (-r, s - c), (-r, -s + c))]


def ball(x, y, z, r, paint, squash=1.0):
    bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=4, radius=r, location=(x, y, z))
    thing = bpy.context.object
    thing.scale = (1, 1, squash) if isinstance(squash, (int, float)) else squash
    return _finish(thing, paint, 0, True)


def ring(x, y, z, r, thick, paint, turn=(0, 0, 0)):
    bpy.ops.mesh.primitive_torus_add(major_radius=r, minor_radius=thick, major_segments=56, minor_segments=10, location=(x, y, z), rotation=turn)
    return _finish(bpy.context.object, paint, 0, True)


def rod(a, b, r, paint, sides=10, end=None):
    """A round bar from a to b; end: its radius there."""
    a, b = Vector(a), Vector(b)
    d = b - a
    bpy.ops.mesh.primitive_cone_add(vertices=sides, radius1=r, radius2=r if end is None else end, depth=d.length,
                                    location=(a + b) / 2, rotation=d.to_track_quat('Z', 'Y').to_euler())
    return _finish(bpy.context.object, paint, 0, True)


def bowl(x, y, z, r, paint, tilt=0.0, turn=0.0, deep=.45):
    """A dish that looks up, tilted and turned (radians)."""
    n, m, points, faces = 28, 6, [], []
    for j in range(m + 1):
        q = j / m
        points += [(q * r * math.cos(2 * math.pi * i / n), q * r * math.sin(2 * math.pi * i / n), deep * r * q * q) for i in range(n)]
    for j in range(m):
        faces += [(j * n + i, j * n + (i + 1) % n, (j + 1) * n + (i + 1) % n, (j + 1) * n + i) for i in range(n)]
    thing = mesh(points, faces, paint, 0, True)
    shell = thing.modifiers.new('shell', 'SOLIDIFY')
    shell.thickness = .05
    thing.location, thing.rotation_euler = (x, y, z), (tilt, 0, turn)
    return thing


def around(n, r, phase=0.0, x=0.0, y=0.0):
    """n places on a circle: angle, x, y."""
    return [(a, x + r * math.cos(a), y + r * math.sin(a)) for a in (phase + 2 * math.pi * i / n for i in range(n))]


def crystal(x, y, z, r, h, colour='purple', lean=(0, 0)):
    low, high = {'purple': ('#6A24D8', '#A050FF'), 'cyan': ('#1088D8', '#48D0FF'), 'green': ('#12A050', '#6CFFA0'),
                 'red': ('#C01830', '#FF7060'), 'gold': ('#D07A10', '#FFD860')}[colour]
    for part in (prism(ngon(0, 0, r * .75, 6), 0, h * .7, glass(low, .55), 1.33, 0),
                 prism(ngon(0, 0, r, 6), h * .7, h, glass(high, .8), .05, 0)):
        part.location, part.rotation_euler = (x, y, z), (lean[0], lean[1], 0)


def move_all(since, by=(0, 0, 0), scale=1.0, turn=0.0):
    """Moves everything made since `since` (a set of objects, see things()) as one piece."""
    change = Matrix.Translation(by) @ Matrix.Rotation(turn, 4, 'Z') @ Matrix.Scale(scale, 4)
    bpy.context.view_layer.update()
    for thing in set(bpy.data.objects) - since:
        thing.matrix_world = change @ thing.matrix_world


def things():
    return set(bpy.data.objects)


# ---------------------------------------------------------------- light, camera, picture
def sun(where, energy, colour, width=2, shadow=False):
    """Parallel light from a direction; only one of them throws shadows."""
    light = bpy.data.lights.new('sun', 'SUN')
    light.cycles.cast_shadow, light.energy, light.color, light.angle = shadow, energy, linear(colour)[:3], math.radians(width)
    thing = bpy.data.objects.new('sun', light)
    bpy.context.collection.objects.link(thing)
    thing.rotation_euler = Vector(where).to_track_quat('Z', 'Y').to_euler()


MAP_VIEW = (1, -1, math.sqrt(2) * math.tan(math.radians(30)))      # two to one, as everything on the base map


def map_light():
    sun((-.45, -1, 1.75), 4.0, '#FFF0DC', 4, True)
    sun((-.2, 1, .7), 1.6, '#4FA8FF', 5)
    sun((1, -.2, .5), .5, '#6F7FFF', 8)


def floor():
    """Catches shadows without being seen."""
    bpy.ops.mesh.primitive_plane_add(size=60)
    plane = bpy.context.object
    plane.is_shadow_catcher, plane.pass_index = True, 0


def camera(view, width, height, unit, lift=0.0, target=(0, 0, 0)):
    """Looks from the direction `view`. width, height: design pixels; unit: design pixels per unit; lift: units up the picture."""
    scene = bpy.context.scene
    lens = bpy.data.cameras.new('camera')
    lens.type, lens.clip_end, lens.ortho_scale = 'ORTHO', 800, max(width, height) / unit
    thing = bpy.data.objects.new('camera', lens)
    bpy.context.collection.objects.link(thing)
    view = Vector(view).normalized()
    aim = view.to_track_quat('Z', 'Y')
    thing.rotation_euler = aim.to_euler()
    thing.location = Vector(target) + view * 200 + aim @ Vector((0, lift, 0))
    scene.camera = thing
    scene.render.resolution_x, scene.render.resolution_y = round(width * OVERSIZE), round(height * OVERSIZE)


def eye(place, target, angle, width, height):
    """A view with perspective. angle: degrees that the picture spans."""
    scene = bpy.context.scene
    lens = bpy.data.cameras.new('eye')
    lens.angle, lens.clip_end = math.radians(angle), 800
    thing = bpy.data.objects.new('eye', lens)
    bpy.context.collection.objects.link(thing)
    thing.location = place
    thing.rotation_euler = (Vector(place) - Vector(target)).to_track_quat('Z', 'Y').to_euler()
    scene.camera = thing
    scene.render.resolution_x, scene.render.resolution_y = round(width * OVERSIZE), round(height * OVERSIZE)


def shoot(folder, name):
    """Writes NAME.png, and beside it what shines (emit), what is solid (mask), its own colour and its slope (albedo, normal: to remove noise)."""
    for material in bpy.data.materials:
        material.cycles.sample_as_light = False
    scene, layer = bpy.context.scene, bpy.context.view_layer
    layer.use_pass_emit = layer.use_pass_object_index = layer.cycles.denoising_store_passes = True
    scene.render.filepath, scene.use_nodes, scene.render.resolution_percentage = f'{folder}/{name}.png', True, PERCENT
    tree = scene.node_tree
    tree.nodes.clear()
    image, out = tree.nodes.new('CompositorNodeRLayers'), tree.nodes.new('CompositorNodeComposite')
    tree.links.new(image.outputs['Image'], out.inputs[0])
    half = tree.nodes.new('CompositorNodeMixRGB')      # slopes run from -1 to 1, pictures from 0 to 1
    half.inputs[0].default_value, half.inputs[1].default_value = .5, (1, 1, 1, 1)
    tree.links.new(image.outputs['Denoising Normal'], half.inputs[2])
    extra = tree.nodes.new('CompositorNodeOutputFile')
    extra.base_path, extra.format.file_format, extra.format.color_mode = folder, 'PNG', 'RGB'
    extra.file_slots.clear()
    for suffix, source in (('emit', image.outputs['Emit']), ('mask', image.outputs['IndexOB']), ('albedo', image.outputs['Denoising Albedo']), ('normal', half.outputs[0])):
        extra.file_slots.new(f'{name}_{suffix}_')
        tree.links.new(source, extra.inputs[-1])
    bpy.ops.render.render(write_still=True)


def dice(seed):
    return random.Random(seed)
