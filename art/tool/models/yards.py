"""Open places: the army's camp, ruins."""
import numpy as np

from ..camera import draw
from ..solids import Solid, spot
from .style import DARK_WOOD, GOLD, PALE_WOOD, Style, by_level, middle


def camp(level="1", phase="0"):
    """A ring of stones with a fire, tents behind it, room for the troops in front."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    cloth = by_level(level, "#d8cba8", "#d8c08a", "#c9884a", "#c8574a", "#e8a23a", "#3f74c9", "#6a4fc0", "#2f5fae",
                     "#a8302a", "#2f8f88", "#8a3fc8", "#e0a020")
    with solid.turned(0, middle(5)):
        for i in range(28):
            if i % 14 not in (2, 3, 4):                             # two ways in
                rock = "rock:#8f8a80" if level < 8 else "rock:#b8a878"
                solid.stone((*spot(2.26, i * 2 * np.pi / 28), 0.03), 0.11, rock, i)
        _fireplace(solid, phase)
        tents = (-1.5, -0.35, 0), (-0.35, -1.5, 90), (-1.35, -1.4, 45), (-1.45, 0.85, -20), (0.85, -1.45, 110)
        for x, y, turn in tents[:2 + level // 2]:
            _tent(solid, x, y, turn, f"smooth:{cloth}", 0.44 + 0.01 * level)
        with solid.turned(0, (1.6, -0.9, 0.03)):
            solid.box(-0.02, 0.02, -0.3, 0.3, 0.24, 0.29, DARK_WOOD)
            for y in (-0.22, -0.07, 0.08, 0.23):
                with solid.turned(0, (0.03, y, 0)):
                    solid.tube(0, 0.5, 0.014, 0.014, PALE_WOOD, sides=5)
                    solid.tube(0.5, 0.62, 0.035, 0.0, "metal:#c9d2dc", sides=5)
        solid.keg(-1.05, 1.55, 0.03, 0.12)
        solid.crate(-0.65, 1.75, 0.03, 0.12)
        solid.banner(1.9, 1.0, 0.03, cloth if level > 2 else "#c8372d", 1.1 + 0.02 * level)
        if level >= 4:
            solid.banner(1.0, 1.9, 0.03, cloth, 1.1 + 0.02 * level)
    return draw(solid, 0.3)


def _fireplace(solid, phase):
    for i in range(8):
        solid.stone((*spot(0.27, i * np.pi / 4), 0.04), 0.075, "rock:#77726a", i)
    for turn in (20, 80, 140):
        with solid.turned(turn, (0, 0, 0.09)):
            solid.barrel(-0.22, 0.22, 0.035, 0.035, "logs:#5f4026", "smooth:#c9a070", 7)
    solid.flame(0, 0, 0.1, 0.24, phase)


def _tent(solid, x, y, turn, cloth, size):
    with solid.turned(turn, (x, y, 0.03)):
        solid.gable(size, size * 0.85, 0.02, size * 1.75, cloth, cloth, 0.05)
        solid.box(size + 0.001, size + 0.012, -size * 0.24, size * 0.24, 0, size * 0.85, "smooth:#33261a")
        solid.ball((size + 0.04, 0, size * 1.78), 0.03, GOLD, 6)


def ruins(size="3", kind="stone"):
    """What is left of a destroyed building."""
    solid, size = Solid(), float(size)
    rock, wall = ("rock:#b0a898", "stone:#8f877a") if kind == "stone" else ("rock:#9a8a74", "planks:#7a5836")
    with solid.turned(0, middle(size)):
        solid.tube(0, 0.03, size * 0.44, size * 0.4, "rock:#8a7458", sides=9)
        for i in range(int(5 * size)):
            x, y = spot(size * 0.38 * np.sqrt((i + 0.5) / (5 * size)), i * 2.39996)
            if i % 3 == 0:
                solid.stone((x, y, 0.05), 0.15 + 0.1 * (i % 4) / 3, rock, i)
            elif i % 3 == 1:
                with solid.turned(i * 47, (x, y, 0.06), pitch=12 + i * 7 % 30):
                    solid.box(-0.2, 0.5, -0.06, 0.06, -0.05, 0.05, "planks:#6b4a2c" if i % 2 else "smooth:#2c221a")
            else:
                with solid.turned(i * 31, (x, y, 0)):
                    solid.block(0.17, 0, 0.2 + 0.12 * (i % 4), wall)
        solid.flame(0.1, 0.1, 0.08, 0.07 * size ** 0.5, 0.3)
    return draw(solid, 0.3)
