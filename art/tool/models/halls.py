"""Where power lives: town hall, clan castle, the heroes' temple."""
from ..camera import draw
from ..picture import f_bright, stacked
from ..solids import Solid, spot
from .style import DARK_IRON, GOLD, Style, by_level, house_roof, house_walls, middle, round_tower
from .yards import ruins


def town_hall(level="1"):
    """Grows from a log house with a thatched roof to a palace with four towers."""
    style, solid = Style(level), Solid()
    level = style.level
    walls, roof = house_walls(style), house_roof(style)
    with solid.turned(0, middle(4), size=1.3 if level < 5 else 1.2):
        base = 0.06 + 0.03 * min(level, 6)
        solid.box(-1.15, 1.15, -0.95, 0.95, 0, base, "stone:#8d8574")
        high = base + 0.8 + 0.03 * level
        solid.box(-1.05, 1.05, -0.85, 0.85, base, high, walls)
        if level >= 5:
            solid.box(-1.1, 1.1, -0.9, 0.9, high - 0.08, high, style.trim)
        _hall_front(solid, style, base)
        if level < 4:
            solid.gable(1.05, 0.85, high, high + 0.85, roof, walls, 0.16)
            solid.chimney(-0.5, -0.3, high + 0.2, high + 0.95)
            if level >= 2:
                _wing(solid, base, walls, roof)
        else:
            _upper_storey(solid, style, high, roof, walls)
        if level >= 5:
            corners = ((1.25, -1.2), (-1.2, 1.25), (-1.25, -1.25), (1.3, 1.3))[:max(2, level - 3)]
            for i, (x, y) in enumerate(sorted(corners)):            # those behind first
                tall = 1.25 + 0.06 * level if (x, y) != (1.3, 1.3) else 0.8
                round_tower(solid, style, x, y, 0.3, tall, level >= 8 and i < 3)
        if level >= 3:
            solid.banner(1.6, -0.2, 0, style.cloth, 1.0)
            solid.banner(-0.2, 1.6, 0, style.cloth, 1.0)
        if level == 1:
            solid.keg(1.45, -0.6, 0.05)
            solid.crate(-0.7, 1.35, 0.05)
            solid.banner(1.5, 1.5, 0, "#c8372d", 1.2)
    return draw(solid)


def _steps(solid, side, along, width, material, count=3):
    for i in range(count):
        end, z = abs(side) + 0.09 * (count - i), 0.05 * (i + 1)
        if side > 0:
            solid.box(abs(side), end, along - width / 2, along + width / 2, 0, z, material)
        else:
            solid.box(along - width / 2, along + width / 2, abs(side), end, 0, z, material)


def _wing(solid, base, walls, roof):
    """Towards the lower left."""
    with solid.turned(90, (0.35, 0.95, 0)):
        solid.box(-0.3, 0.42, -0.42, 0.42, 0.05, base + 0.62, walls)
        solid.gable(0.42, 0.42, base + 0.62, base + 1.08, roof, walls, 0.1)
        solid.door(0.42, 0, base, 0.3, 0.44)


def _hall_front(solid, style, base):
    _steps(solid, 1.15, 0, 0.6, "blocks:#b8b2a4")
    solid.door(1.05, 0, base, 0.36, 0.52, "planks:#7a4a26", style.trim if style.level > 4 else "smooth:#3a2616")
    for along in (-0.58, 0.58):
        solid.window(1.05, along, base + 0.26)
    for along in (-0.8, -0.4) if style.level in (2, 3) else (-0.7, -0.25, 0.25, 0.7):
        solid.window(-0.85, along, base + 0.26)
    if style.level >= 6:
        for along in (-0.26, 0.26):
            with solid.turned(0, (1.3, along, 0)):
                solid.tube(0, base + 0.62, 0.05, 0.045, "smooth:#efe8d8", sides=10)
        solid.box(1.05, 1.4, -0.36, 0.36, base + 0.62, base + 0.7, style.trim)


def _upper_storey(solid, style, z, roof, walls):
    level = style.level
    solid.hip(1.05, 0.85, z, z + 0.42, roof, 0.55, 0.14)
    top = z + 0.72 + 0.035 * level
    solid.box(-0.62, 0.62, -0.5, 0.5, z, top, walls)
    for along in (-0.28, 0.28):
        solid.window(0.62, along * 0.8, top - 0.34, 0.13, 0.2)
        solid.window(-0.5, along, top - 0.34, 0.13, 0.2)
    if level < 9:
        solid.hip(0.62, 0.5, top, top + 0.5 + 0.02 * level, roof, 0.2, 0.13)
        if level >= 6:
            solid.ball((0.2, 0, top + 0.56 + 0.02 * level), 0.06, GOLD, 8)
            solid.ball((-0.2, 0, top + 0.56 + 0.02 * level), 0.06, GOLD, 8)
    else:
        solid.box(-0.68, 0.68, -0.56, 0.56, top - 0.06, top + 0.02, GOLD)
        with solid.turned(0, (0, 0, top)):
            _dome(solid, style)


def _dome(solid, style):
    solid.tube(0, 0.24, 0.4, 0.4, style.wall, sides=20)
    solid.tube(0.24, 0.3, 0.46, 0.46, GOLD, sides=20)
    profile = (0.3, 0.42), (0.46, 0.38), (0.6, 0.26), (0.7, 0.08)
    for (low, wide), (high, narrow) in zip(profile, profile[1:]):
        solid.tube(low, high, wide, narrow, style.roof if style.level < 11 else GOLD, sides=20)
    solid.tube(0.7, 0.95, 0.05, 0.0, style.roof if style.level < 11 else GOLD, sides=20)
    if style.level >= 10:
        solid.crystal((0, 0, 1.08), 0.09, 0.14, 0.2, "glow:#ffd24a" if style.level == 10 else "glow:#8ae0ff")


