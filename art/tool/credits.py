"""Who made what the art is made of."""
import re

from .icons import EMBLEMS
from .packages import folder
from .paintings import GAME

INTRODUCTION = """The rendered pictures (buildings, figures, ground, effects, frames) are made by the tools in art/ and stay under
CC-BY-SA 4.0, apart from the code. Everything else is made of the works below, scaled, cut, coloured or mixed, and keeps
the licence of its source. The paintings share no file with pictures of another licence: they are res/ui/painted/ and
res/ui/update/loading_bd*.png. No sound mixes two packages.
"""
WESNOTH = "https://www.wesnoth.org (Debian packages wesnoth-1.16-data and wesnoth-1.16-trow)"
PACKAGES = (                                                # who, licence, where from, how the recipes name its pieces
    ("Paintings: the artists of The Battle for Wesnoth 1.16; PAINTERS beside this file names them", "GPL-2.0-or-later", WESNOTH,
     r"\b(?:painting|portrait|tile):([\w/.+-]+)"),
    ("Sounds: the contributors of The Battle for Wesnoth 1.16", "GPL-2.0-or-later", WESNOTH, r"\btown:([\w/.-]+)"),
    ("Sounds and music: Clint Bellanger, Justin Jacobs and the Flare contributors", "CC-BY-SA 3.0",
     "https://flarerpg.org (Debian package flare-game)", r"\bfight:([\w/.-]+)"),
    ("Goods: Microsoft (Fluent Emoji)", "MIT", "https://github.com/microsoft/fluentui-emoji (npm @lobehub/fluent-emoji-3d)",
     r"\bemoji:([\w-]+)"),
    ("Signs: Lorc, Delapouite and the contributors of game-icons.net", "CC-BY 3.0", "https://game-icons.net (npm @iconify-json/game-icons)",
     r"\bsymbol:([\w-]+)"),
)
FONTS = """Fonts
  Noto Sans Hans, Adobe and Google, SIL Open Font License 1.1 (npm @embedpdf/fonts-sc), unchanged
  ZCOOL KuaiLe, the ZCOOL KuaiLe project authors, SIL Open Font License 1.1 (npm @fontsource/zcool-kuaile), pieces joined, with the digits of the other
"""


def write(blocks, out):
    """CREDITS beside the art: packages with their authors, licences and the pieces that the recipes take."""
    recipes = [f"symbol:{sign}" for _, sign in EMBLEMS] + [entry.made_of for block in blocks for entry in block.entries]
    lines = [INTRODUCTION]
    for author, licence, origin, pattern in PACKAGES:
        used = sorted(set(re.findall(pattern, "\n".join(recipes))))
        if used:
            lines += [author, f"  {licence}, {origin}", f"  {len(used)} pieces: {', '.join(used)}", ""]
    (out / "CREDITS").write_text("\n".join(lines + [FONTS]))
    painters = folder("wesnoth-1.16-data") / GAME / "data/core/images/portraits/ARTISTS"
    if painters.exists():
        (out / "PAINTERS").write_bytes(painters.read_bytes())
