"""The ground: grass, beds under buildings, marks on cells, whole landscapes."""
import functools
import math

import numpy as np
from PIL import Image, ImageDraw

from .picture import centred, rgb
from .plates import noise, reduce

LANDS = {                                                   # dark, middle, light grass; flowers; earth
    "meadow": ("#4c8432", "#6ca23e", "#98c056", ("#fff3c0", "#ffd34a", "#ff9ab0"), "#b8945a"),
    "forest": ("#3f7430", "#558a3a", "#71a04a", ("#e8f0ff", "#c8a0ff", "#fff3c0"), "#7f6a42"),
    "bones": ("#7d7a4c", "#968f5c", "#aea673", ("#f4ead0", "#d8c8a0", "#c8b890"), "#8a7a5a"),
    "ice": ("#b8cfe0", "#d3e4ef", "#eef6fb", ("#ffffff", "#c8e4ff", "#a8d0f0"), "#9ab0c4"),
    "sand": ("#c79f5a", "#dbb674", "#ebcd92", ("#fff0c8", "#c08a4a", "#e8c890"), "#b08a50"),
    "red": ("#9a5634", "#b26b42", "#c98656", ("#ffd0a0", "#7a3a24", "#e8a070"), "#8a4a30"),
    "autumn": ("#8a7a2c", "#a5913a", "#bda94c", ("#ffb04a", "#e8703a", "#fff0b0"), "#94744a"),
    "marsh": ("#4a6a40", "#5d7d4c", "#76935c", ("#d8e8a0", "#a0c8c0", "#fff3c0"), "#6a6242"),
}


def grass(width, height, land="meadow", seed=1, tufts=1.0):
    """Painted grass: broad patches, then short strokes that catch the light."""
    dark, middle, light, flowers, _ = LANDS[land]
    field = noise(height, width, (340, 190), seed) * 0.5 + noise(height, width, (120, 66), seed + 1) * 0.32 + noise(height, width, (38, 22), seed + 2) * 0.18
    field = (field * 0.62 + 0.5).clip(0, 1)[..., None]
    d, m, l = (np.array(rgb(c), np.float32) for c in (dark, middle, light))
    colour = np.where(field < 0.5, d * 0.35 + m * 0.65 + (m - d) * 0.35 * field * 2, m + (l - m) * (field - 0.5) * 1.3)
    colour *= 1 + (noise(height, width, (5, 3), seed + 3) * 0.035)[..., None]
    image = Image.fromarray(colour.clip(0, 255).astype(np.uint8)).convert("RGBA")
    _strokes(image, (dark, middle, light), flowers, seed, tufts)
    return image


def _strokes(image, greens, flowers, seed, amount):
    random = np.random.default_rng(seed)
    layer = Image.new("RGBA", (image.width * 2, image.height * 2))
    draw = ImageDraw.Draw(layer)
    dark, light = (tuple(min(255, int(c * f)) for c in rgb(green)) for green, f in ((greens[0], 0.86), (greens[2], 1.06)))
    count = int(image.width * image.height / 75 * amount)
    tufts = random.integers((0, 0, 2, 6, -3, 50), (layer.width, layer.height, 5, 14, 4, 175), (count, 6)).tolist()
    for number, (x, y, blades, high, lean, opacity) in enumerate(tufts):
        shade = (light if number % 2 else dark) + (opacity,)
        for blade in range(blades):
            draw.line([(x + blade * 3, y), (x + blade * 5 - blades + lean, y - high + blade % 2 * 3)], fill=shade, width=2)
    for _ in range(int(image.width * image.height / 14000 * amount)):
        x, y = random.integers(4, layer.width - 4), random.integers(4, layer.height - 4)
        colour = rgb(flowers[random.integers(0, len(flowers))])
        for _ in range(random.integers(1, 4)):
            fx, fy = x + random.integers(-12, 13), y + random.integers(-6, 7)
            draw.ellipse([fx - 2, fy - 2, fx + 2, fy + 2], fill=colour + (230,))
            draw.line([(fx, fy + 2), (fx, fy + 6)], fill=rgb(greens[0]) + (160,), width=1)
    image.alpha_composite(layer.resize(image.size, Image.BOX))


