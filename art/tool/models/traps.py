"""Traps."""
from ..camera import draw
from ..solids import Solid
from .style import DARK_IRON, GOLD, IRON, by_level, middle


def bomb(level="1", size="1"):
    """A large one is a heap of charges around a banded ball."""
    solid = Solid()
    big = float(size)
    body = by_level(level, "metal:#3a3d45", "metal:#4d2f2a", "metal:#3a2f52")
    metal = IRON if int(level) < 3 else GOLD
    with solid.turned(0, middle(1 if big < 1.5 else 2)):
        solid.tube(0, 0.05, 0.34 * big, 0.3 * big, "smooth:#5a4630", sides=14)
        if big >= 1.5:
            solid.tube(0.22 * big, 0.32 * big, 0.245 * big, 0.245 * big, metal, sides=16)
            for turn in (0, 90, 180, 270):
                with solid.turned(turn, (0, 0, 0.05)):
                    solid.keg(0.42, 0.0, 0, 0.15, "planks:#b0442c")
        solid.ball((0, 0, 0.27 * big), 0.24 * big, body, 16)
        solid.tube(0.47 * big, 0.56 * big, 0.07 * big, 0.06 * big, metal, sides=8)
        with solid.turned(40, (0, 0, 0.56 * big), pitch=70):
            solid.barrel(0, 0.14 * big, 0.018 * big, 0.018 * big, "smooth:#d8c8a0", sides=5)
        solid.crystal((0.06 * big, 0.04 * big, 0.72 * big), 0.045 * big, 0.04 * big, 0.1 * big, "glow:#ff8a1a")
    return draw(solid)


def air_bomb(level="1", height="0.3"):
    """A balloon with a charge; in flight it hangs higher."""
    solid = Solid()
    z = float(height)
    cloth = by_level(level, "smooth:#d0402c", "smooth:#8a4fc0")
    with solid.turned(0, middle(1)):
        solid.ball((0, 0, z + 0.62), 0.26, cloth, 14, 1.15)
        solid.tube(z + 0.58, z + 0.64, 0.27, 0.27, GOLD, sides=14)
        for turn in (20, 140, 260):
            with solid.turned(turn):
                solid.box(0.1, 0.115, -0.008, 0.008, z + 0.1, z + 0.42, "smooth:#e8dcc0")
        solid.ball((0, 0, z + 0.1), 0.13, DARK_IRON, 12)
    return draw(solid)


def mine(level="1", height="0.1"):
    """A spiked ball that follows flying units."""
    solid = Solid()
    z = 0.26 + float(height)
    body = by_level(level, "metal:#5a626e", "metal:#7a3a2a")
    with solid.turned(0, middle(1)):
        if float(height) < 0.2:
            solid.tube(0, 0.05, 0.3, 0.26, "smooth:#5a4630", sides=12)
        solid.ball((0, 0, z), 0.2, body, 14)
        for turn in range(0, 360, 60):
            for pitch in (0, 50):
                with solid.turned(turn + pitch, (0, 0, z), pitch=pitch):
                    solid.barrel(0.18, 0.32, 0.04, 0.0, "metal:#e0d8c8" if int(level) < 2 else GOLD, sides=5)
        solid.ball((0, 0, z + 0.19), 0.06, "glow:#ff4a2a", 8)
    return draw(solid)


def spring(open="0"):
    """A board on a spring that throws units away."""
    solid = Solid()
    lift = float(open)
    with solid.turned(0, middle(1)):
        solid.block(0.42, 0, 0.05, "smooth:#5a4630")
        for i in range(int(2 + lift * 8)):
            solid.tube(0.05 + i * 0.06, 0.075 + i * 0.06, 0.14, 0.14, IRON, sides=12)
        with solid.turned(25, (0, 0, 0.1 + lift * 0.55), pitch=-lift * 24):
            solid.block(0.36, 0, 0.07, "planks:#a67a4a")
            solid.box(-0.36, 0.36, -0.05, 0.05, 0.07, 0.09, IRON)
            solid.box(-0.05, 0.05, -0.36, 0.36, 0.07, 0.09, IRON)
    return draw(solid)


def ditch():
    """An open trench that nobody overlooks."""
    solid = Solid()
    with solid.turned(0, middle(1)):
        solid.block(0.45, 0, 0.06, "rock:#9a7a4c", "rock:#8a6c42")
        solid.box(-0.46, 0.46, -0.2, 0.2, 0.06, 0.066, "smooth:#2a1c10")
        for i in range(6):
            solid.stone((-0.4 + 0.16 * i, 0.27, 0.07), 0.06, "rock:#8f8a80", i)
            solid.stone((-0.4 + 0.16 * i, -0.27, 0.07), 0.06, "rock:#8f8a80", i + 9)
    return draw(solid)
