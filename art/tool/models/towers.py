"""Towers that don't turn. They fill their plot by width alone: crews and shots start at heights that the game knows."""
import numpy as np

from ..camera import draw
from ..solids import Solid, spot
from .style import (BRONZE, DARK_IRON, DARK_WOOD, GOLD, IRON, PALE_WOOD, WOOD, Style, by_level, footing,
                    middle)


def _keep(solid, style, half, z0, z1):
    """A square tower body with corner posts or buttresses."""
    solid.block(half, z0, z1, style.wall)
    post = 0.09
    for x, y in ((-1, -1), (1, -1), (-1, 1), (1, 1)):
        cx, cy = x * half, y * half
        solid.box(cx - post, cx + post, cy - post, cy + post, z0, z1, style.trim if style.level != 5 else style.wall)
    if style.level >= 3:
        solid.box(half, half + 0.012, -0.08, 0.08, z0 + (z1 - z0) * 0.5, z0 + (z1 - z0) * 0.72, "smooth:#1c1712")
        solid.box(-0.08, 0.08, half, half + 0.012, z0 + (z1 - z0) * 0.5, z0 + (z1 - z0) * 0.72, "smooth:#1c1712")
    if style.level >= 4:
        for turn in (0, 90):
            with solid.turned(turn):
                _hanging(solid, half, z0 + (z1 - z0) * 0.42, style)


def _scaffold(solid, style, half, z0, z1):
    """Four posts with braces and a ladder."""
    for x, y in ((-1, -1), (1, -1), (-1, 1), (1, 1)):
        with solid.turned(0, (x * half, y * half, 0)):
            solid.tube(z0, z1, 0.085, 0.07, "logs:#8a6238", sides=8)
    braces = 2 if style.level == 1 else 3
    for turn in (0, 90, 180, 270):
        with solid.turned(turn):
            for i in range(braces):
                low, high = z0 + 0.1 + i * (z1 - z0) / braces, z0 + (i + 1) * (z1 - z0) / braces - 0.05
                side, pitch = 1 if i % 2 else -1, np.degrees(np.arctan2(high - low, 2 * half))
                with solid.turned(90 * side, (half, -half * side, low), pitch):
                    solid.box(0, np.hypot(high - low, 2 * half), -0.035, 0.035, -0.035, 0.035, WOOD)
    if style.level == 2:
        solid.block(half - 0.02, z0, z0 + 0.5, "planks:#a67a4a")
    for y in (-0.12, 0.12):
        solid.box(half + 0.1, half + 0.14, y - 0.02, y + 0.02, z0, z1, PALE_WOOD)
    for z in np.arange(z0 + 0.12, z1, 0.16):
        solid.box(half + 0.1, half + 0.14, -0.12, 0.12, z, z + 0.035, PALE_WOOD)


def _hanging(solid, half, top, style):
    """A cloth with a point, on the side that looks down-right (and its neighbour)."""
    x, low, cloth, normal = half + 0.03, top - 0.42, f"smooth:{style.cloth}", (0.8, 0.2, 0.5)
    solid.face([(x, -0.13, top), (x, 0.13, top), (x, 0.13, low), (x, 0, low - 0.1)],
               [(0, 0), (.2, 0), (.2, .4), (.1, .5)], cloth, [normal] * 4)
    solid.face([(x, -0.13, top), (x, 0, low - 0.1), (x, -0.13, low)], [(0, 0), (.1, .5), (0, .4)], cloth, [normal] * 3)


def _platform(solid, style, half, z):
    """The open top on which somebody or something stands."""
    solid.block(half, z - 0.12, z, style.trim if style.level > 2 else DARK_WOOD, style.floor)
    if style.is_wooden:
        for x, y in ((-1, -1), (1, -1), (-1, 1), (1, 1)):
            with solid.turned(0, (x * (half - 0.05), y * (half - 0.05), z)):
                solid.tube(0, 0.26, 0.05, 0.05, DARK_WOOD, sides=6)
        for side in (-1, 1):
            solid.box(-half, half, side * (half - 0.05) - 0.025, side * (half - 0.05) + 0.025, z + 0.14, z + 0.2, WOOD)
            solid.box(side * (half - 0.05) - 0.025, side * (half - 0.05) + 0.025, -half, half, z + 0.14, z + 0.2, WOOD)
    else:
        solid.merlons(half, z, 0.2, style.wall, 3)
    if style.level >= 8:
        solid.block(half + 0.02, z - 0.16, z - 0.11, GOLD)


def _flags(solid, style, half, z, cells):
    if style.level >= 6:
        solid.banner(-half + 0.06, -half + 0.06, z, style.cloth, 0.8)
    if style.level >= 10:
        solid.banner(half - 0.06, -half + 0.06, z, style.cloth, 0.8)


def arrow_tower(level="1"):
    """The archers stand 1.55 cells above the ground."""
    style, solid = Style(level), Solid()
    with solid.turned(0, middle(3), wide=1.35):
        footing(solid, style, 0.74)
        if style.is_wooden:
            _scaffold(solid, style, 0.5, 0, 1.45)
        else:
            _keep(solid, style, 0.46, 0.12, 1.4)
        if style.level >= 7:
            solid.tube(0, 0.5, 0.72, 0.62, style.wall, style.floor)
        _platform(solid, style, 0.62, 1.55)
        _flags(solid, style, 0.62, 1.55, 3)
    return draw(solid)


