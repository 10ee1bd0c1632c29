"""What buildings have in common: materials and parts by their level, their place, where a turning weapon looks."""
import numpy as np

WOOD, DARK_WOOD, PALE_WOOD = "planks:#9a7148", "planks:#6b4a2c", "planks:#b8905c"
IRON, DARK_IRON, GOLD, BRONZE = "metal:#6d747e", "metal:#40454e", "metal:#e2a832", "metal:#a8723a"

LOOKS = [                                                   # by level: wall, trim, roof, cloth, metal
    ("logs:#8f683f", DARK_WOOD, "planks:#a08050", "#b8a888", IRON),
    ("planks:#a67a4a", WOOD, "planks:#8a6a44", "#c8b070", DARK_IRON),
    ("stone:#b8a284", DARK_WOOD, "tiles:#9c5a34", "#c05a2c", IRON),
    ("stone:#b8b4a8", "smooth:#8a8d90", "tiles:#b04c2c", "#c8372d", DARK_IRON),
    ("blocks:#c6c2b6", "smooth:#d2cfc4", "tiles:#a83a2c", "#e8a23a", IRON),
    ("blocks:#aab4c6", IRON, "tiles:#3f6ea8", "#3f74c9", BRONZE),
    ("blocks:#b0a4c0", BRONZE, "tiles:#6a4a9a", "#8a4fc0", DARK_IRON),
    ("blocks:#98a6c0", GOLD, "tiles:#2f4f86", "#3f74c9", BRONZE),
    ("blocks:#bc9c84", BRONZE, "tiles:#8c2c24", "#c8372d", DARK_IRON),
    ("blocks:#dcc89c", GOLD, "tiles:#2f7f78", "#2f9a94", GOLD),
    ("blocks:#e6e2dc", GOLD, "tiles:#6a3fa8", "#a04fe0", "metal:#dfe6ee"),
    ("blocks:#8492c0", "metal:#ffcf4a", "tiles:#d09a2c", "#ffb81f", GOLD),
]


class Style:
    """What a building of a level is made of: wood, then stone, then iron, gold and marble."""

    def __init__(self, level):
        self.level = max(1, min(len(LOOKS), int(level)))
        self.wall, self.trim, self.roof, self.cloth, self.metal = LOOKS[self.level - 1]
        self.is_wooden = self.level <= 2
        self.floor = WOOD if self.level <= 3 else "blocks:#a9a59a"


def house_walls(style):
    """Timber framing for the first stone levels looks homelier than bare stone."""
    return by_level(style.level, "logs:#96704a", "timber:#d9c39a", "timber:#e8d8b4", "timber:#efe3c6", style.wall)


def house_roof(style):
    return "thatch:#c2a05a" if style.level == 1 else style.roof


def round_tower(solid, style, x, y, radius, height, flag=False, roof=0.55):
    with solid.turned(0, (x, y, 0)):
        solid.tube(0, 0.14, radius * 1.15, radius * 1.1, style.wall, sides=18)
        solid.tube(0.14, height, radius, radius * 0.94, style.wall, sides=18)
        solid.tube(height, height + 0.1, radius * 1.14, radius * 1.16, style.trim, sides=18)
        solid.tube(height + 0.1, height + 0.1 + roof, radius * 1.25, 0.0, style.roof, sides=18)
        solid.ball((0, 0, height + 0.12 + roof), 0.045, GOLD, 8)
        for side in (1, -1):
            solid.window(side * (radius * 0.97), 0, height * 0.62, 0.09, 0.2)
        if flag:
            solid.banner(0, 0, height + 0.1 + roof, style.cloth, 0.55)


def footing(solid, style, radius):
    """A ring of stones under a tower; wooden ones stand on the bare earth."""
    if not style.is_wooden:
        solid.tube(0, 0.12, radius + 0.04, radius, "stone:#a39a86" if style.level < 5 else "blocks:#b8b2a4", sides=12)


def by_level(level, *looks):
    """What stands for a level in a list that begins with level 1 and ends with what all higher ones have."""
    return looks[min(int(level), len(looks)) - 1]


def angle_of_facing(facing, count):
    """The turn in degrees with which +x points to where that facing, of `count` directions, looks on the screen."""
    if count == 36:
        on_screen = 185 - 10 * (facing - 1)
    elif count == 8:                                        # 1 left, 3 up, 5 right, 7 down
        on_screen = 180 - 45 * (facing - 1)
    else:                                                   # 1 up-left steep, 2 left, 3 down, 4 right, 5 up-right steep
        on_screen = [None, 120, 180, 270, 0, 60][facing]
    angle = np.radians(on_screen)
    x, y = np.cos(angle) / 32, -np.sin(angle) / 16          # screen to ground: x - y and x + y
    return np.degrees(np.arctan2((y - x) / 2, (x + y) / 2))


def middle(cells):
    """The middle of a plot whose lower corner is the foot."""
    return (-cells / 2, -cells / 2, 0)
