"""Where resources come from and where they are kept: black iron, gold coins, magic gold."""
import numpy as np

from ..camera import draw
from ..solids import Solid
from .style import *

COIN, MAGIC, ORE = "coins:#ffc53a", "glow:#a25cff", "rock:#4a4e58"


def _scattered(count, radius, seed):
    random = np.random.default_rng(seed)
    for i in range(count):
        a, r = i * 2.39996, radius * np.sqrt((i + 0.5) / count)
        yield r * np.cos(a), r * np.sin(a), random.random()


def iron_mine(level="1", phase="0"):
    """A shaft in a rock; a cart comes and goes while it works."""
    style, solid, phase = Style(level), Solid(), float(phase)
    n = style.level
    rock = "rock:" + ["#a39480", "#a09a8c", "#96969a", "#8a92a6", "#8a829a", "#9c7c66", "#7e8aa0"][min(6, n // 2)]
    with solid.turned(0, middle(3), size=1.15):
        for i, (x, y, size) in enumerate(((-0.55, -0.55, 0.85), (-0.85, 0.2, 0.55), (0.2, -0.9, 0.5), (-0.9, -0.85, 0.6), (-0.25, -0.2, 0.5))):
            solid.stone((x, y, 0.12 + size * 0.12), size * (0.84 + 0.025 * n), rock, i + 3, 1.05)
        for x, y, t in _scattered(4 + n, 0.75, 5):                # ore in the rock
            high = 0.98 + 0.02 * n - 0.5 * np.hypot(x, y)
            solid.crystal((-0.4 + x * 0.7, -0.4 + y * 0.7, high), 0.08 + 0.05 * t, 0.1, 0.18 + 0.01 * n, "metal:#5b7ab0" if n < 8 else "metal:#8ab0f0")
        with solid.turned(45, (0.12, 0.12, 0)):                    # the gate looks to the front
            solid.box(0.1, 0.2, -0.3, 0.3, 0.05, 0.62, "smooth:#14100c")
            for y in (-0.32, 0.32):
                solid.box(0.12, 0.28, y - 0.06, y + 0.06, 0.05, 0.68, style.trim if n > 3 else "logs:#8f683f")
            solid.box(0.1, 0.3, -0.44, 0.44, 0.66, 0.78, style.trim if n > 3 else "logs:#8f683f")
            if n >= 5:
                solid.ball((0.28, 0, 0.86), 0.08, GOLD, 8)
            for y in (-0.12, 0.12):
                solid.box(0.25, 1.35, y - 0.015, y + 0.015, 0.05, 0.08, IRON)
            for x in np.arange(0.35, 1.35, 0.16):
                solid.box(x, x + 0.06, -0.18, 0.18, 0.045, 0.06, DARK_WOOD)
            x = 0.85 - 0.42 * np.cos(2 * np.pi * phase)
            solid.box(x - 0.17, x + 0.17, -0.14, 0.14, 0.14, 0.34, "planks:#8a6440" if n < 6 else IRON, ORE)
            for dx, dy in ((-0.1, 0.15), (0.1, 0.15)):
                with solid.turned(90, (x + dx, dy, 0.12)):
                    solid.barrel(-0.01, 0.02, 0.06, 0.06, DARK_IRON, sides=10)
            solid.stone((x, 0, 0.36), 0.13, "rock:#3f444f", 8)
        for i in range(min(1 + n // 2, 5)):
            _ingots(solid, ((0.95, -0.6), (-0.6, 1.0), (1.05, -0.25), (-0.2, 1.1), (0.75, -0.95))[i], 0.05, 3)
        if n >= 4:
            _crane(solid, 0.55, -1.0, style)
        if n >= 3:
            for x, y in ((0.75, 0.0), (0.0, 0.75)):
                with solid.turned(0, (x, y, 0.05)):
                    solid.tube(0, 0.5, 0.035, 0.03, style.trim, sides=6)
                    solid.ball((0, 0, 0.56), 0.08, "glow:#ffcf5a", 8)
        if n >= 7:
            solid.banner(-0.95, 0.95, 0.05, style.cloth, 1.1)
    return draw(solid)


def _crane(solid, x, y, style):
    """Lifts ore out of the rock."""
    beam = "logs:#8f683f" if style.level < 7 else IRON
    _beam(solid, np.array([x, y, 0.05]), np.array([x - 0.1, y - 0.05, 1.25]), 0.045, beam)
    _beam(solid, np.array([x - 0.1, y - 0.05, 1.2]), np.array([x + 0.35, y + 0.5, 1.3]), 0.035, beam)
    _beam(solid, np.array([x - 0.05, y, 0.75]), np.array([x + 0.15, y + 0.25, 1.24]), 0.025, beam)
    with solid.turned(0, (x + 0.33, y + 0.48, 0)):
        solid.tube(0.62, 1.28, 0.01, 0.01, "smooth:#d8c8a0", sides=4)
        solid.tube(0.5, 0.62, 0.07, 0.1, "planks:#8a6440", ORE, 8)


def _ingots(solid, place, z, count, material="metal:#59606c"):
    for i in range(count):
        with solid.turned(35, (place[0], place[1], z)):
            x = (i % 2) * 0.13 - 0.065 if i < 2 else 0
            solid.box(x - 0.055, x + 0.055, -0.11, 0.11, 0.07 * (i // 2), 0.07 * (i // 2) + 0.065, material)


def mint(level="1", phase="0"):
    """A house that strikes coins."""
    style, solid, phase = Style(level), Solid(), float(phase)
    n = style.level
    walls = {1: "planks:#a67a4a", 2: "timber:#d9c39a", 3: "timber:#efe0ba", 4: "timber:#f4e8c8"}.get(n, style.wall)
    with solid.turned(0, middle(3), size=1.28):
        high = 0.7 + 0.04 * n
        solid.box(-1.0, 0.35, -0.95, 0.75, 0.05, 0.2, "stone:#8d8574")
        solid.box(-0.95, 0.3, -0.9, 0.7, 0.2, high, walls)
        with solid.turned(90, (-0.325, -0.1, 0)):
            solid.gable(0.8, 0.625, high, high + 0.55, style.roof if n > 1 else "thatch:#c2a05a", walls, 0.12)
        solid.door(0.3, 0.3, 0.2, 0.28, 0.42)
        solid.window(0.3, -0.45, 0.38, 0.26, 0.22)
        solid.window(-0.7, -0.35, 0.38, 0.2, 0.22)
        with solid.turned(0, (0.32, 0.3, high + 0.02)):                # the sign: a great coin
            solid.barrel(0, 0.06, 0.17, 0.17, GOLD)
        with solid.turned(0, (0.8, -0.55, 0.05)):                       # the press
            solid.block(0.2, 0, 0.26, "stone:#7d766a")
            drop = 0.16 * abs(np.sin(np.pi * phase * 2))
            solid.tube(0.42 + drop, 0.58 + drop, 0.13, 0.13, IRON, sides=12)
            solid.tube(0.26, 0.29, 0.1, 0.1, GOLD, sides=12)
            for y in (-0.17, 0.17):
                solid.box(-0.03, 0.03, y - 0.03, y + 0.03, 0.26, 0.92, DARK_WOOD)
            solid.box(-0.04, 0.04, -0.2, 0.2, 0.88, 0.96, DARK_WOOD)
        _chest(solid, 0.65, 0.75, 1.0 + 0.04 * n)
        if n >= 5:
            _chest(solid, -0.35, 1.05, 0.9)
        if n >= 8:
            solid.banner(1.1, 0.1, 0.05, style.cloth, 0.9)
    return draw(solid)


def _chest(solid, x, y, size):
    with solid.turned(25, (x, y, 0.05)):
        s = size * 0.2
        solid.box(-s, s, -s * 1.3, s * 1.3, 0, s * 1.1, "planks:#7a4a26", COIN)
        solid.tube(s * 1.0, s * 1.75, s * 0.85, 0.0, COIN, sides=10)
        solid.box(-s * 1.05, s * 1.05, -s * 0.12, s * 0.12, 0, s * 1.12, GOLD)


def magic_drill(level="1", phase="0"):
    """A frame with a drill over a glowing cleft."""
    style, solid, phase = Style(level), Solid(), float(phase)
    n = style.level
    beam = "logs:#b08a58" if n == 1 else "logs:#7a5a3c" if n < 4 else IRON if n < 6 else GOLD
    with solid.turned(0, middle(3), size=1.2):
        solid.tube(0.06, 0.24, 0.62, 0.5, "rock:#5c5468", "glow:#8a3cff", sides=10)
        for i in range(5 + n // 2):
            a = i * 2.4 + 1
            r = 0.75 + 0.35 * (i % 3) / 2
            solid.crystal((r * np.cos(a), r * np.sin(a), 0.12), 0.08 + 0.004 * n, 0.08, 0.26 + 0.015 * n, MAGIC)
        high = 1.35 + 0.04 * n
        for i in range(4):
            a = np.pi / 4 + i * np.pi / 2
            foot, top = np.array([0.72 * np.cos(a), 0.72 * np.sin(a), 0.06]), np.array([0.14 * np.cos(a), 0.14 * np.sin(a), high])
            _beam(solid, foot, top, 0.05, beam)
        for z in (0.55, 0.95):
            r = 0.72 - 0.58 * z / high
            for i in range(4):
                a, b = np.pi / 4 + i * np.pi / 2, np.pi / 4 + (i + 1) * np.pi / 2
                _beam(solid, np.array([r * np.cos(a), r * np.sin(a), z]), np.array([r * np.cos(b), r * np.sin(b), z]), 0.03, beam)
        solid.tube(high, high + 0.1, 0.2, 0.2, style.trim, sides=10)
        dip = 0.16 * np.sin(2 * np.pi * phase)
        with solid.turned(360 * phase):
            solid.tube(0.62 + dip, high, 0.045, 0.045, IRON, sides=8)
            for i in range(4):
                solid.tube(0.3 + dip + i * 0.09, 0.39 + dip + i * 0.09, 0.03 + 0.03 * i, 0.07 + 0.03 * i, BRONZE if n < 8 else GOLD, sides=7)
        with solid.turned(0, (0, 0, high + 0.1)):
            with solid.turned(45 + 360 * phase):
                solid.box(-0.3, 0.3, -0.04, 0.04, 0.02, 0.07, beam)
                solid.box(-0.04, 0.04, -0.3, 0.3, 0.02, 0.07, beam)
        _ingots(solid, (1.0, -0.35), 0.06, 3, "metal:#9a5ae0")
        if n >= 3:
            _ingots(solid, (-0.35, 1.0), 0.06, 3, "metal:#9a5ae0")
    return draw(solid)


def _beam(solid, start, end, thick, material):
    """A bar between two points."""
    along = end - start
    length = np.linalg.norm(along)
    turn = np.degrees(np.arctan2(along[1], along[0]))
    pitch = np.degrees(np.arcsin(along[2] / length))
    with solid.turned(turn, start, pitch):
        solid.box(0, length, -thick, thick, -thick, thick, material)


def _fill(phase):
    """The five pictures of a storage go from nearly empty to heaped."""
    return round(float(phase) * 5)


def iron_store(level="1", phase="0"):
    """An open shed with stacked bars of black iron."""
    style, solid, fill = Style(level), Solid(), _fill(phase)
    n = style.level
    with solid.turned(0, middle(3), size=1.18):
        for x, y in ((-1.05, -1.05), (1.05, -1.05), (-1.05, 1.05), (1.05, 1.05)):
            with solid.turned(0, (x, y, 0.08)):
                solid.block(0.13 if n > 2 else 0.09, 0, 0.62 + 0.02 * n, style.wall if n > 2 else "logs:#8f683f")
                if n >= 5:
                    solid.roof(0.13, 0.62 + 0.02 * n, 0.86 + 0.02 * n, style.trim, 0.03)
        for side in (-1.05,):                                          # a back wall on two sides keeps the view open
            solid.box(side - 0.07, side + 0.07, -1.0, 1.0, 0.08, 0.5 + 0.02 * n, style.wall)
            solid.box(-1.0, 1.0, side - 0.07, side + 0.07, 0.08, 0.5 + 0.02 * n, style.wall)
        for side in (1.05,):
            solid.box(side - 0.05, side + 0.05, -1.0, 1.0, 0.08, 0.26, style.wall)
            solid.box(-1.0, 1.0, side - 0.05, side + 0.05, 0.08, 0.26, style.wall)
        layers = fill + 1
        for layer in range(layers):
            half = 0.86 - 0.13 * layer
            count = max(2, int(half * 2 / 0.26))
            for i in range(count):
                place = -half + (i + 0.5) * 2 * half / count
                wide = half / count * 0.7
                box = (place - wide, place + wide, -half, half) if layer % 2 else (-half, half, place - wide, place + wide)
                solid.box(*box, 0.08 + 0.15 * layer, 0.08 + 0.15 * layer + 0.14, ("metal:#4a5262", "metal:#727e94")[(i + layer) % 2])
        if n >= 8:
            solid.banner(-1.05, -1.05, 0.7, style.cloth, 0.9)
    return draw(solid)


def coin_store(level="1", phase="0"):
    """A round vault of which one sees how full it is."""
    style, solid, fill = Style(level), Solid(), _fill(phase)
    n = style.level
    wall = "planks:#a67a4a" if n < 3 else style.wall
    with solid.turned(0, middle(3), size=1.12):
        high = 0.6 + 0.02 * n
        solid.tube(0.1, high, 1.08, 1.12, wall, "smooth:#3a2a1a", sides=20)
        for z in (0.2, high - 0.1):
            solid.tube(z, z + 0.07, 1.13, 1.14, IRON if n < 6 else GOLD, "smooth:#3a2a1a", sides=20)
        solid.tube(high, high + 0.05, 1.16, 1.16, style.trim, "smooth:#2a1c10", sides=20)
        top = high + 0.055
        reach = [0.35, 0.62, 0.86, 1.0, 1.02][fill]
        heap = [0.1, 0.2, 0.32, 0.46, 0.66][fill]
        solid.tube(top, top + heap * 0.55, reach, reach * 0.62, COIN, sides=20)
        solid.tube(top + heap * 0.55, top + heap, reach * 0.62, 0.04, COIN, sides=20)
        for x, y, t in _scattered([3, 5, 8, 11, 14][fill], reach * 0.8, 3):
            z = top + heap * (1 - np.hypot(x, y) / reach) * 0.85
            with solid.turned(t * 360, (x, y, z), pitch=30 + 40 * t):
                solid.barrel(0, 0.03, 0.085, 0.085, "metal:#ffc94a", sides=10)
        if n >= 4:
            for i in range(4):
                with solid.turned(i * 90 + 45):
                    solid.box(1.08, 1.26, -0.09, 0.09, 0.1, high + 0.12, style.trim)
        if n >= 8:
            for i in range(4):
                a = np.radians(i * 90 + 45)
                solid.ball((1.17 * np.cos(a), 1.17 * np.sin(a), high + 0.2), 0.08, GOLD, 8)
    return draw(solid)


def magic_store(level="1", phase="0"):
    """A great glass with glowing metal, held by a frame."""
    style, solid, fill = Style(level), Solid(), _fill(phase)
    n = style.level
    with solid.turned(0, middle(3), size=1.18):
        solid.tube(0.12, 0.34, 0.98, 0.9, style.wall if n > 1 else "planks:#7a5a3c", sides=8)
        solid.tube(0.34, 0.42, 0.96, 0.96, style.trim, sides=8)
        level_top = 0.42 + [0.12, 0.3, 0.5, 0.7, 0.88][fill]
        solid.tube(0.42, level_top, 0.74, 0.8, "glow:#9a4cff", "glow:#d8a0ff", sides=20)
        solid.tube(level_top, 1.36, 0.8, 0.76, "smooth:#cbbfe2", "smooth:#8a7aa8", sides=20)
        solid.tube(1.36, 1.46, 0.88, 0.84, style.trim, sides=20)
        solid.tube(1.46, 1.72, 0.8, 0.2, BRONZE if n < 6 else GOLD, sides=20)
        solid.ball((0, 0, 1.8), 0.12, MAGIC, 10)
        for i in range(4 if n < 6 else 8):
            with solid.turned(i * (90 if n < 6 else 45) + 22):
                solid.box(0.76, 0.9, -0.05, 0.05, 0.34, 1.4, style.trim if n > 2 else IRON)
        for i in range(3 + n // 3):
            a = 0.2 + i * 0.65
            solid.crystal((1.12 * np.cos(a), 1.12 * np.sin(a), 0.2), 0.07, 0.1, 0.2, MAGIC)
    return draw(solid)
