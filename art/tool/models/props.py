"""Things that stand beside or under buildings."""
import numpy as np

from ..camera import draw
from ..picture import hexed, rgb
from ..solids import Solid, spot
from .style import GOLD, middle


def flag(colour="#c8372d", height="1.4"):
    solid = Solid()
    solid.banner(0, 0, 0, colour, float(height))
    return draw(solid)


def fence(cells="3"):
    """Scaffolding around a plot that is being built on."""
    solid, cells = Solid(), float(cells)
    half = cells / 2 - 0.08
    posts = int(cells * 2) + 1
    with solid.turned(0, middle(cells)):
        for along in np.linspace(-half, half, posts):
            for x, y in ((along, half), (half, along)):
                with solid.turned(0, (x, y, 0)):
                    solid.tube(0, 0.5, 0.04, 0.035, "smooth:#b08a58", sides=6)
        for z in (0.18, 0.38):
            solid.box(-half, half, half - 0.02, half + 0.03, z, z + 0.06, "planks:#c09a64")
            solid.box(half - 0.02, half + 0.03, -half, half, z, z + 0.06, "planks:#c09a64")
    return draw(solid, 0.25)


def tomb(kind="1"):
    solid = Solid()
    with solid.turned(0, middle(1)):
        solid.tube(0, 0.06, 0.36, 0.3, "smooth:#6d5a3c", sides=14)
        with solid.turned(-20, (0, 0, 0)):
            if kind == "1":
                solid.box(-0.05, 0.05, -0.19, 0.19, 0, 0.46, "stone:#a9a59c")
                with solid.turned(0, (0, 0, 0.46)):
                    solid.barrel(-0.05, 0.05, 0.19, 0.19, "smooth:#a9a59c")
            else:
                solid.box(-0.05, 0.05, -0.06, 0.06, 0, 0.72, "stone:#98948c")
                solid.box(-0.05, 0.05, -0.22, 0.22, 0.42, 0.54, "stone:#98948c")
    return draw(solid)


def boulder(size="0.35", seed="1", colour="#a09c92", cells="1", moss="0"):
    """One to three stones on a cell or two."""
    solid, size = Solid(), float(size)
    with solid.turned(0, middle(float(cells))):
        for i, (x, y, part) in enumerate(((0, 0, 1), (0.75, 0.35, 0.55), (-0.3, 0.8, 0.45))):
            solid.stone((x * size, y * size, part * size * 0.3), part * size, f"rock:{colour}", int(seed) + i)
        if moss != "0":
            solid.stone((-0.1 * size, -0.1 * size, size * 0.62), size * 0.55, "rock:#6f9a44", int(seed) + 5, 0.5)
    return draw(solid)


def tree(kind="oak", seed="1", leaf="", cells="1", size="1"):
    """oak, pine, palm, dead."""
    solid = Solid()
    with solid.turned(0, middle(float(cells)), 0, float(size)):
        TREES[kind](solid, int(seed), leaf)
    return draw(solid)


def _pine(solid, seed, leaf):
    solid.tube(0, 0.3, 0.07, 0.06, "logs:#6b4a2c", sides=7)
    for i in range(6):
        z, radius = 0.2 + i * 0.22, 0.46 + 0.03 * (seed % 3) - 0.07 * i
        needles = f"leaves:{_shaded(leaf or '#3a784a', 0.86 + 0.08 * i)}"
        solid.tube(z + 0.04, z + 0.42, radius * 0.8, 0.02, needles, sides=14)
        for bough in range(11 - i):
            with solid.turned(360 * bough / (11 - i) + i * 31 + seed * 17, (0, 0, z + 0.26), -34):
                solid.barrel(radius * 0.3, radius * 1.3, 0.12 - 0.008 * i, 0.025, needles, sides=8)


def _palm(solid, seed, leaf):
    for i in range(6):
        with solid.turned(0, (0.05 * i, 0, 0)):
            solid.tube(i * 0.2, (i + 1.05) * 0.2, 0.07, 0.06, "logs:#a07c4c", sides=8)
    for i in range(8):
        with solid.turned(i * 45 + 10 * seed, (0.3, 0, 1.25)):
            for piece, (pitch, x, z) in enumerate(((20, 0, 0), (-18, 0.24, 0.09), (-52, 0.46, 0.02))):
                green = _shaded(leaf or "#6aa83c", 1 - 0.08 * piece)
                with solid.turned(0, (x, 0, z), pitch):
                    solid.box(0, 0.27, -0.075, 0.075, -0.012, 0.012, f"rock:{green}")
    for i in range(3):
        solid.ball((0.3 + 0.08 * np.cos(i * 2.1), 0.08 * np.sin(i * 2.1), 1.19), 0.06, "smooth:#7a5430", 7)


def _dead(solid, seed, _):
    solid.tube(0, 0.6, 0.09, 0.06, "logs:#8a7a68", sides=7)
    for i in range(6):
        with solid.turned(i * 67 + seed * 20, (0, 0, 0.35 + 0.08 * i), 35 + 12 * (i % 3)):
            solid.barrel(0, 0.5 - 0.04 * i, 0.04, 0.012, "logs:#8a7a68", sides=6)