def mage_tower(level="1"):
    """Round and slim, with crystals that glow around the mage's stand, 1.62 cells above the ground."""
    style, solid = Style(level), Solid()
    glow = "glow:" + by_level(style.level, "#8af0e0", "#5ac8ff", "#7a8cff", "#9a6aff", "#b05aff", "#ff6ad0", "#ff5a8a",
                              "#ffb03a", "#ffb03a", "#6affc0", "#6affc0", "#ffffff")
    wall = style.wall if not style.is_wooden else "stone:#9c958c"
    with solid.turned(0, middle(3), wide=1.35):
        footing(solid, style, 0.7)
        solid.tube(0, 0.42, 0.66, 0.52, wall, style.floor)
        solid.tube(0.42, 1.36, 0.46, 0.38, wall)
        solid.tube(1.36, 1.5, 0.38, 0.62, style.trim)
        solid.tube(1.5, 1.62, 0.62, 0.62, wall, "smooth:#6d6488")
        if style.level >= 3:
            solid.tube(0.9, 0.97, 0.43, 0.43, style.trim)
        count = min(7, 2 + style.level)
        for i in range(count):
            place = *spot(0.55, 2 * np.pi * i / count + 0.5), 1.78
            solid.crystal(place, 0.07 + 0.006 * style.level, 0.16, 0.2 + 0.012 * style.level, glow)
        for x, y in ((0.62, 0.62), (0.62, -0.62), (-0.62, 0.62)):
            solid.crystal((x, y, 0.22), 0.08, 0.1, 0.22, glow)
    return draw(solid)


def anti_air(level="1"):
    """A launcher with bolts that point to the sky."""
    style, solid = Style(level), Solid()
    with solid.turned(0, middle(3), wide=1.35):
        footing(solid, style, 0.76)
        solid.tube(0, 0.6, 0.72, 0.62, "logs:#8f683f" if style.level == 1 else style.wall, style.floor, sides=8)
        solid.tube(0.6, 0.68, 0.66, 0.66, style.trim, style.floor, sides=8)
        with solid.turned(65, (0, 0, 0.7)):
            solid.box(-0.32, 0.32, -0.34, -0.26, 0, 0.5, DARK_WOOD)
            solid.box(-0.32, 0.32, 0.26, 0.34, 0, 0.5, DARK_WOOD)
            with solid.turned(0, (0, 0, 0.42), pitch=62):
                solid.box(-0.5, 0.55, -0.25, 0.25, -0.06, 0.04, style.trim)
                columns = 3 if style.level == 2 or style.level >= 5 else 2
                for row in range(1 if style.level < 3 else 2):
                    for y in np.linspace(-0.16, 0.16, columns):
                        with solid.turned(0, (0, y, 0.11 + row * 0.14)):
                            solid.barrel(-0.45, 0.5, 0.055, 0.055, style.metal, "smooth:#17120e", 8)
                            solid.barrel(0.5, 0.75, 0.045, 0.0, "metal:#d0402c" if style.level < 8 else GOLD, sides=8)
        _flags(solid, style, 0.6, 0.68, 3)
    return draw(solid)


def hidden_tower(level="1"):
    """A coil that strikes with lightning; its ball is 2.45 cells above the ground's middle."""
    style, solid = Style(int(level) + 2), Solid()
    light = by_level(level, "#8ae0ff", "#5ab8ff", "#5a8aff", "#8a6aff", "#c06aff", "#ff6ad0", "#ff7a5a", "#ffd24a")
    coil = by_level(level, BRONZE, "metal:#b8733a", "metal:#b8733a", "metal:#8d96a4", DARK_IRON, GOLD, GOLD,
                    "metal:#ffcf4a")
    with solid.turned(0, middle(2), wide=1.3):
        solid.tube(0, 0.4, 0.5, 0.4, style.wall, sides=8)
        for i in range(6):
            solid.tube(0.4 + i * 0.22, 0.52 + i * 0.22, 0.22 - i * 0.012, 0.22 - i * 0.012, coil, sides=14)
            solid.tube(0.52 + i * 0.22, 0.62 + i * 0.22, 0.13, 0.13, DARK_IRON, sides=10)
        solid.tube(1.72, 1.8, 0.1, 0.28, IRON, sides=14)
        solid.ball((0, 0, 1.98), 0.2 + 0.008 * int(level), f"glow:{light}", 14)
        for turn in (30, 150, 270):
            with solid.turned(turn):
                solid.box(0.4, 0.5, -0.04, 0.04, 0.1, 0.9, IRON)
                solid.ball((0.45, 0, 0.95), 0.07, GOLD, 8)
    return draw(solid)


def fire_tower(level="1", phase="0"):
    """A dragon's hearth: bowl of fire on a heavy tower."""
    style, solid = Style(by_level(level, 4, 8, 10)), Solid()
    wall = by_level(level, "blocks:#7d6f66", "blocks:#5b5560", "blocks:#4c3f44")
    with solid.turned(0, middle(2), wide=1.2):
        footing(solid, style, 0.66)
        solid.tube(0, 1.5, 0.56, 0.44, wall, sides=8)
        for turn in (45, 135, 225, 315):
            with solid.turned(turn):
                solid.box(0.38, 0.66, -0.09, 0.09, 0.12, 0.75 + 0.14 * int(level), style.trim)
        solid.tube(1.5, 1.6, 0.44, 0.58, style.trim, sides=16)
        solid.tube(1.6, 1.85, 0.42, 0.6, BRONZE if int(level) < 3 else GOLD, "glow:#ff7a1a", sides=18)
        count = 5 + 2 * int(level)
        for i in range(count):
            far = 0.36 * np.sqrt((i + 0.5) / count)
            high = (0.5 - far * 0.7) * (0.85 + 0.25 * np.sin(2 * np.pi * float(phase) + i * 2))
            solid.crystal((*spot(far, i * 2.4), 1.9), 0.11, 0.1, high, "glow:#ffb02a" if i % 2 else "glow:#ff6a1a")
    return draw(solid)
