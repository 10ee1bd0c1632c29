"""Where resources come from and where they are kept: black iron, gold coins, magic gold."""
import numpy as np

from ..camera import draw
from ..solids import Solid, spot
from .style import BRONZE, DARK_IRON, DARK_WOOD, GOLD, IRON, Style, by_level, middle

COIN, MAGIC, ORE = "coins:#ffc53a", "glow:#a25cff", "rock:#4a4e58"


def _scattered(count, radius, seed):
    """Places with a random number each."""
    random = np.random.default_rng(seed)
    for i in range(count):
        yield *spot(radius * np.sqrt((i + 0.5) / count), i * 2.39996), random.random()


def iron_mine(level="1", phase="0"):
    """A shaft in a rock; a cart comes and goes while it works."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    with solid.turned(0, middle(3), size=1.15):
        _rock_with_ore(solid, level)
        with solid.turned(45, (0.12, 0.12, 0)):                     # looks to the front
            _shaft(solid, style)
            _cart(solid, 0.85 - 0.42 * np.cos(2 * np.pi * phase), "planks:#8a6440" if level < 6 else IRON)
        for place in ((0.95, -0.6), (-0.6, 1.0), (1.05, -0.25), (-0.2, 1.1), (0.75, -0.95))[:1 + level // 2]:
            _ingots(solid, place, 0.05)
        if level >= 4:
            _crane(solid, 0.55, -1.0, style)
        if level >= 3:
            for x, y in ((0.75, 0.0), (0.0, 0.75)):
                with solid.turned(0, (x, y, 0.05)):
                    solid.tube(0, 0.5, 0.035, 0.03, style.trim, sides=6)
                    solid.ball((0, 0, 0.56), 0.08, "glow:#ffcf5a", 8)
        if level >= 7:
            solid.banner(-0.95, 0.95, 0.05, style.cloth, 1.1)
    return draw(solid)


def _rock_with_ore(solid, level):
    rock = by_level(level // 2 + 1, "#a39480", "#a09a8c", "#96969a", "#8a92a6", "#8a829a", "#9c7c66", "#7e8aa0")
    stones = (-0.55, -0.55, 0.85), (-0.85, 0.2, 0.55), (0.2, -0.9, 0.5), (-0.9, -0.85, 0.6), (-0.25, -0.2, 0.5)
    for i, (x, y, size) in enumerate(stones):
        solid.stone((x, y, 0.12 + size * 0.12), size * (0.84 + 0.025 * level), f"rock:{rock}", i + 3, 1.05)
    for x, y, chance in _scattered(4 + level, 0.75, 5):
        place = -0.4 + x * 0.7, -0.4 + y * 0.7, 0.98 + 0.02 * level - 0.5 * np.hypot(x, y)
        ore = "metal:#5b7ab0" if level < 8 else "metal:#8ab0f0"
        solid.crystal(place, 0.08 + 0.05 * chance, 0.1, 0.18 + 0.01 * level, ore)


def _shaft(solid, style):
    """The way into the rock, with rails that lead out."""
    beam = style.trim if style.level > 3 else "logs:#8f683f"
    solid.box(0.1, 0.2, -0.3, 0.3, 0.05, 0.62, "smooth:#14100c")
    for y in (-0.32, 0.32):
        solid.box(0.12, 0.28, y - 0.06, y + 0.06, 0.05, 0.68, beam)
    solid.box(0.1, 0.3, -0.44, 0.44, 0.66, 0.78, beam)
    if style.level >= 5:
        solid.ball((0.28, 0, 0.86), 0.08, GOLD, 8)
    for y in (-0.12, 0.12):
        solid.box(0.25, 1.35, y - 0.015, y + 0.015, 0.05, 0.08, IRON)
    for x in np.arange(0.35, 1.35, 0.16):
        solid.box(x, x + 0.06, -0.18, 0.18, 0.045, 0.06, DARK_WOOD)


def _cart(solid, x, material):
    solid.box(x - 0.17, x + 0.17, -0.14, 0.14, 0.14, 0.34, material, ORE)
    for wheel in (-0.1, 0.1):
        with solid.turned(90, (x + wheel, 0.15, 0.12)):
            solid.barrel(-0.01, 0.02, 0.06, 0.06, DARK_IRON, sides=10)
    solid.stone((x, 0, 0.36), 0.13, "rock:#3f444f", 8)


def _crane(solid, x, y, style):
    """Lifts ore out of the rock."""
    beam = "logs:#8f683f" if style.level < 7 else IRON
    _beam(solid, (x, y, 0.05), (x - 0.1, y - 0.05, 1.25), 0.045, beam)
    _beam(solid, (x - 0.1, y - 0.05, 1.2), (x + 0.35, y + 0.5, 1.3), 0.035, beam)
    _beam(solid, (x - 0.05, y, 0.75), (x + 0.15, y + 0.25, 1.24), 0.025, beam)
    with solid.turned(0, (x + 0.33, y + 0.48, 0)):
        solid.tube(0.62, 1.28, 0.01, 0.01, "smooth:#d8c8a0", sides=4)
        solid.tube(0.5, 0.62, 0.07, 0.1, "planks:#8a6440", ORE, 8)


def _ingots(solid, place, z, material="metal:#59606c"):
    """One on two others."""
    with solid.turned(35, (*place, z)):
        for x, low in ((-0.065, 0), (0.065, 0), (0, 0.07)):
            solid.box(x - 0.055, x + 0.055, -0.11, 0.11, low, low + 0.065, material)


def mint(level="1", phase="0"):
    """A house that strikes coins."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    walls = by_level(level, "planks:#a67a4a", "timber:#d9c39a", "timber:#efe0ba", "timber:#f4e8c8", style.wall)
    with solid.turned(0, middle(3), size=1.28):
        high = 0.7 + 0.04 * level
        solid.box(-1.0, 0.35, -0.95, 0.75, 0.05, 0.2, "stone:#8d8574")
        solid.box(-0.95, 0.3, -0.9, 0.7, 0.2, high, walls)
        with solid.turned(90, (-0.325, -0.1, 0)):
            solid.gable(0.8, 0.625, high, high + 0.55, style.roof if level > 1 else "thatch:#c2a05a", walls, 0.12)
        solid.door(0.3, 0.3, 0.2, 0.28, 0.42)
        solid.window(0.3, -0.45, 0.38, 0.26, 0.22)
        solid.window(-0.7, -0.35, 0.38, 0.2, 0.22)
        with solid.turned(0, (0.32, 0.3, high + 0.02)):                # the sign: a great coin
            solid.barrel(0, 0.06, 0.17, 0.17, GOLD)
        with solid.turned(0, (0.8, -0.55, 0.05)):
            _press(solid, 0.16 * abs(np.sin(np.pi * phase * 2)))
        _chest(solid, 0.65, 0.75, 1.0 + 0.04 * level)
        if level >= 5:
            _chest(solid, -0.35, 1.05, 0.9)
        if level >= 8:
            solid.banner(1.1, 0.1, 0.05, style.cloth, 0.9)
    return draw(solid)