def _oak(solid, seed, leaf):
    random = np.random.default_rng(seed)
    solid.tube(0, 0.5, 0.1, 0.07, "logs:#74522f", sides=8)
    _crown(solid, (0, 0, 0.78), 0.5, leaf or "#5c963c", random, 34)


def _crown(solid, centre, radius, leaf, random, tufts):
    """Round tufts of leaves, lighter towards the top."""
    solid.ball(centre, radius * 0.78, f"leaves:{_shaded(leaf, 0.7)}", 12)
    for i in range(tufts):
        up = 1 - 1.5 * (i + 0.5) / tufts
        direction = np.array([*spot(np.sqrt(1 - up * up), i * 2.4 + random.random()), up * 0.9])
        place = centre + direction * radius * random.uniform(0.62, 0.8)
        green = _shaded(leaf, 0.94 + 0.2 * round(up * 3) / 3)
        solid.ball(place, radius * random.uniform(0.3, 0.42), f"leaves:{green}", 10, 0.85)


TREES = {"oak": _oak, "pine": _pine, "palm": _palm, "dead": _dead}


def _shaded(colour, factor):
    return hexed(min(255, int(part * factor)) for part in rgb(colour))


def bush(seed="1", leaf="#5f9a3a", berries="#d8402c"):
    solid = Solid()
    with solid.turned(0, middle(1)):
        _crown(solid, (0, 0, 0.16), 0.34, leaf, np.random.default_rng(int(seed)), 16)
        for i in range(9):
            solid.ball((*spot(0.33, i * 2.4 + int(seed)), 0.24 + 0.05 * (i % 3)), 0.04, f"smooth:{berries}", 6)
    return draw(solid)


def flowers(seed="1", petals="#ff8ab0,#ffd34a,#fff3e0", leaf="#5f9a3a"):
    solid, colours = Solid(), petals.split(",")
    with solid.turned(0, middle(1)):
        for i in range(11):
            high = 0.16 + 0.05 * (i % 4)
            with solid.turned(0, (*spot(0.36 * np.sqrt((i + 0.5) / 11), i * 2.4 + int(seed)), 0)):
                solid.tube(0, high, 0.014, 0.012, f"smooth:{leaf}", sides=5)
                solid.tube(0, 0.07, 0.07, 0.01, f"rock:{leaf}", sides=6)
                solid.ball((0, 0, high), 0.055, f"smooth:{colours[i % len(colours)]}", 7, 0.6)
                solid.ball((0.01, 0.01, high + 0.025), 0.022, "smooth:#ffd34a", 6)
    return draw(solid)


def bones(seed="1", cells="1", size="1"):
    """Ribs that stick out of the ground."""
    solid, size = Solid(), float(size)
    with solid.turned(0, middle(float(cells))):
        with solid.turned(int(seed) * 40):
            for i in range(4):
                for side in (-1, 1):
                    for pitch, y, z in ((78, 0.26, 0), (100, 0.2, 0.28), (135, 0.24, 0.5)):
                        with solid.turned(90 * side, ((i * 0.2 - 0.3) * size, y * side * size, z * size), pitch):
                            length = 0.3 * size * (1 - 0.1 * i)
                            solid.barrel(0, length, 0.035 * size, 0.028 * size, "smooth:#eae0c8", sides=6)
            solid.ball((0.45 * size, 0, 0.1 * size), 0.15 * size, "smooth:#eae0c8", 9, 0.8)
    return draw(solid)


def cactus(seed="1", size="1"):
    solid, size = Solid(), float(size)
    with solid.turned(0, middle(1)):
        solid.tube(0, 0.85 * size, 0.1 * size, 0.09 * size, "logs:#5f9a4a", sides=9)
        solid.ball((0, 0, 0.85 * size), 0.09 * size, "logs:#5f9a4a", 8)
        for i, z in enumerate((0.35, 0.5)):
            with solid.turned(i * 180 + int(seed) * 30, (0, 0, z * size)):
                solid.barrel(0, 0.26 * size, 0.055 * size, 0.055 * size, "logs:#5f9a4a", sides=8)
                with solid.turned(0, (0.26 * size, 0, 0)):
                    solid.tube(-0.03, 0.24 * size, 0.055 * size, 0.045 * size, "logs:#5f9a4a", sides=8)
        solid.ball((0, 0, 0.95 * size), 0.05 * size, "smooth:#ff6a9a", 6)
    return draw(solid)


def pit():
    solid = Solid()
    with solid.turned(0, middle(1)):
        solid.tube(0, 0.05, 0.42, 0.34, "rock:#9a7a4c", "smooth:#3a2a18", 14)
        for i in range(7):
            solid.stone((*spot(0.38, i * 0.9), 0.03), 0.08, "rock:#a5854f", i)
        with solid.turned(50, (0.15, -0.3, 0.1), 68):
            solid.barrel(0, 0.5, 0.018, 0.018, "smooth:#b08a58", sides=5)
            solid.box(-0.14, 0.02, -0.06, 0.06, -0.01, 0.01, "metal:#8d96a2")
    return draw(solid)


