"""The ground: grass, beds under buildings, marks on cells, whole landscapes."""
import functools

import numpy as np
from PIL import Image, ImageDraw

from . import camera
from .camera import CELL_X, CELL_Y
from .models.props import bones, boulder, cactus, tree
from .picture import as_image, centred, f_bright, mixed, reduced, rgb
from .textures import noise

LANDS = {                                                   # dark, middle, light grass; flowers; earth
    "meadow": ("#4c8432", "#6ca23e", "#98c056", ("#fff3c0", "#ffd34a", "#ff9ab0"), "#b8945a"),
    "forest": ("#3f7430", "#558a3a", "#71a04a", ("#e8f0ff", "#c8a0ff", "#fff3c0"), "#7f6a42"),
    "bones": ("#7d7a4c", "#968f5c", "#aea673", ("#f4ead0", "#d8c8a0", "#c8b890"), "#8a7a5a"),
    "ice": ("#b8cfe0", "#d3e4ef", "#eef6fb", ("#ffffff", "#c8e4ff", "#a8d0f0"), "#9ab0c4"),
    "sand": ("#c79f5a", "#dbb674", "#ebcd92", ("#fff0c8", "#c08a4a", "#e8c890"), "#b08a50"),
    "red": ("#9a5634", "#b26b42", "#c98656", ("#ffd0a0", "#7a3a24", "#e8a070"), "#8a4a30"),
    "marsh": ("#4a6a40", "#5d7d4c", "#76935c", ("#d8e8a0", "#a0c8c0", "#fff3c0"), "#6a6242"),
}
GROWTH = {                                                  # what stands in the wild
    "meadow": ("tree kind=oak seed=1", "tree kind=oak seed=2", "tree kind=oak seed=3", "tree kind=pine seed=1",
               "tree kind=pine seed=2"),
    "forest": ("tree kind=pine seed=1", "tree kind=pine seed=2", "tree kind=pine seed=3",
               "tree kind=oak seed=4 leaf=#4a8a3a"),
    "bones": ("tree kind=dead seed=1", "tree kind=dead seed=2", "boulder size=0.5 colour=#b8ac8a", "bones seed=1"),
    "ice": ("tree kind=pine seed=1 leaf=#dbeaf4", "tree kind=pine seed=2 leaf=#c4dcec",
            "tree kind=pine seed=3 leaf=#eef6fa"),
    "sand": ("tree kind=palm seed=1", "tree kind=palm seed=2", "boulder size=0.5 colour=#d8b078", "cactus seed=1"),
    "red": ("tree kind=dead seed=1", "boulder size=0.6 colour=#a85a3c", "boulder size=0.45 colour=#b8694a seed=4",
            "tree kind=oak seed=2 leaf=#b8582c"),
    "marsh": ("tree kind=dead seed=2", "tree kind=oak seed=1 leaf=#5f7a3c", "tree kind=pine seed=2 leaf=#4a6a4a"),
}
SAND, SHALLOWS, DEPTHS = (np.float32(rgb(colour)) for colour in ("#c9b27a", "#6cc0d8", "#2f82b4"))


# ---- what other grounds are made of too ------------------------------------------------------------------------------