def clan_castle(level="1", broken="0"):
    """A gatehouse that grows taller; broken: grey ruins of itself."""
    level = int(level)
    style, solid = Style([1, 3, 4, 6, 8, 10, 11][min(level, 6)]), Solid()
    if broken == "1":
        return _castle_ruins()
    tall = 1.15 + 0.17 * level
    with solid.turned(0, middle(3), size=1.2):
        solid.box(-0.72, 0.72, -0.72, 0.72, 0, tall, style.wall)
        solid.box(-0.8, 0.8, -0.8, 0.8, tall, tall + 0.12, style.trim, style.floor)
        solid.merlons(0.8, tall + 0.12, 0.18, style.wall, 4)
        for side in (0.72, -0.72):
            solid.door(side, 0, 0.08, 0.44, 0.62, "planks:#5f3c20", "blocks:#cfc8b8")
            for along in (-0.42, 0.42):
                solid.window(side, along, tall * 0.62, 0.12, 0.26)
        corners = ((0.86, -0.86), (-0.86, 0.86), (-0.86, -0.86), (0.9, 0.9))[:by_level(max(1, level), 2, 3, 3, 4)]
        for x, y in sorted(corners):
            height = tall + 0.2 if (x, y) != (0.9, 0.9) else 0.75
            round_tower(solid, style, x, y, 0.27, height, level >= 3 and x * y < 0)
        if level >= 3:
            solid.block(0.42, tall + 0.12, tall + 0.62, style.wall)
            solid.roof(0.42, tall + 0.62, tall + 1.0 + 0.05 * level, style.roof, 0.1)
    return draw(solid)


def _castle_ruins():
    solid = Solid()
    with solid.turned(0, middle(3), size=1.2):
        for x, y, high in ((-0.8, -0.8, 0.9), (0.8, -0.8, 0.6), (-0.8, 0.8, 0.7), (0, -0.8, 0.5), (-0.8, 0, 0.55),
                           (0.75, 0.7, 0.3)):
            with solid.turned(0, (x, y, 0)):
                solid.block(0.26, 0, high, "stone:#8f8a80")
        for i in range(9):
            solid.stone((*spot(0.3 * (i % 3 + 1), i * 2.4), 0.08), 0.13, "rock:#8f8a80", i)
        solid.banner(0.1, 0.1, 0.05, "#7a6a5a", 0.8)
    return draw(solid)


def hero_hall(level="1"):
    """A temple; heroes stand on its steps."""
    style, solid = Style(max(3, int(level) + 1)), Solid()
    level = int(level)
    column = "smooth:#efe8da" if level > 2 else "smooth:#cfc4ae"
    with solid.turned(0, middle(3), size=1.2):
        for i in range(3):
            solid.block(1.2 - 0.08 * i, 0.07 * i, 0.07 * (i + 1), "blocks:#b8b0a0", "blocks:#c8c0b0")
        high = 1.05 + 0.03 * level
        solid.box(-0.72, 0.32, -0.62, 0.62, 0.21, high, style.wall)
        solid.door(0.32, 0, 0.21, 0.36, 0.6, "glow:#ffd98a", style.trim)
        for y in (-0.78, -0.26, 0.26, 0.78):
            for x in (0.82,) if abs(y) < 0.5 else (0.82, 0.3, -0.25, -0.8):
                with solid.turned(0, (x, y, 0.21)):
                    solid.tube(0, 0.06, 0.12, 0.11, "smooth:#d8d0c0", sides=12)
                    solid.tube(0.06, high - 0.3, 0.085, 0.075, column, sides=12)
                    solid.tube(high - 0.3, high - 0.21, 0.11, 0.12, style.trim, sides=12)
        solid.box(-0.95, 0.97, -0.92, 0.92, high, high + 0.12, "smooth:#d8cfbc")
        if level >= 3:
            solid.box(-0.97, 0.99, -0.94, 0.94, high + 0.04, high + 0.08, GOLD)
        solid.gable(0.95, 0.9, high + 0.12, high + 0.62, style.roof, "smooth:#e0d6c2", 0.08)
        with solid.turned(0, (0.96, 0, high + 0.28)):
            solid.barrel(0, 0.05, 0.13, 0.13, GOLD)
        for y in (-1.15, 1.15):
            with solid.turned(0, (1.12, y, 0.07)):
                solid.tube(0, 0.34, 0.09, 0.12, DARK_IRON, "glow:#ff9a2a", sides=10)
            solid.flame(1.12, y, 0.42, 0.12 + 0.008 * level, y)
    return draw(solid)


def besieged(level="1", lost="0"):
    """A town hall on the clan war's map, the more on fire the more stars it has lost."""
    solid, lost = Solid(), int(lost)
    if lost < 3:
        picture = town_hall(level)
        if not lost:
            return picture
        fires = [(1.0, 0.4, 0.9, 0.5), (0.3, 1.1, 0.8, 0.42), (-0.1, -0.1, 1.6, 0.6), (0.9, -0.9, 0.6, 0.46)][:2 * lost]
        with solid.turned(0, middle(4), size=1.2):
            for i, (x, y, z, size) in enumerate(fires):
                solid.flame(x, y, z, size, i * 0.3)
        return stacked([f_bright(picture, "0.82"), draw(solid, 0)])
    return ruins("4")
