"""Fighters that are no people: goblins, a troll, stones that walk, bones, and what flies."""
import numpy as np

from ..camera import draw
from ..solids import Solid, spot
from .held import HELD, arm_angles
from .style import GOLD, angle_of_facing


def _limbs(solid, move, phase, skin, reach, thick, shoulder, hip, main="", off="", lifts=False):
    """Arms and legs of a creature; shoulder and hip are (sideways, height)."""
    right, left = (78, 78) if lifts else arm_angles(move, phase, "strike")
    for side, angle, thing in ((1, right, main), (-1, left, off)):
        with solid.turned(side * (24 if move == "gua" else 6), (0.03, side * shoulder[0], shoulder[1]), angle):
            solid.barrel(0, reach, thick, thick * 0.8, skin, sides=8)
            solid.ball((reach, 0, 0), thick * 1.05, skin, 8)
            if thing:
                with solid.turned(0, (reach, 0, 0)):
                    HELD[thing](solid, move, phase)
    swing = 36 * np.sin(2 * np.pi * phase) if move == "run" else 0
    for side in (-1, 1):
        with solid.turned(0, (0, side * hip[0], hip[1]), -90 + side * swing):
            solid.barrel(0, hip[1] - 0.04, thick * 1.05, thick, skin, sides=8)
            solid.box(hip[1] - 0.07, hip[1] + 0.01, -thick, thick, -thick, thick * 1.8, skin)


def goblin(facing="7", move="run", phase="0", size="0.98", skin="#d89858", wear="#8a5a34", main="dagger", off="sack",
           hat="0", keg="0"):
    """Long ears, long nose, somebody else's sack, or a keg of powder over the head."""
    solid, phase = Solid(), float(phase)
    hide, cloth = f"smooth:{skin}", f"smooth:{wear}"
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        bob = 0.04 * abs(np.sin(2 * np.pi * phase)) if move == "run" else 0
        with solid.turned(0, (0, 0, bob), -10):
            solid.tube(0.3, 0.66, 0.2, 0.15, cloth, sides=10)
            solid.tube(0.38, 0.43, 0.2, 0.19, "smooth:#3a2616", sides=10)
            solid.ball((0.06, 0, 0.86), 0.23, hide, 12, 0.92)
            with solid.turned(0, (0.26, 0, 0.84), -14):
                solid.barrel(0, 0.17, 0.055, 0.02, hide, sides=7)
            for side in (-1, 1):
                solid.ball((0.25, side * 0.09, 0.92), 0.055, "smooth:#fff2a8", 7)
                solid.ball((0.295, side * 0.09, 0.92), 0.025, "smooth:#1c1410", 5)
                with solid.turned(side * 105, (0.02, side * 0.2, 0.88), 22):
                    solid.barrel(0, 0.3, 0.07, 0.0, hide, sides=6)
            if hat == "1":
                solid.tube(0.98, 1.04, 0.24, 0.22, "metal:#8d96a4", sides=10)
                solid.ball((0.04, 0, 1.02), 0.21, "metal:#8d96a4", 10, 0.7)
                solid.tube(1.14, 1.3, 0.03, 0.0, "metal:#e2a832", sides=6)
            if keg != "0":
                solid.ball((0.02, 0, 0.95), 0.225, "smooth:#d8281c", 10, 0.7)
                throw = 0.5 * np.sin(np.pi * phase) if move == "act" else 0
                with solid.turned(90, (0.06 + throw, 0, 1.16 - throw * 0.6)):
                    solid.keg(0, 0, 0, 0.15 if keg == "1" else 0.19, "planks:#b0442c", "smooth:#3a2a1c")
                    solid.crystal((0, 0, 0.42), 0.045, 0.04, 0.13, "glow:#ffb02a")
            _limbs(solid, move, phase, hide, 0.32, 0.058, (0.19, 0.6), (0.09, 0.34), main, off, lifts=keg != "0")
    return draw(solid, 0)