def _diamond(width, height):
    """How far inside the diamond of that box each pixel lies: 0 at its edge and outside, 1 in the middle."""
    y, x = np.mgrid[0:height, 0:width] + 0.5
    return (1 - (np.abs(x - width / 2) / (width / 2) + np.abs(y - height / 2) / (height / 2))).clip(0, 1)


def bed(argument="meadow", cells="3", seed="5"):
    """Worn earth under a building, with grass growing in from its edge."""
    n = int(cells)
    width, height = 64 * n, 32 * n
    inside = _diamond(width, height)
    earth = _earth(width, height, argument, int(seed))
    y, x = np.mgrid[-1:1:height * 1j, -1:1:width * 1j]
    rounded = np.minimum(inside, (0.9 - np.hypot(x, y)) * 1.2)
    ragged = rounded + noise(height, width, (22, 12), 3) * 0.06 + noise(height, width, (3, 5), 4) * 0.05
    cover = ((ragged - 0.03) / (0.45 / n)).clip(0, 1) * (inside * 20).clip(0, 1)
    return [centred(Image.fromarray(np.dstack([earth, cover * 225]).clip(0, 255).astype(np.uint8)))]


def _earth(width, height, land, seed):
    """Its colours, with patches and pale pebbles."""
    pebbles = (noise(height, width, (4, 3), seed + 41) - 0.8).clip(0, 1) * 3
    light = 1 + noise(height, width, (34, 18), seed + 40) * 0.045 + noise(height, width, (5, 3), seed + 42) * 0.03 + pebbles * 0.35
    return np.array(rgb(LANDS[land][4]), np.float32) * light[..., None]


def mark(colour, sides="", fill="1"):
    """A cell's diamond in a colour; sides (a x-1, b y-1, c x+1, d y+1) get a bright line. `fill`: the opacity inside it."""
    scale = 4
    width, height = 64 * scale, 32 * scale
    image = Image.new("RGBA", (width, height))
    draw = ImageDraw.Draw(image)
    top, right, bottom, left = (width / 2, 0), (width, height / 2), (width / 2, height), (0, height / 2)
    draw.polygon([top, right, bottom, left], fill=rgb(colour) + (round(255 * float(fill)),))
    edges = {"a": (left, top), "b": (top, right), "c": (right, bottom), "d": (bottom, left)}
    for side in sides:
        (x0, y0), (x1, y1) = edges[side]
        dx, dy = (width - x0 - x1) * 0.1, (height - y0 - y1) * 0.1      # along the next side, so that lines join up
        inwards = [(x1 + dx, y1 + dy), (x0 + dx, y0 + dy)]
        draw.polygon([(x0, y0), (x1, y1), *inwards], fill=(255, 255, 255, 235))
    return [centred(reduce(image, scale))]


def ring(colour, size="256x128", width="7"):
    """The upper left quarter of an ellipse, to be mirrored to a whole one."""
    w, h = map(int, size.split("x"))
    scale, thick = 4, float(width) * 4
    image = Image.new("RGBA", (w * scale, h * scale))
    draw = ImageDraw.Draw(image)
    draw.ellipse([2, 2, 2 * w * scale - 2, 2 * h * scale - 2], fill=rgb(colour) + (46,), outline=rgb(colour) + (255,), width=int(thick))
    return [centred(reduce(image, scale))]


def blob(colour="#000000", size="256x128", strength="0.5"):
    """A soft ellipse: a shadow, a glow, a puff."""
    w, h = map(int, size.split("x"))
    y, x = np.mgrid[0:h, 0:w] + 0.5
    r = np.hypot((x - w / 2) / (w / 2), (y - h / 2) / (h / 2))
    alpha = (np.cos(r.clip(0, 1) * np.pi) * 0.5 + 0.5) * 255 * float(strength)
    a = np.zeros((h, w, 4), np.uint8)
    a[..., :3] = rgb(colour)
    a[..., 3] = alpha
    return [centred(Image.fromarray(a))]


