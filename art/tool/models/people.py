"""Soldiers, heroes and villagers: small people with large heads who walk, strike and stand.

Everyone looks along +x. `move` is run, act or gua; `phase` goes from 0 to 1 through the movement.
"""
import numpy as np

from ..camera import draw
from ..solids import Solid
from .style import *

SKIN = "smooth:#f0bd8e"
HAND = 0.36                                                # length of an arm


def person(facing="7", move="run", phase="0", size="1", skin=SKIN[7:], hair="#5a3420", hat="", wear="#4a78c0", legs="#5a4632",
           trim="#d8b060", main="", off="", cape="", build="1", beard="", robe="0", fly="0", style="strike"):
    """A human. wear, legs, trim, cape: colours; hat, main, off: see below; style: strike, shoot or cast."""
    solid, phase = Solid(), float(phase)
    skin, wear, trim = f"smooth:{skin}", _cloth(wear), _cloth(trim)
    with solid.turned(angle_of_facing(int(facing), 8), (0, 0, float(fly)), 0, float(size)):
        bob = 0.03 * abs(np.sin(2 * np.pi * phase)) if move == "run" else 0.012 * np.sin(2 * np.pi * phase)
        if fly != "0":
            _cloud(solid, phase)
        _legs(solid, move, phase, _cloth(legs), robe == "1", wear)
        wide = float(build)
        lean = {"run": -6, "act": -10 * np.sin(np.pi * phase), "gua": 0}[move]
        with solid.turned(0, (0, 0, 0.42 + bob), lean):
            _torso(solid, wear, trim, wide)
            if cape:
                _cape(solid, cape, move, phase)
            _head(solid, skin, hair, hat, beard, trim)
            _arms(solid, move, phase, wear, skin, main, off, wide, style)
    return draw(solid, 0)


def _cloth(colour):
    return colour if ":" in colour else f"smooth:{colour}"


def _legs(solid, move, phase, material, robe, wear):
    swing = (14 if robe else 38) * np.sin(2 * np.pi * phase) if move == "run" else 0
    for side in (-1, 1):
        with solid.turned(0, (0, side * 0.09, 0.44), -90 + side * swing + (10 * side if move == "act" else 0)):
            solid.barrel(0, 0.36, 0.075, 0.07, material, sides=8)
            solid.box(0.34, 0.44, -0.075, 0.075, -0.07, 0.13, "smooth:#4a3220")
    if robe:
        solid.tube(0.08, 0.5, 0.26, 0.17, wear, sides=12)


def _torso(solid, wear, trim, wide):
    solid.tube(-0.08, 0.16, 0.2 * wide, 0.17 * wide, wear, sides=12)
    solid.tube(0.02, 0.08, 0.195 * wide, 0.19 * wide, trim, sides=12)
    solid.tube(0.16, 0.42, 0.17 * wide, 0.2 * wide, wear, sides=12)
    solid.ball((0, 0, 0.42), 0.195 * wide, wear, 10, 0.5)


def _cape(solid, colour, move, phase):
    wave = 14 if move == "run" else 4
    with solid.turned(180, (-0.17, 0, 0.46), -72 + wave + 6 * np.sin(2 * np.pi * phase)):
        solid.box(0, 0.58, -0.2, 0.2, -0.015, 0.015, f"smooth:{colour}")


def _head(solid, skin, hair, hat, beard, trim):
    with solid.turned(0, (0.02, 0, 0.66)):
        solid.ball((0, 0, 0), 0.215, skin, 14)
        for y in (-0.078, 0.078):
            solid.ball((0.185, y, 0.02), 0.042, "smooth:#1c1410", 7)
            solid.ball((0.219, y + 0.012, 0.034), 0.013, "glow:#ffffff", 5)
            with solid.turned(0, (0.2, y, 0.085), 10):
                solid.box(-0.012, 0.012, -0.038, 0.038, -0.009, 0.009, f"smooth:{hair}")
        solid.ball((0.218, 0, -0.03), 0.034, skin, 6)
        if not beard:
            for i in range(-3, 4):                            # a smile
                solid.ball((0.202 - 0.0012 * i * i, 0.017 * i, -0.104 + 0.0022 * i * i), 0.0105, "smooth:#8a3a2a", 4)
        if beard:
            solid.ball((0.12, 0, -0.15), 0.15, f"rock:{beard}", 9)
            solid.ball((0.2, 0, -0.29), 0.11, f"rock:{beard}", 8)
        if hat not in ("helm", "hood", "full", "bald"):
            solid.ball((-0.045, 0, 0.05), 0.218 if hat in ("", "band", "bun") else 0.2, f"rock:{hair}", 12)
        HATS[hat](solid, hair, trim)


