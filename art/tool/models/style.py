"""What a building of a level is made of, and where a turning weapon looks."""
import numpy as np

WOOD, DARK_WOOD, PALE_WOOD = "planks:#9a7148", "planks:#6b4a2c", "planks:#b8905c"
IRON, DARK_IRON, GOLD, BRONZE = "metal:#6d747e", "metal:#40454e", "metal:#e2a832", "metal:#a8723a"


class Style:
    """What a building of a level is made of: wood, then stone, then iron, gold and marble."""
    WALLS = [None, "logs:#8f683f", "planks:#a67a4a", "stone:#b8a284", "stone:#b8b4a8", "blocks:#c6c2b6", "blocks:#aab4c6",
             "blocks:#b0a4c0", "blocks:#98a6c0", "blocks:#bc9c84", "blocks:#dcc89c", "blocks:#e6e2dc", "blocks:#8492c0"]
    TRIMS = [None, DARK_WOOD, WOOD, DARK_WOOD, "smooth:#8a8d90", "smooth:#d2cfc4", IRON, BRONZE, GOLD, BRONZE, GOLD, GOLD, "metal:#ffcf4a"]
    ROOFS = [None, "planks:#a08050", "planks:#8a6a44", "tiles:#9c5a34", "tiles:#b04c2c", "tiles:#a83a2c", "tiles:#3f6ea8",
             "tiles:#6a4a9a", "tiles:#2f4f86", "tiles:#8c2c24", "tiles:#2f7f78", "tiles:#6a3fa8", "tiles:#d09a2c"]
    CLOTH = [None, "#b8a888", "#c8b070", "#c05a2c", "#c8372d", "#e8a23a", "#3f74c9", "#8a4fc0", "#3f74c9", "#c8372d", "#2f9a94", "#a04fe0", "#ffb81f"]

    def __init__(self, level):
        self.level = level = max(1, min(12, int(level)))
        self.wall, self.trim, self.roof, self.cloth = (table[level] for table in (self.WALLS, self.TRIMS, self.ROOFS, self.CLOTH))
        self.is_wooden = level <= 2
        self.floor = WOOD if level <= 3 else "blocks:#a9a59a"
        self.metal = [BRONZE, IRON, DARK_IRON, IRON, DARK_IRON, IRON, BRONZE, DARK_IRON, BRONZE, DARK_IRON, GOLD, "metal:#dfe6ee", GOLD][level]


def angle_of_facing(facing, count):
    """The turn around the upright axis so that +x points to where the facing of `count` directions looks on the screen."""
    if count == 36:
        on_screen = 185 - 10 * (facing - 1)
    elif count == 8:                                         # 1 left, 3 up, 5 right, 7 down
        on_screen = 180 - 45 * (facing - 1)
    else:                                                    # 1 up-left steep, 2 left, 3 down, 4 right, 5 up-right steep
        on_screen = [None, 120, 180, 270, 0, 60][facing]
    a = np.radians(on_screen)
    x, y = np.cos(a) / 32, -np.sin(a) / 16                   # screen to ground: x - y and x + y
    return np.degrees(np.arctan2((y - x) / 2, (x + y) / 2))


def middle(cells):
    """The middle of a plot whose lower corner is the foot."""
    return (-cells / 2, -cells / 2, 0)
