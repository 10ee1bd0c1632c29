"""Weapons that turn to their target: a stand that stays and a gun for each facing."""
import numpy as np

from ..camera import draw
from ..solids import Solid
from .style import (DARK_IRON, DARK_WOOD, GOLD, IRON, PALE_WOOD, Style, angle_of_facing, by_level, footing,
                    middle)


def cannon_stand(level="1"):
    style, solid = Style(level), Solid()
    with solid.turned(0, middle(3), wide=1.3):
        footing(solid, style, 0.82)
        solid.tube(0, 0.78, 0.74, 0.68, style.wall, style.floor, sides=12)
        solid.tube(0.78, 0.88, 0.74, 0.74, style.trim, style.floor, sides=12)
        if style.level >= 8:
            solid.tube(0.4, 0.46, 0.73, 0.73, GOLD, sides=12)
    return draw(solid)


def cannon_gun(level="1", facing="1", recoil="0"):
    """36 facings; the muzzle is 1.4 cells above the ground."""
    style, solid = Style(level), Solid()
    back = -0.12 * float(recoil)
    with solid.turned(0, middle(3)):
        with solid.turned(angle_of_facing(int(facing), 36), (0, 0, 0.88), size=1.25):
            for y in (-0.2, 0.2):
                cheek = DARK_WOOD if style.level < 7 else IRON
                solid.box(-0.42 + back, 0.3 + back, y - 0.04, y + 0.04, 0, 0.34, cheek)
            radius = 0.155 + 0.004 * style.level
            with solid.turned(0, (back, 0, 0.38), pitch=6):
                solid.barrel(-0.5, 0.1, radius, radius * 0.93, style.metal)
                solid.barrel(0.1, 0.78, radius * 0.93, radius * 0.76, style.metal)
                solid.barrel(0.72, 0.86, radius * 0.98, radius * 0.98, _muzzle(style), "smooth:#0e0b09")
                solid.barrel(-0.08, 0.0, radius * 1.1, radius * 1.1, GOLD if style.level > 5 else IRON)
                solid.barrel(-0.6, -0.5, radius * 0.4, radius * 0.8, style.metal)
    return draw(solid, 0)


def _muzzle(style):
    return style.trim if style.level > 5 else style.metal


def mortar_stand(level="1"):
    """A ring of earth and stone."""
    style, solid = Style(level), Solid()
    with solid.turned(0, middle(3), wide=1.2):
        solid.tube(0, 0.2, 1.05, 0.98, "stone:#8d8574" if style.level < 5 else style.wall, style.floor, sides=14)
        solid.tube(0.2, 0.5, 0.84, 0.8, style.wall, "smooth:#4a4038", sides=14)
        if style.level >= 6:
            solid.tube(0.44, 0.52, 0.84, 0.84, style.trim, "smooth:#4a4038", sides=14)
    return draw(solid)


def mortar_gun(level="1", facing="1", recoil="0"):
    """5 facings; a wide, steep barrel."""
    style, solid = Style(level), Solid()
    with solid.turned(0, middle(3)):
        with solid.turned(angle_of_facing(int(facing), 5), (0, 0, 0.5 - 0.1 * float(recoil)), size=1.3):
            solid.box(-0.3, 0.3, -0.42, -0.3, 0, 0.42, DARK_WOOD if style.level < 7 else DARK_IRON)
            solid.box(-0.3, 0.3, 0.3, 0.42, 0, 0.42, DARK_WOOD if style.level < 7 else DARK_IRON)
            with solid.turned(0, (0, 0, 0.3), pitch=58):
                radius = 0.27 + 0.006 * style.level
                solid.barrel(-0.3, 0.45, radius * 0.9, radius, style.metal)
                solid.barrel(0.45, 0.6, radius * 1.12, radius * 1.12, _muzzle(style), "smooth:#0e0b09")
                solid.barrel(0.05, 0.13, radius * 1.08, radius * 1.08, GOLD if style.level > 7 else IRON)
                solid.barrel(-0.42, -0.3, radius * 0.4, radius * 0.9, style.metal)
    return draw(solid, 0)


def crossbow_stand(level="1"):
    style, solid = Style(5 + 2 * int(level)), Solid()
    with solid.turned(0, middle(3), wide=1.3):
        footing(solid, style, 0.82)
        solid.tube(0, 0.66, 0.8, 0.66, style.wall, style.floor, sides=8)
        solid.tube(0.66, 0.76, 0.72, 0.72, style.trim, "planks:#8a6640", sides=8)
        solid.tube(0.76, 1.06, 0.2, 0.14, DARK_IRON, sides=10)
    return draw(solid)


def crossbow_gun(level="1", facing="1", recoil="0"):
    """36 facings; drawn and loaded without recoil."""
    solid, level, shot = Solid(), min(4, int(level)), float(recoil)
    arm = by_level(level, PALE_WOOD, "metal:#7d8794", "metal:#b04030", GOLD)
    with solid.turned(0, middle(3)):
        with solid.turned(angle_of_facing(int(facing), 36), (0, 0, 1.16), pitch=7, size=1.3):
            solid.box(-0.7, 0.62, -0.085, 0.085, -0.07, 0.07, DARK_WOOD if level < 3 else DARK_IRON)
            tip = _bow(solid, arm, 0.12 * shot)
            _string(solid, tip, 0.0 if shot else -0.38)
            if not shot:
                with solid.turned(0, (0, 0, 0.11)):
                    solid.barrel(-0.36, 0.72, 0.025, 0.025, "smooth:#c9a878", sides=6)
                    solid.barrel(0.72, 0.9, 0.06, 0.0, "metal:#dfe6ee", sides=6)
    return draw(solid, 0)


def _bow(solid, material, release):
    """Both arms, in three straight pieces each; answers where they end."""
    points = [(0.5, 0.0), (0.42, 0.34), (0.26 + release, 0.6), (0.02 + release, 0.78)]
    for (x0, y0), (x1, y1) in zip(points[:-1], points[1:]):
        for side in (-1, 1):
            with solid.turned(np.degrees(np.arctan2(side * (y1 - y0), x1 - x0)), (x0, side * y0, 0.03)):
                solid.box(0, np.hypot(x1 - x0, y1 - y0) + 0.02, -0.045, 0.045, -0.05, 0.05, material)
    return points[-1]


def _string(solid, tip, nock):
    for side in (-1, 1):
        dx, dy = tip[0] - nock, tip[1]
        with solid.turned(np.degrees(np.arctan2(side * dy, dx)), (nock, 0, 0.09)):
            solid.box(0, np.hypot(dx, dy), -0.012, 0.012, -0.012, 0.012, "smooth:#efe6d0")