def _helm(solid, hair, trim):
    solid.tube(0.02, 0.12, 0.232, 0.22, "metal:#aab4c0", sides=14)
    solid.ball((0, 0, 0.11), 0.222, "metal:#aab4c0", 14, 0.8)
    solid.box(0.2, 0.25, -0.025, 0.025, -0.06, 0.1, "metal:#aab4c0")
    solid.ball((0, 0, 0.3), 0.045, trim, 7)


def _full_helm(solid, hair, trim):
    """Its metal has the hair's colour."""
    solid.tube(-0.16, 0.12, 0.232, 0.236, f"metal:{hair}", sides=14)
    solid.ball((0, 0, 0.11), 0.234, f"metal:{hair}", 14, 0.8)
    solid.box(0.2, 0.25, -0.14, 0.14, 0.0, 0.05, "smooth:#120c08")
    for i in range(4):
        solid.ball((0.1 - 0.1 * i, 0, 0.32 - 0.02 * i * i), 0.065, trim, 7)


def _hood(solid, hair, trim):
    solid.ball((-0.03, 0, 0.03), 0.25, trim, 12)
    solid.ball((0.055, 0, -0.01), 0.205, "smooth:#2a1c12", 12)
    solid.ball((0.09, 0, -0.02), 0.19, SKIN, 12)
    for y in (-0.065, 0.065):
        solid.ball((0.265, y, 0.0), 0.03, "smooth:#1c1410", 6)


def _wizard(solid, hair, trim):
    solid.tube(0.08, 0.12, 0.36, 0.34, trim, sides=16)
    solid.tube(0.12, 0.36, 0.21, 0.11, trim, sides=12)
    with solid.turned(0, (0, 0, 0.36), -16):
        solid.tube(0, 0.24, 0.11, 0.0, trim, sides=10)
    solid.tube(0.12, 0.17, 0.22, 0.205, "metal:#e2a832", sides=14)


def _straw(solid, hair, trim):
    solid.tube(0.08, 0.34, 0.38, 0.02, "thatch:#e0c078", sides=16)


def _builder_cap(solid, hair, trim):
    solid.ball((0, 0, 0.09), 0.232, "smooth:#f0b42a", 12, 0.88)
    solid.tube(0.07, 0.1, 0.27, 0.27, "smooth:#f0b42a", sides=14)


def _crown(solid, hair, trim):
    solid.tube(0.13, 0.2, 0.19, 0.2, "metal:#f0b830", "smooth:#8a2a2a", 10)
    for i in range(6):
        a = i * np.pi / 3
        with solid.turned(0, (0.18 * np.cos(a), 0.18 * np.sin(a), 0.2)):
            solid.tube(0, 0.09, 0.045, 0.0, "metal:#f0b830", sides=5)


def _band(solid, hair, trim):
    solid.tube(0.07, 0.12, 0.222, 0.218, trim, sides=14)
    with solid.turned(180, (-0.2, 0, 0.09), -50):
        solid.box(0, 0.2, -0.035, 0.035, -0.01, 0.01, trim)


def _bun(solid, hair, trim):
    solid.ball((-0.12, 0, 0.25), 0.1, f"rock:{hair}", 8)
    solid.tube(0.2, 0.23, 0.08, 0.08, trim, sides=8)


def _long(solid, hair, trim):
    """Falls over the shoulders on both sides of the face."""
    solid.ball((-0.045, 0, 0.055), 0.237, f"rock:{hair}", 12)
    solid.ball((-0.13, 0, -0.14), 0.2, f"rock:{hair}", 10, 1.3)
    for y in (-0.185, 0.185):
        with solid.turned(0, (0.045, y, 0.06), -90):
            solid.barrel(0, 0.4, 0.07, 0.045, f"rock:{hair}", sides=7)


def _bald(solid, hair, trim):
    """Hair around the ears and at the back only."""
    solid.ball((-0.07, 0, -0.06), 0.22, f"rock:{hair}", 12)


def _turban(solid, hair, trim):
    solid.ball((-0.02, 0, 0.19), 0.2, "smooth:#9a6ac0", 12, 0.75)
    for z, r in ((0.06, 0.25), (0.14, 0.245)):
        solid.tube(z, z + 0.08, r, r, trim, sides=14)


def _feather(solid, hair, trim):
    solid.ball((-0.02, 0, 0.08), 0.23, trim, 12, 0.88)
    solid.tube(0.07, 0.1, 0.33, 0.29, trim, sides=14)
    with solid.turned(160, (-0.05, 0.12, 0.2), 42):
        solid.box(0, 0.28, -0.035, 0.035, -0.01, 0.01, "smooth:#f4efe0")


