"""Things that stand beside or under buildings."""
import numpy as np

from ..camera import draw
from ..solids import Solid
from .style import *


def flag(colour="#c8372d", height="1.4"):
    solid = Solid()
    solid.banner(0, 0, 0, colour, float(height))
    return draw(solid)


def fence(cells="3"):
    """Scaffolding around a plot that is being built on."""
    solid, n = Solid(), float(cells)
    half = n / 2 - 0.08
    posts = int(n * 2) + 1
    with solid.turned(0, middle(n)):
        for t in np.linspace(-half, half, posts):
            for x, y in ((t, half), (half, t)):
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
    solid, s = Solid(), float(size)
    with solid.turned(0, middle(float(cells))):
        for i, (x, y, part) in enumerate(((0, 0, 1), (0.75, 0.35, 0.55), (-0.3, 0.8, 0.45))):
            solid.stone((x * s, y * s, part * s * 0.3), part * s, f"rock:{colour}", int(seed) + i)
        if moss != "0":
            solid.stone((-0.1 * s, -0.1 * s, s * 0.62), s * 0.55, "rock:#6f9a44", int(seed) + 5, 0.5)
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
        z, r = 0.2 + i * 0.22, 0.46 + 0.03 * (seed % 3) - 0.07 * i
        needles = f"leaves:{_shaded(leaf or '#3a784a', 0.86 + 0.08 * i)}"
        solid.tube(z + 0.04, z + 0.42, r * 0.8, 0.02, needles, sides=14)
        for bough in range(11 - i):
            with solid.turned(360 * bough / (11 - i) + i * 31 + seed * 17, (0, 0, z + 0.26), -34):
                solid.barrel(r * 0.3, r * 1.3, 0.12 - 0.008 * i, 0.025, needles, sides=8)


def _palm(solid, seed, leaf):
    for i in range(6):
        with solid.turned(0, (0.05 * i, 0, 0)):
            solid.tube(i * 0.2, (i + 1.05) * 0.2, 0.07, 0.06, "logs:#a07c4c", sides=8)
    for i in range(8):
        with solid.turned(i * 45 + 10 * seed, (0.3, 0, 1.25)):
            for j, (pitch, x, z) in enumerate(((20, 0, 0), (-18, 0.24, 0.09), (-52, 0.46, 0.02))):
                with solid.turned(0, (x, 0, z), pitch):
                    solid.box(0, 0.27, -0.075, 0.075, -0.012, 0.012, f"rock:{_shaded(leaf or '#6aa83c', 1 - 0.08 * j)}")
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
        a, out = i * 2.4 + random.random(), np.sqrt(1 - up * up)
        place = np.array([out * np.cos(a), out * np.sin(a), up * 0.9]) * radius * random.uniform(0.62, 0.8)
        solid.ball(centre + place, radius * random.uniform(0.3, 0.42), f"leaves:{_shaded(leaf, 0.94 + 0.2 * round(up * 3) / 3)}", 10, 0.85)


TREES = {"oak": _oak, "pine": _pine, "palm": _palm, "dead": _dead}


def _shaded(colour, factor):
    numbers = [min(255, int(int(colour[i:i + 2], 16) * factor)) for i in (1, 3, 5)]
    return "#{:02x}{:02x}{:02x}".format(*numbers)


def bush(seed="1", leaf="#5f9a3a", berries="#d8402c", cells="1"):
    solid = Solid()
    with solid.turned(0, middle(float(cells))):
        _crown(solid, (0, 0, 0.16), 0.34, leaf, np.random.default_rng(int(seed)), 16)
        for i in range(9):
            a = i * 2.4 + int(seed)
            solid.ball((0.33 * np.cos(a), 0.33 * np.sin(a), 0.24 + 0.05 * (i % 3)), 0.04, f"smooth:{berries}", 6)
    return draw(solid)


def flowers(seed="1", petals="#ff8ab0,#ffd34a,#fff3e0", leaf="#5f9a3a", cells="1"):
    solid, colours = Solid(), petals.split(",")
    with solid.turned(0, middle(float(cells))):
        for i in range(11):
            a, r = i * 2.4 + int(seed), 0.36 * np.sqrt((i + 0.5) / 11)
            x, y, high = r * np.cos(a), r * np.sin(a), 0.16 + 0.05 * (i % 4)
            with solid.turned(0, (x, y, 0)):
                solid.tube(0, high, 0.014, 0.012, f"smooth:{leaf}", sides=5)
                solid.tube(0, 0.07, 0.07, 0.01, f"rock:{leaf}", sides=6)
                solid.ball((0, 0, high), 0.055, f"smooth:{colours[i % len(colours)]}", 7, 0.6)
                solid.ball((0.01, 0.01, high + 0.025), 0.022, "smooth:#ffd34a", 6)
    return draw(solid)


def bones(seed="1", cells="1", size="1"):
    """Ribs that stick out of the ground."""
    solid, s = Solid(), float(size)
    with solid.turned(0, middle(float(cells))):
        with solid.turned(int(seed) * 40):
            for i in range(4):
                for side in (-1, 1):
                    for j, (pitch, y, z) in enumerate(((78, 0.26, 0), (100, 0.2, 0.28), (135, 0.24, 0.5))):
                        with solid.turned(90 * side, ((i * 0.2 - 0.3) * s, y * side * s, z * s), pitch):
                            solid.barrel(0, 0.3 * s * (1 - 0.1 * i), 0.035 * s, 0.028 * s, "smooth:#eae0c8", sides=6)
            solid.ball((0.45 * s, 0, 0.1 * s), 0.15 * s, "smooth:#eae0c8", 9, 0.8)
    return draw(solid)