def _press(solid, lifted):
    solid.block(0.2, 0, 0.26, "stone:#7d766a")
    solid.tube(0.42 + lifted, 0.58 + lifted, 0.13, 0.13, IRON, sides=12)
    solid.tube(0.26, 0.29, 0.1, 0.1, GOLD, sides=12)
    for y in (-0.17, 0.17):
        solid.box(-0.03, 0.03, y - 0.03, y + 0.03, 0.26, 0.92, DARK_WOOD)
    solid.box(-0.04, 0.04, -0.2, 0.2, 0.88, 0.96, DARK_WOOD)


def _chest(solid, x, y, size):
    with solid.turned(25, (x, y, 0.05)):
        half = size * 0.2
        solid.box(-half, half, -half * 1.3, half * 1.3, 0, half * 1.1, "planks:#7a4a26", COIN)
        solid.tube(half * 1.0, half * 1.75, half * 0.85, 0.0, COIN, sides=10)
        solid.box(-half * 1.05, half * 1.05, -half * 0.12, half * 0.12, 0, half * 1.12, GOLD)


def magic_drill(level="1", phase="0"):
    """A frame with a drill over a glowing cleft."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    beam = "logs:#b08a58" if level == 1 else "logs:#7a5a3c" if level < 4 else IRON if level < 6 else GOLD
    with solid.turned(0, middle(3), size=1.2):
        solid.tube(0.06, 0.24, 0.62, 0.5, "rock:#5c5468", "glow:#8a3cff", sides=10)
        for i in range(5 + level // 2):
            place = *spot(0.75 + 0.35 * (i % 3) / 2, i * 2.4 + 1), 0.12
            solid.crystal(place, 0.08 + 0.004 * level, 0.08, 0.26 + 0.015 * level, MAGIC)
        high = 1.35 + 0.04 * level
        _drill_frame(solid, high, beam)
        solid.tube(high, high + 0.1, 0.2, 0.2, style.trim, sides=10)
        with solid.turned(360 * phase):
            _drill(solid, 0.3 + 0.16 * np.sin(2 * np.pi * phase), high, BRONZE if level < 8 else GOLD)
        with solid.turned(0, (0, 0, high + 0.1)):
            with solid.turned(45 + 360 * phase):
                solid.box(-0.3, 0.3, -0.04, 0.04, 0.02, 0.07, beam)
                solid.box(-0.04, 0.04, -0.3, 0.3, 0.02, 0.07, beam)
        for place in ((1.0, -0.35), (-0.35, 1.0))[:by_level(level, 1, 1, 2)]:
            _ingots(solid, place, 0.06, "metal:#9a5ae0")
    return draw(solid)


def _drill_frame(solid, high, beam):
    """Four legs that lean together, with two rings of bars around them."""
    corners = [np.pi / 4 + i * np.pi / 2 for i in range(5)]
    for corner in corners[:4]:
        _beam(solid, (*spot(0.72, corner), 0.06), (*spot(0.14, corner), high), 0.05, beam)
    for z in (0.55, 0.95):
        out = 0.72 - 0.58 * z / high
        for corner, following in zip(corners, corners[1:]):
            _beam(solid, (*spot(out, corner), z), (*spot(out, following), z), 0.03, beam)


def _drill(solid, tip, high, material):
    solid.tube(0.32 + tip, high, 0.045, 0.045, IRON, sides=8)
    for i in range(4):
        solid.tube(tip + i * 0.09, tip + (i + 1) * 0.09, 0.03 + 0.03 * i, 0.07 + 0.03 * i, material, sides=7)


def _beam(solid, start, end, thick, material):
    """A bar between two points."""
    with solid.towards(start, end) as length:
        solid.box(0, length, -thick, thick, -thick, thick, material)


def _fill(phase):
    """The five pictures of a storage go from nearly empty to heaped."""
    return round(float(phase) * 5)


def iron_store(level="1", phase="0"):
    """An open shed with stacked bars of black iron."""
    style, solid, fill = Style(level), Solid(), _fill(phase)
    level = style.level
    with solid.turned(0, middle(3), size=1.18):
        for x, y in ((-1.05, -1.05), (1.05, -1.05), (-1.05, 1.05), (1.05, 1.05)):
            with solid.turned(0, (x, y, 0.08)):
                half, material = (0.13, style.wall) if level > 2 else (0.09, "logs:#8f683f")
                solid.block(half, 0, 0.62 + 0.02 * level, material)
                if level >= 5:
                    solid.roof(0.13, 0.62 + 0.02 * level, 0.86 + 0.02 * level, style.trim, 0.03)
        for side, thick, high in ((-1.05, 0.07, 0.5 + 0.02 * level), (1.05, 0.05, 0.26)):   # low in front: one sees in
            solid.box(side - thick, side + thick, -1.0, 1.0, 0.08, high, style.wall)
            solid.box(-1.0, 1.0, side - thick, side + thick, 0.08, high, style.wall)
        for layer in range(fill + 1):
            _bars(solid, layer)
        if level >= 8:
            solid.banner(-1.05, -1.05, 0.7, style.cloth, 0.9)
    return draw(solid)


def _bars(solid, layer):
    """Side by side, in every second layer across."""
    half, low = 0.86 - 0.13 * layer, 0.08 + 0.15 * layer
    count = max(2, int(half * 2 / 0.26))
    for i in range(count):
        middle_of_bar, wide = -half + (i + 0.5) * 2 * half / count, half / count * 0.7
        across, along = (middle_of_bar - wide, middle_of_bar + wide), (-half, half)
        sides = (*across, *along) if layer % 2 else (*along, *across)
        solid.box(*sides, low, low + 0.14, ("metal:#4a5262", "metal:#727e94")[(i + layer) % 2])


def coin_store(level="1", phase="0"):
    """A round vault of which one sees how full it is."""
    style, solid, fill = Style(level), Solid(), _fill(phase)
    level = style.level
    wall = "planks:#a67a4a" if level < 3 else style.wall
    with solid.turned(0, middle(3), size=1.12):
        high = 0.6 + 0.02 * level
        solid.tube(0.1, high, 1.08, 1.12, wall, "smooth:#3a2a1a", sides=20)
        for z in (0.2, high - 0.1):
            solid.tube(z, z + 0.07, 1.13, 1.14, IRON if level < 6 else GOLD, "smooth:#3a2a1a", sides=20)
        solid.tube(high, high + 0.05, 1.16, 1.16, style.trim, "smooth:#2a1c10", sides=20)
        _coins(solid, high + 0.055, fill)
        if level >= 4:
            for i in range(4):
                with solid.turned(i * 90 + 45):
                    solid.box(1.08, 1.26, -0.09, 0.09, 0.1, high + 0.12, style.trim)
        if level >= 8:
            for i in range(4):
                solid.ball((*spot(1.17, np.radians(i * 90 + 45)), high + 0.2), 0.08, GOLD, 8)
    return draw(solid)


def _coins(solid, z, fill):
    """A heap, with single coins that lie on it."""
    reach, high, count = ((0.35, 0.1, 3), (0.62, 0.2, 5), (0.86, 0.32, 8), (1.0, 0.46, 11), (1.02, 0.66, 14))[fill]
    solid.tube(z, z + high * 0.55, reach, reach * 0.62, COIN, sides=20)
    solid.tube(z + high * 0.55, z + high, reach * 0.62, 0.04, COIN, sides=20)
    for x, y, chance in _scattered(count, reach * 0.8, 3):
        place = x, y, z + high * (1 - np.hypot(x, y) / reach) * 0.85
        with solid.turned(chance * 360, place, pitch=30 + 40 * chance):
            solid.barrel(0, 0.03, 0.085, 0.085, "metal:#ffc94a", sides=10)


def magic_store(level="1", phase="0"):
    """A great glass with glowing metal, held by a frame."""
    style, solid, fill = Style(level), Solid(), _fill(phase)
    level = style.level
    with solid.turned(0, middle(3), size=1.18):
        solid.tube(0.12, 0.34, 0.98, 0.9, style.wall if level > 1 else "planks:#7a5a3c", sides=8)
        solid.tube(0.34, 0.42, 0.96, 0.96, style.trim, sides=8)
        level_top = 0.42 + [0.12, 0.3, 0.5, 0.7, 0.88][fill]
        solid.tube(0.42, level_top, 0.74, 0.8, "glow:#9a4cff", "glow:#d8a0ff", sides=20)
        solid.tube(level_top, 1.36, 0.8, 0.76, "smooth:#cbbfe2", "smooth:#8a7aa8", sides=20)
        solid.tube(1.36, 1.46, 0.88, 0.84, style.trim, sides=20)
        solid.tube(1.46, 1.72, 0.8, 0.2, BRONZE if level < 6 else GOLD, sides=20)
        solid.ball((0, 0, 1.8), 0.12, MAGIC, 10)
        for i in range(4 if level < 6 else 8):
            with solid.turned(i * (90 if level < 6 else 45) + 22):
                solid.box(0.76, 0.9, -0.05, 0.05, 0.34, 1.4, style.trim if level > 2 else IRON)
        for i in range(3 + level // 3):
            solid.crystal((*spot(1.12, 0.2 + i * 0.65), 0.2), 0.07, 0.1, 0.2, MAGIC)
    return draw(solid)