def troll(facing="7", move="run", phase="0", size="1.45", skin="#66707c", wear="#b8301f", main="club", armour="0"):
    """All shoulders, with tusks."""
    solid, phase = Solid(), float(phase)
    hide = f"smooth:{skin}"
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        with solid.turned(0, (0, 0, 0.03 * abs(np.sin(2 * np.pi * phase)) if move == "run" else 0), -10):
            solid.tube(0.26, 0.52, 0.27, 0.22, f"smooth:{wear}", sides=12)
            solid.tube(0.5, 0.88, 0.21, 0.3, hide, sides=12)
            solid.ball((0, 0, 0.88), 0.3, hide, 12, 0.65)
            solid.tube(0.5, 0.56, 0.23, 0.23, "smooth:#e8dcc0", sides=12)
            solid.ball((0.17, 0, 1.1), 0.17, hide, 12)
            solid.ball((0.25, 0, 1.01), 0.13, hide, 10, 0.7)
            for side in (-1, 1):
                solid.ball((0, side * 0.32, 0.92), 0.16, GOLD if armour == "1" else hide, 9)
                solid.ball((0.315, side * 0.07, 1.14), 0.032, "glow:#ff5a2a", 6)
                with solid.turned(side * 20, (0.33, side * 0.08, 1.0), 65):
                    solid.barrel(0, 0.13, 0.03, 0.0, "smooth:#fff4dc", sides=6)
                with solid.turned(side * 105, (0.14, side * 0.14, 1.12), 28):
                    solid.barrel(0, 0.17, 0.055, 0.0, hide, sides=6)
            _limbs(solid, move, phase, hide, 0.46, 0.105, (0.34, 0.88), (0.13, 0.38), main)
    return draw(solid, 0)


def golem(facing="7", move="run", phase="0", size="1.5", colour="#8f8a80", light="#7ae0ff", moss="#7a9a4a"):
    """Boulders that hold together by temper."""
    solid, phase = Solid(), float(phase)
    rock = f"rock:{colour}"
    right, left = arm_angles(move, phase, "strike")
    swing = 24 * np.sin(2 * np.pi * phase) if move == "run" else 0
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        solid.stone((0, 0, 0.62), 0.33, rock, 3, 0.95)
        solid.stone((-0.03, 0, 0.46), 0.25, rock, 5, 0.8)
        solid.stone((-0.06, 0.02, 0.84), 0.2, f"rock:{moss}", 6, 0.4)
        solid.stone((0.17, 0, 0.93), 0.16, rock, 9)
        for side in (-1, 1):
            solid.ball((0.31, side * 0.055, 0.95), 0.035, f"glow:{light}", 7)
            with solid.turned(0, (0, side * 0.15, 0.34), -90 + side * swing):
                solid.stone((0.14, 0, 0), 0.14, rock, 11 + side)
                solid.stone((0.28, 0, 0.03), 0.15, rock, 14 + side, 0.8)
            with solid.turned(0, (0.02, side * 0.36, 0.74), right if side > 0 else left):
                solid.stone((0.08, 0, 0), 0.15, rock, 17 + side)
                solid.stone((0.28, 0, 0), 0.13, rock, 19 + side)
                solid.stone((0.47, 0, 0), 0.18, rock, 21 + side)
                solid.crystal((0.4, side * 0.1, 0.05), 0.05, 0.05, 0.09, f"glow:{light}")
    return draw(solid, 0)


def skeleton(facing="7", move="run", phase="0", size="0.95", main="sword", off="", robe="", crown="0"):
    """A skeleton; in a robe it calls others."""
    solid, phase, white = Solid(), float(phase), "smooth:#efe6cf"
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        with solid.turned(0, (0, 0, 0.02 * abs(np.sin(2 * np.pi * phase))), -5):
            solid.tube(0.4, 0.86, 0.035, 0.035, white, sides=6)
            solid.tube(0.4, 0.47, 0.13, 0.1, white, sides=10)
            for z, radius in ((0.6, 0.12), (0.69, 0.15), (0.78, 0.16)):
                solid.tube(z, z + 0.04, radius, radius, white, sides=10)
            solid.ball((0.02, 0, 1.06), 0.2, white, 12)
            solid.box(0.06, 0.2, -0.09, 0.09, 0.86, 0.94, white)
            for side in (-1, 1):
                solid.ball((0.175, side * 0.075, 1.07), 0.052, "smooth:#1c1410", 7)
                solid.ball((0.21, side * 0.075, 1.07), 0.02, "glow:#ff5a3a" if not robe else "glow:#b06aff", 5)
            if robe:
                solid.tube(0.1, 0.6, 0.27, 0.17, f"smooth:{robe}", sides=12)
                solid.tube(0.6, 0.88, 0.18, 0.2, f"smooth:{robe}", sides=12)
                solid.ball((-0.06, 0, 1.09), 0.235, f"smooth:{robe}", 12)
            if crown == "1":
                solid.tube(1.2, 1.3, 0.15, 0.19, "metal:#e2a832", "smooth:#2a1c12", 8)
            _limbs(solid, move, phase, white, 0.36, 0.042, (0.19, 0.82), (0.085, 0.42), main, off)
    return draw(solid, 0)


# ---- what flies: the foot is on the ground below ---------------------------------------------------------------------