HATS = {"": lambda *_: None, "helm": _helm, "full": _full_helm, "hood": _hood, "wizard": _wizard, "straw": _straw, "cap": _builder_cap,
        "crown": _crown, "band": _band, "bun": _bun, "long": _long, "bald": _bald, "turban": _turban, "feather": _feather}


def _arm_angles(move, phase, style):
    """Right and left arm: -90 hangs, 0 points forward, 90 up."""
    if move == "run":
        swing = 34 * np.sin(2 * np.pi * phase)
        return -56 - swing * 0.8, -68 + swing
    if move == "gua":
        return -36 + 4 * np.sin(2 * np.pi * phase), -58 - 3 * np.sin(2 * np.pi * phase)
    if style == "shoot":
        return -8 + 14 * np.sin(np.pi * phase), 0
    if style == "cast":
        return -50 + 95 * np.sin(np.pi * min(1, phase * 1.2)), -40
    raised = np.interp(phase, [0, 0.35, 0.6, 0.8, 1], [-60, 110, -25, -35, -60])
    return raised, -60


def _arms(solid, move, phase, wear, skin, main, off, wide, style):
    right, left = _arm_angles(move, phase, style)
    for side, angle, held in ((1, right, main), (-1, left, off)):
        aside = -14 if style == "shoot" and move == "act" else 26 if move == "gua" else 6
        with solid.turned(aside * side, (0.02, side * (0.2 * wide + 0.05), 0.38), angle):
            solid.barrel(0, 0.2, 0.075, 0.065, wear, sides=8)
            solid.barrel(0.2, HAND - 0.04, 0.058, 0.055, skin, sides=8)
            solid.ball((HAND, 0, 0), 0.066, skin, 8)
            if held:
                with solid.turned(0, (HAND, 0, 0)):
                    HELD[held](solid, move, phase)


# ---- what is held: local z points forward while the arm hangs ---------------------------------------------------------------

def _blade(length, width, material="metal:#d4dde8", guard="metal:#c98f2a"):
    def shape(solid, *_):
        solid.tube(-0.1, 0.06, 0.028, 0.028, "smooth:#4a2c18", sides=6)
        solid.box(-0.09, 0.09, -0.03, 0.03, 0.05, 0.085, guard)
        solid.box(-width, width, -0.016, 0.016, 0.085, length, material)
        with solid.turned(0, (0, 0, length)):
            solid.box(-width * 0.55, width * 0.55, -0.014, 0.014, 0, 0.06, material)
    return shape


def _axe(size):
    def shape(solid, *_):
        solid.tube(-0.16, 0.5 * size, 0.026, 0.026, "smooth:#7a5430", sides=6)
        solid.box(0.02, 0.2 * size, -0.02, 0.02, 0.28 * size, 0.5 * size, "metal:#c4ccd6")
        solid.box(-0.16 * size, -0.02, -0.02, 0.02, 0.31 * size, 0.47 * size, "metal:#c4ccd6")
    return shape


def _hammer(size, head="metal:#8d96a4"):
    def shape(solid, *_):
        solid.tube(-0.14, 0.46 * size, 0.027, 0.027, "smooth:#7a5430", sides=6)
        solid.box(-0.13 * size, 0.15 * size, -0.075 * size, 0.075 * size, 0.4 * size, 0.56 * size, head)
    return shape


def _staff(light):
    def shape(solid, move, phase):
        solid.tube(-0.4, 0.46, 0.025, 0.025, "smooth:#7a4a28", sides=6)
        solid.ball((0, 0, 0.54), 0.085 + (0.05 * np.sin(np.pi * phase) if move == "act" else 0), f"glow:{light}", 9)
        solid.tube(0.42, 0.48, 0.05, 0.06, "metal:#e2a832", sides=7)
    return shape


def _bow(solid, move, phase):
    bend = [(-0.12, -0.38), (0.04, -0.22), (0.075, 0.0), (0.04, 0.22), (-0.12, 0.38)]
    with solid.turned(0, (0, 0, 0), -90 if move != "act" else 0):
        for (x0, z0), (x1, z1) in zip(bend[:-1], bend[1:]):
            length = np.hypot(x1 - x0, z1 - z0)
            with solid.turned(0, (x0, 0, z0), np.degrees(np.arctan2(z1 - z0, x1 - x0))):
                solid.barrel(0, length, 0.024, 0.024, "smooth:#9a5a2a", sides=6)
        pull = -0.24 * np.sin(np.pi * min(1, phase * 1.6)) if move == "act" and phase < 0.62 else 0
        for z in (-0.38, 0.38):
            length = np.hypot(pull, z)
            with solid.turned(0, (-0.12, 0, z), np.degrees(np.arctan2(-z, pull or -1e-6))):
                solid.barrel(0, length, 0.008, 0.008, "smooth:#f4ecd8", sides=4)
        if move == "act" and phase < 0.62:
            solid.barrel(pull - 0.1, 0.3 + pull, 0.014, 0.014, "smooth:#e0c898", sides=4)