def treasure():
    """A mound under which something glitters."""
    solid = Solid()
    with solid.turned(0, middle(1)):
        solid.stone((0, 0, 0.02), 0.36, "rock:#a5854f", 3, 0.5)
        with solid.turned(25, (0.02, 0.02, 0.12), 14):
            solid.box(-0.17, 0.17, -0.12, 0.12, 0, 0.16, "planks:#8a5a30")
            solid.box(-0.18, 0.18, -0.03, 0.03, 0, 0.17, "metal:#e2a832")
            solid.tube(0.16, 0.24, 0.12, 0.02, "coins:#ffc53a", sides=9)
    return draw(solid)


def ingots(colour="#59606c", count="3", light="0"):
    """Bars of metal on top of each other; with light they glow."""
    solid = Solid()
    material = f"glow:{colour}" if light == "1" else f"metal:{colour}"
    with solid.turned(-14):
        for x, z in ((-0.22, 0), (0.22, 0), (0, 0.21))[:int(count)] if count != "1" else ((0, 0),):
            _bar(solid, x, z, material)
    return draw(solid, 0)


def _bar(solid, x, z, material):
    """Narrower above than below."""
    sides = (1, -1), (1, 1), (-1, 1), (-1, -1)
    foot = [(x + 0.18 * right, 0.38 * front, z) for right, front in sides]
    top = [(x + 0.12 * right, 0.31 * front, z + 0.19) for right, front in sides]
    for corners in [(foot[i], foot[i + 1], top[i + 1], top[i]) for i in range(3)] + [(top[3], top[0], top[1], top[2])]:
        solid.face(corners, [(across, along + up) for across, along, up in corners], material)


def coin_heap():
    """Stacks of coins, one coin leaning on them."""
    solid = Solid()
    stacks = (-0.3, -0.1, 7), (0.02, -0.3, 9), (0.0, 0.06, 5), (0.32, -0.08, 4), (0.08, 0.36, 3), (-0.28, 0.26, 3)
    for x, y, count in stacks:
        for coin in range(count):
            with solid.turned(0, (x + 0.012 * (-1) ** coin, y + 0.01 * (coin % 3), 0.062 * coin)):
                solid.tube(0, 0.054, 0.165, 0.165, "metal:#e8a424", "metal:#ffcf4a", 20)
                solid.tube(0.054, 0.058, 0.11, 0.11, "metal:#d8941c", "metal:#f4bc34", 16)
    with solid.turned(45, (0.36, 0.34, 0.17), 72):
        solid.tube(0, 0.05, 0.17, 0.17, "metal:#e8a424", "metal:#ffd65a", 22)
        solid.tube(0.05, 0.056, 0.11, 0.11, "metal:#d8941c", "metal:#f4bc34", 16)
    return draw(solid, 0)


def chest(open="0"):
    """Wood with golden bands; open it shows what is in it."""
    solid = Solid()
    with solid.turned(10):
        solid.box(-0.3, 0.3, -0.45, 0.45, 0, 0.36, "planks:#8a4f26", "smooth:#2a1a10")
        for y in (-0.36, 0.36):
            solid.box(-0.31, 0.31, y - 0.05, y + 0.05, 0, 0.37, GOLD, "smooth:#2a1a10")
        if open == "1":
            solid.tube(0.3, 0.5, 0.32, 0.12, "coins:#ffc53a", sides=14)
            for i, colour in enumerate(("#ff5a7a", "#5ad0ff", "#8aff7a")):
                solid.crystal((0.12 - 0.1 * i, -0.2 + 0.2 * i, 0.5), 0.06, 0.06, 0.1, f"glow:{colour}")
        with solid.turned(0, (-0.3, 0, 0.36), 68 if open == "1" else 0):
            with solid.turned(0, (0.3, 0, 0)):
                _lid(solid)
    return draw(solid, 0)


def _lid(solid):
    """Half a barrel with two bands and a lock."""
    arch = [(0.31 * np.cos(angle), 0.22 * np.sin(angle)) for angle in np.radians(np.linspace(0, 180, 7))]
    for (x0, z0), (x1, z1) in zip(arch, arch[1:]):
        solid.face([(x0, -0.46, z0), (x0, 0.46, z0), (x1, 0.46, z1), (x1, -0.46, z1)],
                   [(0, 0), (0.9, 0), (0.9, 0.2), (0, 0.2)], "planks:#a0622f")
        for y in (-0.36, 0.36):
            low, high = (x0 * 1.04, z0 * 1.05), (x1 * 1.04, z1 * 1.05)
            solid.face([(low[0], y - 0.05, low[1]), (low[0], y + 0.05, low[1]),
                        (high[0], y + 0.05, high[1]), (high[0], y - 0.05, high[1])], [(0, 0)] * 4, GOLD)
        solid.face([(0, 0.46, 0), (x1, 0.46, z1), (x0, 0.46, z0)], [(0, 0)] * 3, "planks:#8a4f26", [(0, 1, 0)] * 3)
    solid.box(0.28, 0.36, -0.08, 0.08, -0.1, 0.1, GOLD)