def dragon(facing="7", move="run", phase="0", size="1.3", skin="#c8402c", belly="#f0c07a", wing="#e87a3a", high="1.2",
           bomb="0"):
    solid, phase = Solid(), float(phase)
    hide, under, web = f"rock:{skin}", f"smooth:{belly}", f"smooth:{wing}"
    beat = np.sin(2 * np.pi * phase) * (34 if move != "gua" else 24)
    z = float(high) / float(size) + 0.04 * np.sin(2 * np.pi * phase + 2)
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        with solid.turned(0, (0, 0, z), 6):
            solid.barrel(-0.35, 0.0, 0.1, 0.2, hide, sides=10)
            solid.barrel(0.0, 0.3, 0.2, 0.13, hide, sides=10)
            solid.ball((0.0, 0, -0.045), 0.17, under, 10, 0.9)
            for i in range(4):                                  # the tail
                with solid.turned(180 + 10 * np.sin(2 * np.pi * phase + i), (-0.33 - 0.17 * i, 0, 0.01 * i), 8 + 5 * i):
                    solid.barrel(0, 0.2, 0.1 - 0.022 * i, 0.08 - 0.022 * i, hide, sides=8)
            with solid.turned(0, (0.26, 0, 0.03), 46):
                solid.barrel(0, 0.22, 0.12, 0.09, hide, sides=8)
            with solid.turned(0, (0.44, 0, 0.22), -8 - (22 * np.sin(np.pi * phase) if move == "act" else 0)):
                _dragon_head(solid, hide, under, breathes=move == "act" and 0.3 < phase < 0.8)
            for side in (-1, 1):
                _wing(solid, side, beat, hide, web)
                with solid.turned(0, (0.08, side * 0.1, -0.12), -70):
                    solid.barrel(0, 0.16, 0.05, 0.03, hide, sides=6)
            if bomb == "1":
                solid.ball((0.08, 0, -0.34), 0.13, "metal:#3a3d45", 10)
                solid.crystal((0.08, 0, -0.17), 0.03, 0.03, 0.06, "glow:#ffb02a")
    return draw(solid, 0)


def _dragon_head(solid, hide, under, breathes):
    solid.ball((0.02, 0, 0), 0.14, hide, 10)
    solid.barrel(0.06, 0.28, 0.1, 0.065, hide, sides=8)
    solid.box(0.1, 0.26, -0.06, 0.06, -0.1, -0.05, under)
    for side in (-1, 1):
        solid.ball((0.08, side * 0.1, 0.06), 0.034, "glow:#ffe25a", 6)
        with solid.turned(180, (-0.04, side * 0.07, 0.09), 32):
            solid.barrel(0, 0.18, 0.035, 0.0, "smooth:#f2e6c8", sides=6)
    if breathes:
        solid.crystal((0.38, 0, -0.03), 0.08, 0.05, 0.12, "glow:#ffb02a")


def _wing(solid, side, beat, hide, web):
    def point(out, back, droop=0.0):
        across, up = spot(out, np.radians(beat))
        return (-back, side * (0.1 + across), 0.12 + up - droop)

    shoulder, elbow, tip = point(0, -0.12), point(0.42, -0.22), point(0.86, 0.12)
    outer, middle, inner = point(0.62, 0.32, 0.03), point(0.34, 0.3, 0.02), point(0.02, 0.28)       # the trailing edge
    for web_corners in ((shoulder, elbow, inner), (elbow, middle, inner), (elbow, outer, middle), (elbow, tip, outer)):
        for corners in (web_corners, web_corners[::-1]):
            normal = np.cross(np.subtract(corners[1], corners[0]), np.subtract(corners[2], corners[0]))
            normal = normal / np.linalg.norm(normal)
            solid.face(corners, [(0, 0), (0.2, 0), (0.1, 0.2)], web, [normal if normal[2] > 0 else -normal] * 3)
    for start, end in ((shoulder, elbow), (elbow, tip)):
        with solid.towards(start, end) as length:
            solid.barrel(0, length, 0.038, 0.028, hide, sides=6)


