"""The two lands of a clan war. A river parts them: the own one lies to its left, the enemy's to its right."""
import functools

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from . import camera
from .camera import draw
from .picture import as_image, centred, mixed
from .scenery import DEPTHS, GROWTH, SAND, SHALLOWS, earth, grass, grown, put
from .solids import Solid
from .textures import noise

WIDTH, HEIGHT = 1280, 800                                   # of a cell of the map
FLANK = 640                                                 # wilds to each side, seen when the map is zoomed out
WHOLE = WIDTH + 2 * FLANK
SIDES = {                                                   # its land, that across the river, its cloth
    "own": ("meadow", "red", "#3f74c9"), "foe": ("red", "meadow", "#c8281c"),
}
CAMPS = ((330, 60), (900, 40))                              # x and y from above, as all places here


def front(argument, plots):
    """front:own plots=X,Y;X,Y...: a cell of the map between its flanks. Its upper and lower edge fit each other.

    The plots are the castles' places on the own side, y from below. The enemy's land is its mirror image.
    """
    return [centred(_land(argument, plots))]


@functools.lru_cache(None)
def _land(side, plots):
    land, across, cloth = SIDES[side]
    places = [(x, HEIGHT - y - 62) for x, y in (map(int, plot.split(",")) for plot in plots.split(";"))]
    y, x = np.mgrid[0:HEIGHT, -FLANK:WIDTH + FLANK].astype(np.float32)
    beyond = x - _river(y)
    trodden = _trodden(places)
    ground = mixed(_grass(land), _grass(across), (beyond > 0) * 1.0)
    ground *= (1 - 0.3 * ((np.abs(x - 620) - 380) / 500).clip(0, 1))[..., None]
    ground = _with_river(_with_roads(ground, trodden, land), beyond, x)
    things = _woods(land, across, trodden, places) + _camps(cloth, places) + _palisade()
    return _with_things(ground, things, mirrored=side == "foe")


def _with_things(ground, things, mirrored):
    """Those behind come first. What hangs over the upper or lower edge stands at the other one too."""
    image = as_image(ground[:, ::-1 if mirrored else 1]).convert("RGBA")
    places = [(y + turn, x, picture) for x, y, picture in things for turn in (-HEIGHT, 0, HEIGHT)]
    for y, x, picture in sorted(places, key=lambda place: place[:2]):
        put(image, picture, FLANK + (WIDTH - x if mirrored else x), y)
    return image


def _river(y):
    """Where its middle runs. It stays near the cell's edge, so that both maps show one bank."""
    return WIDTH - 16 + 20 * np.sin(y * 4 * np.pi / HEIGHT)


def _endless(field, blend=96):
    """Of a field that is `blend` rows too high: its last rows are faded into its first."""
    share = np.linspace(1, 0, blend, dtype=np.float32).reshape(-1, *[1] * (field.ndim - 1))
    cell = field[:HEIGHT].copy()
    cell[:blend] += (field[HEIGHT:] - cell[:blend]) * share
    return cell


def _noise(cell, seed):
    return _endless(noise(HEIGHT + 96, WHOLE, cell, seed))


def _grass(land):
    green = _endless(np.asarray(grass(WHOLE, HEIGHT + 96, land, 21), np.float32)[..., :3])
    if land != "red":
        return green
    scorched = ((_noise((150, 80), 5) + _noise((14, 8), 6) * 0.15 - 0.25) * 1.6).clip(0, 0.6)
    return mixed(green, green * (0.5, 0.56, 0.7), scorched)


def _trodden(places):
    """0 to 1: the castles' plots, and a road that leads past them in their order, from cell to cell."""
    mask = Image.new("L", (WHOLE, 3 * HEIGHT))
    pen = ImageDraw.Draw(mask)
    way = np.array([(x + FLANK, y + turn * HEIGHT) for turn in range(3) for x, y in [(640, 70), *places]], float)
    for x, y in way[np.arange(len(way)) % (len(places) + 1) > 0]:
        pen.ellipse([x - 128, y - 66, x + 128, y + 66], fill=255)
    for _ in range(4):                                      # cutting the corners rounds the road
        way = np.stack([0.8 * way[:-1] + 0.2 * way[1:], 0.2 * way[:-1] + 0.8 * way[1:]], 1).reshape(-1, 2)
    pen.line([tuple(point) for point in way], fill=255, width=28, joint="curve")
    return np.asarray(mask.filter(ImageFilter.GaussianBlur(7)), np.float32)[HEIGHT:2 * HEIGHT] / 255