# ---- whole landscapes ---------------------------------------------------------------------------------------------------

@functools.lru_cache(None)
def _grown(name, bright, size):
    from .sources import pictures_of                        # it imports this file
    return pictures_of(f"{name} zoom={size} bright={bright}")[0]


TREES = {
    "meadow": ("solid:tree kind=oak seed=1", "solid:tree kind=oak seed=2", "solid:tree kind=oak seed=3", "solid:tree kind=pine seed=1", "solid:tree kind=pine seed=2"),
    "forest": ("solid:tree kind=pine seed=1", "solid:tree kind=pine seed=2", "solid:tree kind=pine seed=3", "solid:tree kind=oak seed=4 leaf=#4a8a3a"),
    "bones": ("solid:tree kind=dead seed=1", "solid:tree kind=dead seed=2", "solid:boulder size=0.5 colour=#b8ac8a", "solid:bones seed=1"),
    "ice": ("solid:tree kind=pine seed=1 leaf=#dbeaf4", "solid:tree kind=pine seed=2 leaf=#c4dcec", "solid:tree kind=pine seed=3 leaf=#eef6fa"),
    "sand": ("solid:tree kind=palm seed=1", "solid:tree kind=palm seed=2", "solid:boulder size=0.5 colour=#d8b078", "solid:cactus seed=1"),
    "red": ("solid:tree kind=dead seed=1", "solid:boulder size=0.6 colour=#a85a3c", "solid:boulder size=0.45 colour=#b8694a seed=4", "solid:tree kind=oak seed=2 leaf=#b8582c"),
    "autumn": ("solid:tree kind=oak seed=1 leaf=#d8862c", "solid:tree kind=oak seed=2 leaf=#c8552c", "solid:tree kind=oak seed=3 leaf=#e0b03a", "solid:tree kind=pine seed=1"),
    "marsh": ("solid:tree kind=dead seed=2", "solid:tree kind=oak seed=1 leaf=#5f7a3c", "solid:tree kind=pine seed=2 leaf=#4a6a4a"),
}


def land(argument="meadow", size="2560x2048", centre="1280,928", half="1280,640", out="2560x2048", seed="1", water="1"):
    """A village's surroundings: clear grass where the grid lies, around it wood, rocks, a stream and a road.

    centre and half give the grid's diamond in the picture, y from above.
    """
    wet = water == "1" and argument in ("meadow", "forest", "autumn", "marsh", "ice")
    width, height = map(int, size.split("x"))
    cx, cy = map(float, centre.split(","))
    hx, hy = map(float, half.split(","))
    image = grass(width, height, argument, int(seed))
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    reach = np.abs(x - cx) / hx + np.abs(y - cy) / hy                   # 1 on the grid's edge
    reach += noise(height, width, (160, 90), 21) * 0.008
    image = _tended(image, reach, _check(x - cx, y - cy), argument)
    if wet:
        image = _stream(image, argument, width, height)
    image = _wood(image, argument, (cx, cy, hx, hy), int(seed), wet)
    image = _haze(image, reach, argument)
    out_size = tuple(map(int, out.split("x")))
    return [centred(image if image.size == out_size else image.resize(out_size, Image.LANCZOS))]


def _check(x, y):
    """1 and -1 in turns, in squares of two by two cells; x and y count from the grid's middle."""
    across, along = (np.sin((y / 32 + side * x / 64) * np.pi / 2) for side in (1, -1))
    return (across * 12).clip(-1, 1) * (along * 12).clip(-1, 1)


def _tended(image, reach, check, argument):
    """The grid's ground is lighter and faintly checked. A road runs around it, with grass hanging over its dark edge."""
    a = np.asarray(image).astype(np.float32)
    inside = ((1.0 - reach) / 0.02).clip(0, 1)
    a[..., :3] *= (0.86 + (0.16 + 0.028 * check) * inside)[..., None]
    from_middle = np.abs(reach - 1.04) + noise(image.height, image.width, (5, 7), 22) * 0.0016
    road = ((0.025 - from_middle) / 0.002).clip(0, 1)[..., None]
    edge = ((from_middle - 0.016) / 0.008).clip(0, 1)[..., None]
    a[..., :3] = a[..., :3] * (1 - road) + _earth(image.width, image.height, argument, 2) * (1.04 - 0.34 * edge) * road
    return Image.fromarray(a.clip(0, 255).astype(np.uint8))