def _shield(colour, rim, size=1.0):
    def shape(solid, *_):
        with solid.turned(-90, (0.0, -0.07, 0.02)):
            solid.barrel(0, 0.05, 0.22 * size, 0.22 * size, rim, sides=14)
            solid.barrel(0.05, 0.065, 0.18 * size, 0.18 * size, colour, sides=14)
            solid.barrel(0.06, 0.1, 0.06 * size, 0.03 * size, "metal:#e2a832", sides=8)
    return shape


def _club(solid, *_):
    solid.tube(-0.12, 0.5, 0.035, 0.1, "smooth:#7a4424", sides=8)
    solid.ball((0, 0, 0.52), 0.125, "rock:#8a5030", 8)


def _spear(solid, *_):
    solid.tube(-0.45, 0.6, 0.022, 0.022, "smooth:#8a5a30", sides=6)
    solid.tube(0.6, 0.78, 0.05, 0.0, "metal:#dfe6ee", sides=6)
    solid.tube(0.54, 0.6, 0.05, 0.05, "smooth:#d0302a", sides=6)


def _sack(solid, *_):
    solid.ball((-0.02, 0, -0.14), 0.19, "rock:#c4a06a", 10)
    solid.tube(0.0, 0.08, 0.06, 0.075, "rock:#b08a54", sides=8)


def _powder(solid, move, phase):
    with solid.turned(0, (0.06, -0.12, 0.1)):
        solid.keg(0, 0, -0.13, 0.14, "planks:#b0442c", "smooth:#3a2a1c")
        solid.crystal((0, 0, 0.3), 0.04, 0.04, 0.12, "glow:#ffb02a")


def _drum(solid, *_):
    with solid.turned(0, (0.08, 0.1, 0.02), 90):
        solid.tube(-0.1, 0.1, 0.17, 0.17, "smooth:#c0342a", "smooth:#f4e8cc", 12)


def _fan(solid, *_):
    for i in range(5):
        with solid.turned(0, (0, 0, 0.02), 50 + i * 20):
            solid.box(0, 0.28, -0.01, 0.01, -0.03, 0.03, "smooth:#f2e8d4" if i % 2 else "smooth:#7ac0a0")


def _book(solid, *_):
    solid.box(-0.03, 0.03, -0.1, 0.1, -0.04, 0.2, "smooth:#7a2a5a")


HELD = {
    "dagger": _blade(0.3, 0.03), "sword": _blade(0.5, 0.04), "great": _blade(0.82, 0.055), "gold": _blade(0.62, 0.05, "metal:#f0c04a"),
    "saber": _blade(0.52, 0.045, "metal:#dfe6ee", "metal:#c0342a"), "axe": _axe(1.0), "greataxe": _axe(1.5), "hammer": _hammer(0.8),
    "maul": _hammer(1.35), "goldmaul": _hammer(1.4, "metal:#e2a832"), "bell": _hammer(1.3, "metal:#b8743a"), "club": _club, "spear": _spear, "bow": _bow,
    "fire": _staff("#ff8a2a"), "ice": _staff("#8ae0ff"), "magic": _staff("#c07aff"), "life": _staff("#7aff9a"), "star": _staff("#ffe27a"),
    "shield": _shield("smooth:#b8402c", "metal:#8d96a4"), "oak": _shield("planks:#a67a4a", "metal:#6d747e", 0.9),
    "blue": _shield("smooth:#2f5fae", "metal:#e2a832", 1.15), "sack": _sack, "powder": _powder, "drum": _drum, "fan": _fan, "book": _book,
}


def _cloud(solid, phase):
    """What heavenly people stand on."""
    for i in range(7):
        a = i * 2.4 + 0.4 * np.sin(2 * np.pi * phase)
        r = 0.0 if i == 0 else 0.24
        solid.ball((r * np.cos(a), r * np.sin(a), -0.02 + 0.02 * np.sin(2 * np.pi * phase + i)), 0.19 - 0.012 * i, "glow:#dfe8f4", 9, 0.6)