def bug(facing="7", move="run", phase="0", size="1.15", skin="#2a7af0", stripe="#12506e", high="1.0"):
    """A beetle with a bad temper."""
    solid, phase = Solid(), float(phase)
    z = float(high) / float(size) + 0.05 * np.sin(2 * np.pi * phase)
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        with solid.turned(0, (0, 0, z), 14 if move != "act" else 14 + 40 * np.sin(np.pi * phase)):
            for i, radius in enumerate((0.12, 0.17, 0.18, 0.14, 0.07)):
                solid.ball((-0.12 - 0.1 * i, 0, -0.03 * i), radius, f"smooth:{skin if i % 2 == 0 else stripe}", 9)
            with solid.turned(180, (-0.58, 0, -0.14), -20):
                solid.barrel(0, 0.14, 0.03, 0.0, "smooth:#1c1410", sides=6)
            solid.ball((0.02, 0, 0.03), 0.13, f"rock:{stripe}", 9)
            solid.ball((0.18, 0, 0.05), 0.13, f"smooth:{skin}", 10)
            for side in (-1, 1):
                solid.ball((0.24, side * 0.085, 0.08), 0.065, "glow:#e03a2a", 8)
                with solid.turned(side * 25, (0.26, side * 0.04, 0.14), 50):
                    solid.barrel(0, 0.16, 0.012, 0.012, "smooth:#1c1410", sides=4)
                for back, tilt in ((20, 1), (55, -1)):
                    beat = 28 + 34 * np.sin(4 * np.pi * phase + tilt)
                    with solid.turned(side * (90 + back), (0.02, side * 0.06, 0.13), beat):
                        solid.box(0, 0.42, -0.085, 0.085, -0.006, 0.006, "glow:#cfe8ee")
                for i in range(3):
                    with solid.turned(side * (50 + 40 * i), (0.06 - 0.08 * i, side * 0.06, -0.06), -55):
                        solid.barrel(0, 0.2, 0.016, 0.012, "smooth:#1c1410", sides=4)
    return draw(solid, 0)


def serpent(facing="7", move="run", phase="0", size="1.9", skin="#2f8ea8", belly="#f0e4b8", fin="#14606e", high="1.5"):
    """A sea serpent that swims through the air."""
    solid, phase = Solid(), float(phase)
    scales, crest = f"rock:{skin}", f"smooth:{fin}"
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, float(high)), 0, float(size)):
        for i in range(18):
            wave = np.sin(2 * np.pi * phase - i * 0.5) * min(1, i / 4)
            x, y, z, radius = 0.4 - 0.07 * i, 0.13 * wave, 0.07 * wave + 0.16 * max(0, 1 - i / 5), 0.16 - 0.0065 * i
            solid.ball((x, y, z), radius, scales, 10)
            solid.ball((x, y, z - radius * 0.3), radius * 0.88, f"smooth:{belly}", 8)
            if i % 2:
                solid.crystal((x, y, z + radius * 0.7), 0.06, 0.02, 0.2 - 0.005 * i, crest)
        with solid.turned(0, (0.48, 0, 0.2), -8):
            solid.ball((0, 0, 0), 0.18, scales, 10)
            solid.barrel(0.05, 0.32, 0.13, 0.07, scales, sides=8)
            with solid.turned(0, (0.02, 0, -0.08), -18 - (30 * np.sin(np.pi * phase) if move == "act" else 0)):
                solid.barrel(0, 0.28, 0.09, 0.04, f"smooth:{belly}", sides=8)
            for side in (-1, 1):
                solid.ball((0.1, side * 0.12, 0.08), 0.042, "glow:#ffb02a", 6)
                for spread in (0, 28, 56):
                    with solid.turned(side * 125, (-0.03, side * 0.1, 0), spread):
                        solid.barrel(0, 0.32, 0.06, 0.0, crest, sides=5)
    return draw(solid, 0)


def bird(facing="7", move="run", phase="0", size="0.82", skin="#5fa8e0", belly="#ffffff", high="1.1"):
    solid, phase = Solid(), float(phase)
    z = float(high) / float(size) + 0.06 * np.sin(2 * np.pi * phase)
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, 0), 0, float(size)):
        with solid.turned(0, (0, 0, z), -30 * np.sin(np.pi * phase) if move == "act" else 4):
            solid.ball((0, 0, 0), 0.2, f"rock:{skin}", 11, 0.9)
            solid.ball((0.03, 0, -0.05), 0.175, f"smooth:{belly}", 10, 0.9)
            solid.ball((0.2, 0, 0.13), 0.13, f"rock:{skin}", 10)
            with solid.turned(0, (0.3, 0, 0.12)):
                solid.barrel(0, 0.12, 0.045, 0.0, "smooth:#f0a02a", sides=6)
            for side in (-1, 1):
                solid.ball((0.28, side * 0.07, 0.17), 0.028, "smooth:#10141c", 5)
                _wing(solid, side, 40 * np.sin(2 * np.pi * phase), f"rock:{skin}", f"smooth:{skin}")
            with solid.turned(180, (-0.15, 0, 0.03), 10):
                solid.box(0, 0.26, -0.08, 0.08, -0.014, 0.014, f"rock:{skin}")
    return draw(solid, 0)