def _stream(image, argument, width, height):
    """Water that runs through the lower left corner to the lower edge."""
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    course = 0.80 * height + 130 * np.sin(x / 210) + (x / width) * 0.42 * height
    distance = np.abs(y - course) + noise(height, width, (60, 34), 30) * 14
    bank = ((96 - distance) / 16).clip(0, 1)[..., None]
    water = ((76 - distance) / 10).clip(0, 1)[..., None]
    depth = ((60 - distance) / 60).clip(0, 1)[..., None]
    a = np.asarray(image).astype(np.float32)
    a[..., :3] = a[..., :3] * (1 - bank) + np.array(rgb("#c9b27a" if argument != "ice" else "#e8f2f8"), np.float32) * bank
    shine = (noise(height, width, (70, 5), 31) * 0.5 + noise(height, width, (30, 3), 32) * 0.5)[..., None]
    colour = np.array(rgb("#6cc0d8"), np.float32) * (1 - depth) + np.array(rgb("#2f82b4"), np.float32) * depth
    colour = colour + np.maximum(shine - 0.25, 0) * 160
    a[..., :3] = a[..., :3] * (1 - water) + colour * water
    return Image.fromarray(a.clip(0, 255).astype(np.uint8))


def _water_at(x, y, width, height):
    return abs(y - (0.80 * height + 130 * math.sin(x / 210) + (x / width) * 0.42 * height)) < 112


def _wood(image, argument, grid, seed, wet):
    """Trees stand the denser the farther they are from the village."""
    cx, cy, hx, hy = grid
    random = np.random.default_rng(seed + 7)
    places = []
    for row in range(-2, image.height // 26 + 4):
        for column in range(-1, image.width // 46 + 2):
            x = column * 46 + (row % 2) * 23 + random.integers(-15, 16)
            y = row * 26 + random.integers(-9, 10)
            reach = abs(x - cx) / hx + abs(y - cy) / hy
            density = min(0.97, (reach - 1.09) * 5.0)
            if random.random() < density and not (wet and _water_at(x, y, image.width, image.height)):
                places.append((y, x, random.integers(0, 1000), reach))
    for y, x, pick, reach in sorted(places):
        kinds = TREES[argument]
        size = 0.95 + 0.5 * (pick % 17) / 17
        _put(image, _grown(kinds[pick % len(kinds)], ("0.92", "1.0", "1.08")[pick % 3], round(size, 1)), x, y)
    return image


def _haze(image, reach, argument):
    """Far away it gets a little darker and bluer, so that the village stands out."""
    a = np.asarray(image).astype(np.float32)
    far = ((reach - 1.12) / 0.7).clip(0, 1)[..., None] * 0.42
    a[..., :3] = a[..., :3] * (1 - far) + np.array(rgb("#2c4a52" if argument not in ("ice", "sand") else "#7a94a8"), np.float32) * far
    return Image.fromarray(a.clip(0, 255).astype(np.uint8))


def _put(image, picture, x, y):
    """Lays a picture with its foot on a place; what hangs over the edge is left out."""
    left, top = round(x - picture.x), round(y - picture.y)
    crop = (max(0, -left), max(0, -top), min(picture.image.width, image.width - left), min(picture.image.height, image.height - top))
    if crop[2] > crop[0] and crop[3] > crop[1]:
        image.alpha_composite(picture.image.crop(crop), (max(0, left), max(0, top)))


KINDS = {"bed": bed, "land": land, "ring": ring, "mark": mark, "blob": blob}


def scenery(argument, **options):
    """scenery:bed/meadow cells=3, scenery:land/ice ...: see the functions above."""
    kind, _, rest = argument.partition("/")
    return KINDS[kind](rest, **options) if rest else KINDS[kind](**options)
