"""Walls: a post on each cell and a piece to the neighbour."""
import numpy as np

from ..camera import draw
from ..solids import Solid
from .style import DARK_WOOD, GOLD, IRON, Style


def wall(level="1", joint="1"):
    """joint: 1 alone, 2 joined to the upper right, 3 to the upper left, 4 to both."""
    style, joint = Style(level), int(joint)
    solid = Solid()
    tall, post = 0.62 + 0.018 * style.level, 0.27
    with solid.turned(0, (-0.5, -0.5, 0)):
        if joint in (3, 4):
            _wall_piece(solid, style, tall - 0.14)
        if joint in (2, 4):
            with solid.turned(90):
                _wall_piece(solid, style, tall - 0.14)
        if style.is_wooden:
            _palisade(solid, style, tall, post)
        else:
            _pillar(solid, style, tall, post)
    return draw(solid)


def _wall_piece(solid, style, height):
    """From the middle of the cell to the neighbour's."""
    thick = 0.14
    if style.is_wooden:
        for x in np.arange(-1.0, -0.1, 0.125):
            with solid.turned(0, (x, 0, 0)):
                solid.tube(0, height, 0.075, 0.07, style.wall, sides=8)
                solid.tube(height, height + 0.13, 0.07, 0.0, "smooth:#c9a878", sides=8)
        solid.box(-1, 0, 0.06, 0.1, height * 0.45, height * 0.45 + 0.07, DARK_WOOD)
        return
    solid.box(-1, 0, -thick, thick, 0, height, style.wall, "smooth:#b5b0a5")
    for x in (-0.66, -0.42):
        solid.box(x - 0.07, x + 0.07, -thick - 0.02, thick + 0.02, height, height + 0.12, style.wall)
    if style.level >= 6:
        solid.box(-1, 0, -thick - 0.02, thick + 0.02, height * 0.62, height * 0.62 + 0.05, style.trim)


def _palisade(solid, style, tall, post):
    for x, y in ((-1, -1), (1, -1), (-1, 1), (1, 1), (0, 0)):
        with solid.turned(0, (x * post * 0.46, y * post * 0.46, 0)):
            solid.tube(0, tall, 0.12, 0.11, style.wall, sides=9)
            solid.tube(tall, tall + 0.2, 0.11, 0.0, "smooth:#d0b084", sides=9)
    solid.block(post * 0.86, tall * 0.5, tall * 0.5 + 0.08, DARK_WOOD if style.level == 1 else IRON)


def _pillar(solid, style, tall, post):
    solid.block(post + 0.03, 0, 0.1, style.wall)
    solid.block(post, 0.1, tall, style.wall)
    solid.block(post + 0.045, tall, tall + 0.08, style.trim if style.level >= 5 else style.wall, "smooth:#bdb8ac")
    top = tall + 0.08
    if style.level in (3, 4, 5):
        solid.merlons(post + 0.04, top, 0.12, style.wall, 2, 0.12)
    elif style.level in (6, 7):
        solid.roof(post, top, top + 0.26, style.trim if style.level == 6 else "smooth:#8a6ab0")
    elif style.level == 8:
        solid.roof(post - 0.05, top, top + 0.38, GOLD)
    elif style.level == 9:
        for x, y in ((-1, -1), (1, -1), (-1, 1), (1, 1)):
            with solid.turned(0, (x * 0.2, y * 0.2, top)):
                solid.tube(0, 0.32, 0.06, 0.0, "metal:#d86a3a", sides=6)
    elif style.level >= 10:
        glow = {10: "glow:#ff9a2a", 11: "glow:#b06aff", 12: "glow:#4ac8ff"}[style.level]
        solid.tube(top, top + 0.06, 0.15, 0.12, style.trim, sides=10)
        solid.crystal((0, 0, top + 0.24), 0.13, 0.17, 0.26, glow)
