"""Where people work: barracks, portal, laboratory, the makers of spells and weapons, builders."""
import numpy as np

from ..camera import draw
from ..picture import hexed, rgb
from ..solids import Solid, spot
from .style import (BRONZE, DARK_IRON, DARK_WOOD, GOLD, IRON, PALE_WOOD, Style, by_level, house_roof, house_walls,
                    middle, round_tower)


def barracks(level="1", phase="0"):
    """A long house with a drill yard in front."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    with solid.turned(0, middle(3), size=1.18):
        high = 0.78 + 0.035 * level
        with solid.turned(0, (-0.5, 0, 0)):
            _long_house(solid, high, house_walls(style), house_roof(style))
            if phase:
                solid.smoke(-0.2, 0.6, high + 0.74, phase, 0.09)
        _weapon_rack(solid, 0.55, -0.85, style)
        _dummy(solid, 0.75, 0.35, phase)
        if level >= 4:
            _dummy(solid, 0.95, -0.3, phase + 0.5)
        if level >= 5:
            round_tower(solid, style, -0.95, 1.05 if level < 8 else 1.1, 0.26, high + 0.35, True)
        if level >= 8:
            round_tower(solid, style, -0.95, -1.1, 0.26, high + 0.5, True)
        solid.banner(1.2, 1.2, 0.05, style.cloth, 0.95)
        solid.banner(1.2, -1.2, 0.05, style.cloth, 0.95)
    return draw(solid)


def _long_house(solid, high, walls, roof):
    solid.box(-0.6, 0.6, -1.15, 1.15, 0.05, 0.2, "stone:#8d8574")
    solid.box(-0.55, 0.55, -1.1, 1.1, 0.2, high, walls)
    with solid.turned(90):
        solid.gable(1.1, 0.55, high, high + 0.62, roof, walls, 0.13)
    for along in (-0.75, 0.75):
        solid.window(0.55, along, 0.4, 0.16, 0.22)
    solid.door(0.55, 0, 0.2, 0.34, 0.46)
    solid.window(-1.1, 0, 0.42, 0.16, 0.22)
    solid.chimney(-0.2, 0.6, high, high + 0.72)


def _weapon_rack(solid, x, y, style):
    with solid.turned(0, (x, y, 0.05)):
        solid.box(-0.3, 0.3, -0.02, 0.02, 0.22, 0.27, DARK_WOOD)
        for i in range(4):
            with solid.turned(0, (-0.24 + 0.16 * i, 0.04, 0)):
                solid.tube(0, 0.46, 0.014, 0.014, PALE_WOOD, sides=5)
                solid.tube(0.46, 0.56, 0.035, 0.0, "metal:#c9d2dc", sides=5)


def _dummy(solid, x, y, phase):
    """A figure of straw that swings when it is hit."""
    with solid.turned(35 + 18 * np.sin(2 * np.pi * phase), (x, y, 0.05)):
        solid.tube(0, 0.5, 0.03, 0.03, DARK_WOOD, sides=6)
        solid.tube(0.18, 0.42, 0.09, 0.1, "thatch:#d8b468", sides=10)
        solid.ball((0, 0, 0.52), 0.075, "thatch:#e0c078", 8)
        solid.box(-0.02, 0.02, -0.2, 0.2, 0.32, 0.37, PALE_WOOD)


def portal(level="1", phase="0"):
    """A ring of stones around a gate of light, out of which the shadows step."""
    solid, level, phase = Solid(), min(8, int(level)), float(phase)
    stone = by_level(level, "#8a8480", "#6a6478", "#5f586e", "#4c4660", "#584c74", "#5a3f50", "#3a4a66", "#2f2a3a")
    stone = f"blocks:{stone}"
    light = by_level(level, "#8a6aff", "#a05aff", "#c06aff", "#7a6aff", "#ff6ad0", "#ff5a5a", "#3ab0ff", "#ffb02a")
    trim = stone if level < 3 else IRON if level < 6 else GOLD
    middle_z, radius = 1.02 + 0.015 * level, 0.72 + 0.015 * level
    with solid.turned(0, middle(3), size=1.18):
        for step in range(3):
            solid.tube(0.08 * step, 0.08 * (step + 1), 1.2 - 0.17 * step, 1.16 - 0.17 * step, stone, sides=8)
        with solid.turned(45, (-0.2, -0.2, middle_z)):              # looks to the front
            _gate_of_light(solid, radius, light, phase)
        with solid.turned(135, (-0.2, -0.2, middle_z)):
            for i in range(12):
                angle = np.pi * (i + 0.5) / 6
                with solid.turned(0, (radius * np.cos(angle), 0, radius * np.sin(angle)), np.degrees(angle)):
                    solid.box(-0.08, 0.16, -0.16, 0.16, -0.19, 0.19, trim if i % 3 == 1 else stone)
        for x, y in ((0.95, -0.75), (-0.75, 0.95), (1.05, 0.1), (0.1, 1.05))[:2 * min(2, level // 2)]:
            with solid.turned(0, (x, y, 0.08)):
                solid.block(0.1, 0, 0.3 + 0.04 * level, stone)
                solid.crystal((0, 0, 0.5 + 0.04 * level), 0.1, 0.14, 0.24, f"glow:{light}")
    return draw(solid)


def _gate_of_light(solid, radius, colour, phase):
    """Paler towards its middle, into which sparks are drawn."""
    for size, pale in ((1, 0), (0.7, 0.2), (0.36, 0.5)):
        shade = hexed(round(part * (1 - pale) + 255 * pale) for part in rgb(colour))
        solid.barrel(-0.04, 0.04 + 0.02 * pale, radius * size, radius * size, f"glow:{shade}", sides=22)
    for i in range(9):
        far = radius * (0.3 + 0.6 * ((i * 0.37 + 1 - phase) % 1))
        solid.ball((0.1, *spot(far, 2 * np.pi * (i / 9 + phase / 3))), 0.045, "glow:#ffffff", 6)


def laboratory(level="1", phase="0"):
    """A round study with a telescope and glowing flasks."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    glow = by_level(level // 4 + 1, "#6affb0", "#7ae0ff", "#c08aff")
    with solid.turned(0, middle(3), size=1.22):
        high = 0.95 + 0.05 * level
        with solid.turned(0, (-0.3, -0.3, 0)):
            _study(solid, style, high)
            with solid.turned(20 + 25 * np.sin(2 * np.pi * phase), (0, 0, high + 0.95), pitch=38):
                solid.barrel(-0.28, 0.15, 0.075, 0.09, BRONZE)
                solid.barrel(0.15, 0.45, 0.1, 0.115, GOLD, f"glow:{glow}")
        for side in (0.44, -0.44):
            solid.window(side, -0.62, 0.5, 0.15, 0.26, f"glow:{glow}")
        solid.door(0.43, -0.15, 0.1, 0.28, 0.46)
        flasks = (0.95, 0.5), (0.45, 1.0), (1.05, -0.4), (-0.4, 1.05), (0.85, 0.95), (1.1, 0.05)
        for i, (x, y) in enumerate(flasks[:2 + level // 2]):
            colour = ("#6affb0", "#ff8ac0", "#7ae0ff", "#ffd24a")[i % 4]
            with solid.turned(0, (x, y, 0.07)):
                solid.tube(0, 0.12, 0.12, 0.12, DARK_WOOD, sides=8)
                solid.ball((0, 0, 0.24 + 0.015 * np.sin(2 * np.pi * phase + i)), 0.11, f"glow:{colour}", 10)
                solid.tube(0.32, 0.44, 0.035, 0.035, "smooth:#e8f0f0", sides=8)
        if level >= 7:
            solid.banner(1.15, 1.15, 0.05, style.cloth, 1.0)
    return draw(solid)


def _study(solid, style, high):
    walls, roof = (house_walls(style), style.roof) if style.level > 1 else ("timber:#cdb68e", "tiles:#8a5a3a")
    solid.tube(0.07, 0.22, 0.84, 0.8, "stone:#8d8574", sides=8)
    solid.tube(0.22, high, 0.74, 0.74, walls, sides=8)
    solid.tube(high, high + 0.08, 0.84, 0.84, style.trim, sides=8)
    solid.tube(high + 0.08, high + 0.55, 0.86, 0.3, roof, sides=8)
    solid.tube(high + 0.55, high + 0.75, 0.26, 0.26, walls, sides=8)
    solid.tube(high + 0.75, high + 0.8, 0.32, 0.32, style.trim, sides=8)


def spell_factory(level="1", phase="0"):
    """A witch's crooked hut with a cauldron before it; the brew moves while a spell is made."""
    style, solid, phase = Style(level), Solid(), float(phase)
    level = style.level
    brew = by_level(level, "#b06aff", "#5ad08a", "#ff6ac0", "#5ad0ff", "#ffb03a", "#ff5a5a", "#7a8cff", "#e8e0ff")
    with solid.turned(0, middle(3), size=1.2):
        with solid.turned(0, (-0.38, -0.38, 0)):
            _witch_hut(solid, style, f"glow:{brew}")
        with solid.turned(0, (0.62, 0.62, 0.14)):
            _cauldron(solid, level, f"glow:{brew}", phase)
        kegs = (1.1, -0.35), (-0.35, 1.1), (1.0, -0.75), (-0.75, 1.0), (1.15, 0.05), (0.05, 1.15)
        for i, (x, y) in enumerate(kegs[:level]):
            solid.keg(x, y, 0.05, 0.1, "planks:#7a5a8a" if i % 2 else "planks:#8a6a44", f"glow:{brew}")
        if level >= 4:
            for x, y in ((1.1, -1.1), (-1.1, 1.1)):
                with solid.turned(0, (x, y, 0.05)):
                    solid.tube(0, 0.7, 0.08, 0.06, style.wall, sides=8)
                    solid.crystal((0, 0, 0.84), 0.1, 0.14, 0.24, f"glow:{brew}")
    return draw(solid)


def _witch_hut(solid, style, light):
    hat = by_level(style.level, "#6a5a7a", "#5a4a8a", "#6a3f8a", "#4a3a8a", "#7a2f6a", "#3a3f7a", "#5a2a7a", "#3a2a5a")
    hat, high = f"tiles:{hat}", 0.72 + 0.03 * style.level
    solid.tube(0.05, 0.16, 0.74, 0.7, "stone:#6a6470", sides=10)
    solid.tube(0.16, high, 0.62, 0.68, house_walls(style), sides=10)
    solid.tube(high - 0.04, high + 0.5, 0.92, 0.36, hat, sides=12)
    with solid.turned(20, (0, 0, high + 0.48), 8):
        solid.tube(0, 0.4, 0.37, 0.17, hat, sides=12)
        with solid.turned(0, (0, 0, 0.38), 22):
            solid.tube(0, 0.36, 0.17, 0.0, hat, sides=10)
    solid.tube(high + 0.02, high + 0.1, 0.9, 0.82, style.trim, sides=12)
    solid.door(0.6, 0.16, 0.12, 0.28, 0.44)
    solid.window(-0.6, 0.16, 0.36, 0.18, 0.2, light)


def _cauldron(solid, level, brew, phase):
    solid.flame(0.1, 0.1, -0.14, 0.16, phase)
    solid.tube(0.05, 0.2, 0.2, 0.36, DARK_IRON, sides=16)
    solid.tube(0.2, 0.42, 0.36, 0.34, DARK_IRON if level < 7 else BRONZE, sides=16)
    solid.tube(0.42, 0.47, 0.39, 0.39, IRON if level < 5 else GOLD, brew, sides=16)
    for i in range(5):
        risen = (phase + i / 5) % 1
        solid.ball((*spot(0.2, i * 2.4), 0.49 + 0.3 * risen), 0.07 * (1 - risen * 0.6), brew, 8)


def smithy(phase="0"):
    """Forge with a tall chimney, an anvil in front."""
    solid, phase = Solid(), float(phase)
    with solid.turned(0, middle(3), size=1.2):
        with solid.turned(0, (-0.45, -0.2, 0)):
            solid.box(-0.72, 0.72, -0.9, 0.9, 0.05, 0.3, "stone:#857d70")
            solid.box(-0.68, 0.68, -0.86, 0.86, 0.3, 0.95, "timber:#e2d2ac")
            with solid.turned(90):
                solid.gable(0.86, 0.68, 0.95, 1.62, "tiles:#8a3f2c", "timber:#e2d2ac", 0.14)
            solid.door(0.68, 0.45, 0.05, 0.34, 0.56)
            solid.window(0.68, -0.4, 0.45, 0.3, 0.24, "glow:#ff9a3a")
            solid.window(-0.86, 0.0, 0.5, 0.2, 0.24)
        with solid.turned(0, (0.45, -0.95, 0)):
            _forge(solid, phase)
        with solid.turned(30, (0.75, 0.35, 0.05)):
            _anvil(solid)
        solid.keg(0.3, 0.95, 0.05, 0.13, lid="glow:#4a9ad0")
        solid.crate(1.0, 0.95, 0.05, 0.12)
        for i in range(3):
            with solid.turned(10 * i, (0.95, -0.3 + 0.04 * i, 0.05 + 0.05 * i)):
                solid.barrel(-0.18, 0.18, 0.03, 0.03, "metal:#8d96a2", sides=6)
    return draw(solid)


def _forge(solid, phase):
    solid.block(0.3, 0.05, 0.75, "stone:#77706a", "glow:#ff7a1a")
    solid.block(0.2, 0.75, 1.95, "stone:#77706a", "smooth:#1c1612")
    solid.block(0.24, 1.85, 1.93, "stone:#8a837a", "smooth:#1c1612")
    solid.window(0.3, 0, 0.2, 0.28, 0.28, "glow:#ff7a1a", "smooth:#2a2420")
    solid.smoke(0, 0, 1.95, phase, 0.11, "#8f8a86")


def _anvil(solid):
    solid.tube(0, 0.2, 0.15, 0.14, "logs:#7a5a3c", sides=10)
    solid.box(-0.2, 0.16, -0.07, 0.07, 0.28, 0.38, "metal:#5c636d")
    solid.box(-0.08, 0.08, -0.05, 0.05, 0.2, 0.28, "metal:#5c636d")
    with solid.turned(0, (0.16, 0, 0.34)):
        solid.barrel(0, 0.14, 0.05, 0.0, "metal:#5c636d")


def builder_hut():
    solid = Solid()
    with solid.turned(0, middle(2), size=1.25):
        solid.box(-0.52, 0.38, -0.5, 0.5, 0.04, 0.6, "planks:#a87e50")
        solid.gable(0.45, 0.5, 0.6, 1.08, "thatch:#c8a55c", "planks:#b08658", 0.14)
        solid.door(0.38, 0, 0.04, 0.26, 0.42, "planks:#5f3f24")
        solid.window(-0.5, -0.1, 0.28, 0.18, 0.18)
        solid.crate(0.66, -0.42, 0.04, 0.1)
        solid.keg(0.68, 0.34, 0.04, 0.09)
        for i in range(4):
            aside, z = 0.035 * (i % 2), 0.05 * i
            solid.box(-0.5 + 0.02 * i, 0.3, 0.66 + aside, 0.74 + aside, 0.04 + z, 0.085 + z, "planks:#c9a068")
        with solid.turned(30, (0.3, 0.78, 0.04), pitch=75):
            solid.barrel(0, 0.34, 0.016, 0.016, DARK_WOOD, sides=5)
            solid.box(0.3, 0.36, -0.08, 0.08, -0.03, 0.03, "metal:#8d96a2")
    return draw(solid)