def _with_roads(ground, trodden, land):
    ragged = trodden + _noise((9, 6), 8) * 0.16
    road = earth(WHOLE, HEIGHT, "sand" if land == "red" else land, 2) * (0.72 + 0.3 * ragged.clip(0, 1))[..., None]
    return mixed(ground, road, ((ragged - 0.35) / 0.12).clip(0, 1))


def _with_river(ground, beyond, x):
    """Where the two lands meet, the water is plain and deep: they are scrolled each for itself."""
    distance = np.abs(beyond) + _noise((34, 40), 30) * 8
    from_border = (np.abs(x - WIDTH) / 50).clip(0, 1)
    ground = mixed(ground, SAND, ((88 - distance) / 10).clip(0, 1))
    water = mixed(SHALLOWS, DEPTHS, 1 - from_border * (1 - ((60 - distance) / 50).clip(0, 1)))
    water += (np.maximum(_noise((26, 5), 31) - 0.45, 0) * from_border)[..., None] * 120
    return mixed(ground, water, ((70 - distance) / 6).clip(0, 1))


def _woods(land, across, trodden, places):
    """Dense behind the castles and across the river; between them a few, which hide no castle, road or camp."""
    random, trees = np.random.default_rng(7), []
    for row in range(HEIGHT // 32):
        for column in range(-1, WHOLE // 54 + 2):
            x = column * 54 + row % 2 * 27 + int(random.integers(-16, 17)) - FLANK
            y = (row * 32 + int(random.integers(-10, 11))) % HEIGHT
            chance, pick, beyond = random.random(), int(random.integers(0, 1000)), x - _river(y)
            density = 0.6 if beyond > 0 else min(0.9, max(0.13, (230 - x) / 170))
            on_road = trodden[y, min(max(x + FLANK, 0), WHOLE - 1)] > 0.02
            if chance > density or -190 < beyond < 120 or on_road or _hides_something(x, y, places):
                continue
            kinds = GROWTH[across if beyond > 0 else land]
            trees.append((x, y, grown(kinds[pick % len(kinds)], pick % 3, (0.7, 0.85, 1.0)[pick // 7 % 3])))
    return trees


def _hides_something(x, y, places):
    def stands_at(things, wide, behind, before):
        return any(abs(x - at_x) < wide and -behind < (y - at_y + 200) % HEIGHT - 200 < before for at_x, at_y in things)
    return stands_at(places, 165, 90, 170) or stands_at(CAMPS, 140, 60, 130)


def _camps(cloth, places):
    things = [(x + dx, y + dy, _drawn(_tent, cloth, turn)) for x, y in CAMPS
              for dx, dy, turn in ((-72, 6, 0), (0, -22, 45), (72, 8, 90))]
    things += [(x, y + 34, _drawn(_fire)) for x, y in CAMPS]
    return things + [(x + side * 122, y + 6, _drawn(_banner, cloth)) for x, y in places for side in (-1, 1)]


def _palisade():
    """Along the bank, with a gap here and there."""
    return [(_river(y) - 112, y, _drawn(_stakes, y % 3)) for y in range(0, HEIGHT, 25) if y % 200 < 140]


@functools.lru_cache(None)
def _drawn(build, *options):
    camera.zoom, camera.shadows = 1.25, 1.0
    solid = Solid()
    build(solid, *options)
    return draw(solid)


def _tent(solid, cloth, turn):
    with solid.turned(turn):
        solid.gable(0.45, 0.4, 0.02, 0.8, f"smooth:{cloth}", "smooth:#e8dcc0", 0.05)
        solid.box(0.451, 0.462, -0.11, 0.11, 0, 0.4, "smooth:#33261a")


def _fire(solid):
    for i, angle in enumerate(np.linspace(0, 2 * np.pi, 8, endpoint=False)):
        solid.stone((0.24 * np.cos(angle), 0.24 * np.sin(angle), 0.04), 0.075, "rock:#77726a", i)
    solid.flame(0, 0, 0.05, 0.26)


def _banner(solid, cloth):
    solid.banner(0, 0, 0, cloth, 1.3)


def _stakes(solid, kind):
    for side in (-1, 1):
        with solid.turned(45 + side * 90, (0, 0, 0.28), pitch=36 + 4 * kind):
            solid.tube(-0.34, 0.24, 0.055, 0.05, "smooth:#8f683f", sides=7)
            solid.tube(0.24, 0.42, 0.045, 0, "smooth:#d8b880", sides=7)