def cactus(seed="1", cells="1", size="1"):
    solid, s = Solid(), float(size)
    with solid.turned(0, middle(float(cells))):
        solid.tube(0, 0.85 * s, 0.1 * s, 0.09 * s, "logs:#5f9a4a", sides=9)
        solid.ball((0, 0, 0.85 * s), 0.09 * s, "logs:#5f9a4a", 8)
        for i, z in enumerate((0.35, 0.5)):
            with solid.turned(i * 180 + int(seed) * 30, (0, 0, z * s)):
                solid.barrel(0, 0.26 * s, 0.055 * s, 0.055 * s, "logs:#5f9a4a", sides=8)
                with solid.turned(0, (0.26 * s, 0, 0)):
                    solid.tube(-0.03, 0.24 * s, 0.055 * s, 0.045 * s, "logs:#5f9a4a", sides=8)
        solid.ball((0, 0, 0.95 * s), 0.05 * s, "smooth:#ff6a9a", 6)
    return draw(solid)


def pit():
    solid = Solid()
    with solid.turned(0, middle(1)):
        solid.tube(0, 0.05, 0.42, 0.34, "rock:#9a7a4c", "smooth:#3a2a18", 14)
        for i in range(7):
            solid.stone((0.38 * np.cos(i * 0.9), 0.38 * np.sin(i * 0.9), 0.03), 0.08, "rock:#a5854f", i)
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


def ingots(colour="#59606c", count="3", light="0", size="1"):
    """Bars of metal on top of each other; with light they glow."""
    solid = Solid()
    material = f"glow:{colour}" if light == "1" else f"metal:{colour}"
    with solid.turned(-14, (0, 0, 0), 0, float(size)):
        for x, z in ((-0.22, 0), (0.22, 0), (0, 0.21))[:int(count)] if count != "1" else ((0, 0),):
            _bar(solid, x, z, material)
    return draw(solid, 0)


def _bar(solid, x, z, material):
    """Narrower above than below."""
    low, high, long, top = 0.18, 0.12, 0.38, 0.31
    corners = {(a, b, h): (x + a * (high if h else low), b * (top if h else long), z + (0.19 if h else 0)) for a in (-1, 1) for b in (-1, 1) for h in (0, 1)}
    for keys in (((1, -1, 0), (1, 1, 0), (1, 1, 1), (1, -1, 1)), ((1, 1, 0), (-1, 1, 0), (-1, 1, 1), (1, 1, 1)),
                 ((-1, 1, 0), (-1, -1, 0), (-1, -1, 1), (-1, 1, 1)), ((-1, -1, 1), (1, -1, 1), (1, 1, 1), (-1, 1, 1))):
        points = [corners[k] for k in keys]
        solid.face(points, [(p[0], p[1] + p[2]) for p in points], material)


def coin_heap(size="1"):
    """Stacks of coins, one coin leaning on them."""
    solid = Solid()
    with solid.turned(0, (0, 0, 0), 0, float(size)):
        for x, y, count in ((-0.3, -0.1, 7), (0.02, -0.3, 9), (0.0, 0.06, 5), (0.32, -0.08, 4), (0.08, 0.36, 3), (-0.28, 0.26, 3)):
            for k in range(count):
                with solid.turned(0, (x + 0.012 * (-1) ** k, y + 0.01 * (k % 3), 0.062 * k)):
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
        lid = (-0.3, 0.36, 68) if open == "1" else (-0.3, 0.36, 0)
        if open == "1":
            solid.tube(0.3, 0.5, 0.32, 0.12, "coins:#ffc53a", sides=14)
            for i, colour in enumerate(("#ff5a7a", "#5ad0ff", "#8aff7a")):
                solid.crystal((0.12 - 0.1 * i, -0.2 + 0.2 * i, 0.5), 0.06, 0.06, 0.1, f"glow:{colour}")
        with solid.turned(0, (lid[0], 0, lid[1]), lid[2]):
            with solid.turned(0, (0.3, 0, 0)):
                for a in np.linspace(0, 180, 7)[:-1]:
                    b = a + 30
                    (xa, za), (xb, zb) = ((0.31 * np.cos(np.radians(t)), 0.22 * np.sin(np.radians(t))) for t in (a, b))
                    solid.face([(xa, -0.46, za), (xa, 0.46, za), (xb, 0.46, zb), (xb, -0.46, zb)], [(0, 0), (0.9, 0), (0.9, 0.2), (0, 0.2)], "planks:#a0622f")
                    for y in (-0.36, 0.36):
                        solid.face([(xa * 1.04, y - 0.05, za * 1.05), (xa * 1.04, y + 0.05, za * 1.05), (xb * 1.04, y + 0.05, zb * 1.05), (xb * 1.04, y - 0.05, zb * 1.05)], [(0, 0)] * 4, GOLD)
                    solid.face([(0, 0.46, 0), (xb, 0.46, zb), (xa, 0.46, za)], [(0, 0)] * 3, "planks:#8a4f26", [(0, 1, 0)] * 3)
                solid.box(0.28, 0.36, -0.08, 0.08, -0.1, 0.1, GOLD)
    return draw(solid, 0)
