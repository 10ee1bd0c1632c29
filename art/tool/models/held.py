"""How fighters move their arms, and what they hold: local z points forward while the arm hangs."""
import numpy as np


def arm_angles(move, phase, style):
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


def _book(solid, *_):
    solid.box(-0.03, 0.03, -0.1, 0.1, -0.04, 0.2, "smooth:#7a2a5a")


HELD = {
    "dagger": _blade(0.3, 0.03), "sword": _blade(0.5, 0.04), "great": _blade(0.82, 0.055),
    "gold": _blade(0.62, 0.05, "metal:#f0c04a"), "saber": _blade(0.52, 0.045, "metal:#dfe6ee", "metal:#c0342a"),
    "axe": _axe(1.0), "greataxe": _axe(1.5), "hammer": _hammer(0.8), "maul": _hammer(1.35),
    "bell": _hammer(1.3, "metal:#b8743a"), "club": _club, "spear": _spear, "bow": _bow,
    "fire": _staff("#ff8a2a"), "ice": _staff("#8ae0ff"), "magic": _staff("#c07aff"), "life": _staff("#7aff9a"),
    "star": _staff("#ffe27a"),
    "shield": _shield("smooth:#b8402c", "metal:#8d96a4"), "oak": _shield("planks:#a67a4a", "metal:#6d747e", 0.9),
    "blue": _shield("smooth:#2f5fae", "metal:#e2a832", 1.15),
    "sack": _sack, "powder": _powder, "drum": _drum, "book": _book,
}