def grass(width, height, land, seed):
    """Painted grass: broad patches, then short strokes that catch the light."""
    patches = (noise(height, width, (340, 190), seed) * 0.5 + noise(height, width, (120, 66), seed + 1) * 0.32
               + noise(height, width, (38, 22), seed + 2) * 0.18)
    patches = (patches * 0.62 + 0.5).clip(0, 1)[..., None]
    dark, middle, light = (np.array(rgb(shade), np.float32) for shade in LANDS[land][:3])
    colours = np.where(patches < 0.5, dark * 0.35 + middle * 0.65 + (middle - dark) * 0.35 * patches * 2,
                       middle + (light - middle) * (patches - 0.5) * 1.3)
    colours *= 1 + (noise(height, width, (5, 3), seed + 3) * 0.035)[..., None]
    image = as_image(colours).convert("RGBA")
    blades = Image.new("RGBA", (width * 2, height * 2))
    pen, random = ImageDraw.Draw(blades), np.random.default_rng(seed)
    _draw_tufts(pen, blades.size, LANDS[land], random, width * height // 75)
    _draw_flowers(pen, blades.size, LANDS[land], random, width * height // 14000)
    image.alpha_composite(blades.resize(image.size, Image.BOX))
    return image


def _draw_tufts(pen, size, land, random, count):
    dark, light = (tuple(min(255, int(part * factor)) for part in rgb(shade))
                   for shade, factor in ((land[0], 0.86), (land[2], 1.06)))
    tufts = random.integers((0, 0, 2, 6, -3, 50), (*size, 5, 14, 4, 175), (count, 6)).tolist()
    for number, (x, y, blades, high, lean, opacity) in enumerate(tufts):
        shade = (light if number % 2 else dark) + (opacity,)
        for blade in range(blades):
            tip = x + blade * 5 - blades + lean, y - high + blade % 2 * 3
            pen.line([(x + blade * 3, y), tip], fill=shade, width=2)


def _draw_flowers(pen, size, land, random, count):
    stalk, petals = rgb(land[0]) + (160,), land[3]
    for _ in range(count):
        middle_x, middle_y = random.integers(4, size[0] - 4), random.integers(4, size[1] - 4)
        colour = rgb(petals[random.integers(0, len(petals))]) + (230,)
        for _ in range(random.integers(1, 4)):
            x, y = middle_x + random.integers(-12, 13), middle_y + random.integers(-6, 7)
            pen.ellipse([x - 2, y - 2, x + 2, y + 2], fill=colour)
            pen.line([(x, y + 2), (x, y + 6)], fill=stalk, width=1)


def earth(width, height, land, seed):
    """Its colours, with patches and pale pebbles."""
    pebbles = (noise(height, width, (4, 3), seed + 41) - 0.8).clip(0, 1) * 3
    light = 1 + noise(height, width, (34, 18), seed + 40) * 0.045 + noise(height, width, (5, 3), seed + 42) * 0.03
    return np.array(rgb(LANDS[land][4]), np.float32) * (light + pebbles * 0.35)[..., None]


@functools.lru_cache(None)
def grown(thing, shade, size):
    """A thing of GROWTH; `shade`, 0 to 2, makes it lighter than its neighbours."""
    name, *options = thing.split()
    camera.zoom, camera.shadows = size, 1.0
    build = {"tree": tree, "boulder": boulder, "bones": bones, "cactus": cactus}[name]
    return f_bright(build(**dict(option.split("=") for option in options)), ("0.92", "1.0", "1.08")[shade])


def put(image, picture, x, y):
    """Lays a picture with its foot on a place; what hangs over the edge is left out."""
    left, top = round(x - picture.x), round(y - picture.y)
    right, bottom = min(picture.image.width, image.width - left), min(picture.image.height, image.height - top)
    if right > max(0, -left) and bottom > max(0, -top):
        shown = picture.image.crop((max(0, -left), max(0, -top), right, bottom))
        image.alpha_composite(shown, (max(0, left), max(0, top)))


# ---- small things ----------------------------------------------------------------------------------------------------

def bed(land, cells="3", seed="5"):
    """Worn earth under a building, with grass growing in from its edge."""
    cells = int(cells)
    width, height = 64 * cells, 32 * cells
    y, x = np.mgrid[0:height, 0:width] + 0.5
    inside = (1 - (np.abs(x - width / 2) / (width / 2) + np.abs(y - height / 2) / (height / 2))).clip(0, 1)
    y, x = np.mgrid[-1:1:height * 1j, -1:1:width * 1j]
    rounded = np.minimum(inside, (0.9 - np.hypot(x, y)) * 1.2)
    ragged = rounded + noise(height, width, (22, 12), 3) * 0.06 + noise(height, width, (3, 5), 4) * 0.05
    cover = ((ragged - 0.03) / (0.45 / cells)).clip(0, 1) * (inside * 20).clip(0, 1)
    return [centred(as_image(np.dstack([earth(width, height, land, int(seed)), cover * 225])))]


def mark(colour, sides="", fill="1"):
    """A cell's diamond in a colour, as opaque inside as `fill` says. The sides named (a x-1, b y-1, c x+1, d y+1) get a
    bright line."""
    fine = 4
    width, height = 64 * fine, 32 * fine
    image = Image.new("RGBA", (width, height))
    pen = ImageDraw.Draw(image)
    top, right, bottom, left = (width / 2, 0), (width, height / 2), (width / 2, height), (0, height / 2)
    pen.polygon([top, right, bottom, left], fill=rgb(colour) + (round(255 * float(fill)),))
    edges = {"a": (left, top), "b": (top, right), "c": (right, bottom), "d": (bottom, left)}
    for side in sides:
        (x0, y0), (x1, y1) = edges[side]
        dx, dy = (width - x0 - x1) * 0.1, (height - y0 - y1) * 0.1      # along the next side, so that lines join up
        inwards = [(x1 + dx, y1 + dy), (x0 + dx, y0 + dy)]
        pen.polygon([(x0, y0), (x1, y1), *inwards], fill=(255, 255, 255, 235))
    return [centred(reduced(image, fine))]


def ring(colour, size="256x128"):
    """The upper left quarter of an ellipse, which the game mirrors to a whole one."""
    fine = 4
    width, height = (int(number) * fine for number in size.split("x"))
    image = Image.new("RGBA", (width, height))
    whole = [2, 2, 2 * width - 2, 2 * height - 2]
    ImageDraw.Draw(image).ellipse(whole, fill=rgb(colour) + (46,), outline=rgb(colour) + (255,), width=7 * fine)
    return [centred(reduced(image, fine))]


def blob(colour, size="256x128", strength="0.5"):
    """A soft ellipse: a shadow, a glow, a puff."""
    width, height = map(int, size.split("x"))
    y, x = np.mgrid[0:height, 0:width] + 0.5
    from_middle = np.hypot((x - width / 2) / (width / 2), (y - height / 2) / (height / 2)).clip(0, 1)
    alpha = (np.cos(from_middle * np.pi) * 0.5 + 0.5) * 255 * float(strength)
    return [centred(as_image(np.dstack([np.broadcast_to(rgb(colour), (height, width, 3)), alpha])))]


# ---- whole landscapes ------------------------------------------------------------------------------------------------

def land(kind, size="2560x2048", centre="1280,928", out="2560x2048", seed="1"):
    """A village's surroundings: clear grass where the grid lies, around it a road, a wood, rocks, a stream.

    `centre` is the middle of the grid's diamond in the picture, y from above.
    """
    width, height = map(int, size.split("x"))
    middle_x, middle_y = map(float, centre.split(","))
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    reach = _reach(x - middle_x, y - middle_y) + noise(height, width, (160, 90), 21) * 0.008
    image = grass(width, height, kind, int(seed))
    image = _tended(image, reach, _check(x - middle_x, y - middle_y), kind)
    wet = kind in ("meadow", "forest", "marsh", "ice")
    if wet:
        image = _with_stream(image, x, y, SAND if kind != "ice" else np.float32(rgb("#e8f2f8")))
    _plant_wood(image, kind, (middle_x, middle_y), int(seed), wet)
    image = _with_haze(image, reach, "#2c4a52" if kind not in ("ice", "sand") else "#7a94a8")
    shown = tuple(map(int, out.split("x")))
    return [centred(image if image.size == shown else image.resize(shown, Image.LANCZOS))]


def _reach(x, y):
    """0 in the grid's middle, from which x and y count, 1 on its edge."""
    return np.abs(x) / (40 * CELL_X) + np.abs(y) / (40 * CELL_Y)


def _check(x, y):
    """1 and -1 in turns, in squares of two by two cells; x and y count from the grid's middle."""
    across, along = (np.sin((y / 32 + side * x / 64) * np.pi / 2) for side in (1, -1))
    return (across * 12).clip(-1, 1) * (along * 12).clip(-1, 1)


def _colours(image):
    return np.asarray(image).astype(np.float32)[..., :3]


def _tended(image, reach, check, land):
    """The grid's ground is lighter and faintly checked. Around it runs a road with grass hanging over its dark edge."""
    inside = ((1.0 - reach) / 0.02).clip(0, 1)
    ground = _colours(image) * (0.86 + (0.16 + 0.028 * check) * inside)[..., None]
    from_middle = np.abs(reach - 1.04) + noise(image.height, image.width, (5, 7), 22) * 0.0016
    edge = ((from_middle - 0.016) / 0.008).clip(0, 1)[..., None]
    road = earth(image.width, image.height, land, 2) * (1.04 - 0.34 * edge)
    return as_image(mixed(ground, road, ((0.025 - from_middle) / 0.002).clip(0, 1))).convert("RGBA")


def _stream_at(x, width, height):
    """It runs through the lower left corner to the lower edge."""
    return 0.80 * height + 130 * np.sin(x / 210) + (x / width) * 0.42 * height


def _with_stream(image, x, y, bank):
    width, height = image.size
    distance = np.abs(y - _stream_at(x, width, height)) + noise(height, width, (60, 34), 30) * 14
    ground = mixed(_colours(image), bank, ((96 - distance) / 16).clip(0, 1))
    shine = noise(height, width, (70, 5), 31) * 0.5 + noise(height, width, (30, 3), 32) * 0.5
    water = mixed(SHALLOWS, DEPTHS, ((60 - distance) / 60).clip(0, 1)) + np.maximum(shine - 0.25, 0)[..., None] * 160
    return as_image(mixed(ground, water, ((76 - distance) / 10).clip(0, 1))).convert("RGBA")


def _plant_wood(image, land, middle, seed, wet):
    """Trees stand the denser the farther they are from the village."""
    random = np.random.default_rng(seed + 7)
    places = []
    for row in range(-2, image.height // 26 + 4):
        for column in range(-1, image.width // 46 + 2):
            x = column * 46 + (row % 2) * 23 + random.integers(-15, 16)
            y = row * 26 + random.integers(-9, 10)
            density = min(0.97, (_reach(x - middle[0], y - middle[1]) - 1.09) * 5.0)
            if random.random() < density and not (wet and abs(y - _stream_at(x, *image.size)) < 112):
                places.append((y, x, random.integers(0, 1000)))
    for y, x, pick in sorted(places):
        thing = GROWTH[land][pick % len(GROWTH[land])]
        put(image, grown(thing, pick % 3, round(0.95 + 0.5 * (pick % 17) / 17, 1)), x, y)


def _with_haze(image, reach, colour):
    """Far away it gets a little darker and bluer, so that the village stands out."""
    far = ((reach - 1.12) / 0.7).clip(0, 1) * 0.42
    return as_image(mixed(_colours(image), np.float32(rgb(colour)), far)).convert("RGBA")


KINDS = {"bed": bed, "land": land, "ring": ring, "mark": mark, "blob": blob}


def scenery(argument, **options):
    """scenery:bed/meadow cells=3, scenery:land/ice ...: see the functions above."""
    kind, _, rest = argument.partition("/")
    return KINDS[kind](rest, **options) if rest else KINDS[kind](**options)
