"""The ground: grass, beds under buildings, marks on cells, whole landscapes."""
import functools
import math

import numpy as np
from PIL import Image, ImageDraw

from .picture import centred, rgb, scaled
from .plates import noise, reduce

LANDS = {                                                   # dark, middle, light grass; flowers; earth
    "meadow": ("#55893a", "#6d9f45", "#8db75a", ("#fff3c0", "#ffd34a", "#ff9ab0"), "#a5834f"),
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
    for _ in range(int(image.width * image.height / 520 * amount)):
        x, y = random.integers(0, layer.width), random.integers(0, layer.height)
        shade = rgb(greens[2] if random.random() < 0.6 else greens[0]) + (int(60 + 70 * random.random()),)
        for blade in range(random.integers(2, 5)):
            lean = random.integers(-4, 5)
            draw.line([(x + blade * 3, y), (x + blade * 3 + lean, y - random.integers(5, 11))], fill=shade, width=2)
    for _ in range(int(image.width * image.height / 14000 * amount)):
        x, y = random.integers(4, layer.width - 4), random.integers(4, layer.height - 4)
        colour = rgb(flowers[random.integers(0, len(flowers))])
        for _ in range(random.integers(1, 4)):
            fx, fy = x + random.integers(-12, 13), y + random.integers(-6, 7)
            draw.ellipse([fx - 2, fy - 2, fx + 2, fy + 2], fill=colour + (230,))
            draw.line([(fx, fy + 2), (fx, fy + 6)], fill=rgb(greens[0]) + (160,), width=1)
    image.alpha_composite(layer.resize(image.size, Image.BOX))


def _diamond(width, height, softness=0.0, seed=1, wobble=0.0):
    """How far inside the diamond of that box each pixel lies, as opacity from 0 to 1."""
    y, x = np.mgrid[0:height, 0:width] + 0.5
    inside = 1 - (np.abs(x - width / 2) / (width / 2) + np.abs(y - height / 2) / (height / 2))
    if wobble:
        inside = inside + noise(height, width, (26, 16), seed) * wobble
    return (inside / softness).clip(0, 1) if softness else (inside > 0).astype(np.float32)


def bed(argument="meadow", cells="3", seed="5"):
    """Trodden grass under a building, soft at its edge."""
    n = int(cells)
    width, height = 64 * n, 32 * n
    image = grass(width, height, argument, int(seed), 0.6)
    earth = Image.new("RGBA", image.size, rgb(LANDS[argument][4]) + (255,))
    worn = (noise(height, width, (30, 18), 12) * 0.35 + 0.42).clip(0, 1) * 0.6
    image = Image.composite(earth, image, Image.fromarray((worn * 255).astype(np.uint8)))
    image.putalpha(Image.fromarray((_diamond(width, height, 0.22 if n > 1 else 0.35, 3, 0.10) * 235).astype(np.uint8)))
    return [centred(image)]


def mark(colour, sides=""):
    """A cell's diamond in a colour; sides (a x-1, b y-1, c x+1, d y+1) get a bright line."""
    scale = 4
    width, height = 64 * scale, 32 * scale
    image = Image.new("RGBA", (width, height))
    draw = ImageDraw.Draw(image)
    top, right, bottom, left = (width / 2, 0), (width, height / 2), (width / 2, height), (0, height / 2)
    draw.polygon([top, right, bottom, left], fill=rgb(colour) + (255,))
    edges = {"a": (left, top), "b": (top, right), "c": (right, bottom), "d": (bottom, left)}
    for side in sides:
        (x0, y0), (x1, y1) = edges[side]
        inwards = [((x * 0.90 + width / 2 * 0.10), (y * 0.90 + height / 2 * 0.10)) for x, y in ((x1, y1), (x0, y0))]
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
def _tree(name, bright):
    from .sources import pictures_of
    return pictures_of(name + f" bright={bright}")[0]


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


def land(argument="meadow", size="2560x2048", centre="1280,928", half="1280,640", out="2048x2048", seed="1", water="1"):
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
    reach += noise(height, width, (160, 90), 21) * 0.03
    image = _tended(image, reach, argument)
    if wet:
        image = _stream(image, argument, width, height)
    image = _wood(image, argument, (cx, cy, hx, hy), int(seed), wet)
    image = _haze(image, reach, argument)
    out_size = tuple(map(int, out.split("x")))
    return [centred(image if image.size == out_size else image.resize(out_size, Image.LANCZOS))]


def _tended(image, reach, argument):
    """The grid's ground is lighter and calmer, with a worn path around it."""
    a = np.asarray(image).astype(np.float32)
    inside = ((1.0 - reach) / 0.03).clip(0, 1)[..., None]
    a[..., :3] *= 0.80 + 0.24 * inside
    path = np.exp(-((reach - 1.035) / 0.014) ** 2)[..., None] * 0.75
    a[..., :3] = a[..., :3] * (1 - path) + np.array(rgb(LANDS[argument][4]), np.float32) * path * (0.96 + 0.0 * inside)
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
            density = min(0.97, (reach - 1.075) * 5.0)
            if random.random() < density and not (wet and _water_at(x, y, image.width, image.height)):
                places.append((y, x, random.integers(0, 1000), reach))
    for y, x, pick, reach in sorted(places):
        kinds = TREES[argument]
        size = 0.95 + 0.5 * (pick % 17) / 17
        _put(image, _grown(kinds[pick % len(kinds)], ("0.92", "1.0", "1.08")[pick % 3], round(size, 1)), x, y)
    return image


@functools.lru_cache(None)
def _grown(name, bright, size):
    return scaled(_tree(name, bright), size)


def _haze(image, reach, argument):
    """Far away it gets a little darker and bluer, so that the village stands out."""
    a = np.asarray(image).astype(np.float32)
    far = ((reach - 1.12) / 0.7).clip(0, 1)[..., None] * 0.42
    a[..., :3] = a[..., :3] * (1 - far) + np.array(rgb("#2c4a52" if argument not in ("ice", "sand") else "#7a94a8"), np.float32) * far
    return Image.fromarray(a.clip(0, 255).astype(np.uint8))


PLAN = (                                                     # what, its lower corner's cell, its side
    ("town_hall level={}", 2, 2, 4), ("clan_castle level={castle}", 6, 0, 3), ("coin_store level={} phase=0.8", -3, 2, 3), ("iron_store level={} phase=0.8", 1, -3, 3),
    ("magic_store level={} phase=0.6", 5, -4, 3), ("barracks level={}", 2, 6, 3), ("camp level={}", -2, 7, 5), ("laboratory level={}", 7, 4, 3),
    ("hero_hall level={half}", 6, 8, 3), ("smithy", 10, 1, 3), ("mint level={}", -7, 3, 3), ("iron_mine level={}", -3, -3, 3), ("arrow_tower level={}", 10, 5, 3),
    ("mage_tower level={half}", -7, 7, 3), ("arrow_tower level={}", 2, -7, 3), ("magic_drill level={half}", 10, -3, 3), ("anti_air level={half}", 10, 9, 3),
    ("builder_hut", -7, -1, 2), ("builder_hut", 6, -8, 2), ("spell_factory level={half}", 2, 10, 3), ("mint level={}", -2, 11, 3))


def village(argument="meadow", level="9", zoom="1.5", size="1600x900", rise="40"):
    """A whole village as a picture for the start of the game."""
    from .sources import pictures_of
    width, height = map(int, size.split("x"))
    z, n = float(zoom), int(level)
    cx, cy = width / 2, height / 2 - float(rise)
    ground = land(argument, size, f"{cx},{cy + 40}", f"{width * 0.62},{height * 0.62}", size, "31", "0")[0].image
    words = {"castle": min(6, n), "half": min(8, max(1, n - 2))}
    standing_there = [(x, y, side, f"solid:{text.format(n, **words)} zoom={zoom}") for text, x, y, side in PLAN]
    walls = {(x, y) for x in range(-11, 13) for y in (-11, 13)} | {(x, y) for y in range(-11, 14) for x in (-11, 13)}
    for x, y in walls:
        joint = 1 + ((x, y - 1) in walls) + 2 * ((x - 1, y) in walls)
        standing_there.append((x, y, 1, f"solid:wall level={n} joint={joint} zoom={zoom}"))
    made = {text: pictures_of(text)[0] for text in {what for *_, what in standing_there}}
    for x, y, side, what in sorted(standing_there, key=lambda p: p[0] + p[1] - p[2]):
        picture = made[what]
        _put(ground, picture, cx + (x - y) * 32 * z, cy + (x + y) * 16 * z)
    return [centred(ground)]


def _put(image, picture, x, y):
    """Lays a picture with its foot on a place; what hangs over the edge is left out."""
    left, top = round(x - picture.x), round(y - picture.y)
    crop = (max(0, -left), max(0, -top), min(picture.image.width, image.width - left), min(picture.image.height, image.height - top))
    if crop[2] > crop[0] and crop[3] > crop[1]:
        image.alpha_composite(picture.image.crop(crop), (max(0, left), max(0, top)))


KINDS = {"village": village, "bed": bed, "land": land, "ring": ring, "mark": mark, "blob": blob}


def scenery(argument, **options):
    """scenery:bed/meadow cells=3, scenery:land/ice ...: see the functions above."""
    kind, _, rest = argument.partition("/")
    return KINDS[kind](rest, **options) if rest else KINDS[kind](**options)
