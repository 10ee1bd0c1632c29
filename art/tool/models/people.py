"""Soldiers, heroes and villagers: small people with large heads who walk, strike and stand.

Everyone looks along +x. `move` is run, act or gua; `phase` goes from 0 to 1 through the movement.
"""
import numpy as np

from ..camera import draw
from ..solids import Solid, spot
from .held import HELD, arm_angles
from .style import angle_of_facing

SKIN = "smooth:#f0bd8e"
HAND = 0.36                                                # length of an arm


def person(facing="7", move="run", phase="0", size="1", hair="#5a3420", hat="", wear="#4a78c0", legs="#5a4632",
           trim="#d8b060", main="", off="", cape="", build="1", beard="", robe="0", fly="0", style="strike"):
    """A human. wear, legs, trim, cape: colours; hat, main, off: see HATS and HELD; style: strike, shoot or cast."""
    solid, phase = Solid(), float(phase)
    wear, trim = _cloth(wear), _cloth(trim)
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
            _head(solid, hair, hat, beard, trim)
            _arms(solid, move, phase, wear, main, off, wide, style)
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


def _head(solid, hair, hat, beard, trim):
    with solid.turned(0, (0.02, 0, 0.66)):
        solid.ball((0, 0, 0), 0.215, SKIN, 14)
        for y in (-0.078, 0.078):
            solid.ball((0.185, y, 0.02), 0.042, "smooth:#1c1410", 7)
            solid.ball((0.219, y + 0.012, 0.034), 0.013, "glow:#ffffff", 5)
            with solid.turned(0, (0.2, y, 0.085), 10):
                solid.box(-0.012, 0.012, -0.038, 0.038, -0.009, 0.009, f"smooth:{hair}")
        solid.ball((0.218, 0, -0.03), 0.034, SKIN, 6)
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


def _crown(solid, hair, trim):
    solid.tube(0.13, 0.2, 0.19, 0.2, "metal:#f0b830", "smooth:#8a2a2a", 10)
    for i in range(6):
        with solid.turned(0, (*spot(0.18, i * np.pi / 3), 0.2)):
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
    for z, radius in ((0.06, 0.25), (0.14, 0.245)):
        solid.tube(z, z + 0.08, radius, radius, trim, sides=14)


def _feather(solid, hair, trim):
    solid.ball((-0.02, 0, 0.08), 0.23, trim, 12, 0.88)
    solid.tube(0.07, 0.1, 0.33, 0.29, trim, sides=14)
    with solid.turned(160, (-0.05, 0.12, 0.2), 42):
        solid.box(0, 0.28, -0.035, 0.035, -0.01, 0.01, "smooth:#f4efe0")


HATS = {
    "": lambda *_: None, "helm": _helm, "full": _full_helm, "hood": _hood, "wizard": _wizard, "straw": _straw,
    "crown": _crown, "band": _band, "bun": _bun, "long": _long, "bald": _bald, "turban": _turban, "feather": _feather,
}


def _arms(solid, move, phase, wear, main, off, wide, style):
    right, left = arm_angles(move, phase, style)
    for side, angle, held in ((1, right, main), (-1, left, off)):
        aside = -14 if style == "shoot" and move == "act" else 26 if move == "gua" else 6
        with solid.turned(aside * side, (0.02, side * (0.2 * wide + 0.05), 0.38), angle):
            solid.barrel(0, 0.2, 0.075, 0.065, wear, sides=8)
            solid.barrel(0.2, HAND - 0.04, 0.058, 0.055, SKIN, sides=8)
            solid.ball((HAND, 0, 0), 0.066, SKIN, 8)
            if held:
                with solid.turned(0, (HAND, 0, 0)):
                    HELD[held](solid, move, phase)


def _cloud(solid, phase):
    """What heavenly people stand on."""
    for i in range(7):
        x, y = spot(0 if i == 0 else 0.24, i * 2.4 + 0.4 * np.sin(2 * np.pi * phase))
        z = -0.02 + 0.02 * np.sin(2 * np.pi * phase + i)
        solid.ball((x, y, z), 0.19 - 0.012 * i, "glow:#dfe8f4", 9, 0.6)
